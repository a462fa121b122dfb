/*
 * Scrolls the built-in stories upwards through a masked window, beginning again after the last.
 * setWindow() and setFont() must come before start(), since show() places each text by the
 * window's height and the line's height. A timer then drives scroll(), which moves the text and
 * goes to the next story once the last line has left the window, until dispose() removes the
 * timer.
 */
#include "vl_loader/IntroText.h"

#include "game/Timers.h"
#include "stage/base/Embedded.h"

// The folder is a definition of the build.
EMBEDDED_FILE(intro_1, INTRO_FOLDER "/1.txt");
EMBEDDED_FILE(intro_2, INTRO_FOLDER "/2.txt");
EMBEDDED_FILE(intro_3, INTRO_FOLDER "/3.txt");
EMBEDDED_FILE(intro_4, INTRO_FOLDER "/4.txt");
EMBEDDED_FILE(intro_5, INTRO_FOLDER "/5.txt");
EMBEDDED_FILE(intro_6, INTRO_FOLDER "/6.txt");

namespace vl_loader {

using game::Timers;

namespace {
constexpr const char* fonts = "黑体,Chinese-Hei,DroidSerif,DroidSansFallback,monospace,Arial,Helvetica";
constexpr int stories = 6;

std::string_view story(int index) {
    const std::pair<const char*, const char*> all[stories] = {{intro_1, intro_1_end}, {intro_2, intro_2_end},
                                                              {intro_3, intro_3_end}, {intro_4, intro_4_end},
                                                              {intro_5, intro_5_end}, {intro_6, intro_6_end}};
    // The length comes from the two ends of the embedded data, so no closing zero is needed. The
    // view points into that data and copies nothing.
    std::string_view text(all[index].first, static_cast<size_t>(all[index].second - all[index].first));
    constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
    if (text.starts_with(byteOrderMark)) text.remove_prefix(byteOrderMark.size());
    return text;
}
}  // namespace

void IntroText::onMade() {
    text_->setMultiline(true);
    text_->setWraps(true);
    text_->setFitsText(true);
    text_->setTakesPointer(false);
    // Two shadows in opposite directions, 45 and 225 degrees, edge the white letters on both
    // sides.
    const DropShadow outline{.distance = 1, .angle = 45, .blurX = 1, .blurY = 1, .strength = 2};
    DropShadow opposite = outline;
    opposite.angle = 225;
    text_->setFilters({outline, opposite});
    add(text_);
}

void IntroText::setWindow(double width, double height, double textX, double textWidth) {
    windowHeight_ = height;
    setMask(Rect{0, 0, width, height});
    text_->setX(textX);
    text_->setWidth(textWidth);
}

void IntroText::setFont(int size, int lineHeight) {
    lineHeight_ = lineHeight;
    text_->setDefaultFormat({.font = fonts, .size = size, .color = 0xFFFFFF, .bold = true});
}

void IntroText::start() {
    index_ = 0;
    show();
    Timers::inst().add(2, 0, {this, &IntroText::scroll});
}

// One line of it shows at the bottom.
void IntroText::show() {
    text_->setMarkup(story(index_));
    text_->setY(windowHeight_ - lineHeight_);
}

void IntroText::scroll() {
    text_->setY(text_->y() - 1);
    // With a window of 200, a line of 30 and a text 500 high, y starts at 170 and the story
    // changes at -501, after 671 calls.
    if (text_->y() >= -text_->height()) return;
    // After index 5 comes 0. onNext is called with the new story already in place, and not for the
    // first one, which start() shows.
    index_ = (index_ + 1) % stories;
    show();
    if (onNext) onNext();
}

void IntroText::dispose() {
    removeFromParent();
    Timers::inst().remove({this, &IntroText::scroll});
}

}  // namespace vl_loader
