// What the server says by itself, and the results that the world and the player's controls get.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/Personality.h"
#include "mv/Bot.h"
#include "mv/thing/Critter.h"
#include "support/Heard.h"
#include "support/Journey.h"
#include "ui/main/ChatHandler.h"

using namespace stage;
using core::CsKeys;
using core::Packet;
using test::Journey;

namespace {

// Plays the server's part in a running journey. Both helpers return after settle(), so a test can
// check the result in the next line. The session and the player's record are taken from the
// journey, which must therefore stay the first member.
struct Server : testing::Test {
    Journey journey;
    practice::Session& session = journey.session();
    Record& player = *journey.player().data();

    void say(int message, const Value& body) {
        session.sendJson(message, body);
        journey.settle();
    }
    // Puts the request's number into rcmd, which tells the game what the result belongs to.
    void answer(int request, std::initializer_list<std::pair<std::string_view, Value>> fields) {
        Ref<Record> result = makeRecord(fields);
        result->set("rcmd", request);
        say(CsKeys::ACMD_RET_EXT, result);
    }
};
using Notices = Server;
using Results = Server;

}  // namespace

TEST_F(Notices, RoleStateKeepsWhatItDoesNotTell) {
    const int hp = player.integer("hp");
    game::Thing* elder = journey.world().findThingByDefId("r1");
    ASSERT_TRUE(journey.until([&] { return elder->data()->flag("task"); }));  // of the first quest
    say(CsKeys::ACMD_SYNC_ROLE,
        makeRecord({{"mp", 77}, {"mny", 500}, {"gt", 57600}, {"tsm", makeRecord({{elder->name(), 3}})}}));
    EXPECT_EQ(player.integer("hp"), hp);
    EXPECT_EQ(player.integer("mp"), 77);
    EXPECT_EQ(journey.player().money(), 500);
    EXPECT_TRUE(journey.world().isNight());
    EXPECT_EQ(elder->data()->integer("task"), 3);

    // Texts where numbers belong, and the reverse: none may be taken over, so mp stays 77, the
    // level stays 1 and the night does not end.
    say(CsKeys::ACMD_SYNC_ROLE, makeRecord({{"mp", "much"}, {"gt", "early"}, {"tks", 7}, {"tsm", "r1"}, {"p", 3}}));
    say(CsKeys::ACMD_UPGRADE, makeRecord({{"tp", int(mv::USER)}, {"obj", journey.me().iTypedIndex}, {"lvl", "high"}}));
    answer(CsKeys::QCMD_MOVE, {{"x", "left"}, {"y", "up"}});
    EXPECT_EQ(player.integer("mp"), 77);
    EXPECT_EQ(player.integer("lvl"), 1);
    EXPECT_TRUE(journey.world().isNight());
    EXPECT_NE(journey.me().pathPosition(), game::Cell());

    // After the player has asked for another scene, it tells of that one.
    journey.world().sceneReady = false;
    say(CsKeys::ACMD_SYNC_ROLE, makeRecord({{"mp", 5}, {"gt", 14400}}));
    EXPECT_EQ(player.integer("mp"), 77);
    EXPECT_TRUE(journey.world().isNight());
}

TEST_F(Notices, AlertsGoWhereTheirTypeSays) {
    ui::ChatHandler& chat = ui::ChatHandler::inst();
    auto linesAfter = [&](int type, const char* text) {
        Packet alert;
        alert.writeByte(type);
        alert.writeString(text);
        // Sizes before the alert, so that the result is what it added: first the lines in the
        // system's list, then those in the mixed one.
        const size_t system = chat.iChatMsgs[ui::ChatHandler::SYSTEM].size(), mixed = chat.iAllChatMsgs.size();
        session.send(CsKeys::ACMD_ALERT, alert);
        journey.settle();
        return std::pair(chat.iChatMsgs[ui::ChatHandler::SYSTEM].size() - system, chat.iAllChatMsgs.size() - mixed);
    };
    EXPECT_EQ(linesAfter(0, "一"), std::pair(size_t(1), size_t(1)));
    EXPECT_EQ(linesAfter(4, "二"), std::pair(size_t(1), size_t(0)));
    EXPECT_EQ(linesAfter(6, "三"), std::pair(size_t(1), size_t(1)));
    // Type 6 still shows at the level the player starts with, but no longer at 30.
    player.set("lvl", 30);
    EXPECT_EQ(linesAfter(6, "四"), std::pair(size_t(0), size_t(0)));
    EXPECT_EQ(linesAfter(9, "五"), std::pair(size_t(0), size_t(0)));
}

TEST_F(Notices, SettingsComeWholeOrInPart) {
    core::Personality& settings = core::Personality::inst();
    // The texts are pairs of name and value after the type, so their number must be even.
    auto send = [&](int type, std::initializer_list<const char*> texts) {
        Packet body;
        body.writeByte(type);
        for (const char* text : texts) body.writeString(text);
        session.send(CsKeys::ACMD_UPDATE_PSN, body);
        journey.settle();
    };
    send(1, {"sound_off", "1", "shortcut.c", "6", "shortcut.b", "", "max_show_user", "abc"});
    EXPECT_FALSE(settings.soundOn());
    EXPECT_TRUE(settings.shakeOn());
    EXPECT_EQ(settings.get("shortcut.c"), "6");
    EXPECT_EQ(settings.get("shortcut.b"), "2") << "no text is no shortcut";
    // A text that is no number counts as 0; the default of 10 is for names that are not set.
    EXPECT_EQ(settings.getInt("max_show_user", 10), 0);
    EXPECT_EQ(settings.getInt("unknown", 10), 10);
    send(0, {"shake_off", "1", "show_stick", "2"});
    // Sound was turned off by the message before; this one does not name it and so leaves it off.
    EXPECT_FALSE(settings.soundOn());
    EXPECT_FALSE(settings.shakeOn());
    // The text 2 is not true, even against a default of true.
    EXPECT_FALSE(settings.getBool("show_stick", true));

    test::Heard heard(journey, {CsKeys::QCMD_PERSONALITY});
    // Nothing changes here, so nothing is sent: three calls make two requests.
    settings.setSoundOn2(true);  // as it is
    settings.setSoundOn2(false);
    settings.set("max_show_user", 20);
    journey.settle();
    const std::string request = std::to_string(CsKeys::QCMD_PERSONALITY) + " ";
    // A backslash and a length stand before each text: \10sound2_off\11 is ten characters and then
    // one, the 1, while \220 is two characters, the 20.
    EXPECT_EQ(heard.all,
              (std::vector<std::string>{request + "\\10sound2_off\\11", request + "\\13max_show_user\\220"}));
}

TEST_F(Results, PositionsAreCorrectedOnlyToWhatIsTold) {
    const game::Cell here = journey.me().pathPosition();
    // Half a position moves nobody: without y the x is ignored too.
    answer(CsKeys::QCMD_MOVE, {{"x", 3}});
    EXPECT_EQ(journey.me().pathPosition(), here);
    answer(CsKeys::QCMD_MOVE, {{"x", here.x + 2}, {"y", here.y}});
    EXPECT_EQ(journey.me().pathPosition(), (game::Cell{here.x + 2, here.y}));
}

TEST_F(Results, ARefusedTripLeavesThePlayerWhereHeIs) {
    mv::Bot& bot = *journey.player().iBot;
    // Clears sceneReady as if a trip had been asked for; each refusal must set it again, or the
    // player would be left waiting for a scene that does not come.
    auto refuse = [&](int code, const char* message) {
        journey.world().sceneReady = false;
        answer(CsKeys::QCMD_GO, {{"code", code}, {"msg", message}});
        EXPECT_TRUE(journey.world().sceneReady);
    };
    refuse(7, "走不通");
    refuse(7, "");
    // Two refusals, one line: an empty message is not shown.
    EXPECT_EQ(journey.said, std::vector<std::string>{"走不通"});

    journey.player().startGuaJi(mv::Bot::FIGHT, {"r101"});
    ASSERT_TRUE(journey.until([&] { return bot.active(); }));
    // The bot is made to expect s2. Code 4 turns it back to s1 and it goes on; code 7 stops it and
    // says why.
    bot.iEnvId = "s2";
    refuse(4, "");
    EXPECT_TRUE(bot.active());
    EXPECT_EQ(bot.iEnvId, "s1");
    refuse(7, "");
    EXPECT_FALSE(bot.active());
    EXPECT_NE(journey.said.back().find("无法前往挂机地图"), std::string::npos) << journey.said.back();

    // The next scene is on its way already: the old one does not wake again.
    session.sendJson(CsKeys::ACMD_THINGS, journey.servers->firstThings(journey.role(), "s2"));
    ASSERT_TRUE(journey.until([&] { return journey.world().loadingScene(); }));
    core::GameLine::inst().client().continueDispatcher();
    answer(CsKeys::QCMD_FLY, {{"code", 1}, {"msg", ""}});
    // Either s2 has come or no scene is ready; the late refusal must not make the old one ready.
    EXPECT_TRUE(journey.world().sceneId() == "s2" || !journey.world().sceneReady);
}

TEST_F(Notices, AListOfRolesLeavesAGameAlone) {
    const int logins = journey.heard(CsKeys::QCMD_LOGIN);
    // With automatic login allowed, a list of roles could lead to another login; inside a game it
    // must send no such request.
    core::GameLine::inst().iCanAutoLogin = true;
    say(CsKeys::ACMD_ROLES, journey.servers->roleList());
    answer(CsKeys::QCMD_WELCOME, {{"code", 1}, {"msg", "登录已失效"}});
    EXPECT_EQ(journey.heard(CsKeys::QCMD_LOGIN), logins);
    EXPECT_TRUE(journey.said.empty());
    EXPECT_TRUE(journey.player().user());
}

TEST_F(Results, OffersAreAcceptedWithATap) {
    test::Heard heard(journey, {CsKeys::QCMD_TOUCH});
    answer(CsKeys::QCMD_TOUCH,
           {{"code", 5},
            {"msg", "没有回城符"},
            {"do_cmd", makeRecord({{"cmd_code", "back"}, {"arg", "s1"}, {"iid", "i31"}, {"cnt", 2}, {"cash", 9}})}});
    ASSERT_EQ(journey.said.size(), 1u) << "the message shows once";
    EXPECT_TRUE(journey.said[0].starts_with("没有回城符\n\n购买回春丹x2并使用？")) << journey.said[0];
    journey.yes();
    journey.settle();
    // Yes sends just the command and its argument, as texts of 4, 3 and 2 characters; iid, cnt and
    // cash are not sent along.
    EXPECT_EQ(heard.all, std::vector<std::string>{std::to_string(CsKeys::QCMD_TOUCH) + " \\4back\\3arg\\2s1"});
}
