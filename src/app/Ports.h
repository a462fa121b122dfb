#pragma once
#include "core/ports/GamePort.h"

namespace app {

// Lets the rooms below call the screens and the root: every port that somebody serves is served from here on. The
// screens themselves are made by the first call.
void servePorts();

// What screens ask of the root.
struct GameAnswers : core::GamePort {
    int screenWidth() override;
    int screenHeight() override;
    stage::Container* root() override;
    void showModalWait(core::WaitKind kind) override;
    void closeModalWait() override;
    void alert(const std::string& text, const std::string& caption, std::function<void()> done) override;
    void confirm(const std::string& question, std::function<void()> yes, std::function<void()> no) override;
    void promptResult(const stage::Value& result, bool inBox) override;
    void sysMessage(const std::string& text) override;
    void handleCommand(const std::string& command) override;
    bool handleUserMenu(const std::string& key, const std::string& userId, const std::string& userName) override;
    void doFunction(int number, const std::string& argument) override;
    void disableInput(bool disabled) override;
    void setWideScreen(bool on) override;
    bool mapIsOK(const std::string& sceneId) override;
    void onResourceLoaded1() override;
    void onResourceLoaded2() override;
    void onLoggedIn() override;
    void onLoggedOut() override;
    void doConfirmExit() override;
    void exit() override;
};

}  // namespace app
