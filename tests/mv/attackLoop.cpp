/*
 * Checks when the player strikes again, depending on what the server answers. The practice
 * server's handler for attacks is replaced by one that only notes the time, so no result comes by
 * itself and each test hands its own to handleAttackResult. The usual course is to click a target,
 * wait with nextAttack, give a result and measure until the next attack.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "core/CsKeys.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "mv/Attack.h"
#include "mv/thing/Critter.h"
#include "stage/loop/Loop.h"
#include "support/Journey.h"
#include "support/describe.h"

using namespace test;
using namespace stage;
using core::CsKeys;

namespace {

// The length of a frame in milliseconds, about 41.7.
constexpr double tick = 1000 / 24.0;

// The player in front of a monster, and when he strikes.
struct AttackLoop : testing::Test {
    Journey journey;
    std::vector<double> attacks;
    game::Thing* wolf = nullptr;

    void SetUp() override {
        journey.servers->replace(CsKeys::QCMD_ATTACK, [this](practice::Session&, practice::Role&, practice::Packet&) {
            attacks.push_back(Clock::running());
        });
        journey.enter("s1");
        const game::Cell here = journey.me().pathPosition();
        // Two cells away, and with health and a kill value that make it a target.
        wolf = journey.world().addNPC(makeRecord({{"rid", "r103@w"},
                                                  {"ind", 900},
                                                  {"pos_x", here.x + 2},
                                                  {"pos_y", here.y},
                                                  {"kill", 4},
                                                  {"lvl", 3},
                                                  {"hp", 90},
                                                  {"max_hp", 90}}));
    }
    // Frames of which each lets the servers hear what it has sent.
    void frames(int count) {
        while (count-- > 0) {
            journey.frames();
            for (int i = 0; i < 3; ++i) Loop::inst().poll(1);
        }
    }
    // Waits up to 100 frames, a good four seconds, and gives NAN when no attack came. That is
    // longer than any pause expected here, so NAN means that the loop has ended.
    double nextAttack() {
        const size_t before = attacks.size();
        for (int i = 0; i < 100 && attacks.size() == before; ++i) frames(1);
        return attacks.size() > before ? attacks.back() : NAN;
    }
};

}  // namespace

TEST_F(AttackLoop, keepsItsIntervalFromTheServersResults) {
    journey.player().clickObject(wolf);
    nextAttack();
    struct Case {
        Value result;
        double earliest;  // milliseconds from the result to the next attack
    };
    // A finished attack is followed by the next after 950 ms. One that is to be repeated, or a
    // skill that is still cooling, is followed at once, in the latter case without waiting for the
    // skill's 3.
    const Case cases[] = {{makeRecord({{"kid", ""}, {"code", int(mv::ATTACK_DONE)}}), 950},
                          {makeRecord({{"kid", ""}, {"code", int(mv::ATTACK_AGAIN)}}), 0},
                          {makeRecord({{"kid", "k10.1"}, {"code", int(mv::ATTACK_COOLING)}, {"cool", 3}}), 0},
                          // The server's own message of the attack has no code.
                          {makeRecord({{"kid", ""}}), 950}};
    for (const Case& each : cases) {
        frames(3);
        const double result = Clock::running();
        journey.player().handleAttackResult(each.result);
        const double passed = nextAttack() - result;
        EXPECT_GE(passed, each.earliest) << describe(each.result);
        // The loop acts once a frame, so it may be late by one frame: 950 ms becomes at most about
        // 993. NAN fails both comparisons, so a missing attack is noticed too.
        EXPECT_LE(passed, each.earliest + tick + 1) << describe(each.result);
    }
    // A lost result is waited for no longer than two seconds.
    const double last = attacks.back();
    // 48 frames are 2000 ms.
    EXPECT_NEAR(nextAttack() - last, 48 * tick, 1);
}

// A ship has cells of its own.
TEST_F(AttackLoop, reachesWhoStandsOnAShip) {
    journey.visit("s1");
    auto* ship = dynamic_cast<game::FloatingSceneBase*>(journey.world().thingsByType(mv::SCENE).at(0).get());
    const game::Env& deck = *ship->childEnv();
    // The cells of the deck can be converted only when its map has been loaded.
    ASSERT_TRUE(journey.until([&] { return deck.pathInfo()->mapWidth() > 0; }));
    const game::Cell aboard = deck.pathInfo()->basePoint(), below = deck.localToMainPathPosition(aboard);
    game::Thing* pirate = journey.world().addNPC(makeRecord({{"rid", "r103@p"},
                                                             {"ind", 901},
                                                             {"env", ship->iTypedIndex},
                                                             {"pos_x", aboard.x},
                                                             {"pos_y", aboard.y},
                                                             {"kill", 4},
                                                             {"lvl", 3}}));
    ASSERT_EQ(pirate->env(), &deck);
    // The player stays on the ground, two cells beside the spot below the pirate. The distance is
    // 2 only if both are compared in cells of the main map.
    journey.me().setPathPosition({below.x + 2, below.y});
    EXPECT_EQ(journey.me().getDistanceToTarget(pirate), 2);
    journey.player().clickObject(pirate);
    EXPECT_FALSE(std::isnan(nextAttack()));
}

TEST_F(AttackLoop, endsWithTheTargetAndWithRefusals) {
    journey.player().clickObject(wolf);
    nextAttack();
    // A refusal with any such code is shown in the chat and ends the loop.
    journey.player().handleAttackResult(makeRecord({{"kid", ""}, {"code", 9}, {"msg", "不能攻击"}}));
    EXPECT_EQ(journey.chat, std::vector<std::string>{"不能攻击"});
    EXPECT_TRUE(std::isnan(nextAttack()));

    // Out of reach it gives up at last; each try waits longer.
    journey.player().clickObject(wolf);
    nextAttack();
    int tries = 0;
    // The chat has one line from the refusal above, so a second one means that it has given up.
    // The limit of 40 only keeps a loop that never gives up from hanging the test.
    for (; tries < 40 && journey.chat.size() == 1; ++tries) {
        journey.player().handleAttackResult(
            makeRecord({{"kid", ""}, {"code", int(mv::ATTACK_TOO_FAR)}, {"msg", "太远了"}}));
        nextAttack();
    }
    EXPECT_EQ(tries, 15);
    EXPECT_TRUE(journey.player().idle());

    journey.player().clickObject(wolf);
    nextAttack();
    journey.world().playAttack(makeRecord(
        {{"kid", ""},
         {"srcType", int(mv::USER)},
         {"src", 1},
         {"dstType", int(mv::NPC)},
         {"dst", 900},
         {"hs", makeList({makeRecord({{"type", int(mv::NPC)}, {"ind", 900}, {"attrs", makeList({30, 1})}})})}}));
    // The blow takes the wolf away, and without a target nothing more is sent.
    EXPECT_TRUE(std::isnan(nextAttack()));
    EXPECT_FALSE(journey.world().findThing("r103@w"));
}

// Else it would be armed again, and fire by itself once it has cooled down.
TEST_F(AttackLoop, usesASkillOnceForTapsWhileItsAnswerIsDue) {
    const std::string skill = "k180.1";
    int used = 0;
    // Takes the place of the handler from SetUp, so it has to note the times as well, or
    // nextAttack would see nothing. The fields must be read in order: the skill is the second
    // string.
    journey.servers->replace(CsKeys::QCMD_ATTACK, [&](practice::Session&, practice::Role&, practice::Packet& what) {
        what.readShort();
        what.readString();
        used += what.readString() == skill;
        attacks.push_back(Clock::running());
    });
    journey.player().useSkill(skill);
    nextAttack();
    // The skill has been sent but not answered, so another tap is turned down.
    EXPECT_FALSE(journey.player().useSkill(skill));
    const double cooled = Clock::running() + 6000;
    // The first answer is for the skill, the later ones for plain attacks. Each is answered, so
    // that the fight goes on for six seconds, long enough for the skill to cool down and be sent
    // again if the tap had been kept.
    for (std::string answered = skill; Clock::running() < cooled; answered = "") {
        journey.player().handleAttackResult(makeRecord({{"kid", answered}, {"code", int(mv::ATTACK_DONE)}}));
        nextAttack();
    }
    EXPECT_EQ(used, 1);
    EXPECT_TRUE(journey.player().useSkill(skill));
}
