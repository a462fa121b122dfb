/*
 * Puts message, confirm and quit boxes on one shared shade above the root. A box is built on first
 * use and kept; open() sets its text and lays it on the shade, and close() takes it off and drops
 * the shade with the last one. The callers' functions wait in done_ and answer_ until a button is
 * tapped.
 */
#include "ui/login/MiniDialogs.h"

#include "coe/CoeConfig.h"
#include "coe/WindowManager.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

using core::GamePort;
using core::SwfLib;
using core::Texts;

namespace {

// The field takes no pointer, so a caption laid over a button lets the tap through to it.
Ref<TextField> plainText(const std::string& name, const std::string& text, const Rect& place, Align align) {
    auto field = make<TextField>();
    field->setName(name);
    field->setTakesPointer(false);
    field->setDefaultFormat({.font = coe::CoeConfig::DEFAULT_FONT, .size = 20, .color = 0xFFFFFF, .align = align});
    field->setMultiline(true);
    field->setWraps(true);
    field->setWidth(place.width);
    field->setHeight(place.height);
    field->setPosition(place.x, place.y);
    field->setText(text);
    return field;
}

// For the day on which the art itself can't be loaded.
Ref<Container> plainBox() {
    // The children bear the names that the art uses, because open() needs "tfMessage" and
    // quitBox() ties its handler to "btnOK".
    auto box = make<Sprite>();
    box->graphics().fill(0x1D110C).line(2, 0xC3974C).roundRect(0, 0, 440, 280, 8);
    box->add(plainText("tfMessage", "", {20, 20, 400, 180}, Align::left));
    auto button = make<Sprite>();
    button->setName("btnOK");
    button->graphics().fill(0x1E6256).roundRect(0, 0, 140, 44, 8);
    button->setPosition(150, 216);
    box->add(button);
    box->add(plainText("txtTitle", Texts::text("ok"), {150, 224, 140, 32}, Align::center));
    return box;
}

Ref<Container> makeBox(const char* symbol) {
    Ref<Container> box = SwfLib::createObject<Container>(symbol, "account");
    // A caption that the symbol lacks is skipped, so the same loop serves boxes with different
    // captions.
    for (const char* caption : {"txtTitle", "txtTitle1", "txtTitle2"})
        if (DisplayObject* text = box->find(caption)) text->setTakesPointer(false);
    return box;
}

}  // namespace

void MiniDialogs::onResized() {
    constexpr uint32_t shade = 0x333333;
    // Cleared first, else each call would lay another shade over the last and darken it. open()
    // calls this too, which is how a new box gets centred.
    graphics().clear().fill(shade, 0.2).rect(0, 0, GamePort::inst().screenWidth(), GamePort::inst().screenHeight());
    for (int i = 0; i < count(); ++i) centre(*at(i), at(i)->width(), at(i)->height());
}

void MiniDialogs::open(Ref<Container>& box, const std::string& text) {
    Container* root = GamePort::inst().root();
    root->add(this);
    // Added after the shade, so that the windows lie above it.
    root->add(&coe::WindowManager::inst());
    box->need<TextField>("tfMessage")->setText(text);
    add(box);
    onResized();
}

// The shade stays for as long as there is something on it: closing one box must not take another one along.
void MiniDialogs::close(const Ref<Container>& box) {
    if (box) remove(box.get());
    if (count() == 0) removeFromParent();
}

void MiniDialogs::messageBox(const std::string& text, std::function<void()> done, bool showOK,
                             const std::string& caption) {
    if (!iMessageBox) {
        iMessageBox = makeBox("mobileMsgBox");
        onTap(*iMessageBox, "btnOK", {this, &MiniDialogs::onMessageClosed});
    }
    // A second message while the box is up replaces the function of the first, which is then never
    // called.
    done_ = std::move(done);
    open(iMessageBox, text);
    fill(*iMessageBox, {{"txtTitle", caption.empty() ? Texts::text("ok") : caption}});
    // Set on each call, since the box is reused and the one before may have hidden its button.
    for (const char* part : {"btnOK", "txtTitle"}) iMessageBox->need<DisplayObject>(part)->setVisible(showOK);
}

void MiniDialogs::closeMessageBox() {
    // Emptied first, so that onMessageClosed() finds nothing to call.
    done_ = {};
    onMessageClosed();
}

void MiniDialogs::onMessageClosed() {
    close(iMessageBox);
    // done_ is emptied before the call, so the function may open another message box and its new
    // done_ survives.
    if (auto done = std::exchange(done_, {})) done();
}

void MiniDialogs::confirmBox(const std::string& text, std::function<void(int)> answer) {
    if (!iConfirmBox) {
        iConfirmBox = makeBox("mobileConfirmBox");
        onTap(*iConfirmBox, "btnOK", {this, "ok", [this](Event&) { this->answer(0); }});
        onTap(*iConfirmBox, "btnCancel", {this, "cancel", [this](Event&) { this->answer(1); }});
    }
    answer_ = std::move(answer);
    open(iConfirmBox, text);
}

void MiniDialogs::answer(int answer) {
    close(iConfirmBox);
    // As with done_, the member is free again before the call, and the function may ask the next
    // question itself.
    if (auto asked = std::exchange(answer_, {})) asked(answer);
}

void MiniDialogs::quitBox(const std::string& text) {
    if (!iQuitBox) {
        // The library must be there and must also hold the symbol. The choice is made once: a
        // plain box stays in use even if the art arrives later.
        const bool hasArt = SwfLib::ready("account") && !SwfLib::getClass("mobileMsgBox", "account").empty();
        iQuitBox = hasArt ? makeBox("mobileMsgBox") : plainBox();
        onTap(*iQuitBox, "btnOK", {this, &MiniDialogs::onQuit});
    }
    open(iQuitBox, text);
}

void MiniDialogs::onQuit() {
    close(iQuitBox);
    GamePort::inst().exit();
}

}  // namespace ui
