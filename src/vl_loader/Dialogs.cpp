/*
 * Shows message, confirm and quit boxes in the middle of the screen and passes on the button that
 * was tapped. makeBoxes has to run before a box can be opened. The boxes share one answer_, so
 * opening one replaces the answer of the one before; close() takes the box away and gives the
 * answer. After quitBox the flag quitting_ stays set, and requests for other boxes are ignored.
 */
#include "vl_loader/Dialogs.h"

#include <cmath>

#include "stage/device/Device.h"
#include "stage/text/TextField.h"
#include "vl_loader/LoaderCore.h"

namespace vl_loader {

void Dialogs::quit() {
    Device::inst().keepAwake(false);
    Device::inst().exit(0);
}

void Dialogs::makeBoxes(const std::string& message, const std::string& confirm, bool ownQuitBox) {
    messageBox_ = makeBox(message);
    confirmBox_ = makeBox(confirm);
    // Without a box of its own the quit box is the message box. Its button is then not wired a
    // second time below, as one tap would call close() twice.
    quitBox_ = ownQuitBox ? makeBox(message) : messageBox_;
    auto tap = [this](Clip* box, const char* button, int answer) {
        box->need<Sprite>(button)->listen(PointerEvent::CLICK,
                                          {this, button, [this, box, answer](Event&) { close(*box, answer); }});
    };
    tap(messageBox_.get(), "btnOK", 0);
    tap(confirmBox_.get(), "btnOK", 0);
    tap(confirmBox_.get(), "btnCancel", 1);
    if (ownQuitBox) tap(quitBox_.get(), "btnOK", 0);
}

Ref<Clip> Dialogs::makeBox(const std::string& symbol) {
    auto box = LoaderCore::inst().createObject<Clip>(symbol);
    // A tap on a label is one on its button.
    for (const char* label : {"txtTitle", "txtTitle1", "txtTitle2"})
        if (auto* text = box->find<TextField>(label)) text->setTakesPointer(false);
    const auto* message = box->need<TextField>("tfMessage");
    // The room is noted before open() changes the field's height and place, so each text is fitted
    // to the original area. The box made last sets it for all, so their message fields should have
    // the same area.
    messageRoom_ = {message->x(), message->y(), message->width(), message->height()};
    return box;
}

void Dialogs::open(Clip& box, const std::string& text) {
    if (parent()) parent()->add(this);
    auto* message = box.need<TextField>("tfMessage");
    message->setText(text);
    // With a room 100 high at y 50, a text 36.4 high and a margin of 2, the field becomes 37 + 4 =
    // 41 high and moves to 50 + 29 = 79. A longer text gets the height of the room and no more.
    message->setHeight(std::min(std::ceil(message->textHeight()) + 2 * TextField::margin, messageRoom_.height));
    message->setY(messageRoom_.y + std::trunc((messageRoom_.height - message->height()) / 2));
    const LoaderCore& core = LoaderCore::inst();
    box.setPosition(std::trunc((core.screenWidth() - box.width()) / 2),
                    std::trunc((core.screenHeight() - box.height()) / 2));
    add(&box);
}

// The answer is forgotten before it is given, so that it may open a box with an answer of its own.
void Dialogs::close(Clip& box, int answer) {
    remove(&box);
    if (auto given = std::exchange(answer_, {})) given(answer);
}

void Dialogs::confirmBox(const std::string& text, std::function<void(int)> answer) {
    if (quitting_) return;
    askingToQuit_ = false;
    answer_ = std::move(answer);
    open(*confirmBox_, text);
}

void Dialogs::messageBox(const std::string& text, std::function<void()> answer, bool showOK,
                         const std::string& caption) {
    if (quitting_) return;
    remove(confirmBox_.get());  // which has no answer any more
    // The button's number means nothing here, and the caller may give no answer at all.
    answer_ = [answer = std::move(answer)](int) {
        if (answer) answer();
    };
    open(*messageBox_, text);
    // The button and caption are set on each opening because the box is reused. Without the button
    // the box stays until code removes it.
    messageBox_->need<Sprite>("btnOK")->setVisible(showOK);
    if (auto* label = messageBox_->find<TextField>("txtTitle")) {
        label->setText(caption);
        label->setVisible(showOK);
    }
}

void Dialogs::closeMessageBox() {
    // The answer is dropped, not given: whoever opened the box hears nothing.
    answer_ = {};
    remove(messageBox_.get());
}

void Dialogs::quitBox(const std::string& text) {
    quitting_ = true;
    answer_ = [](int) { quit(); };
    // The quit box may be the message box itself, so the others are removed before it is opened.
    for (const auto& box : {confirmBox_, messageBox_}) remove(box.get());
    open(*quitBox_, text);
}

void Dialogs::askToQuit(const std::string& text) {
    if (quitting_) return;
    const bool asked = confirmBox_->parent();
    // The quit question is already open, so just its text changes. Wrapping it once more would
    // make Cancel lead back to the same question.
    if (asked && askingToQuit_) return open(*confirmBox_, text);
    const std::string question = confirmBox_->need<TextField>("tfMessage")->text();
    // Cancel restores what the question displaced. If another question was open, it returns with
    // its text and answer; if not, the earlier answer is put back, as a message box still on the
    // screen may need it.
    confirmBox(text, [this, asked, question, earlier = answer_](int answer) {
        if (answer == 0) return quit();
        if (asked) return confirmBox(question, earlier);
        answer_ = earlier;
    });
    // This has to follow confirmBox, which clears the flag.
    askingToQuit_ = true;
}

}  // namespace vl_loader
