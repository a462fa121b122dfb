/*
 * Drives a scroll pane with simulated fingers, mouse and wheel, and checks where its content is
 * while time passes. The fixture builds a window 300 high over ten rows, so the content's position
 * runs from 0 at the start to -700 at the end. Tests press, move and release with time advanced in
 * between, since the speed of a throw and the way back to rest depend on it. They then read the
 * position through shown or record it with watch, and settle before looking at resting places. The
 * rows count clicks, which tells drags from taps.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "coe/CoeConfig.h"
#include "coe/ScrollPane.h"
#include "support/TestStage.h"

using namespace coe;

namespace {

// The end is the window less the content: 300 - 10 * 100 = -700.
constexpr double hold = 15, rowHeight = 100, end = -700;

// A pane of 200 × 300 at (100, 100) with ten rows of 100 pixels each.
struct Scrolling : testing::Test {
    test::TestStage test;
    Ref<Sprite> rows = make<Sprite>();
    Ref<ScrollPane> pane;
    int taps = 0;

    void SetUp() override {
        // A static setting that outlives a test, so it is set anew for each one.
        CoeConfig::TOUCH_SCROLL_HOLD_AREA = hold;
        test.byTouch = true;
        addRows(10);
        pane = make<ScrollPane>(rows);
        pane->setPosition(100, 100);
        pane->setWidth(200);
        pane->setHeight(300);
        // Has the pane take the measure of its content, and is called again in the tests whenever
        // rows are added or removed.
        pane->refresh();
        test.stage.add(pane);
        test.frames(2);
    }
    void addRows(int count) {
        for (int i = 0; i < count; ++i) {
            auto row = make<Sprite>();
            row->graphics().fill(0x307080).rect(0, 0, 200, rowHeight);
            // The count is read before the row is added, so the first row lands at 0 and the next
            // at 100.
            row->setY(rows->count() * rowHeight);
            row->listen(PointerEvent::CLICK, {row.get(), "tap", [this](Event&) { ++taps; }});
            rows->add(row);
        }
    }
    // Where the content is seen.
    double shown() { return rows->toStage({}).y - 100; }
    // The same while time passes, every 10 ms.
    std::vector<double> watch(double milliseconds) {
        std::vector<double> path{shown()};
        for (double t = 0; t < milliseconds; t += 10) {
            test.advance(10);
            path.push_back(shown());
        }
        return path;
    }
    // Long enough for a throw and the way back from an end to finish.
    void settle() { test.advance(2500); }
};

// With entries 10 ms apart this is the highest speed along the path. A path of one entry gives 0.
double farthestStep(const std::vector<double>& path) {
    double farthest = 0;
    for (size_t i = 1; i < path.size(); ++i) farthest = std::max(farthest, std::abs(path[i] - path[i - 1]));
    return farthest;
}

}  // namespace

// Fast and slow, by finger and by mouse, up and down: the content goes with the pointer, leaves it with
// its speed and comes to rest inside its ends.
TEST_F(Scrolling, FollowsWithoutJumps) {
    for (bool touch : {true, false})
        for (double speed : {0.5, 2.0, 8.0, -0.5, -2.0, -8.0}) {  // pixels every 10 ms
            SCOPED_TRACE(testing::Message() << (touch ? "finger " : "mouse ") << speed);
            test.byTouch = touch;
            // The middle is at -350, so a drag of 120 pixels either way does not meet an end.
            pane->setYPerc(50);
            settle();
            double start = shown();
            std::vector<double> path{start};
            test.press(200, 250);
            // Gives 240, 60 or 15 moves, so the way is 120 pixels at each speed and only the time
            // differs.
            int moves = static_cast<int>(120 / std::abs(speed));
            for (int i = 1; i <= moves; ++i) {
                test.advance(10);
                test.moveTo(200, 250 + speed * i);
                path.push_back(shown());
            }
            // The hold distance is made up gradually. A quick drag lasts only 150 ms and may still
            // lag by up to 15 pixels, while a slower one has caught up with the pointer by now.
            EXPECT_NEAR(shown(), start + speed * moves, std::abs(speed) > 5 ? hold : 0.01);
            test.release();
            auto after = watch(2000);
            path.insert(path.end(), after.begin(), after.end());
            // Making up for the way that a press travels before it scrolls takes a little speed.
            EXPECT_LE(farthestStep(path), std::abs(speed) * 1.8 + 3.5);
            EXPECT_GE(shown(), end);
            EXPECT_LE(shown(), 0);
            // The percentage has to agree with what is seen: 50 stands for -350.
            EXPECT_NEAR(shown(), end * pane->yPerc() / 100, 1e-6);
            EXPECT_EQ(taps, 0);
        }
}

TEST_F(Scrolling, AShakyFingerStillTaps) {
    test.press(200, 250);
    // Up to 14 pixels either way along both axes, so just under the hold distance of 15. The press
    // lasts 1.4 seconds and is a tap all the same.
    for (double way : {3, -4, 9, 14, 8, -14, 2}) {
        test.advance(200);
        test.moveTo(200 + way, 250 + way);
    }
    EXPECT_EQ(shown(), 0);
    test.release();
    EXPECT_EQ(taps, 1);
    // A drag that comes back to where it began is none.
    test.press(200, 250);
    // Going 50 pixels makes the press a drag, and coming back does not undo that.
    test.moveTo(200, 200);
    test.advance(100);
    test.moveTo(200, 250);
    test.release();
    EXPECT_EQ(taps, 1);
    settle();
    // As soon as the content looks still it can be tapped again.
    test.drag({200, 350}, {200, 250}, 200);
    // Every call to watch advances the clock by 30 ms, so the loop runs until no step of 10 ms is
    // longer than 1.5 pixels.
    while (farthestStep(watch(30)) > 1.5) {
    }
    test.advance(70);
    test.tap(200, 250);
    EXPECT_EQ(taps, 2);
}

TEST_F(Scrolling, SpringsBackFromItsEnds) {
    struct Case {
        const char* what;
        double percentage, way;
        bool stick;
        double pulled, rest;
    };
    for (auto [what, percentage, way, stick, pulled, rest] : {
             // Beyond an end the content follows at half the way, so a drag of 100 shows 50. With
             // sticking on, it does not leave the end.
             Case{"past the start", 0, 100, false, 50, 0},
             Case{"past the end", 100, -100, false, end - 50, end},
             Case{"sticking to the start", 0, 100, true, 0, 0},
             Case{"sticking to the end", 100, -100, true, end, end},
         }) {
        SCOPED_TRACE(what);
        pane->setYPerc(percentage);
        pane->setIsStickTouch(stick);
        settle();
        // The finger ends outside of the pane, and is still followed.
        test.press(200, way > 0 ? 380 : 120);
        for (int i = 1; i <= 20; ++i) {
            test.advance(20);
            test.moveTo(200, (way > 0 ? 380 : 120) + way * i / 20);
        }
        EXPECT_NEAR(shown(), pulled, 1e-6);
        test.release();
        // The way back is 50 pixels, and no 10 ms of it may take 12 or more, so it has to glide
        // and not snap.
        EXPECT_LT(farthestStep(watch(2000)), 12);
        EXPECT_EQ(shown(), rest);
        EXPECT_EQ(pane->yPerc(), percentage);
    }
}

TEST_F(Scrolling, WhatFitsReturnsToItsPlace) {
    // The window is now higher than the 1000 pixels of content, so there is nothing to scroll; a
    // drag of 100 still gives by about half.
    pane->setHeight(1200);
    test.drag({200, 150}, {200, 250});
    EXPECT_NEAR(shown(), 50, 15);
    settle();
    EXPECT_EQ(shown(), 0);
}

TEST_F(Scrolling, APressCatchesAThrow) {
    test.drag({200, 350}, {200, 150}, 100);
    test.advance(200);
    double caught = shown();
    // The drag alone covers 200 pixels, so passing -300 shows that the throw carried on after the
    // release.
    EXPECT_LT(caught, -300);
    test.press(200, 250);
    test.advance(300);
    // The press stops the content on the spot, and the release afterwards neither resumes the
    // throw nor counts as a tap.
    EXPECT_EQ(shown(), caught);
    test.release();
    settle();
    EXPECT_NEAR(shown(), caught, 1e-6);
    EXPECT_EQ(taps, 0);
    // Caught beyond the end, it can be dragged on from there.
    pane->scrollTop();
    settle();
    test.drag({200, 150}, {200, 350}, 200);
    test.advance(17);
    caught = shown();
    EXPECT_GT(caught, 0);
    test.press(200, 250);
    // Moves just the hold distance. Content caught in motion follows from the first pixel, at half
    // the way as it is beyond the end: 15 pixels give 7.5.
    test.moveTo(200, 250 + hold);
    test.advance(200);
    EXPECT_NEAR(shown(), caught + hold / 2, 1e-6);
    test.release();
    settle();
    EXPECT_EQ(shown(), 0);
}

TEST_F(Scrolling, KeepsItsPercentageAsTheContentGrows) {
    // Percentages are held between 0 and 100, so this rests at the end and the -5 below at the
    // start.
    pane->setYPerc(150);
    settle();
    EXPECT_EQ(pane->yPerc(), 100);
    EXPECT_EQ(shown(), end);
    addRows(10);
    pane->refresh();
    settle();
    // Twenty rows are 2000 high, so the end moves to 300 - 2000 = -1700, and a pane resting at 100
    // percent follows it there.
    EXPECT_EQ(shown(), end - 1000);
    EXPECT_TRUE(pane->isBottom());

    pane->setYPerc(-5);
    settle();
    EXPECT_EQ(shown(), 0);
    pane->setYPerc(50);
    double position = pane->yPos();
    addRows(10);
    pane->refresh();
    pane->setYPos(position);
    // yPos is a share of the content's full height, not of the way to go: 50 percent of 2000 is
    // 1000, which is a third of 3000.
    EXPECT_NEAR(pane->yPerc(), 50 * 2000 / 3000.0, 1e-9);
}

TEST_F(Scrolling, BringsAChildIntoView) {
    // Percentage, child, percentage afterwards; 700 pixels are to go.
    for (auto [before, child, after] : {std::tuple(0.0, 2, 0.0),
                                        {0.0, 3, 100 * 100 / 700.0},
                                        {0.0, 9, 100.0},
                                        {100.0, 7, 100.0},
                                        {100.0, 6, 100 * 600 / 700.0},
                                        {100.0, 0, 0.0}}) {
        pane->setYPerc(before);
        // Scrolls by the least that shows the child whole. From the start rows 0 to 2 are in view,
        // so row 3 needs 100 of 700 pixels; from the end, row 6 has its top at 600.
        pane->scrollToView(rows->at(child));
        EXPECT_NEAR(pane->yPerc(), after, 1e-9) << before << " " << child;
    }
    // One that is taller than the window shows its top.
    rows->at(4)->setHeight(500);
    pane->setYPerc(50);
    pane->scrollToView(rows->at(4));
    EXPECT_NEAR(pane->yPerc(), 400 * 100 / 700.0, 1e-9);
}

TEST_F(Scrolling, TurnsByTheWheel) {
    pane->setStep(29);
    test.byTouch = false;
    test.wheel(200, 200, -1);
    // A negative turn goes towards the end. Two back from 10 percent would pass the start, so the
    // pane stops at 0.
    EXPECT_NEAR(pane->yPerc(), 10, 1e-9);
    test.wheel(200, 200, 2);
    EXPECT_EQ(pane->yPerc(), 0);
    // Switches off the wheel as well as dragging, but calls such as scrollBottom still work.
    pane->setIsTouchScroll(false);
    test.wheel(200, 200, -1);
    test.drag({200, 350}, {200, 150});
    EXPECT_EQ(pane->yPerc(), 0);
    pane->scrollBottom();
    settle();
    EXPECT_EQ(shown(), end);
}

TEST_F(Scrolling, LeavesTheStageAtAnyMoment) {
    // Held, dragged, and thrown past the end.
    for (int moment = 0; moment < 3; ++moment) {
        SCOPED_TRACE(moment);
        test.press(200, 150);
        if (moment > 0) test.moveTo(200, 350);
        test.advance(20);
        if (moment > 1) test.release();
        test.frames(1);
        // The pane goes while the finger is still down or the content is moving, and the move and
        // release that follow reach the stage without it.
        pane->removeFromParent();
        test.moveTo(200, 300);
        test.advance(500);
        test.release();
        test.stage.add(pane);
        settle();
        EXPECT_EQ(shown(), 0);
        // Cleared so that only the tap after the return is counted, which shows that no old press
        // lingers in the pane.
        taps = 0;
        test.tap(200, 250);
        EXPECT_EQ(taps, 1);
    }
}

TEST_F(Scrolling, GoesBothWaysWhereAsked) {
    rows->graphics().fill(0x102030).rect(0, 0, 600, 1000);
    pane->setOrientation(ScrollPane::AUTO);
    pane->refresh();
    // Up and to the right by the same way is a drag like any other.
    test.press(150, 300);
    test.moveTo(150 - hold, 300 - hold);
    test.moveTo(110, 200);
    test.advance(300);
    // The finger went 40 left and 100 up from its press, and the pane stands at (100, 100). The
    // content therefore follows by the full way, with the hold distance made up on both axes.
    EXPECT_EQ(rows->toStage({}), (Point{60, 0}));
    test.release();
    settle();
    EXPECT_GT(pane->xPerc(), 0);
    // Taking away the vertical direction has to bring the content back to its top, or part of it
    // would stay out of reach.
    pane->setOrientation(ScrollPane::HORIZONTAL);
    settle();
    EXPECT_EQ(shown(), 0);
}

// The finger stays where it is while what it holds is replaced.
TEST_F(Scrolling, AShorterRefillIsSeen) {
    for (bool thrown : {false, true})
        for (int left : {2, 5}) {
            SCOPED_TRACE(testing::Message() << thrown << " " << left);
            rows->removeAll();
            addRows(10);
            pane->refresh();
            pane->scrollBottom();
            settle();
            test.press(200, 250);
            for (int i = 1; i <= 5; ++i) {
                test.advance(20);
                test.moveTo(200, 250 + 10 * i);
            }
            if (thrown) test.release();
            // The pane is refreshed once while empty and again with the new rows, as when a list
            // is cleared before it is filled.
            rows->removeAll();
            pane->refresh();
            addRows(left);
            pane->refresh();
            test.frames(2);
            if (!thrown) {
                // Two rows fit the window, so the limit is 0; five rows are 500 high, which gives
                // -200. While the finger holds on, a pixel of slack is allowed.
                EXPECT_GE(shown(), std::min(0, 300 - 100 * left) - 1);
                test.release();
            }
            settle();
            EXPECT_GE(shown(), std::min(0, 300 - 100 * left));
            EXPECT_LE(shown(), 0);
        }
}

TEST_F(Scrolling, AReleaseThatAChildStopsIsHeard) {
    // Keeps the release from travelling further up, so the pane has to learn of it in another way.
    rows->listen(PointerEvent::RELEASE, {rows.get(), "stop", [](Event& event) { event.stop(); }});
    test.press(200, 250);
    test.release();
    // Far beyond the hold distance: if the pane still took the finger for pressed, the content
    // would follow.
    test.moveTo(200, 150);
    EXPECT_EQ(shown(), 0);
}

// A list inside of a page: what has somewhere to go takes the drag.
TEST_F(Scrolling, TheInnermostThatCanTakesTheDrag) {
    auto items = make<Sprite>();
    auto list = make<ScrollPane>(items);
    list->setWidth(200);
    list->setHeight(200);
    rows->add(list);
    // Gives the list content of the length, drags by the way given, and names what moved. Both
    // panes are put back to their starts afterwards, so the calls do not depend on each other.
    auto goes = [&](int length, Point by) {
        items->graphics().clear().fill(0x804020).rect(0, 0, 200, length);
        list->refresh();
        test.frames(1);
        test.press(200, 200);
        test.moveTo(200 + by.x, 200 + by.y);
        test.advance(200);
        // Measured relative to the list, because the list itself moves when the page scrolls.
        const double inside = items->toStage({}).y - list->toStage({}).y;
        std::string went = inside != 0 ? "list" : "";
        if (shown() != 0) went += "page";
        test.release();
        settle();
        for (ScrollPane* each : {list.get(), pane.get()}) each->scrollTop();
        settle();
        return went;
    };
    // The list's window is 200 high: content of 600 can scroll and takes the drag, even against
    // its start, while content of 100 leaves it to the page. A sideways drag moves neither.
    EXPECT_EQ(goes(600, {0, -50}), "list");
    EXPECT_EQ(goes(600, {0, 50}), "list") << "it gives at its end";
    EXPECT_EQ(goes(100, {0, -50}), "page");
    EXPECT_EQ(goes(600, {-50, 0}), "");
    // The page now fits its window as well, so neither can scroll and the drag goes to the inner
    // one.
    pane->setHeight(1200);
    settle();
    EXPECT_EQ(goes(100, {0, -50}), "list") << "neither has anywhere to go";
    list->setIsTouchScroll(false);
    EXPECT_EQ(goes(600, {0, -50}), "page");
}
