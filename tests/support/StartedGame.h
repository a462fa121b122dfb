#pragma once
#include "app/Game.h"
#include "core/AccountInfo.h"
#include "core/CsKeys.h"
#include "mv/World.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/Seen.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

namespace test {

// The whole game on the practice servers, from its start on.
struct StartedGame : TestStage {
    TemporaryFolder documents;
    stage::Ref<practice::World> servers;
    stage::Ref<app::Game> game;

    explicit StartedGame(int width = 1280, int height = 720) : TestStage(width, height) {
        stage::files::setFolders(built(), documents.path);
        servers = stage::make<practice::World>(built());
        servers->roles = {{.id = "u1", .name = "小龙", .level = 12, .seasoned = true}};
        game = stage::make<app::Game>();
        stage.add(game);
        game->init();
        servers->receiveClient();
        core::AccountInfo::account = "player";
        core::AccountInfo::password = "123456";
    }

    // The control that a player sees, wherever it is; null for none.
    stage::DisplayObject* seen(const std::string& name) { return seenIn(stage, name); }
    // Logs in as a player does.
    bool enter(const std::function<void(const std::string&)>& before = {}) {
        for (const char* button : {"btnLogin", "btnEnterGame", "btnStart"}) {
            stage::DisplayObject* found = nullptr;
            if (!until([&] { return (found = seen(button)) != nullptr; })) return false;
            frames(60);  // panels slide in, lists arrive
            if (before) before(button);
            tap(found);
        }
        return until([] { return mv::World::inst().sceneReady; });
    }
    // The servers take him there.
    bool travel(const std::string& scene) {
        for (const auto& line : servers->lines)
            for (const auto& session : line->sessions())
                if (session->entered)
                    session->sendJson(core::CsKeys::ACMD_THINGS, servers->firstThings(servers->roles[0], scene));
        return until([&] { return mv::World::inst().sceneReady && mv::World::inst().sceneId() == scene; });
    }
};

}  // namespace test
