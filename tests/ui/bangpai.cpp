/*
 * Tests the clan windows: the clan's page in SnsUI, the details beside it, the directory, and the
 * dialogs for members, posts and founding. The fixture puts the player into clan c1 on the server
 * and in the client, and open brings up the page. From there a test either lets the practice
 * server answer, or calls hold, which records raw requests in sent and leaves the answer to the
 * test, through answer for a result and send for data. In the recorded frames the first two bytes
 * are the length of the whole frame, the next two the command, and texts carry their length in
 * front.
 */
#include <gtest/gtest.h>

#include "coe/WindowManager.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "practice/server/Purse.h"
#include "support/Play.h"
#include "support/SecondPlayer.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/bangpai/BangPaiDetailUI.h"
#include "ui/bangpai/BangPaiListUI.h"
#include "ui/bangpai/BuildClanUI.h"
#include "ui/bangpai/ChengYuanListUI.h"
#include "ui/bangpai/RenZhiUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/main/MessageBox.h"

using namespace stage;
using core::CsKeys;
using core::Texts;
using mv::Player;
using practice::Packet;
using practice::Role;
using practice::Session;
using ui::SnsUI;

namespace {

struct Clans : testing::Test, test::Play {
    SnsUI& social = SnsUI::inst();
    ui::BangPaiDetailUI& details = ui::BangPaiDetailUI::inst();
    ui::BangPaiListUI& directory = ui::BangPaiListUI::inst();
    std::vector<std::string> sent;

    // The default arguments let TEST_F create it; the derived fixture below passes another size.
    explicit Clans(int width = 1280, int height = 720) : Play(width, height) { enter("c1"); }
    // Server and client each keep the clan's id, and both must agree before a window asks for it.
    // An empty id stands for no clan.
    void enter(const char* clan) {
        role().clan = clan;
        Player::inst().data()->set("id", role().id);
        Player::inst().setClanId(clan);
    }
    // Settles twice: the frames between let windows move in and send requests of their own, whose
    // answers are then awaited.
    void rest() {
        settle();
        frames(12);
        settle();
    }
    void open() {
        social.openBangPai();
        rest();
    }
    // The servers write down such a request and leave it open.
    void hold(int command) {
        servers->replace(command,
                         [this](Session& session, Role&, Packet&) { sent.push_back(test::hex(session.frame)); });
    }
    // Sends a result as if the server had just decided. In these tests code 0 means done and 1
    // refused.
    void answer(int command, int code, const char* words = "") {
        session().result(command, code, words);
        settle();
    }
    void send(int message, const Value& body) {
        session().sendJson(message, body);
        settle();
    }
    // The player is u1, so naming him as chief, deputy or elder, or not at all, chooses the rights
    // he has.
    static Value record(const char* chief, const char* deputy = "u8", const char* elder = "u9") {
        return makeRecord({{"id", "c1"},
                           {"na", "清风阁"},
                           {"ch", chief},
                           {"chs", makeList({makeRecord({{"id", deputy}})})},
                           {"rcs", makeList({makeRecord({{"id", elder}})})}});
    }
    // A field that is absent or not visible gives "(nothing)", which sets it apart from one that
    // is there but empty.
    static std::string text(const coe::Window& window, const char* name) {
        auto* field = dynamic_cast<TextField*>(test::seenIn(window, name));
        return field ? field->text() : "(nothing)";
    }
    bool sees(const coe::Window& window, const char* words) {
        // textsIn takes a pointer that is not const, though the window is only read here.
        return test::textsIn(&const_cast<coe::Window&>(window)).find(words) != std::string::npos;
    }
    // Waits for the message instead of checking once, since it may depend on another player's
    // request.
    bool told(const char* words) {
        return until([&] { return !said.empty() && said.back() == words; });
    }
    // Taps near the row's corner, away from its middle.
    void pressRow(const coe::Window& window, const char* name) {
        const Rect place = test::controlIn(window, name)->boundsIn(&stage);
        tap(place.x + 10, place.y + 10);
        settle();
    }
};

}  // namespace

TEST_F(Clans, ShowWhatTheServerSaysOfThem) {
    open();
    // The page shows money in units of 10,000 without trailing zeros: 12345 becomes 1.2345, and 1
    // becomes 0.0001. A missing amount counts as 0 and is paired with rank 0, for which a text is
    // shown.
    for (const auto& [money, shown] : {std::pair(Value(12345), "1.2345"), {1, "0.0001"}, {50000, "5"}, {{}, "0"}}) {
        const Value clan = record("u7");
        clan.record()->set("mon", money);
        clan.record()->set("pm", money.isNothing() ? 0 : 3);
        send(CsKeys::ACMD_VIEW_CLAN, clan);
        EXPECT_EQ(text(social, "money_txt"), shown);
        EXPECT_EQ(text(social, "pai_hang_txt"), money.isNothing() ? Texts::text("lei_tai_txt5") : "3");
    }
    EXPECT_EQ(text(social, "power_txt"), "0");
}

// A fixture of its own, because TEST_F has no way to hand a size to the constructor.
struct ClansOnTallScreens : Clans {
    ClansOnTallScreens() : Clans(960, 640) {}
};

TEST_F(ClansOnTallScreens, AreNotClosedByTheTabBesideTheButton) {
    open();
    press("shenhe");
    EXPECT_TRUE(details.isShowing());
}

TEST_F(Clans, GiveEachPostItsButtons) {
    open();
    struct Case {
        const char *chief, *deputy, *mine;
        std::string buttons;
        bool requests;
    };
    // The order of these names is the order of the digits in each case: 01111 means that a deputy
    // has all but reset_btn.
    const char* all[] = {"reset_btn", "yao_qing_btn", "juan_zeng_btn", "yi_shi_ting_btn", "tan_he_btn"};
    for (const auto& [chief, deputy, mine, buttons, requests] :
         {Case{"u1", "u8", "c1", "11111", true}, Case{"u7", "u1", "c1", "01111", true},
          Case{"u7", "u8", "c1", "00111", false}, Case{"u7", "u8", "c2", "00000", false}}) {
        // Set before the record is sent, so that the buttons are worked out with the clan he is in
        // now.
        Player::inst().setClanId(mine);
        send(CsKeys::ACMD_VIEW_CLAN, record(chief, deputy));
        std::string seen;
        for (const char* button : all) seen += test::seenIn(social, button) ? '1' : '0';
        EXPECT_EQ(seen, buttons);
        // The tab with the applications is there for chief and deputy only.
        EXPECT_EQ(test::seenIn(details, "shenhe") != nullptr, requests);
    }
    hold(CsKeys::QCMD_JOIN_CLAN);
    press("out_and_add_btn");
    // By the last case he belongs to c2 and looks at c1. The frame has 7 bytes, the command AD,
    // and the text "c1" with its length 2.
    EXPECT_EQ(sent, std::vector<std::string>{"00 07 00 AD 02 63 31"}) << "without a question";
    hold(CsKeys::QCMD_VIEW_CLAN);
    answer(CsKeys::QCMD_JOIN_CLAN, 0, "申请已经送出，请等候回复");
    EXPECT_EQ(sent.back(), "00 07 00 AC 02 63 31") << "he goes on looking at it";
}

TEST_F(Clans, TellEachResultOnceAndAskForTheRecordAnew) {
    open();
    press("juan_zeng_btn");
    type("2");
    press("btn");
    EXPECT_EQ(said, std::vector<std::string>{"银两不足"});
    EXPECT_FALSE(social.modalWaiting());

    // A donation of 2 means 20,000, so 90,000 is enough.
    role().state->set("money", 90000);
    press("juan_zeng_btn");
    type("2");
    press("btn");
    EXPECT_EQ(said.size(), 2u);
    // The new amount comes from a record that was asked for again, and the single added message
    // shows that the result was told once.
    EXPECT_EQ(text(social, "money_txt"), "34.5");
    EXPECT_EQ(text(details, "gong_xian_txt"), "(nothing)");
    press("fuli");
    EXPECT_EQ(text(details, "gong_xian_txt"), "52/40");
}

TEST_F(Clans, AreLeftAlsoWhenTheirRecordIsRefused) {
    // Set on each line, so the request is refused whichever one carries it.
    for (const auto& line : servers->lines) line->faults[CsKeys::QCMD_VIEW_CLAN] = practice::Fault::refuse;
    open();
    EXPECT_FALSE(test::seenIn(social, "reset_btn"));
    // Leaving needs only the clan's id, which the client has without the record.
    press("out_and_add_btn");
    EXPECT_EQ(said.back(), Texts::text("bang_pai_tise3"));
}

TEST_F(Clans, HaveAHallToEnter) {
    open();
    const auto isIn = [this](const char* scene) {
        const mv::World& world = mv::World::inst();
        // A scene counts once it is ready, not when its id changes, and the trip may take up to 20
        // seconds.
        return until([&] { return world.sceneReady && world.sceneId() == scene; }, 20000);
    };
    DisplayObject* door = test::seenIn(social, "yi_shi_ting_btn");
    // Two impatient taps must still end in one arrival.
    for (int i = 0; i < 2; ++i) tap(door);
    EXPECT_TRUE(isIn("s3"));
    EXPECT_FALSE(social.isShowing() || details.isShowing()) << "one sees where one is";
    until([] { return false; }, 3000);
    save("clan-hall");
    Player::inst().go(mv::World::inst().findExitTo("s1")->name());
    EXPECT_TRUE(isIn("s1"));
}

TEST_F(Clans, TakeDonationsOfAnySize) {
    open();
    hold(CsKeys::QCMD_DONATE_CLAN_MONEY);
    for (const char* amount : {"5", "300000", "", "999999999999"}) {
        press("juan_zeng_btn");
        type(amount);
        press("btn");
    }
    // Amounts are multiplied by 10,000 and sent as eight bytes: 5 gives C350, which is 50,000, and
    // 300000 gives 3,000,000,000, more than a signed 32-bit number holds. The last is cut to
    // 9,007,199,254,740,000, the largest whole multiple below 2 to the power of 53, up to which a
    // double keeps integers exact.
    EXPECT_EQ(sent,
              (std::vector<std::string>{"00 0C 00 B6 00 00 00 00 00 00 C3 50", "00 0C 00 B6 00 00 00 00 B2 D0 5E 00",
                                        "00 0C 00 B6 00 00 00 00 00 00 00 00", "00 0C 00 B6 00 1F FF FF FF FF FC 20"}));
}

TEST_F(Clans, AreReadFromTheirMembersSides) {
    open();
    send(CsKeys::ACMD_VIEW_CLAN, record("u1", "u8", "u9"));
    const auto row = [](const char* id, const char* name, int vip) {
        return makeRecord({{"id", id}, {"na", name}, {"fc", 1}, {"gd", 2}, {"lv", 9}, {"vp", vip}});
    };
    const Value members = makeRecord(
        {{"ms", makeList({row("u1", "我", 0), row("u8", "阿八", 3), row("u9", "阿九", 0), row("u5", "阿五", 0)})},
         {"tl", 4}});
    // Keeps the practice server's own list from replacing the one sent below.
    hold(CsKeys::QCMD_LIST_CLAN_MEMBER);
    struct Case {
        const char *chief, *deputy, *of, *offers;
    };
    // A chief may do everything to a deputy; 阿五 has no post, so there is nothing to recall. A
    // deputy may appoint, recall or remove an elder, but has no power over the chief. In the last
    // case u1 has no post, and nothing is added to the usual buttons.
    for (const auto& [chief, deputy, of, offers] :
         {Case{"u1", "u8", "[V3]阿八", "任命 传位 罢免 请出帮派"}, Case{"u1", "u8", "阿五", "任命 传位 请出帮派"},
          Case{"u8", "u1", "阿九", "任命 罢免 请出帮派"}, Case{"u8", "u1", "[V3]阿八", ""},
          Case{"u8", "u9", "阿五", ""}}) {
        // The record goes first, because the offers depend on the posts it names.
        send(CsKeys::ACMD_VIEW_CLAN, record(chief, deputy));
        send(CsKeys::ACMD_LIST_CLAN_MEMBER, members);
        EXPECT_TRUE(sees(details, "0/0"));
        pressRow(details, of);
        coe::Window* menu = coe::WindowManager::inst().getTopWindow();
        const std::string buttons = test::buttonsIn(menu),
                          usual = "查看队伍 查看摊位 赠送物品 赠送银两 加为好友 加入黑名单";
        // The separating blank is added only when something follows it.
        EXPECT_EQ(buttons, usual + (*offers ? " " : "") + offers) << of;
        menu->hide();
        pressRow(details, "我");
        EXPECT_EQ(coe::WindowManager::inst().getTopWindow(), &details) << "with oneself there is nothing to do";
    }
}

TEST_F(Clans, ChangeTheirMembersPosts) {
    open();
    hold(CsKeys::QCMD_RECALL_CLAN_DUTY);
    hold(CsKeys::QCMD_APPOINT_CLAN_DUTY);
    // He is refused each time, and the wait has to end so that the next row can be pressed.
    for (const char* name : {"林青禾", "苏不语"}) {  // deputy and elder
        pressRow(details, name);
        press("罢免");
        answer(CsKeys::QCMD_RECALL_CLAN_DUTY, 1, "现在不行");
        EXPECT_FALSE(details.modalWaiting());
    }
    pressRow(details, "林青禾");
    press("传位");
    // Handing over the post asks first and names the member; nothing is sent until yes.
    EXPECT_NE(said.back().find("林青禾"), std::string::npos);
    yes();
    settle();
    answer(CsKeys::QCMD_APPOINT_CLAN_DUTY, 1, "现在不行");
    pressRow(details, "林青禾");
    press("任命");
    // Another member takes the dialog over before the answer comes.
    ui::RenZhiUI& dialog = ui::RenZhiUI::inst();
    press(test::seenIn(dialog, "btn"));
    release();
    settle();
    // The answer for u101 is still open. When it comes it must neither close the dialog, which is
    // now about u103, nor leave it waiting.
    dialog.setData(makeRecord({{"id", "u103"}, {"na", "白若兰"}}), ui::CLAN_CHIEF);
    settle();
    EXPECT_TRUE(sees(dialog, "任命[白若兰]为"));
    answer(CsKeys::QCMD_APPOINT_CLAN_DUTY, 0, "任命成功");
    EXPECT_TRUE(dialog.isShowing());
    EXPECT_FALSE(dialog.modalWaiting());
    // B5 recalls and B4 appoints. The byte after the command is the post, followed by the member's
    // id with its length: 01 and 02 for the deputy and the elder who are recalled, 03 for handing
    // over to u101, and 02 for the post the dialog sent.
    EXPECT_EQ(sent, (std::vector<std::string>{"00 0A 00 B5 01 04 75 31 30 31", "00 0A 00 B5 02 04 75 31 30 32",
                                              "00 0A 00 B4 03 04 75 31 30 31", "00 0A 00 B4 02 04 75 31 30 31"}));
    // Out of the way first, so that the row in the list can be pressed.
    dialog.hide();
    pressRow(details, "苏不语");
    press("罢免");
    answer(CsKeys::QCMD_RECALL_CLAN_DUTY, 0, "罢免成功");
    // The last message is still that of the appointment, so the recall added none.
    EXPECT_EQ(said.back(), "任命成功") << "the list says it";
}

TEST_F(Clans, AdmitNobodyByTheLinksInHisName) {
    open();
    hold(CsKeys::QCMD_LIST_JOIN_CLAN_REQS);
    press("shenhe");
    // Drops what opening the tab has asked for, so that only an approval could show up.
    sent.clear();
    hold(CsKeys::QCMD_ALLOW_JOIN_CLAN);
    // If the name were taken as markup, its link would do the same as the button and a tap on the
    // row would admit him.
    const char* name = "<a href=\"event:Agree\">";
    send(CsKeys::ACMD_LIST_JOIN_CLAN_REQS, makeRecord({{"rs", makeList({makeRecord({{"id", "u5"}, {"na", name}})})}}));
    pressRow(details, name);
    EXPECT_TRUE(sent.empty());
    press("同意");
    EXPECT_EQ(sent, std::vector<std::string>{"00 07 00 AF 02 75 35"});
}

TEST_F(Clans, TeachTheirSkills) {
    open();
    hold(CsKeys::QCMD_VIEW_CLAN_SKILLS);
    press("fuli");
    sent.clear();
    // own is the level the player has, most the one the clan allows.
    const auto skill = [](int own, int most) { return makeRecord({{"kid", "k301"}, {"lvl", own}, {"mlv", most}}); };
    send(CsKeys::ACMD_VIEW_CLAN_SKILLS,
         makeRecord({{"ks", makeList({skill(0, 0), skill(0, 3), skill(3, 3), skill(9, 10)})}}));
    for (int command :
         {CsKeys::QCMD_LEARN_CLAN_SKILL, CsKeys::QCMD_ACTIVE_CLAN_SKILL, CsKeys::QCMD_UPGRADE_CLAN_SKILL_MLVL})
        hold(command);
    std::string takes;
    for (const char* slot : {"s1", "s2", "s3", "s4"})
        for (const char* button : {"btn1", "btn2"}) {
            // Each slot has buttons of the same names, so they are looked for inside their own
            // slot.
            DisplayObject* control = test::seenIn(*dynamic_cast<Container*>(test::seenIn(details, slot)), button);
            takes += control->takesPointer() ? '1' : '0';
            if (control->takesPointer()) tap(control);
            settle();
        }
    // Two digits for each slot. The first button works while the player's level is below the
    // clan's, as with 0 of 3 and 9 of 10. The second works for limits of 0 and 3, but no longer at
    // 10.
    EXPECT_EQ(takes, "01110110");
    const std::string id = " 04 6B 33 30 31";
    EXPECT_EQ(sent, (std::vector<std::string>{"00 09 00 BC" + id, "00 0A 00 BB 01" + id, "00 09 00 BA" + id,
                                              "00 09 00 BA" + id, "00 0A 00 BB 02" + id}));
    // Four skills came, so there is no fifth slot to be seen.
    EXPECT_EQ(test::seenIn(details, "s5"), nullptr);
}

TEST_F(Clans, ShowWhatTheServersSendUnasked) {
    open();
    // Wraps a record with a single field. The others are missing on purpose of the format's
    // tolerance: without an own level the skill reads 0/87.
    const auto one = [](std::string_view key, const Value& value) { return makeList({makeRecord({{key, value}})}); };
    const std::tuple<const char*, int, Value, const char*> cases[] = {
        {"rizhi", CsKeys::ACMD_VIEW_CLAN_LOGS, makeRecord({{"ls", makeList({"白若兰来了"})}}), "白若兰来了"},
        {"shenhe", CsKeys::ACMD_LIST_JOIN_CLAN_REQS, makeRecord({{"rs", one("na", "顾听雨")}}), "顾听雨"},
        {"fuli", CsKeys::ACMD_VIEW_CLAN_SKILLS, makeRecord({{"ks", one("mlv", 87)}}), "0/87"}};
    for (const auto& [tab, message, content, words] : cases) {
        // The tab comes first, since the content is looked for on the page that is showing.
        press(tab);
        send(message, content);
        EXPECT_TRUE(sees(details, words)) << tab;
    }
}

TEST_F(Clans, KeepThePlayersIdWhicheverWayHeComesAndGoes) {
    const auto id = [] { return Player::inst().clanId(); };
    open();
    press("out_and_add_btn");
    yes();
    settle();
    EXPECT_EQ(said.back(), "帮主不能离开，请先传位给别人");
    // A refusal to leave must not touch the client's id.
    EXPECT_EQ(id(), "c1");
    // Stands in for a successful departure: it clears the clan on the server before it answers, so
    // whatever the client asks next fits the answer.
    servers->replace(CsKeys::QCMD_QUIT_CLAN, [](Session& session, Role& role, Packet&) {
        role.clan = "";
        session.result(CsKeys::QCMD_QUIT_CLAN, 0, "你离开了帮派");
    });
    press("out_and_add_btn");
    yes();
    rest();
    EXPECT_EQ(id(), "");
    EXPECT_FALSE(social.isShowing());
    EXPECT_TRUE(details.isShowing());

    open();
    EXPECT_TRUE(directory.isShowing());
    EXPECT_FALSE(details.isShowing());
    frames(10);
    const double place = directory.x();
    tap(test::seenIn(social, "tabClan"));
    frames(1);
    // If the tab opened the directory again, it would be moving in after one frame and stand
    // somewhere else.
    EXPECT_EQ(directory.x(), place) << "it is there and doesn't come again";
    hold(CsKeys::QCMD_JOIN_CLAN);
    pressRow(directory, "惊鸿盟");
    press("加入帮派");
    answer(CsKeys::QCMD_JOIN_CLAN, 0, "申请已经送出，请等候回复");
    // Code 0 alone doesn't make him a member. This answer only says that the application went out;
    // the later one has the same code and differs in its words.
    EXPECT_EQ(id(), "");
    press("加入帮派");
    // He looks at another clan before the answer comes.
    ui::ChengYuanListUI::inst().open("c2", 3);
    settle();
    answer(CsKeys::QCMD_JOIN_CLAN, 0, Texts::text("bang_pai_text10").c_str());
    // The id must be that of the clan he applied to, not of the one he has opened since.
    EXPECT_EQ(id(), servers->findByName("顾听雨")->clan);
    const std::string leave = Texts::text("bang_pai_tise3");
    EXPECT_EQ(said, (std::vector<std::string>{leave, "帮主不能离开，请先传位给别人", leave, "你离开了帮派",
                                              "申请已经送出，请等候回复", Texts::text("bang_pai_text10")}));
}

TEST_F(Clans, AreFounded) {
    enter("");
    open();
    press("build_btn");
    ui::BuildClanUI& dialog = ui::BuildClanUI::inst();
    press("name_txt");
    type("  ");
    // A name made of blanks alone is not enough to found a clan.
    EXPECT_FALSE(test::seenIn(dialog, "btn")->takesPointer());
    // Typing goes on behind the two blanks, and they stay part of the name, as the message and the
    // page show.
    type("听涛 社");
    EXPECT_TRUE(sees(dialog, "要花3000两")) << "as the servers will have it";
    const double before = practice::balanceOf(role(), practice::Currency::money);
    press("btn");
    rest();
    EXPECT_EQ(before - practice::balanceOf(role(), practice::Currency::money), 3000);
    EXPECT_EQ(said, std::vector<std::string>{"“  听涛 社”成立了"});
    EXPECT_FALSE(dialog.isShowing() || directory.isShowing());
    // The server chooses the id, so the client must have taken it over from there.
    EXPECT_EQ(Player::inst().clanId(), role().clan);
    EXPECT_EQ(text(social, "name_txt"), "  听涛 社");
    EXPECT_TRUE(details.isShowing());
    // Somebody likes the name and applies.
    until([] { return false; }, 2000);
    press("shenhe");
    press("同意");
    // The founder and the one just admitted, out of 30 places.
    EXPECT_EQ(text(social, "count_txt"), "2/30");
}

TEST_F(Clans, StandInADirectory) {
    open();
    press("other_btn");
    rest();
    EXPECT_FALSE(social.isShowing());
    EXPECT_EQ(text(directory, "my_bang_pai_txt"), "清风阁");
    EXPECT_EQ(text(directory, "total_txt"), "3");
    press("right_btn");
    hold(CsKeys::QCMD_LIST_CLAN);
    press(Texts::text("bang_pai_text3"));
    // Ten clans make a page, rounded up and at least one: 25 give 3 pages, 20 give 2, and none
    // still gives 1.
    for (const auto& [clans, pages] : {std::pair(25, "3"), {20, "2"}, {0, "1"}}) {
        send(CsKeys::ACMD_LIST_CLAN, makeRecord({{"t", clans}}));
        EXPECT_EQ(text(directory, "total_txt"), pages);
    }
    send(CsKeys::ACMD_LIST_CLAN, makeRecord({{"t", 25}}));
    // With 3 pages 99 is cut to the third, which starts at 2 * 10 = 20, and 0 is raised to the
    // first.
    for (const char* typed : {"99", "0"}) {
        dynamic_cast<TextField*>(test::seenIn(directory, "current_txt"))->setText(typed);
        press("tiaoZhuan_btn");
        send(CsKeys::ACMD_LIST_CLAN, makeRecord({{"t", 25}}));
    }
    // Behind the command come the start and the count of 10. The first frame starts at 0 although
    // the second page was showing, so another order begins at the front.
    EXPECT_EQ(sent, (std::vector<std::string>{"00 0A 00 AA 00 00 00 0A 01 00", "00 0A 00 AA 00 14 00 0A 01 00",
                                              "00 0A 00 AA 00 00 00 0A 01 00"}));
}

// The lists don't say what they are of.
TEST_F(Clans, AreNotMixedUpWhenAnswersComeLate) {
    open();
    press("other_btn");
    rest();
    ui::ChengYuanListUI& members = ui::ChengYuanListUI::inst();
    // One person from each clan, whose name tells whose list is showing.
    const std::string first = servers->people[18].name, second = servers->people[21].name;
    session().faults.delay = 300;
    members.open("c2", 3);
    // Shorter than the delay of 300 ms, so the first list is still on its way when the second is
    // asked for.
    until([] { return false; }, 100);
    members.hide();
    members.open("c3", 3);
    until([] { return false; }, 1000);
    EXPECT_TRUE(sees(members, second.c_str()));
    EXPECT_FALSE(sees(members, first.c_str()));
    EXPECT_FALSE(members.modalWaiting());
}

TEST_F(Clans, StayClosedWhenTheRecordComesLate) {
    open();
    // open has shown it already. It is hidden so that only the late record could bring it back.
    details.hide();
    hold(CsKeys::QCMD_VIEW_CLAN);
    social.openBangPai();
    settle();
    social.hide();
    send(CsKeys::ACMD_VIEW_CLAN, record("u1"));
    EXPECT_FALSE(details.isShowing());
    open();
    EXPECT_TRUE(social.modalWaiting());
    // The record is being held, so the wait can end only with the lost connection.
    cutLine();
    EXPECT_FALSE(social.modalWaiting());
}

TEST_F(Clans, KeepTheirTenetWhenANewOneIsRefused) {
    open();
    const std::string tenet = text(social, "zong_zhi_txt");
    hold(CsKeys::QCMD_MODIFY_CLAN);
    press("reset_btn");
    auto* field = dynamic_cast<TextField*>(test::seenIn(social, "zong_zhi_txt"));
    field->setText("");
    // One character of three bytes and 267 dots. The limit of 87 thus counts bytes: 87 characters
    // would take 89.
    type(std::string(90 * 3, '.').replace(0, 3, "道"));
    // Pressing elsewhere ends the editing, and that sends the text.
    press("name_txt");
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(field->text().size(), 87u) << "no more than a request can carry";
    answer(CsKeys::QCMD_MODIFY_CLAN, 1, "宗旨里有不雅的字");
    EXPECT_EQ(text(social, "zong_zhi_txt"), tenet);
    press("reset_btn");
    // The page went back to the old tenet, but the refused draft is kept for another try.
    EXPECT_EQ(field->text().size(), 87u);
    press("name_txt");
    answer(CsKeys::QCMD_MODIFY_CLAN, 0, "宗旨已修改");
    EXPECT_EQ(said, std::vector<std::string>{"宗旨里有不雅的字"}) << "the page says it";
}

TEST_F(Clans, InviteOtherPlayers) {
    enter("");
    // Joins through a connection of its own, so the invitation takes the whole way over the
    // server.
    test::SecondPlayer other(*this, *servers, "u2");
    other.ask(CsKeys::QCMD_CREATE_CLAN, {"听涛社", ""});
    EXPECT_TRUE(until([&] { return !servers->find("u2")->clan.empty(); }));
    other.ask(CsKeys::QCMD_INVITE_JOIN_CLAN, {role().id});
    ui::MessageBox& notices = ui::MessageBox::inst();
    // An ASSERT, because without the notice there would be nothing to accept below.
    ASSERT_TRUE(until([&] { return notices.isShowing() && sees(notices, "听涛社"); }));
    frames(24);
    press(Texts::text("bang_pai_accept"));
    EXPECT_TRUE(told(Texts::text("bang_pai_text10").c_str()));
    EXPECT_EQ(Player::inst().clanId(), servers->find("u2")->clan);
    // Client and server are compared separately, since either could miss the change.
    EXPECT_EQ(role().clan, servers->find("u2")->clan);

    other.ask(CsKeys::QCMD_KICKOUT_CLAN_MEMBER, {role().id});
    EXPECT_TRUE(told("云儿请你离开了帮派"));
    EXPECT_EQ(Player::inst().clanId(), "");
}

// A clan's name must not hold a link that acts for whom it invites.
TEST_F(Clans, InviteWithoutTags) {
    Packet invitation;
    for (const char* text : {"c1", "请你加入“[url=event:go s2]云[/url]”"}) invitation.writeString(text);
    session().send(CsKeys::ACMD_NOTIFY_INVITE_CLAN, invitation);
    // The tags are expected among the visible characters, which means that they were not turned
    // into a link.
    EXPECT_TRUE(until([&] { return sees(ui::MessageBox::inst(), "“[url=event:go s2]云[/url]”"); }));
}

// He answers long after the invitation was sent.
TEST_F(Clans, HearWhatBecomesOfAnInvitation) {
    open();
    answer(CsKeys::QCMD_INVITE_JOIN_CLAN, 1, "林青禾想再考虑一下");
    const std::vector<std::string> refusal{"林青禾想再考虑一下"};
    EXPECT_EQ(said, refusal);
    // Holds the next request for the record, so that it can be seen that the news of a new member
    // makes the page ask again.
    hold(CsKeys::QCMD_VIEW_CLAN);
    answer(CsKeys::QCMD_ACCEPT_INVITE_JOIN_CLAN, 0, "林青禾加入了帮派");
    EXPECT_EQ(sent, std::vector<std::string>{"00 07 00 AC 02 63 31"});
    EXPECT_EQ(said, refusal);
    EXPECT_EQ(Player::inst().clanId(), "c1");
}
