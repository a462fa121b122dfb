/*
 * Plays visual effects on a running Journey and checks what they leave behind. Before each test
 * the hero enters s2 and is awaited until ready. A test then starts an effect, lets game time pass
 * with advance() or until(), and reads the outcome from the hero's position and height, from
 * entries in his data, or from the number of children of the world, a panel or the game. Counts
 * taken before and after an effect show that it also removes itself.
 */
#include <gtest/gtest.h>

#include "game/Timers.h"
#include "game/world/Env.h"
#include "mv/AttrCode.h"
#include "mv/effect/BaoWuPin.h"
#include "mv/effect/ObtainEffect.h"
#include "mv/effect/PassionTextEffect.h"
#include "mv/effect/PopTextEffect.h"
#include "mv/effect/QingGong.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using mv::Critter;
using mv::QingGong;

namespace {

struct EffectsTest : testing::Test {
    Journey journey;
    Critter& hero() { return journey.me(); }

    void SetUp() override {
        journey.enter("s2");
        journey.until([&] { return hero().ready(); });
    }
    // Counts from the cell where the hero stands at the moment of the call, so goals have to be
    // worked out before a leap moves him.
    game::Cell away(int x, int y) {
        const game::Cell here = hero().pathPosition();
        return {here.x + x, here.y + y};
    }
};

}  // namespace

TEST_F(EffectsTest, aLeapRisesAndLandsOnItsCell) {
    const game::Cell goal = away(8, 0);
    QingGong::play(hero(), goal);
    // The server position jumps to the goal at once, before any frame has run; the path position
    // is checked only after the landing.
    EXPECT_EQ(hero().serverPosition(), goal);
    int highest = 0;
    // The condition doubles as a probe: each time it is asked it keeps the greatest height so far,
    // and the wait ends when the fast movement does.
    EXPECT_TRUE(journey.until([&] {
        highest = std::max(highest, hero().distFromGround());
        return !hero().fastMoving();
    }));
    EXPECT_GT(highest, 50);
    EXPECT_LE(highest, 60);
    EXPECT_EQ(hero().pathPosition(), goal);
    EXPECT_EQ(hero().distFromGround(), 0);
}

TEST_F(EffectsTest, aSecondLeapStartsWhereTheFirstWouldHaveLanded) {
    const game::Cell first = away(8, 0), second = away(8, 6);
    QingGong::play(hero(), first);
    journey.advance(100);
    QingGong::play(hero(), second);
    // The first leap is still under way here. Starting the second one settles it by putting the
    // hero on its goal at once, so the new leap begins at 8, 0 and not somewhere in the air.
    EXPECT_EQ(hero().pathPosition(), first);
    journey.advance(100);
    journey.save("leap");
    journey.advance(2000);
    EXPECT_EQ(hero().pathPosition(), second);

    // A leap onto the cell where he already stands changes only the environment: he ends in the
    // sky above the same cell.
    QingGong::play(hero(), second, journey.world().skyEnv());
    journey.advance(2000);
    EXPECT_TRUE(hero().env()->isSky());
    EXPECT_EQ(hero().pathPosition(), second);
}

TEST_F(EffectsTest, textsStandOverEachOther) {
    // Things of other kinds give a null cast and add 0, so only the pop texts in the world are
    // counted.
    auto shown = [&] {
        int count = 0;
        for (int i = 0; i < journey.world().count(); ++i)
            count += dynamic_cast<mv::PopTextEffect*>(journey.world().at(i)) != nullptr;
        return count;
    };
    // Gives 0, -37, 304, -111 and so on: even i is positive with "G", odd i negative with "R". The
    // 0 is shown too, as the total of 13 below needs all eleven numbers.
    for (int i = 0; i < 11; ++i) mv::PopTextEffect::showNumber(hero(), i % 2 ? -37 * i : 152 * i, i % 2 ? "R" : "G");
    EXPECT_EQ(hero().data()->integer("popText"), 0);
    mv::PopTextEffect::showText(hero(), "生命", 150, "R");
    mv::PopTextEffect::showText(hero(), "没有画过的字");
    // Only showText is counted in popText, the eleven numbers are not. The count falls back to 0
    // once the texts have gone.
    EXPECT_EQ(hero().data()->integer("popText"), 2);
    EXPECT_EQ(shown(), 13);
    journey.advance(300);
    journey.save("numbers");
    journey.advance(900);
    EXPECT_EQ(shown(), 0);
    EXPECT_EQ(hero().data()->integer("popText"), 0);

    auto& other = static_cast<Critter&>(*journey.world().addNPC(makeRecord({{"rid", "r4@1"}, {"ind", 1}})));
    // For this NPC a text adds nothing, while a number, even 0, still appears.
    mv::PopTextEffect::showText(other, "生命", 3);
    EXPECT_EQ(shown(), 0);
    mv::PopTextEffect::showNumber(other, 0);
    EXPECT_EQ(shown(), 1);
}

TEST_F(EffectsTest, oneSitsAndMeditatesUntilItEnds) {
    hero().setAttrValue(mv::ATTR_DA_ZUO, 1);
    // Setting the same value again must not start a second meditation: a single 0 later has to
    // clear the entry, and one more 0 after that finds nothing to end.
    hero().setAttrValue(mv::ATTR_DA_ZUO, 1);
    EXPECT_TRUE(hero().data()->flag("da_zuo_inst"));
    hero().setAttrValue(mv::ATTR_LVL, 5);
    journey.advance(1500);
    journey.save("meditation");
    hero().setAttrValue(mv::ATTR_DA_ZUO, 0);
    EXPECT_FALSE(hero().data()->has("da_zuo_inst"));
    hero().setAttrValue(mv::ATTR_DA_ZUO, 0);
}

TEST_F(EffectsTest, lootFliesToItsPlaces) {
    auto loot = make<List>();
    for (int i = 0; i < 3; ++i) {
        Ref<Record> record = makeRecord({{"rid", "i31@" + std::to_string(i)}, {"ind", 50 + i}});
        record->set("pos_x", away(3 + i, 0).x);
        record->set("pos_y", away(3 + i, 0).y);
        loot->add(record);
        // Only the first two pieces exist in the scene, hidden until the effect shows them. The
        // third is in the loot list alone, so play() also meets an id that has no thing.
        if (i < 2) journey.world().addSceneItem(record)->setDisplay(false);
    }
    game::Thing* item = journey.world().findThing("i31@0");
    // Taken before play(), which moves the item to the hero at once; this is where it has to come
    // back to.
    const Point place{item->x(), item->y()};
    mv::BaoWuPin::play(int(hero().x()), int(hero().y()), loot);
    EXPECT_EQ(item->x(), int(hero().x()));
    EXPECT_TRUE(item->display());
    journey.advance(200);
    // The item flies in an arc: on its way it is higher than its place, which means a smaller y.
    // After 600 in all it lies exactly there again.
    EXPECT_LT(item->y(), place.y);
    journey.advance(400);
    EXPECT_EQ((Point{item->x(), item->y()}), place);
}

TEST_F(EffectsTest, whatIsObtainedFliesToItsButton) {
    struct Screen : mv::MainPort {
        Ref<Container> panel = make<Container>();
        Container* screen() override { return panel.get(); }
    } screen;
    mv::MainPort::set(&screen);
    journey.game->add(screen.panel);
    auto button = make<Container>();
    button->setPosition(1000, 600);
    screen.panel->add(button);
    mv::ObtainEffect::play("i31", {100, 100}, button.get());
    ASSERT_EQ(screen.panel->count(), 2);
    // The button was added first, so the icon is child 1. It removes itself on arrival, so it is
    // read only while the panel still counts two.
    const DisplayObject* icon = screen.panel->at(1);
    journey.advance(400);
    EXPECT_GT(icon->x(), 800);
    journey.advance(600);
    EXPECT_EQ(screen.panel->count(), 1);
    mv::MainPort::set(nullptr);
}

TEST_F(EffectsTest, aShowPlaysOnceOverTheScreen) {
    const int before = journey.game->count();
    mv::PassionTextEffect::show("complete_task");
    // An unknown name adds a child as well, and that one must also go away by itself.
    mv::PassionTextEffect::show("no such show");
    EXPECT_EQ(journey.game->count(), before + 2);
    // The condition never holds, so this simply lets the whole 1500 pass.
    journey.until([&] { return false; }, 1500);
    journey.save("show");
    EXPECT_TRUE(journey.until([&] { return journey.game->count() == before + 1; }, 5000));
    EXPECT_TRUE(journey.until([&] { return journey.game->count() == before; }, 11000));
}
