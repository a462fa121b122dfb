/*
 * Joins a rich text field to a scrolling pane. Each change of the text goes to the field and then
 * through refresh(), which fits the field's height to the text before the pane refreshes itself.
 * Between start() and finish() a timer keeps telling the field which stretch of it is in view, so
 * that its pictures can rest elsewhere.
 */
#include "coe/RichTextArea.h"

#include <algorithm>

#include "coe/CoeAssets.h"
#include "game/Timers.h"
#include "stage/base/Numbers.h"

namespace coe {

namespace {
constexpr int roomBelow = 10;  // with the margins of the text
}

void RichTextArea::onMade() {
    // Made before the pane's own onMade(), because setWidth() and setHeight() use it and need it
    // from their first call.
    iTextBackground = CoeAssets::createObject<DisplayObject>("文本框背景");
    iTextBackground->setTakesPointer(false);
    iTextBackground->setVisible(false);
    ScrollPane::onMade();
    addAt(iTextBackground, 1);  // above the sprite's own
    textField()->setMultiline(true);
    textField()->setWordWrap(true);
    setPaddings({.left = 1, .right = 1, .top = 2, .bottom = 2});
    // An empty stretch stands for nothing in view, until start() gives the real one.
    textField()->setSeen(0, 0);
}

void RichTextArea::start() {
    ScrollPane::start();
    showSeen();
    game::Timers::inst().add(1, 0, {this, &RichTextArea::showSeen});
}

void RichTextArea::finish() {
    ScrollPane::finish();
    game::Timers::inst().remove({this, &RichTextArea::showSeen});
    textField()->setSeen(0, 0);
}

// On every frame: the text moves with fingers, throws and code.
void RichTextArea::showSeen() {
    const double top = scrolled();
    textField()->setSeen(top, top + displayHeight());
}

void RichTextArea::setWidth(double width) {
    ScrollPane::setWidth(width);
    textField()->setWidth(width);
    iTextBackground->setWidth(width);
}

void RichTextArea::setHeight(double height) {
    ScrollPane::setHeight(height);
    iTextBackground->setHeight(height);
}

void RichTextArea::refresh() {
    // What fits without all that room needn't scroll for it.
    const double text = whole(textField()->textHeight()), free = displayHeight() - text;
    // In a display height of 100, a text of 60 gets a field of 70, one of 95 only the 5 left, so
    // 100, and one of 120 gets 130 and scrolls.
    textField()->setHeight(text + (free >= 0 ? std::min<double>(free, roomBelow) : roomBelow));
    ScrollPane::refresh();
}

void RichTextArea::setText(std::string_view text) {
    textField()->setText(text);
    refresh();
}

void RichTextArea::setHtmlText(std::string_view markup) {
    textField()->setHtmlText(markup);
    refresh();
}

void RichTextArea::appendText(std::string_view text) {
    textField()->appendText(text);
    refresh();
}

void RichTextArea::appendHtmlText(std::string_view markup) {
    textField()->appendHtmlText(markup);
    refresh();
}

void RichTextArea::appendParsedHtmlText(const Ref<HtmlText>& parsed) {
    textField()->appendParsedHtmlText(parsed);
    refresh();
}

}  // namespace coe
