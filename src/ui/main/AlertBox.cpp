/*
 * Runs alert texts one after another through a strip near the top of the screen. Having a parent
 * is the mark of being busy: show() then queues the text, and onSeen() takes the next one after a
 * while or removes the box when none is left.
 */
#include "ui/main/AlertBox.h"

#include "coe/CoeConfig.h"
#include "coe/SmartPositions.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"
#include "stage/loop/Frames.h"
#include "stage/motion/Motion.h"
#include "ui/main/MainUI.h"

namespace ui {

using coe::CoeConfig;
using coe::SmartPositions;
using game::Constants;
using game::Timers;
using game::UtilsStr;

void AlertBox::onMade() {
    const std::string& screen = CoeConfig::RES_SUFFIX;
    // The third number is the width; the height follows from the font size. An unlisted screen
    // gets the last rectangle.
    const Rect place = screen == coe::SCREEN_1280x720  ? Rect{350, 75, 780}
                       : screen == coe::SCREEN_800x480 ? Rect{250, 50, 470}
                       : screen == coe::SCREEN_480x320 ? Rect{180, 30, 250}
                                                       : Rect{290, 50, 580};
    const double height = CoeConfig::LARGE_FONT_SIZE + 4;
    width_ = place.width;
    setPosition(place.x, place.y);
    SmartPositions::add(this, SmartPositions::HZ_STRETCH, SmartPositions::VT_FIX_TOP, width_, height);
    setTakesPointer(false);
    setInsideTakesPointer(false);
    graphics().fill(0, 0.3).rect(0, 0, width_, height).endFill();
    // The text starts just beyond the right edge and may be longer than the strip; the mask hides
    // what stands out.
    setMask(Rect{0, 0, width_, height});
    text_ = make<TextField>();
    text_->setDefaultFormat(
        {.font = Constants::DEFAULT_FONT, .size = Constants::LARGE_FONT_SIZE, .color = 0xFFFFFF, .leading = 5});
    text_->setFitsText(true);
    text_->setFilters({Glow{.color = 0, .alpha = 1, .blurX = 3, .blurY = 3, .strength = 8}});
    text_->setY(1);
    add(text_);
}

void AlertBox::show(const std::string& ubb) { parent() ? waiting_.push_back(ubb) : showNow(ubb); }

void AlertBox::forget() {
    waiting_.clear();
    removeFromParent();
}

void AlertBox::showNow(const std::string& ubb) {
    constexpr double speed = 180;  // pixels a second
    constexpr double rest = 2;     // from the left edge; what is too long rests with its end in view
    SmartPositions::apply(this);
    MainUI::inst().add(this);
    text_->setMarkup(UtilsStr::markupOf(ubb));
    text_->setX(width_);
    // In a strip 580 wide, a text of 300 stops at 2 after 578 pixels, about 3.2 seconds. One of
    // 700 runs on to -120, so its end meets the right edge.
    const double to = std::min(rest, width_ - text_->width());
    Motion::start(text_.get(), (width_ - to) / speed, {{Property::x, to}}, {.easing = ease::linear});
    // The longer the queue, the shorter the stay: 3 seconds with six or more waiting, 5 with three
    // to five, else 10.
    const int seconds = waiting_.size() > 5 ? 3 : waiting_.size() > 2 ? 5 : 10;
    Timers::inst().add(seconds * Frames::rate, 1, {this, &AlertBox::onSeen});
}

void AlertBox::onSeen() {
    if (waiting_.empty()) return removeFromParent();
    // Moved out before pop_front(), since a reference to the front element would dangle. Popping
    // before showNow() also keeps this text out of the count that sets its time.
    const std::string next = std::move(waiting_.front());
    waiting_.pop_front();
    showNow(next);
}

}  // namespace ui
