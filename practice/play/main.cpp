// The game on the practice servers, from its login on. Without a display it plays by itself and leaves pictures.
#include <iostream>

#include "app/Cloudmere.h"
#include "core/AccountInfo.h"
#include "practice/play/Tour.h"
#include "practice/server/World.h"
#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/files/Files.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"
#include "support/TestStage.h"

using namespace stage;

static int play() {
    Stage& stage = Stage::inst();
    Loop::inst().onError.add({&stage, "print", [](const std::string& text) { std::cerr << text << '\n'; }});
    files::setFolders(test::built(), test::built() + "/practice/documents");
    auto servers = make<practice::World>(test::built());
    servers->roles = practice::wanderers();
    servers->land->lively = true;
    stage.add(make<app::Cloudmere>());
    stage.open(make<WindowScreen>("清溪", 1280, 720));
    servers->receiveClient();
    if (core::AccountInfo::account.empty()) {
        core::AccountInfo::account = "player";
        core::AccountInfo::password = servers->accounts["player"];
    }
    Frames::start();
    return Loop::inst().run();
}

int main() {
    try {
        if (WindowScreen::hasDisplay()) return play();
        practice::tour([](test::TestStage& stage, const std::string& name) {
            stage.save("play-" + name);
            std::cout << "build/screens/play-" << name << ".png\n";
        });
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
