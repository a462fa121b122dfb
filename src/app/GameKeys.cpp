/*
 * Turns key events into game actions. The back key undoes one layer per press: a window, then the
 * browser, and with neither open it asks about leaving. Other keys are ignored while input is
 * disabled or an editable field has them, and are stopped while the waiting veil is up or the
 * scene is not ready. What passes becomes one lower-case character, which pressKey tries on a
 * modal window, the fixed bindings and the player's own shortcuts, in that order.
 */
#include "app/Game.h"
#include "coe/WindowManager.h"
#include "core/GameFunction.h"
#include "core/Personality.h"
#include "mv/World.h"
#include "partner/BrowserUI.h"
#include "stage/base/Utf.h"
#include "stage/text/TextField.h"
#include "ui/MessageDialog.h"
#include "ui/ModalWaitingUI.h"
#include "ui/ReliveDialog.h"
#include "ui/main/MainUI.h"
#include "ui/main/TalkUI.h"

// The keyboard, and the keys of a phone.
namespace app {

using coe::WindowManager;

namespace {
void closeTopWindow() {
    WindowManager& windows = WindowManager::inst();
    coe::Window* top = windows.getPopupWindow();
    if (!top) top = windows.getTopWindow();
    // With the TalkUI on top nothing closes, not even a window beneath it.
    if (top && !dynamic_cast<ui::TalkUI*>(top)) top->hide();
}
}  // namespace

void Game::onSystemKey(KeyEvent& event) {
    if (event.code != key::back) return;
    event.prevent();
    event.stop();
    coe::Window* top = WindowManager::inst().getTopWindow();
    if (top && top == iMessageDialog.get())
        iMessageDialog->close();  // its button may be the only way on, after a lost connection for instance
    else if (top && !dynamic_cast<ui::ReliveDialog*>(top))  // which is the only way back to life
        top->hide();
    else if (partner::BrowserUI::isOpened())
        partner::BrowserUI::inst().hide();
    else
        doConfirmExit();
}

void Game::onKey(KeyEvent& event) {
    if (iInputDisabled) return;
    const auto* field = event.targetAs<TextField>();
    if (field && field->editable()) return;
    if (iModalWaitingUI->parent() || !mv::World::inst().sceneReady) return event.stop();
    // Escape and tab type nothing; their codes are those of the control characters.
    const char32_t character = event.code < key::space ? static_cast<char32_t>(event.code) : event.character;
    // 'A' is 65, and 65 + 32 is 97, 'a', so shift and caps lock do not change which shortcut is
    // found. A key without a character ends here.
    if (character) pressKey(character >= 'A' && character <= 'Z' ? character + 32 : character);
}

void Game::pressKey(char32_t character) {
    WindowManager& windows = WindowManager::inst();
    std::string text;
    utf::append(text, character);
    auto tellTopWindow = [&] {
        if (coe::Window* top = windows.getTopWindow()) top->onPressKey(text);
    };

    if (windows.isModal()) return tellTopWindow();
    if (character >= '0' && character <= '9')
        return ui::MainUI::inst().hotkeyBar().fireHotkey(static_cast<int>(character - '0'));
    if (character == key::space) {
        if (windows.dragingIcon()) windows.stopDragIcon(true);
        return mv::World::inst().pickNearestItem();
    }
    if (character == key::escape) return closeTopWindow();
    if (character == key::tab || character == '`') return doFunction(core::FN_ATTACK);

    const std::string function = core::Personality::inst().get("shortcut." + text);
    if (function.empty()) return tellTopWindow();
    // A shortcut holds a function number and, after the first colon, an argument: "12:abc" runs
    // function 12 with "abc", while a plain "12" passes an empty one.
    const size_t colon = function.find(':');
    doFunction(Value(function.substr(0, colon)).integer(),
               colon == std::string::npos ? "" : function.substr(colon + 1));
}

}  // namespace app
