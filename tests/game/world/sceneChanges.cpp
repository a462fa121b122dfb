/*
 * Throws random orders at a crowded scene and then checks that clearing it leaves nothing behind.
 * BusyScene holds one world for all rounds: enter() fills it anew, and act() gives one order to
 * one creature or to the raft. Because the world and its objects live on from round to round,
 * whatever a round fails to clean up can also disturb the ones after it. The generator has a fixed
 * seed, so a failure can be run again.
 */
#include <gtest/gtest.h>

#include <random>

#include "game/world/effect/HitBack.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FloatingSceneBase.h"
#include "game/world/thing/MountSpriteBase.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

struct Raft : FloatingSceneBase {
    Ref<IMap> createMap() override {
        auto map = make<PlainMap>();
        map->rows = GridRows(8, "........");
        map->basePoint = {4, 4};
        return map;
    }
};

// A scene in which much goes on at once, in an order that is always the same.
struct BusyScene {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    std::mt19937 chance{7};
    std::vector<CritterBase*> people;
    Raft* raft = nullptr;

    BusyScene() {
        SkillEffect::cfg_effectPath = "";
        // One figure serves the creatures, their mounts and the status effect, as a name like
        // "wolf@3" is cut at the @ to find it.
        setFigure("wolf", {{.index = 0, .directions = {{5, std::vector<jta::Frame>(6, block(-20, -40, 40, 45))}}}});
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
    }
    int any(int count) { return static_cast<int>(chance() % count); }
    // Cells from 20 to 39 both ways. The braces see to it that x is drawn before y.
    Cell anywhere() { return {20 + any(20), 20 + any(20)}; }
    CritterBase* anyone() { return people[any(people.size())]; }

    void enter() {
        world->enterScene("scene", "maps/a");
        // The raft comes first, since the creatures on board need its layer.
        raft = world->addThing<Raft>("raft", "raft", 9, 3, anywhere(), {}, any(2) ? world->skyEnv() : nullptr);
        people.clear();
        for (int i = 0; i < 12; ++i) {
            // Creatures 0, 4 and 8 start on the raft, with cells from 0 to 7 that count on its
            // deck of 8 x 8.
            bool aboard = i % 4 == 0;
            people.push_back(world->addThing<CritterBase>("wolf@" + std::to_string(i), "", 1, i,
                                                          aboard ? Cell{any(8), any(8)} : anywhere(), {},
                                                          aboard ? raft->childEnv() : nullptr));
        }
        world->setPlayer(anyone());
    }
    void act() {
        CritterBase* one = anyone();
        // An earlier order may have ended this one. It stays in the list all the same, for the
        // checks after the scene.
        if (one->disposed()) return;
        CritterBase* other = anyone();
        switch (any(13)) {
            case 0:
                return one->moveTo(anywhere());
            case 1:
                return HitBack::prepare(*one, anywhere());
            case 2:
                return one->attacked(other, other, one, {}, {}, {});
            case 3:
                return static_cast<void>(one->playStatusEffect("wolf"));
            case 4:
                return other->disposed() ? void() : one->moveToObject(other, ActionType(any(6)));
            case 5:
                return one->die(any(2));
            case 6:
                return one->shiftTo(any(2) ? world->skyEnv() : world->mainEnv(), anywhere());
            case 7:
                return static_cast<void>(one->addMountSprite<MountSpriteBase>("wolf", 0, true, 1.5));
            case 8:
                return raft->disposed() ? void() : raft->addWalkSteps({anywhere()});
            case 9:
                return raft->disposed() ? void() : raft->shiftTo(any(2) ? world->skyEnv() : world->mainEnv());
            case 10:
                return one->addWalkSteps({anywhere(), anywhere()});
            case 11:
                return one->setIconized(any(2));
            default:
                // Reached by 12 alone, one order in 13. Of these one in 20 ends the raft, with
                // whoever is on board; the others press a direction from 1 to 8 or, with 0,
                // release it.
                return any(20) ? world->setKeyboardMoveRequest(any(9)) : raft->dispose();
        }
    }
};

}  // namespace

TEST(SceneChangesTest, nothingIsLeftOfABusyScene) {
    BusyScene scene;
    WorldBase& world = *scene.world;
    for (int round = 0; round < 40; ++round) {
        scene.enter();
        for (int i = 0; i < 40; ++i) {
            scene.act();
            // Little time passes between two orders, so many of them meet a creature still busy
            // with an earlier one.
            scene.test.advance(30);
        }
        // This map does not arrive, so nothing new comes in while the frames run out what was
        // still under way.
        world.enterScene("empty", "later");
        scene.test.frames(3);
        ASSERT_TRUE(world.things().empty());
        // The bottom layer is the one child that stays.
        ASSERT_EQ(world.mainEnv()->count(), 1);
        ASSERT_EQ(world.skyEnv()->count(), 1);
        for (CritterBase* one : scene.people) {
            ASSERT_TRUE(one->disposed() && !one->parent()) << one->name() << " in round " << round;
            // Movement is checked apart, as a creature that still held a target would carry it
            // into its next life.
            ASSERT_TRUE(!one->fastMoving() && !one->movingTarget()) << one->name() << " in round " << round;
        }
        for (const auto& row : world.mainEnv()->pathInfo()->pathData())
            for (const PathValue& cell : row) ASSERT_TRUE(cell.env == 0 && cell.value == 0);
    }
}
