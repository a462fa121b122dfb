/*
 * Places a bubble with an arrow beside a target and keeps it there until the target is pressed or
 * leaves the stage. showOnSprite stores the target, starts to listen, lays out the text and then
 * calls place; hide undoes this, so that the object can be lent again. A pointer on the main
 * screen stands in the root, so its target is converted from the container's coordinates, and
 * watch places it anew when that target moves. place also sets hole_, on which onPress and
 * canBePressed rely.
 */
#include "ui/guide/GuideSprite.h"

#include "coe/Anywhere.h"
#include "coe/WindowManager.h"
#include "coe/fillAround.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/Constants.h"
#include "mv/World.h"
#include "stage/display/Stage.h"
#include "ui/guide/GuideUI.h"
#include "ui/main/MainUI.h"

namespace ui {

using core::GamePort;
using core::SwfLib;
using game::Constants;
using game::Timers;

namespace {

constexpr double gap = 5;         // between the target and the arrow, and the arrow and the bubble
constexpr double frameSide = 34;  // of the frame's drawing
constexpr double oneLine = 35;    // a text less high fits the smallest bubble
constexpr double smallestBubble = 56, aroundText = 35;

Rect screen() { return {0, 0, double(GamePort::inst().screenWidth()), double(GamePort::inst().screenHeight())}; }

// Where one's coordinates lie in another's.
Matrix between(const DisplayObject& from, const DisplayObject& to) {
    // Goes up from the first object to the stage, then down into the second by the inverse.
    return from.matrixToStage().then(to.matrixToStage().inverse());
}

// A set flag is not enough, since a hidden parent hides its children too. Null counts as visible,
// because the loop ends at once.
bool isVisible(const DisplayObject* object) {
    for (; object; object = object->parent())
        if (!object->visible()) return false;
    return true;
}

}  // namespace

void GuideSprite::onMade() {
    setTakesPointer(false);
    setInsideTakesPointer(false);
    bubble_ = SwfLib::createObject<Sprite>("指引", "guide");
    background_ = bubble_->need<DisplayObject>("background");
    arrow_ = SwfLib::createObject("指引箭头", "guide");
    frame_ = SwfLib::createObject("选择框", "guide");
    text_ = make<TextField>();
    text_->setDefaultFormat({.font = Constants::DEFAULT_FONT,
                             .size = Constants::LARGE_FONT_SIZE,
                             .color = 0xFFFF00,
                             .align = Align::center,
                             .leading = 4});
    text_->setPosition(17, 14);
    text_->setWidth(190);
    text_->setHeight(34);
    text_->setMultiline(true);
    text_->setWraps(true);
    text_->setFitsText(true);
    bubble_->add(text_);
    add(bubble_);
    add(arrow_);
    // Stays without a parent until a modal showing puts it into the root.
    dim_ = make<Sprite>();
}

void GuideSprite::showOnSprite(Container* container, const GuideTarget& target, const std::string& text,
                               Direction direction, bool framed, bool modal) {
    removeFromParent();
    container_ = container;
    target_ = target;
    direction_ = direction;
    modal_ = modal;
    // A point has no listener of its own, so its pointer ends with the container.
    container->listen(Event::REMOVED_FROM_STAGE, {this, &GuideSprite::leave});
    if (DisplayObject* object = this->target()) {
        object->listen(PointerEvent::PRESS, {this, &GuideSprite::leave});
        object->listen(Event::REMOVED_FROM_STAGE, {this, &GuideSprite::leave});
    } else if (std::holds_alternative<Rect>(target)) {
        // A rectangle is no object that could be listened to. Presses are heard everywhere
        // instead, and onPress compares them with hole_.
        coe::listenAnywhere(PointerEvent::PRESS, {this, &GuideSprite::onPress});
    }
    // Must come before place, which measures how far the finished bubble reaches over the upper
    // edge.
    layOut(text, framed);

    inMain_ = modal || (MainUI::exists() && container->isInside(&MainUI::inst()));
    if (!inMain_) {
        container->add(this);
        return place();
    }
    // Added before the pointer, so that it lies below the bubble and the arrow.
    if (modal) GamePort::inst().root()->add(dim_);
    GamePort::inst().root()->add(this);
    place();
    Timers::inst().add(1, 0, {this, &GuideSprite::watch});
    // Needs the hole_ that place has just set. While the target is covered nothing is dimmed;
    // watch turns it on later.
    dim_->setVisible(canBePressed());
}

void GuideSprite::showOnMap(int cellX, int cellY, const std::string& text, Direction direction) {
    // GuideUI reuses a pointer that already has this name, so what is left of its last target goes
    // first.
    hide();
    direction_ = direction;
    layOut(text, false);
    game::Env* ground = mv::World::inst().mainEnv();
    const Point place = ground->pathInfo()->getRealPosition({cellX, cellY});
    setPosition(place.x, place.y);
    ground->add(this);
}

void GuideSprite::hide() {
    removeFromParent();
    clearModal();
    Timers::inst().remove({this, &GuideSprite::watch});
    coe::unlistenAnywhere(PointerEvent::PRESS, {this, &GuideSprite::onPress});
    // target_ and container_ still tell where the listeners are, so both are cleared after this.
    if (DisplayObject* object = target()) {
        object->unlisten(PointerEvent::PRESS, {this, &GuideSprite::leave});
        object->unlisten(Event::REMOVED_FROM_STAGE, {this, &GuideSprite::leave});
    }
    if (container_) container_->unlisten(Event::REMOVED_FROM_STAGE, {this, &GuideSprite::leave});
    container_ = nullptr;
    target_ = Point();
    inMain_ = false;
    placed_.reset();
    // watch may have hidden it along with its container, and the next borrower expects to see it.
    setVisible(true);
}

void GuideSprite::clearModal() {
    modal_ = false;
    dim_->removeFromParent();
}

void GuideSprite::onWinResize() {
    // Also redraws the dimming for the new screen size, which watch would not do for a target that
    // stayed where it was.
    if (inMain_) place();
}

// Goes through GuideUI, which forgets the name and gives the object back to the pool. name() must
// therefore be the key there.
void GuideSprite::leave() { GuideUI::inst().hide(name()); }

void GuideSprite::onPress(PointerEvent& event) {
    if (hole_.contains(event.onStage)) leave();
}

// --- The target

DisplayObject* GuideSprite::target() const {
    auto* object = std::get_if<Ref<DisplayObject>>(&target_);
    return object ? object->get() : nullptr;
}

// Empty for a point, which place takes as the sign to stand right on it, without frame or hole.
std::optional<Rect> GuideSprite::targetRect() const {
    std::optional<Rect> rect;
    if (DisplayObject* object = target()) {
        rect = object->boundsIn(container_.get());
        rect->height = object->height();
    } else if (auto* given = std::get_if<Rect>(&target_)) {
        rect = *given;
    }
    if (rect && inMain_) rect = between(*container_, *GamePort::inst().root()).apply(*rect);
    return rect;
}

bool GuideSprite::canBePressed() const {
    const DisplayObject* wanted = target() ? target() : container_.get();
    if (!wanted || !wanted->stage() || !isVisible(wanted)) return false;
    // The middle of the part on the screen is tested. On a screen 800 wide, a hole from 780 to 820
    // is seen up to 800 and tested at 790.
    const Rect seen = hole_.intersection(screen());
    if (seen.empty()) return false;
    DisplayObject* pressed = wanted->stage()->objectAt({seen.x + seen.width / 2, seen.y + seen.height / 2}, dim_.get());
    return pressed && pressed->isInside(wanted);
}

// The control may move, be covered or be taken away meanwhile.
void GuideSprite::watch() {
    // A target hidden by itself ends the pointer. A hidden container merely hides it, and it comes
    // back with the container.
    if (DisplayObject* object = target(); object && !object->visible()) return leave();
    if (coe::WindowManager::inst().isModal()) clearModal();
    if (targetRect() != placed_) place();
    setVisible(isVisible(container_.get()));
    dim_->setVisible(canBePressed());
}

// --- The looks

void GuideSprite::layOut(const std::string& text, bool framed) {
    text_->setText(text);
    // The text is set before it is measured, and turn needs the new height. A text 34 high gives a
    // bubble of 56, one 60 high gives 95.
    background_->setHeight(text_->height() < oneLine ? smallestBubble : text_->height() + aroundText);
    turn(direction_);
    // A pointer from the pool may still have the frame of its last use.
    framed ? add(frame_) : frame_->removeFromParent();
}

void GuideSprite::turn(Direction direction) {
    direction_ = direction;
    constexpr double turns[] = {0, -90, 90};
    // The directions are indices here: down 0, right 1, left 2. Up is 3, beyond the table, and
    // gets the half turn.
    arrow_->setRotation(direction_ < DIR_UPWARD ? turns[direction_] : 180);
    // The bubble is placed relative to the pointer's origin, which place puts beside the target.
    const double width = background_->width(), height = background_->height();
    switch (direction_) {
        case DIR_DOWNWARD:
            bubble_->setPosition(-width / 2, -(arrow_->height() + height));
            break;
        case DIR_RIGHTWARD:
            bubble_->setPosition(-(arrow_->width() + width), -30);
            break;
        case DIR_LEFTWARD:
            bubble_->setPosition(arrow_->width() + gap, -30);
            break;
        default:
            bubble_->setPosition(-width / 2, arrow_->height() + gap);
    }
}

// For a target at 100,200 that is 40 wide and 20 high, down gives 120,195 and left gives 145,210.
Point GuideSprite::anchorAt(const Rect& rect) const {
    const Point middle{rect.x + rect.width / 2, rect.y + rect.height / 2};
    switch (direction_) {
        case DIR_DOWNWARD:
            return {middle.x, rect.y - gap};
        case DIR_RIGHTWARD:
            return {rect.x - gap, middle.y};
        case DIR_LEFTWARD:
            return {rect.right() + gap, middle.y};
        default:
            return {middle.x, rect.bottom() + gap};
    }
}

bool GuideSprite::hasRoomBelow(const Rect& rect) const {
    // What an upward pointer would take up: with a target ending at 30, an arrow 40 high and a
    // bubble of 56, it ends at 136. Taking off y() turns that into the pointer's own coordinates
    // for toStage.
    const double bottom = rect.bottom() + gap + arrow_->height() + gap + background_->height();
    return toStage({0, bottom - y()}).y <= Stage::inst().stageHeight();
}

void GuideSprite::place() {
    placed_ = targetRect();
    if (!placed_) {
        Point point = std::get<Point>(target_);
        if (inMain_) point = between(*container_, *GamePort::inst().root()).apply(point);
        return setPosition(point.x, point.y);
    }
    const Rect& rect = *placed_;
    const Point anchor = anchorAt(rect);
    setPosition(anchor.x, anchor.y);
    // A bubble whose top lies at -20 on the stage has 20 hidden.
    if (const double hidden = -bubble_->toStage({0, 0}).y; direction_ == DIR_DOWNWARD && hidden > 0) {
        // What stands at the upper edge has its bubble below. What leaves no room there, either, is covered a little.
        if (hasRoomBelow(rect)) {
            turn(DIR_UPWARD);
            // Runs once more at most, as the direction is no longer down. The turn lasts until the
            // next showing.
            return place();
        }
        setY(anchor.y + hidden);
    }
    // The frame is a child, so the pointer's own position is taken off.
    frame_->setPosition(rect.x - x() - 1, rect.y - y() - 1);
    frame_->setScaleX(rect.width / frameSide);
    frame_->setScaleY(rect.height / frameSide);

    const Rect framed{rect.x - 1, rect.y - 1, rect.width, rect.height};
    // Kept in stage coordinates, as presses and objectAt use those.
    hole_ = parent() ? parent()->matrixToStage().apply(framed) : framed;
    if (!modal_) return;
    coe::fillAround(dim_->graphics().clear(), framed, screen(), 0x000000, 0.5);
}

}  // namespace ui
