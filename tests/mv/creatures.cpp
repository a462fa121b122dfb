/*
 * Checks how the figures of the world follow the server's records and messages: their clothes,
 * attributes, titles, companions and remains. Each test adds things near the player with records
 * made by the fixture, changes them through the world or setAttrValue, and looks at the display
 * layers, the links between things and the flags in MainUpdates. Those flags are static and shared
 * by all, so they are set to zero before each check. Links are made by index, each kind of thing
 * counting its own.
 */
#include <gtest/gtest.h>

#include "game/jta/AniDef.h"
#include "game/world/JtBitmap.h"
#include "game/world/addin/Label.h"
#include "mv/AttrCode.h"
#include "mv/MyPVTest.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/Corpse.h"
#include "mv/thing/Mount.h"
#include "mv/thing/MountSprite.h"
#include "mv/thing/Pet.h"
#include "mv/thing/SceneItem.h"
#include "mv/thing/TianShen.h"
#include "support/Journey.h"
#include "support/describe.h"

using namespace test;
using namespace stage;
using mv::Critter;
using mv::MainUpdates;

namespace {

struct Creatures : testing::Test {
    Journey journey;
    // Has to be declared after journey, from which it is taken.
    mv::World& world = journey.world();

    void SetUp() override { journey.enter("s1"); }

    // A record near the player.
    Ref<Record> record(const char* key, const std::string& name, int index,
                       std::initializer_list<std::pair<std::string_view, Value>> more = {}) {
        const game::Cell here = journey.me().pathPosition();
        auto made = makeRecord({{key, name}, {"ind", index}, {"pos_x", here.x + 1}, {"pos_y", here.y + 1}});
        // Set last, so these fields win over the ones above.
        for (const auto& [field, value] : more) made->set(field, value);
        return made;
    }
    Critter* addUser(const std::string& id, int index,
                     std::initializer_list<std::pair<std::string_view, Value>> more = {}) {
        auto user = record("id", id, index, {{"faction", 2}, {"sex", 1}, {"name", id}});
        for (const auto& [field, value] : more) user->set(field, value);
        return static_cast<Critter*>(world.addUser(user));
    }
    Critter* addNPC(const std::string& id, int index,
                    std::initializer_list<std::pair<std::string_view, Value>> more = {}) {
        return static_cast<Critter*>(world.addNPC(record("rid", id, index, more)));
    }
};

// A layer without a definition shows nothing and gives a dash.
std::string shown(const game::JtBitmap& layer) { return layer.def() ? layer.def()->id : "-"; }

}  // namespace

TEST_F(Creatures, wearWhatTheirRecordSays) {
    Critter* user = addUser("someone", 7);
    struct Case {
        const char* worn;
        int duty;
        const char *body, *weapon;
    };
    // The pieces i1007 and i1008 cover the ordinary clothes whatever their place in the list: i12
    // comes after i1007 and still is not seen. Pieces without a picture of their own leave the
    // plain body.
    const Case cases[] = {{"i11@1", 0, "user/yf_1_21", "-"},
                          {"i12@1 i2@1", 0, "user/yf_2_21", "user/wq_2_21"},
                          {"i1007@1 i12@1", 2, "user/yf_8_21", "-"},
                          {"i1008@1 i1@1", 1, "user/yf_9_21", "user/wq_1_21"},
                          {"i31@1 unknown@1", 0, "user/u21", "-"}};
    for (const Case& each : cases) {
        // A new list for each case, so nothing stays on from the one before.
        auto equips = make<List>();
        std::stringstream items(each.worn);
        for (std::string item; items >> item;) equips->add(makeRecord({{"rid", item}}));
        user->data()->set("equips", equips);
        user->data()->set("nduty", each.duty);
        user->updateEquips();
        EXPECT_EQ(shown(*user->iAnimation), each.body) << each.worn;
        EXPECT_EQ(shown(*user->iWeaponAnimation), each.weapon) << each.worn;
    }
    user->takeOnEquip("i12@2");
    user->takeOnEquip("i1008@2");
    EXPECT_EQ(shown(*user->iAnimation), "user/yf_9_21");
    // The ordinary clothes were kept below and come to light again.
    user->takeOffEquip("i1008@2");
    EXPECT_EQ(shown(*user->iAnimation), "user/yf_2_21");

    // What was worn before is sometimes taken off after the next piece has been put on.
    user->takeOnEquip("i11@3");
    // Taking off i12 must not undress the body, which has belonged to i11 since the line before.
    user->takeOffEquip("i12@2");
    EXPECT_EQ(shown(*user->iAnimation), "user/yf_1_21");

    // The message of a single newcomer leaves the figure empty when it is the usual one.
    const Critter* usual = addNPC("r103@1", 901);
    EXPECT_EQ(shown(*addNPC("r103@2", 902, {{"src", ""}})->iAnimation), shown(*usual->iAnimation));
}

TEST_F(Creatures, takeTheServersAttributes) {
    Critter& me = journey.me();
    // The player's flag must be exactly the expected one, so a change that also announces
    // something else fails. A code that nobody knows, such as 200, announces nothing.
    auto shows = [](int code, int value, int expected, Critter& critter) {
        MainUpdates::updatePlayerFlag = MainUpdates::updatePetFlag = 0;
        critter.setAttrValue(code, value);
        return MainUpdates::updatePlayerFlag == expected;
    };
    EXPECT_TRUE(shows(mv::ATTR_HP, 50, MainUpdates::UPDATE_HP, me));
    EXPECT_TRUE(shows(mv::ATTR_XQ, 5, MainUpdates::UPDATE_XQ, me));
    EXPECT_TRUE(shows(mv::ATTR_NU_QI, 6, MainUpdates::UPDATE_NUQI, me));
    EXPECT_TRUE(shows(mv::ATTR_KILL, 1, MainUpdates::UPDATE_STATUS, me));
    EXPECT_TRUE(shows(200, 1, 0, me));
    me.data()->set("exp", 70);
    EXPECT_TRUE(shows(mv::ATTR_LVL, 9, MainUpdates::UPDATE_LVL, me));
    EXPECT_EQ(journey.player().level(), 9);
    // The 70 set above are gone: a new level starts without experience.
    EXPECT_EQ(me.data()->integer("exp"), 0);
    EXPECT_EQ(me.data()->integer("pk"), 1);

    // Only the player's own interval counts for his fights.
    Critter* monster = addNPC("r101@x", 800, {{"kill", 4}});
    EXPECT_TRUE(monster->warrior());
    // The record brought no name, so it comes from the definition of the monster.
    EXPECT_EQ(monster->data()->str("name"), "赤尾狐");
    monster->setAttrValue(mv::ATTR_ATTACK_INTERVAL, 5);
    monster->setAttrValue(mv::ATTR_KILL, 0);
    // With its kill value at 0 it is no target any more.
    EXPECT_FALSE(journey.player().canAttack(monster));

    me.setAttrValue(mv::ATTR_FAINT, 1);
    EXPECT_TRUE(me.isDingShen());
    me.setAttrValue(mv::ATTR_FAINT, 0);
    EXPECT_FALSE(me.isDingShen());
    me.setAttrValue(mv::ATTR_AIR, 1);
    // In the air means in another environment, not merely higher up.
    EXPECT_EQ(me.env(), world.skyEnv());
    me.setAttrValue(mv::ATTR_AIR, 0);
    EXPECT_EQ(me.env(), world.mainEnv());

    // Others' hits neither show nor hurt; the player's do.
    Critter* other = addUser("other", 7);
    // Code and value by turns: five points of health lost.
    const Value hit = makeList({int(mv::ATTR_HP_CHANGE), -5});
    monster->attacked(other, other, monster, {}, {}, hit);
    EXPECT_FALSE(monster->hurted());
    monster->attacked(&me, &me, monster, {}, {}, hit);
    EXPECT_TRUE(monster->hurted());
}

TEST_F(Creatures, keepNothingOfAStealthyLife) {
    Critter* last = addNPC("r103@1", 901);
    last->setAttrValue(mv::ATTR_STEALTH, 1);
    // Stealth is kept on the parent of the animation, which outlives the thing in the pool.
    EXPECT_LT(last->iAnimation->parent()->alpha(), 1);
    world.removeThing(last);
    Critter* next = addNPC("r103@2", 902);
    // With another object the check below would prove nothing.
    ASSERT_EQ(next, last) << "from the pool";
    EXPECT_EQ(next->iAnimation->parent()->alpha(), 1);
}

TEST_F(Creatures, titlesTellTheTraitsOfMonsters) {
    // Bits 0 and 2 are set, so two traits are named with a star between them.
    Critter* monster = addNPC("r102@x", 800, {{"sxs", 0b101}});
    EXPECT_EQ(monster->data()->str("title"), "[color=#00FF99]迅捷[/color]*[color=#FF9999]魅惑[/color]");
    monster->data()->set("sxs", 1 << 12);
    // Changing the record alone does nothing to the title. Bit 12 stands for no trait, so the
    // title becomes empty and does not keep the old text.
    monster->handleSxs();
    EXPECT_EQ(monster->data()->str("title"), "");
}

TEST_F(Creatures, areLinkedToTheirCompanionsFromBothSides) {
    // Whoever comes second finds the other.
    auto* early = static_cast<mv::Pet*>(world.addPet(record("rid", "p1@a", 70, {{"owner", 7}, {"status", 2}})));
    EXPECT_FALSE(early->owner());
    // The pet is already there and names owner 7. Adding that user ties both ends at once.
    Critter* user = addUser("rider", 7, {{"pet", 70}});
    EXPECT_EQ(user->pet(), early);
    EXPECT_EQ(early->owner(), user);
    auto* late = static_cast<mv::Pet*>(world.addPet(record("rid", "p1@b", 71, {{"owner", 7}})));
    // A user has one pet, so the newcomer pushes out the earlier one, which must lose its owner as
    // well.
    EXPECT_EQ(user->pet(), late);
    EXPECT_FALSE(early->owner());

    // Index 70 is also that of the first pet, which does not matter as mounts are counted apart.
    auto* deer = static_cast<mv::Mount*>(world.addMount(record("rid", "m1@a", 70, {{"owner", 7}})));
    ASSERT_TRUE(user->mountSprite());
    EXPECT_EQ(user->mountSprite()->ridingAction(), game::AniDef::RIDE_STAND);
    deer->setAttrValue(mv::ATTR_AIR, 1);
    // The rider goes up with the mount, and comes down when it is removed.
    EXPECT_EQ(user->env(), world.skyEnv());
    world.removeThing(deer);
    EXPECT_FALSE(user->mount() || user->mountSprite());
    EXPECT_EQ(user->env(), world.mainEnv());
    world.addMount(record("rid", "m2@a", 70, {{"owner", 7}}));
    EXPECT_TRUE(user->mountSprite()->hasWing());

    world.addGod(record("rid", "g1@a", 70, {{"owner", 7}}));
    EXPECT_TRUE(user->tianShenSprite());
    world.removeThing(user);
    // The pet stays in the world but must not keep pointing to a user who is gone.
    EXPECT_FALSE(late->owner());
    EXPECT_TRUE(journey.until([&] { return true; }));
}

TEST_F(Creatures, getOffAtTheLandingWhenTheirMountGoesDuringALeap) {
    Critter& me = journey.me();
    // Owner 1 is the player himself.
    auto* deer = static_cast<mv::Mount*>(world.addMount(record("rid", "m1@a", 70, {{"owner", 1}, {"tmp", 2}})));
    ASSERT_TRUE(me.mountSprite());
    const game::Cell goal{me.pathPosition().x + 6, me.pathPosition().y};
    world.moveCritter(&me, 4, {goal});
    ASSERT_TRUE(me.fastMoving());
    world.removeThing(deer);
    // The link is cut at once, but the sprite that carries him has to last until he lands.
    EXPECT_FALSE(me.mount());
    EXPECT_TRUE(me.mountSprite()) << "still in the air";
    // Cleared after the removal, so that only the landing can set it again.
    MainUpdates::updateMountFlag = 0;
    EXPECT_TRUE(journey.until([&] { return !me.fastMoving() && !me.mountSprite(); }));
    EXPECT_EQ(me.pathPosition(), goal);
    EXPECT_EQ(MainUpdates::updateMountFlag, MainUpdates::UPDATE_STATUS);
}

TEST_F(Creatures, leaveWhatTheyDropWhenTheyAreGone) {
    Critter* tiger = addNPC("r18@x", 800, {{"kill", 4}});
    // Only what is seen dying makes its remains wait.
    ASSERT_TRUE(tiger->inView());
    // The field ln holds the index of whoever dropped the item. Tiger 800 is still there, so the
    // fang stays hidden; nobody has index 999, so the next item shows at once.
    auto* fang = world.addSceneItem(record("rid", "i53@x", 5, {{"ln", 800}}));
    EXPECT_FALSE(fang->display());
    EXPECT_TRUE(world.addSceneItem(record("rid", "i31@x", 6, {{"ln", 999}}))->display());
    // The corpse finds its tiger by org_rid and starts its dying, and stays out of sight
    // meanwhile.
    auto* body = world.addCorpse(record("rid", "r18@corpse", 7, {{"org_rid", "r18@x"}, {"viw", 2}}));
    ASSERT_TRUE(body);
    EXPECT_FALSE(body->display());
    EXPECT_TRUE(tiger->dying());
    // Read before the tiger is disposed of, to compare with the place of the corpse.
    const game::Cell cell = tiger->pathPosition();
    EXPECT_TRUE(journey.until([&] { return tiger->disposed(); }));
    EXPECT_TRUE(body->display());
    EXPECT_EQ(body->pathPosition(), cell);
    // The list of things that waited for the end must not be left in the record.
    EXPECT_FALSE(tiger->data()->has("corpse_items"));

    // Neither of the two names anyone who is in the world, and addCorpse gives back null.
    EXPECT_FALSE(world.addCorpse(record("rid", "r101@corpse", 8, {{"org_rid", "r101@y"}})));
    EXPECT_FALSE(world.addCorpse(record("rid", "u@corpse", 9, {{"org_rid", "someone"}, {"corpse_type", 1}})));
}
