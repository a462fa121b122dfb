// What the servers of a living world send by themselves, each at the place where a player meets it.
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "game/world/Env.h"
#include "mv/AttrCode.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "mv/thing/TianShen.h"
#include "support/Journey.h"
#include "support/Seen.h"
#include "ui/main/MessageBox.h"
#include "ui/main/SettingsUI.h"

using namespace stage;
using core::CsKeys;

namespace {

// A player who has entered the world, with the client's view and the server's land side by side.
// Tests send requests as the client or change the land directly, then wait until the other side
// shows it. `journey` has to stay the first member, since the references after it are taken from
// it.
struct Company : testing::Test {
    test::Journey journey;
    mv::World& world = journey.world();
    mv::Player& player = journey.player();
    practice::Land& land = *journey.servers->land;

    static constexpr int pet = 1, mount = 2;
    template <class... A>
    void send(int command, A... arguments) {
        // Goes out on the client's own line without a window or button, so the tests can ask for
        // things directly.
        core::GameLine::inst().client().sendRequest(command, arguments...);
    }
    bool until(const std::function<bool()>& condition) { return journey.until(condition, 20000); }
};

}  // namespace

// Calls each companion away and back again, waiting for every step, because the next request
// depends on what the last one left behind.
TEST_F(Company, petsAndGodsComeAndGo) {
    ASSERT_TRUE(player.pet() && player.tianShen());
    send(CsKeys::QCMD_CALL_BACK, pet, "p1@u1");
    EXPECT_TRUE(until([&] { return !player.pet(); }));
    send(CsKeys::QCMD_TOUCH_NPC, "r4@1", "god", "arg", "g1");
    EXPECT_TRUE(until([&] { return !player.tianShen(); }));
    // Leaving the player is not enough; the pet must be gone from the world as well.
    EXPECT_FALSE(world.findThing("p1@u1"));

    send(CsKeys::QCMD_CALL_OUT, pet, 2, "p1@u1");
    ASSERT_TRUE(until([&] { return player.pet() != nullptr; }));
    // The object alone proves little, so its data must have arrived too.
    EXPECT_GT(player.pet()->data()->integer("max_hp"), 0);
    EXPECT_EQ(player.pet()->data()->str("name"), "竹宝");
    send(CsKeys::QCMD_USE_ITEM, 0, "", "i61");
    EXPECT_TRUE(until([&] { return player.tianShen() != nullptr; }));
    send(CsKeys::QCMD_CALL_BACK, mount, "m1@u1");
    EXPECT_TRUE(until([&] { return !player.mount(); }));
    // What nobody has ever seen does not come.
    send(CsKeys::QCMD_CALL_OUT, mount, 2, "m99@u1");
    // There is no event to wait for when nothing comes, so all traffic is let through before
    // looking.
    journey.settle();
    EXPECT_FALSE(player.mount());
}

TEST_F(Company, theCraneFliesAndTheDeerDoesNot) {
    DisplayObject* fly = test::seenIn(journey.stage, "btnFly");
    ASSERT_TRUE(fly);
    journey.frames(5);
    journey.tap(fly);
    // The mount he starts with cannot fly, and the refusal comes as a message.
    ASSERT_TRUE(until([&] { return !journey.said.empty(); }));
    EXPECT_EQ(journey.said.back(), "灵角白鹿不会飞");
    send(CsKeys::QCMD_CALL_OUT, mount, 2, "m2@u1");
    // Waiting for any mount would end too soon, as the deer is there until the crane replaces it.
    ASSERT_TRUE(until([&] { return player.mount() && player.mount()->iDefId == "m2"; }));
    EXPECT_FALSE(world.findThing("m1@u1"));
    journey.advance(500);  // a second tap is none right after the first
    journey.tap(fly);
    ASSERT_TRUE(until([&] { return journey.me().env()->isSky(); }));
    journey.advance(1500);
    journey.save("company-crane");
    // Calling back a mount in flight must also bring the rider down to the ground.
    send(CsKeys::QCMD_CALL_BACK, mount, "m2@u1");
    EXPECT_TRUE(until([&] { return journey.me().env()->isMain() && !player.mount(); }));
}

// Takes the player onto the ship and checks that his pet and then an NPC arrive in the same env.
TEST_F(Company, allFollowOntoTheShip) {
    practice::Monster fox;
    fox.kind = mv::NPC;
    // The client's NPC below gets this index too, which ties it to the server's fox.
    fox.index = 901;
    fox.scene = "s1";
    const game::Cell here = journey.me().pathPosition();
    auto* follower =
        world.addNPC(makeRecord({{"rid", "r101@f"}, {"ind", fox.index}, {"pos_x", here.x + 2}, {"pos_y", here.y}}));
    // Ends on the floating env, where the pet must follow without a request of its own.
    player.sendJump({24, 24}, "s201@1");
    ASSERT_TRUE(until([&] { return journey.me().env()->isFloating() && player.pet()->env() == journey.me().env(); }));
    // The server's env for the ship can be read only now that the player is on it.
    fox.env = land.visitor("u1")->env;
    fox.cell = {25, 24};
    // The client learns of the fox's move from here; until then its NPC stands in the old env.
    land.shift(fox);
    EXPECT_TRUE(until([&] { return follower->env() == journey.me().env(); }));
    EXPECT_EQ(follower->pathPosition(), fox.cell);
}

// The first kill gives experience without a new level, the second is made to cross the border.
TEST_F(Company, whoWinsGrows) {
    practice::Role& role = journey.role();
    Record& data = *player.data();
    const int level = role.level;
    journey.servers->tell("u1", practice::World::Deed::kills, "r101");
    ASSERT_TRUE(until([&] { return data.integer("exp") > 0; }));
    EXPECT_EQ(data.integer("lvl"), level);
    // One point short of the next level. The second fox brings more than the missing point, so
    // some experience is left over after the rise.
    role.state->set("exp", practice::experienceFor(level) - 1);
    journey.servers->tell("u1", practice::World::Deed::kills, "r101");
    ASSERT_TRUE(until([&] { return data.integer("lvl") == level + 1 && data.integer("exp") > 0; }));
    EXPECT_EQ(data.integer("upgrade_exp"), practice::experienceFor(level + 1));
    // Rising also fills the player's life up to the server's new maximum.
    EXPECT_EQ(data.integer("hp"), land.visitor("u1")->maxHp);
    EXPECT_EQ(player.money(), 5000 + 2 * 7) << "silver of two foxes";
    journey.frames(12);
    journey.save("company-level");
}

TEST_F(Company, theOtherCampPlaysOnAnotherLine) {
    journey.me().setPathPosition({journey.me().pathPosition().x + 2, journey.me().pathPosition().y});
    // Both sides are put on the same cell, away from where he entered, so that keeping the place
    // differs from starting afresh.
    const game::Cell here = land.visitor("u1")->cell = journey.me().pathPosition();
    // Counts the sessions on a line; the player must be on exactly one of them before and after.
    auto sessions = [&](int line) { return journey.servers->lines[line]->sessions().size(); };
    ASSERT_EQ(sessions(0), 1u);
    ui::SettingsUI::inst().show();
    ASSERT_TRUE(until([&] { return test::seenIn(journey.stage, "btnSwitchZhenYing") != nullptr; }));
    journey.frames(15);
    journey.tap(test::seenIn(journey.stage, "btnSwitchZhenYing"));
    // The new line must have him, the old one must have let him go, and the scene must be loaded,
    // or the checks below would read a world in between.
    ASSERT_TRUE(until([&] { return sessions(1) == 1 && sessions(0) == 0 && world.sceneReady; }));
    EXPECT_EQ(world.nationName(), "魔界");
    EXPECT_EQ(world.sceneId(), "s1");
    EXPECT_EQ(journey.me().pathPosition(), here);
    // All goes on there.
    journey.servers->tell("u1", practice::World::Deed::kills, "r101");
    EXPECT_TRUE(until([&] { return player.data()->integer("exp") > 0; }));
    // Leaving the old line must not mark the role as gone while it plays on the new one.
    EXPECT_TRUE(journey.role().online);
}

TEST_F(Company, herbsAreGathered) {
    journey.visit("s2");
    land.open("s2", "os", makeRecord({{"id", "hq_xc@9"}, {"name", "采仙草"}, {"x", 62}, {"y", 134}}));
    ASSERT_TRUE(until([&] { return world.findThing("hq_xc@9") != nullptr; }));
    // Touched twice without waiting: the first touch takes the herb, the second finds it gone.
    // Each gets a message, hence two in the list.
    for (int i = 0; i < 2; ++i) journey.game->handleCommand("touch_op hq_xc@9");
    EXPECT_TRUE(until([&] { return !world.findThing("hq_xc@9") && journey.said.size() == 2; }));
    EXPECT_EQ(journey.said.back(), "仙草已经被采走了");
}

TEST_F(Company, whoWinsInTheValleyFindsAWayHome) {
    journey.visit("s16");
    // The same victory is used twice, so only the quests in the role's state make the difference.
    const auto win = [&] { journey.servers->tell("u1", practice::World::Deed::kills, "r208"); };
    Record& state = *journey.role().state;
    state.set("quests", makeRecord({{"t54", -1}}));
    win();
    // No exit is expected yet, so there is nothing to wait for but time.
    journey.advance(500);
    EXPECT_FALSE(world.findExitTo("s1")) << "in the midst of the story";
    state.set("quests", makeRecord({{"t54", -1}, {"t55", -1}}));
    win();
    ASSERT_TRUE(until([&] { return world.findExitTo("s1") != nullptr; }));
    journey.advance(1000);
    journey.save("company-victory");
    EXPECT_TRUE(test::seenIn(journey.stage, "mcFbResult"));
    // The exit that has appeared must also work, and lead back to s1.
    player.go(world.findExitTo("s1")->name());
    EXPECT_TRUE(until([&] { return world.sceneReady && world.sceneId() == "s1"; }));
}

// Lets the player die, asks for the elixir he lacks and accepts the offer, while a second request
// to return is already on its way.
TEST_F(Company, whoHasNoElixirIsOfferedOne) {
    practice::Figure tiger;
    tiger.kind = mv::NPC;
    tiger.index = 999;
    const game::Cell here{90, 100};
    land.visitor("u1")->cell = here;
    // 100000 is more than he can bear, and his figure disappears once the client learns of it.
    land.strike(tiger, *land.visitor("u1"), "k4.1", 100000);
    ASSERT_TRUE(until([&] { return !player.user(); }));
    send(CsKeys::QCMD_RELIVE, 1);
    // `yes` is set once the question has been put; calling it accepts the offer.
    ASSERT_TRUE(until([&] { return bool(journey.yes); }));
    EXPECT_EQ(journey.said.back(), "身上没有还魂丹\n\n购买还魂丹x1并使用？\n(还魂丹:20仙币,你拥有200仙币)");
    journey.yes();
    send(CsKeys::QCMD_RELIVE, 0);  // his time is over before the answer comes
    ASSERT_TRUE(until([&] { return player.user() && world.sceneReady; }));
    journey.settle();
    // He rises on the cell where he fell, although the later request asked for the other way.
    EXPECT_EQ(journey.me().pathPosition(), here);
    // 200 less 20 for one elixir leaves 180, so he has paid exactly once.
    EXPECT_EQ(journey.role().state->integer("xianbi"), 180);
}

TEST_F(Company, aFishIsRoasted) {
    practice::Visitor& fisher = *land.visitor("u1");
    // Set directly on the server, so the test need not wait for a bite.
    fisher.fishing = 1;
    fisher.bites = true;
    fisher.hp = 50;
    send(CsKeys::QCMD_DIAOYU_LIFT);
    // The catch has to bring up the choice before the roast is asked for.
    ASSERT_TRUE(until([&] { return ui::MessageBox::inst().isShowing(); }));
    journey.frames(10);
    journey.save("company-roast");
    send(CsKeys::QCMD_TOUCH, "roast", "arg", "i59");
    // From 50 to at least 130, a gain of 80 or more.
    EXPECT_TRUE(until([&] { return player.data()->integer("hp") >= 130; }));
}

TEST_F(Company, smallWishesAreHeard) {
    send(CsKeys::QCMD_SET_PK, 2);
    EXPECT_TRUE(until([&] { return player.data()->integer("pk") == 2; }));
    send(CsKeys::QCMD_REPAIR_EQUIP, "i12@22");
    // The whole list is compared, so the changed pk mode before it must have said nothing.
    EXPECT_TRUE(until([&] { return journey.said == std::vector<std::string>{"修理好了"}; }));
    send(CsKeys::QCMD_DROP_ITEM, "i43", 4);
    // The repair costs 50 and the four items bring 25 each: 5000 - 50 + 100 is 5050.
    EXPECT_TRUE(until([&] { return journey.role().state->num("money") == 5000 - 50 + 4 * 25; }));
}

TEST_F(Company, titlesAndTheWeatherAreSeenByAll) {
    send(CsKeys::QCMD_CJ_USE_TITLE, "sj1");
    EXPECT_TRUE(until([&] { return !player.data()->str("title").empty(); }));
    // Built by hand and sent from the server's side, as no request of the player leads to it.
    core::Packet rain;
    rain.writeByte(1);
    rain.writeInt(1);
    journey.session().send(CsKeys::ACMD_SYS_STATUS, rain);
    EXPECT_TRUE(until([&] { return world.weather() == 1; }));
    // Gives the weather some frames to be drawn before the picture is saved.
    journey.frames(30);
    journey.save("company-rain");
}
