// Windows that stand side by side when the player's belongings change.
#include <gtest/gtest.h>

#include "coe/DragDropEvent.h"
#include "coe/RichTextField.h"
#include "coe/WindowManager.h"
#include "mv/Player.h"
#include "practice/server/Bag.h"
#include "support/Heard.h"
#include "support/Play.h"
#include "support/Resources.h"
#include "support/Seen.h"
#include "tooltip/CellSprite.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/chengjiu/ChengJiuDetailUI.h"
#include "ui/chengjiu/ChengJiuUI.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/god/TianShenDetailUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/pet/MountPetUI.h"
#include "ui/pet/PetDetailUI.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillDetailUI2.h"
#include "ui/skill/SkillUI.h"

using namespace stage;
using core::CsKeys;
using tooltip::CellSprite;

namespace {

// Gives a test a player of level 20 with 70000 money and both windows of his belongings. The
// windows are the shared instances, not copies, so a test works on the same objects as the game
// does.
struct Owner : test::Play, test::Resources {
    Owner() {
        role().level = 20;
        role().state->set("money", 70000);
        // The client's player gets the id of the server's role, so that both sides mean the same
        // player.
        mv::Player::inst().data()->set("id", role().id);
        mv::Player::inst().data()->set("faction", 1);
    }
    void openBoth() {
        open(character, coe::Window::LEFT);
        open(bag, coe::Window::RIGHT);
    }
    void tapCell(coe::Window& window, const std::string& rid) {
        const auto* cells = test::firstIn<CellSprite>(window);
        // Only the first CellSprite found in the window is searched, so the item has to lie in
        // that one.
        const Point at = cells->getCellPosition(cells->findCellById(rid), true);
        // The 20 in each direction moves the tap from the cell's position into the cell.
        tap(at.x + 20, at.y + 20);
        wait();
    }
    // Also for slow servers.
    void wait() {
        // 1000 outlasts the delay of 400 that tests set on the session, so late answers are in
        // before settling.
        advance(1000);
        settle();
    }
    void press(const char* called) {
        // Named in full, because a plain press() would call this method again without end.
        Play::press(called);
        wait();
    }
    // Texts and items of both windows.
    std::string seen() {
        // Cell ids are joined in cell order, so an item that only moves to another cell also
        // changes the result.
        std::string all;
        for (coe::Window* window : std::initializer_list<coe::Window*>{&character, &bag}) {
            all += test::textsIn(window);
            const auto* cells = test::firstIn<CellSprite>(*window);
            for (int i = 0; i < cells->count(); ++i) all += "\n" + cells->getCellId(i);
        }
        return all;
    }
    ui::MyInfoUI& character = ui::MyInfoUI::inst();
    ui::MyItemsUI& bag = ui::MyItemsUI::inst();
};

}  // namespace

// Makes each change with both windows open, then closes and reopens them: the contents must be the
// same as those seen before closing. The changes build on one another, as the sword that is taken
// off must be put on again before it can be tapped in the character window and forged. Their order
// therefore matters.
TEST(Belongings, ShowInTheWindowsSideBySideAsInNewOnes) {
    Owner test;
    test.openBoth();
    test.press("tabZhuangbei");
    // Late answers leave the windows open with their old contents for a while, so they have to
    // catch up by themselves.
    test.session().faults.delay = 400;
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"taken off",
         [&] {
             test.tapCell(test.character, "i2@21");
             test.press("卸下");
         }},
        {"put on",
         [&] {
             test.tapCell(test.bag, "i2@21");
             test.press("使用");
         }},
        {"forged",
         [&] {
             test.tapCell(test.character, "i2@21");
             test.press("炼器");
             test.press("冲星");
             // Hidden by hand, since the loop below closes only the two windows of the Owner.
             ui::EquipPromoteUI::inst().hide();
         }},
        {"embedded",
         [&] {
             practice::giveItems(test.role(), "i41", 1);
             // A reference to the server's own record of the sword, so the two lines below change
             // the item itself; `ems` gets four empty places.
             Record& sword = practice::detailsOf(*practice::findOwned(test.role(), "i2@21"));
             sword.set("embc", 1);
             sword.set("ems", makeList({"", "", "", ""}));
             test.press("tabBaoshi");
             test.tapCell(test.character, "i2@21");
             test.press("镶嵌");
             // No drag is played with the pointer. The event itself names the bag as source and
             // the gem's rid, and goes straight to the object that takes the drop.
             coe::DragDropEvent::Drag gem{.source = &test.bag, .data = makeRecord({{"rid", "i41"}})};
             test::seenIn(ui::EmbedUI::inst(), "txtName")
                 ->dispatch(make<coe::DragDropEvent>(coe::DragDropEvent::DRAG_DROPPED, std::move(gem), true));
             test.wait();
             EXPECT_EQ(test.said.back(), "镶嵌成功");
             ui::EmbedUI::inst().hide();
         }},
        {"given by the servers",
         [&] {
             practice::receive(test.session(), test.role(), "i4", 1);
             test.settle();
         }},
    };
    // Taken after the first opening, so that the first change has something to differ from.
    std::string before = test.seen();
    for (const auto& [change, act] : changes) {
        SCOPED_TRACE(change);
        act();
        test.wait();
        const std::string now = test.seen();
        // Without this check, a change that did nothing would pass the comparison with the
        // reopened windows too.
        EXPECT_NE(now, before);
        test.save(std::string("side-by-side-") + change);
        test.character.hide();
        test.bag.hide();
        test.openBoth();
        EXPECT_EQ(test.seen(), now);
        // The next change is measured against this state, not against the first one.
        before = now;
    }
}

// Four results arrive in one go, and of the three watched requests only two may go out in all.
// Asking once for each result would give more. Afterwards neither window may be left waiting.
TEST(Belongings, AreAskedForOnceHoweverMuchChangesAndHoldUpNobody) {
    Owner test;
    test.openBoth();
    test::Heard heard(test, {CsKeys::QCMD_MY_ITEMS, CsKeys::QCMD_VIEW_USER, CsKeys::QCMD_MY_PETS});
    for (int request : {CsKeys::QCMD_DROP_ITEM, CsKeys::QCMD_TAKE_OFF, CsKeys::QCMD_EQUIP_XJ, CsKeys::QCMD_MAKE_EMB})
        test.session().result(request, 0);
    test.wait();
    EXPECT_EQ(heard.all.size(), 2u);
    EXPECT_FALSE(test.bag.modalWaiting() || test.character.modalWaiting());

    // Servers that speak of a change with each answer are not asked for ever.
    int asked = 0;
    // Answers each request for items with a notice of a change and a failed result. A client that
    // asked again at each such notice would go round without end.
    test.servers->replace(CsKeys::QCMD_MY_ITEMS, [&](practice::Session& session, practice::Role&, core::Packet&) {
        ++asked;
        session.sendJson(CsKeys::ACMD_SYNC_ROLE, makeRecord({{"mny", 5}}));
        session.result(CsKeys::QCMD_MY_ITEMS, 1, "不行");
    });
    // Emptied so that only messages from this exchange count below.
    test.said.clear();
    test.session().result(CsKeys::QCMD_DROP_ITEM, 0);
    // Long enough for an endless round to show itself in the count.
    test.advance(5000);
    test.settle();
    // One request may follow the dropped item and one more the notice that comes with its answer.
    EXPECT_LE(asked, 2);
    EXPECT_TRUE(test.said.empty()) << "the player asked for nothing";
}

// Each sends its request in a way of its own: covered by the wait, uncovered, and without waiting.
TEST(Belongings, ADoubleTapDealsOnceAndWhoGoesOnMeansIt) {
    Owner test;
    test.role().level = 30;
    test.role().state->set("xq", 100000);
    practice::giveItems(test.role(), "i54", 200);
    const auto middle = [&](DisplayObject* button) {
        const Rect place = button->boundsIn(&test.stage);
        return Point{place.x + place.width / 2, place.y + place.height / 2};
    };
    struct Case {
        // Each open() brings its window up and returns the point to tap in stage coordinates, so
        // the loop can treat buttons and text links alike.
        int request;
        std::function<Point()> open;
    };
    const Case cases[] = {
        {CsKeys::QCMD_XQ_UP_SKILL,
         [&] {
             test.open(ui::SkillUI::inst(), coe::Window::LEFT);
             ui::SkillDetailUI::inst().open(makeRecord({{"id", "k179"}, {"lvl", 1}, {"mlvl", 100}}), {}, false);
             test.wait();
             return middle(test::seenIn(ui::SkillDetailUI::inst(), "btnUpgrade"));
         }},
        {CsKeys::QCMD_SALE_ITEM_TO_NPC,
         [&] {
             test.bag.showSellPanel("r6@1", "杂货商");
             test.wait();
             test.tapCell(test.bag, "i54");
             // The tap on the cell can bring up a tooltip, which must not catch the taps meant for
             // the button.
             tooltip::TooltipManager::inst().hide();
             return middle(test::buttonIn(&test.bag, "出售"));
         }},
        {CsKeys::QCMD_TOUCH_NPC,
         [&] {
             ui::NPCInfoUI::inst().open("r9@1");
             test.wait();
             const Rect link =
                 *test::firstIn<coe::RichTextField>(ui::NPCInfoUI::inst())->getLinkRectByOrder(0, &test.stage);
             return Point{link.x + link.width / 2, link.y + link.height / 2};
         }},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(CsKeys::QCMD_NAMES[one.request].text());
        // Two taps must give one request and six must give five: a single tap is swallowed as a
        // slip, and a player who goes on tapping is served.
        for (auto [taps, deals] : {std::pair(2, 1), {6, 5}}) {
            const Point at = one.open();
            test.wait();
            std::vector<int>& heard = test.servers->lines[0]->heard;
            // Opening the window sends requests of its own, so counting starts only now.
            heard.clear();
            for (int i = 0; i < taps; ++i) {
                test.tap(at.x, at.y);
                // The condition is never true, so this is a plain pause of 200 between two taps.
                test.until([] { return false; }, 200);
            }
            EXPECT_EQ(std::ranges::count(heard, one.request), deals) << taps;
        }
        // The next case must not find windows of this one over its own.
        coe::WindowManager::inst().closeAllExceptModals();
    }
}

// The window beside a list that the player closes while an answer is on its way.
TEST(Belongings, OpenNoWindowThatWasClosed) {
    Owner test;
    struct Case {
        // The list brings up the details beside it, and the button in the details sends the
        // request whose answer comes late.
        coe::Window &list, &details;
        const char* button;
    };
    const Case cases[] = {
        {ui::SkillUI::inst(), ui::SkillDetailUI2::inst(), "btnUpgrade"},
        {ui::ChengJiuUI::inst(), ui::ChengJiuDetailUI::inst(), "cj_btn"},
        {ui::MountPetUI::inst(), ui::PetDetailUI::inst(), "btnCall"},
        {ui::TianShenDetailUI::inst(), ui::MyTianShenUI::inst(), "chu_zhan_btn"},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.button);
        // This window is told to show its pets before it opens, as its case needs the pet details.
        if (&one.list == &ui::MountPetUI::inst()) ui::MountPetUI::inst().showPets();
        test.open(one.list, coe::Window::LEFT);
        test.frames(12);
        ASSERT_TRUE(one.details.isShowing());
        // Set only once the details are showing, so that it holds back the answer to the tap and
        // not the opening.
        test.session().faults.delay = 400;
        test.tap(test::seenIn(one.details, one.button));
        // 100 is less than the delay of 400, so the window is hidden while the answer is still on
        // its way.
        test.advance(100);
        one.details.hide();
        // Gives the late answer time to arrive; checking sooner would prove nothing.
        test.advance(3000);
        test.settle();
        EXPECT_FALSE(one.details.isShowing());
        // The next case has only 12 frames to show its details, too few with slow answers.
        test.session().faults.delay = 0;
        one.list.hide();
        test.settle();
    }
}
