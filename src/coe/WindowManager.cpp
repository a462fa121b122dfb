/*
 * Keeps windows as its own children, where the order of the children is the stacking order.
 * Showing a window hides an open pop-up, puts the window on top and may give it a side slot;
 * hiding takes it out of the slot and off the layer. Both finish with placeShade(), which keeps
 * the shade directly below the topmost modal window. Presses and right clicks are heard at the
 * stage with high priority, so the layer acts on pop-ups before the windows hear of them.
 */
#include "coe/WindowManager.h"

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "core/ports/GamePort.h"
#include "stage/device/Device.h"
#include "stage/display/Stage.h"

namespace coe {

namespace {
constexpr int first = 1000;  // before every other listener
}

void WindowManager::onMade() {
    Sprite::onMade();
    setTakesPointer(false);
    shade_ = make<Sprite>();
    drawShade();
    makeDragSprite();
    listen(Event::ADDED_TO_STAGE, {this, &WindowManager::onAdded});
}

void WindowManager::drawShade() {
    core::GamePort& game = core::GamePort::inst();
    shade_->graphics().clear().fill(0x333333, 0.2).rect(0, 0, game.screenWidth(), game.screenHeight());
}

// What is docked at a side stays there: both sides fit on the smallest screen.
void WindowManager::onResized() {
    drawShade();
    if (PopupWindow* popup = getPopupWindow()) popup->hide();
    for (int i = 0; i < count(); ++i) {
        auto* window = dynamic_cast<Window*>(at(i));
        if (!window) continue;
        // Being in a slot is not enough: a window that was dragged away from the slot's place is
        // put back like any other.
        const bool docked = (window == leftWindow() && window->x() == CoeConfig::WINDOW_DEFAULT_LEFT_X) ||
                            (window == rightWindow() && window->x() == CoeConfig::WINDOW_DEFAULT_RIGHT_X);
        if (!docked) SmartPositions::apply(window);
    }
}

void WindowManager::onAdded() {
    // The layer may come onto the stage again, but the stage listeners are set up once.
    if (listening_) return;
    listening_ = true;
    // Once on the way down, and for presses on the stage itself.
    for (bool capture : {true, false}) {
        stage()->listen(PointerEvent::PRESS, {this, &WindowManager::onPress}, capture, first);
        stage()->listen(PointerEvent::RELEASE, {this, &WindowManager::onRelease}, capture, first);
        stage()->listen(PointerEvent::PRESS_TAKEN, {this, &WindowManager::onPressTaken}, capture, first);
        stage()->listen(PointerEvent::RIGHT_CLICK, {this, &WindowManager::onRightClick}, capture, first);
    }
    stage()->listen(PointerEvent::LEAVE, {this, &WindowManager::onPointerLeft});
    parent()->listen(DragDropEvent::DRAG_DROPPED, {this, &WindowManager::onDropped});
}

void WindowManager::showWindow(Window* window, int slot) {
    // Held for the whole call, since being shown may lead the window to hide itself again.
    Ref<Window> alive(window);
    PopupWindow* popup = getPopupWindow();
    if (popup && popup != window) popup->hide();
    add(alive);
    // It may have had second thoughts when it came up.
    if (window->parent() != this) return placeShade();
    if (slot == Window::AT_ONCE) {
        const Stage& stage = Stage::inst();
        // Brings back a window that lies wholly beyond the edge: on a stage of 900, one at 950
        // with a width of 300 moves to 600. A slot sets its own x, so this is for AT_ONCE alone.
        if (window->x() > stage.stageWidth()) window->setX(stage.stageWidth() - window->width());
        if (window->y() > stage.stageHeight()) window->setY(stage.stageHeight() - window->height());
    }
    if (slot == Window::LEFT || slot == Window::RIGHT) showInSlot(alive, slot);
    placeShade();
}

void WindowManager::showInSlot(const Ref<Window>& window, int slot) {
    bool left = slot == Window::LEFT;
    Ref<Window>&held = left ? leftWindow_ : rightWindow_, &other = left ? rightWindow_ : leftWindow_;
    // The old holder leaves through the side of its slot while the new one comes in.
    if (held && held != window) held->hide(slot);
    // A window that changes sides must not hold both slots.
    if (other == window) other = nullptr;
    held = window;
    if (left)
        window->slideIn(-window->width(), CoeConfig::WINDOW_DEFAULT_LEFT_X);
    else
        window->slideIn(Stage::inst().stageWidth(), CoeConfig::WINDOW_DEFAULT_RIGHT_X);
}

void WindowManager::hideWindow(Window* window) {
    if (window->parent() == this) {
        Ref<Window> alive(window);
        // A window pushed out finishes its slide after the slot has a new holder; the comparison
        // keeps it from clearing that one.
        if (leftWindow_ == window) leftWindow_ = nullptr;
        if (rightWindow_ == window) rightWindow_ = nullptr;
        remove(window);
    }
    placeShade();
    // So that keys go on arriving at the game.
    if (stage() && !stage()->focus()) stage()->setFocus(parent());
}

void WindowManager::closeAllExceptModals() {
    closeAll([](const Window& window) { return !window.modal(); });
}

void WindowManager::closeAll(const std::function<bool(Window&)>& wanted) {
    // Gathered first, because hide() can remove children and shift the indexes during the loop.
    // The references also keep the windows alive until all are done.
    std::vector<Ref<Window>> windows;
    for (int i = 0; i < count(); ++i)
        if (auto* window = dynamic_cast<Window*>(at(i)); window && wanted(*window)) windows.push_back(window);
    for (const Ref<Window>& window : windows) window->hide();
}

Window* WindowManager::windowBelow(int index) const {
    // Starts just below the index, so count() begins with the topmost child.
    while (--index >= 0)
        if (auto* window = dynamic_cast<Window*>(at(index)); window && !window->isPopupMenu()) return window;
    return nullptr;
}

Window* WindowManager::getTopWindow() const { return windowBelow(count()); }
Window* WindowManager::getWindowBefore(const Window* window) const { return windowBelow(indexOf(window)); }
PopupWindow* WindowManager::getPopupWindow() const { return dynamic_cast<PopupWindow*>(at(count() - 1)); }

void WindowManager::placeShade() {
    int top = count() - 1;
    while (top >= 0) {
        auto* window = dynamic_cast<Window*>(at(top));
        if (window && window->modal()) break;
        --top;
    }
    if (top < 0) {
        remove(shade_.get());
        return;
    }
    int now = indexOf(shade_.get());
    // Taking the shade out from below shifts the modal window down by one. In A, shade, B, M the
    // top is 3, so the shade goes to 2 and gives A, B, shade, M. In A, M it is new and goes to 1,
    // just under M.
    addAt(shade_, now >= 0 && now < top ? top - 1 : top);
}

void WindowManager::onPress(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble) return;
    PopupWindow* popup = getPopupWindow();
    const bool outside = popup && !event.targetAs<DisplayObject>()->isInside(popup);
    // Set anew at each press, so it speaks only of the latest one. The button under the pointer
    // can then ask hiddenByPress() and leave its pop-up closed.
    hiddenByPress_ = outside ? popup : nullptr;
    if (outside) popup->hide();
}

bool WindowManager::hiddenByPress(const PopupWindow* popup) const { return hiddenByPress_.get() == popup; }

void WindowManager::onRightClick(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble) return;
    // A carried icon comes first, then an open pop-up. With neither, the click goes on to the
    // windows; otherwise it is stopped, so that it does not close a window as well.
    if (dragingIcon())
        stopDragIcon(Device::inst().debugger(), &event);
    else if (PopupWindow* popup = getPopupWindow())
        popup->hide();
    else
        return;
    event.stopNow();
}

void WindowManager::onPointerLeft() {
    // The release may never be heard once the pointer is gone, so the drags end here, without
    // storing the place as Window::onRelease() would.
    for (int i = count(); i-- > 0;)
        if (auto* window = dynamic_cast<Window*>(at(i)); window && window->dragging()) window->stopDrag();
}

}  // namespace coe
