// What a player lives through in the world: fights, loot, death and company.
#include <gtest/gtest.h>

#include "core/GameLine.h"
#include "mv/Player.h"
#include "mv/thing/Critter.h"
#include "support/StartedGame.h"

using namespace stage;
using core::CsKeys;

namespace {

// Each test starts in the world, and its body is not run if entering fails. land() is the server's
// side and world() the game's, so a change on one side needs until() before it shows on the other.
struct LifeTest : testing::Test {
    test::StartedGame play;
    mv::Player& player = mv::Player::inst();

    void SetUp() override { ASSERT_TRUE(play.enter()); }
    static mv::World& world() { return mv::World::inst(); }
    practice::Land& land() { return *play.servers->land; }
};

}  // namespace

TEST_F(LifeTest, aMonsterFightsBackFallsLeavesSomethingAndReturns) {
    ASSERT_TRUE(play.travel("s2"));
    game::CritterBase* fox = world().findNearestCritterById("r101");
    ASSERT_TRUE(fox);
    // Copied while the fox lives, as the pointer must not be used once the thing has left the
    // world.
    const std::string name = fox->name();
    const int index = fox->iTypedIndex;
    land().monster(name)->hp = 1500;  // the player and his companions are strong
    player.clickObject(fox);
    const int health = player.data()->integer("max_hp");
    EXPECT_TRUE(play.until([&] { return player.data()->integer("hp") < health; }, 60000)) << "it fights back";
    core::GameLine::inst().client().sendAttack(mv::USER, 0, mv::NPC, index, name, "k178.1");
    const int mana = player.data()->integer("max_mp");
    EXPECT_TRUE(play.until([&] { return player.data()->integer("mp") < mana; })) << "skills cost it";
    play.save("life-fight");
    EXPECT_TRUE(play.until([&] { return !world().findThing(name); }, 60000));

    // Ends the test before items()[0] would reach into an empty list.
    ASSERT_FALSE(land().items().empty());
    const std::string loot = land().items()[0].name;
    auto* item = world().findThing(loot);
    ASSERT_TRUE(item);
    // The display may come later than the thing itself, and the save below should show it.
    EXPECT_TRUE(play.until([&] { return item->display(); }));
    play.save("life-loot");
    world().pickAllItem();
    EXPECT_TRUE(play.until([&] { return !world().findThing(loot); }));
    // The same name is awaited: the monster returns as itself.
    EXPECT_TRUE(play.until([&] { return world().findThing(name) != nullptr; }, 60000)) << "it returns";
}

TEST_F(LifeTest, deathIsNotTheEnd) {
    // This striker is made up here and never entered into the land. 100000 is meant to be more
    // than the player's health, and death shows as player.user() being null.
    practice::Figure tiger;
    tiger.kind = mv::NPC;
    tiger.index = 999;
    land().strike(tiger, *land().visitor("u1"), "k4.1", 100000);
    ASSERT_TRUE(play.until([&] { return !player.user(); }));
    play.frames(30);
    play.save("life-death");
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_RELIVE, 0);
    ASSERT_TRUE(play.until([&] { return player.user() && world().sceneReady; }));
    EXPECT_EQ(player.data()->integer("hp"), player.data()->integer("max_hp"));
}

TEST_F(LifeTest, medicineHelpsAtOnce) {
    practice::Visitor& visitor = *land().visitor("u1");
    // Set on the server alone. From 50 the medicine must bring at least 150, and the game has to
    // show the same number as the server.
    visitor.hp = 50;
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_USE_ITEM, 0, "", "i31");
    EXPECT_TRUE(play.until([&] { return visitor.hp >= 200 && player.data()->integer("hp") == visitor.hp; }));
}

TEST_F(LifeTest, othersComeWalkAndGo) {
    practice::Role other{.id = "u2", .name = "云儿"};
    play.servers->roles.push_back(other);
    land().enter(other, "s1");
    ASSERT_TRUE(play.until([&] { return world().findThing("u2") != nullptr; }));
    game::Thing* cloud = world().findThing("u2");
    EXPECT_EQ(cloud->data()->str("name"), "云儿");
    practice::Visitor& visitor = *land().visitor("u2");
    // Two cells along x: from x = 10 the path is 11 and then 12, one cell at a time.
    const game::Cell goal{visitor.cell.x + 2, visitor.cell.y};
    land().move(visitor, 1, {{goal.x - 1, goal.y}, goal});
    EXPECT_TRUE(play.until([&] { return cloud->pathPosition() == goal; }));
    land().leave(other);
    EXPECT_TRUE(play.until([&] { return !world().findThing("u2"); }));
}
