/*
 * Hands over to a newer core or to the game once the data folder is ready. loadGame() puts up the
 * wait text and leads to startLoading(), which holds back until the splash has gone. Then newCore_
 * decides: the shell is asked to restart, or loadModule() creates the game and startGame() puts it
 * on the stage. A game that can't be created ends in a quit box, while one that fails to start
 * leads back to the version check.
 */
#include "game/Logger.h"
#include "game/Timers.h"
#include "game/update/Signature.h"
#include "game/update/UpdatePlan.h"
#include "stage/display/Stage.h"
#include "stage/files/Files.h"
#include "stage/loop/Loop.h"
#include "stage/module/Module.h"
#include "vl_loader/LoaderCore.h"
#include "vl_loader/RegisterApplet.h"

// Starting what was installed: a newer core, or the game.
namespace vl_loader {

using game::Logger;
using game::Timers;

void LoaderCore::loadGame() {
    RegisterApplet::run();
    screens_->showWait("正在载入游戏...");
    // One tick later, so that the wait text can be drawn before the loading holds up the frame.
    Timers::inst().add(1, 1, {this, &LoaderCore::startLoading});
}

void LoaderCore::startLoading() {
    // Set before the check, so that notifyFlashScreenGone() knows to call again when the splash
    // was what held this back.
    readyToLoadGame_ = true;
    if (flashScreen_ || disposed_) return;
    readyToLoadGame_ = false;
    if (!newCore_) return loadModule();
    screens_->closeWait();
    // The next core opens the log anew for itself.
    Logger::setOpened(false);
    if (!shell()) return;
    const Value& offered = updater_->serverVersion()["game"]["ver"];
    // The higher of the offered and the installed version: 380 offered and 382 installed gives
    // 382.
    shell()->set("fetchedCore", std::max(offered.integer(), updater_->localVersion().integer(game::GAME_VER)));
    // The shell chooses among the cores again. This one stays on screen until its successor sends
    // INIT.
    Ref<ModuleRoot>(shell())->call("restart");
}

void LoaderCore::notifyFlashScreenGone() {
    flashScreen_ = nullptr;
    if (readyToLoadGame_) startLoading();
}

void LoaderCore::loadModule() {
    std::string problem;
    Ref<ModuleRoot> game;
    try {
        game = createGame();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    // Outside the try block, since a game that was created but fails to start is handled by
    // onGameFailed() instead.
    if (game) return startGame(game);
    screens_->closeWait();
    showQuitBox("无法载入游戏，程序文件不存在\n" + problem);
}

// One that is built into the app, the installed one, or the one that came with the app, which needs no signature.
Ref<ModuleRoot> LoaderCore::createGame() {
    if (shell())
        if (Ref<ModuleRoot> embedded = shell()->call("createEmbedMain").as<ModuleRoot>()) return embedded;
    const std::string own = files::appFolder() + "/res/lib/Cloudmere";
    Bytes code;
    try {
        code = game::readCode(updater_->resBasePath() + "/res/lib/Cloudmere");
    } catch (const std::exception& error) {
        // Without a copy in the app, the first error goes on to loadModule(), which shows it in
        // the quit box.
        if (!files::exists(own)) throw;
        Logger::print(error.what());
        code = files::read(own);
    }
    return Module::load(code)->create("Cloudmere");
}

void LoaderCore::startGame(const Ref<ModuleRoot>& game) {
    Stage* stage = this->stage();
    // From here the back key is the game's; onGameFailed() takes it back.
    stage->unlisten(KeyEvent::DOWN, {this, &LoaderCore::onKey});
    try {
        stage->add(game);
        game->call("init");
        // Only after "init" has succeeded. On failure the lock is kept, because the check that
        // follows may write to the data folder again.
        updater_->unlock();
    } catch (const std::exception& error) {
        onGameFailed(game, error.what());
    }
}

// Half a game must not stay in front of the box, nor listen to keys.
void LoaderCore::onGameFailed(const Ref<ModuleRoot>& game, const std::string& text) {
    Loop::inst().guard([&] { game->dispose(); });
    game->removeFromParent();
    stage()->listen(KeyEvent::DOWN, {this, &LoaderCore::onKey});
    screens_->closeWait();
    Logger::print("load game error: " + text, Logger::TYPE_GENERAL, Logger::SEVERITY_ERROR);
    // Comes before the box, whose answer starts the check on the same updater.
    updater_->distrustLibrary();
    screens_->messageBox("载入游戏失败，游戏程序文件可能已经损坏\n" + text, [this] { updater_->checkVersion(); });
}

}  // namespace vl_loader
