// The game from its login on, for the practice servers that practice_client brings. Without a display it plays by
// itself on servers of its own and leaves pictures.
#include <iostream>

#include "app/Cloudmere.h"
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
    files::setFolders(test::built(), files::documentsFolder());
    stage.add(make<app::Cloudmere>());
    stage.open(make<WindowScreen>("清溪", 1280, 720));
    practice::World::receiveClient("http://127.0.0.1:" + std::to_string(practice::World::publicPort));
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
