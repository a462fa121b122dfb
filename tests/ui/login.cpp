#include <gtest/gtest.h>

#include "app/Ports.h"
#include "core/AccountInfo.h"
#include "core/Extentions.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "partner/Partner.h"
#include "practice/server/World.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"
#include "support/Toolkit.h"
#include "ui/login/EntryUI.h"

using namespace stage;
using core::AccountInfo;
using core::CsKeys;
using partner::Partner;

namespace {

// The entry screens before the practice servers, as the root opens them.
struct Entrance : test::Toolkit {
    explicit Entrance(int width = 1280, int height = 720) : Toolkit(width, height), servers(make<practice::World>()) {
        core::Texts::init();
        CsKeys::build();
        app::servePorts();
        GamePort::set(this);
        files::setFolders(test::built(), documents.path);
        auto location = make<game::AirResLocation>();
        location->setBoundedPath("app:/res");
        game::DownloadManager::inst().setResLocation(location);
        game::DownloadManager::inst().setContentHandler(&core::Extentions::downloadContentHandler);
        servers->receiveClient();
        servers->roles = {{.id = "u1", .name = "小龙", .level = 12},
                          {.id = "u2", .name = "云儿", .faction = 3, .sex = 2}};
        AccountInfo::ENTRY_KEY = "ABCDEFGH12345678";
        Partner::init("oramo", {});
    }

    // Until the account login is there.
    void open() {
        game->addAt(&entry(), 0);
        find("mobile登录");
    }
    ui::EntryUI& entry() { return ui::EntryUI::inst(); }

    // The panel or box made from that symbol, once it stands on the screen.
    Container* find(const std::string& symbol) {
        Container* found = nullptr;
        until([&] { return (found = in(*game, symbol)); });
        if (!found) throw Error(symbol + " did not come" + (said.empty() ? "" : ", but: " + said.back()));
        frames(15);  // it slides in
        return found;
    }
    static Container* in(const Container& parent, const std::string& symbol) {
        for (int i = 0; i < parent.count(); ++i) {
            auto* child = dynamic_cast<Container*>(parent.at(i));
            if (!child || !child->visible() || child->x() < 0) continue;
            if (child->symbol().starts_with(symbol)) return child;
            if (Container* found = in(*child, symbol)) return found;
        }
        return nullptr;
    }

    void alert(const std::string& text, const std::string&, std::function<void()> answer) override {
        said.push_back(text);
        yes = std::move(answer);
    }
    void confirm(const std::string& text, std::function<void()> answer, std::function<void()>) override {
        alert(text, "", std::move(answer));
    }
    void promptResult(const Value& result, bool) override { said.push_back(result["msg"].str()); }
    void showModalWait(core::WaitKind) override { waiting = true; }
    void closeModalWait() override { waiting = false; }
    void exit() override { ended = true; }
    std::vector<std::string> said;
    std::function<void()> yes;
    bool waiting = false, ended = false;

    test::TemporaryFolder documents;
    Ref<practice::World> servers;
};

TEST(Entrance, BringsAReturningPlayerIntoTheWorldWithThreeTaps) {
    Entrance test;
    AccountInfo::account = "player";
    AccountInfo::password = "123456";
    AccountInfo::areaID = "2";
    test.open();
    test.save("login-account");
    test.tap(test.find("mobile登录")->need<DisplayObject>("btnLogin"));
    Container* areas = test.find("mobile选择分区");
    ASSERT_TRUE(test.until([&] { return !test.waiting; }));
    test.frames(2);
    test.save("login-areas");
    test.tap(areas->need<DisplayObject>("btnEnterGame"));
    Container* roles = test.find("登录界面");
    ASSERT_TRUE(test.until([&] { return !test.waiting; }));
    test.save("login-roles");
    test.tap(roles->need<DisplayObject>("mcSelect.btnStart"));
    EXPECT_TRUE(test.until([&] { return test.servers->roles[0].online; }));
    EXPECT_EQ(AccountInfo::areaID, "2");
}

}  // namespace
