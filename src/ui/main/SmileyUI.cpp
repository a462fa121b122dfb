/*
 * Offers the smileys as buttons and inserts the code of a tapped one at the caret of `input`,
 * which the user of this window sets. A press plays the smiley and frames it; the release,
 * wherever it happens, ends both. The click is handled separately from the two and does the
 * inserting.
 */
#include "ui/main/SmileyUI.h"

#include "coe/Anywhere.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "stage/base/Utf.h"

namespace ui {

void SmileyUI::onMade() {
    PopupWindow::onMade();
    const bool small = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320;
    auto panel = core::SwfLib::createObject<Sprite>(small ? "表情面板" : "表情面板2", "smiley");
    contentPane()->add(panel);
    highlight_ = panel->need<DisplayObject>("sel");
    highlight_->setVisible(false);
    highlight_->setTakesPointer(false);
    for (int i = 0; i < panel->count(); ++i) {
        auto* button = dynamic_cast<Clip*>(panel->at(i));
        // The panel also holds other children, such as the highlight. The buttons are the clips
        // whose names begin with an underscore.
        if (!button || !button->name().starts_with('_')) continue;
        button->gotoAndStop(1);
        button->listen(PointerEvent::PRESS, {this, &SmileyUI::onPress});
        // The code is the button's name without its first two characters.
        button->listen(core::EventConfig::CLICK,
                       {this, Name(button->name()), [this, code = button->name().substr(2)](Event&) { insert(code); }});
    }
}

void SmileyUI::onPress(PointerEvent& event) {
    constexpr double border = 3;
    pressed_ = static_cast<Clip*>(event.currentTarget());
    pressed_->gotoAndPlay(1);
    highlight_->setPosition(pressed_->x() - border, pressed_->y() - border);
    highlight_->setVisible(true);
    // The finger may have left the button by then.
    coe::listenAnywhere(PointerEvent::RELEASE, {this, &SmileyUI::onRelease});
}

void SmileyUI::onRelease() {
    // Must name the same event, object and method as the call in onPress(), so that the listener
    // doesn't outlive the press.
    coe::unlistenAnywhere(PointerEvent::RELEASE, {this, &SmileyUI::onRelease});
    pressed_->gotoAndStop(1);
    highlight_->setVisible(false);
}

void SmileyUI::insert(const std::string& code) {
    if (!input) return;
    const int caret = input->caret();
    const std::string text = "/" + code;
    const int length = static_cast<int>(utf::length(text));
    // A code that doesn't fit is left out whole, so no half code gets into the text. A maximum of
    // 0 sets no limit.
    if (input->maxLength() > 0 && input->length() + length > input->maxLength()) return;
    // An empty range replaces nothing, so this inserts. With the caret at 4, "/xin" moves it to 8.
    input->replace(caret, caret, text);
    input->select(caret + length, caret + length);
}

}  // namespace ui
