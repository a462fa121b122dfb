/*
 * Checks the tips for items, skills and help texts: what they say, which buttons they offer and
 * when they close. Most tests tap a cell of a simulated bag, let the test server answer and read
 * the texts of the open tip; others render an ItemPanel directly. Screens stands in for the rest
 * of the game and records the actions that buttons ask for. Since TooltipManager is shared, tests
 * hide the current tip before they open the next one from another place.
 */
#include <gtest/gtest.h>

#include "coe/Window.h"
#include "support/Bag.h"
#include "support/Seen.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/ports/ItemActionsPort.h"

using namespace stage;
using core::CsKeys;
using tooltip::ItemPanel;
using tooltip::TooltipManager;

namespace {

struct Screens : tooltip::ItemActionsPort {
    // Registers itself as the one receiver of item actions and withdraws when destroyed, so it
    // must live as long as buttons may be pressed, and two must not overlap.
    Screens() { ItemActionsPort::set(this); }
    ~Screens() { ItemActionsPort::set(nullptr); }
    void use(const std::string& rid) override { done += "use " + rid; }
    void choose(const std::string& rid, bool stay) override { done += (stay ? "choose, stay " : "choose ") + rid; }
    void hangOn(const Value& item, int, Point) override { done += "hang " + item["rid"].str(); }
    void buy(const Value& item, const Value&, int64_t count) override {
        done += "buy " + item["rid"].str() + " " + std::to_string(count);
    }
    void makeGems(int kind) override { done += "gems " + std::to_string(kind); }
    void setHotkey(int button, const std::string& skill) override { done += std::to_string(button) + " " + skill; }
    // Actions are appended without a separator, so a test that presses several buttons has to
    // empty this in between.
    std::string done;
};

bool contains(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }

// What a panel says of an item.
std::string told(const Value& item, const Value& detail, int openType = 0) {
    // Uses a fresh panel each time, so nothing from an earlier item can appear in the text.
    auto panel = make<ItemPanel>();
    panel->render(item, {}, detail, openType);
    return test::textsIn(panel.get());
}

}  // namespace

// The large and the small classes of screens, each in a test of its own since a run has one.
struct ScreenClass {
    int width, height;
    const char* name;
};
class ItemTipsOn : public testing::TestWithParam<ScreenClass> {};
// The name of the screen becomes the end of the test's name, and also part of the saved picture's.
INSTANTIATE_TEST_SUITE_P(Screens, ItemTipsOn,
                         testing::Values(ScreenClass{1280, 720, "large"}, ScreenClass{800, 480, "middle"},
                                         ScreenClass{480, 320, "small"}),
                         [](const auto& screen) { return screen.param.name; });

TEST_P(ItemTipsOn, TellWhatTheServerKnowsAndWhatIsWorn) {
    test::Bag test(GetParam().width, GetParam().height);
    test.look("i2@5");
    ASSERT_TRUE(test.tip());
    test.save(std::string("items-") + GetParam().name);
    const std::string texts = test::textsIn(test.tip());
    // The sword looked at and the one worn share a name and differ in the last word, 传说 against
    // 史诗, so finding both proves that the comparison is there.
    for (const char* part :
         {"流云剑·流云·传说", "战斗力\n4080", "兵器·剑", "剑修", "18/100", "    初始 攻击力+64\r    品质 攻击力+22",
          "力量+14  最高+20\r    暴击+9  满值", "1:攻击石(1级)\r    2:\r    3:生命石(1级)",
          "流云\r    攻击+20  穿齐+60", "1600两", "流云剑·流云·史诗", "已装备"})
        EXPECT_TRUE(contains(texts, part)) << part << " in\n" << texts;
    const Rect seen = test.tip()->boundsIn(&test.stage);
    EXPECT_GE(seen.x, 0);
    EXPECT_LE(seen.right(), GetParam().width);
    EXPECT_LE(seen.bottom(), GetParam().height);
}

// The smallest screens have room for one of the two.
TEST(ItemTips, AComparisonLeavesTheButtonsTheirSize) {
    test::Bag test(480, 320);
    test.look("i2@5");
    const coe::AutoFitButton* use = test::buttonIn(test.tip(), "使用");
    ASSERT_TRUE(use);
    EXPECT_GE(use->boundsIn(&test.stage).height, 32);
    const DisplayObject* worn = test::sayingIn(static_cast<Container&>(*test.tip()), "流云剑·流云·史诗");
    ASSERT_TRUE(worn);
    const double before = worn->toStage({}).x;
    test.drag({300, 150}, {60, 150});
    // The finger moves 240 to the left; more than 200 of that must reach the worn item, which
    // brings it into view.
    test.advance(1000);
    EXPECT_LT(worn->toStage({}).x, before - 200);
    EXPECT_TRUE(test.tip()) << "a drag is no tap";
    test.save("items-small-worn");
}

TEST(ItemTips, ShowWhatIsAtHandAtOnce) {
    test::Bag test;
    test.look("i2@5");
    // The first tip had a comparison, so this one also shows that nothing of it remains. The texts
    // are read without waiting for the server.
    TooltipManager::inst().hide();
    const Point at = test.cells->getCellPosition(test.cells->findCellById("i31"), true);
    test.tap(at.x + 10, at.y + 10);
    ASSERT_TRUE(test.tip());
    const std::string texts = test::textsIn(test.tip());
    EXPECT_TRUE(contains(texts, "回春丹") && contains(texts, "补充生命 150") && contains(texts, "10两")) << texts;
    EXPECT_FALSE(contains(texts, "已装备")) << "the comparison has gone";
    test.save("items-thing");
}

TEST(ItemTips, TheAnswerForAnotherItemIsNotTaken) {
    test::Bag test;
    test.look("i1@1");
    // An answer carries the rid it belongs to. This one does not match the open tip, so the tip
    // must keep its text.
    test.session().sendJson(CsKeys::ACMD_VIEW_ITEM, makeRecord({{"rid", "i4@3"}, {"name", "别的刀"}}));
    test.settle();
    EXPECT_TRUE(contains(test::textsIn(test.tip()), "青竹剑"));

    // Its own answer still comes when it was asked for last.
    test.session().faults.swapNext = true;
    const Point first = test.cells->getCellPosition(1, true), second = test.cells->getCellPosition(3, true);
    TooltipManager::inst().hide();
    test.tap(first.x + 5, first.y + 5);
    test.tap(second.x + 5, second.y + 10);  // beside a sign that the first is on its way
    test.settle();
    EXPECT_TRUE(contains(test::textsIn(test.tip()), "九霄羽扇"));
}

TEST(ItemTips, GoWhenTheItemOrTheirWindowHasGone) {
    test::Bag test;
    // The item is taken from the role while its cell still shows it, so the tap finds nothing and
    // says so instead of opening a tip.
    test.role().state->list("items")->items.clear();
    test.look("i1@1");
    EXPECT_FALSE(test.tip());
    EXPECT_EQ(test.said, std::vector<std::string>{"物品已经不在了"});

    auto window = make<coe::Window>();
    auto icon = make<Sprite>();
    icon->graphics().fill(0x806040).rect(0, 0, 50, 50);
    window->contentPane()->add(icon);
    window->show();
    TooltipManager::inst().mountItem(icon.get(), core::Defs::getDef("item", "i31"));
    TooltipManager::inst().show(icon.get());
    EXPECT_TRUE(test.tip());
    // The tip was opened from an icon inside the window and has to close along with it.
    window->hide();
    EXPECT_FALSE(test.tip());
}

TEST(ItemTips, SayWhatThePlayerLacks) {
    test::Bag test;
    auto sword = [](int faction, int sex) {
        return makeRecord({{"id", "i5"},
                           {"name", "[b]剑[/b]<"},
                           {"type", "bingqi.jian"},
                           {"use_fct", faction},
                           {"use_sex", sex},
                           {"mosun", 1}});
    };
    // Markup in a name is dropped, but the lone < must survive as text.
    EXPECT_TRUE(contains(told(sword(2, 2), {}), "剑<·普通\n"));
    EXPECT_TRUE(contains(told(sword(2, 2), {}), "刀客女\n"));
    EXPECT_TRUE(contains(told(sword(11, 0), {}), "宠物\n"));
    EXPECT_TRUE(contains(told(sword(0, 0), {}), "100/100"));
    // No detail at all means that only the definition is known, so durability is shown as full. An
    // empty record is an answer, and a missing field in it counts as zero.
    EXPECT_TRUE(contains(told(sword(0, 0), makeRecord({})), "\n0/100")) << "the server would have said more";

    struct Case {
        Value quality;
        int tier;
    };
    // Tiers stay between 0 and 4: a missing or negative quality falls to the lowest, and 12 ends
    // at the same tier as 9.
    for (const Case& c : {Case{{}, 0}, {1, 0}, {9, 4}, {12, 4}, {-3, 0}})
        EXPECT_EQ(ItemPanel::qualityTier(c.quality), c.tier);

    // Prices, also after one that had another.
    EXPECT_TRUE(contains(told(makeRecord({{"id", "x"}, {"cash", 0}, {"value", 5}}), {}), "0仙币"));
    EXPECT_FALSE(contains(told(makeRecord({{"id", "x"}}), {}), "两"));
    EXPECT_TRUE(contains(told(makeRecord({{"rid", "i31"}, {"price", 1234567}}), {}), "1,234,567两挂售"));
    // An item without a definition falls back to its id as name and to the category for sundries.
    EXPECT_TRUE(contains(told(makeRecord({{"rid", "i404"}}), {}), "i404\n类别\n杂物"));
    EXPECT_TRUE(contains(told(makeRecord({{"rid", "i61"}}), makeRecord({{"gid", "g1"}})), "荷花仙子卡(荷花仙子)"));
}

TEST(ItemTips, AreNoTallerWithoutADescription) {
    test::Bag test;
    const auto height = [](const char* description) {
        auto panel = make<ItemPanel>();
        panel->render(makeRecord({{"id", "x"}, {"name", "木片"}, {"type", "etc"}, {"dsc", description}}));
        return panel->height();
    };
    EXPECT_LT(height(""), height("一块木片。"));
}

TEST(ItemTips, OfferWhatCanBeDoneWhereTheItemIs) {
    test::Bag test;
    struct Case {
        const char* item;
        int openType;
        const char* buttons;
    };
    auto panel = make<ItemPanel>();
    // The open type says where the item is and so chooses the buttons; the kind of item refines
    // the choice, as with i41, which can be combined but not repaired. One panel is rendered again
    // and again, so buttons left over from the case before would show up here.
    for (const Case& c : {Case{"i1", 0, ""},
                          {"i1", 1, "使用 连用 挂售 修理 炼器 快卖"},
                          {"i41", 1, "使用 连用 挂售 合成 快卖"},
                          {"i1", 2, "卸下 修理 炼器 镶嵌"},
                          {"i31", 3, "5 10 20 50 购买 取消"},
                          {"i31", 4, "选择 连用"},
                          {"i31", 5, "改价 下架"},
                          {"i41", 6, "取下"},
                          {"i62", 7, "取下灵符"}}) {
        panel->render(makeRecord({{"rid", c.item}}), {}, {}, c.openType);
        EXPECT_EQ(test::buttonsIn(panel.get()), c.buttons);
    }
}

TEST(ItemTips, ButtonsActAndCloseTheTip) {
    test::Bag test;
    Screens screens;
    // Returns what the button asked for and empties the record for the next press, adding ", open"
    // if the tip is still there.
    auto press = [&](const char* rid, const char* caption) {
        test.look(rid);
        test.tap(test::buttonIn(test.tip(), caption));
        return std::exchange(screens.done, {}) + (test.tip() ? ", open" : "");
    };
    EXPECT_EQ(press("i31", "使用"), "use i31");
    EXPECT_EQ(press("i31", "连用"), "use i31, open");
    EXPECT_EQ(press("i31", "挂售"), "hang i31");
    EXPECT_EQ(press("i41", "合成"), "gems 0");
    test.settle();

    // The details close it, the room beside the buttons does not.
    test.look("i81@6");
    const Rect place = test.tip()->boundsIn(&test.stage);
    test.tap(place.x + 4, place.bottom() - 10);
    EXPECT_TRUE(test.tip());
    test.tap(place.x + 200, place.y + 100);
    EXPECT_FALSE(test.tip());

    // The commands the server has received, kept by reference so that later ones show up here too.
    auto& heard = test.servers->lines[0]->heard;
    heard.clear();
    press("i32", "快卖");
    test.settle();
    // Looking at the item sends commands as well, so just the last one counts. This item is sold
    // without a question.
    EXPECT_EQ(heard.back(), CsKeys::QCMD_DROP_ITEM);
    press("i33", "快卖");
    // Other items ask first, and stars and quality are named where the item has them.
    EXPECT_EQ(test.said.back(), "确定要快速卖掉“糖葫芦”吗？");
    press("i12@2", "快卖");
    EXPECT_EQ(test.said.back(), "确定要快速卖掉“锦云袍”吗？\n星级：1\n品质：优秀");
    heard.clear();
    test.yes();
    test.settle();
    // Two questions were put and one was answered. Exactly one command shows that the earlier
    // question did not sell its item too.
    EXPECT_EQ(heard, std::vector<int>{CsKeys::QCMD_DROP_ITEM});
}

TEST_P(ItemTipsOn, SellSoMany) {
    test::Bag test(GetParam().width, GetParam().height, tooltip::FOR_SALE);
    Screens screens;
    test.look("i31");
    test.save(std::string("items-buy-") + GetParam().name);
    // An amount button sets the count and leaves the tip open; only buying passes the count on and
    // closes it.
    test.tap(test::buttonIn(test.tip(), "50"));
    EXPECT_TRUE(test.tip());
    test.tap(test::buttonIn(test.tip(), "购买"));
    EXPECT_EQ(screens.done, "buy i31 50");
    EXPECT_FALSE(test.tip());
}

TEST(ItemTips, TakingDownIsToldOnce) {
    test::Bag test(1280, 720, tooltip::ON_MY_STALL);
    Screens screens;
    test.look("i31");
    test.tap(test::buttonIn(test.tip(), "下架"));
    test.settle();
    // Compares the whole list of messages, so a second notice for the same action would fail here.
    EXPECT_EQ(test.said, std::vector<std::string>{"已下架"});
    EXPECT_TRUE(test.tip());
}

TEST(SkillTips, PutASkillOnAHotkey) {
    test::Bag test;
    Screens screens;
    auto icon = make<Sprite>();
    icon->graphics().fill(0x806040).rect(0, 0, 50, 50);
    icon->setPosition(700, 20);
    test.put(icon);
    auto look = [&](const Value& skill, int menu) {
        // Hides the old tip first, so that the tap opens one for the skill just mounted instead of
        // acting on what is there.
        TooltipManager::inst().hide();
        TooltipManager::inst().mountSkill(icon.get(), skill, menu);
        test.tap(icon.get());
        return test::textsIn(test.tip());
    };
    const std::string texts = look(core::Defs::getDef("trick", "k20.2"), 1);
    test.save("skill-tip");
    EXPECT_TRUE(contains(texts, "燎原\n消耗属性 法力\r伤害属性 生命\r伤害半径 4\r冷却时间 12\r攻击距离 10")) << texts;
    test.tap(test::buttonIn(test.tip(), "三"));
    // Hotkeys count from 0, so the third button reports 2.
    EXPECT_EQ(screens.done, "2 k20.2");
    EXPECT_FALSE(test.tip());

    EXPECT_TRUE(contains(look(core::Defs::getDef("skill", "k10"), 0), "兵器类型 剑"));
    EXPECT_EQ(test::buttonsIn(test.tip()), "");
    EXPECT_TRUE(
        contains(look(makeRecord({{"tid", 1}, {"mod", 0}, {"ready_time", 0}, {"type", 4}}), 1), "未命名\n伤害系数 0"));
    EXPECT_EQ(test::buttonsIn(test.tip()), "");
}

TEST(HelpTips, LongOnesScroll) {
    test::Bag test(480, 320);
    std::string lines;
    // Twenty-nine lines are far more than a screen of 320 holds, so the tip has to limit its
    // height and scroll.
    for (int i = 1; i < 30; ++i)
        lines += std::to_string(i) + ". 每天可以修炼<font color='#FFCC00'>三次</font>，子时重置。\n";
    auto icon = make<Sprite>();
    icon->graphics().fill(0x806040).rect(0, 0, 50, 50);
    icon->setPosition(300, 20);
    test.put(icon);
    TooltipManager::inst().mountHelp(icon.get(), makeRecord({{"title", "修炼"}, {"desc", lines}}));
    test.tap(icon.get());
    test.save("help-tip");
    EXPECT_LE(test.tip()->boundsIn(&test.stage).bottom(), 320);
    // A plain tap on the text closes the tip, although the text can also be dragged.
    test.tap(test.tip()->x() + 50, test.tip()->y() + 50);
    EXPECT_FALSE(test.tip());
}
