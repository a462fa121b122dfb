/*
 * Plays through the friends window as a user would and checks what it sends, shows and tells.
 * Friends swaps the practice server's answer to the list request and keeps the frames of those
 * requests in sent, while messages for the user collect in said. A test that uses answerWith()
 * calls it before open(), because opening already asks for a list. The later tests leave that
 * answer alone and rely on people the server knows itself, such as 苏不语 and 白若兰.
 */
#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "partner/Partner.h"
#include "support/Play.h"
#include "support/Seen.h"
#include "support/describe.h"
#include "ui/friend/SearchUsersUI.h"
#include "ui/friend/SnsUI.h"

using namespace stage;
using core::CsKeys;
using ui::SnsUI;

namespace {

// The id also ends the name, so "u7" is shown as 玩家u7 and the tests can find his row by it.
Value person(const char* id, bool online) {
    return makeRecord({{"i", id}, {"n", "玩家" + std::string(id)}, {"m", online}, {"f", 1}, {"g", 2}, {"d", "12级"}});
}

struct Friends : testing::Test, test::Play {
    SnsUI& window = SnsUI::inst();
    std::vector<std::string> sent;  // of the lists

    void open() {
        ui::SnsUI::inst().toggleStatus(coe::Window::LEFT);
        settle();
        frames(12);
    }
    // All lists have the same people.
    void answerWith(std::initializer_list<Value> people) {
        // The list is made here and captured by value, since people does not outlive this call
        // while the handler goes on answering later requests.
        servers->replace(CsKeys::QCMD_FRIENDS, [this, list = makeList(people)](practice::Session& session,
                                                                               practice::Role&, practice::Packet&) {
            sent.push_back(test::hex(session.frame));
            session.sendJson(CsKeys::ACMD_FRIENDS, makeRecord({{"es", list}}));
        });
    }
    void choose(const char* list) {
        // A category list that is open already is left as it is, for example on the first choose()
        // after a test has pressed tfCategory itself.
        if (!test::seenIn(window, "mcCategory")) press("tfCategory");
        press(list);
    }
    // The row has to be in view, since the result of controlIn() is used unchecked. The tap lands
    // 10 units in from its upper left corner.
    void pressRow(const char* name) {
        const Rect place = test::controlIn(window, name)->boundsIn(&stage);
        tap(place.x + 10, place.y + 10);
    }
    // Takes the top window for the menu that the tap opened, and hides it so that the next tap
    // reaches the list again.
    std::string menuOf(const char* name) {
        pressRow(name);
        const std::string offered = test::buttonsIn(coe::WindowManager::inst().getTopWindow());
        coe::WindowManager::inst().getTopWindow()->hide();
        return offered;
    }
    void addFriend(const char* id) { game->handleUserMenu("add_friend", id, ""); }
    // Counts the messages since the start of the test, not since the last call, so a further
    // friend needs a higher number.
    bool told(size_t results) {
        return until([&] { return said.size() >= results; });
    }
};

}  // namespace

TEST_F(Friends, StandInFiveListsWithWhatCanBeDoneWithThem) {
    answerWith({person("u7", true), person("u8", false)});
    open();
    press("tfCategory");
    save("friends");
    struct Case {
        const char *list, *frame, *online, *offline;
    };
    // The frames differ in their last byte alone. radioFriend stands at the end, so that it too is
    // chosen while another list is showing.
    for (const auto& [list, frame, online, offline] : std::initializer_list<Case>{
             {"radioBlackList", "00 05 00 09 01",
              "查看资料 查看队伍 查看摊位 赠送物品 赠送银两 移出黑名单 私聊 寻宝祝福", "查看资料 移出黑名单"},
             {"radioChouren", "00 05 00 09 02",
              "查看资料 查看队伍 邀请组队 查看摊位 赠送物品 赠送银两 加为好友 加入黑名单 删除仇人 全部删除 私聊 "
              "寻宝祝福",
              "查看资料 加为好友 加入黑名单 删除仇人 全部删除"},
             {"radioRecent", "00 05 00 09 03",
              "查看资料 查看队伍 邀请组队 查看摊位 赠送物品 赠送银两 加为好友 加入黑名单 删除对手 全部删除 私聊 "
              "寻宝祝福",
              "查看资料 加为好友 加入黑名单 删除对手 全部删除"},
             {"radioGM", "00 05 00 09 05", "查看资料 查看摊位 赠送物品 赠送银两 加为好友 私聊 寻宝祝福",
              "查看资料 加为好友"},
             {"radioFriend", "00 05 00 09 00",
              "查看资料 查看队伍 邀请组队 查看摊位 赠送物品 赠送银两 删除好友 加入黑名单 私聊 寻宝祝福",
              "查看资料 删除好友 加入黑名单"}}) {
        choose(list);
        EXPECT_EQ(sent.back(), frame);
        EXPECT_EQ(menuOf("玩家u7"), online) << list;
        EXPECT_EQ(menuOf("玩家u8"), offline) << list;
    }
}

TEST_F(Friends, WhoAreAwayAreLeftOutWhenTheNextListComes) {
    answerWith({person("u6", true), person("u7", false), person("u8", true)});
    open();
    press("mcCheckOnline");
    // One request comes from open() and one from mcCheckOnline. The answer still holds u7, so it
    // is the window that leaves him out.
    EXPECT_EQ(sent.size(), 2u);
    EXPECT_EQ(test::textsIn(&window).find("玩家u7"), std::string::npos);
    std::string viewed;
    servers->replace(CsKeys::QCMD_VIEW_USER, [&](practice::Session&, practice::Role&, practice::Packet& request) {
        viewed = request.readString();
    });
    // With u7 gone, u8 moves up from the third place to the second, and the request must still
    // carry his own id.
    pressRow("玩家u8");
    press("查看资料");
    EXPECT_EQ(viewed, "u8");
}

TEST_F(Friends, AreRemovedAllAtOnce) {
    answerWith({person("u7", true)});
    open();
    choose("radioChouren");
    std::string frame;
    servers->replace(CsKeys::QCMD_REMOVE_FRIEND, [&](practice::Session& session, practice::Role&, practice::Packet&) {
        frame = test::hex(session.frame);
        session.result(CsKeys::QCMD_REMOVE_FRIEND, 0, "已清空");
    });
    pressRow("玩家u7");
    press("全部删除");
    // 02 is the byte that also asks for radioChouren, and 01 2A is a string of one character, "*",
    // so no single person's id is sent.
    EXPECT_EQ(frame, "00 07 00 0B 02 01 2A");
    EXPECT_EQ(said, std::vector<std::string>{"已清空"});
    EXPECT_EQ(sent.size(), 3u) << "the list is asked for again";
}

TEST_F(Friends, OfMenusElsewhereAreToldOnce) {
    addFriend("u102");  // before the window was ever opened
    ASSERT_TRUE(told(1));
    EXPECT_EQ(said, std::vector<std::string>{"苏不语成了你的好友"});
    open();
    EXPECT_NE(test::textsIn(&window).find("苏不语"), std::string::npos);
    addFriend("u103");
    ASSERT_TRUE(told(2));
    // told() is content with more than two messages, so the exact count is checked once things
    // have settled. A second message about u103 from the open window would make it three.
    settle();
    EXPECT_EQ(said.size(), 2u);
    EXPECT_NE(test::textsIn(&window).find("白若兰"), std::string::npos);
    addFriend("u104");
    ASSERT_TRUE(told(3));
    EXPECT_NE(said[2].find("先一起组队"), std::string::npos) << "not everybody says yes";
}

TEST_F(Friends, HaveAMemberCentreOnSomeChannelsOnly) {
    partner::Partner::ID = "uc";
    open();
    EXPECT_EQ(test::seenIn(window, "btnMemberCenter"), nullptr);
}

TEST_F(Friends, AreFoundByTheirNames) {
    ui::SearchUsersUI& search = ui::SearchUsersUI::inst();
    open();
    press("btnSearch");
    frames(12);
    int asked = 0;
    press("search_btn");
    EXPECT_FALSE(search.modalWaiting()) << "the prompt is no input";
    // Part of a name is enough to find 苏不语. A name that nobody has gives a hint, which may stand
    // in the window or in the last message, so both are searched.
    for (const auto& [name, answer] : {std::pair("不语", "苏不语"), std::pair("无此人", "换个名字试试")}) {
        press("search_txt");
        dynamic_cast<TextField*>(test::seenIn(search, "search_txt"))->setText("");
        type(name);
        key(stage::key::enter);
        settle();
        const std::string all = test::textsIn(&search) + (said.empty() ? "" : said.back());
        EXPECT_NE(all.find(answer), std::string::npos) << all;
        save("search-" + std::to_string(++asked));
    }

    // The answer of a search that was given up comes first.
    const auto look = [&](const char* name) {
        search.hide();
        search.show();
        frames(2);
        tap(test::seenIn(search, "search_txt"));
        type(name);
        key(stage::key::enter);
    };
    session().faults.delay = 1000;
    look("不语");
    look("若兰");
    session().faults.delay = 0;
    EXPECT_TRUE(until([&] { return test::textsIn(&search).find("白若兰") != std::string::npos; }));
}
