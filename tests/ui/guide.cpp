/*
 * Checks the pointers that GuideUI hangs on sprites, on places inside a window, on things and on
 * map cells: where they stand, what they dim and when they go away. The first tests build a small
 * stage with Guides and judge by counted taps, since a press that the dimming holds back reaches
 * neither the button nor the ground. The later ones need a scene or a role and run on Journey or
 * Play. GuideUI and MainUI are reached through inst(), and timed hints are checked after a given
 * number of frames.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "mv/thing/Critter.h"
#include "stage/display/Stage.h"
#include "support/Journey.h"
#include "ui/guide/GuideUI.h"
#include "ui/guide/MyGuides.h"
#include "ui/main/MainUI.h"

using namespace stage;
using ui::GuideUI;
using ui::MainUI;

namespace {

// The shape measures 50 by 40 from the button's own corner, and the tests' taps and expected
// positions are worked out from that. A pointer at the button is asked for under the name set
// here.
struct Button : Sprite {
    void onMade() override {
        graphics().fill(0x335577).rect(0, 0, 50, 40);
        setName("btnGo");
        listen(core::EventConfig::CLICK, {this, "tap", [this](Event&) { ++taps; }});
    }
    int taps = 0;
};

// A button in a window, and pointers at it.
struct Guides : test::Toolkit {
    explicit Guides(int width = 1280, int height = 720) : Toolkit(width, height, {"guide"}) {
        ground->graphics().fill(0x88AA88).rect(0, 0, width, height);
        ground->listen(core::EventConfig::CLICK, {ground.get(), "tap", [this](Event&) { ++groundTaps; }});
        // At index 0 the ground lies beneath the game's other children, so it hears a tap only
        // when nothing above takes it.
        game->addAt(ground, 0);
        window->setSize(300, 200);
        window->setXY(700, 0);
        window->contentPane()->add(button);
        window->show();
        // Puts the button at (900, 10) of the stage, whatever offset the window gives its content,
        // so it covers x 900 to 950 and y 10 to 50. fromStage() answers in the button's own
        // coordinates; that serves as a position in the parent because the button still stands at
        // (0, 0) there.
        const Point at = button->fromStage({900, 10});
        button->setPosition(at.x, at.y);
        frames();
    }
    GuideUI& guides = GuideUI::inst();
    Ref<Sprite> ground = make<Sprite>();
    Ref<coe::Window> window = make<coe::Window>(false);
    Ref<Button> button = make<Button>();
    int groundTaps = 0;
};

}  // namespace

TEST(Guide, LetsOnlyTheTargetOfAModalPointerBePressed) {
    Guides test;
    ui::GuideSprite* pointer =
        test.guides.showOnSprite(nullptr, test.button, "", "点这里", GuideUI::DIR_RIGHTWARD, true, true);
    test.frames(2);
    test.save("guide-modal");
    EXPECT_TRUE(test.guides.isShowing("btnGo"));
    // The button's left edge is at 900 and the middle of its height at 10 + 40 / 2 = 30, so the
    // pointer's origin lies 5 to the left of it.
    EXPECT_EQ(pointer->toStage({0, 0}), (Point{895, 30}));
    // Everything beside the target is equally dark.
    const Ref<Image> shown = test.picture();
    // The places lie on bare ground outside the window. Dimming roughly halves the ground's
    // colour: 0x88 is 136 and becomes 0x43, which is 67. A gap in the shade, or two shades on top
    // of each other, would give another value.
    for (const Point& place : {Point{300, 300}, {1270, 710}, {880, 300}, {950, 300}, {300, 45}, {1270, 20}})
        EXPECT_EQ(shown->pixel(int(place.x), int(place.y)), 0xFF435443) << place.x << ", " << place.y;
    // This tap falls 2 to the left of the button and the next on open ground. The shade must take
    // both without ending the pointer.
    test.tap(898, 20);
    test.tap(300, 300);
    EXPECT_EQ(test.button->taps + test.groundTaps, 0);
    EXPECT_TRUE(test.guides.isShowingAny());
    // A tap inside the target goes through the shade, presses the button and ends the pointer,
    // after which the ground can be tapped again.
    test.tap(920, 20);
    EXPECT_EQ(test.button->taps, 1);
    EXPECT_FALSE(test.guides.isShowingAny());
    test.tap(300, 300);
    EXPECT_EQ(test.groundTaps, 1);
}

TEST(Guide, StandsBelowWhatIsAtTheUpperEdge) {
    Guides test;
    // A downward pointer would stand above its target, but the button begins at y 10 and leaves no
    // room there. It has to move below y 50.
    ui::GuideSprite* pointer = test.guides.showOnSprite(nullptr, test.button, "", "点这里", GuideUI::DIR_DOWNWARD);
    EXPECT_GE(pointer->boundsIn(&test.stage).y, test.button->boundsIn(&test.stage).bottom());
    // There is no room below what fills the screen.
    pointer = test.guides.showOnSprite(test.window.get(), Rect{0, 0, 300, 700}, "", "点这里");
    const Rect place = pointer->boundsIn(&test.stage);
    EXPECT_TRUE(place.y >= 0 && place.bottom() <= 720) << place.y << " " << place.bottom();
}

TEST(Guide, DimsOnlyWhileTheTargetCanBePressed) {
    Guides test;
    // Tells whether a tap on bare ground is held back. The 12 frames give a change made just
    // before time to take effect, and (300, 600) is clear of the window in both of its positions.
    // Comparing with the count before the tap lets this be called again and again.
    auto dims = [&] {
        test.frames(12);
        const int before = test.groundTaps;
        test.tap(300, 600);
        return test.groundTaps == before;
    };
    test.guides.showOnSprite(nullptr, test.button, "", "点这里", GuideUI::DIR_UPWARD, true, true);
    EXPECT_TRUE(dims());
    test.window->contentPane()->setVisible(false);
    EXPECT_FALSE(dims());
    test.window->contentPane()->setVisible(true);
    EXPECT_TRUE(dims());
    // It follows what it points at.
    test.window->setXY(600, 100);
    EXPECT_TRUE(dims());
    // The window has moved, so the opening in the shade must have moved with it, or the shade
    // would take this press.
    test.tap(test.button.get());
    EXPECT_EQ(test.button->taps, 1);

    // A modal window, and a second modal pointer, end it; the pointer stays.
    for (bool question : {true, false}) {
        test.guides.showOnSprite(nullptr, test.button, "first", "点这里", GuideUI::DIR_UPWARD, true, true);
        EXPECT_TRUE(dims());
        auto dialog = make<coe::Window>(false);
        dialog->setModal(true);
        if (question) {
            dialog->show();
            test.frames(2);
            dialog->hide();
        } else {
            test.guides.showOnSprite(test.window.get(), Rect{0, 0, 20, 20}, "", "那里", GuideUI::DIR_UPWARD, true,
                                     true);
            // The pointer at the rectangle is known by the corner of its target, here (0, 0).
            test.guides.hide("[0,0]@sprite");
        }
        EXPECT_FALSE(dims());
        EXPECT_TRUE(test.guides.isShowing("first"));
    }
}

TEST(Guide, PointersLeaveWithWhatTheyPointAt) {
    Guides test;
    // Each call uses the name "here", so a new target replaces the one before instead of adding a
    // second pointer.
    auto show = [&](const ui::GuideTarget& target) {
        test.guides.showOnSprite(test.window.get(), target, "here", "一行\n两行\n三行");
        return test.guides.isShowing("here");
    };
    EXPECT_TRUE(show(test.button));
    test.tap(test.button.get());
    EXPECT_FALSE(test.guides.isShowingAny());

    EXPECT_TRUE(show(Rect{10, 100, 60, 40}));
    // The rectangle is counted from the window at (700, 0), so on the stage it covers x 710 to 770
    // and y 100 to 140. This tap misses it below, the next one hits it.
    test.tap(725, 190);
    EXPECT_TRUE(test.guides.isShowingAny());
    test.tap(725, 110);
    EXPECT_FALSE(test.guides.isShowingAny());

    EXPECT_TRUE(show(Point{50, 150}));
    EXPECT_TRUE(show(Point{60, 150}));  // in the place of the other
    test.window->hide();
    EXPECT_FALSE(test.guides.isShowingAny());

    test.window->show();
    EXPECT_TRUE(show(test.button));
    // No frame passes before the check, so the pointer has to go in the same moment as its target.
    test.button->removeFromParent();
    EXPECT_FALSE(test.guides.isShowingAny());
}

TEST(Guide, PointsAtThingsAndPlacesOfTheScene) {
    test::Journey test;
    GuideUI& guides = GuideUI::inst();
    game::Thing* elder = test.world().findThing("r1@1");
    ASSERT_TRUE(elder);
    // Walking to the elder brings him onto the stage; that findThing() knows him does not yet mean
    // that he is shown.
    test.player().clickPoint(elder->pathPosition());
    ASSERT_TRUE(test.until([&] { return elder->stage() != nullptr; }));
    guides.showOnThingById("r1", "", "找村长");
    // Nobody has this id. A pointer made for it all the same would be noticed below, where none on
    // a thing may be left after hideOn(elder).
    guides.showOnThingById("r999", "", "没有这个人");
    guides.showOnMap(60, 60, "", "到这里来");
    // The key is that of the pointer at cell (60, 60), so this call moves that pointer to (62,
    // 60).
    ui::GuideSprite* moved = guides.showOnMap(62, 60, "[60,60]@map", "到这里来", GuideUI::DIR_LEFTWARD);
    test.frames(3);
    test.save("guide-scene");
    EXPECT_TRUE(guides.isShowing("r1@1") && guides.isShowing("[60,60]@map") && guides.isShowingAnyOnThing());
    // The pointer's x and y are compared in the scene's coordinates, so the cell is turned into
    // its real position and not into a point on the stage.
    const Point place = test.world().mainEnv()->pathInfo()->getRealPosition({62, 60});
    EXPECT_EQ((Point{moved->x(), moved->y()}), place);
    EXPECT_TRUE(elder->data()->flag("has_guide"));
    guides.hideOn(elder);
    EXPECT_FALSE(guides.isShowingAnyOnThing());
    guides.reset();
    EXPECT_FALSE(guides.isShowingAny());
}

TEST(Guide, FlagsCountOnceForARole) {
    test::Play test;
    EXPECT_TRUE(GuideUI::inst().runOnceFlag("r3"));
    // A flag answers true the first time and false afterwards. Each is counted by itself, so r3
    // does not use up r5.
    EXPECT_FALSE(GuideUI::inst().runOnceFlag("r3"));
    EXPECT_TRUE(GuideUI::inst().runOnceFlag("r5"));
}

TEST(Guide, ShowsNewcomersAutoPlayInTheirFirstInstance) {
    test::Journey test;
    test.game->addAt(&MainUI::inst(), 1);
    ui::MyGuides::fubenCompleted();
    EXPECT_FALSE(GuideUI::inst().isShowing("btnQuit")) << "there is no way out yet";
    test.visit("s16");
    test.frames(3);
    ui::MyGuides::enterScene();
    const auto window = make<coe::Window>();
    window->show();
    // The same 40 frames are enough for the pointer once the window is hidden, so here it is the
    // window that holds it back.
    test.frames(40);
    EXPECT_FALSE(GuideUI::inst().isShowing("btnBot")) << "over a window";
    window->hide();
    test.frames(40);
    test.save("guide-bot");
    EXPECT_TRUE(GuideUI::inst().isShowing("btnBot"));
    test.frames(260);
    // The button that is pointed at belongs to the main UI, which must still be there for the tap
    // after this long wait.
    EXPECT_FALSE(MainUI::inst().isFullScreen());
    test.tap(MainUI::inst().button("btnBot"));
    EXPECT_FALSE(GuideUI::inst().isShowingAny());

    // Who died in there first comes back to life.
    test.me().data()->set("hp", 0);
    ui::MyGuides::fubenCompleted();
    test.frames(2);
    EXPECT_FALSE(GuideUI::inst().isShowing("btnQuit"));
    // fubenCompleted() is not called again: the pointer that was held back at hp 0 comes by itself
    // once the player lives.
    test.me().data()->set("hp", 1);
    test.frames(20);
    EXPECT_TRUE(GuideUI::inst().isShowing("btnQuit"));

    // Nor over the choice of the next role.
    test.game->onLoggedOut();
    test.frames(20);
    EXPECT_FALSE(GuideUI::inst().isShowingAny());
    MainUI::inst().reset();
    test.frames(2);
    EXPECT_FALSE(GuideUI::inst().isShowingAny());
}

TEST(Guide, ShowsIdleNewcomersTheirQuest) {
    test::Journey test;
    test.game->addAt(&MainUI::inst(), 1);
    // Scene s17 borrows the definition of s1, and the things of s1 are sent under its id, so the
    // client enters a scene that differs from s1 in its id.
    core::Defs::all->record("scene")->set("s17", core::Defs::getDef("scene", "s1"));
    const Ref<Record> things = test.servers->firstThings(test.role(), "s1").record();
    things->set("eid", "s17");
    test.session().sendJson(core::CsKeys::ACMD_THINGS, things);
    // Both are asked, because sceneReady alone could still be true from the scene before.
    ASSERT_TRUE(test.until([&] { return test.world().sceneReady && test.world().sceneId() == "s17"; }));
    auto hinted = [] { return GuideUI::inst().isShowing("idle_hint"); };
    auto walk = [&](int cells) {
        const game::Cell from = test.me().pathPosition();
        test.player().clickPoint({from.x + cells, from.y});
        test.frames(12);
    };

    // Level 20 is the first that gets no hint. The idle time runs out meanwhile, so dropping to 19
    // shows the hint within 2 frames.
    test.player().data()->set("lvl", 20);
    ui::MyGuides::enterScene();
    test.frames(170);
    EXPECT_FALSE(hinted());
    test.player().data()->set("lvl", 19);
    test.frames(2);
    EXPECT_TRUE(hinted());
    test.save("guide-idle");
    const auto window = make<coe::Window>();
    window->show();
    test.frames(2);
    EXPECT_FALSE(hinted()) << "over a window";
    window->hide();
    test.frames(2);
    EXPECT_TRUE(hinted());
    walk(4);
    EXPECT_FALSE(hinted());
    // Longer than the 170 frames that were enough before, so it is the walk that has ended the
    // hint for this visit.
    test.frames(200);
    EXPECT_FALSE(hinted());  // once for each time that he comes
    ui::MyGuides::enterScene();
    test.frames(2);
    EXPECT_TRUE(hinted());
    // A lost line takes the pointers along.
    GuideUI::inst().reset();
    ui::MyGuides::enterScene();
    test.frames(2);
    EXPECT_TRUE(hinted());
}
