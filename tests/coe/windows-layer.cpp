/*
 * Tests how the window layer stacks its windows, fills its left and right slots, opens popups and
 * carries dragged icons to what takes them. Each test makes a toolkit first, drives it with
 * presses and moves at stage coordinates, and lets time pass with advance or frames, since slides
 * and icon drags need time to get under way. The layer is reached through the shared
 * WindowManager::inst(), whose answers are compared after each step. As the toolkit is the first
 * local object, it is destroyed after the local references to windows and sprites.
 */
#include <gtest/gtest.h>

#include "coe/ScrollPane.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

// Only makes and places the window; the test has to show it. The tap points below count on the
// size of 400 by 300: a window at 0, 0 covers the point 5, 250, one at 200, 100 does not.
Ref<Window> window(double x, double y, bool modal = false) {
    auto made = make<Window>();
    made->setSize(400, 300);
    made->setXY(x, y);
    made->setModal(modal);
    return made;
}

// The rectangle starts at the sprite's own 0, 0, so the position given is also its top left corner
// within its parent.
Ref<Sprite> box(double x, double y, double width, double height, uint32_t color = 0x408060) {
    auto made = make<Sprite>();
    made->graphics().fill(color).rect(0, 0, width, height);
    made->setPosition(x, y);
    return made;
}

struct Popup : PopupWindow {
    // The base runs first, then the box goes into the content pane. Its 200 by 120 are the popup's
    // size in all the places worked out below.
    void onMade() override {
        PopupWindow::onMade();
        contentPane()->add(box(0, 0, 200, 120));
    }
};

// Differs from Popup in nothing but this answer, so a test that uses both shows what the answer
// alone changes.
struct Menu : Popup {
    bool isPopupMenu() const override { return true; }
};

// The window directly above the shade.
DisplayObject* aboveShade() {
    // The shade is found as the first child of the layer that is no Window. When each child is a
    // window there is no shade, and the result is null. With a shade, a window is expected above
    // it, as at(i + 1) is read without a check.
    WindowManager& layer = WindowManager::inst();
    for (int i = 0; i < layer.count(); ++i)
        if (!dynamic_cast<Window*>(layer.at(i))) return layer.at(i + 1);
    return nullptr;
}

}  // namespace

TEST(WindowManager, shadesWhatLiesBelowTheTopModalWindow) {
    test::Toolkit test;
    WindowManager& layer = WindowManager::inst();
    auto plain = window(0, 0), lower = window(200, 100, true), upper = window(400, 200, true), other = window(600, 300);
    lower->show();
    plain->show();
    EXPECT_EQ(aboveShade(), lower.get());
    // The point 5, 250 lies in plain but left of lower, which begins at x 200. The same tap is
    // made again once upper is shown: the shade has then moved up over plain, so the tap no longer
    // brings it to the top.
    test.tap(5, 250);
    EXPECT_TRUE(plain->isTop()) << "above the shade it can be pressed";
    upper->show();
    EXPECT_EQ(aboveShade(), upper.get());
    test.tap(5, 250);
    EXPECT_TRUE(upper->isTop()) << "below it it cannot";
    other->show();
    EXPECT_EQ(aboveShade(), upper.get());
    EXPECT_EQ(layer.getTopWindow(), other.get());
    test.save("windows-shaded");
    // The shade goes back down to the next modal window instead of vanishing, and the layer stays
    // modal.
    upper->hide();
    EXPECT_EQ(aboveShade(), lower.get());
    EXPECT_TRUE(layer.isModal());
    layer.closeAllExceptModals();
    // The two that are left are lower and the shade. Once lower is hidden the shade goes as well,
    // which is why the last count is 0.
    EXPECT_EQ(layer.count(), 2);
    lower->hide();
    EXPECT_FALSE(layer.isModal());
    EXPECT_EQ(layer.count(), 0);
}

TEST(WindowManager, slotsHoldOneWindowEach) {
    test::Toolkit test;
    WindowManager& layer = WindowManager::inst();
    auto first = window(0, 50), second = window(0, 50);
    first->show(Window::LEFT);
    // It starts its slide a full width of 400 outside the left edge and needs less than the 400 ms
    // below to arrive at 0.
    EXPECT_LT(first->x(), -399);
    test.advance(400);
    EXPECT_EQ(first->x(), 0);
    EXPECT_EQ(first->y(), 50);

    second->show(Window::LEFT);
    // The slot belongs to the new window as soon as it is shown, while the old one is still on its
    // way out. The end of that slide must not empty the slot again, hence the second look after
    // 400 ms.
    EXPECT_EQ(layer.leftWindow(), second.get());
    test.advance(400);
    EXPECT_FALSE(first->isShowing());
    EXPECT_EQ(layer.leftWindow(), second.get());

    // It moves over and leaves the left slot free.
    second->show(Window::RIGHT);
    EXPECT_EQ(layer.leftWindow(), nullptr);
    EXPECT_EQ(layer.rightWindow(), second.get());
    first->show(Window::LEFT);
    test.advance(400);
    EXPECT_TRUE(second->isShowing());
    EXPECT_EQ(second->x(), 640);

    // Brought back while it leaves, it stays.
    second->hide(Window::RIGHT);
    // The slide is cut off partway. The 600 ms that follow are longer than the slide would have
    // needed, so a hide still pending would show up here.
    test.advance(100);
    second->show(Window::RIGHT);
    test.advance(600);
    EXPECT_EQ(second->x(), 640);
    // Without a side the window goes at once, so the slot is free without any time passing.
    second->hide();
    EXPECT_EQ(layer.rightWindow(), nullptr);
}

TEST(WindowManager, slidesAreSmooth) {
    test::Toolkit test;
    auto sliding = window(0, 50);
    sliding->show(Window::LEFT);
    double x = sliding->x(), longest = 0;
    while (sliding->x() < 0) {
        test.advance(17);
        // The window has to get further in every step. Being fatal, the check also ends the loop
        // if the slide stalls short of 0.
        ASSERT_GT(sliding->x(), x);
        longest = std::max(longest, sliding->x() - x);
        x = sliding->x();
    }
    EXPECT_LT(longest, 80) << "at the pace of the frames it would be twice as much";
    // The loop ends at the first x that is not negative, so this also rules out that the slide
    // overshoots.
    EXPECT_EQ(x, 0);
}

TEST(WindowManager, keysGoOnAfterATextWindowIsClosed) {
    test::Toolkit test;
    auto asking = window(100, 100);
    auto input = make<TextField>();
    input->setEditable(true);
    asking->contentPane()->add(input);
    asking->show();
    test.stage.setFocus(input.get());
    // The focused field leaves the stage with its window. The focus has to go back to the game, or
    // keys would go to a field that is no longer there.
    asking->hide();
    EXPECT_EQ(test.stage.focus(), test.game.get());
}

TEST(PopupWindow, aPressElsewhereHidesIt) {
    test::Toolkit test;
    auto below = window(100, 100);
    auto button = box(10, 10, 80, 40);
    int taps = 0;
    button->listen(PointerEvent::CLICK, {test.game.get(), "tap", [&](Event&) { ++taps; }});
    below->contentPane()->add(button);
    below->show();
    auto popup = make<Popup>();
    popup->showAt(600, 300);
    EXPECT_EQ(WindowManager::inst().getPopupWindow(), popup.get());
    // The popup covers 600 to 800 by 300 to 420, so this tap is inside and leaves it open. The
    // next one hits the button in the window below, which both hides the popup and counts as a
    // click.
    test.tap(650, 350);
    EXPECT_TRUE(popup->isShowing());
    test.tap(button.get());
    EXPECT_FALSE(popup->isShowing());
    EXPECT_EQ(taps, 1) << "the press goes on to what it meant";

    popup->showAt(600, 300);
    test.tap(1270, 710);
    EXPECT_FALSE(popup->isShowing()) << "nothing lies there";
    popup->showAt(600, 300);
    // The point lies in the window below, which is not modal and would close on a right click of
    // its own. That it stays proves that the popup used the click up.
    test.rightPress(300, 300);
    EXPECT_FALSE(popup->isShowing());
    EXPECT_TRUE(below->isShowing()) << "the right click went no further";
    popup->showAt(600, 300);
    // Showing a window that is already open is enough to hide the popup.
    below->show();
    EXPECT_FALSE(popup->isShowing());
}

TEST(PopupWindow, opensWhereThereIsRoom) {
    test::Toolkit test;
    // With a popup of 200 by 120 on 1280 by 720, it goes below the button at 100 + 40 = 140. If it
    // would pass the right edge, it ends where the button does: 1180 + 80 - 200 = 1060. If it
    // would pass the bottom, it goes above with a pixel between: 660 - 120 - 1 = 539. POPUP_DOWN
    // stays below at 700 even without room. POPUP_UP at a button at y 100 would come to -21, so it
    // is held at 0 and moved 40 to the right.
    struct Case {
        Rect button;
        int mode;
        Point at;
    } cases[] = {
        {{100, 100, 80, 40}, PopupWindow::POPUP_AUTO, {100, 140}},
        {{1180, 100, 80, 40}, PopupWindow::POPUP_AUTO, {1060, 140}},
        {{100, 660, 80, 40}, PopupWindow::POPUP_AUTO, {100, 539}},
        {{100, 660, 80, 40}, PopupWindow::POPUP_DOWN, {100, 700}},
        {{100, 300, 80, 40}, PopupWindow::POPUP_UP, {100, 179}},
        {{100, 100, 80, 40}, PopupWindow::POPUP_UP, {140, 0}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.at.x);
        auto popup = make<Popup>();
        auto button = box(c.button.x, c.button.y, c.button.width, c.button.height);
        test.game->addAt(button, 0);
        popup->showOnButton(button.get(), c.mode);
        EXPECT_EQ(popup->x(), c.at.x);
        EXPECT_EQ(popup->y(), c.at.y);
        // A second call for the same button closes the popup, so the button works as a switch.
        popup->showOnButton(button.get(), c.mode);
        EXPECT_FALSE(popup->isShowing());
    }
    auto popup = make<Popup>();
    for (int again = 0; again < 2; ++again) {
        // Both directions lack room, so it opens to the upper left of the point: 1100 - 200 = 900
        // and 650 - 120 - 1 = 529. Unlike showOnButton, a second call leaves it open and in the
        // same place.
        popup->showAt(1100, 650);
        EXPECT_EQ(popup->x(), 900);
        EXPECT_EQ(popup->y(), 529);
        EXPECT_TRUE(popup->isShowing());
    }
}

TEST(PopupWindow, menusLeaveTheTopWindowOnTop) {
    test::Toolkit test;
    WindowManager& layer = WindowManager::inst();
    auto lower = window(0, 0), upper = window(500, 0);
    lower->show();
    upper->show();
    auto menu = make<Menu>();
    menu->showAt(300, 300);
    // The menu was shown last, yet the top window and the order below it are found as if it were
    // not there.
    EXPECT_EQ(layer.getTopWindow(), upper.get());
    EXPECT_EQ(layer.getWindowBefore(upper.get()), lower.get());
    EXPECT_EQ(layer.getWindowBefore(lower.get()), nullptr);
    auto popup = make<Popup>();
    // A window that is not in the layer has none before it, just like the lowest one. The plain
    // popup shown next does count as the top window.
    EXPECT_EQ(layer.getWindowBefore(popup.get()), nullptr);
    popup->showAt(300, 300);
    EXPECT_EQ(layer.getTopWindow(), popup.get());
}

namespace {

// A view with an icon in it, and a bar that takes icons.
struct Dragging : test::Toolkit {
    // The listeners only record what they hear, and the tests compare the text. Source and bar go
    // in at index 0, below what the game already holds. A press on the icon asks for the drag at
    // once, but the picture appears only after some frames.
    Dragging() {
        source->add(icon);
        game->addAt(source, 0);
        game->addAt(bar, 0);
        icon->listen(PointerEvent::PRESS, {game.get(), "press", [this](Event&) {
                                               WindowManager::inst().dragIcon(icon.get(), source.get(), "i12");
                                           }});
        source->listen(DragDropEvent::DRAG_THREW, {game.get(), "threw", [this](Event& event) {
                                                       auto& drop = static_cast<DragDropEvent&>(event);
                                                       heard += "threw " + drop.data.str() +
                                                                (drop.keys.shift ? " shift" : "") + ";";
                                                   }});
        bar->listen(DragDropEvent::DRAG_DROPPED, {game.get(), "dropped", [this](Event& event) {
                                                      auto& drop = static_cast<DragDropEvent&>(event);
                                                      heard += "dropped " + drop.data.str() + " " +
                                                               std::to_string(int(drop.onStage.x)) + ";";
                                                      event.stop();
                                                  }});
    }
    // These are made before the constructor's body runs, so it can use them. The icon lies at 50,
    // 50 in the source and thus covers 150 to 230 on the stage both ways, which is why the tests
    // press at 170, 180.
    Ref<Sprite> source = box(100, 100, 300, 300), bar = box(500, 500, 300, 80), icon = box(50, 50, 80, 80, 0xC04020);
    std::string heard;
};

}  // namespace

TEST(IconDrag, dropsOnWhatTakesIt) {
    Dragging test;
    WindowManager& layer = WindowManager::inst();
    test.press(170, 180);
    test.frames(5);
    // Five frames are too few for the picture; with the two after the move there are seven, the
    // number that the other tests wait in one go.
    EXPECT_FALSE(layer.dragingIcon());
    test.moveTo(180, 185);
    test.frames(2);
    ASSERT_TRUE(layer.dragingIcon());
    // The picture is the last child of the game, above everything else. It keeps the distance
    // between pointer and icon: 150 + 180 - 170 = 160, and later 150 + 600 - 170 = 580.
    DisplayObject* picture = test.game->at(test.game->count() - 1);
    EXPECT_EQ(picture->x(), 160) << "it has come along before it was seen";
    EXPECT_EQ(picture->y(), 155);
    test.moveTo(600, 540);
    EXPECT_EQ(picture->x(), 580);
    test.save("windows-icon-drag");
    // The ring stands 12 to 15 pixels around the icon.
    auto seen = test.picture();
    // 13 pixels left of the icon is on the ring, 8 is in the gap between the two, so the colours
    // must differ. The point 620, 550 lies on the icon itself.
    EXPECT_NE(seen->pixel(580 - 13, 550), seen->pixel(580 - 8, 550));
    EXPECT_EQ(seen->pixel(620, 550), 0xFFC04020);
    test.release();
    // The place told is the pointer's 600, not the 580 of the picture's corner. The source hears
    // nothing of a drag that was taken.
    EXPECT_EQ(test.heard, "dropped i12 600;");
    EXPECT_FALSE(layer.dragingIcon());
}

TEST(IconDrag, tellsTheSourceWhenThrownAway) {
    Dragging test;
    // Each call is a drag of its own from the same point, and returns only what was heard during
    // it.
    auto dragTo = [&](Point to) {
        test.heard.clear();
        test.press(170, 180);
        test.frames(7);
        test.moveTo(to.x, to.y);
        test.release();
        return test.heard;
    };
    EXPECT_EQ(dragTo({1000, 300}), "threw i12;");
    EXPECT_EQ(dragTo({350, 350}), "") << "it came down where it was";
    // Less than 11 pixels are no drag. The bar now lies right beside the pointer.
    test.bar->setPosition(172, 100);
    // Adding it again puts the bar on top. It covers 172 to 472 by 100 to 180, so the press at 170
    // still meets the icon, and the end at 181, 170 is 11 pixels to the right and over the bar.
    test.game->add(test.bar);
    EXPECT_EQ(dragTo({180, 190}), "");
    EXPECT_EQ(dragTo({181, 170}), "dropped i12 181;");
}

TEST(IconDrag, endsWhenThePressIsTakenAway) {
    Dragging test;
    test.press(170, 180);
    test.frames(7);
    test.moveTo(600, 540);
    ASSERT_TRUE(WindowManager::inst().dragingIcon());
    // The drag ends without a drop and without word to the source, although the pointer is over
    // the bar.
    test.stage.pointerInput().takePress();
    EXPECT_FALSE(WindowManager::inst().dragingIcon());
    test.release();
    EXPECT_EQ(test.heard, "");
}

TEST(WindowManager, aDraggedWindowIsLetGoUnderAnother) {
    test::Toolkit test;
    auto dragged = window(100, 100);
    dragged->setDragAnywhere(true);
    dragged->show();
    test.press(200, 200);
    test.moveTo(220, 200);
    EXPECT_EQ(dragged->x(), 120);
    // The modal window comes up in the middle of the drag and must end it, or the window below
    // would follow the later move to 500, 300.
    window(50, 50, true)->show();
    test.release();
    test.moveTo(500, 300);
    EXPECT_FALSE(dragged->dragging());
    EXPECT_EQ(dragged->x(), 120);
}

// A finger does one of the two.
TEST(IconDrag, carriesOrScrolls) {
    Dragging test;
    test.byTouch = true;
    auto page = box(0, 0, 300, 900);
    auto pane = make<ScrollPane>(page);
    pane->setPosition(100, 100);
    pane->setWidth(300);
    pane->setHeight(300);
    // At 50, 50 in the page the icon is at the same place on the stage as before, so the same
    // press meets it. The pane is refreshed after its content has changed.
    page->add(test.icon);
    pane->refresh();
    test.game->addAt(pane, 0);
    test.source->removeFromParent();
    // Without scrolling the page's origin stands at the pane's own y of 100.
    auto scrolled = [&] { return page->toStage({}).y != 100; };

    test.press(170, 180);
    // The finger rests for seven frames before it moves, so the icon comes along and the pane
    // stays still. In the second half it moves at once, so the page scrolls, and waiting longer
    // does not bring the icon out any more.
    test.frames(7);
    ASSERT_TRUE(WindowManager::inst().dragingIcon());
    test.moveTo(170, 300);
    test.frames(3);
    EXPECT_FALSE(scrolled());
    test.release();
    test.press(170, 180);
    test.moveTo(170, 150);
    test.frames(10);
    EXPECT_TRUE(scrolled());
    EXPECT_FALSE(WindowManager::inst().dragingIcon());
    test.release();
}

TEST(IconDrag, aQuickTapShowsNothing) {
    Dragging test;
    test.tap(170, 180);
    test.frames(10);
    EXPECT_FALSE(WindowManager::inst().dragingIcon());
    // A right click lets go of it without a drop.
    test.press(170, 180);
    test.frames(7);
    test.moveTo(600, 540);
    test.rightPress(600, 540);
    EXPECT_FALSE(WindowManager::inst().dragingIcon());
    test.release();
    EXPECT_EQ(test.heard, "");
    // The space key drops it, without a place.
    test.press(170, 180);
    test.frames(7);
    test.moveTo(600, 540);
    // The pointer is at 600 over the bar, yet the place told is 0, since no pointer made this
    // drop.
    WindowManager::inst().stopDragIcon(true);
    EXPECT_EQ(test.heard, "dropped i12 0;");
}
