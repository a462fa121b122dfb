/*
 * Plays the player against the practice server: clicks, routes, leaps, death, the pet, and the bot
 * that plays by itself. The fixture is the NPC, notice and main port at once and keeps what they
 * are told in a few strings. Outcomes are read from these strings, from the commands the server
 * has heard and from the dialogs in journey.said. Nearly all of it takes game time, so the tests
 * wait with until() and a limit. Two tests replace the server's answer to an attack, to fix how
 * each blow ends.
 */
#include <gtest/gtest.h>

#include <set>

#include "core/CsKeys.h"
#include "core/Texts.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/Attack.h"
#include "mv/Bot.h"
#include "mv/PetLogic.h"
#include "mv/SkillCD.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/ports/NpcPort.h"
#include "mv/thing/Pet.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using core::CsKeys;
using game::Cell;
using mv::Critter;

namespace {

struct Players : testing::Test, mv::NpcPort, mv::NoticePort, mv::MainPort {
    Journey journey;
    // World and player are references into the journey, so it has to be declared before them.
    mv::World& world = journey.world();
    mv::Player& player = journey.player();
    // A dash stands for "not asked yet", so that even an opening with an empty killer name would
    // be noticed.
    std::string opened, shown, relive = "-";

    void SetUp() override {
        NpcPort::set(this);
        NoticePort::set(this);
        MainPort::set(this);
        journey.enter("s1");
    }
    void TearDown() override {
        NpcPort::set(nullptr);
        NoticePort::set(nullptr);
        MainPort::set(nullptr);
    }
    void openNpc(const std::string& name) override { opened = name; }
    void showCritterStatus(game::Thing* thing) override { shown = thing->name(); }
    void openRelive(const std::string& killer) override { relive = killer; }
    // Shares its string with showCritterStatus(), so a test that reads it must know which of the
    // two it expects.
    void rise(const std::string& text, bool) override { shown = text; }

    // The key is "id" for users and "rid" for NPCs and pets. The offsets count from the cell of
    // the hero at the time of the call.
    Ref<Record> near(const char* key, const std::string& name, int index, int dx, int dy) {
        const Cell here = journey.me().pathPosition();
        return makeRecord({{key, name}, {"ind", index}, {"pos_x", here.x + dx}, {"pos_y", here.y + dy}});
    }
    Critter* addMonster(const std::string& name, int index, int dx, int dy) {
        auto record = near("rid", name, index, dx, dy);
        record->set("kill", 4);
        return static_cast<Critter*>(world.addNPC(record));
    }
    // False means that the limit ran out before the player was idle and the hero had stopped
    // walking.
    bool idles(double limit = 20000) {
        return journey.until([&] { return player.idle() && !journey.me().walking(); }, limit);
    }
};

}  // namespace

TEST_F(Players, talkToPeopleAndLookAtPlayers) {
    journey.visit("s1");
    player.clickObject(world.findThing("r1@1"));
    EXPECT_TRUE(journey.until([&] { return opened == "r1@1"; }));
    // He talks from a distance: the walk ends as soon as the NPC is within the view distance, not
    // on its cell.
    EXPECT_LE(journey.me().getDistanceToTarget(world.findThing("r1@1")), world.cfg_viewActionDist);

    // The record is kept, because later changes to it reach the critter and alter what canAttack()
    // says.
    auto record = near("id", "friend", 7, 1, 1);
    auto* other = static_cast<Critter*>(world.addUser(record));
    player.clickObject(other);
    EXPECT_EQ(shown, "friend");
    EXPECT_FALSE(player.canAttack(other));
    player.data()->set("pk", 1);
    // With pk set on both sides the other may be attacked. Sharing a team takes that back,
    // although pk stays set.
    record->set("pk", 1);
    EXPECT_TRUE(player.canAttack(other));
    player.data()->set("team_id", "t");
    record->set("team_id", "t");
    EXPECT_FALSE(player.canAttack(other));

    opened.clear();
    player.clickObject(&journey.me());
    EXPECT_TRUE(player.idle());
}

TEST_F(Players, leaveThroughExitsAndFindTheirWay) {
    journey.visit("s1");
    // From some steps in front of the exit.
    std::vector<Cell> way;
    game::Thing* exit = world.findExitTo("s2");
    // The path is sought from the exit to the hero, so index 12 counts from the exit and leaves
    // only a short walk to it.
    ASSERT_TRUE(exit && world.mainEnv()->pathInfo()->findPath(exit->pathPosition(), journey.me().pathPosition(), way));
    journey.me().setPathPosition(way[12]);

    player.startAutoRouting("s2", "r101");
    // The id alone is not enough: the new scene must also be ready before the route can go on in
    // it.
    EXPECT_TRUE(journey.until([&] { return world.sceneId() == "s2" && world.sceneReady; }, 60000));
    // The way ends with a fight: that is what one does with a monster.
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_ATTACK) > 0; }, 60000));
    player.cancelTargets();
    // Unknown scenes must leave him where he is, with the present scene still in place.
    player.startAutoRouting("nowhere");
    player.fly("no such map");
    EXPECT_TRUE(world.sceneReady);
}

TEST_F(Players, leapAheadAndOverWhatIsInTheWay) {
    const Cell here = journey.me().pathPosition(), goal{here.x + 15, here.y};
    player.clickPoint(goal, true);
    journey.frames(2);
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_JUMP) == 1; }));
    EXPECT_FALSE(mv::SkillCD::inst().canUse("k1.jump"));
    // While it cools, the way is walked.
    player.clickPoint(goal, true);
    EXPECT_TRUE(idles());
    // The second click on the same goal sends no further jump, since k1.jump is still cooling.
    EXPECT_EQ(journey.heard(CsKeys::QCMD_JUMP), 1);
    EXPECT_FALSE(player.useSkill("k1.jump"));
    EXPECT_FALSE(player.useSkill("no such skill"));
}

TEST_F(Players, dieOnceAndAreHeldUntilTheNextLife) {
    Critter& me = journey.me();
    // The name is set on the data because that is what the relive window receives, not the id
    // r103@x.
    addMonster("r103@x", 900, 2, 0)->data()->set("name", "恶狼");
    me.attacked(nullptr, world.findThing("r103@x")->critter(), &me, {}, {}, makeList({30, 1}));
    EXPECT_TRUE(journey.until([&] { return relive != "-"; }));
    EXPECT_EQ(relive, "恶狼");
    // From here until the next enter() the player has no critter. Clicks and cancelling must bear
    // that, and his name is still known.
    EXPECT_FALSE(player.user());
    player.clickPoint({1, 1});
    player.cancelTargets();
    EXPECT_EQ(player.name(), "小龙");
    // Reset to the dash, so that the check after entering shows that the window does not open a
    // second time.
    relive = "-";
    journey.enter("s1");
    EXPECT_TRUE(player.user());
    EXPECT_EQ(relive, "-");
}

TEST_F(Players, areFollowedByAPetThatFightsForThem) {
    auto record = near("rid", "p1@a", 1, 30, 0);
    record->set("owner", 1);
    record->set("status", 2);
    auto* pet = static_cast<mv::Pet*>(world.addPet(record));
    ASSERT_TRUE(pet->isPlayerPet());
    // Left behind, it comes at once; then it stays around.
    journey.frames(13);
    EXPECT_EQ(pet->pathPosition(), journey.me().pathPosition());
    EXPECT_TRUE(journey.until([&] { return pet->walking(); }, 10000)) << "it strolls";

    Critter* monster = addMonster("r103@x", 900, 3, 0);
    // Taken before the enemy is set, so that only attacks from now on count.
    const int attacks = journey.heard(CsKeys::QCMD_ATTACK);
    player.setEnemy(monster);
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_ATTACK) > attacks; }));
    player.clickPoint(journey.me().pathPosition());
    EXPECT_FALSE(journey.me().getEnemy()) << "who walks away calls it off";

    // While hanging is set the pet is not fetched: put 25 cells away, it is still not with him
    // after 30 frames, though 13 were enough for 30 cells before.
    player.iPetLogic->setHanging(true);
    // Stops a stroll that may be under way, which could otherwise carry the pet on from its new
    // cell.
    pet->cancelWalking();
    pet->setPathPosition({journey.me().pathPosition().x + 25, journey.me().pathPosition().y});
    journey.frames(30);
    EXPECT_NE(pet->pathPosition(), journey.me().pathPosition());
    world.removeThing(pet);
    EXPECT_FALSE(player.pet());
}

TEST_F(Players, standStillWhereNoWayLeadsOn) {
    journey.visit("s98");
    game::Thing* beyond = world.findThing("r102@4");  // the bridge to it has not appeared yet
    ASSERT_TRUE(beyond);
    player.clickObject(beyond);
    EXPECT_TRUE(idles(60000));
    EXPECT_EQ(journey.heard(CsKeys::QCMD_ATTACK), 0);

    // That way is forgotten: a fight that a far skill begins goes on from nearby.
    journey.servers->replace(CsKeys::QCMD_ATTACK, [](practice::Session& session, practice::Role&, core::Packet& what) {
        what.readShort();
        what.readString();
        session.sendJson(
            CsKeys::ACMD_RET_EXT,
            makeRecord({{"rcmd", int(CsKeys::QCMD_ATTACK)}, {"st", 1}, {"kid", what.readString()}, {"code", 0}}));
    });
    journey.enter("s1");
    addMonster("r103@x", 900, 8, 0)->data()->set("lvl", 1);
    player.useSkill("k180.1");
    // One use of the skill accounts for one attack; more than two show that the fight goes on by
    // itself.
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_ATTACK) > 2; }));
}

TEST_F(Players, leaveWhomTheyCantHit) {
    // A set, since the same monster may be attacked several times before he gives up on it. Two
    // entries prove that he went over to the other one.
    std::set<std::string> attacked;
    journey.servers->replace(CsKeys::QCMD_ATTACK, [&](practice::Session& session, practice::Role&, core::Packet& what) {
        what.readShort();
        // The reads must keep to this order: the target's id comes before the skill id, which the
        // answer takes from the packet next.
        attacked.insert(what.readString());
        session.sendJson(CsKeys::ACMD_RET_EXT, makeRecord({{"rcmd", int(CsKeys::QCMD_ATTACK)},
                                                           {"st", 1},
                                                           {"kid", what.readString()},
                                                           {"code", int(mv::ATTACK_BLOCKED)}}));
    });
    for (int i : {0, 1}) addMonster("r103@" + std::to_string(i), 900 + i, 2 + i, 0)->data()->set("lvl", 1);
    player.startGuaJi(mv::Bot::FIGHT, {"r103"});
    EXPECT_TRUE(journey.until([&] { return attacked.size() == 2; }, 40000));
}

TEST_F(Players, playByThemselves) {
    // Nothing to fight: nothing begins.
    player.startGuaJi(mv::Bot::FIGHT, {});
    // The refusal is told through rise(), and the server is not asked to start.
    EXPECT_FALSE(shown.empty());
    EXPECT_EQ(journey.heard(CsKeys::QCMD_HANGING_START), 0);

    Critter* monster = addMonster("r103@x", 900, 6, 0);
    monster->data()->set("lvl", 1);
    // The same call with an empty list starts now that there is a monster: no names means that he
    // takes what he finds.
    player.startGuaJi(mv::Bot::FIGHT, {});
    EXPECT_TRUE(journey.until([&] { return player.isGuaJiRunning(); }));
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_ATTACK) > 0; }));
    // A tap asks before it ends this.
    journey.said.clear();
    // The click alone ends nothing, it only puts the question. Saying yes stops the bot, takes the
    // pet out of hanging and tells the server.
    player.clickPoint({70, 90});
    ASSERT_EQ(journey.said.size(), 1u);
    journey.yes();
    EXPECT_FALSE(player.isGuaJiRunning());
    EXPECT_FALSE(player.iPetLogic->hanging());
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_HANGING_STOP) == 1; }));

    // Without a place to fish it stops and says why.
    player.startGuaJi(mv::Bot::FISH, {});
    // Two, because the question from the tap is still in the list and the reason comes after it.
    EXPECT_TRUE(journey.until([&] { return journey.said.size() == 2; }));
    EXPECT_FALSE(player.isGuaJiRunning());
}

TEST_F(Players, whoPlayByThemselvesLookBeyondSight) {
    journey.enter("s2");
    const auto cellAt = [&](double x, double y) { return world.mainEnv()->pathInfo()->getPathPosition({x, y}); };
    // Nobody is there, but it is known where they live: the nearest of those who are wanted.
    const Cell home = cellAt(1130, 880);
    // A reference to the world's own list, so the homes set here are the ones the bot looks up.
    const Ref<Record>& homes = world.getNPCList(true);
    homes->set("r101", game::valueOf(home));
    homes->set("r102", game::valueOf(cellAt(760, 1200)));
    homes->set("r103", game::valueOf(cellAt(2200, 1090)));
    // r102 has a home too but is not asked for. Of the two wanted he goes to that of r101,
    // although r103 is named first.
    player.startGuaJi(mv::Bot::FIGHT, {"r103", "r101"});
    ASSERT_TRUE(journey.until([&] { return journey.me().pathPosition() == home; }, 60000));

    // One who is there comes first, however far away.
    const Cell far = cellAt(2200, 1090);
    // The hero stands at home by now and addMonster() counts from him, so home plus the difference
    // is the far cell.
    const Critter* monster = addMonster("r103@far", 900, far.x - home.x, far.y - home.y);
    journey.frames(12);
    // Without a parent it is not on display, so the bot has to find it among the things of the
    // world.
    EXPECT_FALSE(monster->parent()) << "it is out of sight";
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_ATTACK) > 0; }, 60000));
}

TEST_F(Players, whoPlayByThemselvesFindTheirWayBack) {
    journey.visit("s2");
    player.startGuaJi(mv::Bot::FIGHT, {"r101"});
    ASSERT_TRUE(journey.until([&] { return player.isGuaJiRunning(); }));
    // Being moved to another scene does not end the bot: it heads back to s2, where it was
    // started, and is still running on arrival.
    journey.visit("s1");
    EXPECT_TRUE(journey.until([&] { return player.iBot->routingBack(); }));
    ASSERT_TRUE(journey.until([&] { return world.sceneId() == "s2" && !player.iBot->routingBack(); }, 120000));
    EXPECT_TRUE(player.isGuaJiRunning());

    // No way leads out of the arena.
    journey.said.clear();
    journey.visit("s30");
    ASSERT_TRUE(journey.until([&] { return !player.isGuaJiRunning(); }));
    ASSERT_EQ(journey.said.size(), 1u);
    // Searched for within the message, which may hold more than this text.
    EXPECT_NE(journey.said[0].find(core::Texts::text("gua_ji_text10")), std::string::npos);
}
