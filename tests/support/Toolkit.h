/*
 * Sets up a stage without the whole game: it registers itself as the GamePort, loads the art
 * libraries from the built folder and puts the window layer on a root sprite. Tests derive their
 * screens' surroundings from this one object, and further libraries can be named in the
 * constructor.
 */
#pragma once
#include "coe/CoeConfig.h"
#include "coe/WindowManager.h"
#include "core/ports/GamePort.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/TestStage.h"

namespace test {

// The game as the toolkit sees it: a screen with the toolkit's art and the window layer on it.
struct Toolkit : TestStage, core::GamePort {
    explicit Toolkit(int width = 1280, int height = 720, std::initializer_list<const char*> more = {})
        : TestStage(width, height), game(stage::make<stage::Sprite>()) {
        stage.add(game);
        GamePort::set(this);
        coe::CoeConfig::init();
        for (const char* library : {"coe", "win_frame", "qie_tu"}) load(library);
        for (const char* library : more) load(library);
        game->add(&coe::WindowManager::inst());
    }
    // The port is a global pointer, so it must not outlast this object.
    ~Toolkit() { GamePort::set(nullptr); }

    // The longer side counts as the width however the stage is turned: 720 by 1280 still gives
    // 1280 here and 720 below.
    int screenWidth() override { return std::max(stage.stageWidth(), stage.stageHeight()); }
    int screenHeight() override { return std::min(stage.stageWidth(), stage.stageHeight()); }
    stage::Container* root() override { return game.get(); }

    static void load(const std::string& library) {
        stage::Bytes file = stage::files::read(test::built() + "/lib/" + library + ".art");
        core::SwfLib::onLibLoaded(library, stage::AssetLibrary::read(std::move(file)));
    }

    const stage::Ref<stage::Sprite> game;
};

}  // namespace test
