/*
 * Checks where tooltips appear, what they show and which presses put them away, by tapping painted
 * buttons on a simulated stage of 960 by 540. A test mounts a text, a callback or a window on a
 * button, then taps it or calls show, and looks at the topmost window of coe::WindowManager. The
 * managers are singletons, so what one test mounts or leaves open is not held by its fixture.
 */
#include <gtest/gtest.h>

#include "coe/ports/TooltipPort.h"
#include "support/Toolkit.h"
#include "tooltip/TooltipManager.h"

using namespace stage;
using tooltip::TipWindow;
using tooltip::TooltipManager;

namespace {

struct ItemTip : TipWindow {
    void onMade() override { graphics().fill(0x204060).rect(0, 0, 300, 200); }
    void show(const Value& content, Point at, int menu) override {
        // Keeps what it was handed for a later comparison: content 剑 with menu 3 becomes "剑 3".
        shown = content.str() + " " + std::to_string(menu);
        TooltipManager::setTipWinPosition(this, at);
    }
    std::string shown;
};

struct Tips : test::Toolkit {
    Tips() : Toolkit(960, 540, {"ui_common"}) {
        for (int i = 0; i < 2; ++i) {
            buttons[i]->graphics().fill(0x806040).rect(0, 0, 100, 50);
            buttons[i]->setPosition(100 + 200 * i, 100);
            game->addAt(buttons[i], 0);
        }
    }
    // The tip on top of the window layer.
    Sprite* tip() {
        // The cast gives null when the topmost child is no Sprite, and the tests read null as no
        // open tip.
        return dynamic_cast<Sprite*>(coe::WindowManager::inst().at(coe::WindowManager::inst().count() - 1));
    }

    Ref<ItemTip> items = make<ItemTip>();
    TooltipManager* manager = &TooltipManager::inst();
    Ref<Sprite> buttons[2] = {make<Sprite>(), make<Sprite>()};
};

}  // namespace

TEST(Tooltips, aTapShowsTheTextBesideIt) {
    Tips test;
    coe::TooltipPort::inst().mountText(test.buttons[0].get(), "每日<font color='#FFCC00'>三次</font>，子时重置");
    coe::TooltipPort::inst().mountText(test.buttons[0].get(), "");
    test.manager->mountCallback(test.buttons[1].get(),
                                {test.game.get(), "tip", [](const Value& param) { return Value("第" + param.str()); }},
                                7);
    test.tap(150, 120);
    ASSERT_TRUE(test.tip());
    // The tip stands 10 to the right of the tap and 22 below it: 150 + 10 and 120 + 22.
    EXPECT_EQ(test.tip()->x(), 160);
    EXPECT_EQ(test.tip()->y(), 142);
    EXPECT_LT(test.tip()->width(), 300) << "no wider than its text";
    test.save("tooltip");

    auto* text = dynamic_cast<TextField*>(test.tip()->at(1));
    EXPECT_EQ(text->text(), "每日三次，子时重置");
    test.tap(320, 120);
    // The pointer was taken from the first tip, so this also shows that the same field is filled
    // again for the second button, now by the callback with its mounted 7.
    EXPECT_EQ(text->text(), "第7");
    // Also a press on the text itself hides it.
    test.tap(test.tip()->x() + 10, test.tip()->y() + 10);
    EXPECT_FALSE(test.tip());

    // With no tap to go by, the button's lower left corner (100, 150) is the starting point, with
    // the same offsets.
    test.manager->show(test.buttons[0].get());
    EXPECT_EQ(test.tip()->x(), 110);
    EXPECT_EQ(test.tip()->y(), 172);
    test.manager->hide();
    test.manager->unmount(test.buttons[0].get());
    test.tap(150, 120);
    test.manager->show(test.buttons[0].get());
    EXPECT_FALSE(test.tip());
}

TEST(Tooltips, windowsThatTakePressesStay) {
    Tips test;
    test.manager->mount(test.buttons[0].get(), {.win = test.items, .content = "剑", .showMenu = 3});
    test.tap(150, 120);
    EXPECT_EQ(test.items->shown, "剑 3");
    // The window covers 160 to 460 across and 142 to 342 down, so this press lands on it and the
    // next one beside it.
    test.tap(300, 300);
    EXPECT_TRUE(test.items->stage());
    test.tap(900, 500);
    EXPECT_FALSE(test.items->stage());
}

TEST(Tooltips, theSecondTapGoesToWhatTheyLieOn) {
    Tips test;
    auto all = make<Sprite>();  // as large as the screen, so that its tip covers the tap
    all->graphics().fill(0x806040).rect(0, 0, 960, 540);
    test.game->addAt(all, 0);
    all->setDoubleClicks(true);
    int twice = 0;
    all->listen(PointerEvent::DOUBLE_CLICK, {all.get(), "count", [&](Event&) { ++twice; }});
    // Reaches left of and above the tip's origin. The plain 300 by 200 picture would begin at x
    // 510, and the second tap at 500 would miss it.
    test.items->graphics().fill(0x204060).rect(-900, -500, 1000, 600);
    test.manager->mount(all.get(), {.win = test.items});
    test.tap(500, 400);
    ASSERT_TRUE(test.tip());
    // After 600 ms a tap no longer pairs with the one before; the 150 ms further down are short
    // enough.
    test.advance(600);
    test.tap(500, 400);
    EXPECT_TRUE(test.tip()) << "a later one is for the tip";
    test.manager->hide();
    test.advance(600);
    test.tap(500, 400);
    test.advance(150);
    test.tap(505, 400);
    EXPECT_EQ(twice, 1);
    EXPECT_FALSE(test.tip());
}

TEST(Tooltips, staysOnTheScreen) {
    Tips test;
    struct Case {
        Point tap, at;
    };
    // A tip of 300 by 200 that would cross an edge goes to the other side of the tap, one pixel
    // away: 900 - 300 - 1 = 599 and 500 - 200 - 1 = 299. At (650, 318) it ends exactly at 960 and
    // 540 and still fits; at 651 it would end at 961, so it flips to 350.
    for (Case c : {Case{{100, 100}, {110, 122}},
                   {{900, 100}, {599, 122}},
                   {{100, 500}, {110, 299}},
                   {{900, 500}, {599, 299}},
                   {{650, 318}, {660, 340}},
                   {{651, 100}, {350, 122}}}) {
        SCOPED_TRACE(c.tap.x);
        TooltipManager::setTipWinPosition(test.items.get(), c.tap);
        EXPECT_EQ(test.items->x(), c.at.x);
        EXPECT_EQ(test.items->y(), c.at.y);
    }
}
