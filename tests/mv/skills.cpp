/*
 * Runs the cool-downs of skills and items and the choice of the next skill against a few
 * definitions decoded from JSON. The fixture is itself the MainPort, so each notice of progress
 * lands in one string, where order and repeats can be compared. Time moves by frames and advance()
 * alone.
 */
#include <gtest/gtest.h>

#include "core/Defs.h"
#include "game/Timers.h"
#include "game/json/JSONrev.h"
#include "mv/SkillCD.h"
#include "mv/SkillSet.h"
#include "mv/ports/MainPort.h"
#include "support/TestStage.h"

using namespace test;
using namespace stage;
using mv::SkillCD;

namespace {

struct Skills : testing::Test, mv::MainPort {
    TestStage test{100, 100};
    std::string told;

    void SetUp() override {
        MainPort::set(this);
        core::Defs::addAll(*game::JSONrev::decode(R"({
            "skill": {"k1": {"tricks": [{"id": 1, "cool_time": 5, "dep_item": "i9"}]},
                      "k2": {"tricks": [{"id": 1}, {"id": 2}, {"id": 3}]}, "k3": {"type": 4}},
            "item": {"i1": {"cool_time": 1}, "i2": {}}})")
                                .record());
        core::Defs::init();
    }
    void TearDown() override { MainPort::set(nullptr); }
    void notifyCooling(const std::string& id, int percent) override {
        told += id + ":" + std::to_string(percent) + " ";
    }
};

}  // namespace

TEST_F(Skills, coolDownTickByTick) {
    SkillCD& cooldowns = SkillCD::inst();
    cooldowns.coolDown("k1.1");
    EXPECT_EQ(told, "i9:0 k1.1:0 ");
    test.frames(2);
    EXPECT_EQ(told, "i9:0 k1.1:0 i9:0 k1.1:0 i9:1 k1.1:1 ");
    // With the two before, 120 frames have passed and progress is 99; the 121st ends the cool-down
    // of the skill and its item together.
    test.frames(118);
    EXPECT_FALSE(cooldowns.canUse("k1.1"));
    EXPECT_EQ(cooldowns.getCdProgress("i9"), 99);
    test.frames();
    EXPECT_TRUE(cooldowns.canUse("k1.1") && cooldowns.canUse("i9"));
    EXPECT_TRUE(told.ends_with("i9:100 k1.1:100 "));

    cooldowns.coolDown("i2");
    EXPECT_TRUE(cooldowns.canUse("i2"));
    cooldowns.coolDown("i2", 1);
    cooldowns.coolDownYao();
    test.frames(25);
    EXPECT_TRUE(cooldowns.canUse("i2"));
    cooldowns.coolDownYao();
    test.frames(48);
    EXPECT_FALSE(cooldowns.canUseYao());
    test.frames();
    EXPECT_TRUE(cooldowns.canUseYao());
}

TEST_F(Skills, areChosenInTurnWhenTheyCanBeUsed) {
    mv::SkillSet skills;
    auto owner = makeRecord({{"mp", 10}});
    skills.setOwnerData(owner);
    skills.updateAll(game::JSONrev::decode(R"([{"kid": "k2.1", "range": 1, "ct": 2}, {"kid": "k3", "range": 9},
        {"kid": "k2.2", "range": 3, "dep": 10}, {"kid": "k2.3", "range": 5}, "broken"])"));
    auto next = [&](int range = 0, int count = 1) {
        std::string chosen;
        while (count-- > 0) chosen += skills.getTrick(range)->str("id");
        return chosen;
    };
    EXPECT_EQ(next(2), "") << "by hand";
    skills.setManual(false);
    // Range 1 of k2.1 falls short of 2, so k2.2 and k2.3 alternate; k3 isn't chosen in spite of
    // its 9.
    EXPECT_EQ(next(2, 3), "k2.2k2.3k2.2");
    EXPECT_EQ(next(0, 3), "k2.3k2.1k2.2");
    // k2.2 depends on 10 mp, so with 9 it drops out of the turn.
    owner->set("mp", 9);
    EXPECT_EQ(next(2, 2), "k2.3k2.3");
    skills.markFailed("k2.3");
    EXPECT_EQ(next(2), "");
    EXPECT_EQ(next(), "k2.1");
    // Now none is left: k2.1 cools down, k2.2 lacks mp and k2.3 is marked as failed, until a
    // minute has passed.
    SkillCD::inst().coolDown("k2.1", skills.getCdOf("k2.1"));
    EXPECT_EQ(next(), "");
    test.advance(60001);
    EXPECT_EQ(next(2), "k2.3");
}
