/*
 * Shows one message at a time and keeps the displaced ones that still have a callback on a stack.
 * Opening fills the window anew, while closing hides it, runs the callback and then brings back
 * the message displaced last. A tapped link closes the message in the same way before its command
 * runs.
 */
#include "ui/MessageDialog.h"

#include "core/EventConfig.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/loop/Loop.h"

namespace ui {

using core::Texts;

void MessageDialog::onMade() {
    PromptWindow::onMade();
    setDragAnywhere(true);
    iText = make<coe::RichTextField>();
    iText->setMultiline(true);
    iText->setWordWrap(true);
    iText->setAutoSize(true);
    iText->setSelectable(false);
    iText->setWidth(textWidth());
    iText->setDefaultTextFormat({.font = coe::CoeConfig::DEFAULT_FONT,
                                 .size = coe::CoeConfig::SMALL_FONT_SIZE,
                                 .color = 0xFFFFFF,
                                 .bold = true,
                                 .leading = 5});
    iText->ALinkFormat = {{.color = 0xFFFF00, .underline = true}};
    iText->listen(TextEvent::LINK, {this, &MessageDialog::onLink});
    iForm->addObject("text", {}, iText);
    iForm->newLine();
    iButton = iForm->addButton("ok", Texts::text("ok"), Align::right);
    iButton->setKind(coe::AutoFitButton::Kind::main);
    iButton->listen(core::EventConfig::CLICK, {this, &MessageDialog::close});
}

void MessageDialog::open(const std::string& text, const std::string& caption, std::function<void()> done) {
    // Messages without a caption never count as the same, though their buttons all say "ok".
    auto offersTheSame = [&](const Message& other) { return !caption.empty() && other.caption == caption; };
    // Pushed before the erasing, so the shown message is dropped, too, if its caption equals the
    // new one. A message without a callback is simply replaced.
    if (isShowing() && shown_.done) waiting_.push_back(std::move(shown_));
    std::erase_if(waiting_, offersTheSame);
    put({text, caption, std::move(done)});
}

void MessageDialog::put(Message message) {
    shown_ = std::move(message);
    iText->setHtmlText(game::UtilsStr::markupOf(shown_.text));
    iButton->setText(shown_.caption.empty() ? Texts::text("ok") : shown_.caption);
    fitToForm();
    setCenterPosition();
    show();
}

void MessageDialog::close() {
    hide();
    // Let go first: the call may open the next message.
    if (auto done = std::exchange(shown_.done, {})) Loop::inst().guard(done);
    // If the callback has opened another message, the waiting ones stay until that one is closed.
    if (isShowing() || waiting_.empty()) return;
    Message next = std::move(waiting_.back());
    waiting_.pop_back();
    put(std::move(next));
}

void MessageDialog::onLink(TextEvent& event) {
    // Taken before close(), which may already put another text into the field that sent the event.
    const std::string command = event.text;
    close();
    core::GamePort::inst().handleCommand(command);
}

}  // namespace ui
