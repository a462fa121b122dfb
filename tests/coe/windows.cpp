/*
 * Tests a single window: its waiting cover, its places and sizes on different screens, dragging,
 * sliding in and out, and the ways to close it. A window is set up, shown, and then worked through
 * the toolkit's presses at stage coordinates; advance moves the clock so that slides run. Closing
 * with a side starts a slide during which the window still has a parent but no longer counts as
 * showing, and several tests cut in at that point. The last ones open several windows at once for
 * a number of screen sizes and save pictures.
 */
#include "coe/Window.h"

#include <gtest/gtest.h>

#include "coe/CoeAssets.h"
#include "coe/ScrollPane.h"
#include "coe/SmartPositions.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

// What a screen's code sees of its window.
struct Page : Window {
    using Window::Window;
    // The words are strung together, so that one comparison checks both the order and the number
    // of the calls.
    void onShown() override { calls += "shown "; }
    void onHide() override { calls += "hidden "; }
    std::string calls;
};

// The title is what gives the tests a bar to drag the window by. The window is not shown yet.
Ref<Window> dialog(double width, double height, double x, double y) {
    auto window = make<Window>();
    window->setSize(width, height);
    window->setXY(x, y);
    window->setTitle("加入帮派");
    window->setTitleVisible(true);
    return window;
}

}  // namespace

TEST(Window, waitsForTheAnswerToItsOwnRequest) {
    test::Toolkit test;
    auto window = make<Window>();
    window->show();
    window->showModalWait(7);
    // A second request without a number does not replace the 7, so 5 is refused and 7 still ends
    // the wait.
    window->showModalWait();
    EXPECT_FALSE(window->closeModalWait(5));
    EXPECT_TRUE(window->modalWaiting());
    EXPECT_TRUE(window->closeModalWait(7));
    EXPECT_FALSE(window->modalWaiting());

    window->showModalWait();
    // It holds the other way round as well: a wait without a number is not ended by an answer that
    // carries one.
    EXPECT_FALSE(window->closeModalWait(7));
    EXPECT_TRUE(window->closeModalWait());

    // An answer that comes after the window was closed is not for it.
    window->showModalWait(7);
    // Hiding drops the wait together with its number, so the late answer is refused.
    window->hide();
    EXPECT_FALSE(window->modalWaiting());
    EXPECT_FALSE(window->closeModalWait(7));
}

TEST(Window, coverTakesPressesBelowTheTitle) {
    test::Toolkit test;
    auto window = dialog(400, 300, 100, 100);
    auto button = make<Sprite>();
    button->graphics().fill(0xFFFFFF).rect(0, 0, 50, 30);
    button->setPosition(100, 150);
    window->contentPane()->add(button);
    window->show();
    test.tap(button.get());
    window->showModalWait(1);
    // The toolkit's tap on an object throws an Error when a press there would not reach it, which
    // is how the test sees the cover.
    EXPECT_THROW(test.tap(button.get()), Error);
    test.save("window-waiting");
    // 8 pixels from the right edge and 15 below the top is the close button, which the cover
    // leaves free.
    test.tap(window->x() + window->getWidth() - 8, window->y() + 15);
    EXPECT_FALSE(window->isShowing()) << "the close button stays free";
}

TEST(Window, closesThroughTheNearerSide) {
    struct Case {
        double x;
        double end;  // of the slide; 0 when it disappears at once
    };
    test::Toolkit test;
    // Measured with width() and not taken as 300, since the distance to the right edge counts from
    // the width that the window really takes up.
    double width = dialog(300, 200, 0, 0)->width();
    // Less than 30 pixels from a side the window slides out there; from 30 on it is gone at once.
    // At 29 it ends at -width, just outside on the left. With 29 left on the right it ends at
    // 1290, 10 past the edge of 1280.
    for (Case c : {Case{29, -width}, {30, 0}, {1280 - width - 30, 0}, {1280 - width - 29, 1290}}) {
        SCOPED_TRACE(c.x);
        auto window = dialog(300, 200, c.x, 100);
        window->show();
        test.tap(window->x() + 300 - 8, window->y() + 15);
        // While it slides it still has its parent. It is on its way after 250 ms and gone by 350
        // ms. A window that closed at once has lost its parent here and keeps its x.
        EXPECT_EQ(window->parent() != nullptr, c.end != 0);
        test.advance(250);
        EXPECT_EQ(window->parent() != nullptr, c.end != 0);
        test.advance(100);
        EXPECT_FALSE(window->isShowing());
        EXPECT_NEAR(window->x(), c.end ? c.end : c.x, 1e-6);
        EXPECT_EQ(window->y(), 100);
    }
}

TEST(Window, sizesAndPlaces) {
    test::Toolkit test(800, 480);
    auto window = make<Window>();
    window->setSizeForContent(100, 50);
    // The frame adds 4 to the width and 34 to the height of the content.
    EXPECT_EQ(window->getWidth(), 104);
    EXPECT_EQ(window->getHeight(), 84);
    window->setDefaultSize(1);
    EXPECT_EQ(window->getWidth(), 720);
    window->setDefaultXY(7);
    // The middle for the width of 720: (800 - 720) / 2 = 40.
    EXPECT_EQ(window->x(), 40);
    window->setSize(301, 201);
    window->setCenterPosition();
    // Halves are cut off so that the window stands on whole pixels: (800 - 301) / 2 = 249.5
    // becomes 249, and (480 - 201) / 2 = 139.5 becomes 139.
    EXPECT_EQ(window->x(), 249);
    EXPECT_EQ(window->y(), 139);
}

TEST(Window, haveRoomOnNarrowScreens) {
    test::Toolkit test(1080, 720);
    auto left = make<Window>(), right = make<Window>(true, Window::STYLE_RIGHT);
    left->show(Window::LEFT);
    right->show(Window::RIGHT);
    test.advance(400);
    // The edges are compared on the stage, as the windows may be drawn smaller than their own
    // units say. The large one has to be: it is 1150 wide on a screen of 1080.
    EXPECT_LE(left->toStage({left->getWidth(), 0}).x, right->x());
    EXPECT_LE(right->toStage({right->getWidth(), 0}).x, 1080);
    auto large = make<Window>(false);
    large->setSize(1150, 600);
    large->setCenterPosition();
    large->show();
    EXPECT_GE(large->x(), 0);
    EXPECT_LE(large->toStage({1150, 0}).x, 1080);
}

TEST(Window, comesBackToItsPlace) {
    test::Toolkit test(1024, 768);
    auto window = make<Page>();
    window->setSize(300, 200);
    window->setXY(900, 100);
    window->show();
    // 900 + 300 is more than 1024, so x becomes (1024 - 300) / 2 = 362. The height fits, so y
    // stays as it was given.
    EXPECT_EQ(window->x(), 362) << "it would have stuck out, so it is centred";
    EXPECT_EQ(window->y(), 100);

    // This is the place that is remembered. The slot used in between gives 480 but does not
    // overwrite it, so the plain show afterwards finds 200 again.
    window->setXY(200, 100);
    window->hide();
    window->show(Window::RIGHT);
    test.advance(400);
    EXPECT_EQ(window->x(), 480);
    window->hide();
    window->show();
    EXPECT_EQ(window->x(), 200);
    EXPECT_EQ(window->calls, "shown hidden shown hidden shown ");

    // The middle keeps its share of the reference screen, 960 x 640 here.
    window->setInitXY(330, 220);
    // The middle was at 330 + 150 = 480, half of 960. Half of 1024 is 512, and less 150 that makes
    // 362. Likewise 220 + 100 = 320 is half of 640, and 384 - 100 = 284.
    EXPECT_EQ(window->x(), 362);
    EXPECT_EQ(window->y(), 284);
}

TEST(Window, findsItsPlaceForEachSize) {
    test::Toolkit test(1280, 720);
    auto given = make<Window>(), centred = make<Window>(), right = make<Window>();
    // The place is given before the size, so it cannot be fixed here; it is worked out when the
    // window is shown, with the size it has by then.
    given->setInitXY(440, 100);
    right->setDefaultXY(1);
    for (Window* window : {given.get(), centred.get(), right.get()}) window->setSize(400, 300);
    centred->setCenterPosition();
    struct Case {
        int width, height;
        Point given, centred;
    } cases[] = {{1280, 720, {440, 100}, {440, 210}}, {1920, 1080, {760, 225}, {760, 390}}};
    // On the larger screen the middle of the first window goes from 250 of 720 to 375 of 1080, so
    // its y is 375 - 150 = 225. The centred one is at (1080 - 300) / 2 = 390. The resize comes
    // while all are hidden, and hiding them at the end lets the next round place them anew.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.width);
        test.stage.resize(c.width, c.height);
        for (Window* window : {given.get(), centred.get(), right.get()}) window->show();
        EXPECT_EQ((Point{given->x(), given->y()}), c.given);
        EXPECT_EQ((Point{centred->x(), centred->y()}), c.centred);
        EXPECT_EQ((Point{right->x(), right->y()}), (Point{640, 0}));
        for (Window* window : {given.get(), centred.get(), right.get()}) window->hide();
    }
}

TEST(SmartPositions, keepsDistances) {
    test::Toolkit test(1280, 720);
    auto object = make<Sprite>();
    object->graphics().fill(0).rect(0, 0, 100, 50);
    object->setPosition(1180, 600);
    SmartPositions::add(object.get(), SmartPositions::HZ_FIX_RIGHT, SmartPositions::VT_FIX_BOTTOM);
    test.stage.resize(1000, 500);
    // Nothing is expected of the resize alone; apply moves the object. It stood 100 from the right
    // and 120 from the bottom, measured from its corner, so it comes to 1000 - 100 = 900 and 500 -
    // 120 = 380. After remove, apply leaves it where it is.
    SmartPositions::apply(object.get());
    EXPECT_EQ(object->x(), 900);
    EXPECT_EQ(object->y(), 380);
    SmartPositions::remove(object.get());
    object->setPosition(1, 2);
    SmartPositions::apply(object.get());
    EXPECT_EQ(object->x(), 1);
}

TEST(Window, isDraggedByItsTitleExactly) {
    test::Toolkit test;
    auto window = dialog(400, 300, 200, 200);
    window->show();
    // The title reaches above the window's own y of 200, so a press at 190 still takes hold of it.
    test.press(400, 190);
    EXPECT_TRUE(window->dragging());
    for (Point to : {Point{403, 191}, {500, 300}, {417, 233}}) {
        test.moveTo(to.x, to.y);
        // Each place is counted from the press and not from the move before, so no error can add
        // up over a long drag.
        EXPECT_EQ(window->x(), 200 + to.x - 400);
        EXPECT_EQ(window->y(), 200 + to.y - 190);
    }
    test.release();
    EXPECT_FALSE(window->dragging());
    test.moveTo(600, 600);
    EXPECT_EQ(window->x(), 217);
    // It was put there, and there it comes back.
    window->hide();
    window->show();
    EXPECT_EQ(window->x(), 217);
    EXPECT_EQ(window->y(), 243);

    test.press(400, 400);
    EXPECT_FALSE(window->dragging()) << "not by its content";
    test.release();
    window->setDragAnywhere(true);
    test.press(400, 400);
    EXPECT_TRUE(window->dragging());
    // Hiding has to end the drag too, because no release comes before it.
    window->hide();
    EXPECT_FALSE(window->dragging());
}

TEST(Window, thatIsDraggedByAnyPointTapsAndScrollsAsOthers) {
    test::Toolkit test;
    CoeConfig::TOUCH_SCROLL_HOLD_AREA = 2;  // as on small screens
    auto window = dialog(400, 300, 200, 200);
    window->setDragAnywhere(true);
    auto button = make<Sprite>(), page = make<Sprite>();
    button->graphics().fill(0xFFFFFF).rect(0, 0, 100, 40);
    page->graphics().fill(0x336699).rect(0, 0, 100, 900);
    auto pane = make<ScrollPane>(page);
    pane->setWidth(100);
    pane->setHeight(100);
    pane->setPosition(0, 50);
    pane->refresh();
    window->contentPane()->add(button);
    window->contentPane()->add(pane);
    window->show();
    int taps = 0;
    button->listen(PointerEvent::CLICK, {button.get(), "count", [&](Event&) { ++taps; }});

    const Point at = button->toStage({50, 20});
    // 60 pixels are a drag, so the window goes along and the button hears no click. The next one
    // is 10 pixels and still a tap; it starts 60 further right, as the button has moved with its
    // window.
    test.drag(at, {at.x + 60, at.y});
    EXPECT_EQ(window->x(), 260);
    EXPECT_EQ(taps, 0) << "it was dragged by its button";
    test.drag({at.x + 60, at.y}, {at.x + 70, at.y});
    EXPECT_EQ(taps, 1) << "a finger shakes";

    const Point list = page->toStage({50, 50});
    // The pane takes this drag for itself: the page goes up by it and the window stays, although
    // it can be dragged by any point.
    test.drag(list, {list.x, list.y - 40});
    EXPECT_EQ(window->y(), 200);
    EXPECT_LT(page->toStage({50, 50}).y, list.y);
}

TEST(Window, aCoverLetsGoOfWhatWasPressedBefore) {
    test::Toolkit test;
    auto window = dialog(400, 300, 200, 200);
    auto button = make<Sprite>();
    button->graphics().fill(0xFFFFFF).rect(0, 0, 100, 40);
    window->contentPane()->add(button);
    // This moves the button down, clear of the title, into the part that the cover takes.
    window->contentPane()->setY(100);
    window->show();
    int taps = 0;
    button->listen(PointerEvent::CLICK, {button.get(), "count", [&](Event&) { ++taps; }});
    test.press(button.get());
    window->showModalWait();
    test.release();
    // The press began before the cover came, so it is still finished as a click. Only presses made
    // afterwards are stopped.
    EXPECT_EQ(taps, 1);
    const Point at = button->toStage({50, 20});
    // Tapped by its coordinates, because a tap on the object itself throws once it is covered.
    test.tap(at.x, at.y);
    EXPECT_EQ(taps, 1) << "now it is covered";
}

TEST(Window, theSecondTapOnItsCloseButtonClosesNothingElse) {
    test::Toolkit test;
    auto below = make<Sprite>();
    below->graphics().fill(0x336699).rect(0, 0, 960, 540);
    test.game->addAt(below, 0);
    int taps = 0;
    below->listen(PointerEvent::CLICK, {below.get(), "count", [&](Event&) { ++taps; }});
    auto window = dialog(300, 200, 10, 100);
    window->show();
    // The close button is the window's last child. Its place is kept as a fixed point on the
    // stage, since the window slides away from under the pointer after the first tap.
    auto* close = window->at(window->count() - 1);
    const Rect place = close->boundsIn(&test.stage);
    const Point at{place.x + place.width / 2, place.y + place.height / 2};
    test.tap(at.x, at.y);
    test.advance(150);
    EXPECT_TRUE(window->parent()) << "it slides out";
    // At x 10 the window is near enough to the side to slide out. During the slide a tap at the
    // same spot must not reach what lies below; once the slide is over it does.
    test.tap(at.x, at.y);
    EXPECT_EQ(taps, 0);
    test.advance(400);
    test.tap(at.x, at.y);
    EXPECT_EQ(taps, 1);
}

TEST(Window, aDragTakesOverFromASlide) {
    test::Toolkit test;
    auto window = dialog(600, 400, 0, 100);
    window->show(Window::LEFT);
    test.advance(200);
    double x = window->x();
    // The press takes hold in the middle of the slide, at the x reached so far. The 400 ms after
    // the move would carry the window on to its slot if the slide were still running.
    test.press(x + 300, 90);
    test.moveTo(x + 310, 95);
    test.advance(400);
    EXPECT_EQ(window->x(), x + 10);
    test.release();
}

TEST(Window, showingStopsItFromLeaving) {
    test::Toolkit test;
    auto window = dialog(300, 200, 10, 100);
    window->show();
    window->hide(Window::LEFT);
    test.advance(100);
    EXPECT_LT(window->x(), 0);
    // Showing it again puts it back at once and does not slide. The 400 ms that follow are enough
    // for the old slide to end and would hide the window if it were still alive.
    window->show();
    EXPECT_EQ(window->x(), 10);
    test.advance(400);
    EXPECT_TRUE(window->isShowing());
    EXPECT_EQ(window->x(), 10);

    // A press alone does not.
    window->hide(Window::LEFT);
    test.advance(50);
    test.tap(window->x() + 200, 200);
    test.advance(400);
    EXPECT_FALSE(window->isShowing());

    // Nor does an old slide hide a window that was opened again.
    window->show();
    window->hide(Window::LEFT);
    // The second hide ends the slide early. Its end must not be carried out later on the window
    // that is opened next.
    window->hide();
    window->show();
    test.advance(400);
    EXPECT_TRUE(window->isShowing());
}

TEST(Window, thatLeavesIsShownAnew) {
    test::Toolkit test;
    auto window = make<Page>();
    for (int slot : {Window::AT_ONCE, Window::LEFT, Window::RIGHT}) {
        window->show(slot);
        test.advance(400);
        window->hide(Window::LEFT);
        // From the start of the slide the window counts as closed, though it can still be seen.
        EXPECT_FALSE(window->isShowing() || window->isTop());
        test.advance(100);
        // Cleared during the slide, so that only what follows is compared. A single "shown " means
        // that breaking off the slide did not report a second "hidden ".
        window->calls.clear();
        window->show(slot);
        test.advance(400);
        EXPECT_TRUE(window->isShowing() && window->isTop());
        EXPECT_EQ(window->calls, "shown ");
        window->hide();
    }
}

TEST(Window, rightClickCloses) {
    test::Toolkit test;
    auto window = dialog(300, 200, 300, 100);
    auto input = make<TextField>();
    input->setEditable(true);
    input->setWidth(100);
    input->setHeight(30);
    input->setPosition(50, 50);
    window->contentPane()->add(input);
    window->show();
    // The point lies in the text field, which keeps the right click for itself. The next point is
    // in the window but outside the field: there a modal window stays and any other closes.
    test.rightPress(370, 160);
    EXPECT_TRUE(window->isShowing()) << "in a text";
    window->setModal(true);
    test.rightPress(350, 250);
    EXPECT_TRUE(window->isShowing());
    window->setModal(false);
    test.rightPress(350, 250);
    EXPECT_FALSE(window->isShowing());
}

// A half window, the big one and a small dialog over them; each can be closed by a tap.
void showWindows(int width, int height) {
    test::Toolkit test(width, height);
    auto half = make<Window>(), big = make<Window>();
    half->show(Window::LEFT);
    // The half window has to arrive before its picture is taken.
    test.advance(400);
    test.save("windows" + CoeConfig::RES_SUFFIX + "-half");
    big->setTitle("游历天下");
    big->setTitleVisible(true);
    big->setDefaultSize(1);
    big->setDefaultXY(2);
    big->show();
    auto small = dialog(CoeConfig::INIT_SCREEN_WIDTH / 3, CoeConfig::INIT_SCREEN_HEIGHT / 3, 0, 0);
    small->setCenterPosition();
    small->setModal(true);
    small->show();
    test.save("windows" + CoeConfig::RES_SUFFIX);
    // Closed from the top down, since the modal dialog keeps presses from the two below it.
    for (Window* window : {small.get(), big.get(), half.get()}) {
        Rect place = window->boundsIn(&test.stage);
        // The close button is looked for at the window's right edge, or at the screen's if that
        // comes first. The bounds are taken before the tap, as the window may slide away
        // afterwards.
        test.tap(std::min<double>(window->x() + window->getWidth(), width) - 6, window->y() + 12);
        test.advance(400);
        EXPECT_FALSE(window->isShowing());
        EXPECT_LE(place.bottom(), height);
    }
}

TEST(Window, looks480x320) { showWindows(480, 320); }
TEST(Window, looks800x480) { showWindows(800, 480); }
TEST(Window, looks960x540) { showWindows(960, 540); }
TEST(Window, looks960x640) { showWindows(960, 640); }
TEST(Window, looks1280x720) { showWindows(1280, 720); }
