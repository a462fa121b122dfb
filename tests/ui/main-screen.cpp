/*
 * Checks the layout and behaviour of the main screen and the user menu without a world behind
 * them. The layout test gathers whatever can be tapped, then demands that each control lies wholly
 * on the stage, is big enough for a finger and overlaps no other, with the icons away and with
 * them shown. The remaining tests follow the icons as they come and go, make sure that empty
 * places let taps through, and choose from a menu. Positions change over several frames, so frames
 * must run before anything is measured.
 */
#include <gtest/gtest.h>

#include "coe/ItemEvent.h"
#include "core/Texts.h"
#include "support/Toolkit.h"
#include "ui/main/MainUI.h"
#include "ui/main/UserPopupMenu.h"

using namespace stage;
using ui::MainUI;

namespace {

struct MainScreen : test::Toolkit {
    explicit MainScreen(int width = 1280, int height = 720) : Toolkit(width, height, {"main", "ui_common"}) {
        core::Texts::init();
        game->addAt(&screen, 0);
        frames(2);
    }
    template <class T = DisplayObject>
    T* part(std::string_view name) {
        return screen.iPanel->need<T>(name);
    }
    MainUI& screen = MainUI::inst();
};

// The controls that a player sees.
void collect(const Container& in, std::vector<Sprite*>& controls) {
    for (int i = 0; i < in.count(); ++i) {
        auto* sprite = dynamic_cast<Sprite*>(in.at(i));
        if (!sprite || !sprite->visible()) continue;
        if (sprite->handCursor())
            controls.push_back(sprite);
        else
            collect(*sprite, controls);
    }
}

struct ScreenClass {
    int width, height, finger;
};
struct MainScreenClasses : testing::TestWithParam<ScreenClass> {};

}  // namespace

// 6 mm on a phone of the class; on wider and narrower ones of it the controls keep their distance, too.
INSTANTIATE_TEST_SUITE_P(All, MainScreenClasses,
                         testing::Values(ScreenClass{1280, 720, 74}, ScreenClass{1080, 720, 74},
                                         ScreenClass{1920, 1080, 74}, ScreenClass{960, 640, 78},
                                         ScreenClass{1136, 640, 78}, ScreenClass{960, 540, 61},
                                         ScreenClass{800, 480, 55}, ScreenClass{480, 320, 39}),
                         [](const auto& info) {
                             // Both sizes go into the name because widths repeat: 960 occurs with
                             // 640 and with 540, and names in a suite must differ.
                             return std::to_string(info.param.width) + "x" + std::to_string(info.param.height);
                         });

TEST_P(MainScreenClasses, HaveRoomForAllControls) {
    const auto [width, height, finger] = GetParam();
    MainScreen test(width, height);
    // These parts are not always shown; the layout has to hold when they all are.
    for (const char* sometimes : {"petPanel", "critterPanel", "userPanel.btnFly"})
        test.part(sometimes)->setVisible(true);
    test.screen.signs().addQuitButton();

    // The order matters: the screen is measured first without its icons, then exitFullScreen
    // brings them in.
    for (bool icons : {false, true}) {
        if (icons) test.screen.exitFullScreen();
        test.frames(20);
        std::vector<Sprite*> controls;
        collect(*test.screen.iPanel, controls);
        // The clock is measured in any case. Should it have been collected already, the second
        // entry does no harm, as a control is not compared with itself.
        controls.push_back(test.part<Sprite>("mcTime"));
        const Rect all{0, 0, double(width), double(height)};
        // What lies wholly off the stage, such as icons that are away, is left out. A control that
        // is only partly outside stays in the list and fails below.
        std::erase_if(controls, [&](Sprite* one) { return one->boundsIn(&test.stage).intersection(all).empty(); });
        // An almost empty list would pass the checks below without proving anything.
        EXPECT_GT(controls.size(), 15u);
        for (Sprite* one : controls) {
            const Rect place = one->boundsIn(&test.stage);
            EXPECT_EQ(place.intersection(all), place) << one->name();
            EXPECT_TRUE(place.width >= finger && place.height >= finger)
                << one->name() << " " << place.width << " " << place.height;
            for (Sprite* other : controls)
                EXPECT_TRUE(one == other || place.intersection(other->boundsIn(&test.stage)).empty())
                    << one->name() << " and " << other->name();
        }
    }
}

TEST(MainScreen, BringsItsIconsAndTakesThemAway) {
    MainScreen test;
    // Goes by the place on the stage, as icons that are away lie outside it and need not be
    // hidden.
    auto seen = [&](const char* name) {
        return !test.part(name)->boundsIn(&test.stage).intersection({0, 0, 1280, 720}).empty();
    };
    test.frames(15);
    EXPECT_FALSE(seen("mcIcons") || seen("mcIconsTop"));
    EXPECT_TRUE(test.part("mcKj.h0")->visible());

    // The icons take the place of the hotkeys and of the button that called them.
    test.tap(test.part("btnShow"));
    test.frames(15);
    EXPECT_TRUE(seen("mcIcons") && seen("mcIconsTop"));
    EXPECT_FALSE(test.part("mcKj.h0")->visible() || test.part("btnShow")->visible());

    // Whoever uses the icons keeps them.
    test.frames(200);
    test.tap(test.part("mcIcons.btnMyItems"));
    // The tap has started the wait anew: 400 frames after they came the icons are still there, and
    // 260 frames after the tap they are gone.
    test.frames(200);
    EXPECT_TRUE(seen("mcIcons"));
    test.frames(60);
    EXPECT_FALSE(seen("mcIcons"));

    // On a larger stage they stay away, too.
    test.stage.resize(1920, 1080);
    test.frames(2);
    // The icons wait below the lower edge and beyond the right one, so both places must move with
    // the stage or the icons would come into view.
    EXPECT_GE(test.part("mcIcons")->y(), 1080);
    EXPECT_GE(test.part("mcIconsTop")->x(), 1920);
    // The map keeps its distance of 1280 - 1202 = 78 from the right edge, which puts it at 1842.
    EXPECT_EQ(test.part("map")->x(), 1920 - 1280 + 1202);
}

TEST(MainScreen, LetsTapsThroughBetweenItsControls) {
    MainScreen test;
    test.frames(15);
    // With no object found in the middle, a tap there is free for what lies beneath the screen.
    EXPECT_FALSE(test.stage.objectAt({640, 360}));
}

TEST(UserMenu, TellsWhatWasChosen) {
    MainScreen test(480, 320);  // where nine entries don't stand below each other
    auto menu = make<ui::UserPopupMenu>();
    for (const char* key :
         {"profile", "buy", "team", "team_invite", "give_item", "give_money", "add_friend", "pm", "no such"})
        menu->addFunction(key);
    menu->addItem("复制", "cp_name");
    // A hidden entry is left out of the form altogether, so the search for it below finds nothing.
    menu->setItemVisible("buy", false);
    std::string chosen;
    menu->listen(coe::ItemEvent::CLICK,
                 {&test.screen, "menu", [&](Event& event) { chosen = *static_cast<coe::ItemEvent&>(event).text; }});

    menu->showAt(10, 10);
    test.frames();
    test.save("user-menu");
    auto* form = static_cast<coe::Form*>(menu->contentPane()->at(1));
    EXPECT_FALSE(form->find("buy"));
    auto* unknown = form->need<coe::AutoFitButton>("no such");
    // A key without a text of its own still gets a button, and choosing it reports the key, not
    // the words on the button.
    EXPECT_EQ(unknown->text(), "??????");
    test.tap(unknown);
    EXPECT_EQ(chosen, "no such");
    EXPECT_FALSE(menu->isShowing());
}
