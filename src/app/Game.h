#pragma once
#include <functional>
#include <string>

#include "core/ports/GamePort.h"
#include "stage/files/SharedStore.h"
#include "stage/input/KeyEvent.h"
#include "stage/module/ModuleRoot.h"

namespace ui {
class ConfirmDialog;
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
// Game.cpp has the start and its turning points, GamePrompts.cpp the prompts, GameCommands.cpp the commands,
// GameKeys.cpp the keys.
class Game : public ModuleRoot {
public:
    Game();
    static Game& inst();

    int screenWidth() const { return iScreenWidth; }
    int screenHeight() const { return iScreenHeight; }

    // The start; the root is on the stage. The installed app around the game, if any, is the stage's first child.
    virtual void init();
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

    void disableInput(bool disabled);
    void setWideScreen(bool on);
    void doConfirmExit();
    void exit();

    // As a module: "init" starts the game.
    Value call(const std::string& operation, const std::vector<Value>& arguments = {}) override;

protected:
    ~Game() override;
    // The installed app around the game, or null.
    ModuleRoot* shell();

private:
    void addLayers();
    static void makeHearingWindows();
    void configure();
    void chooseResources();
    void measureScreen();
    void onResized();
    void setUpLibraries();
    void startPartner();
    void nameWindow();
    void placeVeil();
    void forgetRole();
    void closeWindowsOfRole();

    void move(const std::vector<std::string>& words);
    void touch(const std::string& command, const std::vector<std::string>& words);
    void openWindow(const std::string& name, const std::string& skill);

    void onSystemKey(KeyEvent& event);
    void onKey(KeyEvent& event);
    void pressKey(char32_t character);

    std::string iRole;  // who played last
    bool iInputDisabled = false;
    int iScreenWidth = 0, iScreenHeight = 0;
    int iLeastWidth = 0, iLeastHeight = 0;  // for which the controls are made
    Ref<SharedStore> iCookie;               // held, so that its data are read once
    Ref<WideScreen> iWideScreen;
    Ref<ui::ModalWaitingUI> iModalWaitingUI;
    Ref<ui::MessageDialog> iMessageDialog;
    Ref<ui::ConfirmDialog> iConfirmDialog;
};

}  // namespace app
