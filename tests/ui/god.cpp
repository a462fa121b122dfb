/*
 * Drives the windows for gods against practice servers: the list and the chosen god, raising
 * stars, teaching skills and going home in groups. The tests build Gods, or Stars or Sparring on
 * top of it, as a local object and change the server's own records through god(). Answers come
 * from the server's handlers, from replaced ones, or unasked through say(), and the outcome is
 * read from the controls in view, from said and from the frames in sent. Many cases turn on
 * timing: an answer may come late, out of order, for another god or after its window was closed,
 * and must then change nothing that it does not concern.
 */
#include <gtest/gtest.h>

#include "coe/ScrollPane.h"
#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "mv/thing/TianShen.h"
#include "practice/server/Bag.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/god/GodRows.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/god/SelectGuiWeiGod.h"
#include "ui/god/TianShenChongXing.h"
#include "ui/god/TianShenDetailUI.h"
#include "ui/god/TianShenGuiWei.h"
#include "ui/god/TianShenTeach.h"

using namespace stage;
using core::CsKeys;
using practice::Session;

namespace {

// The role's gods are numbered as they came: g1@1 fights, g2@2 has no stars, g3@3 has one, two of g4.
struct Gods : test::Play, test::Resources {
    // The player's data takes the id of the server's role, so that both sides speak of the same
    // one.
    explicit Gods(int width = 1280, int height = 720) : Play(width, height) {
        mv::Player::inst().data()->set("id", role().id);
    }
    // Gives the server's own record, not a copy: what a test sets on it is what the server works
    // with from then on. The result is null once the role no longer has the god, which the tests
    // use to see that he left. Do not keep the pointer beyond that.
    Record* god(const std::string& rid) {
        for (const Value& god : *role().state->list("gods"))
            if (god["rid"].view() == rid) return god.record();
        return nullptr;
    }
    // The rid has to be one that the role has, as god() would otherwise hand null to the window.
    // The call returns after the answers to the choice have been given time to arrive.
    void choose(const char* rid) {
        window.setSelectGod(god(rid));
        settle();
    }
    // "(none)" tells a field that is missing or no text field from one that is empty, so a check
    // for "" fails when the field is not there at all.
    static std::string text(const Container& in, const std::string& name) {
        auto* field = dynamic_cast<TextField*>(test::seenIn(in, name));
        return field ? field->text() : "(none)";
    }
    // The control must be in view and a Clip, for the cast is not checked. Clips for stars stand
    // one frame further than the number of stars: no stars is frame 1, and 19 stars is frame 20.
    static int frame(const Container& in, const std::string& name) {
        return dynamic_cast<Clip*>(test::seenIn(in, name))->currentFrame();
    }
    static int wheelStep(const Container& in) { return test::firstIn<coe::ScrollPane>(in)->step(); }
    // What the client sends from now on; nobody answers it.
    void silence(int command) {
        // Whatever commands are silenced share the one list sent, in the order they arrive. A test
        // that cares about a single request clears the list just before it. As no answer follows,
        // a window that waits for one goes on waiting until the test speaks for the server.
        servers->replace(command, [this](Session& session, practice::Role&, core::Packet&) {
            sent.push_back(test::hex(session.frame));
        });
    }
    void say(int command, const Value& message) {
        session().sendJson(command, message);
        settle();
    }
    std::vector<std::string> sent;
    ui::TianShenDetailUI& list = ui::TianShenDetailUI::inst();
    ui::MyTianShenUI& window = ui::MyTianShenUI::inst();
};

}  // namespace

TEST(Gods, AreNamedByTheirStarsAndHowRareTheyAre) {
    // Both ends of the steps are tried: 1 to 4 stars give tier 1, and 5 to 9 give tier 2. Tier 5
    // belongs to exactly 20 stars, since 21 falls back to 4.
    const int tiers[][2] = {{0, 0},  {1, 1},  {4, 1},  {5, 2},  {9, 2}, {10, 3},
                            {14, 3}, {15, 4}, {19, 4}, {20, 5}, {21, 4}};
    for (auto [stars, tier] : tiers) EXPECT_EQ(ui::godTier(stars), tier) << stars;
    // No Gods is built in this test, so the texts are loaded by hand before names are asked for.
    core::Texts::init();
    // The color follows the number in the kind, tried on both sides of each border: g15 is still
    // white and g16 is the first green one. The name "A<" shows as well that it is escaped before
    // it goes into the markup.
    const std::pair<const char*, const char*> colors[] = {{"g15", "#ffffff"}, {"g16", "#22cc22"}, {"g27", "#22cc22"},
                                                          {"g28", "#00EAFF"}, {"g39", "#00EAFF"}, {"g40", "#aa11aa"},
                                                          {"g48", "#aa11aa"}, {"g49", "#ffbb00"}};
    for (auto [kind, color] : colors)
        EXPECT_EQ(ui::nameMarkup(makeRecord({{"rid", std::string(kind) + "@1"}, {"name", "A<"}})),
                  std::string("<font color=\"") + color + "\">A&lt;</font>");
    // With 20 stars a prefix in a color of its own comes before the name. The name keeps the color
    // of its kind, #ffbb00 for g49.
    EXPECT_EQ(ui::nameMarkup(makeRecord({{"rid", "g49@1"}, {"name", "A"}, {"star", 20}})),
              "<font color=\"#ffcc00\">[神]</font><font color=\"#ffbb00\">A</font>");
}

TEST(Gods, StandInThreeListsBesideTheOneThatIsChosen) {
    Gods test;
    // The same function opens both windows here and closes the list again at the end, so the order
    // of the two calls matters.
    test.game->doFunction(19);
    test.settle();
    test.frames(12);
    EXPECT_TRUE(test.list.isShowing() && test.window.isShowing());
    test.save("gods");
    const std::string first = test.text(test.window, "name_txt");
    EXPECT_NE(test::textsIn(&test.list).find(first), std::string::npos);
    EXPECT_EQ(first, "[灵]荷花仙子") << "whom everybody gets first";
    EXPECT_EQ(test.frame(test.window, "xingji"), 4);
    test.press("tabRecovery");
    EXPECT_EQ(test.text(test.window, "name_txt"), "[灵]土地神");
    // What another window asked for changes the cards only.
    test.press("tabProps");
    test.save("god-attributes");
    test.press("tabSkills");
    test.save("god-skills");
    // From here on the server answers with a record that has neither of the lists ns1 and ns2, so
    // the next tab finds nobody to show.
    test.servers->replace(CsKeys::QCMD_MY_GODS, [](Session& session, practice::Role&, core::Packet&) {
        session.sendJson(CsKeys::ACMD_MY_GODS, makeRecord({}));
    });
    test.press("tabTipo");
    test.frames(12);
    EXPECT_FALSE(test.window.isShowing()) << "nobody is in this list";
    test.game->doFunction(19);
    test.frames(20);
    EXPECT_FALSE(test.list.isShowing());
}

TEST(Gods, FightPossessAndLeaveInTheSceneToo) {
    Gods test;
    mv::Player& player = mv::Player::inst();
    // The role starts with g1@1 fighting. Without him in the scene the checks below would not show
    // that one god takes the other's place.
    ASSERT_TRUE(player.tianShen());
    test.choose("g2@2");
    test.press("chu_zhan_btn");
    // iDefId holds the kind without the number after the @, so g2@2 appears in the scene as g2.
    EXPECT_EQ(player.tianShen()->iDefId, "g2");
    EXPECT_EQ(test.text(test.window, "chu_zhan_txt"), "取消出战");
    // Only one god fights at a time: sending g2@2 out has put g1@1 back to status 0 on the server.
    EXPECT_EQ(test.god("g1@1")->integer("status"), 0);
    test.press("fu_ti_btn");
    // A god who possesses the player is no longer in the scene beside him.
    EXPECT_FALSE(player.tianShen());
    EXPECT_EQ(test.text(test.window, "fu_ti_txt"), "取消附体");
    test.press("delete_btn");
    EXPECT_NE(test.said.back().find("日游神"), std::string::npos);
    // Whoever is chosen meanwhile stays.
    const auto yes = test.yes;
    test.choose("g3@3");
    yes();
    test.settle();
    EXPECT_FALSE(test.god("g2@2"));
    EXPECT_TRUE(test.god("g3@3") && test.window.isShowing());
    // Now the god who goes is the chosen one himself, and the window closes with him.
    test.press("delete_btn");
    test.yes();
    test.settle();
    EXPECT_FALSE(test.window.isShowing());
}

TEST(Gods, KeepToThemselvesWhatIsSaidOfOthers) {
    Gods test;
    test.choose("g3@3");
    test.press("tabSkills");
    const std::string skills = test::textsIn(&test.window);
    // None of these three may change the page: the first two name another god, and the third names
    // the right one but has tp 1 where his skills come with tp 3.
    test.say(CsKeys::ACMD_VIEW_GOD, makeRecord({{"rid", "g2@2"}, {"name", "别人"}, {"uexp", 1}}));
    test.say(CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 3}, {"tgr", "g2@2"}, {"sks", makeList({})}}));
    test.say(CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 1}, {"tgr", "g3@3"}, {"sks", makeList({})}}));
    EXPECT_EQ(test::textsIn(&test.window), skills);
    // His own are taken even when another window asked.
    test.say(CsKeys::ACMD_MY_SKILLS,
             makeRecord({{"tp", 3}, {"tgr", "g3@3"}, {"sks", makeList({makeRecord({{"id", "k41"}, {"lvl", 77}})})}}));
    EXPECT_NE(test::textsIn(&test.window).find("Lv77"), std::string::npos);
    // One who is refused shows nothing of the one before.
    test.window.setSelectGod(makeRecord({{"rid", "g5@99"}, {"lvl", 1}}));
    test.settle();
    test.press("tabInfo");
    EXPECT_EQ(test.text(test.window, "name_txt"), "山神");
    EXPECT_EQ(test.text(test.window, "zhan_dou_li"), "");
}

TEST(Gods, EatThePillThatWasMeantForThem) {
    Gods test;
    test.choose("g2@2");
    // Two kinds of pill are eaten in turn, one press for each, and take the god from level 5 to 7.
    // The single i1048 goes first and is used up, then one i982 is taken, which leaves 9. The loop
    // variable only labels a failure.
    for (const char* left : {"i1048", "i982"}) {
        test.press("up_lvl_btn");
        test.yes();
        test.settle();
        EXPECT_NE(test.said.back().find("日游神升到了"), std::string::npos) << left;
    }
    EXPECT_EQ(test.text(test.window, "lvl"), "7");
    EXPECT_FALSE(practice::findItem(test.role(), "i1048"));
    EXPECT_EQ(practice::findItem(test.role(), "i982")->integer("count"), 9);

    // Neither command is answered any more, so the test can send the item counts itself, at the
    // moment and for the item it wants.
    test.silence(CsKeys::QCMD_USE_ITEM);
    test.silence(CsKeys::QCMD_QUERY_ITEM_COUNT);
    const auto count = [&](const char* item) {
        core::Packet counts;
        counts.writeString(item);
        counts.writeInt(5);
        test.session().send(CsKeys::ACMD_QUERY_ITEM_COUNT, counts);
        test.settle();
    };
    count("i1048");
    EXPECT_TRUE(test.sent.empty()) << "nobody asked";
    // This asks for the count on behalf of g2@2. The request itself is cleared from sent, so that
    // a pill used by mistake would be the one thing left in it.
    test.press("up_lvl_btn");
    test.yes();
    test.settle();
    test.sent.clear();
    count("i41");
    EXPECT_TRUE(test.sent.empty()) << "other items";
    // The question for g2@2 is still open when g3@3 is chosen and asks the same. One count must
    // then lead to one pill, for the god chosen last.
    test.choose("g3@3");
    test.press("up_lvl_btn");
    test.yes();
    test.settle();
    test.sent.clear();
    count("i1048");
    // The frame is 0x10 = 16 bytes long and ends in two strings with their lengths in front: 04
    // and g3@3, then 05 and i1048.
    EXPECT_EQ(test.sent, std::vector<std::string>{"00 10 00 1B 03 04 67 33 40 33 05 69 31 30 34 38"});
}

TEST(Gods, AreReachedByLinksAndByItems) {
    Gods test;
    test.game->handleCommand("open 天神");
    test.settle();
    EXPECT_EQ(test.text(test.window, "name_txt"), "[灵]荷花仙子") << "the one who fights";
    const size_t said = test.said.size();
    // The window shows the fighting god without his having been chosen, and until then its buttons
    // must neither ask nor do anything. The status of g1@1, still 2, shows that chu_zhan_btn did
    // not call him back.
    for (const char* button : {"chu_zhan_btn", "fu_ti_btn", "delete_btn", "up_lvl_btn", "chong_xing_btn"})
        test.press(button);
    EXPECT_EQ(test.said.size(), said) << "nobody is chosen yet";
    EXPECT_EQ(test.god("g1@1")->integer("status"), 2);

    test.choose("g2@2");
    // Dropping a pill on the window works like the button, for the god who is chosen: g2@2 goes
    // from 5 to 6. The dragged data carries nothing but the rid of the item, and the bag is given
    // as the source.
    auto drop = make<coe::DragDropEvent>(
        coe::DragDropEvent::DRAG_DROPPED,
        coe::DragDropEvent::Drag{.source = &ui::MyItemsUI::inst(), .data = makeRecord({{"rid", "i982"}})}, true);
    test.window.dispatch(drop);
    test.settle();
    EXPECT_EQ(test.text(test.window, "lvl"), "6");
}

TEST(Gods, GoHomeInTheirGroups) {
    Gods test;
    test.choose("g2@2");
    test.silence(CsKeys::QCMD_VIEW_GOD_GUIWEI);
    ui::TianShenGuiWei& homes = ui::TianShenGuiWei::inst();
    homes.show();
    test.settle();
    // While the request is unanswered both windows wait. Closing the one that asked must release
    // the other too, or it would stay blocked by an answer that never comes.
    EXPECT_TRUE(homes.modalWaiting() && test.window.modalWaiting());
    homes.hide();
    EXPECT_FALSE(test.window.modalWaiting());
    EXPECT_EQ(test.sent, std::vector<std::string>{"00 07 00 9B 02 70 31"});
}

// Each answer once with every field of another type or size than it has.
TEST(Gods, StandAnyNonsense) {
    Gods test;
    test.open(test.list, coe::Window::LEFT);
    ui::TianShenGuiWei& homes = ui::TianShenGuiWei::inst();
    ui::TianShenChongXing& stars = ui::TianShenChongXing::inst();
    ui::TianShenTeach& teach = ui::TianShenTeach::inst();
    // Among them are a number too large for an int, text with markup signs, and a list of mixed
    // things, so that both wrong types and wrong sizes are met.
    const Value wild[] = {
        {}, -1, 1e300, "宝<b>&", true, makeList({}), makeList({1, "g1", {}}), makeRecord({{"id", 1}})};
    for (const Value& value : wild) {
        // Choice and windows are set up again in each round, because the answers of the round
        // before may have emptied the lists or closed a window.
        test.choose("g2@2");
        test.open(homes);
        stars.setData(test.god("g2@2"));
        teach.setData(test.god("g2@2"), "k50");
        test.settle();
        // rid, tgr and tp stay right, so that the answer is taken as one for g2@2 and its bad
        // fields are really read. With a wrong rid it could be passed over unread.
        const auto answer = [&](std::initializer_list<const char*> fields) {
            Ref<Record> record = makeRecord({{"rid", "g2@2"}, {"tgr", "g2@2"}, {"tp", 3}});
            for (const char* field : fields) record->set(field, value);
            return record;
        };
        const Ref<Record> god =
            answer({"name", "star", "lvl", "status", "jc_per", "mhp", "at_cz", "pow", "exp", "uexp"});
        test.say(CsKeys::ACMD_VIEW_GOD, god);
        // The value stands once in place of the whole list and once inside a list, next to a
        // spoilt god and a record with a spoilt id. So the reading of the list and the reading of
        // its rows are both tried.
        const Value some[] = {value, makeList({value, god, makeRecord({{"rid", value}, {"id", value}})})};
        for (const Value& all : some) {
            test.say(CsKeys::ACMD_MY_GODS, makeRecord({{"ns1", all}, {"ns2", all}}));
            test.say(CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 3}, {"tgr", "g2@2"}, {"sks", all}}));
            Ref<Record> figures = answer({"flag", "sec", "star", "xianbi", "ratio", "score", "max_score"});
            figures->set("can_cids", all);
            test.say(CsKeys::ACMD_GOD_STAR, figures);
            Ref<Record> home = answer({"mhp_p", "mmp_p", "at_p", "re_p"});
            home->set("ls", all);
            home->set("gws", all);
            test.say(CsKeys::ACMD_VIEW_GOD_GUIWEI, home);
        }
    }
    EXPECT_TRUE(test.errors.empty());
}

TEST(Gods, CompleteAGroupWithTheStrongestOfTheirKind) {
    Gods test;
    test.choose("g2@2");
    ui::TianShenGuiWei& homes = ui::TianShenGuiWei::inst();
    test.open(homes);
    test.save("god-homes");
    EXPECT_EQ(test.text(homes, "title_txt"), "山野小神");
    // Of two taps only one is answered.
    test.servers->lines[0]->faults[CsKeys::QCMD_VIEW_GOD_GUIWEI] = practice::Fault::stall;
    for (int i = 0; i < 2; ++i) test.press("花间仙子");
    EXPECT_EQ(test.text(homes, "mhp"), "0");
    // The slot is kept and read again after the god has gone in, so the window has to go on using
    // the same container for him.
    const auto* slot = dynamic_cast<Container*>(test::seenIn(homes, "g1"));
    EXPECT_EQ(test.text(*slot, "txt"), "未归位");
    test.tap(test::seenIn(*slot, "gui_wei_btn"));
    test.settle();
    // Nothing has been pressed in the choice yet: the strongest god of the kind is selected
    // beforehand, and btnOk alone sends him.
    EXPECT_EQ(ui::SelectGuiWeiGod::inst().getSelected(), "g1@1");
    test.save("god-home");
    EXPECT_EQ(test.wheelStep(homes), 105);
    EXPECT_EQ(test.wheelStep(ui::SelectGuiWeiGod::inst()), 105);
    test.press("btnOk");
    EXPECT_EQ(test.said.back(), "荷花仙子已归位");
    EXPECT_FALSE(homes.modalWaiting() || test.window.modalWaiting());
    EXPECT_EQ(test.text(*slot, "txt"), "已归位");
    // Frame 4 stands for three stars, the same frame that the gods window shows for 荷花仙子.
    EXPECT_EQ(test.frame(*slot, "star"), 4);
    EXPECT_NE(test::textsIn(&homes).find("已圆满"), std::string::npos);
    EXPECT_NE(test.text(homes, "mhp"), "0");
    // Where nobody can go, the server says so.
    test.press("江海水府");
    test.tap(test::seenIn(*dynamic_cast<Container*>(test::seenIn(homes, "g3")), "gui_wei_btn"));
    test.settle();
    test.press("btnOk");
    EXPECT_EQ(test.said.back(), "还没有这位天神，使用他的天神卡可以请来");
    // A list that another window asked for opens nothing.
    test.say(CsKeys::ACMD_MY_GODS, makeRecord({}));
    EXPECT_FALSE(ui::SelectGuiWeiGod::inst().isShowing());
}

namespace {

// Starts with the star window open for g41@21. It goes through the button and not through
// setData(), so the god must be chosen first.
struct Stars : Gods {
    Stars() {
        choose("g41@21");
        press("chong_xing_btn");
    }
    // A row of the cards that can be used.
    void take(const char* name) { press(name); }
    // Adds up the star requests over all lines of the servers, including those made while the
    // window opened. Tests therefore note the number first and compare the difference.
    int asked() {
        int count = 0;
        for (const auto& line : servers->lines)
            count += static_cast<int>(std::ranges::count(line->heard, int(CsKeys::QCMD_GOD_STAR)));
        return count;
    }
    ui::TianShenChongXing& stars = ui::TianShenChongXing::inst();
};

}  // namespace

TEST(GodStars, TakeNoMoreCardsThanThereAre) {
    Stars test;
    EXPECT_EQ(test.wheelStep(test.stars), 105);
    test.save("god-stars");
    EXPECT_EQ(test::textsIn(&test.stars).find("龙女"), std::string::npos) << "too common a card";
    // Each card that is put in or taken out asks for new figures, so the number of requests shows
    // whether a tap counted. One 二郎神 and three 如来佛祖 fill the four places, which gives +4. Taking
    // out card4 gives +5, and the second tap on it adds nothing.
    const int before = test.asked();
    for (int i = 0; i < 2; ++i) test.take("二郎神");
    EXPECT_EQ(test.asked(), before + 1) << "there is one of him";
    for (int i = 0; i < 4; ++i) test.take("如来佛祖");
    EXPECT_EQ(test.asked(), before + 4) << "four places";
    test.save("god-stars-chosen");
    test.tap(test::seenIn(test.stars, "card4"));
    test.settle();
    test.tap(test::seenIn(test.stars, "card4"));
    test.settle();
    EXPECT_EQ(test.asked(), before + 5) << "an empty place";
    test.silence(CsKeys::QCMD_GOD_STAR);
    test.press("chong_xing");
    // The length is 0x1C = 28 bytes. After g41@21 come i605 and twice i606: one 二郎神 and the two
    // 如来佛祖 who are left once card4 is empty.
    EXPECT_EQ(test.sent.back(), "00 1C 00 79 01 00 06 67 34 31 40 32 31 04 69 36 30 35 04 69 36 30 36 04 69 36 30 36");
}

TEST(GodStars, AreWonAndShowInTheGodsWindow) {
    Stars test;
    test.press("auto_select");
    test.press("chong_xing");
    EXPECT_EQ(test.said.back(), "哪咤升到了19星");
    // The new number must arrive in both windows, and 19 stars is frame 20 in either.
    EXPECT_EQ(test.frame(test.stars, "cheng_zhang"), 20);
    EXPECT_EQ(test.frame(test.window, "xingji"), 20);
    const int before = test.asked();
    test.tap(test::seenIn(test.stars, "card1"));
    EXPECT_EQ(test.asked(), before) << "the cards are spent";
    // For another god everything begins anew.
    test.stars.setData(test.god("g2@2"));
    EXPECT_FALSE(test::sayingIn(test.stars, "二郎神")) << "a card for the one before";
    test.settle();
    EXPECT_EQ(test.text(test.stars, "name_txt"), "日游神");
    EXPECT_NE(test::textsIn(&test.stars).find("龙女"), std::string::npos);
    // Without figures for it the choice is in view all the same.
    test.servers->replace(CsKeys::QCMD_GOD_STAR, [](Session& session, practice::Role&, core::Packet&) {
        session.result(CsKeys::QCMD_GOD_STAR, 1, "不行");
    });
    test.take("龙女");
    test.save("god-stars-refused");
    EXPECT_EQ(test.said.back(), "不行");
    EXPECT_FALSE(test.stars.modalWaiting());
}

TEST(GodStars, ShowInTheGodsWindowHoweverLate) {
    Stars test;
    test.silence(CsKeys::QCMD_GOD_STAR);
    // Answers the open requests with flag 0, which raises nothing. The end of the list is tested
    // anew after each answer, so a request that an answer brings about is served too.
    const auto answer = [&] {
        test.settle();
        for (; !test.sent.empty(); test.sent.erase(test.sent.begin()))
            test.say(CsKeys::ACMD_GOD_STAR, makeRecord({{"flag", 0}}));
    };
    // Plays a raise that succeeded. The stars are set on the server's record first, so that a god
    // asked for again has them too. The first request in sent must be the raise, hence answer()
    // before chong_xing is pressed; requests made after it stay for the next answer(). It is true
    // when the gods window shows the new stars.
    const auto win = [&](int stars) {
        test.god("g41@21")->set("star", stars);
        test.sent.erase(test.sent.begin());
        test.say(CsKeys::ACMD_GOD_STAR, makeRecord({{"flag", 1}, {"star", stars}}));
        return test.frame(test.window, "xingji") == stars + 1;
    };
    answer();
    test.press("chong_xing");
    test.stars.hide();
    EXPECT_TRUE(win(10)) << "closed";
    // The star window is closed and opened again before the raise is answered, once for the same
    // god and once for another. The gods window still shows g41@21 and must get the stars in both
    // cases.
    for (const char* next : {"g41@21", "g2@2"}) {
        test.stars.setData(test.god("g41@21"));
        answer();
        test.press("chong_xing");
        test.stars.hide();
        test.stars.setData(test.god(next));
        test.settle();
        // The digit after the g serves as the number of stars: 4 for g41@21 and 2 for g2@2. As it
        // differs from round to round, what was shown before cannot pass for the new result.
        EXPECT_TRUE(win(next[1] - '0')) << next;
    }
    // One whose raise was refused outright is not taken for the next one.
    answer();
    test.press("chong_xing");
    test.session().result(CsKeys::QCMD_GOD_STAR, 1, "不行");
    test.settle();
    test.sent.clear();
    test.stars.setData(test.god("g41@21"));
    answer();
    test.press("chong_xing");
    EXPECT_TRUE(win(15));
}

namespace {

// Leaves the role four gods before g2@2 is chosen as the pupil, so that three possible teachers
// remain and it is known who moves up when one goes.
struct Sparring : Gods {
    Sparring() {
        std::erase_if(role().state->list("gods")->items, [](const Value& god) {
            return !std::ranges::count(std::vector{"g1@1", "g2@2", "g3@3", "g52@25"}, god["rid"].view());
        });
        choose("g2@2");
    }
    // Within Sparring this hides the open() that takes a window, so teach is opened through
    // setData() here.
    void open(const char* skill) {
        teach.setData(god("g2@2"), skill);
        settle();
    }
    // Tapping the picture of the teacher opens the choice, and the name is then pressed as it is
    // written there, with its prefix.
    void teacher(const char* name) {
        tap(test::seenIn(*dynamic_cast<Container*>(test::seenIn(teach, "teacher_h")), "img"));
        press(name);
    }
    ui::TianShenTeach& teach = ui::TianShenTeach::inst();
};

}  // namespace

// Opened by the button, the window has no skill yet. It must not ask for figures, and the attempt
// ends in a message instead of a request.
TEST(GodSkills, PassFromOneToTheOther) {
    Sparring test;
    test.silence(CsKeys::QCMD_GOD_QIECUO_SKILL);
    test.press("tabSkills");
    test.press("chuan_shou_btn");
    test.save("god-sparring");
    EXPECT_EQ(test.wheelStep(test.teach), 45);
    EXPECT_TRUE(test.sent.empty()) << "no skill, no figures";
    test.press("qie_cuo_btn");
    EXPECT_EQ(test.said.back(), "请先选好传授者和要切磋的技能");
}

TEST(GodSkills, AreLearntAndTheTeacherLeaves) {
    Sparring test;
    const size_t known = test.god("g2@2")->list("sks")->size();
    // His neighbour knows one more, at the first level.
    test.god("g1@1")->set("sks", makeList({makeRecord({{"id", "k50"}, {"lvl", 1}})}));
    test.open("k50");
    test.teacher("[灵]荷花仙子");
    EXPECT_EQ(test.text(test.teach, "cheng_gong_lv"), "60%");
    EXPECT_EQ(test.text(test.teach, "bao_xian_jin"), "10仙币");
    test.press("qie_cuo_btn");
    // The name has three characters of three bytes each in UTF-8, so 9 bytes cut off exactly 日游神.
    EXPECT_EQ(test.said.back().substr(0, 9), "日游神");
    EXPECT_EQ(test.god("g2@2")->list("sks")->size(), known + 1);
    EXPECT_FALSE(test.god("g1@1"));
    // The teacher was also the god who fought, so he has to disappear from the scene as well as
    // from the list.
    EXPECT_FALSE(mv::Player::inst().tianShen());
    test.save("god-taught");
    test.teach.hide();
    test.press("tabSkills");
    EXPECT_NE(test::textsIn(&test.window).find("Lv1"), std::string::npos);
}

TEST(GodSkills, AreTaughtByNobodyWhoOnlyMovedUp) {
    Sparring test;
    for (auto [god, level] : {std::pair("g1@1", 1), {"g3@3", 2}, {"g52@25", 2}})
        test.god(god)->set("sks", makeList({makeRecord({{"id", "k50"}, {"lvl", level}})}));
    test.open("k50");
    test.teacher("[灵]荷花仙子");
    // The first tap costs g1@1, and another god moves into his place. The second must not take
    // that one as a teacher whom the player never picked. Picking 人皇轩辕 by name makes the same
    // button work again.
    for (int i = 0; i < 2; ++i) test.press("qie_cuo_btn");
    EXPECT_FALSE(test.god("g1@1"));
    EXPECT_TRUE(test.god("g3@3") && test.god("g52@25")) << "the second tap was meant for the first god";
    test.teacher("[圣]人皇轩辕");
    test.press("qie_cuo_btn");
    EXPECT_FALSE(test.god("g52@25")) << "he was chosen";
}

TEST(GodSkills, ShowOnHisPageAndNowhereElse) {
    Sparring test;
    test.press("tabSkills");
    int level = 70;
    bool late = false;
    // While late is false the figures are answered at once, so that the window can open. After
    // that the handler stays silent, and the test gives the result itself when the window is
    // closed or shows another god.
    test.servers->replace(CsKeys::QCMD_GOD_QIECUO_SKILL, [&](Session& session, practice::Role&, core::Packet&) {
        if (!late) session.result(CsKeys::QCMD_GOD_QIECUO_SKILL, 0);
    });
    for (const bool closed : {true, false}) {
        late = false;
        test.open("k50");
        late = true;
        test.press("qie_cuo_btn");
        closed ? test.teach.hide() : test.teach.setData(test.god("g3@3"), "k50");
        test.settle();
        // The skill is raised on the server before the result is sent, so that a page which asks
        // again finds it. The level is 71 in the first round and 72 in the second, so old text
        // cannot pass.
        test.god("g2@2")->set("sks", makeList({makeRecord({{"id", "k50"}, {"lvl", ++level}})}));
        test.session().result(CsKeys::QCMD_GOD_QIECUO_SKILL, 0, "学会了", makeRecord({{"ratio", 55}, {"xianbi", 7}}));
        const std::string learnt = "Lv" + std::to_string(level);
        EXPECT_TRUE(test.until([&] { return test::sayingIn(test.window, learnt); })) << closed;
        // The 55% belongs to the lesson of g2@2 and must not appear while the window shows g3@3.
        // In the closed round there is nothing to compare.
        EXPECT_TRUE(closed || test.text(test.teach, "cheng_gong_lv") != "55%");
    }
    // Not all servers say whose they are.
    test.say(CsKeys::ACMD_MY_SKILLS,
             makeRecord({{"tp", 3}, {"sks", makeList({makeRecord({{"id", "k50"}, {"lvl", 9}})})}}));
    EXPECT_TRUE(test::sayingIn(test.window, "Lv9"));
}

TEST(Gods, AreForgottenWhenTheyAreGone) {
    Gods test;
    const auto named = [&] {
        test.window.show();
        test.settle();
        return test.text(test.window, "name_txt");
    };
    test.choose("g2@2");
    std::erase_if(test.role().state->list("gods")->items, [](const Value& god) { return god["rid"].view() == "g2@2"; });
    // The god was taken away on the server without a word to the client, which learns it from this
    // list. The window closes, and opened again it falls back to the god who fights.
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_MY_GODS);
    test.settle();
    EXPECT_FALSE(test.window.isShowing());
    EXPECT_EQ(named(), "[灵]荷花仙子") << "the one who fights";

    // Another role may have gods of the same ids.
    test.choose("g3@3");
    test.game->onLoggedOut();
    test.game->onLoggedIn();
    EXPECT_EQ(named(), "[灵]夜游神");
    test.game->onLoggedOut();
    // The new role is put in place while logged out, before onLoggedIn(). The same role keeps its
    // choice of g3@3 over a new login, but another one starts with its own fighting god.
    mv::Player::roleData = makeRecord({{"id", "u2"}, {"na", "云儿"}});
    test.game->onLoggedIn();
    ui::MyTianShenUI& anew = ui::MyTianShenUI::inst();
    test.open(anew);
    EXPECT_EQ(test.text(anew, "name_txt"), "[灵]荷花仙子");
}

TEST(GodSkills, WaitUntilItIsClearWhoTeaches) {
    Sparring test;
    test.open("k50");
    test.teacher("[灵]夜游神");
    // The last one is gone, and the one before him takes his place.
    std::erase_if(test.role().state->list("gods")->items, [](const Value& god) { return god["rid"].view() == "g3@3"; });
    // With g3@3 gone the window moves on to 人皇轩辕 by itself, so the teacher shown is no longer the
    // one who was picked.
    test.teach.update();
    test.settle();
    EXPECT_EQ(test.text(*dynamic_cast<Container*>(test::seenIn(test.teach, "teacher_h")), "name_txt"), "[圣]人皇轩辕");
    // The skills of the teacher picked next are refused. It is then unknown what he could teach,
    // so the button must send nothing.
    test.servers->replace(CsKeys::QCMD_MY_SKILLS, [](Session& session, practice::Role&, core::Packet&) {
        session.result(CsKeys::QCMD_MY_SKILLS, 1, "稍后再试");
    });
    test.teacher("[灵]荷花仙子");
    test.silence(CsKeys::QCMD_GOD_QIECUO_SKILL);
    test.press("qie_cuo_btn");
    EXPECT_TRUE(test.sent.empty());
    test.cutLine();
    EXPECT_FALSE(test.teach.modalWaiting());
}

TEST(GodsOfSlowServers, ShowTheGodWhoWasChosenLast) {
    Gods test;
    const auto named = [&](const coe::Window& window, const char* name) {
        return test::textsIn(const_cast<coe::Window*>(&window)).find(name) != std::string::npos;
    };
    ui::TianShenTeach& teach = ui::TianShenTeach::inst();
    ui::TianShenChongXing& stars = ui::TianShenChongXing::inst();
    struct Case {
        coe::Window& window;
        int request;
        std::function<void(const char* god)> open;
    };
    // Each case gives a window, the request that fills it and the way to show a god in it, so one
    // loop can play the same race in three windows.
    const Case cases[] = {
        {test.window, CsKeys::QCMD_VIEW_GOD, [&](const char* god) { test.window.setSelectGod(test.god(god)); }},
        {stars, CsKeys::QCMD_GOD_STAR, [&](const char* god) { stars.setData(test.god(god)); }},
        {teach, CsKeys::QCMD_MY_SKILLS, [&](const char* god) { teach.setData(test.god(god), ""); }},
    };
    for (const auto& [window, request, open] : cases) {
        SCOPED_TRACE(request);
        open("g2@2");
        test.settle();
        // The first answer may be refused, and the second may come before it. The trace number
        // joins both: 2 means refused in order, 3 refused and swapped.
        for (auto [refused, swapped] : {std::pair(false, false), {false, true}, {true, false}, {true, true}}) {
            SCOPED_TRACE(2 * refused + swapped);
            test.session().faults.delay = 300;
            // The refusal is meant for g40@20, whose request goes out first. The one for g2@2 is
            // answered normally.
            if (refused) test.servers->lines[0]->faults[request] = practice::Fault::refuse;
            open("g40@20");
            test.until([] { return false; }, 100);
            open("g2@2");
            EXPECT_TRUE(window.modalWaiting());
            // When swapped, the delay is lifted right after the second request and not 100 later,
            // so that its answer can overtake the first.
            if (!swapped) test.until([] { return false; }, 100);
            test.session().faults.delay = 0;
            // The condition is never true, so the full 1500 go by. That is longer than the delay
            // of 300, and the late answer for g40@20 has had its chance to spoil the window.
            test.until([] { return false; }, 1500);
            EXPECT_FALSE(window.modalWaiting());
            EXPECT_TRUE(named(window, "日游神"));
        }
        window.hide();
    }
}

TEST(GodsOfSlowServers, OfferNoCardsForTheGodBefore) {
    Gods test;
    ui::TianShenChongXing& stars = ui::TianShenChongXing::inst();
    for (bool closed : {false, true}) {
        test.session().faults.delay = 300;
        stars.setData(test.god("g2@2"));
        test.until([] { return false; }, 100);
        if (closed) stars.hide();
        stars.setData(test.god("g41@21"));
        // 龙女 may be used for g2@2 but not for g41@21. The wait looks for her the whole time, so a
        // card that shows briefly and vanishes is noticed too.
        EXPECT_FALSE(test.until([&] { return test::sayingIn(stars, "龙女"); }, 1000)) << "too common for him";
        test.session().faults.delay = 0;
        test.settle();
        EXPECT_TRUE(test::sayingIn(stars, "二郎神"));
        EXPECT_FALSE(stars.modalWaiting());
        stars.hide();
    }
}

TEST(GodsOfSlowServers, FindWindowsClosed) {
    Gods test;
    test.choose("g2@2");
    // Acts under a delay of 300 and closes the window after 100, before the answer. The wait of
    // 1000 lets the answer arrive, and it must not bring the window back.
    const auto late = [&](const std::function<void()>& act, coe::Window& closed) {
        test.session().faults.delay = 300;
        act();
        test.until([] { return false; }, 100);
        closed.hide();
        test.session().faults.delay = 0;
        test.until([] { return false; }, 1000);
        EXPECT_FALSE(closed.isShowing());
    };
    // Nobody is asked to choose for a window that is gone, and no pill is eaten unseen.
    ui::TianShenGuiWei& homes = ui::TianShenGuiWei::inst();
    test.open(homes);
    late([&] { test.tap(test::seenIn(homes, "gui_wei_btn")); }, homes);
    EXPECT_FALSE(ui::SelectGuiWeiGod::inst().isShowing());
    test.press("up_lvl_btn");
    late([&] { test.yes(); }, test.window);
    // The count of pills came back to a closed window, so nothing was eaten and the level is still
    // the 5 it began with.
    EXPECT_EQ(test.god("g2@2")->integer("lvl"), 5);
    // What was done is done, and told.
    test.choose("g2@2");
    late([&] { test.tap(test::seenIn(test.window, "fu_ti_btn")); }, test.window);
    EXPECT_EQ(test.said.back(), "日游神附在了你身上");
    test.choose("g2@2");
    EXPECT_EQ(test.text(test.window, "fu_ti_txt"), "取消附体");
    // With the window goes the question that it asked.
    test.open(homes);
    test.tap(test::seenIn(homes, "gui_wei_btn"));
    test.settle();
    EXPECT_TRUE(ui::SelectGuiWeiGod::inst().isShowing());
    homes.hide();
    EXPECT_FALSE(ui::SelectGuiWeiGod::inst().isShowing());
}
