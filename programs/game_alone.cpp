// The game alone, as its module: no installed app around it, which would keep it up to date.
#include <iostream>

#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/files/Files.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "stage/module/Module.h"

int main() try {
    using namespace stage;
    Stage& stage = Stage::inst();
    Loop::inst().onError.add({&stage, "print", [](const std::string& text) { std::cerr << text << '\n'; }});
    if (!WindowScreen::hasDisplay()) throw Error("there is no display to play on");
    Ref<Module> game = Module::load(files::appFolder() + "/modules/Cloudmere.so");
    stage.add(game->create("Cloudmere"));
    stage.open(make<WindowScreen>("星岚", 1280, 720));
    Frames::start();
    return Loop::inst().run();
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
