/*
 * Sets up the world and answers what concerns it as a whole: settings, resource paths, errors,
 * time and weather. init() fills the settings before the base class runs its own init, while
 * create() lets the base go first and then adds the path tests and the event handlers. A scene
 * that fails to load ends in onLoadSceneError(), which reports it and either flies the player home
 * or offers to start over.
 */
#include "mv/World.h"

#include "coe/CoeConfig.h"
#include "core/AccountInfo.h"
#include "core/Defs.h"
#include "core/GameConfig.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "game/Logger.h"
#include "mv/MyPVTest.h"
#include "mv/Player.h"
#include "mv/addin/TerminalSignImpl.h"
#include "mv/effect/ScriptedScene.h"
#include "mv/effect/SoundEffect.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/MapPort.h"
#include "mv/ports/NpcPort.h"
#include "mv/thing/Critter.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Clock.h"

namespace mv {

using core::Defs;
using core::GameConfig;
using game::WorldEvent;

World::World() = default;
World::~World() = default;

void World::init() {
    if (core::SwfLib::RES_SUFFIX == coe::SCREEN_800x480) cfg_skyHeight = 120;
    if (core::SwfLib::RES_SUFFIX == coe::SCREEN_480x320) cfg_skyHeight = 100;
    cfg_MapMoveStartOffsetX = cfg_MapMoveStartOffsetY = 0;
    cfg_skyModeGroundScale = 1;
    cfg_rolloutOnMouseUp = true;
    cfg_joystickStartDelay = 12;
    cfg_skyPathHeight = 1;
    cfg_walkSpeedBase = GameConfig::NORMAL_SPEED_VALUE;
    game::CritterBase::cfg_hasClothingLayer = false;
    WorldBase::init();
}

void World::create() {
    constexpr int usualSide = 400;
    WorldBase::create();
    mainEnv()->pathInfo()->setTestProvider(MyPVTest::inst());
    mainEnv()->pathInfo()->allocMemory(usualSide, usualSide);
    setTerminalSign(make<TerminalSignImpl>());
    listen(WorldEvent::LOAD_SCENE_ERROR, {this, &World::onLoadSceneError});
    listen(WorldEvent::SKY_MODE_ON, {this, &World::onSkyModeChanged});
    listen(WorldEvent::SKY_MODE_OFF, {this, &World::onSkyModeChanged});
}

void World::reset() {
    ScriptedScene::endAll();
    WorldBase::reset();
    // Only the weather is put back; day or night stays until the next setTime().
    climate_.setWeather(ClimateSystem::CLEAR);
}

void World::disposeThings() {
    if (!GameConfig::DEBUGGER) return WorldBase::disposeThings();
    for (const Ref<game::Thing>& thing : things()) thing->dispose();
}

void World::onMapMoved() { MapPort::inst().onMapMoved(); }
// The bit is added with or, so that other updates already waiting in the flag are kept.
void World::onSkyModeChanged() { MainUpdates::updateMountFlag |= MainUpdates::UPDATE_STATUS; }

// Definitions name their pictures: the first letter of what they name tells the folder.

namespace {

// Without a table no definition is looked up, and the folder goes straight before the id.
struct Kind {
    char letter;
    const char *table, *folder;
};

// When the definition has a src, that takes the place of the id, and the folder is then chosen by
// the letter of the src. A pet p5 whose src is r12 thus gives npc/r12, not pet/r12. A name whose
// letter is not among the kinds comes back without a folder.
std::string pathOf(std::string id, std::initializer_list<Kind> kinds) {
    // Takes id by reference, so that the second call sees the name that the definition has put in
    // its place.
    auto find = [&] {
        return std::find_if(kinds.begin(), kinds.end(), [&](const Kind& kind) { return id.starts_with(kind.letter); });
    };
    if (auto kind = find(); kind != kinds.end() && kind->table) {
        const Record* table = Defs::all->record(kind->table);
        const Record* definition = table ? table->record(id) : nullptr;
        if (definition && definition->flag("src")) id = definition->str("src");
    }
    auto kind = find();
    return kind == kinds.end() ? id : kind->folder + id;
}

}  // namespace

std::string World::getResourcePath(const std::string& id) {
    return pathOf(id, {{'r', "robot", "npc/"},
                       {'u', nullptr, "user/"},
                       {'p', "pet", "pet/"},
                       {'m', "mount", "mounts/"},
                       {'g', "god", "god/"}});
}

// Knows items and skills too: i7 without a src becomes icon/item/i7, while getResourcePath() gives
// back a bare i7.
std::string World::getIconResourcePath(const std::string& id) {
    return pathOf(id, {{'r', "robot", "icon/npc/"},
                       {'u', nullptr, "icon/user/"},
                       {'p', "pet", "icon/pet/"},
                       {'m', "mount", "icon/mount/"},
                       {'g', "god", "icon/god/"},
                       {'i', "item", "icon/item/"},
                       {'k', "trick", "icon/skill/"}});
}

// Errors.

void World::onError(const std::string& kind, const std::string& text) {
    constexpr double minute = 60000;
    constexpr int otherKind = 100;
    static const std::map<std::string, int> kinds{
        {"enterScene", 1}, {"mainQueue", 2}, {"loadMap", 3}, {"removeThing", 4}, {"disposeThings", 5}};
    game::Logger::print(kind + ":" + text);
    const double now = Clock::running();
    // lastReport_ is empty at first, so the first error goes out at once. Errors within the minute
    // after a report are in the log only; they are not kept for the next report.
    if (lastReport_ && now - *lastReport_ < minute) return;
    lastReport_ = now;
    auto number = kinds.find(kind);
    // A kind that is not in the table goes out as number 100, so its name is found only in the
    // log.
    core::GameLine::inst().client().sendRequest(
        core::CsKeys::QCMD_DEBUG, makeRecord({{"type", number == kinds.end() ? otherKind : number->second},
                                              {"ver", GameConfig::GAME_VERSION},
                                              {"cid", core::AccountInfo::clientID},
                                              {"info", text}}));
}

void World::onLoadSceneError(WorldEvent& event) {
    const std::string failed = sceneData_->str("eid");
    // Stays set until enterScene2() begins another scene.
    sceneLost_ = true;
    core::GamePort::inst().closeModalWait();
    // enterScene2() has paused the dispatcher. It must run again here, as enterScene3() is not
    // reached for this scene.
    core::GameLine::inst().client().continueDispatcher();
    onError("loadMap", sceneId() + "->" + failed + "|" + event.text);
    // Home is always there; when it is not, flying there again would never end.
    const bool homeless = failed == "s1" || failed == "s17";
    const bool mends = core::EntryPort::inst().mend(failed, gridPath() + ".dat", homeless);
    // For a home scene fly() is not even tried. For others a flight that is refused ends in the
    // same offer, since the player has nowhere to stand; what mend() answers only picks the text.
    if (homeless || !Player::inst().fly("s1"))
        return offerReturn(core::Texts::text(mends ? "files_damaged" : "map_failed_home"));
    core::GamePort::inst().alert(core::Texts::text("map_failed"));
}

void World::offerReturn(const std::string& reason) {
    core::GamePort::inst().alert(reason, core::Texts::text("retry"), [] { core::GameLine::inst().startOver(); });
}

// Climate.

void World::setTime(double seconds) {
    constexpr int hour = 3600, hoursAhead = 8, dawn = 6, dusk = 19;
    const double local = seconds + hoursAhead * hour;
    // The hour of the day at UTC+8. For 79200 seconds, 22 o'clock UTC, it is 30 % 24 = 6 and so
    // day; one second earlier it is 5 and still night.
    const int64_t time = whole64(local / hour) % 24;
    climate_.setNight(time < dawn || time >= dusk);
    // Gets the shifted seconds with their days, not the hour.
    MainPort::inst().setTime(local);
}

void World::setWeather(int type) {
    if (type < ClimateSystem::CLEAR || type > ClimateSystem::CLOUDY) type = ClimateSystem::CLEAR;
    const bool outdoor = sceneDef_->flag("outdoor") && sceneDef_->flag("weather");
    climate_.setWeather(outdoor ? type : ClimateSystem::CLEAR);
    // The main screen is told the type even where the scene has no weather of its own and the
    // climate stays clear.
    MainPort::inst().setWeather(type);
}

void World::playEnvSound(bool on) {
    // A scene without a sound also stops what the scene before it was playing.
    if (on && !ambientSound_.empty())
        SoundEffect::inst().playEnvSound(ambientSound_);
    else
        SoundEffect::inst().stopEnvSound();
}

}  // namespace mv
