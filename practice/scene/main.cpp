// The practice world to play in; with "game" the game itself on the practice servers, from its login on. Without a
// display it leaves pictures of a tour.
#include <iostream>

#include "app/Game.h"
#include "core/AccountInfo.h"
#include "game/Logger.h"
#include "practice/scene/Scene.h"
#include "practice/scene/Tour.h"
#include "practice/server/World.h"
#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/files/Files.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"

// They answer as long as the program runs.
static stage::Ref<practice::World> servers;

static void openGame() {
    stage::files::setFolders(test::built(), test::built() + "/practice/documents");
    servers = stage::make<practice::World>(test::built());
    servers->land->lively = true;
    servers->roles = {{.id = "u1", .name = "云小溪", .faction = 1, .sex = 2, .level = 12}};
    auto game = stage::make<app::Game>();
    stage::Stage::inst().add(game);
    game->init();
    servers->receiveClient();
    if (core::AccountInfo::account.empty()) {
        core::AccountInfo::account = "player";
        core::AccountInfo::password = servers->accounts["player"];
    }
}

static int play(bool wholeGame) {
    stage::Stage& stage = stage::Stage::inst();
    stage::Loop::inst().onError.add({&stage, "print", [](const std::string& text) { std::cerr << text << '\n'; }});
    stage.open(stage::make<stage::WindowScreen>("清溪", 1280, 720));
    if (wholeGame)
        openGame();
    else
        practice::Scene::open(test::built());
    stage::Frames::start();
    return stage::Loop::inst().run();
}

int main(int count, char** arguments) {
    try {
        game::Logger::init(1, test::built() + "/practice.txt");  // off, unless a debugger looks on
        if (stage::WindowScreen::hasDisplay()) return play(count > 1 && std::string(arguments[1]) == "game");
        practice::tour();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
