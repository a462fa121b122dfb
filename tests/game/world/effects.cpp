/*
 * Checks skill effects: how their records are sorted into lists, where an effect is placed and
 * drawn, and when it reports its hit and its end. An effect is taken from a pool by id and then
 * played in one of three ways: at a point, as a missile, or on a holder. The tests set the two
 * callbacks after starting it and count the calls while stepping time. Many expectations rest on
 * frames of 10 x 10 pixels and on a speed that gives the ticks per frame.
 */
#include <gtest/gtest.h>

#include "game/jta/DecodeSupport.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/effect/SkillEffectDef.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Whoever carries an effect.
struct Holder : LiveObject, IEffectPartner {
    // The holder is not put on the stage, so effects on it hear just what a test sends through
    // tell.
    StatusDispatcher listeners;
    int facing = 5, height = 61;
    std::string places;

    void tell(StatusType code) { listeners.dispatch(*this, code); }
    void turn(int direction) {
        // Set before the listeners are told, because they ask for direction() while being told.
        facing = direction;
        tell(StatusType::DIRECTION_CHANGED);
    }
    int direction() const override { return facing; }
    int bodyHeight() const override { return height; }
    Thing* masterThing() override { return nullptr; }
    void addEffect(const Ref<DisplayObject>& effect, EffectPlace place) override {
        // Logs where the effect asked to be put, so that a test sees the order of the changes and
        // not just the last place.
        places += place == EffectPlace::front ? "front " : place == EffectPlace::back ? "back " : "bottom ";
        add(effect);
    }
    void addStatusListener(StatusType code, const StatusListener& listener) override {
        listeners.addListener(code, listener);
    }
    void removeStatusListener(StatusType code, const DelegateId& listener) override {
        listeners.removeListener(code, listener);
    }
};

struct EffectsTest : testing::Test {
    TestStage test{400, 300};
    Ref<PlainWorld> world = make<PlainWorld>();
    Ref<Holder> holder = make<Holder>();
    int hits = 0, ends = 0;

    void SetUp() override {
        test.stage.add(world);
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
    }
    Env* ground() { return world->mainEnv(); }

    // An animation of 10 x 10 pixels above the ground point, and an effect that shows it.
    void draw(const std::string& id, jta::Action look, int frames = 3) {
        // A look without directions gets direction 1, since the frames below are filled in per
        // direction.
        if (look.directions.empty()) look.directions = {{.index = 1}};
        for (jta::Direction& direction : look.directions)
            direction.frames = std::vector<jta::Frame>(frames, block(-5, -10, 10, 10));
        ActionData* stand = setFigure("effect/" + id, {look})->getAction(0);
        // Decoding is asked for here and waited for below, so a test that plays the effect starts
        // with its frames at hand and its tick counts are exact.
        DecodeSupport::putQueue(stand);
        ASSERT_TRUE(test.until([&] { return stand->ready; }));
    }
    static Ref<SkillEffect> take(const std::string& id) { return Pool::getInstance<SkillEffect>(id); }
    // Called after the effect has been started, so a hit or an end reported during the start
    // itself would not be counted.
    void watch(SkillEffect& effect) {
        effect.iOnHit = {this->world.get(), "hit", [this](SkillEffect&) { ++hits; }};
        effect.iOnEnd = {this->world.get(), "end", [this](SkillEffect&) { ++ends; }};
    }
    int ticksUntilEnd() {
        int ticks = 0;
        // Needs ends to be 0 beforehand, or it returns 0 at once. An effect that does not end
        // gives 100.
        for (; ends == 0 && ticks < 100; ++ticks) test.frames();
        return ticks;
    }
};

std::string ids(const SkillEffectDef::Entries& entries) {
    std::string text;
    for (const auto& entry : entries) text += entry.src + ":" + std::to_string(entry.type) + " ";
    return text;
}

Value effectRecord(const std::string& src, int type, bool custom = false) {
    return makeRecord({{"src", src}, {"type", type}, {"custom", custom}});
}

}  // namespace

TEST_F(EffectsTest, everySkillHasItsLists) {
    // Types 0, 5, 6, 7, 8 and 77 are spread over four lists, with 77 landing among the flying
    // ones. A custom record is listed under the skill's name and its index in the definition:
    // skill/c is the third, so it becomes s1#2.
    SkillEffectDef::setDef(
        "s1", {effectRecord("skill/a", 6, true), effectRecord("skill/b", 0), effectRecord("skill/c", 5, true),
               effectRecord("skill/d", 8), effectRecord("skill/e", 77), effectRecord("skill/f", 7)});
    EXPECT_EQ(ids(SkillEffectDef::fireEffects("s1")), "skill/b:0 ");
    EXPECT_EQ(ids(SkillEffectDef::flyEffects("s1")), "s1#2:5 skill/e:77 ");
    EXPECT_EQ(ids(SkillEffectDef::hitEffects("s1")), "s1#0:6 skill/f:7 ");
    EXPECT_EQ(ids(SkillEffectDef::statusEffects("s1")), "skill/d:8 ");
    EXPECT_EQ(SkillEffectDef::effectClass("s1#2")->str("src"), "skill/c");
    // A record that is not custom keeps its src as its id and has no class of its own.
    EXPECT_FALSE(SkillEffectDef::effectClass("skill/b"));

    // Returns a reference, so the test can also reset the flag and see whether loading is asked
    // for again.
    auto loading = [](const std::string& path) -> bool& {
        return AnimationManager::inst().getAnimation(path)->loading;
    };
    SkillEffectDef::preloadSkillEffects("s1");
    for (const char* name : {"a", "b", "c", "d", "e", "f"}) {
        EXPECT_TRUE(loading(std::string("effect/skill/") + name)) << name;
        loading(std::string("effect/skill/") + name) = false;
    }
    // A second preload of the same skill asks for nothing, so the flag that was reset stays false.
    SkillEffectDef::preloadSkillEffects("s1");
    EXPECT_FALSE(loading("effect/skill/a"));

    // A new definition replaces the old lists completely, also those for which it has no entry.
    SkillEffectDef::setDef("s1", {effectRecord("skill/g", 7)});
    EXPECT_EQ(ids(SkillEffectDef::hitEffects("s1")), "skill/g:7 ");
    EXPECT_TRUE(SkillEffectDef::fireEffects("s1").empty() && SkillEffectDef::flyEffects("s1").empty() &&
                SkillEffectDef::statusEffects("s1").empty());
}

TEST_F(EffectsTest, nobodyWaitsForAnEffectThatCannotBeShown) {
    auto flash = take("missing");
    flash->play(ground(), 100, 100, 60);
    watch(*flash);
    EXPECT_FALSE(flash->parent());
    // With no picture to show, the hit and the end both come with the next tick, so a caller
    // waiting for either goes on.
    test.frames();
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(ends, 1);
    // The effect has gone back to the pool by its end, and the same object is handed out again.
    EXPECT_EQ(take("missing"), flash);
    // It is fetched again with the next play.
    bool& loading = AnimationManager::inst().getAnimation("effect/missing")->loading;
    loading = false;
    flash->play(ground(), 100, 100, 60);
    EXPECT_TRUE(loading);

    // A missile travels unseen.
    auto missile = take("missing too");
    std::vector<double> places;
    missile->playArrow(ground(), 0, 0, {}, ground(), 100, 30);
    watch(*missile);
    for (int tick = 0; tick < 6; ++tick) {
        test.frames();
        places.push_back(missile->x());
    }
    // The first tick leaves it at the start, then it goes 21 to the right per tick. The last step
    // is cut to 16 so that it stops at 100.
    EXPECT_EQ(places, (std::vector<double>{0, 21, 42, 63, 84, 100}));
    EXPECT_EQ(missile->y(), 30);
    // The counters are not reset in this test: the 1 is still that of the flash, and the missile
    // hits a tick after arriving.
    EXPECT_EQ(hits, 1);
    test.frames();
    EXPECT_EQ(hits, 2);
    EXPECT_EQ(ends, 2);

    // Start (7, 8) and offset (1, 2) add up to the target (8, 10), so there is no way to go. It
    // still takes a tick to appear and another to hit.
    missile->playArrow(ground(), 7, 8, {1, 2}, ground(), 8, 10);
    watch(*missile);
    test.frames();
    EXPECT_EQ(missile->x(), 8);
    EXPECT_EQ(hits, 2);
    test.frames();
    EXPECT_EQ(hits, 3);
}

TEST_F(EffectsTest, standsWhereItsAnimationWantsToBe) {
    struct {
        int code, index;
        double y;
    } cases[] = {{0, 3, 0}, {1, 3, -35.5}, {2, 3, -61}, {3, 2, 0}, {4, 3, 0},
                 {7, 3, 0}, {8, 3, -35.5}, {9, 3, -61}, {10, 0, 0}};
    auto reference = make<Container>(), above = make<Container>();
    for (const auto& expected : cases) {
        std::string id = "code" + std::to_string(expected.code);
        draw(id, {.effectPosition = expected.code});
        // Rebuilt for each case, because the expected index counts from the bottom: layer 0, first
        // object 1, reference 2, the one above 3. An effect at 3 lies right over the reference, at
        // 2 right under it, at 0 below everything.
        ground()->clearThings();
        for (const auto& object : {make<Container>(), reference, above}) ground()->add(object);
        auto effect = take(id);
        effect->play(ground(), 100, 100, 61, reference.get());
        // Above the bottom layer and the first object lies the reference.
        EXPECT_EQ(ground()->indexOf(effect.get()), expected.index) << id;
        test.frames();
        // The frames begin 10 above the ground point, so 10 is taken off the expected height.
        // Codes 2 and 9 raise the picture by the full 61.
        EXPECT_EQ(effect->at(0)->y(), expected.y - 10) << id;
        effect->dispose();
        EXPECT_FALSE(effect->parent());
    }
    auto effect = take("code3");
    effect->play(ground(), 100, 100, 61, world.get());  // not of this layer
    // A reference that is not a child of this layer gives no place to go by, so the effect goes on
    // top.
    EXPECT_EQ(ground()->indexOf(effect.get()), ground()->count() - 1);
}

TEST_F(EffectsTest, hitsAtItsFireFrameAndEndsWithItsAnimation) {
    // At two ticks per frame the third frame begins in tick 5, where the hit comes. The four
    // frames are over in tick 8, three ticks later.
    draw("flash", {.speed = 2, .fireFrame = 3}, 4);
    auto flash = take("flash");
    flash->play(ground(), 100, 100, 60);
    watch(*flash);
    test.frames(4);
    EXPECT_EQ(hits, 0);
    test.frames();
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(ends, 0);
    EXPECT_EQ(ticksUntilEnd(), 3);
    EXPECT_EQ(hits, 1);

    // Who is told of the hit may use the same effect again at once.
    flash->play(ground(), 100, 100, 60);
    flash->iOnHit = {world.get(), "again", [&](SkillEffect& effect) {
                         // Disposed and played again inside its own callback: the code that called
                         // it must not touch the new play when it resumes. The x of 200 shows that
                         // the second play stands.
                         effect.dispose();
                         take("flash")->play(ground(), 200, 100, 60);
                     }};
    test.frames(6);
    EXPECT_EQ(flash->x(), 200);
    EXPECT_TRUE(flash->parent());
    // The second play needs eight ticks as well, and then the effect is gone, so the callback did
    // not start it once more.
    test.frames(8);
    EXPECT_FALSE(flash->parent());
}

TEST_F(EffectsTest, aMissileLooksWhereItFlies) {
    draw("arrow", {});
    draw("bird",
         {.fireFrame = 3, .directions = {{.index = 1}, {.index = 2}, {.index = 3}, {.index = 4}, {.index = 5}}});
    struct {
        const char* id;
        Point target;
        double rotation;
    } cases[] = {{"arrow", {100, 0}, 90},   {"arrow", {-100, 0}, -90}, {"bird", {100, 0}, 0},
                 {"bird", {1000, 178}, 20}, {"bird", {-100, 0}, 0},    {"bird", {0, 100}, 0}};
    for (const auto& expected : cases) {
        // With a single direction the whole angle is made by turning the picture. With five the
        // nearest frames are chosen, and a turn is left just for a slope such as (1000, 178).
        auto effect = take(expected.id);
        effect->playArrow(ground(), 0, 0, {}, ground(), expected.target.x, expected.target.y);
        EXPECT_EQ(effect->rotation(), expected.rotation) << expected.id << expected.target.x;
        effect->dispose();
    }

    // One that stays at the start hits what its frames cover at once, the rest at its fire frame.
    for (auto [target, ticks] : {std::pair{Point{102, 95}, 1}, {Point{102, 105}, 3}}) {
        hits = 0;
        auto pointing = take("bird");
        // Unturned, the frames cover x 95 to 105 and y 90 to 100 around the start. (102, 95) lies
        // inside and is hit in the first tick; (102, 105) lies below and waits for fire frame 3.
        pointing->playArrow(ground(), 100, 100, {}, ground(), target.x, target.y, true);
        watch(*pointing);
        test.frames(ticks - 1);
        EXPECT_EQ(hits, 0);
        test.frames();
        EXPECT_EQ(hits, 1);
        EXPECT_EQ(pointing->x(), 100);
        pointing->dispose();
    }
}

TEST_F(EffectsTest, changesSidesAsItsOwnerTurns) {
    draw("aura", {.effectPosition = 5});
    auto aura = take("aura");
    aura->playIn(holder.get());
    EXPECT_EQ(holder->places, "front ");
    holder->turn(1);
    holder->turn(8);
    holder->turn(4);
    // Four facings but three entries: 5 and 4 put it in front, 1 and 8 behind, and the turn from 1
    // to 8 changes no side.
    EXPECT_EQ(holder->places, "front back front ");
    holder->tell(StatusType::DRAW);
    // Half of the height 61, cut to 30, on top of the 10 by which the frames begin above the
    // ground point.
    EXPECT_EQ(aura->at(0)->y(), -10 - 30);
    holder->height = 100;
    // A new height is taken over when the outline change is told, and shows with the next draw.
    holder->tell(StatusType::OUTLINE_CHANGED);
    holder->tell(StatusType::DRAW);
    EXPECT_EQ(aura->at(0)->y(), -10 - 50);
    aura->dispose();

    holder->places.clear();
    aura->playIn(holder.get(), SkillEffect::DURATION_ONCE);
    // An effect played once stays on the side where it began.
    holder->turn(1);
    EXPECT_EQ(holder->places, "front ");
}

TEST_F(EffectsTest, stepsAndEndsWithItsOwner) {
    draw("aura", {.fireFrame = 3});
    auto play = [&](int duration) {
        // ticksUntilEnd needs ends at 0, so both counters start afresh with each play.
        hits = ends = 0;
        auto aura = take("aura");
        aura->playIn(holder.get(), duration);
        watch(*aura);
        return aura;
    };
    auto aura = play(SkillEffect::DURATION_ONCE);
    // Ten ticks of the stage do not advance it: its frames follow the holder's DRAW. The third
    // DRAW shows the last frame, which is also the fire frame, so hit and end come together.
    test.frames(10);
    EXPECT_EQ(ends, 0);
    for (int i = 0; i < 3; ++i) holder->tell(StatusType::DRAW);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(ends, 1);

    play(500);
    // A duration given as a number runs out with the stage's ticks, without a DRAW from the
    // holder.
    EXPECT_EQ(ticksUntilEnd(), 12);
    play(30);
    EXPECT_EQ(ticksUntilEnd(), 1);

    play(SkillEffect::DURATION_LOOP);
    holder->tell(StatusType::LEAVE_VIEW);
    // Leaving the view brings the hit forward, and the twenty draws after it do not end a looping
    // effect.
    EXPECT_EQ(hits, 1);
    for (int i = 0; i < 20; ++i) holder->tell(StatusType::DRAW);
    EXPECT_EQ(ends, 0);
    holder->tell(StatusType::DISPOSED);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(holder->count(), 0);
    play(SkillEffect::DURATION_LOOP);
    holder->tell(StatusType::DISPOSED);
    // The holder went before any frame was drawn, yet the hit is still reported, once.
    EXPECT_EQ(hits, 1);
}

TEST_F(EffectsTest, isDrawnAsItsRecordSays) {
    draw("many", {});
    auto record = make<Record>();
    record->set("src", "many");
    record->set("custom", true);
    record->set("scale_x", 2);
    record->set("x", 3.9);
    record->set("blend_mode", "add");
    // Read in pairs as offsets from the place of the effect at (100, 100): copies stand at (110,
    // 120) and (70, 100), three objects in all.
    record->set("duplicate", makeList({10, 20, -30, 0}));
    SkillEffectDef::setDef("s2", {record});
    // Taken first, so that the indices below do not depend on what the layer holds by itself.
    int before = ground()->count();
    auto effect = take("s2#0");
    effect->play(ground(), 100, 100, 60);
    ASSERT_EQ(ground()->count(), before + 3);
    EXPECT_EQ(ground()->at(before + 1)->x(), 110);
    EXPECT_EQ(ground()->at(before + 1)->y(), 120);
    EXPECT_EQ(ground()->at(before + 2)->x(), 70);
    EXPECT_EQ(effect->scaleX(), 2);
    EXPECT_EQ(effect->scaleY(), 1);
    EXPECT_EQ(effect->at(0)->blend(), Blend::add);
    test.frames();
    // The record's x of 3.9 is cut to 3, and the frames begin 5 to the left of it.
    EXPECT_EQ(effect->at(0)->x(), 3 - 5);
    test.frames(3);
    // The copies leave together with the effect when its three frames are over.
    EXPECT_EQ(ground()->count(), before);
}
