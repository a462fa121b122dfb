#pragma once
#include <string>

#include "core/ports/GamePort.h"
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"
#include "stage/files/SharedStore.h"
#include "stage/input/KeyEvent.h"
#include "stage/module/ModuleRoot.h"

namespace ui {
class ConfirmDialog;
class EntryUI;
class MessageDialog;
class ModalWaitingUI;
}  // namespace ui

namespace app {

using namespace stage;
using core::WaitKind;

class WideScreen;

// The root of the game: it owns the world, the entry screens, the window layer and the common dialogs, starts
// everything in a fixed order, and is where every screen finds the shared prompts and commands. Rooms below call
// it through core::GamePort.
//
// Game.cpp has the start and its turning points, GameCommands.cpp the commands, GameKeys.cpp the keyboard.
class Game : public Sprite, public Single<Game> {
public:
    int screenWidth() const { return iScreenWidth; }
    int screenHeight() const { return iScreenHeight; }

    // The start. `shell` is the installed app around the game; null when the game runs alone.
    void init(ModuleRoot* shell);
    void onResourceLoaded1();
    void onResourceLoaded2();
    void onLoggedIn();
    void onLoggedOut();

    void alert(const std::string& text, const std::string& caption = {}, std::function<void()> done = {});
    void confirm(const std::string& question, std::function<void()> yes, std::function<void()> no = {});
    void promptResult(const Value& result, bool inBox = false);
    void showModalWait(WaitKind kind = WaitKind::none);
    void closeModalWait();
    void sysMessage(const std::string& text);

    void handleCommand(const std::string& command);
    bool handleUserMenu(const std::string& key, const std::string& userId, const std::string& userName);
    void doFunction(int number, const std::string& argument = {});

    bool inputDisabled() const { return iInputDisabled; }
    void disableInput(bool disabled);
    void setWideScreen(bool on);
    void doConfirmExit();
    void exit();

    // The small store of this device: "play_theme_song".
    SharedStore& cookie();

private:
    friend class Single<Game>;
    Game();
    ~Game() override;

    bool iInputDisabled = false;
    int iScreenWidth = 0, iScreenHeight = 0;
    Ref<WideScreen> iWideScreen;
    Ref<ui::ModalWaitingUI> iModalWaitingUI;
    Ref<ui::MessageDialog> iMessageDialog;
    Ref<ui::ConfirmDialog> iConfirmDialog;
};

}  // namespace app
