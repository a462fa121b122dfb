// The player's own windows when the servers are slow, refuse, confuse the order or talk nonsense.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/Player.h"
#include "support/NationHost.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/bangpai/BangPaiDetailUI.h"
#include "ui/bangpai/YaoQingUI.h"
#include "ui/build/BaoShiMakeUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/character/DaoHengUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/UserInfoUI.h"
#include "ui/chengjiu/ChengJiuUI.h"
#include "ui/friend/SearchUsersUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/items.h"
#include "ui/paohuan/PaoHuanUI.h"
#include "ui/play/TanBaoUI.h"
#include "ui/shop/UserShopUI.h"
#include "ui/skill/LearnSkillUI.h"
#include "ui/skill/PetSkillUI.h"
#include "ui/skill/SkillUI.h"
#include "ui/sortboard/SortBoardUI.h"
#include "ui/team/TeamDetailUI.h"
#include "ui/zhenying/ZhenYingUI.h"

using namespace stage;
using core::CsKeys;

namespace {

// Prepares the player without opening a window, so that each test decides which windows are there
// to hear the answers.
struct Unlucky : test::Play, test::Resources {
    Unlucky() {
        mv::Player::inst().data()->set("id", role().id);
        mv::Player::inst().data()->set("faction", 1);
    }
    // Makes a new record on each call, with no more than the rid before completeItem() fills it in
    // for the player's own role. Two calls with one rid give two separate records.
    Ref<Record> piece(const char* rid) {
        Ref<Record> item = makeRecord({{"rid", rid}});
        ui::completeItem(item, role().id);
        return item;
    }
};

}  // namespace

TEST(StrayAnswers, LeaveNoWindowCoveredThatIsAboutSomethingElseByNow) {
    Unlucky test;
    using Open = std::function<void(int)>;
    ui::EquipPromoteUI& forge = ui::EquipPromoteUI::inst();
    ui::EmbedUI& holes = ui::EmbedUI::inst();
    ui::BaoShiMakeUI& gems = ui::BaoShiMakeUI::inst();
    ui::PetSkillUI& pet = ui::PetSkillUI::inst();
    ui::UserShopUI& stall = ui::UserShopUI::inst();
    ui::LearnSkillUI& master = ui::LearnSkillUI::inst();
    // Each case names a window, the request it makes and a way to open it for one of two subjects,
    // chosen by 0 or 1. The request must be the one the opening sends, because the refusal below
    // is set on its number.
    const std::tuple<coe::Window&, int, Open> cases[] = {
        {forge, CsKeys::QCMD_VIEW_ITEM, [&](int i) { forge.open(test.piece(i ? "i12@2" : "i4@3")); }},
        {holes, CsKeys::QCMD_VIEW_ITEM, [&](int i) { holes.open(test.piece(i ? "i12@2" : "i4@3"), "u1"); }},
        {gems, CsKeys::QCMD_QUERY_ITEM_COUNT, [&](int i) { gems.open(i); }},
        {pet, CsKeys::QCMD_MY_SKILLS, [&](int i) { pet.open(i ? "p1@u1" : "p7@u1", ""); }},
        {stall, CsKeys::QCMD_LIST_USER_ITEMS, [&](int i) { stall.open(i ? "u2" : "u3", "云儿"); }},
        {master, CsKeys::QCMD_MASTER_SKILLS, [&](int i) { master.open(i ? "r3@1" : "r4@1", ""); }},
    };
    // The stall is opened for u3 when i is 0, so this role has to exist before the loop.
    test.servers->roles.push_back({.id = "u3", .name = "阿青"});
    for (const auto& [window, request, open] : cases) {
        SCOPED_TRACE(request);
        // A first opening without delay or fault shows that the window stops waiting when all goes
        // well.
        open(0);
        test.frames(12);
        test.settle();
        EXPECT_FALSE(window.modalWaiting());
        // Tries the four combinations of a refusal and a changed order. The trace below tells them
        // apart by number: refused but not swapped gives 2 * 1 + 0 = 2.
        for (auto [refused, swapped] : {std::pair(false, false), {false, true}, {true, false}, {true, true}}) {
            SCOPED_TRACE(2 * refused + swapped);
            // Words from earlier rounds stay in the list, so the growth since this point is
            // compared.
            const size_t told = test.said.size();
            // With a delay of 300 the answer for subject 1 is still on its way when the window is
            // opened for subject 0 after 100.
            test.session().faults.delay = 300;
            if (refused) test.servers->lines[0]->faults[request] = practice::Fault::refuse;
            open(1);
            // The condition never holds, so this just lets the time pass while the stage and the
            // servers run on.
            test.until([] { return false; }, 100);
            open(0);
            EXPECT_TRUE(window.modalWaiting());
            // In the plain order another 100 pass under the delay, so the second answer is held
            // back too and comes after the first. When swapped, the delay is lifted at once and
            // the second answer overtakes the first.
            if (!swapped) test.until([] { return false; }, 100);
            test.session().faults.delay = 0;
            // Long enough for both answers to come in. Whatever their order, the window must then
            // be free and still open.
            test.until([] { return false; }, 1000);
            EXPECT_FALSE(window.modalWaiting());
            EXPECT_TRUE(window.isShowing());
            // A refusal is told once, though two requests were made; without one nothing is said.
            EXPECT_EQ(test.said.size() - told, refused ? 1u : 0u);
        }
        window.hide();
    }
}

TEST(StrayAnswers, OfOnePieceChangeNothingOfTheNext) {
    Unlucky test;
    ui::EquipPromoteUI& forge = ui::EquipPromoteUI::inst();
    // The blade shows a 5 and the robe a 1, which tells whose figures are on display.
    const Ref<Record> blade = test.piece("i4@3"), robe = test.piece("i12@2");
    forge.open(blade);
    test.frames(12);
    test.settle();
    // A line break is put in front so that a number in the very first line is found as well.
    const auto shows = [&](const char* text) { return ("\n" + test::textsIn(&forge)).find(text) != std::string::npos; };
    EXPECT_TRUE(shows("\n5\n"));
    test.session().faults.delay = 300;
    test.tap(test::buttonIn(&forge, "冲星"));
    test.until([] { return false; }, 100);
    // The answer for the blade is already under way and keeps its delay. The robe, opened next, is
    // answered at once.
    test.session().faults.delay = 0;
    forge.open(robe);
    test.until([] { return false; }, 100);
    EXPECT_TRUE(shows("\n1\n"));
    // By now the late result has arrived too, and the robe's 1 must still stand.
    test.until([] { return false; }, 600);
    EXPECT_TRUE(shows("\n1\n")) << "the result was the blade's";
}

// These answers don't say whose they are.
TEST(StrayAnswers, GiveWayToTheRightOnes) {
    Unlucky test;
    const auto answer = [&](int request, int message) {
        // The message is copied into the handler, which is called after this function has
        // returned.
        test.servers->replace(request, [message](practice::Session& session, practice::Role&, practice::Packet&) {
            // The last byte of the request becomes the mark of the answer: a request ending in
            // r1@3 is answered with "of 3". So the text on display shows which request was
            // answered.
            const std::string whose = std::string("of ") + static_cast<char>(session.frame.back());
            const Ref<Record> skill = makeRecord({{"id", "k178"}, {"lvs", whose}});
            // One body serves both windows: one shows the mark from dh, the other from the skill's
            // lvs.
            session.sendJson(message, makeRecord({{"dh", whose}, {"sks", makeList({skill})}}));
        });
    };
    answer(CsKeys::QCMD_DH_INFO, CsKeys::ACMD_DH_INFO);
    answer(CsKeys::QCMD_MASTER_SKILLS, CsKeys::ACMD_MASTER_SKILLS);
    ui::DaoHengUI& cultivation = ui::DaoHengUI::inst();
    ui::LearnSkillUI& master = ui::LearnSkillUI::inst();
    const std::pair<coe::Window&, std::function<void(const char*)>> cases[] = {
        {cultivation, [&](const char* whose) { cultivation.open(ui::DaoHengUI::PET, whose); }},
        {master, [&](const char* whose) { master.open(whose, ""); }},
    };
    for (const auto& [window, open] : cases) {
        open("r1@1");
        test.settle();
        EXPECT_NE(test::textsIn(&window).find("of 1"), std::string::npos) << test::textsIn(&window);
        window.hide();
        test.session().faults.delay = 300;
        // This answer is delayed and the window is hidden before it comes. The opening for r1@3
        // follows 100 later under the same delay, so the answer for r1@2 arrives first, at a
        // window that is about r1@3 by then.
        open("r1@2");
        test.until([] { return false; }, 100);
        window.hide();
        open("r1@3");
        test.until([] { return false; }, 1000);
        test.session().faults.delay = 0;
        EXPECT_NE(test::textsIn(&window).find("of 3"), std::string::npos) << test::textsIn(&window);
        // Puts another window on top, to check that opening brings the tested one to the front at
        // once.
        ui::ChengJiuUI::inst().show();
        open("r1@1");
        EXPECT_TRUE(window.isTop());
        window.hide();
    }
}

namespace {

using Keys = std::vector<const char*>;
// Describes one kind of message by the names of its parts: fields lie directly in the body, lists
// are the body's lists, and inLists are the fields of a record within such a list. asking and
// request belong together and are set for windows that ignore what they didn't ask for.
struct Answer {
    int message;
    Ref<Record> known;  // what makes it an answer to this window
    Keys fields, lists, inLists;
    ui::Screen* asking = nullptr;  // hears only what it asked for
    int request = 0;
};

// Each answer once with every field of another type or size than it has.
void sendNonsense(Unlucky& test, const std::vector<Answer>& answers) {
    // Eight values, each wrong for some field: null, a negative number, one far beyond any
    // integer, text with markup in it, a truth value, an empty list, a mixed list and a record.
    const Value wild[] = {
        {}, -1, 1e300, "剑<b>&", true, makeList({}), makeList({1, "k178", {}}), makeRecord({{"id", 1}})};
    for (const Answer& answer : answers)
        for (const Value& value : wild) {
            SCOPED_TRACE(answer.message);
            // Each value starts from a copy of the known part, so nothing of the round before is
            // left and the answer itself stays unchanged for the next.
            Ref<Record> item = make<Record>(), body = answer.known->copy();
            for (const char* key : answer.inLists) item->set(key, value);
            for (const char* key : answer.fields) body->set(key, value);
            // Each list is tried in two shapes: a list holding the bare value beside a record full
            // of it, then the value in place of the list. With eight values that makes 16 messages
            // for each answer.
            for (const Value& list : {Value(makeList({value, item})), value}) {
                for (const char* key : answer.lists) body->set(key, list);
                if (answer.asking) {
                    // The stall keeps the servers' own answer back, so the request made by
                    // update() is still open when the nonsense arrives and is taken for its
                    // answer. Without it the window would have nothing left to hear.
                    test.servers->lines[0]->faults[answer.request] = practice::Fault::stall;
                    answer.asking->update();
                    test.settle();
                }
                test.session().sendJson(answer.message, body);
                test.settle();
            }
        }
    // Checked once, after all the messages, so an error raised by an early one counts as well.
    EXPECT_TRUE(test.errors.empty());
}

}  // namespace

TEST(StrayAnswers, OfNonsenseDoNoHarm) {
    Unlucky test;
    ui::EquipPromoteUI& forge = ui::EquipPromoteUI::inst();
    ui::EmbedUI& holes = ui::EmbedUI::inst();
    ui::UserInfoUI& other = ui::UserInfoUI::inst();
    // The windows must be open before the messages come, and for the same subjects as in the known
    // parts below: piece i12@2, user u2 and pet p1@u1. Otherwise they could pass the answers by.
    forge.open(test.piece("i12@2"));
    holes.open(test.piece("i12@2"), "u1");
    other.open("u2");
    ui::PetSkillUI::inst().open("p1@u1", "");
    ui::LearnSkillUI::inst().open("r3@1", "");
    ui::DaoHengUI::inst().open(ui::DaoHengUI::PLAYER);
    ui::SkillUI::inst().show();
    ui::MyInfoUI::inst().show();
    test.frames(12);
    test.settle();

    const Keys character = {"name", "lvl", "lunhui",  "lv_p",   "ll",     "ll2",     "pow", "exp", "uexp",
                            "mhp",  "xq",  "jj_lvl",  "jj_jd",  "jj_ts",  "jj_desc", "fct", "sex", "fmy",
                            "mst",  "wh",  "pk_zsxz", "xq_lvl", "xq_exp", "xq_uexp", "ttl", "csc", "xjc10"};
    const Keys skill = {"id", "lvl", "mlvl", "exp", "uexp", "lvs", "hurt", "hurt_p", "lhurt", "lf_ct", "lfs", "enb"};
    // Some messages appear twice with different known parts: the skills once with tp 0 and once
    // with tp 1 for the pet, the user's record under u1 and u2. Each reaches a different window.
    const std::vector<Answer> answers = {
        {CsKeys::ACMD_VIEW_ITEM,
         makeRecord({{"rid", "i12@2"}}),
         {"xj", "xj_luck", "pz", "pz_luck", "max_pz_luck", "fj_ll", "fj_ll_m", "fj_ll_lk", "embc", "ltc"},
         {"ems", "tz"},
         {"na"}},
        {CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 0}}), {"xq"}, {"sks", "fmys"}, skill},
        {CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", 1}, {"tgr", "p1@u1"}}), {"xq"}, {"sks"}, skill},
        {CsKeys::ACMD_MASTER_SKILLS,
         makeRecord({}),
         {},
         {"sks"},
         skill,
         &ui::LearnSkillUI::inst(),
         CsKeys::QCMD_MASTER_SKILLS},
        {CsKeys::ACMD_VIEW_USER, makeRecord({{"id", "u1"}}), character, {"eqs"}, {"rid"}},
        {CsKeys::ACMD_VIEW_USER, makeRecord({{"id", "u2"}}), character, {"eqs"}, {"rid"}},
        {CsKeys::ACMD_DH_INFO,
         makeRecord({}),
         {"tlxm_exp", "dlxm_exp", "dh_uexp", "dh", "xq", "fjat"},
         {"fjs"},
         {"id", "lvl", "mlvl", "exp", "uexp"},
         &ui::DaoHengUI::inst(),
         CsKeys::QCMD_DH_INFO},
        {CsKeys::ACMD_VIEW_IS_ARENA, makeRecord({}), {"sc0", "sc1", "sc2", "sc3"}, {}, {}},
        {CsKeys::ACMD_IS_ARENA_SORTBOARD_LIST, makeRecord({}), {"ul", "dl", "pm", "tl", "at"}, {"es"}, {"id"}},
    };
    sendNonsense(test, answers);
}

TEST(StrayAnswers, OfNonsenseDoNoHarmToBoards) {
    Unlucky test;
    ui::ChengJiuUI& achievements = ui::ChengJiuUI::inst();
    ui::TanBaoUI& treasures = ui::TanBaoUI::inst();
    // The type of the list is spelled out because the four pointers are of different classes, from
    // which no common type could be deduced.
    for (coe::Window* window : std::initializer_list<coe::Window*>{&achievements, &treasures, &ui::SortBoardUI::inst(),
                                                                   &ui::PaoHuanUI::inst()})
        window->show();
    test.frames(12);
    test.settle();
    // Achievements and treasures hear just what they asked for, so they are named with their
    // requests. The other messages are sent without being asked for.
    sendNonsense(test, {{CsKeys::ACMD_CJ_INFO,
                         makeRecord({}),
                         {"hp", "t_hp", "lj", "t_lj"},
                         {"cjs"},
                         {"id", "ft"},
                         &achievements,
                         CsKeys::QCMD_CJ_INFO},
                        {CsKeys::ACMD_TANBAO_LIST,
                         makeRecord({}),
                         {"max", "tq", "tq_max"},
                         {"bs"},
                         {"e", "p", "i", "t"},
                         &treasures,
                         CsKeys::QCMD_TANBAO_LIST},
                        {CsKeys::ACMD_SORTBOARD_INFO, makeRecord({}), {"tl"}, {"es"}, {"id"}},
                        {CsKeys::ACMD_SORTBOARD_LIST, makeRecord({}), {}, {"es"}, {"id", "na", "tp"}},
                        {CsKeys::ACMD_MY_RTS,
                         makeRecord({}),
                         {"rtc", "rts", "rtc10", "rts100"},
                         {"tasks"},
                         {"id", "tp", "star", "na", "npcs", "knpcs", "items", "o_items", "exp", "flag"}}});
}

TEST(StrayAnswers, OfNonsenseDoNoHarmToCompany) {
    Unlucky test;
    // The clan is set both for the role at the servers and for the player here, before the clan's
    // window is opened, so that the two sides agree.
    test.role().clan = "c1";
    mv::Player::inst().setClanId("c1");
    ui::SnsUI& social = ui::SnsUI::inst();
    ui::BangPaiDetailUI& clan = ui::BangPaiDetailUI::inst();
    ui::TeamDetailUI& team = ui::TeamDetailUI::inst();
    ui::SearchUsersUI::inst().show();
    ui::YaoQingUI::inst().show();
    ui::ZhenYingUI::inst().show();
    test::NationHost::inst().show();
    team.open("u101");
    social.openBangPai();
    test.frames(12);
    test.settle();
    // Visits each page of the clan window once, so that the nonsense meets pages already opened;
    // chengyuan is left on display.
    for (const char* page : {"shenhe", "rizhi", "fuli", "chengyuan"}) test.press(page);

    // Shared by the members of a team and of a clan, so it holds the fields of both.
    const Keys member = {"id", "na", "fc", "gd", "se", "pv", "pp", "lv", "vp", "tl", "gx", "wgx"};
    const Keys officer = {"id", "na", "lv", "fct", "sex", "sols"};
    sendNonsense(
        test,
        {{CsKeys::ACMD_FRIENDS, makeRecord({}), {}, {"es"}, {"i", "n", "m", "p", "d", "f", "g"}},
         {CsKeys::ACMD_FIND_USERS, makeRecord({}), {}, {"es"}, {"i", "n", "f", "g", "l", "v"}},
         {CsKeys::ACMD_NEAR_TEAMS, makeRecord({}), {"id", "na", "mc"}, {"ts"}, {"id", "na", "mc", "dz"}},
         {CsKeys::ACMD_VIEW_TEAM, makeRecord({}), {"dz"}, {"ms"}, member, &team, CsKeys::QCMD_TEAM_VIEW},
         {CsKeys::ACMD_LIST_CLAN_MEMBER, makeRecord({}), {"tl"}, {"ms"}, member, &clan, CsKeys::QCMD_LIST_CLAN_MEMBER},
         {CsKeys::ACMD_VIEW_CLAN_SKILLS,
          makeRecord({}),
          {},
          {"ks"},
          {"kid", "mlv", "lvl"},
          &clan,
          CsKeys::QCMD_VIEW_CLAN_SKILLS},
         {CsKeys::ACMD_VIEW_CLAN,
          makeRecord({}),
          {"id", "na", "ch", "mc", "mm", "mon", "ten", "pow", "pm", "aj", "gx", "wgx", "tl"},
          {"chs", "rcs"},
          {"id"}},
         {CsKeys::ACMD_LIST_CLAN, makeRecord({}), {"t"}, {"cs"}, {"id", "na", "crn", "mb", "mm"}},
         {CsKeys::ACMD_NATION_INFO,
          makeRecord({}),
          {"id", "na", "kid", "kna", "qun", "qna", "szjc", "klv", "kfct", "ksex", "mny", "imc"},
          {"js", "mjs", "ws", "capls", "sols", "prms", "gens"},
          officer},
         {CsKeys::ACMD_VIEW_KING_WAR, makeRecord({}), {"kwst"}, {"kwls"}, {"id", "na", "lls"}}});
}
