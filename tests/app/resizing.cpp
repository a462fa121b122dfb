/*
 * Resizes the stage under a running game and checks that windows, controls and scene follow, and
 * that a size too small for the controls leaves the game at its last one.
 */
#include <gtest/gtest.h>

#include "coe/CoeConfig.h"
#include "coe/WindowManager.h"
#include "mv/World.h"
#include "support/Play.h"
#include "support/Seen.h"

using namespace stage;

TEST(Resizing, SceneAndWindowsFollow) {
    test::Play play;
    auto centred = make<coe::Window>(), docked = make<coe::Window>();
    centred->setSize(400, 300);
    centred->setCenterPosition();
    centred->show();
    docked->show(coe::Window::RIGHT);
    play.frames(30);
    const DisplayObject* stick = test::seenIn(play.stage, "mcThumbStick");
    ASSERT_TRUE(stick);
    const double stickY = stick->y();

    play.stage.resize(1600, 900);
    play.settle();
    // The window is centred anew: (1600 - 400) / 2 = 600 across and (900 - 300) / 2 = 300 down.
    // Back at 1280 by 720 the same sums give 440 and 210.
    EXPECT_EQ(centred->x(), 600);
    EXPECT_EQ(centred->y(), 300);
    EXPECT_EQ(stick->y(), stickY + 180) << "the main screen stands at the lower edge";
    EXPECT_EQ(docked->x(), coe::CoeConfig::WINDOW_DEFAULT_RIGHT_X);
    EXPECT_EQ(play.game->screenWidth(), 1600);
    EXPECT_EQ(mv::World::inst().getWidth(), 1600);
    EXPECT_EQ(mv::World::inst().getHeight(), 900);
    EXPECT_EQ(coe::CoeConfig::RES_SUFFIX, "_1280x720");

    // Smaller than its controls need: a phone held upright for a moment.
    play.stage.resize(720, 1280);
    EXPECT_EQ(play.game->screenWidth(), 1600);
    play.stage.resize(1280, 720);
    play.settle();
    EXPECT_EQ(centred->x(), 440);
    EXPECT_EQ(centred->y(), 210);
}
