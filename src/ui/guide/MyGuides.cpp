#include "ui/guide/MyGuides.h"

#include "coe/WindowManager.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/MainUI.h"
#include "ui/main/TalkUI.h"

namespace ui {

using core::Texts;
using game::Timers;

namespace {
constexpr const char *idleHint = "idle_hint", *autoPlayHint = "btnBot";
constexpr int idleSeconds = 6, newcomersBelow = 20;  // levels
constexpr int untilBarsShow = 18;                    // ticks
}  // namespace

void MyGuides::enterScene() {
    const std::string& scene = mv::World::inst().sceneId();
    GuideUI::inst().hide(autoPlayHint);
    if (scene == "s17") {
        if (std::exchange(idleHintShown_, false)) GuideUI::inst().hide(idleHint);
        return Timers::inst().add(1, 0, &MyGuides::checkIdle);
    }
    if (scene != "s16" || !GuideUI::inst().runOnceFlag("gj")) return;
    MainUI::inst().exitFullScreen();
    Timers::inst().add(untilBarsShow, 1, &MyGuides::pointAtBot);
}

// Whoever is on his way or in a fight, or has a window open, is left alone until he has time.
void MyGuides::pointAtBot() {
    const mv::Critter* user = mv::Player::inst().user();
    if (mv::World::inst().sceneId() != "s16") return;
    const bool busy = !user || mv::Player::inst().isAutoRouting() || user->moving() || user->getEnemy() ||
                      coe::WindowManager::inst().getTopWindow();
    if (busy || MainUI::inst().isFullScreen()) {
        if (!busy) MainUI::inst().exitFullScreen();
        return Timers::inst().add(untilBarsShow, 1, &MyGuides::pointAtBot);
    }
    GuideUI::inst().showOnSprite(nullptr, MainUI::inst().button(autoPlayHint), {}, Texts::text("guide_bot"),
                                 GuideUI::DIR_RIGHTWARD, false, true);
}

// Points at the first quest when a newcomer stands about, once for each time that he comes to the scene.
void MyGuides::checkIdle() {
    const mv::Critter* user = mv::Player::inst().user();
    if (!user) return;
    if (user->idleTimeInSeconds() < idleSeconds) {
        if (!std::exchange(idleHintShown_, false)) return;
        GuideUI::inst().hide(idleHint);
        return Timers::inst().remove(&MyGuides::checkIdle);
    }
    // Over a window it would point at something else.
    if (TalkUI::inst().isShowing() || coe::WindowManager::inst().getTopWindow()) {
        if (std::exchange(idleHintShown_, false)) GuideUI::inst().hide(idleHint);
        return;
    }
    if (idleHintShown_ || mv::Player::inst().level() >= newcomersBelow) return;
    coe::IListItem* quest = MainUI::inst().iTaskBox->iListView->getItem(0);
    if (!quest) return;
    idleHintShown_ = true;
    GuideUI::inst().showOnSprite(nullptr, quest, idleHint, Texts::text("guide_quest"), GuideUI::DIR_LEFTWARD);
}

void MyGuides::forget() {
    for (void (*hint)() : {&MyGuides::pointAtBot, &MyGuides::pointAtExit, &MyGuides::checkIdle})
        Timers::inst().remove(hint);
    idleHintShown_ = false;
}

void MyGuides::fubenCompleted() {
    GuideUI::inst().hide(autoPlayHint);
    Timers::inst().add(1, 1, &MyGuides::pointAtExit);
}

// Whoever died in there has to come back to life first.
void MyGuides::pointAtExit() {
    DisplayObject* quit = MainUI::inst().iPanel->find("btnQuit");
    if (!quit) return;
    const mv::Critter* user = mv::Player::inst().user();
    if (!user || user->data()->num("hp") <= 0 || coe::WindowManager::inst().getTopWindow())
        return Timers::inst().add(untilBarsShow, 1, &MyGuides::pointAtExit);
    if (GuideUI::inst().runOnceFlag("fbe"))
        GuideUI::inst().showOnSprite(nullptr, quit, {}, Texts::text("guide_quit"), GuideUI::DIR_LEFTWARD);
}

}  // namespace ui
