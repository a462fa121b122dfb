/*
 * Tests how the game asks for the newest versions and what it decides to fetch. The check has
 * three routes, tried in the order /ip, tcp, /host: the next one starts when the one before fails
 * or stays silent for a while, and the first answer ends the check. Local servers play the routes
 * and can stall or refuse. The later tests need no servers: they feed a decoded answer and the
 * installed versions to the plan and compare the packs it lists.
 */
#include "game/update/VersionCheck.h"

#include <gtest/gtest.h>

#include "game/json/JSONrev.h"
#include "game/update/ServerAddressInfo.h"
#include "game/update/UpdatePlan.h"
#include "practice/server/WebServer.h"
#include "support/TcpServer.h"
#include "support/TestStage.h"

using namespace game;
using practice::WebServer;

namespace {

// Members are built before the constructor's body runs, in the order they are declared, so both
// servers have their addresses when these are entered. Unless a test sets another script, the tcp
// server accepts and stays silent.
struct Checks : testing::Test {
    Checks() {
        ServerAddressInfo::current() = {.verCheck = web->address("/host"),
                                        .verCheck2 = web->address("/ip"),
                                        .verCheckTcpHost = "127.0.0.1",
                                        .verCheckTcpPort = tcp.port()};
        web->on("/ip", [](const auto&) { return WebServer::Reply{"{\"from\":\"ip\"}"}; });
        web->on("/host", [](const auto&) { return WebServer::Reply{"{\"from\":\"host\"}"}; });
        // Success and failure count into the same number, so a test can tell that a check has
        // ended exactly once.
        check->listen(Event::COMPLETE, {check.get(), "end", [this](Event&) { ++ends; }});
        check->listen(Event::ERROR, {check.get(), "end", [this](Event& event) {
                                         ++ends;
                                         error = static_cast<ErrorEvent&>(event).text;
                                     }});
    }
    void start() {
        ends = 0;
        // The value has a letter beyond ASCII, a blank and an ampersand, which would break the
        // query if it were sent unencoded.
        check->start(*makeRecord({{"c", "编 &"}, {"l", 12}}));
    }

    test::TestStage test;
    std::string line;
    test::TcpServer tcp{[](auto& peer) { peer.stall(); }};
    Ref<WebServer> web = make<WebServer>();
    Ref<VersionCheck> check = make<VersionCheck>();
    int ends = 0;
    std::string error;
};

}  // namespace

TEST_F(Checks, TheFirstAnswerCounts) {
    start();
    ASSERT_TRUE(test.until([this] { return ends > 0; }));
    EXPECT_EQ(check->result()["from"].str(), "ip");
    // Long enough for the other routes to have had their turn, had the answer not stopped them.
    test.advance(20000);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(web->heard.size(), 1u);
    EXPECT_EQ(web->heard[0]["c"], "编 &");
    EXPECT_EQ(web->heard[0]["l"], "12");
    EXPECT_EQ(tcp.connections(), 0);

    // Also when it is none.
    constexpr const char* noRecord = "the answer is no record of versions";
    // An unusable answer is still the answer: the check does not go on to another route, but gives
    // a result with code 10001 and the reason as msg. The first text fails in the decoder; the
    // others are valid JSON, but no object.
    for (auto [unreadable, reason] :
         {std::pair("<html>", "description: Unexpected < encountered\nlocation: 1\nsource: <html>"),
          {"[]", noRecord},
          {"0", noRecord},
          {"null", noRecord},
          {"\"ok\"", noRecord}}) {
        web->on("/ip", [text = unreadable](const auto&) { return WebServer::Reply{text}; });
        start();
        ASSERT_TRUE(test.until([this] { return ends > 0; }));
        EXPECT_EQ(check->result()["code"].integer(), 10001) << unreadable;
        EXPECT_EQ(check->result()["msg"].str(), reason);
    }
}

TEST_F(Checks, ASilentRouteIsOvertaken) {
    web->faults["/ip"] = practice::Fault::stall;
    // The answer arrives in two pieces and ends at the line break; what follows is not part of it.
    // The connection then stays open, so the check can't wait for its closing.
    tcp.setScript([this](auto& peer) {
        line = peer.readTo("\n");
        peer.write("{\"from\":");
        peer.write("\"tcp\"}\nmore");
        peer.stall();
    });
    start();
    // For this long the silent first route has the field to itself.
    test.frames(118);
    EXPECT_EQ(tcp.connections(), 0);
    ASSERT_TRUE(test.until([this] { return ends > 0; }));
    EXPECT_EQ(check->result()["from"].str(), "tcp");
    // The three UTF-8 bytes of the letter, the blank and the ampersand are escaped; the fields are
    // joined by "&" and a line break ends the request.
    EXPECT_EQ(line, "c=%E7%BC%96%20%26&l=12\n");
    EXPECT_EQ(web->heard.size(), 1u);
}

TEST_F(Checks, AFailureStartsTheNextRouteAtOnce) {
    web->faults["/ip"] = practice::Fault::refuse;
    start();
    // The limit is tight, as a refusal must not cost the waiting time of a silent route.
    ASSERT_TRUE(test.until([this] { return tcp.connections() > 0; }, 2000));
    test.frames(100);
    EXPECT_EQ(web->heard.size(), 1u);
    ASSERT_TRUE(test.until([this] { return ends > 0; }, 6000));
    EXPECT_EQ(check->result()["from"].str(), "host");
}

TEST_F(Checks, FailsWhenAllRoutesHave) {
    // Reads the request and returns without an answer, so this route fails too.
    tcp.setScript([](auto& peer) { peer.readTo("\n"); });
    // The second round shows that the same object can be started again after a failure.
    for (int round = 0; round < 2; ++round) {
        web->faults["/ip"] = web->faults["/host"] = practice::Fault::refuse;
        start();
        ASSERT_TRUE(test.until([this] { return ends > 0; }));
        EXPECT_NE(error, "");
        test.advance(20000);
        EXPECT_EQ(ends, 1);
    }
    // A silent one is given up.
    tcp.setScript([](auto& peer) { peer.stall(); });
    web->faults["/ip"] = web->faults["/host"] = practice::Fault::refuse;
    start();
    EXPECT_TRUE(test.until([this] { return ends > 0; }, 60000));
    start();
    check->cancel();
    // A cancelled check reports neither success nor failure.
    EXPECT_FALSE(test.until([this] { return ends > 0; }, 20000));
}

TEST_F(Checks, EndAfterHalfAMinute) {
    // No route fails or answers, so only the limit for the whole check can end it, between 29 and
    // 31 seconds.
    web->faults["/ip"] = web->faults["/host"] = practice::Fault::stall;
    start();
    test.advance(29000);
    EXPECT_EQ(ends, 0);
    test.advance(2000);
    EXPECT_EQ(ends, 1);
    EXPECT_NE(error, "");
}

TEST(ServerAddressInfo, PasswordsTravelEncrypted) {
    const ServerAddressInfo servers = ServerAddressInfo::publicSet("entry.example");
    EXPECT_TRUE(servers.login.starts_with("https://"));
    EXPECT_TRUE(servers.register_.starts_with("https://"));
}

TEST(UpdatePlan, ListsWhatIsNewer) {
    // The slash in the query of the app's address must not be taken for part of the path. Level 35
    // is listed among the additions without an address: there is nothing to fetch for it.
    const char* answer = R"({"game":{"ver":382,"url":"h/core.zip"},"app":{"ver":180,"url":"h/a.apk?x=/b"},
        "def":{"ver":6,"url":"h/def.zip"},
        "lib":{"ver":14,"full":{"url":"h/lib.zip"},"add":{"url":"h/lib+.zip"}},
        "res":{"ver":42,"full":[{"lvl":0,"url":"h/r0.zip"},{"lvl":35,"url":"h/r35.zip"}],
                        "add":[{"lvl":0,"url":"h/r0+.zip"},{"lvl":35}]}})";
    struct Case {
        std::vector<int> installed;  // app, core, lib, def, levels 0 and 35
        bool programs;
        std::string list, raised;
    };
    // The first case has 12 of lib and 40 of level 0, so additions do; level 35 at 0 needs the
    // full pack. Without programs, core and app are left out. In the third, lib and level 0 start
    // from nothing, while level 35 goes from 40 to 42 without a pack and is merely raised. Equal
    // or higher versions need nothing.
    for (const Case& each : std::initializer_list<Case>{
             {{172, 381, 12, 5, 40, 0}, true, "core.zip a.apk def.zip lib+.zip r0+.zip r35.zip", ""},
             {{172, 381, 12, 5, 40, 0}, false, "def.zip lib+.zip r0+.zip r35.zip", ""},
             {{180, 382, 0, 6, 0, 40}, true, "lib.zip r0.zip", "plvl35=42"},
             {{181, 400, 14, 7, 42, 42}, true, "", ""}}) {
        auto installed = make<Record>();
        // In the order of Case::installed, since the index pairs them.
        const char* kinds[] = {"app_ver", "game_ver", "lib_ver", "def_ver", "plvl0", "plvl35"};
        for (size_t i = 0; i < 6; ++i) installed->set(kinds[i], each.installed[i]);
        const UpdatePlan plan = UpdatePlan::of(JSONrev::decode(answer), *installed, each.programs);
        std::string list, raised;
        for (const auto& pack : plan.packs) list += (list.empty() ? "" : " ") + packNameOf(pack->str("url"));
        for (const auto& [kind, version] : plan.raised) raised += kind + "=" + std::to_string(version);
        EXPECT_EQ(list, each.list);
        EXPECT_EQ(raised, each.raised);
    }

    // Level 35 is missing from the additions.
    auto old = makeRecord({{"plvl0", 40}, {"plvl35", 40}});
    auto plan = UpdatePlan::of(JSONrev::decode(R"({"res":{"ver":42,"add":[{"lvl":0,"url":"a"}],
                                                    "full":[{"lvl":35,"url":"f"}]}})"),
                               *old, true);
    ASSERT_EQ(plan.packs.size(), 2u);
    // Unlike an entry without an address, a missing one means that the full pack is needed, even
    // though 40 is installed.
    EXPECT_EQ(plan.packs[1]->str("url"), "f");
    // The answer's entries have no type; the plan adds it.
    EXPECT_EQ(plan.packs[1]->str("type"), "res");
}

TEST(UpdatePlan, PacksHaveNamesOfTheirOwn) {
    // Query and fragment are cut off before the last slash is looked for, otherwise this would be
    // "c".
    EXPECT_EQ(packNameOf("http://h/a/b.zip?x=/c#d"), "b.zip");
    EXPECT_EQ(packNameOf("C:\\a\\b.zip"), "b.zip");
    // Packs lie in the same folder as the updater's records, the unpacked files and the logs, so a
    // pack must not take one of their names. Case makes no difference, as some file systems ignore
    // it.
    for (const char* bad :
         {"http://h/", "http://h/..", "a/.", "a/resver.db", "a/reslist.db?x", "a/packs.db", "a/unpacking.db", "a/res",
          "a/openlog.txt", "a/loader_log20250101.txt", "a/x.tmp", "a/RES", "a/.unpacked-1"})
        EXPECT_EQ(packNameOf(bad), "") << bad;
}
