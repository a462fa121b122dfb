/*
 * Puts the signs of a scene on the main screen and takes them off again. The constructor finds
 * them in the art, onMade() detaches all but the time sign, and show() brings one back when it is
 * needed. The references held here let a detached sign be added again. The countdown also has a
 * timer that calls onSecond(), so sign and timer have to be ended together when it is cut short.
 */
#include "ui/main/SceneSigns.h"

#include <cmath>
#include <cstdio>

#include "coe/SmartPositions.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "stage/text/TextField.h"
#include "ui/main/FlashText.h"
#include "ui/panels.h"

namespace ui {

using core::Texts;
using game::Timers;
using mv::World;

// The lookups need the signs to be still in the art, so they have to happen before onMade()
// detaches them.
SceneSigns::SceneSigns(Sprite& art)
    : art_(art),
      time_(art.need<Sprite>("mcTime")),
      countdown_(art.need<Sprite>("mcCountDown")),
      quit_(art.need<Sprite>("btnQuit")),
      guaJi_(art.need<Sprite>("mcGuaJi")),
      result_(art.need<Clip>("mcFbResult")),
      pkModel_(art.need<Clip>("PkModel")) {}

void SceneSigns::onMade() {
    for (const Ref<Sprite>& sign : {time_, countdown_}) {
        sign->setTakesPointer(false);
        sign->setInsideTakesPointer(false);
    }
    time_->setCached(true);
    onTap(art_, "btnQuit", {this, &SceneSigns::onQuitTapped});
    for (const Ref<Sprite>& sign : {countdown_, quit_, guaJi_, Ref<Sprite>(result_), Ref<Sprite>(pkModel_)})
        sign->removeFromParent();
}

// Below everything else of the screen, so that no sign stands on what opens there.
void SceneSigns::show(const Ref<Sprite>& sign) {
    coe::SmartPositions::apply(sign.get());
    if (!sign->parent()) art_.addAt(sign, 0);
}

// Brings the signs back to their state for a new scene. The GuaJi sign is not touched and stays as
// it was.
void SceneSigns::reset() {
    hideCountdown();
    for (const Ref<Sprite>& sign : {quit_, Ref<Sprite>(result_), Ref<Sprite>(pkModel_)}) sign->removeFromParent();
    fill(*time_, {{"txtName", World::inst().nationName() + "▪" + World::inst().sceneName()}});
}

// --- Time and weather

void SceneSigns::setTime(double localSeconds) {
    // 49500 seconds are 825 minutes, which gives hour 13 and minute 45.
    const auto minutes = static_cast<int64_t>(localSeconds / 60);
    const int hour = static_cast<int>(minutes / 60 % 24);
    char clock[16];
    std::snprintf(clock, sizeof clock, "(%02d:%02d)", hour, static_cast<int>(minutes % 60));
    // Each name covers two hours and the first begins at 23:00, hence the shift by one. Hours 23
    // and 0 both give index 0, and hour 13 gives 14 / 2 = 7.
    fill(*time_, {{"txtTime", Texts::g["time_cn_names"][(hour + 1) % 24 / 2].str() + clock}});
    showWeather();
}

void SceneSigns::showWeather() {
    const World& world = World::inst();
    // The night frames lie four behind those of the day: weather 2 is frame 3 by day and frame 7
    // by night. setTime() comes through here too, so the picture changes when night falls.
    time_->need<Clip>("mcWeather")->gotoAndStop(world.weather() + (world.isNight() ? 5 : 1));
}

void SceneSigns::setWeather(int type) {
    showWeather();
    if (type == lastWeather_) return;
    // A negative type is stored as 0, so the next scene starts without a weather that could end.
    const int last = std::exchange(lastWeather_, std::max(type, 0));
    // The rain of the last scene doesn't fall here.
    if (type < 0 || World::inst().updatingThings) return FlashText::play("weatherReport", "");
    // Numbers 0, 1 and 2 announce the start of weather 1, 2 and 3, while 3, 4 and 5 announce their
    // end. Going from 2 to 0 plays 2 + 2 = 4; going from 0 to 3 plays 2.
    FlashText::play("weatherReport", std::to_string(type == 0 ? 2 + last : type - 1));
}

// --- Countdown

void SceneSigns::showCountdown(int seconds, const std::string& title, bool autoRemove) {
    autoRemove_ = autoRemove;
    if (seconds <= 0) {
        if (autoRemove) hideCountdown();
        return;
    }
    show(countdown_);
    countdown_->need<TextField>("txtTitle")->setMarkup(game::UtilsStr::parseUBB(title));
    fill(*countdown_, {{"txtTime", game::Utils::getTimeName(seconds)}});
    Timers::inst().addCountdown(seconds, {this, &SceneSigns::onSecond});
}

void SceneSigns::onSecond(int left) {
    fill(*countdown_, {{"txtTime", game::Utils::getTimeName(left)}});
    // At the end only the sign has to go. Without automatic removal it stays and shows the time
    // for 0.
    if (left == 0 && autoRemove_) countdown_->removeFromParent();
}

void SceneSigns::hideCountdown() {
    countdown_->removeFromParent();
    // The timer is found by the same object and method it was added with. Left running, it would
    // go on writing into a detached sign.
    Timers::inst().remove({this, &SceneSigns::onSecond});
}

// --- Instances and arenas

void SceneSigns::showFbTools() {
    show(quit_);
    show(result_);
    result_->gotoAndStop(3);
    // A scene whose time is 0 takes down a countdown that still runs, since automatic removal is
    // the default.
    showCountdown(World::inst().sceneData()->integer("fb_time"), Texts::text("fb_time_left"));
}

void SceneSigns::showPkModel(int mode) {
    // Modes count from 0 and frames from 1.
    pkModel_->gotoAndStop(mode + 1);
    show(pkModel_);
}

void SceneSigns::onQuitTapped() {
    if (World::inst().isKuaFu())
        core::GameLine::inst().client().sendRequest(core::CsKeys::QCMD_IS_BACK_AREA);
    else
        mv::Player::inst().go("RETURN_LAST_SCENE");
}

}  // namespace ui
