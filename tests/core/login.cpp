/*
 * Plays the whole way from the entry server over the role list to a game line against practice
 * servers that run in the same process. Headless answers the ports that screens would normally
 * fill, writes down what it is told and chooses roles, while until() and settle() drive the shared
 * loop that moves both ends. Time is virtual and passes when a test advances it. The later tests
 * turn to the practice servers themselves: their faults, their handling of short requests, who
 * stays online and private chat.
 */
#include <gtest/gtest.h>

#include "core/AccountInfo.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/ChatPort.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "core/ports/PlayerPort.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Loop.h"
#include "support/Folders.h"
#include "support/describe.h"

using namespace core;
using test::describe;

namespace {

// A client without a screen: what stands above the protocol is played by hand.
struct Headless : Object, GamePort, EntryPort, PlayerPort {
    Ref<practice::World> servers = make<practice::World>(test::built());
    GameLine& line = GameLine::inst();

    std::vector<std::string> log;
    std::function<void()> button;  // of the message box that is open
    Value chosen = make<Record>();
    std::string playing;
    Value lastRoles;
    bool entryShown = true, choosesByItself = true, screensFail = false;
    int scenes = 0, detached = 0;

    void showModalWait(WaitKind) override {}
    void closeModalWait() override {}
    // The answer is kept and not called, so a test decides when the player presses the button. A
    // non-empty button is also the sign that a box was opened.
    void alert(const std::string& text, const std::string& caption, std::function<void()> answer) override {
        log.push_back("alert " + text + "|" + caption);
        button = std::move(answer);
    }
    void promptResult(const Value& result, bool) override {
        if (result["code"].integer() != 0) log.push_back("refused " + result["msg"].str());
    }
    // The entry is logged before the throw, so the log is complete even when screens fail.
    // onLoggedOut keeps to the same order.
    void onLoggedIn() override {
        log.push_back("in");
        if (screensFail) throw Error("a screen fails");
    }
    void onLoggedOut() override {
        log.push_back("out");
        entryShown = true;
        if (screensFail) throw Error("a screen fails");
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
        // Takes the first role that fits and stops. While the line may log in by itself, a role
        // fits if the server marks it as inline; otherwise the first of the list is taken.
        for (const Value& role : *lastRoles["rs"].list())
            if (choosesByItself && (!line.iCanAutoLogin || role["inline"].truthy())) return choose(role);
    }
    void choose(const Value& role) {
        // The role must be set first, because roleData() hands it out once the login asks for it.
        chosen = role;
        line.loginEnty();
    }
    // The arrival of the first things is what counts as entering a scene. The first entry of "us"
    // is read as the player's own character.
    void onThings(XDataEvent& event) {
        EXPECT_EQ(event.data["ns"].list() && event.data["ns"].list()->size() > 3, true);
        ++scenes;
        entryShown = false;
        playing = event.data["us"][0]["id"].str();
    }

    static Ref<Headless> start() {
        // From here on timers depend on Clock::advance followed by SystemTimer::fireDue, not on
        // how long a test really takes.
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
        // The order matters to the tests: u1 is roles[0], u2 is roles[1], and a newly created role
        // becomes the third.
        client->servers->roles = {{"u1", "小龙"}, {"u2", "云儿"}};
        return client;
    }
    // Gives up after 2000 polls and returns false instead of hanging. The condition is asked again
    // for the result, so it must not change anything.
    bool until(const std::function<bool()>& condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) Loop::inst().poll(1);
        return condition();
    }
    // Lets everything that is under way come to its end.
    void settle() {
        // A fixed number of polls, as there is no condition to wait for. Tests use it before they
        // check that something did not happen.
        for (int i = 0; i < 30; ++i) Loop::inst().poll(1);
    }
    // Meant for a fresh client, since it waits for exactly one scene. A failed ASSERT leaves just
    // this method, and the calling test goes on.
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
    // Once the line has taken over, the entry connection must be gone and exactly one connection
    // to the line remain.
    EXPECT_TRUE(client->servers->entry->sessions().empty());
    ASSERT_EQ(client->servers->lines[0]->sessions().size(), 1u);

    // The keep-alive now goes over the line.
    Clock::advance(60000);
    SystemTimer::fireDue();
    client->settle();
    EXPECT_EQ(client->servers->lines[0]->heard.back(), CsKeys::QCMD_ACTIVE);
}

// Roles belong to the area in the login key. The player of area 11 starts with an empty list
// although the server has two roles, and the role created there does not show up in the list of
// the default area.
TEST(Login, ShowsTheRolesOfItsArea) {
    auto client = Headless::start();
    client->choosesByItself = false;
    AccountInfo::key = practice::World::keyOf("player", "11");
    client->line.connectEntry();
    ASSERT_TRUE(client->until([&] { return client->lastRoles.record(); }));
    EXPECT_EQ(client->lastRoles["rs"].list()->size(), 0u);
    client->line.client().sendRequest(CsKeys::QCMD_CREATE_ROLE, 2, 1, "n1", "阿飞");
    // The client asks for no new list here, so the role is taken from the server's own list.
    ASSERT_TRUE(client->until([&] { return client->servers->roles.size() == 3; }));
    EXPECT_EQ(client->servers->roleList("player", "11")["rs"][0]["na"].str(), "阿飞");
    EXPECT_EQ(client->servers->roleList()["rs"].list()->size(), 2u);
    client->choose(client->servers->roleList("player", "11")["rs"][0]);
    EXPECT_TRUE(client->until([&] { return client->scenes == 1; }));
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

// The loss is reported as a logout first and a prompt second. Pressing the button goes back
// through the entry server, where onRoles picks a role again.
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

// Errors thrown by the screens must not stop the line: the first scene still arrives after
// onLoggedIn has thrown, and the prompt still opens after onLoggedOut has.
TEST(Login, GoesOnWhenScreensFail) {
    auto client = Headless::start();
    client->screensFail = true;
    client->logIn();
    client->servers->lines[0]->closeAll();
    ASSERT_TRUE(client->until([&] { return client->button != nullptr; }));
    EXPECT_EQ(client->log, (std::vector<std::string>{"in", "out", "alert 与游戏服务器的连接已断开|重试"}));
}

// Breaks the login at a different step in each case and expects the player to be told. The text
// differs: a line that fails while it is being set up gives "failed", a connection that stood and
// then ended gives "lost".
TEST(Login, SurvivesALossAtEveryStep) {
    using World = practice::World;
    struct Case {
        const char* name;
        std::function<void(World&)> breaks;
        std::string prompt;
    };
    // The command is captured by value, because the inner function runs long after dropAt has
    // returned. The session is closed in place of an answer.
    auto dropAt = [](int command) {
        return [command](World& world) {
            for (const auto& server : {world.entry, world.lines[0]})
                server->replace(command, [](practice::Session& session, Packet&) { session.close(); });
        };
    };
    const std::string failed = "alert 连接游戏服务器失败|重试", lost = "alert 与游戏服务器的连接已断开|重试";
    const Case cases[] = {
        {"the entry server ends at the welcome", dropAt(CsKeys::QCMD_WELCOME), lost},
        {"the entry server ends at the login", dropAt(CsKeys::QCMD_LOGIN), lost},
        {"the line ends at the ticket, the entry is gone",
         [](World& world) {
             // Instead of the usual answer to the ticket, the line cuts the entry connection and
             // sends a keep-alive. The login is then stuck halfway, with the line as its one
             // remaining connection.
             world.lines[0]->replace(CsKeys::QCMD_ENTER, [&world](practice::Session& session, Packet&) {
                 world.entry->closeAll();
                 session.send(CsKeys::ACMD_ACTIVE);
             });
             world.lines[0]->replace(CsKeys::QCMD_ACTIVE, {});
         },
         ""},
        {"the line refuses", [](World& world) { world.lines[0]->refusing = true; }, "alert 连接游戏服务器失败|"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        auto client = Headless::start();
        // The line is one object shared by all cases, so this is set anew; onRoles then simply
        // takes the first role.
        client->line.iCanAutoLogin = false;
        one.breaks(*client->servers);
        client->line.connectEntry();
        // An empty prompt marks the case in which the first break must stay silent and the prompt
        // is due later.
        if (one.prompt.empty()) {
            // The line is still being set up: nothing is shown until it fails, too.
            ASSERT_TRUE(client->until([&] {
                return client->servers->entry->sessions().empty() && !client->servers->lines[0]->heard.empty();
            }));
            client->settle();
            EXPECT_TRUE(client->log.empty());
            client->servers->lines[0]->closeAll();
            ASSERT_TRUE(client->until([&] { return !client->log.empty(); }));
            EXPECT_EQ(client->log.back(), failed);
        } else {
            ASSERT_TRUE(client->until([&] { return !client->log.empty() && client->log.back() == one.prompt; }))
                << (client->log.empty() ? "nothing shown" : client->log.back());
        }
        // Ends this case's connection, since the next case starts with the same line object.
        client->line.client().close();
    }
}

// Leaving on purpose logs the player out but opens no box. Automatic login is off afterwards, or
// the old role would be entered again at once.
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
    // Set before the button is pressed, so that the new list waits for the choice made below.
    client->choosesByItself = false;
    client->lastRoles = {};
    client->button();
    ASSERT_TRUE(client->until([&] { return client->lastRoles.record(); }));
    client->choose(client->lastRoles["rs"][0]);
    EXPECT_TRUE(client->until([&] { return client->scenes == 2; }));
    EXPECT_EQ(client->log.back(), "in");
}

// The failed change leaves the connection to the first line standing, which is why its session can
// be redirected a second time.
TEST(Login, ARetryEndsTheLineThatIsBeingSetUp) {
    auto client = Headless::start();
    client->logIn();
    practice::World& world = *client->servers;
    world.lines[1]->refusing = true;
    world.redirect(*world.lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return client->button != nullptr; }));

    // The next line is being set up when the player answers: only one of the two ways may go on.
    world.lines[1]->refusing = false;
    // Accepts the connection but never answers, so the setup stays open until the button is
    // pressed.
    world.lines[1]->replace(CsKeys::QCMD_ENTER, [](practice::Session&, Packet&) {});
    world.redirect(*world.lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return !world.lines[1]->sessions().empty(); }));
    client->choosesByItself = false;
    client->button();
    client->settle();
    EXPECT_TRUE(world.lines[1]->sessions().empty());
}

TEST(Login, AsksTheLineForTheChosenRoleWhileTheFirstSceneLoads) {
    auto client = Headless::start();
    client->playing = "u2";  // of an earlier login; the new scene has not attached u1 yet
    practice::World& world = *client->servers;
    std::string asked;
    // Keeps the raw body of the login and sends no answer; seeing the request is all this test
    // needs.
    world.lines[1]->replace(CsKeys::QCMD_LOGIN,
                            [&](practice::Session&, Packet& body) { asked = test::hex(body.bytes()); });
    // Added after onThings, it undoes what that has set, so the client looks as if the first scene
    // were still loading with the old role.
    client->line.client().addACmdListener(CsKeys::ACMD_THINGS, {client.get(), "loading", [&](Event&) {
                                                                    client->playing = "u2";
                                                                    client->entryShown = true;
                                                                }});
    client->logIn();
    world.redirect(*world.lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return !asked.empty(); }));
    // The body is two zero bytes, so the leftover u2 was not sent along.
    EXPECT_EQ(asked, "00 00");
}

// The message right behind the first scene must not get lost while the connection passes from the
// login to the main client.
TEST(Login, HandsWhatFollowsTheFirstSceneToTheMainClient) {
    auto client = Headless::start();
    practice::World& world = *client->servers;
    // Both messages arrive in one read.
    world.lines[0]->replace(CsKeys::QCMD_LOGIN, [&](practice::Session& session, Packet&) {
        // The replaced handler takes over the whole login answer, so it has to send the first
        // scene itself, or logIn() would wait in vain.
        session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(world.roles[0]));
        Packet window;
        window.writeByte(1);
        session.send(CsKeys::ACMD_SHOW_WINDOW, window);
    });
    std::string heard;
    // Registered before the login, as the message comes together with the first scene.
    client->line.client().addACmdListener(
        CsKeys::ACMD_SHOW_WINDOW,
        {client.get(), "window", [&](Event& event) { heard += describe(static_cast<XDataEvent&>(event).data); }});
    client->logIn();
    EXPECT_EQ(heard, "1");
}

// Tries the faults of a session one after the other. The numbers sent are collected in the order
// in which they arrive.
TEST(ThePracticeServer, DelaysSwapsAndCutsOff) {
    auto client = Headless::start();
    client->logIn();
    Ref<practice::Session> session = client->servers->lines[0]->sessions()[0];
    std::string heard;
    client->line.client().addACmdListener(
        CsKeys::ACMD_SHOW_WINDOW,
        {client.get(), "window", [&](Event& event) { heard += describe(static_cast<XDataEvent&>(event).data); }});
    auto send = [&](int number) {
        Packet window;
        window.writeByte(number);
        session->send(CsKeys::ACMD_SHOW_WINDOW, window);
    };
    // Holds for one pair: 1 waits until 2 has gone out, then 3 follows in its normal place, which
    // gives 213.
    session->faults.swapNext = true;
    for (int number : {1, 2, 3}) send(number);
    client->settle();
    EXPECT_EQ(heard, "213");

    session->faults.delay = 500;
    send(4);
    // One short of the delay: nothing may arrive yet. The single step further below completes the
    // 500 and lets the 4 through.
    Clock::advance(499);
    SystemTimer::fireDue();
    client->settle();
    EXPECT_EQ(heard, "213");
    Clock::advance(1);
    SystemTimer::fireDue();
    client->settle();
    EXPECT_EQ(heard, "2134");

    // Assigning a whole new set of faults also ends the delay from above. The message is cut off
    // before it is complete, so the 5 is never heard and the client reports a lost connection.
    session->faults = {.cutNextAfter = 4};
    send(5);
    ASSERT_TRUE(client->until([&] { return client->button != nullptr; }));
    EXPECT_EQ(heard, "2134");
    EXPECT_EQ(client->log.back(), "alert 与游戏服务器的连接已断开|重试");
}

TEST(ThePracticeServer, PassesOverARequestThatIsTooShort) {
    auto client = Headless::start();
    client->logIn();
    practice::World& world = *client->servers;
    int answered = 0;
    world.replace(CsKeys::QCMD_CHAT_MSG, [&](practice::Session&, practice::Role&, Packet& request) {
        // Reading comes before counting, so a body too short for an integer is not counted. The
        // second request shows that the connection survives the first.
        request.readInt();
        ++answered;
    });
    client->line.client().sendRequest(CsKeys::QCMD_CHAT_MSG, 1, "", "");
    client->line.client().sendRequest(CsKeys::QCMD_CHAT_MSG, 1, "u2", "hello");
    EXPECT_TRUE(client->until([&] { return answered == 1; }));
}

// A role stays online through a change of lines and through a connection cut by the server, so
// that a retry can find it again. It goes offline when the client itself closes.
TEST(ThePracticeServer, LetsGoOfARoleThatLeavesAndKeepsOneThatWasLost) {
    auto client = Headless::start();
    client->logIn();
    practice::World& world = *client->servers;
    world.redirect(*world.lines[0]->sessions()[0], "u1", 1);
    ASSERT_TRUE(client->until([&] { return client->scenes == 2; }));
    client->settle();
    EXPECT_TRUE(world.roles[0].online);
    world.lines[1]->closeAll();
    client->settle();
    EXPECT_TRUE(world.roles[0].online);

    // The prompt has to be open by now; settle() above gave it time to appear, and an empty button
    // would throw.
    client->button();
    ASSERT_TRUE(client->until([&] { return client->scenes == 3; }));
    client->settle();
    client->line.client().close();
    client->settle();
    EXPECT_FALSE(world.roles[0].online);
}

// A private line may name its target by id or by name. Either way the message comes back with both
// the id and the name of the two players filled in.
TEST(ThePracticeServer, TakesPrivateLinesByNameAndById) {
    struct Chat : ChatPort {
        std::string heard;
        void addChatMsg(const Ref<Record>& message) override { heard += describe(message); }
    } chat;
    auto client = Headless::start();
    client->logIn();
    ChatPort::set(&chat);

    // The partner plays over a connection of its own.
    practice::World& world = *client->servers;
    auto partner = make<SocketClient>();
    partner->connection().setServer("127.0.0.1", std::make_shared<std::vector<int>>(1, world.lines[1]->port()));
    partner->connect();
    ASSERT_TRUE(client->until([&] { return partner->connection().connected(); }));
    partner->sendRequest(CsKeys::QCMD_ENTER, "u2", "m1", 0, "ticket-u2", "");
    partner->sendRequest(CsKeys::QCMD_LOGIN, "u2", "");
    client->settle();

    for (const char* target : {"u2", "云儿"}) {
        chat.heard.clear();
        client->line.client().sendRequest(CsKeys::QCMD_CHAT_MSG, 0, target, "hi");
        client->settle();
        const std::string line = "{type:0,from_id:\"u1\",from_name:\"小龙\",to_id:\"u2\",to_name:\"云儿\",msg:\"hi\"}";
        // One request is heard as two equal messages.
        EXPECT_EQ(chat.heard, line + line);
    }
    // The chat object lives on the stack of this test, so the port must not keep pointing to it.
    ChatPort::set(nullptr);
}
