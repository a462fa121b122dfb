/*
 * Follows the start of a game from entering the village to the first walk, which a tap on the
 * ground begins and the server hears of.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"

using namespace test;
using core::CsKeys;
using namespace stage;

TEST(EntryTest, thePlayerStandsInTheVillageAndWalks) {
    Journey journey;
    EXPECT_EQ(journey.world().sceneName(), "清溪村");
    ASSERT_TRUE(journey.player().user());
    EXPECT_EQ(journey.player().data()->str("name"), "小龙");
    EXPECT_TRUE(journey.world().findThing("r1@1"));
    EXPECT_TRUE(journey.until([&] { return journey.me().ready(); }));

    const game::Cell from = journey.me().pathPosition();
    journey.tap(740, 460);
    // Being idle is not enough, as that can hold before the first step; the cell must have changed
    // too.
    EXPECT_TRUE(journey.until([&] { return journey.me().pathPosition() != from && journey.player().idle(); }));
    EXPECT_GT(journey.heard(CsKeys::QCMD_MOUNTS_MOVE), 0);
    journey.save("village");
}
