// The practice world to play in. Without a display it leaves pictures of a tour.
#include <iostream>

#include "game/Logger.h"
#include "practice/scene/Scene.h"
#include "practice/scene/Tour.h"
#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"

static int play() {
    stage::Stage& stage = stage::Stage::inst();
    stage::Loop::inst().onError.add({&stage, "print", [](const std::string& text) { std::cerr << text << '\n'; }});
    stage.open(stage::make<stage::WindowScreen>("清溪", 1280, 720));
    practice::Scene::open(test::built());
    stage::Frames::start();
    return stage::Loop::inst().run();
}

int main() {
    try {
        game::Logger::init(1, test::built() + "/practice.txt");  // off, unless a debugger looks on
        if (stage::WindowScreen::hasDisplay()) return play();
        practice::tour();
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
