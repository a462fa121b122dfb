// The installed app: a window with the shell in it, which does the rest.
#include <iostream>

#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "vl_loader/MobileLoader.h"

int main() try {
    using namespace stage;
    Stage& stage = Stage::inst();
    Loop::inst().onError.add({&stage, "print", [](const std::string& text) { std::cerr << text << '\n'; }});
    if (!WindowScreen::hasDisplay()) throw Error("there is no display to play on");
    stage.open(make<WindowScreen>("星岚", 1280, 720));
    stage.add(make<vl_loader::VelmorLoader>());
    Frames::start();
    return Loop::inst().run();
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
