/*
 * Sends taps, presses, keys and pointer moves through the test stage and checks what the world
 * makes of them: a clicked thing, a named cell, a direction to walk or a custom cursor.
 * TappedWorld overrides the click hooks and writes what they receive to a log, which take returns
 * and empties, so a check sees what happened since the last one. Posts are told by a flag whether
 * the pointer is on them.
 */
#include <gtest/gtest.h>

#include "stage/input/Keyboard.h"
#include "stage/text/TextField.h"
#include "support/PlainWorld.h"
#include "support/Post.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct TappedWorld : PlainWorld {
    std::string log;
    bool accepts = true;

    void clickObject(Thing* thing, const PointerEvent* event) override {
        log += thing->name() + " " + std::string(event->type().text()) + ";";
    }
    void clickPoint(Cell cell, const PointerEvent* event) override {
        log += std::to_string(cell.x) + "," + std::to_string(cell.y) + (event ? ";" : " by keys;");
    }
    bool acceptMouseEvent(const PointerEvent&) override { return accepts; }
    std::string take() { return std::exchange(log, ""); }
};

struct WorldInputTest : testing::Test {
    TestStage test{400, 300};
    Ref<TappedWorld> world = make<TappedWorld>();

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
    }
    // Seen at (200, 100).
    Post* addPost() { return world->addThing<Post>("post", "", 1, -1, {30, 30}, {}); }
};

}  // namespace

TEST_F(WorldInputTest, aTapOnTheGroundNamesTheCell) {
    test.tap(200, 100);  // the ground at (600, 300)
    EXPECT_EQ(world->take(), "30,30;");
    // 20 pixels lower is one cell further in both coordinates.
    test.rightPress(200, 120);
    EXPECT_EQ(world->take(), "31,31;");
    world->setSkyMode(true);
    // The sky halves the ground: (600, 300) becomes (300, 150), and less the view position (100,
    // 0) that is the tapped (200, 150).
    world->setViewPos(100, 0);
    test.tap(200, 150);
    EXPECT_EQ(world->take(), "30,30;");

    world->accepts = false;
    test.tap(200, 100);
    world->accepts = true;
    world->enterScene("next", "later");
    test.tap(200, 100);
    EXPECT_EQ(world->take(), "");
}

TEST_F(WorldInputTest, aTapOnAThingDoesNotWalkToo) {
    struct Case {
        bool onPress, rollsOut;
    };
    for (const Case& each : {Case{true, false}, Case{true, true}, Case{false, false}})
        for (bool touch : {false, true}) {
            SCOPED_TRACE(testing::Message() << each.onPress << each.rollsOut << touch);
            world->cfg_clickThingOnMouseDown = each.onPress;
            world->cfg_rolloutOnMouseUp = each.rollsOut;
            test.byTouch = touch;
            Post* post = addPost();
            post->underPointer = true;
            // Twice on the spot: a resting mouse finds the thing again.
            for (int i = 0; i < 2; ++i) {
                test.press(200, 100);
                // The click comes on press or on release, not on both, for mouse and touch alike.
                EXPECT_EQ(world->take(), each.onPress ? "post press;" : "");
                test.release();
                EXPECT_EQ(world->take(), each.onPress ? "" : "post click;");
            }
            if (!touch) {
                test.rightPress(200, 100);
                EXPECT_EQ(world->take(), "post rightClick;");
            }
            bool hovered = world->hoverThing() == post;
            // A finger leaves nothing hovered once it is lifted, a mouse stays where it is.
            EXPECT_EQ(hovered, !touch);
            // Hovering and leaving must pair up; one leave is still due while the post is hovered.
            EXPECT_EQ(post->timesLeft, post->timesHovered - hovered);
            // Removal has to clear the hovered thing, or the next tap would go to one that is
            // gone.
            world->removeThing(post);
            EXPECT_EQ(world->hoverThing(), nullptr);
            test.advance(400);  // sooner it would be the second one of a double tap
            test.tap(200, 100);
            EXPECT_EQ(world->take(), "30,30;");
        }
}

TEST_F(WorldInputTest, whatIsNoLongerUnderThePointerIsNotTapped) {
    Post* post = addPost();
    post->underPointer = true;
    test.moveTo(200, 100);
    ASSERT_EQ(world->hoverThing(), post);
    test.rightPress(200, 100);
    EXPECT_EQ(world->take(), "post rightClick;");
    // The pointer does not move, so the tap itself has to test again what lies beneath it.
    post->underPointer = false;  // it has turned, say
    test.tap(200, 100);
    EXPECT_EQ(world->take(), "30,30;");
    EXPECT_EQ(post->timesLeft, 1);
}

TEST_F(WorldInputTest, aLongPressSteersAndDoesNotTap) {
    world->cfg_joystickStartDelay = 12;
    test.press(200, 100);
    // One tick short of the delay of 12: the release still counts as a tap. With the twelfth tick
    // the press turns into steering, and its release names no cell.
    test.frames(11);
    test.release();
    EXPECT_EQ(world->take(), "30,30;");
    test.press(200, 100);
    test.frames(12);
    test.release();
    EXPECT_EQ(world->take(), "");
    test.rightPress(200, 100);
    EXPECT_EQ(world->take(), "30,30;");
}

TEST_F(WorldInputTest, arrowKeysGiveEightDirections) {
    Keyboard& keyboard = test.stage.keyboard();
    struct Case {
        std::vector<int> keys;
        int direction;
    };
    using namespace key;
    // Directions run clockwise from 1 for up. Opposite keys cancel the request, even with a third
    // key held.
    for (const Case& each : {Case{{up}, 1}, Case{{right, up}, 2}, Case{{right}, 3}, Case{{right, down}, 4},
                             Case{{down}, 5}, Case{{down, left}, 6}, Case{{left}, 7}, Case{{left, up}, 8},
                             Case{{up, down}, 0}, Case{{up, down, left}, 0}}) {
        for (int code : each.keys) keyboard.press(code, 0);
        // The request is worked out in a tick, whereas a release clears it at once.
        test.frames(1);
        EXPECT_EQ(world->keyboardMoveRequest(), each.direction);
        for (int code : each.keys) keyboard.release(code, 0);
        EXPECT_EQ(world->keyboardMoveRequest(), 0);
    }

    auto field = make<TextField>();
    field->setEditable(true);
    test.stage.add(field);
    test.stage.setFocus(field.get());
    keyboard.press(left, 0);
    test.frames(1);
    EXPECT_EQ(world->keyboardMoveRequest(), 0);
    keyboard.release(left, 0);
    test.stage.setFocus(nullptr);

    keyboard.press(up, 0);
    test.frames(1);
    world->setKeysEnabled(false);
    EXPECT_EQ(world->keyboardMoveRequest(), 0);
    world->setKeysEnabled(true);
    test.frames(1);
    // The key went down before keys were switched off and has not been pressed anew, so it does
    // not count again.
    EXPECT_EQ(world->keyboardMoveRequest(), 0);
}

TEST_F(WorldInputTest, aPictureReplacesThePointerOverTheScene) {
    auto picture = make<Sprite>();
    picture->graphics().fill(0xFF0000).rect(0, 0, 8, 8);
    auto panel = make<Sprite>();
    panel->graphics().fill(0).rect(0, 0, 50, 50);
    // Added after the world and so above it: at (10, 10) the pointer is on the panel, not over the
    // scene.
    test.stage.add(panel);
    world->addCustomCursor(1, picture);

    test.moveTo(10, 10);
    world->setCursor(1);
    EXPECT_FALSE(picture->stage());
    test.moveTo(100, 90);
    EXPECT_TRUE(picture->stage());
    EXPECT_EQ(picture->toStage({}), (Point{100, 90}));
    test.moveTo(120, 95);
    EXPECT_EQ(picture->toStage({}), (Point{120, 95}));
    // The picture is right under the pointer here and must not catch the tap.
    test.tap(200, 100);
    EXPECT_EQ(world->take(), "30,30;");
    test.moveTo(10, 10);
    EXPECT_FALSE(picture->stage());
    test.moveTo(100, 90);
    world->setCursor(0);
    EXPECT_FALSE(picture->stage());
    test.moveTo(10, 10);
    test.moveTo(100, 90);
    EXPECT_FALSE(picture->stage());
}
