/*
 * Plays out fights between three critters in one small world: attacks that turn, fire and
 * interrupt a walk, hits that hurt or kill, the memory of enemies, and the items and effects a
 * critter wears. SetUp registers a figure, opens a scene and waits until wolf, deer and bear are
 * ready, because the tests count frames from there. Attacks report their shot through a status
 * listener that writes to heard, and hits go through the helper hit, which hands code and value
 * pairs to attacked.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "game/world/JtBitmap.h"
#include "game/world/effect/HitBack.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/CritterBase.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Codes in the pair lists given to hit: in {77, 5, hurts, 1} the first pair is no injury, the
// second is. Dying on the second code is this fixture's own rule, kept in Fighter::setAttrValue.
constexpr int hurts = 1, kills = 2;

struct Fighter : CritterBase {
    using CritterBase::iBodySprite, CritterBase::iSprite;
    void setAttrValue(int code, int value) override {
        if (code == kills) die();
        CritterBase::setAttrValue(code, value);
    }
    int action() const { return iPlaySettings->action; }
};

struct FightingTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    Fighter *wolf = nullptr, *deer = nullptr, *bear = nullptr;
    std::string heard;

    void SetUp() override {
        auto frames = [](int count) { return std::vector<jta::Frame>(count, block(-20, -50, 40, 55)); };
        std::vector<jta::Action> actions;
        for (int action : {AniDef::STAND, AniDef::ATTACKED, AniDef::PREPARE, AniDef::SITTED})
            actions.push_back({.index = action, .speed = 2, .directions = {{5, frames(3)}}});
        // Five frames with the shot on the third; {7, -9} is the fire point of direction 5, which
        // the first test reads back. The other actions have no such point.
        actions.push_back({.index = AniDef::ATTACK, .fireFrame = 3, .directions = {{5, frames(5), {}, {7, -9}}}});
        setFigure("fighter", actions);
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
        wolf = add("wolf", {35, 35});
        deer = add("deer", {37, 37});
        bear = add("bear", {34, 36});
        EXPECT_TRUE(test.until([&] { return wolf->ready() && deer->ready() && bear->ready(); }));
    }
    Fighter* add(const std::string& name, Cell cell) {
        return world->addThing<Fighter>(name, "fighter", 1, -1, cell, {});
    }
    // When aimedAt is not the target, the blow strikes the target in passing, and the memory of
    // enemies weighs it differently.
    void hit(Fighter* target, CritterBase* attacker, ISkillPartner* aimedAt, std::initializer_list<Value> attributes) {
        target->attacked(attacker, attacker, aimedAt, {}, {}, make<List>(attributes));
    }
};

}  // namespace

TEST_F(FightingTest, anAttackTellsWhenItFires) {
    CritterRef enemy;
    wolf->addStatusListener(StatusType::ACTION_FIRE, {world.get(), "fires", [&](LiveObject&) { heard += "fire "; }});
    wolf->setDirection(1);
    // The deer at (37, 37) is straight below the wolf at (35, 35), so the wolf must turn from 1
    // (up) to 5 (down). True means that there is a shot to wait for.
    EXPECT_TRUE(wolf->attack(deer, {}, {}, enemy));
    EXPECT_EQ(enemy.critter(), wolf);
    EXPECT_EQ(wolf->direction(), 5);
    EXPECT_EQ(wolf->action(), AniDef::ATTACK);
    EXPECT_EQ(wolf->firePoint(), (Point{7, -9}));
    test.frames(2);
    EXPECT_EQ(heard, "");
    test.frames();
    EXPECT_EQ(heard, "fire ");
    // It stays ready for a fight.
    test.frames(10);
    EXPECT_EQ(wolf->action(), AniDef::PREPARE);
    EXPECT_EQ(wolf->firePoint(), (Point{0, -26}));
    wolf->leaveFightingMode();
    test.frames(10);
    EXPECT_EQ(wolf->action(), AniDef::STAND);

    // Nobody turns to himself; who is not seen attacks without being waited for.
    wolf->setDirection(7);
    EXPECT_TRUE(wolf->attack(wolf, {}, {}, enemy));
    EXPECT_EQ(wolf->direction(), 7);
    // Lets the attack run out; otherwise the action noted before the next one would already be
    // ATTACK and the last check would prove nothing.
    test.frames(10);
    wolf->setPathPosition({59, 0});
    ASSERT_FALSE(wolf->inView());
    int before = wolf->action();
    EXPECT_FALSE(wolf->attack(deer, {}, {}, enemy));
    EXPECT_EQ(wolf->action(), before);
}

TEST_F(FightingTest, anAttackStopsAWalkerWhereItIs) {
    wolf->moveTo({45, 35});
    test.frames(5);
    ASSERT_TRUE(wolf->walking());
    CritterRef enemy;
    const double x = wolf->x(), y = wolf->y();
    // Placed behind the walker, so that the attack needs a turn and the later check for a new
    // direction has something to tell apart.
    bear->setPathPosition({30, 35});
    wolf->attack(bear, {}, {}, enemy);
    const int facing = wolf->direction();
    test.frames(4);
    ASSERT_EQ(wolf->action(), AniDef::ATTACK);
    EXPECT_EQ((Point{wolf->x(), wolf->y()}), (Point{x, y}));
    EXPECT_EQ(wolf->direction(), facing);
    // It goes on from there, and looks ahead again.
    ASSERT_TRUE(test.until([&] { return wolf->walking(); }));
    test.frames(1);
    EXPECT_NE(wolf->direction(), facing);
    // Still close to where it stopped: the time spent attacking must not be made up by a leap
    // along the path.
    EXPECT_LT(std::hypot(wolf->x() - x, wolf->y() - y), 20);
}

TEST_F(FightingTest, whatPlaysOutOfViewHoldsNobody) {
    wolf->addStatusListener(StatusType::ACTION_FIRE, {world.get(), "fires", [&](LiveObject&) { heard += "fire "; }});
    // It leaves in the middle of the action, and then begins one out there.
    wolf->playActionOnce(AniDef::ATTACK);
    // Far to the right of the view. The attack just begun was started without the second argument,
    // so it is not among the two shots heard at the end.
    wolf->setPathPosition({59, 0});
    for (int i = 0; i < 2; ++i) {
        wolf->moveTo({57, 2 - i});
        test.frames(3);
        EXPECT_TRUE(wolf->walking());
        wolf->playActionOnce(AniDef::ATTACK, true);
    }
    test.frames(1);
    EXPECT_EQ(heard, "fire fire ");
}

TEST_F(FightingTest, aHitHurtsOnlyWhenItSaysSo) {
    hit(deer, wolf, deer, {77, 5});
    EXPECT_EQ(deer->getEnemy(), nullptr);
    EXPECT_EQ(deer->action(), AniDef::STAND);
    hit(deer, wolf, deer, {77, 5, hurts, 1});
    EXPECT_EQ(deer->getEnemy(), wolf);
    EXPECT_EQ(deer->action(), AniDef::ATTACKED);

    bear->playActionLoop(AniDef::SITTED);
    hit(bear, wolf, bear, {hurts, 1, kills, 1});
    EXPECT_EQ(bear->action(), AniDef::SITTED);
    EXPECT_EQ(bear->killer(), "wolf");
    EXPECT_EQ(deer->killer(), "");

    // The attacker may be gone when the hit lands.
    hit(wolf, nullptr, wolf, {hurts, 1, kills, 1});
    EXPECT_TRUE(wolf->dying());
    EXPECT_EQ(wolf->killer(), "");
}

TEST_F(FightingTest, remembersWhoAimedAtIt) {
    hit(deer, bear, wolf, {hurts, 1});  // by the way
    EXPECT_EQ(deer->getEnemy(), bear);
    wolf->setPathPosition({20, 35});
    // Pursuit sets the enemy that getEnemy() names, while getEnemy(true) keeps to those who
    // struck.
    deer->moveToObject(wolf, ActionType::KILL);
    EXPECT_EQ(deer->getEnemy(), wolf);
    EXPECT_EQ(deer->getEnemy(true), bear);

    // A direct hit counts once the other one is three seconds old.
    hit(deer, wolf, deer, {hurts, 1});
    EXPECT_EQ(deer->getEnemy(true), bear);
    // Moves the clock without running frames, so the memory that the next test counts in ticks
    // does not fade meanwhile.
    Clock::advance(3001);
    hit(deer, wolf, deer, {hurts, 1});
    EXPECT_EQ(deer->getEnemy(true), wolf);
    Clock::advance(3001);
    // A blow in passing does not displace a known attacker, even after three seconds; the one at
    // the start counted because there was none yet.
    hit(deer, bear, wolf, {hurts, 1});
    EXPECT_EQ(deer->getEnemy(true), wolf);
    wolf->dispose();
    EXPECT_EQ(deer->getEnemy(true), nullptr);
}

TEST_F(FightingTest, forgetsWhoLeavesItAlone) {
    constexpr int remembered = 72;
    hit(deer, wolf, deer, {hurts, 1});
    // A blow of somebody who is gone by now tells of nobody.
    hit(deer, nullptr, deer, {hurts, 1});
    test.frames(remembered - 1);
    EXPECT_EQ(deer->getEnemy(), wolf);
    test.frames(1);
    EXPECT_EQ(deer->getEnemy(), nullptr);
}

TEST_F(FightingTest, carriesItemsInTheirOrder) {
    std::vector<Ref<DisplayObject>> items;
    for (int i = 0; i < 5; ++i) items.push_back(make<Container>());
    auto at = [&](int item) { return wolf->iSprite->indexOf(items[item].get()); };
    // The order comes out as if each went in one place below the body's index, or at 0: [0, body],
    // then [1, 0, body], then [1, 2, 0, body].
    for (int i : {0, 1, 2}) wolf->addEffect(items[i], EffectPlace::back);
    for (int i : {3, 4}) wolf->addEffect(items[i], EffectPlace::front);
    // From below: the second, the third, the first, the body.
    EXPECT_EQ((std::vector{at(1), at(2), at(0), wolf->iSprite->indexOf(wolf->iBodySprite.get())}),
              (std::vector{0, 1, 2, 3}));
    int top = wolf->iSprite->count() - 1;
    EXPECT_EQ((std::vector{at(3), at(4)}), (std::vector{top - 2, top - 1}));
    wolf->addEffect(items[0], EffectPlace::front);
    EXPECT_EQ((std::vector{at(3), at(4), at(0)}), (std::vector{top - 3, top - 2, top - 1}));
    wolf->addEffect(items[0], EffectPlace::bottom);
    EXPECT_EQ(wolf->indexOf(items[0].get()), 0);
}

TEST_F(FightingTest, hasOneStatusEffectOfAName) {
    setFigure("effect/ice", {{.index = 0, .effectPosition = 10, .directions = {{1, {block(0, 0, 9, 9)}}}}});
    Ref<SkillEffect> first = wolf->playStatusEffect("frozen", "ice");
    EXPECT_EQ(first->parent(), wolf);
    Ref<SkillEffect> missing = wolf->playStatusEffect("faint");
    EXPECT_EQ(missing->iId, "faint");
    // Same name, other figure: the new effect replaces the old one. The name is the key, which is
    // why the effect called faint stays.
    Ref<SkillEffect> second = wolf->playStatusEffect("frozen", "faint");
    EXPECT_FALSE(first->parent());
    wolf->terminateStatusEffect("frozen");
    EXPECT_FALSE(second->parent());
    EXPECT_TRUE(missing->parent());

    // One that has ended by itself and serves somebody else is not the wolf's any more.
    Ref<SkillEffect> brief = wolf->playStatusEffect("frozen", "ice", 40);
    test.frames(2);
    ASSERT_FALSE(brief->parent());
    EXPECT_EQ(bear->playStatusEffect("frozen", "ice"), brief);
    wolf->terminateStatusEffect("frozen");
    EXPECT_EQ(brief->parent(), bear);
    bear->dispose();
    EXPECT_FALSE(brief->parent());
    EXPECT_EQ(bear->playStatusEffect("frozen", "ice"), nullptr);
}
