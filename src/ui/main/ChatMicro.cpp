/*
 * Shows new chat lines for a short time in a small panel that slides up from below the stage. A
 * line of the chat raises it and sets the timer for sink, while a simple message does neither.
 */
#include "ui/main/ChatMicro.h"

#include <cmath>

#include "game/Timers.h"
#include "stage/display/Stage.h"
#include "stage/motion/Motion.h"

namespace ui {

using game::Timers;

namespace {
constexpr double slide = 0.5;  // seconds
constexpr int shownFor = 200;  // ticks
}  // namespace

ChatMicro::ChatMicro(const Ref<Sprite>& panel) : iOrgHeight(panel->height()), panel_(panel), lines_(make<ChatLines>()) {
    panel_->setTakesPointer(false);
    panel_->setInsideTakesPointer(false);
    lines_->setWidth(panel_->width() - 20);
    // Whole lines only: the panel is for a glance.
    const double room = iOrgHeight - 10, border = 6;
    // With a panel of 100 and lines of 20, room is 90 and four lines fit: the height is 86, and
    // the 4 left over are split above and below.
    const double height = std::floor((room - border) / ChatLines::lineHeight()) * ChatLines::lineHeight() + border;
    lines_->setHeight(height);
    lines_->setPosition(2, 2 + (room - height) / 2);
    panel_->add(lines_);
    panel_->setY(Stage::inst().stageHeight() + 10);
}

void ChatMicro::addMsg(const Ref<Record>&, const Ref<coe::HtmlText>& line) {
    // Must come before the line is added, because rise empties the text.
    if (!shown_) rise();
    Timers::inst().add(shownFor, 1, {this, &ChatMicro::sink});
    lines_->add(line, {15, 5}, true);
}

void ChatMicro::addSimpleMsg(const std::string& markup) { lines_->add(markup, {5, 2}); }

void ChatMicro::rise() {
    // bottomY has to be set by now, as the panel's target is reckoned from it.
    shown_ = true;
    lines_->setText("");
    panel_->setY(Stage::inst().stageHeight());
    Motion::start(panel_.get(), slide, {{Property::y, bottomY - iOrgHeight}});
}

void ChatMicro::sink() {
    // Cleared as the sinking starts, so a line that comes meanwhile raises the panel again with an
    // empty text.
    shown_ = false;
    Motion::start(panel_.get(), slide, {{Property::y, Stage::inst().stageHeight() + 10.0}});
}

}  // namespace ui
