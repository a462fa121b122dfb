#include <gtest/gtest.h>

#include "app/Game.h"
#include "core/AccountInfo.h"
#include "core/ports/EntryPort.h"
#include "mv/World.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace stage;

namespace {

// The control that a player sees, wherever it is.
DisplayObject* seen(const Container& parent, const std::string& name) {
    for (int i = parent.count() - 1; i >= 0; --i) {
        DisplayObject* child = parent.at(i);
        if (!child->visible()) continue;
        if (child->name() == name) return child;
        auto* container = dynamic_cast<Container*>(child);
        if (DisplayObject* found = container ? seen(*container, name) : nullptr) return found;
    }
    return nullptr;
}

}  // namespace

TEST(Game, TakesThreeTapsFromItsStartIntoTheWorld) {
    test::TestStage test;
    test::TemporaryFolder documents;
    files::setFolders(test::built(), documents.path);
    auto servers = make<practice::World>(test::built());
    servers->roles = {{.id = "u1", .name = "小龙", .level = 12}};
    auto game = make<app::Game>();
    test.stage.add(game);
    game->init();
    servers->receiveClient();
    core::AccountInfo::account = "player";
    core::AccountInfo::password = "123456";
    for (const char* button : {"btnLogin", "btnEnterGame", "btnStart"}) {
        DisplayObject* found = nullptr;
        ASSERT_TRUE(test.until([&] { return (found = seen(test.stage, button)) != nullptr; })) << button;
        test.frames(60);  // panels slide in, lists arrive
        test.save(std::string("entrance-") + button);
        test.tap(found);
    }
    ASSERT_TRUE(test.until([] { return mv::World::inst().sceneReady; }));
    test.frames(10);
    test.save("entrance-world");
    EXPECT_FALSE(core::EntryPort::inst().showing());
}
