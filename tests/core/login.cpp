#include <gtest/gtest.h>

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "core/ports/PlayerPort.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"

using namespace core;

namespace {

// A client without a screen: what stands above the protocol is played by hand.
struct Headless : Object, GamePort, EntryPort, PlayerPort {
    Ref<practice::World> servers = make<practice::World>(BUILD_DIR "/practice");
    GameLine& line = GameLine::inst();

    std::vector<std::string> log;
    std::function<void()> button;  // of the message box that is open
    Value chosen = make<Record>();
    std::string playing;
    Value lastRoles;
    bool entryShown = true, choosesByItself = true;
    int scenes = 0, detached = 0;

    void showModalWait(WaitKind) override {}
    void closeModalWait() override {}
    void alert(const std::string& text, const std::string& caption, std::function<void()> answer) override {
        log.push_back("alert " + text + "|" + caption);
        button = std::move(answer);
    }
    void promptResult(const Value& result, bool) override {
        if (result["code"].integer() != 0) log.push_back("refused " + result["msg"].str());
    }
    void onLoggedIn() override { log.push_back("in"); }
    void onLoggedOut() override {
        log.push_back("out");
        entryShown = true;
    }
    void doSelectRole() override {
        entryShown = true;
        line.connectEntry();
    }
    bool showing() override { return entryShown; }
    void detach() override { ++detached; }
    std::string id() override { return playing; }
    Value roleData() override { return chosen; }

    void onRoles(XDataEvent& event) {
        lastRoles = event.data;
        for (const Value& role : *lastRoles["rs"].list())
            if (choosesByItself && (!line.iCanAutoLogin || role["inline"].truthy())) return choose(role);
    }
    void choose(const Value& role) {
        chosen = role;
        line.loginEnty();
    }
    void onThings(XDataEvent& event) {
        EXPECT_EQ(event.data["ns"].list() && event.data["ns"].list()->size() > 3, true);
        ++scenes;
        entryShown = false;
        playing = event.data["us"][0]["id"].str();
    }

    static Ref<Headless> start() {
        Clock::makeVirtual();
        CsKeys::build();
        Texts::init();
        auto client = make<Headless>();
        GamePort::set(client.get());
        EntryPort::set(client.get());
        PlayerPort::set(client.get());
        AccountInfo::key = practice::World::loginKey;
        client->line.client().addACmdListener(CsKeys::ACMD_ROLES, {client.get(), &Headless::onRoles});
        client->line.client().addACmdListener(CsKeys::ACMD_THINGS, {client.get(), &Headless::onThings});
        client->line.setServer("127.0.0.1", client->servers->entry->port());
        client->servers->roles = {{"u1", "小龙"}, {"u2", "云儿"}};
        return client;
    }
    bool until(const std::function<bool()>& condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) Loop::inst().poll(1);
        return condition();
    }
    // Lets everything that is under way come to its end.
    void settle() {
        for (int i = 0; i < 30; ++i) Loop::inst().poll(1);
    }
    void logIn() {
        line.connectEntry();
        ASSERT_TRUE(until([this] { return scenes == 1; }));
        settle();
    }
};

}  // namespace

TEST(Login, LeadsOverBothServersIntoTheFirstScene) {
    auto client = Headless::start();
    client->choosesByItself = false;
    client->line.connectEntry();
    ASSERT_TRUE(client->until([&] { return client->lastRoles.record(); }));

    // A new role, then the list again.
    client->lastRoles = {};
    client->line.client().addARetListener(CsKeys::QCMD_CREATE_ROLE,
                                          {client.get(), "created", [&](Event&) { client->line.sendWelcome(); }});
    client->line.client().sendRequest(CsKeys::QCMD_CREATE_ROLE, 2, 1, "n1", "阿飞");
    ASSERT_TRUE(client->until([&] { return client->lastRoles.record(); }));
    Value created = client->lastRoles["rs"][2];
    EXPECT_EQ(created["na"].str(), "阿飞");

    client->choose(created);
    ASSERT_TRUE(client->until([&] { return client->scenes == 1; }));
    client->settle();
    EXPECT_EQ(client->log, std::vector<std::string>{"in"});
    EXPECT_EQ(client->playing, created["id"].str());
    EXPECT_TRUE(client->servers->entry->sessions().empty());
    ASSERT_EQ(client->servers->lines[0]->sessions().size(), 1u);

    // The keep-alive now goes over the line.
    Clock::advance(60000);
    SystemTimer::fireDue();
    client->settle();
    EXPECT_EQ(client->servers->lines[0]->heard.back(), CsKeys::QCMD_ACTIVE);
}

TEST(Login, ChangesLinesWithoutLeavingTheGame) {
    auto client = Headless::start();
    client->logIn();
    client->servers->redirect(*client->servers->lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return client->scenes == 2; }));
    client->settle();
    EXPECT_EQ(client->log, std::vector<std::string>{"in"});
    EXPECT_TRUE(client->servers->lines[0]->sessions().empty());
    EXPECT_EQ(client->servers->lines[1]->sessions().size(), 1u);
}

TEST(Login, ComesBackAfterALossWithTheRoleThatIsOnline) {
    auto client = Headless::start();
    client->logIn();
    client->servers->lines[0]->closeAll();
    ASSERT_TRUE(client->until([&] { return client->button != nullptr; }));
    EXPECT_EQ(client->log, (std::vector<std::string>{"in", "out", "alert 与游戏服务器的连接已断开|重试"}));
    client->button();
    EXPECT_TRUE(client->until([&] { return client->scenes == 2; }));
    EXPECT_EQ(client->playing, "u1");
}

TEST(Login, SurvivesALossAtEveryStep) {
    using World = practice::World;
    struct Case {
        const char* name;
        std::function<void(World&)> breaks;
        std::string prompt;
    };
    auto dropAt = [](int command) {
        return [command](World& world) {
            for (const auto& server : {world.entry, world.lines[0]})
                server->on(command, [](practice::Session& session, Packet&) { session.close(); });
        };
    };
    const std::string failed = "alert 连接游戏服务器失败|重试", lost = "alert 与游戏服务器的连接已断开|重试";
    const Case cases[] = {
        {"the entry server ends at the welcome", dropAt(CsKeys::QCMD_WELCOME), lost},
        {"the entry server ends at the login", dropAt(CsKeys::QCMD_LOGIN), lost},
        {"the line ends at the ticket, the entry is gone",
         [](World& world) {
             world.lines[0]->on(CsKeys::QCMD_ENTER, [&world](practice::Session& session, Packet&) {
                 world.entry->closeAll();
                 session.send(CsKeys::ACMD_ACTIVE);
             });
             world.lines[0]->on(CsKeys::QCMD_ACTIVE, {});
         },
         ""},
        {"the line refuses", [](World& world) { world.lines[0]->refusing = true; }, "alert 连接游戏服务器失败|"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        auto client = Headless::start();
        client->line.iCanAutoLogin = false;
        one.breaks(*client->servers);
        client->line.connectEntry();
        if (one.prompt.empty()) {
            // The line is still being set up: nothing is shown until it fails, too.
            ASSERT_TRUE(client->until([&] { return client->servers->entry->sessions().empty() &&
                                                   !client->servers->lines[0]->heard.empty(); }));
            client->settle();
            EXPECT_TRUE(client->log.empty());
            client->servers->lines[0]->closeAll();
            ASSERT_TRUE(client->until([&] { return !client->log.empty(); }));
            EXPECT_EQ(client->log.back(), failed);
        } else {
            ASSERT_TRUE(client->until([&] { return !client->log.empty() && client->log.back() == one.prompt; }))
                << (client->log.empty() ? "nothing shown" : client->log.back());
        }
        client->line.client().close();
    }
}

TEST(Login, LeavesForAnotherRoleWithoutAPrompt) {
    auto client = Headless::start();
    client->logIn();
    client->choosesByItself = false;
    client->lastRoles = {};
    client->line.sendChangeRole();
    ASSERT_TRUE(client->until([&] { return client->lastRoles.record(); }));
    EXPECT_EQ(client->log, (std::vector<std::string>{"in", "out"}));
    EXPECT_FALSE(client->line.iCanAutoLogin);

    // The world still remembers the first character; the second one is what the line is asked for.
    client->choose(client->lastRoles["rs"][1]);
    EXPECT_TRUE(client->until([&] { return client->playing == "u2"; }));
}

TEST(Login, AFailedLineChangeEndsInARetry) {
    auto client = Headless::start();
    client->logIn();
    client->servers->lines[1]->refusing = true;
    client->servers->redirect(*client->servers->lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return client->button != nullptr; }));
    EXPECT_EQ(client->log.back(), "alert 连接游戏服务器失败|重试");
    client->button();
    EXPECT_TRUE(client->until([&] { return client->scenes == 2; }));
    EXPECT_EQ(client->log.back(), "in");
}
