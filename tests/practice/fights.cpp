// How fights go: with what one wears at his level, they are neither walks nor walls.
#include <gtest/gtest.h>

#include "mv/thing/Pet.h"
#include "practice/server/Character.h"
#include "practice/server/Companions.h"
#include "practice/server/Strength.h"
#include "stage/loop/Clock.h"
#include "support/Journey.h"
#include "support/Seen.h"

using namespace stage;
using core::CsKeys;

namespace {

// One fight to measure: who he is and what he wears, where he goes and whom he meets there.
struct Fight {
    int level;
    const char *scene, *monster;
    std::initializer_list<const char*> clothes;
    int faction = 1;
};

// A newcomer, or what has become of him.
struct Fights : testing::Test {
    test::Journey journey;
    // Refers into the journey's servers, so it has to stay below the journey, which is made first
    // and destroyed last.
    practice::Land& land = *journey.servers->land;

    // Looked up at every call, because become() makes the land drop the visitor; a kept reference
    // would not outlast that.
    practice::Visitor& me() { return *land.visitor("u1"); }

    // Sets level, faction and clothes and takes away what was learnt and all companions, so that
    // only the equipment counts. Call it before visit(), since it ends by leaving the land.
    void become(int level, std::initializer_list<const char*> clothes, int faction = 1) {
        practice::Role& role = journey.role();
        role.level = level;
        role.faction = faction;
        for (const char* learnt : {"skillbook", "settings", "fmy"}) role.state->remove(learnt);
        auto worn = make<List>();
        for (const std::string id : clothes) worn->add(makeRecord({{"rid", id + "@u1"}, {"count", 1}}));
        role.state->set("worn", worn);
        practice::characterOf(role).set("jj_lvl", 0);
        for (const practice::CompanionKind& kind : practice::companionKinds) land.accompany(role, kind, "");
        land.leave(role);  // who comes anew is in full health
    }
    // Finds the first monster of this kind in the visitor's scene, so he must be there already.
    // The @ in the comparison keeps r10 from matching r101.
    practice::Monster& near(const std::string& id) {
        land.summon(me().scene);
        for (const char* all : {"ns", "later"})
            if (const List* monsters = land.places(me().scene)[all].list())
                for (const Value& one : *monsters)
                    if (const std::string name = one["rid"].str(); name.starts_with(id + "@"))
                        return *land.monster(name);
        throw Error("there is no " + id);
    }
    void measure(const Fight& one);
};

}  // namespace

// A fight as it goes by itself, and what it costs.
void Fights::measure(const Fight& one) {
    SCOPED_TRACE(one.monster);
    become(one.level, one.clothes, one.faction);
    journey.visit(one.scene);
    practice::Monster& monster = near(one.monster);
    const double health = me().maxHp;
    double lost = 0, before = health;
    game::Cell beside = monster.cell;
    // Looks three cells away on four sides. The last free one wins; if all are blocked, he starts
    // on the monster's own cell.
    for (const auto& [x, y] : {std::pair(3, 0), {-3, 0}, {0, 3}, {0, -3}})
        if (const game::Cell cell{monster.cell.x + x, monster.cell.y + y}; !land.grid(one.scene).isBlock(cell))
            beside = cell;
    me().cell = beside;
    // The servers and the client each keep a position, and both must agree before he clicks.
    journey.me().setPathPosition(beside);
    journey.until([&] { return journey.world().findThing(monster.name); });
    const auto engage = [&] {  // who has just appeared can't be fought yet
        journey.player().clickObject(journey.world().findThing(monster.name));
        return journey.until([&] { return !monster.enemy.empty(); }, 3000);
    };
    // Up to eight tries, each waiting at most 3000 for the monster to take an enemy.
    for (int tries = 0; tries < 8 && !engage();) ++tries;
    const double start = Clock::running();
    const bool won = journey.until(
        [&] {
            // Adds up losses only. Health that comes back is not subtracted, so the sum can pass
            // his full health.
            if (me().hp < before) lost += before - me().hp;
            if (me().hp < health * .3) me().hp = int(health);  // drinks as much as it takes
            // Taken after the drink, so the refill is not mistaken for a change by the monster.
            before = me().hp;
            return !monster.alive();
        },
        200000);
    // Milliseconds become seconds, and the loss a percentage of full health: 600 lost out of 500
    // make 120.
    const double seconds = (Clock::running() - start) / 1000, part = 100 * lost / health;
    ASSERT_TRUE(won);
    const bool boss = practice::isBoss(one.monster);
    EXPECT_TRUE(boss ? seconds > 20 && seconds < 80 : seconds > 3 && seconds < 20) << seconds;
    // A boss must cost at least 70 percent, monsters below level 7 only 5 and the rest 20. The
    // upper limit is 250 for a boss, which takes several refills, and 80 otherwise.
    const double least = boss ? 70 : monster.level < 7 ? 5 : 20;
    EXPECT_TRUE(part > least && part < (boss ? 250 : 80)) << part << "% of his health in " << seconds << " s";
}

TEST_F(Fights, TakeTheirTimeAndCostHealth) {
    for (const Fight& one : {Fight{1, "s2", "r101", {"i25", "i124"}}, Fight{5, "s2", "r102", {"i211", "i241", "i13"}},
                             Fight{5, "s2", "r103", {"i211", "i241", "i13"}},
                             Fight{10, "s2", "r104", {"i212", "i242", "i13", "i14", "i15", "i16"}},
                             Fight{12, "s2", "r18", {"i212", "i242", "i13", "i14", "i15", "i16", "i17"}},
                             Fight{17, "s16", "r208", {"i21", "i243", "i13", "i14", "i15", "i16", "i17", "i18", "i19"}},
                             Fight{20, "s98", "r19", {"i2", "i12", "i13", "i14", "i15", "i16", "i17", "i18", "i19"}}})
        measure(one);
}

TEST_F(Fights, AreNoWalksForMagesEither) {
    constexpr int mage = 3;
    for (const Fight& one : {Fight{5, "s2", "r103", {"i231", "i241", "i13"}, mage},
                             Fight{9, "s2", "r104", {"i231", "i241", "i13", "i14", "i15"}, mage}})
        measure(one);
}

TEST_F(Fights, WallsStopBlows) {
    become(5, {"i211"});
    journey.visit("s17");
    const game::PathInfo& grid = land.grid("s17");
    // Searches row by row for a cell that stops skills between two that let them through. It
    // starts at x 1 because the left neighbour is needed.
    const auto findWall = [&]() -> game::Cell {
        for (game::Cell cell; cell.y < grid.pathHeight(); ++cell.y)
            for (cell.x = 1; cell.x < grid.pathWidth(); ++cell.x)
                if (grid.isSkillThrough({cell.x - 1, cell.y}) && !grid.isSkillThrough(cell) &&
                    grid.isSkillThrough({cell.x + 1, cell.y}))
                    return cell;
        throw Error("there is no wall");
    };
    const game::Cell wall = findWall();
    practice::Monster& monster = near("r105");
    // Both stand right beside the wall, two cells apart, so distance is no reason for the refusal.
    me().cell = {wall.x - 1, wall.y};
    monster.cell = {wall.x + 1, wall.y};
    journey.player().sendAttack("k4.1", journey.world().findThing(monster.name)->critter());
    EXPECT_TRUE(journey.until([&] { return !journey.chat.empty(); }));
    EXPECT_EQ(journey.chat.back(), "目标被挡住了");
    EXPECT_EQ(monster.hp, monster.maxHp);
}

// Who comes along meanwhile waits for the end, too, and then stands beside him.
TEST_F(Fights, RestWhileSomebodyTalks) {
    journey.visit("s2");
    practice::Monster& wolf = near("r103");
    // Puts him two cells from the wolf with health to spare, makes him its enemy and tells whether
    // a blow falls within 8000.
    const auto bites = [&] {
        me().cell = {wolf.cell.x + 2, wolf.cell.y};
        journey.me().setPathPosition(me().cell);
        me().hp = 1000;
        wolf.hp = wolf.maxHp;  // the god fights, too
        wolf.enemy = "u1";
        const int blows = wolf.blows;
        return journey.until([&] { return wolf.blows > blows; }, 8000);
    };
    land.accompany(journey.role(), practice::pets, "");
    ASSERT_TRUE(journey.until([&] { return !journey.player().pet(); }));
    // The wolf has to bite before the talk; otherwise its silence during the talk would prove
    // nothing.
    ASSERT_TRUE(bites());
    journey.servers->talk("u1", makeRecord({{"tp", 1}, {"ws", makeList({makeRecord({{"cmt", "……"}})})}}));
    land.accompany(journey.role(), practice::pets, "p1");
    // The pet was given during the talk, so both must hold back: the wolf its blows and the pet
    // its arrival.
    EXPECT_FALSE(bites());
    EXPECT_FALSE(journey.player().pet());
    const game::Cell here = me().cell;
    // Walking on ends the talk, and only then does the pet appear.
    journey.player().clickPoint({here.x + 2, here.y});
    ASSERT_TRUE(journey.until([&] { return journey.player().pet(); }));
    EXPECT_GT(game::PathInfo::getPathDistance(journey.player().pet()->pathPosition(), me().cell), 2);
    EXPECT_TRUE(bites());
}

TEST_F(Fights, BossesThrowBackWhoStaysNearAfterTheirCry) {
    become(12, {"i212", "i242"});
    journey.visit("s2");
    practice::Monster& tiger = near("r18");
    const auto standAt = [&](int cells) {
        me().cell = {tiger.cell.x + cells, tiger.cell.y};
        journey.me().setPathPosition(me().cell);
    };
    standAt(2);
    tiger.enemy = "u1";
    // gathers stays set from the cry until the blow, which is the time he has to get away.
    ASSERT_TRUE(journey.until([&] { return tiger.gathers; }));
    EXPECT_TRUE(journey.until([&] { return test::textsIn(&journey.world()).find("虎啸") != std::string::npos; }))
        << "in a speech bubble";
    const int health = me().hp;
    ASSERT_TRUE(journey.until([&] { return !tiger.gathers; }));
    EXPECT_LT(me().hp, health);
    const game::Cell landing = me().cell;
    EXPECT_GT(game::PathInfo::getPathDistance(tiger.cell, landing), 4);
    // The servers choose where he lands, and the client has to move him to the same cell.
    EXPECT_TRUE(journey.until([&] { return journey.me().pathPosition() == landing; }));

    // Who heeds the cry stays whole.
    tiger.nextCry = 0;
    // Both waiting times are cleared so that the next cry comes without delay.
    tiger.nextAct = 0;
    standAt(2);
    ASSERT_TRUE(journey.until([&] { return tiger.gathers; }));
    // Leaves only after the cry has begun, when twelve cells are far enough for the blow to miss.
    standAt(12);
    const int before = me().hp;
    ASSERT_TRUE(journey.until([&] { return !tiger.gathers; }));
    // Not an exact match, since health may have grown back meanwhile.
    EXPECT_GE(me().hp, before);
}
