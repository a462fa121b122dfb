/*
 * Runs the life of a window between its own state and the window layer. show() and hide() end in
 * WindowManager, which adds or removes the window; the stage events that follow call onAdded() and
 * onRemoved(), and these call the hooks of the derived screens. A slide out keeps the window on
 * the stage with leaving_ set until the motion is done, and only then is it removed.
 * SmartPositions is told of places and sizes, and brings the window back to its place when it is
 * shown. The wait cover stays while the window itself, or whatever else has asked for it, still
 * waits.
 */
#include "coe/Window.h"

#include <cmath>

#include "coe/Anywhere.h"
#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/ScrollPane.h"
#include "coe/SmartPositions.h"
#include "coe/WinFrameFactory.h"
#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "stage/input/PointerInput.h"
#include "stage/motion/Motion.h"

namespace coe {

using core::GamePort;
using game::Timers;

namespace {

constexpr double slideTime = 0.3;
constexpr double leastDrag = 15;  // a finger that taps moves, too
constexpr double edge = 30;       // windows nearer to a side of the screen leave through it

// Only right frames are shifted: by 3 for SCREEN_1280x720, up by 6 for SCREEN_480x320, and by 10
// for a class not named here.
double frameOffset(const std::string& style) {
    if (style != Window::STYLE_RIGHT) return 0;
    const std::string& suffix = CoeConfig::RES_SUFFIX;
    return suffix == SCREEN_1280x720 ? 3 : suffix == SCREEN_800x480 ? 2 : suffix == SCREEN_480x320 ? -6 : 10;
}

// Whether a drag that begins there moves the content of a pane.
bool scrolls(const DisplayObject* pressed) {
    // Climbs through all parents, so a pane that cannot scroll does not hide an outer one that
    // can.
    for (; pressed; pressed = pressed->parent())
        if (auto* pane = dynamic_cast<const ScrollPane*>(pressed); pane && pane->canScroll()) return true;
    return false;
}

}  // namespace

Window::Window(bool hasFrame, std::string style) : hasFrame_(hasFrame), style_(std::move(style)) {}

void Window::onMade() {
    Sprite::onMade();
    // Made even for a window without a frame, which never adds it but takes its first size from
    // it.
    frame_ = WinFrameFactory::create(style_);
    frame_->setY(frameOffset(style_));
    // halfWidth_ keeps the frame's own width for good; fitScreen() knows a half window by it.
    halfWidth_ = width_ = frame_->width();
    height_ = frame_->height();
    if (hasFrame_) addFrame();

    contentPane_ = make<Sprite>();
    contentPane_->setTakesPointer(false);
    if (hasFrame_) contentPane_->setX(CoeConfig::WINDOW_BORDER_WIDTH);
    add(contentPane_);
    wait_ = make<LoadingWait>(width_, height_ - titleHeight());
    wait_->setY(titleHeight());
    if (iSmartPositioning) SmartPositions::add(this);
    // Half windows stand side by side until they are given another place.
    if (hasFrame_) setDefaultXY(style_ == STYLE_RIGHT);
    // Added again to lie above the content pane, which came after it.
    if (hasFrame_) add(closeButton_);

    listen(Event::ADDED_TO_STAGE, {this, &Window::onAdded});
    listen(Event::REMOVED_FROM_STAGE, {this, &Window::onRemoved});
    // One listener hears presses on the way down to the children, the other those on the window
    // itself; onPress() drops the bubbling ones.
    listen(PointerEvent::PRESS, {this, &Window::onPress}, true);
    listen(PointerEvent::PRESS, {this, &Window::onPress});
    listen(PointerEvent::RIGHT_CLICK, {this, &Window::onRightClick});
    // Comes last because it places the title, the close button and the wait cover, which must all
    // exist by now.
    if (hasFrame_) setSize(width_, height_);
}

void Window::addFrame() {
    add(frame_);
    titleBar_ = CoeAssets::createObject("窗口标题栏mobile");
    // The bar's own width is the most that placeTitle() gives it.
    titleBarWidth_ = titleBar_->width();
    titleBar_->setCached(true);
    // Hidden until setTitleVisible(true); setTitle() alone does not bring the bar up.
    titleBar_->setVisible(false);
    add(titleBar_);

    closeButton_ = CoeAssets::createObject("窗口关闭按钮mobile");
    closeWith(closeButton_.get());
    add(closeButton_);

    title_ = make<TextField>();
    title_->setDefaultFormat({.font = CoeConfig::WINDOW_TITLE_FONT,
                              .size = CoeConfig::LARGE_FONT_SIZE,
                              .color = CoeConfig::WINDOW_TITLE_TEXT_COLOR,
                              .bold = false,
                              .align = Align::center});
    title_->setFilters(CoeConfig::WINDOW_TITLE_TEXT_FILTERS);
    title_->setTakesPointer(false);
    add(title_);
}

void Window::show(int slot) {
    // Read before stopSliding() clears it. A window that is still sliding out has not left the
    // stage, so its place is restored and onShown() called here rather than by onAdded().
    const bool turnsBack = leaving_;
    if (turnsBack) {
        stopSliding();
        SmartPositions::apply(this);
    }
    WindowManager::inst().showWindow(this, slot);
    if (turnsBack) onShown();
}

void Window::hide(int mode) {
    // A window without a parent has nothing to slide across, so it goes straight to the layer.
    if (mode == AT_ONCE || (mode == LEFT && !parent()) || (mode == RIGHT && !parent()))
        return WindowManager::inst().hideWindow(this);
    if (mode != LEFT && mode != RIGHT) return;
    // From here isShowing() is false and startDrag() refuses, though the window stays a child of
    // the layer until onSlidOut().
    leaving_ = true;
    Stage::inst().pointerInput().loseTapped();
    // Both ends lie out of sight: a window 400 wide goes to -400 on the left, or on a screen of
    // 960 to 970 on the right.
    double to = mode == LEFT ? -width() : GamePort::inst().screenWidth() + 10;
    slideTo(to, {this, &Window::onSlidOut});
}

void Window::onSlidOut() { WindowManager::inst().hideWindow(this); }

void Window::slideIn(double from, double to) {
    leaving_ = false;
    setX(from);
    slideTo(to, {});
}

void Window::slideTo(double x, const Delegate<void()>& done) {
    Motion::start(this, slideTime, {{Property::x, x}}, {.done = done});
    // A large surface that moves with the frames alone is seen to jerk.
    Timers::walkSupport().add(1, 0, {this, &Window::flow});
}

void Window::flow() {
    Motion::advance();
    // The timer has no end of its own, so it takes itself off once the motion along x is over.
    if (!Motion::running(this, Property::x)) Timers::walkSupport().remove({this, &Window::flow});
}

void Window::stopSliding() {
    leaving_ = false;
    Motion::stop(this, Property::x);
}

// The mode serves both ways: LEFT slides the top window out to the left, or brings one that is not
// on top into the left slot. A window that shows below another is raised, not hidden.
void Window::toggleStatus(int mode) { isTop() ? hide(mode) : show(mode); }
void Window::bringToFront() { WindowManager::inst().showWindow(this); }
bool Window::isTop() const { return isShowing() && parent()->at(parent()->count() - 1) == this; }

void Window::setTitle(const std::string& text) {
    if (!title_) return;
    title_->setText(text);
    placeTitle();
}

// Across the upper edge of the frame.
void Window::placeTitle() {
    // A narrow window has a shorter bar, which leaves the close button free as far as the words allow.
    double ends = 2.2 * titleBar_->height();  // the bar's ornaments
    // With a window 300 wide, a close button of 40 and ends of 66, a title of 100 gives max(220,
    // 166) = 220, and one of 200 gives 266, which reaches past the free space so that the words
    // still fit.
    double room = std::max(width_ - 2 * closeButton_->width(), title_->textWidth() + ends);
    titleBar_->setWidth(std::min(titleBarWidth_, room));
    titleBar_->setPosition(std::trunc((width_ - titleBar_->width()) / 2), std::trunc(-titleBar_->height() / 2));

    // As high as its line, so that the words stand in the middle of the bar.
    title_->setWidth(width_);
    title_->setHeight(title_->textHeight() + 2 * TextField::margin);
    title_->setY(std::trunc(-title_->height() / 2));
}

void Window::setTitleVisible(bool visible) {
    if (!hasFrame_) return;
    title_->setVisible(visible);
    titleBar_->setVisible(visible);
}

void Window::startDrag() {
    if (leaving_) return;
    // A window caught while it slides in would otherwise be moved by the motion and the pointer at
    // once.
    stopSliding();
    dragging_ = true;
    // The release may fall on another window that has opened meanwhile.
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN}) listenAnywhere(end, {this, &Window::onRelease});
    listenAnywhere(PointerEvent::MOVE, {this, &Window::onDragged});
    draggedFrom_ = Stage::inst().pointerInput().position();
    Sprite::startDrag();
}

// What a finger pressed isn't tapped once it has carried the window away.
void Window::onDragged(PointerEvent& event) {
    const Point way = event.onStage - draggedFrom_;
    // The larger of the two limits counts. If the hold area is below 15, a move of 9 by 12 is just
    // enough, as its length is 15.
    if (std::hypot(way.x, way.y) < std::max<double>(leastDrag, CoeConfig::TOUCH_SCROLL_HOLD_AREA)) return;
    unlistenAnywhere(PointerEvent::MOVE, {this, &Window::onDragged});
    // Must come before takePress(): a PRESS_TAKEN heard here would run onRelease() and end the
    // drag that is just being claimed.
    unlistenAnywhere(PointerEvent::PRESS_TAKEN, {this, &Window::onRelease});
    Stage::inst().pointerInput().takePress();
}

// Ends the drag without storing the place; onRelease() does that afterwards.
void Window::stopDrag() {
    dragging_ = false;
    for (Name end : {PointerEvent::RELEASE, PointerEvent::PRESS_TAKEN})
        unlistenAnywhere(end, {this, &Window::onRelease});
    unlistenAnywhere(PointerEvent::MOVE, {this, &Window::onDragged});
    Sprite::stopDrag();
}

void Window::setSize(double width, double height) {
    width_ = width;
    height_ = height;
    frame_->setWidth(width);
    frame_->setHeight(height);
    if (hasFrame_) {
        closeButton_->setPosition(std::trunc(width - closeButton_->width() / 3), closeButton_->height() / 3);
        placeTitle();
    }
    fitScreen();
    setOverlaySize(width, height);
    // Resizing through SmartPositions may move the window, but one that holds a side slot must
    // keep its x.
    const double at = x();
    SmartPositions::resize(this);
    const WindowManager& layer = WindowManager::inst();
    if (layer.leftWindow() == this || layer.rightWindow() == this) setX(at);
}

// The narrower screens of the largest class have its windows, but not all the room for them.
void Window::fitScreen() {
    if (CoeConfig::RES_SUFFIX2.empty()) return;
    constexpr double overhang = 12;  // of the close button, and as much at the other side
    const double screen = GamePort::inst().screenWidth();
    // A window 1000 wide on a screen of 900 gets 900 - 24 = 876 and so the scale 0.876. A framed
    // window that still has its first width gets the distance between the left and right places
    // instead, so that two fit side by side. Nothing is enlarged.
    double room = width_ > screen ? screen - 2 * overhang : width_;
    if (hasFrame_ && width_ == halfWidth_) room = CoeConfig::WINDOW_DEFAULT_RIGHT_X - CoeConfig::WINDOW_DEFAULT_LEFT_X;
    setScaleX(std::min(1.0, room / width_));
    setScaleY(scaleX());
}

void Window::setSizeForContent(double width, double height) {
    int border = CoeConfig::WINDOW_BORDER_WIDTH;
    // With a border of 10 and a title bar of 30, content of 400 × 300 needs a window of 420 × 350.
    setSize(width + 2 * border, height + 2 * border + CoeConfig::WINDOW_TITLEBAR_HEIGHT);
}

void Window::setDefaultSize(int kind) {
    if (kind == 0) return setSize(width_, height_);
    setSize(CoeConfig::WINDOW_DEFAULT_BIG_WIDTH, CoeConfig::WINDOW_DEFAULT_BIG_HEIGHT);
}

void Window::setOverlaySize(double width, double height) { wait_->resizeWH(width, height - titleHeight()); }

void Window::setXY(double x, double y) {
    setPosition(x, y);
    SmartPositions::update(this);
}

void Window::setInitXY(double x, double y) {
    setPosition(x, y);
    SmartPositions::update(this, 0, 0, true);
}

void Window::setCenterPosition() {
    GamePort& game = GamePort::inst();
    // Uses the scaled size, as fitScreen() may have shrunk the window: 1000 at 0.876 on a screen
    // of 900 stands at x = 12.
    setXY(std::trunc((game.screenWidth() - width_ * scaleX()) / 2),
          std::trunc((game.screenHeight() - height_ * scaleY()) / 2));
}

void Window::setDefaultXY(int kind) {
    if (kind == 0)
        setPosition(CoeConfig::WINDOW_DEFAULT_LEFT_X, CoeConfig::WINDOW_DEFAULT_LEFT_Y);
    else if (kind == 1)
        setPosition(CoeConfig::WINDOW_DEFAULT_RIGHT_X, CoeConfig::WINDOW_DEFAULT_RIGHT_Y);
    else
        setPosition(CoeConfig::WINDOW_DEFAULT_CENTER_X, CoeConfig::WINDOW_DEFAULT_CENTER_Y);
    SmartPositions::fix(this);
}

void Window::closeWith(DisplayObject* control, bool atOnce) {
    closing_ = control;
    // Drops the sliding handler of an earlier call, so that a control now set to close at once
    // does not do both.
    control->unlisten(core::EventConfig::CLICK, {this, &Window::closeEventHandler});
    if (atOnce)
        control->listen(core::EventConfig::CLICK, {this, "close", [this](Event&) { hide(); }});
    else
        control->listen(core::EventConfig::CLICK, {this, &Window::closeEventHandler});
}

void Window::showModalWait(int command) {
    if (command != 0) requesting_ = command;
    covered_ = true;
    placeWait();
}

bool Window::closeModalWait(int command) {
    // While 7 is awaited, 5 is refused and changes nothing; 7 or 0 ends the wait. The cover still
    // stays if others ask for it.
    if (command != 0 && command != requesting_) return false;
    requesting_ = 0;
    covered_ = false;
    placeWait();
    return true;
}

void Window::onCovered(bool covered) { coverForPage(covered); }

void Window::coverForPage(bool waits) {
    // A count, so each true needs its false: when two wait and one is done, 1 is left and the
    // cover stays.
    askers_ += waits ? 1 : -1;
    placeWait();
}

void Window::placeWait() {
    if (!covered_ && askers_ == 0) {
        remove(wait_.get());
        return;
    }
    if (DisplayObject* control = closing_.get(); control && control->isInside(this)) {
        const Rect place = control->boundsIn(this);
        // The bounds are in the window's coordinates, but the cover starts below the title: a
        // control at y = 10 under a cover at 40 lies at -30 for it.
        wait_->leaveFree({place.x - wait_->x(), place.y - wait_->y(), place.width, place.height});
    }
    // Adding it again also lifts it above content that was added since.
    add(wait_);
}

void Window::setObjectAreaWithHolder(DisplayObject* object, DisplayObject* holder, bool removeHolder) {
    game::Utils::setObjectAreaWithHolder(object, holder, removeHolder);
}

void Window::onAdded() {
    SmartPositions::apply(this);
    onShown();
}

void Window::onRemoved() {
    stopSliding();
    closeModalWait();
    endWaits();
    // A drag listens anywhere, not just on this window, so it would outlast the window's leaving.
    if (dragging_) stopDrag();
    onHide();
}

// Before what is pressed hears of it, and once a press.
void Window::onPress(PointerEvent& event) {
    if (event.phase() == Event::Phase::bubble) return;
    bringToFront();
    auto* pressed = event.targetAs<DisplayObject>();
    if (closeButton_ && pressed->isInside(closeButton_.get())) return;
    // By default only a press above the pane's upper edge drags. With dragAnywhere_ any place will
    // do, unless a pane under the finger can scroll.
    if ((dragAnywhere_ && !scrolls(pressed)) || pointer().y < contentPane_->y()) startDrag();
}

void Window::onRelease() {
    if (!dragging_) return;
    stopDrag();
    SmartPositions::update(this);
}

void Window::closeEventHandler(Event&) {
    // On a screen of 960, a window at x = 10 leaves to the left; one at 500 with a width of 440
    // has 20 left beside it and leaves to the right. Others vanish at once.
    if (x() < edge) return hide(LEFT);
    hide(GamePort::inst().screenWidth() - x() - width() < edge ? RIGHT : AT_ONCE);
}

void Window::onRightClick(PointerEvent& event) {
    auto* field = event.targetAs<TextField>();
    // In an editable field a right click belongs to the text, and a modal window is not closed by
    // it.
    if (!(field && field->editable()) && !modal_) closeEventHandler(event);
}

}  // namespace coe
