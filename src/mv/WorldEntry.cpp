/*
 * Takes the player into a scene in two halves. enterScene2() keeps the server's message with its
 * definitions, pauses the dispatcher and starts the loading of the map. Once that is done,
 * onLoadSceneComplete() runs enterScene3(), which makes the thumbnails and the things, sets sound
 * and climate, declares the scene ready and lets the messages flow again. Calls to the screens are
 * mostly wrapped in guard(), apart from the steps that the scene itself needs.
 */
#include <algorithm>
#include <cmath>

#include "core/Defs.h"
#include "core/GameConfig.h"
#include "core/GameLine.h"
#include "core/Personality.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "core/ports/MainHandlerPort.h"
#include "game/world/map/TileMap.h"
#include "mv/MyPVTest.h"
#include "mv/NavMapBox.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/GenericSkill.h"
#include "mv/ports/GuidePort.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/FloatingScene.h"
#include "stage/base/Numbers.h"
#include "stage/display/Stage.h"
#include "stage/loop/Loop.h"

namespace mv {

using core::Defs;
using core::GameConfig;
using core::GamePort;
using core::Personality;

namespace {

// What the scene message calls `etp`: from a dungeon's first kind on one can quit.
enum SceneKind { FIRST_TO_QUIT = 2, ARENA = 6, LAST_TO_QUIT = 7 };

// An empty record stands in for a missing one, so that mapDef_ is never null and can be asked
// without a test.
Ref<Record> recordOr(const Value& value) {
    Ref<Record> record = value.record();
    return record ? record : make<Record>();
}

const Value& mapsEntry(const std::string& map) { return Defs::globals()->get("maps")[map]; }

}  // namespace

bool World::isKuaFu() const {
    const int kind = sceneData_->integer("etp");
    return kind == ARENA || kind == LAST_TO_QUIT;
}

// The things are added once the map is there. Until then protocol events and world updates wait.
// A screen that fails on the way keeps nobody out.
void World::enterScene2(const Ref<Record>& things) {
    Loop::inst().guard([] { NoticePort::inst().hideRelive(); });
    // Held until enterScene3() or onLoadSceneError() lets it continue.
    core::GameLine::inst().client().pauseDispatcher();
    core::MainHandlerPort::inst().clearQueue();
    sceneReady = sceneLost_ = false;

    const std::string id = things->str("eid");
    sceneData_ = things;
    sceneDef_ = Defs::getDef("scene", id);
    mapDef_ = recordOr(mapsEntry(sceneDef_->str("map")));
    // A name in the message goes before the one in the definition.
    sceneName_ = things->flag("name") ? things->str("name") : sceneDef_->str("name");
    nationId_ = things->str("nat");
    const Value nations = Defs::all->get("nations");
    // A nation without a name of its own is shown by its id.
    nationName_ = nationId_.empty() ? core::Texts::text("gong_gong") : nations[nationId_]["na"].str(nationId_);

    // Reads the users and their settings from sceneData_, so it has to come after that is set.
    readSettings();
    GenericSkill::cfg_hideOtherPlayerEffects = true;
    cfg_walkSpeedBase = GameConfig::NORMAL_SPEED_VALUE;
    Loop::inst().guard([] { MainPort::inst().updateStickVisible(); });
    GamePort::inst().showModalWait(core::WaitKind::ENTERING_SCENE);

    // Picture and grid share the src of the message if there is one. Otherwise each has its own
    // key and falls back on the scene's id: s5 with img "a" and no path shows maps/a over the grid
    // maps/s5.
    const std::string image = things->flag("src") ? things->str("src") : sceneDef_->str("img", id);
    enterScene(id, gridPath(), "maps/" + image, game::TileMap::FLAG_ZIP_PIECES);
}

std::string World::gridPath() const {
    const bool own = sceneData_->flag("src");
    return "maps/" + (own ? sceneData_->str("src") : sceneDef_->str("path", sceneData_->str("eid")));
}

void World::readSettings() {
    Personality& settings = Personality::inst();
    if (const List* users = sceneData_->list("us"))
        for (const Value& user : *users)
            // Where the server leaves them out, a role keeps its own.
            if (user["self"].truthy() && (user["personality"].record() || user["id"].str() != Player::inst().id()))
                settings.updateAll(user["personality"]);
    // A missing setting counts as 1, so others are hidden until the player chooses to see them.
    setHideOtherPlayers(settings.getInt("hideOtherPlayers", 1) == 1);
    // The names of others follow the setting called hideOtherEffects.
    setHideOtherPlayersName(settings.getInt("hideOtherEffects", 1) == 1);
}

void World::onLoadSceneComplete() {
    // With DEBUGGER on, an exception is not caught here but passes on to the caller.
    if (GameConfig::DEBUGGER) return enterScene3();
    try {
        enterScene3();
    } catch (const std::exception& error) {
        // The exception may have left enterScene3() before it cleared this flag.
        updatingThings = false;
        sceneLost_ = true;
        GamePort::inst().closeModalWait();
        onError("enterScene", sceneId() + "|" + error.what());
        offerReturn(core::Texts::text("enter_scene_error"));
    }
}

void World::enterScene3() {
    updatingThings = true;
    if (stage()) stage()->setFocus(nullptr);
    GamePort::inst().disableInput(false);
    Loop::inst().guard([this] {
        MainPort::inst().reset();
        showTools();
    });
    // Comes before addThings(), because it also sets the map scales of FloatingScene, and these
    // should fit the new map when its floating scenes are made.
    createMapThumbnails();
    MyPVTest::fishBridgeStatus = sceneId() == "s98" ? MyPVTest::BRIDGE_MISSING : 0;
    addThings(sceneData_);
    const Value effects = Defs::all->get("scene_effect");
    if (const List* ambient = effects[sceneId()].list()) addSceneEffectList(*ambient);

    // Kept even when the sound is off, so that a later playEnvSound(true) knows what to play.
    ambientSound_ = ambientSound();
    if (Personality::inst().soundOn2()) playEnvSound(true);
    Loop::inst().guard([this] {
        setTime(sceneData_->num("gt"));
        setWeather(sceneData_->integer("wea"));
    });
    readNPCLists();

    // Both flags change before the dispatcher continues, so that the messages held back since
    // enterScene2() find a finished scene.
    updatingThings = false;
    sceneReady = true;
    GamePort::inst().closeModalWait();
    if (core::EntryPort::inst().showing()) core::EntryPort::inst().leave();
    core::GameLine::inst().client().continueDispatcher();
    Loop::inst().guard([] { GuidePort::inst().enterScene(); });
    Loop::inst().guard([this] { WorldBase::onLoadSceneComplete(); });
}

// What the main screen shows in dungeons and arenas.
void World::showTools() {
    constexpr int dungeon = 1;
    const int kind = sceneData_->integer("etp");
    if (mapDef_->integer("type") == dungeon) MainPort::inst().showFbTools();
    // Kinds 2 to 7 get the button by their number; the map txdt and the scene s258 get it whatever
    // their kind.
    if ((kind >= FIRST_TO_QUIT && kind <= LAST_TO_QUIT) || sceneDef_->str("map") == "txdt" || sceneId() == "s258")
        MainPort::inst().addQuitButton();
    if (kind == ARENA) MainPort::inst().showPkModel(sceneData_->integer("atype"));
}

void World::createMapThumbnails() {
    // The navigation box shows at most so much of the map at once.
    constexpr double mostWidth = 2000, mostHeight = 1000;
    const game::PathInfo& grid = *mainEnv()->pathInfo();
    // At least 1, as both are divided by below.
    const double width = std::max(1, grid.mapWidth()), height = std::max(1, grid.mapHeight());
    Point offset;
    iSmallMap = map()->createThumbnail(0, offset);
    // A map without a thumbnail gets a single pixel, which keeps iSmallMapScale above 0 for the
    // division further down and spares the readers a null.
    if (!iSmallMap) iSmallMap = make<Image>(1, 1);
    iSmallMapScale = iSmallMap->width() / width;
    // The tighter side decides. On a map of 4000 by 800, the box's width is divided by 2000 and
    // its height by 800, and the smaller ratio is taken. The last two limits keep the navigation
    // map from being larger than the real map or than the small map that it is drawn from.
    iNavMapScale = std::min({NavMapBox::BOX_WIDTH / std::min(mostWidth, width),
                             NavMapBox::BOX_HEIGHT / std::min(mostHeight, height), 1.0, iSmallMapScale});
    iNavMap = make<Image>(std::max(1, whole(width * iNavMapScale)), std::max(1, whole(height * iNavMapScale)));
    // The source is the small map, already reduced, so only the rest is left to do: a small map at
    // 0.05 and a navigation map at 0.02 give 0.4.
    const double scale = iNavMapScale / iSmallMapScale;
    iNavMap->draw(*iSmallMap, {.matrix = {.a = scale, .d = scale}, .smoothing = true});
    FloatingScene::smallMapScale = iSmallMapScale;
    FloatingScene::navMapScale = iNavMapScale;
}

// Of the scene, else of the main scene of its map.
std::string World::ambientSound() const {
    std::string sound = sceneDef_->str("sound");
    const std::string main = mapDef_->str("zid");
    // The main scene itself is not looked up again, since its own sound has just been found empty.
    if (sound.empty() && !main.empty() && main != sceneId()) sound = Defs::getString("scene", main, "sound");
    // An empty sound must stay empty, without the folder, because playEnvSound() takes that as
    // silence.
    return sound.empty() ? sound : "sound/" + sound;
}

void World::readNPCLists() {
    auto read = [this](const char* key) {
        auto cells = make<Record>();
        if (const Record* places = sceneData_->record(key))
            for (const Record::Entry& entry : *places) {
                // Cells come as text: "12,34" becomes x 12 and y 34, and a lone "12" gets y 0.
                const std::string place = entry.value.str();
                const size_t comma = place.find(',');
                const int64_t y = comma == std::string::npos ? 0 : leadingWhole(place.substr(comma + 1));
                cells->set(entry.key, makeRecord({{"x", leadingWhole(place)}, {"y", y}}));
            }
        // Without the key the record is just empty, so getNPCList() never gives null.
        return cells;
    };
    otherNPCs_ = read("npcs");
    killableNPCs_ = read("rbs");
}

}  // namespace mv
