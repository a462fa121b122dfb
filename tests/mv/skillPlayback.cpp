/*
 * Plays skills between critters and checks when and on whom their hits take effect, and which
 * effects are to be seen. The fixture enters a scene, waits for the player and decodes the
 * animations beforehand, so that the waits in the tests measure the effects and not the loading. A
 * hit made by hitOf names its critter by type and number, goes into play with the skill and
 * changes hp in the critter's record, where isHit reads it. Counting the effects in the layer
 * tells whether something is drawn or left over.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "game/jta/DecodeTask.h"
#include "game/world/AnimationManager.h"
#include "game/world/Env.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/AttrCode.h"
#include "mv/effect/GenericSkill.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using core::Defs;
using mv::Critter;
using mv::GenericSkill;

namespace {

struct SkillPlaybackTest : testing::Test {
    Journey journey;

    void SetUp() override {
        journey.enter("s2");
        journey.until([&] { return journey.me().ready(); });
        decode({"slash", "leaves", "sword", "feather", "fireball", "burst", "thunder", "frost", "splash", "wind", "ice",
                "thunder_strike", "gale_cuts"});
    }
    void decode(std::initializer_list<const char*> effects) {
        auto task = make<game::DecodeTask>();
        for (const char* effect : effects)
            task->add(game::AnimationManager::inst().loadAnimation(std::string("effect/skill/") + effect));
        bool decoded = false;
        task->start({task.get(), "decoded", [&] { decoded = true; }});
        // ASSERT_TRUE leaves just this helper, but gtest does not run a test's body after a fatal
        // failure in SetUp.
        ASSERT_TRUE(journey.until([&] { return decoded; }));
    }
    // So many cells away from the player.
    Critter& monster(const std::string& kind, int index, int x, int y) {
        const game::Cell here = journey.me().pathPosition();
        auto* added = journey.world().addNPC(makeRecord({{"rid", kind + "@" + std::to_string(index)},
                                                         {"ind", index},
                                                         {"pos_x", here.x + x},
                                                         {"pos_y", here.y + y},
                                                         {"hp", 100},
                                                         {"max_hp", 100},
                                                         {"lvl", 1},
                                                         {"kill", 4}}));
        auto& critter = static_cast<Critter&>(*added);
        // The skill that is played next should meet a critter that is ready. Whether the wait
        // succeeded is not checked here.
        journey.until([&] { return critter.ready(); });
        return critter;
    }
    // The attrs are pairs again: a change of -10, then the hp of 90 that is left. Since isHit
    // looks for exactly 90, a critter has to be put back to 100 before it can be seen to be hit
    // again.
    static Value hitOf(const Critter& critter) {
        return makeRecord({{"type", critter.iType},
                           {"ind", critter.iTypedIndex},
                           {"attrs", makeList({int(mv::ATTR_HP_CHANGE), -10, int(mv::ATTR_HP), 90})}});
    }
    static bool isHit(const Critter& critter) { return critter.data()->integer("hp") == 90; }
    // The target is what the skill is aimed at, a critter or a point. Who loses hp is told by hits
    // alone, and the target need not be among them.
    void play(const std::string& skill, Critter& source, const game::SkillBase::Party& target, const Ref<List>& hits) {
        GenericSkill::play(source.env(), &source, source.env(), target, Defs::getDef("trick", skill),
                           makeRecord({{"xg", 1}}), hits);
    }
    // Effects that stand in the layer.
    int effects() {
        const Container& layer = *journey.world().mainEnv();
        int count = 0;
        // The cast gives null for a child of another class, so each child adds 0 or 1.
        for (int i = 0; i < layer.count(); ++i) count += dynamic_cast<game::SkillEffect*>(layer.at(i)) != nullptr;
        return count;
    }
};

}  // namespace

TEST_F(SkillPlaybackTest, everyKindOfEffectCarriesItsHits) {
    Critter &fox = monster("r101", 901, 5, 0), &wolf = monster("r103", 902, 5, -3), &crab = monster("r208", 903, 1, 5);
    for (const char* skill : {"k4.1", "k10.1", "k10.2", "k10.3", "k20.1", "k20.2", "k20.3", "k20.4", "k20.5"}) {
        SCOPED_TRACE(skill);
        // Without this the hits of the skill before would pass for those of this one.
        for (Critter* one : {&fox, &wolf, &crab}) one->data()->set("hp", 100);
        play(skill, journey.me(), &fox, makeList({hitOf(fox), hitOf(wolf), hitOf(crab)}));
        // The call itself must not hit: the hit comes with the effect, some time later.
        EXPECT_FALSE(isHit(fox));
        EXPECT_TRUE(journey.until([&] { return isHit(fox) && isHit(wolf) && isHit(crab); }, 3000));
        journey.advance(200);
        EXPECT_GT(effects(), 0);
        journey.save("skill-" + std::string(skill));
        journey.advance(1500);
        // An effect must take itself out of the layer when it is over, or it would be counted for
        // the next skill.
        EXPECT_EQ(effects(), 0);
    }
}

TEST_F(SkillPlaybackTest, eachIsHitWhenHisOwnMissileArrives) {
    Critter &near = monster("r101", 901, 3, 0), &far = monster("r103", 902, 14, -4);
    // The far one stands first in the list, so a hit given out in the order of the list would
    // reach it too early.
    play("k10.3", journey.me(), &near, makeList({hitOf(far), hitOf(near)}));
    ASSERT_TRUE(journey.until([&] { return isHit(near); }, 3000));
    EXPECT_FALSE(isHit(far));
    EXPECT_TRUE(journey.until([&] { return isHit(far); }, 3000));
}

TEST_F(SkillPlaybackTest, hitsComeWhateverGoesAway) {
    Critter &fox = monster("r101", 901, 8, 0), &archer = monster("r104", 902, 2, 2), &wolf = monster("r103", 903, 9, 2);
    // The archer is an NPC, whose effects this switch can hide. It is static and keeps what
    // another test has set, so it is set here.
    GenericSkill::cfg_hideNPCEffects = false;
    play("k10.2", archer, &wolf, makeList({hitOf(fox)}));
    archer.dispose();  // before its attack fires
    // There is no wait: when the attacker goes before his attack fires, his hits are given out at
    // once.
    EXPECT_TRUE(isHit(fox));

    fox.data()->set("hp", 100);
    play("k10.2", journey.me(), &wolf, makeList({hitOf(fox)}));
    // Here the target goes and the attacker stays. The hit on the fox still comes, though not at
    // once.
    wolf.dispose();
    EXPECT_TRUE(journey.until([&] { return isHit(fox); }, 3000));

    fox.data()->set("hp", 100);
    // The aim is a point 200 beside the fox. The wolf is gone by now but stands first in the list,
    // and its hit must not hold up the one on the fox.
    play("k20.1", journey.me(), Point{fox.x() + 200, fox.y()}, makeList({hitOf(wolf), hitOf(fox)}));
    EXPECT_TRUE(journey.until([&] { return isHit(fox); }, 3000));
}

TEST_F(SkillPlaybackTest, whoTakesTheNumberOfTheDeadIsNotHit) {
    Critter &fox = monster("r101", 901, 8, 0), &wolf = monster("r103", 902, 8, 2);
    play("k10.2", journey.me(), &wolf, makeList({hitOf(fox), hitOf(wolf)}));
    fox.dispose();
    // The hit on the fox names number 901, which now belongs to this newcomer. The wolf's hit
    // comes from the same skill, so once it has landed the newcomer must still have its 100.
    Critter& next = monster("r104", 901, 8, 0);
    EXPECT_TRUE(journey.until([&] { return isHit(wolf); }, 3000));
    EXPECT_FALSE(isHit(next));
}

TEST_F(SkillPlaybackTest, aSceneThatIsLeftKnowsNoHits) {
    Critter& fox = monster("r101", 901, 9, 0);
    // Keeps the record by a reference of its own, as the fox goes with its scene and its hp is
    // read afterwards.
    Ref<Record> foxData = fox.data();
    play("k20.1", journey.me(), &fox, makeList({hitOf(fox)}));
    // The scene has to be left while the effect is under way, so wait until it stands in the
    // layer.
    ASSERT_TRUE(journey.until([&] { return effects() == 1; }, 3000));
    journey.enter("s1");
    journey.advance(2000);
    EXPECT_EQ(foxData->integer("hp"), 100);
    EXPECT_EQ(effects(), 0);
}

TEST_F(SkillPlaybackTest, onlyWantedEffectsAreShown) {
    Critter &fox = monster("r101", 901, 4, 0), &wolf = monster("r103", 902, 5, -3);
    auto* other = static_cast<Critter*>(journey.world().addUser(makeRecord({{"id", "u77"},
                                                                            {"ind", 77},
                                                                            {"faction", 1},
                                                                            {"sex", 1},
                                                                            {"pos_x", fox.pathPosition().x + 2},
                                                                            {"pos_y", fox.pathPosition().y + 2}})));
    other->setIconized(false);
    struct Case {
        Critter* source;
        bool npcHidden, othersHidden, iconized, shown;
    };
    // One switch counts for the wolf and the other for the other player, and the player's own
    // effect is shown with both on. The last row differs from the one before only by the icon: who
    // is shown as one has no effects, even where the switches allow them.
    for (const Case& one : std::initializer_list<Case>{{&journey.me(), true, true, false, true},
                                                       {&wolf, true, true, false, false},
                                                       {&wolf, false, true, false, true},
                                                       {other, false, true, false, false},
                                                       {other, true, false, false, true},
                                                       {other, true, false, true, false}}) {
        SCOPED_TRACE(one.source->name() + (one.iconized ? " as an icon" : ""));
        GenericSkill::cfg_hideNPCEffects = one.npcHidden;
        GenericSkill::cfg_hideOtherPlayerEffects = one.othersHidden;
        one.source->setIconized(one.iconized);
        fox.data()->set("hp", 100);
        play("k20.2", *one.source, &fox, makeList({hitOf(fox)}));
        // The hit must come in each case, whether its effect is shown or hidden.
        ASSERT_TRUE(journey.until([&] { return isHit(fox); }, 3000));
        EXPECT_EQ(effects() > 0, one.shown);
        // Lets the effect run out, or it would be counted in the next case.
        journey.advance(1500);
    }
}
