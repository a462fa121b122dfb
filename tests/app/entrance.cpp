/*
 * Goes from the start into the world, saving at each button on the way, until the entry no longer
 * shows.
 */
#include <gtest/gtest.h>

#include "core/ports/EntryPort.h"
#include "support/StartedGame.h"

TEST(Game, TakesThreeTapsFromItsStartIntoTheWorld) {
    test::StartedGame test;
    ASSERT_TRUE(test.enter([&](const std::string& button) { test.save("entrance-" + button); }));
    test.frames(10);
    test.save("entrance-world");
    EXPECT_FALSE(core::EntryPort::inst().showing());
}
