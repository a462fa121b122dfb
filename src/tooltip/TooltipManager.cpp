/*
 * Keeps a tip for each mounted object and shows one at a time. A tap looks up the object's tip,
 * hides the one before, puts the tip's window on the screen and lets it fill itself; the window
 * then calls back to be placed. A press anywhere is checked against the shown tip, which it closes
 * when it falls outside. Place and time of the last tap are shared between the two handlers, so
 * that the second half of a double tap can be passed on.
 */
#include "tooltip/TooltipManager.h"

#include <algorithm>
#include <cmath>

#include "coe/Anywhere.h"
#include "coe/WindowManager.h"
#include "coe/ports/TooltipPort.h"
#include "core/EventConfig.h"
#include "core/ports/GamePort.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"
#include "tooltip/HelpWin.h"
#include "tooltip/ItemWin.h"
#include "tooltip/SkillWin.h"
#include "tooltip/TooltipWin.h"

namespace tooltip {

using coe::WindowManager;

namespace {

// Menus close with the tap that shows the tip of one of their rows.
coe::Window* windowOf(const DisplayObject* object) {
    for (Container* above = object->parent(); above; above = above->parent())
        if (auto* window = dynamic_cast<coe::Window*>(above)) return window->isPopupMenu() ? nullptr : window;
    return nullptr;
}

}  // namespace

void TooltipManager::onMade() {
    text_ = make<TooltipWin>();
    item_ = make<ItemWin>();
    skill_ = make<SkillWin>();
    help_ = make<HelpWin>();
    coe::listenAnywhere(PointerEvent::PRESS, {this, &TooltipManager::onPress});
    struct Tips : coe::TooltipPort {
        void mountText(DisplayObject* object, const std::string& text) override { inst().mountText(object, text); }
        void unmount(DisplayObject* object) override { inst().unmount(object); }
        static TooltipManager& inst() { return TooltipManager::inst(); }
    };
    // The port is given the address of this object, so it has to outlive the function.
    static Tips tips;
    coe::TooltipPort::set(&tips);
}

void TooltipManager::mount(DisplayObject* object, Tip tip) {
    object->listen(core::EventConfig::CLICK, {this, &TooltipManager::onTap});
    tips_.set(object, std::move(tip));
}

void TooltipManager::unmount(DisplayObject* object) {
    object->unlisten(core::EventConfig::CLICK, {this, &TooltipManager::onTap});
    tips_.erase(object);
}

void TooltipManager::mountText(DisplayObject* object, const std::string& text) {
    if (!text.empty()) mount(object, {.win = text_, .content = text});
}

void TooltipManager::mountCallback(DisplayObject* object, Delegate<Value(const Value&)> call, Value param) {
    mount(object, {.win = text_, .call = std::move(call), .param = std::move(param)});
}

void TooltipManager::mountItem(DisplayObject* object, const Value& item, int menu) {
    mount(object, {.win = item_, .content = item, .showMenu = menu});
}

void TooltipManager::mountSkill(DisplayObject* object, const Value& skill, int menu) {
    mount(object, {.win = skill_, .content = skill, .showMenu = menu});
}

void TooltipManager::mountHelp(DisplayObject* object, const Value& help) {
    mount(object, {.win = help_, .content = help});
}

void TooltipManager::onTap(PointerEvent& event) {
    // onPress() measures the next press against this place and time.
    tappedAt_ = event.onStage;
    tapped_ = event.time;
    show(static_cast<DisplayObject*>(event.currentTarget()), event.onStage);
}

void TooltipManager::show(DisplayObject* object) {
    Rect place = object->boundsIn(&Stage::inst());
    show(object, {place.x, place.bottom()});
}

void TooltipManager::show(DisplayObject* object, Point at) {
    const Tip* known = tips_.find(object);
    if (!known || !known->win || WindowManager::inst().dragingIcon()) return;
    Tip tip = *known;  // what gives the content may mount another one
    // Has to come before shown_ and owner_ are set: called later, it would take away the new tip
    // and forget its owner.
    hide();
    shown_ = tip.win;
    owner_ = windowOf(object);
    // The tip goes when the window that holds its object leaves the stage.
    if (owner_) owner_->listen(Event::REMOVED_FROM_STAGE, {this, &TooltipManager::hide});
    WindowManager& windows = WindowManager::inst();
    // A menu that came with the same tap lies above it: only the one on top closes with the next press.
    coe::PopupWindow* menu = windows.getPopupWindow();
    windows.addAt(tip.win, menu ? windows.indexOf(menu) : windows.count());
    // A callback runs only now, so its content is as fresh as the tap. The window fills itself
    // when it is already on the stage.
    tip.win->show(tip.call ? tip.call(tip.param) : tip.content, at, tip.showMenu);
}

void TooltipManager::hide() {
    // Without this, the former owner would close the tip of some other object when it leaves the
    // stage later.
    if (owner_) owner_->unlisten(Event::REMOVED_FROM_STAGE, {this, &TooltipManager::hide});
    owner_ = nullptr;
    if (shown_) shown_->removeFromParent();
    shown_ = nullptr;
}

void TooltipManager::onPress(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble || !shown_) return;
    if (!event.targetAs<DisplayObject>()->isInside(shown_.get())) return hide();
    // The second tap of a double tap is meant for what the first one hit, on which the tip may lie by now.
    constexpr double soon = 500, near = 10;
    const Point way = event.onStage - tappedAt_;
    // After a tap, a press on the tip 300 ms later and 5 away is passed on; one after 600 ms, or
    // 12 away, stays with the tip.
    if (event.time - tapped_ > soon || std::hypot(way.x, way.y) > near) return;
    // The tip has to be gone before the press is repeated, so that the press finds what lay
    // beneath. With shown_ empty, the repeated press also returns at the top of this method
    // instead of coming here again.
    hide();
    event.stopNow();
    Stage::inst().pointerInput().pressAgain(event);
}

TooltipManager::Room TooltipManager::room() const {
    const double end = core::GamePort::inst().screenWidth();
    if (!keepsFree()) return {0, end};
    const Rect taken = free_->boundsIn(&Stage::inst());
    // The wider side wins, and the right one on a tie. On a screen 1000 wide, a panel from 300 to
    // 500 leaves 300 on the left and 500 on the right, so the room is 500 to 1000.
    return taken.x > end - taken.right() ? Room{0, taken.x} : Room{taken.right(), end};
}

void TooltipManager::setTipWinPosition(DisplayObject* window, Point at) {
    constexpr double margin = 10;
    const Room room = inst().room();
    double width = window->width(), height = window->height();
    double x = at.x + 10, y = at.y + 22;
    double left = at.x - width - 1;
    // In a room from 0 to 800, a tip 300 wide for a tap at 600 would end at 910, so it goes to the
    // left, to 299. If the left has no space either, it starts at the room's edge, with up to 10
    // of margin as far as the width allows.
    if (x + width > room.end) x = left < room.start ? room.start + std::clamp(room.width() - width, 0.0, margin) : left;
    if (y + height > core::GamePort::inst().screenHeight()) {
        // Too low, it goes above the point, and beside it on the left if that is free. On a screen
        // 600 high, a tip of 200 for a tap at 500 stands at 299; one of 500 for a tap at 150 would
        // start at -351 and is put at 10.
        y = at.y - height - 1;
        if (left > room.start) x = left;
        if (y < 0) y = 10;
    }
    // Where the room is too narrow, a tip rather covers the edge beside it than loses its own.
    window->setPosition(std::max(0.0, std::min(x, core::GamePort::inst().screenWidth() - width)), y);
}

}  // namespace tooltip
