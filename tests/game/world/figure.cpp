/*
 * Drives critters through their lives: loading the animation, playing actions, firing, walking,
 * dying, layering, the icon form, hovering and reuse after disposal. Wolf opens protected members
 * and writes hook calls to told, while listeners write to heard, so the tests can compare the
 * exact sequence of events. The fixture's figures play at known speeds, and ticksUntil measures
 * them in ticks. Exact counts for actions need a critter that is ready and rewound, which addReady
 * supplies.
 */
#include <gtest/gtest.h>

#include "game/world/JtBitmap.h"
#include "game/world/addin/HpBar.h"
#include "game/world/addin/IconizedSprite.h"
#include "game/world/addin/Label.h"
#include "game/world/addin/Shadow.h"
#include "game/world/addin/SignContainer.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FastMoving.h"
#include "support/Figures.h"
#include "support/PlainWorld.h"
#include "support/TestStage.h"

using namespace test;

namespace {

// Opens what the game's creature uses.
class Wolf : public CritterBase {
public:
    using CritterBase::iBodySprite, CritterBase::iHpBar, CritterBase::iIconizedSprite, CritterBase::iShadow,
        CritterBase::iSprite;
    std::string told;
    Ref<DisplayObject> loadingSign = make<Container>();
    bool signLent = false;

    int action() const { return iPlaySettings->action; }
    // Puts it into fighting mode by hand with three ticks left, after which the base class goes
    // back to STAND.
    void fight() {
        iFighting = 3;
        setStandActionCode(AniDef::PREPARE);
    }

protected:
    void onAnimationReady() override { told += "ready "; }
    void speakSomething() override { told += "speaks "; }
    void onMovingEnd() override { told += "stops "; }
    Ref<DisplayObject> getLoadingSign() override {
        signLent = true;
        return loadingSign;
    }
    void returnLoadingSign(const Ref<DisplayObject>&) override { signLent = false; }
};

struct FigureWorld : PlainWorld {
    bool enemies = false, friends = false;
    bool canAttack(const CritterBase*) override { return enemies; }
    bool canCure(const CritterBase*) override { return friends; }
};

constexpr int wolfTop = 50;

struct AFigure : testing::Test {
    TestStage test{400, 300};
    Ref<FigureWorld> world = make<FigureWorld>();
    std::string heard;

    void SetUp() override {
        auto frames = [](int count) { return std::vector<jta::Frame>(count, block(-20, -wolfTop, 40, wolfTop + 5)); };
        std::vector<jta::Action> slow;
        for (int action : {AniDef::STAND, AniDef::WALK, AniDef::PREPARE, AniDef::SITTED})
            slow.push_back({.index = action, .speed = 2, .directions = {{5, frames(3)}}});
        // At speed 2 a frame lasts two ticks, so these five frames take 10 ticks, and the third
        // begins on tick (3 - 1) * 2 + 1 = 5. The tick counts expected in the tests rest on this.
        slow.push_back({.index = AniDef::ATTACK, .speed = 2, .fireFrame = 3, .directions = {{5, frames(5)}}});
        setFigure("wolf", slow);
        // No walking action, but a shadow of its own: the tests of sliding and of shadows depend
        // on that.
        setFigure("rock", {{.index = 0, .speed = 2, .directions = {{5, frames(3)}}},
                           {.index = Shadow::STAND_ACTION, .directions = {{5, {block(-30, -5, 60, 10, 0x80000000)}}}}});
        test.stage.add(world);
        enter();
    }
    void enter() {
        world->create();
        world->resize(400, 300);
        world->enterScene("scene", "maps/a");
        world->setViewPos(400, 200);
    }
    Wolf* add(Cell cell = {35, 35}, const std::string& figure = "wolf") {
        return world->addThing<Wolf>("w", figure, 1, -1, cell, {});
    }
    Wolf* addReady(const std::string& figure = "wolf") {
        Wolf* wolf = add({35, 35}, figure);
        EXPECT_TRUE(test.until([&] { return wolf->ready(); }));
        // Loading took an unknown number of ticks; from the first frame on, tick counts are exact.
        wolf->iPlaySettings->rewind();
        return wolf;
    }
    void listen(Wolf* wolf, StatusType code, const std::string& word) {
        // The word is captured by value, because the listener outlives this call.
        wolf->addStatusListener(code, {world.get(), "listens", [this, word](LiveObject&) { heard += word + " "; }});
    }
    int ticksUntil(const std::function<bool()>& condition) {
        int ticks = 0;
        // Zero if the condition holds already. The limit of 200 ends a wait in vain with a number
        // that no test expects, instead of a hang.
        while (!condition() && ticks < 200) {
            test.frames();
            ++ticks;
        }
        return ticks;
    }
};

// To the right of the view that enter sets up, so whoever is put there counts as unseen.
constexpr Cell farAway{59, 0};

}  // namespace

TEST_F(AFigure, takesItsMeasuresFromItsAnimation) {
    Wolf* wolf = add();
    EXPECT_EQ(wolf->outline(), (Rect{-17, -85, 34, 80}));
    EXPECT_EQ(wolf->bodyHeight(), 86);
    EXPECT_TRUE(wolf->direction() >= 4 && wolf->direction() <= 6);
    test.frames();
    EXPECT_TRUE(wolf->signLent);
    EXPECT_EQ(wolf->loadingSign->parent(), wolf->iBodySprite);

    ASSERT_TRUE(test.until([&] { return wolf->ready(); }));
    EXPECT_FALSE(wolf->signLent);
    EXPECT_FALSE(wolf->loadingSign->parent());
    EXPECT_EQ(wolf->told, "ready ");
    EXPECT_EQ(wolf->outline(), (Rect{-20, -50, 40, 55}));
    EXPECT_EQ(wolf->bodyHeight(), 53);

    // A rider sits higher in one direction.
    wolf->iAnimation->setOffset(3, 0, -30);
    wolf->adjustOutline();
    wolf->label()->setText("Wolf");
    test.frames();
    int text = wolf->label()->contentHeight();
    ASSERT_GT(text, 15);
    auto heads = [&] {
        test.frames();
        return std::vector<double>{wolf->label()->y(), wolf->headSigns()->y()};
    };
    wolf->setDirection(5);
    // With a text 20 high the label is at -53 - 20 - 5 = -78 and the signs are 10 higher, at -88.
    EXPECT_EQ(heads(), (std::vector<double>{-53.0 - text - 5, -53.0 - text - 15}));
    wolf->setDirection(3);
    EXPECT_EQ(heads(), (std::vector<double>{-83.0 - text - 5, -83.0 - text - 15}));
    wolf->showHpBar(true);
    // The bar sits 7 above the head, 83 + 7 = 90, and pushes label and signs up in turn.
    EXPECT_EQ(heads(), (std::vector<double>{-90.0 - 10 - text, -90.0 - 20 - text}));
    EXPECT_EQ(wolf->iHpBar->y(), -90);
    wolf->label()->setVisible(false);
    wolf->setDirection(5);
    // For direction 5 the bar is at 53 + 7 = 60. A hidden label has no text height to count, and
    // 35 takes its place, which gives -105 and -115.
    EXPECT_EQ(heads(), (std::vector<double>{-60 - 10 - 35, -60 - 20 - 35}));
}

TEST_F(AFigure, playsActionsOnceAndInLoops) {
    Wolf* wolf = addReady();
    wolf->playActionOnce(AniDef::ATTACK);
    EXPECT_EQ(ticksUntil([&] { return wolf->action() == AniDef::STAND; }), 10);
    // The loop is what an action played once falls back to; -1 ends it and brings STAND back.
    wolf->playActionLoop(AniDef::SITTED);
    wolf->playActionOnce(AniDef::ATTACK);
    EXPECT_EQ(ticksUntil([&] { return wolf->action() == AniDef::SITTED; }), 10);
    test.frames(20);
    EXPECT_EQ(wolf->action(), AniDef::SITTED);
    wolf->playActionLoop(-1);
    EXPECT_EQ(wolf->action(), AniDef::STAND);

    // What the animation lacks is over on the next tick.
    wolf->playActionOnce(AniDef::DIE);
    EXPECT_EQ(ticksUntil([&] { return wolf->action() == AniDef::STAND; }), 1);

    wolf->fight();
    EXPECT_EQ(wolf->action(), AniDef::PREPARE);
    EXPECT_EQ(ticksUntil([&] { return wolf->action() == AniDef::STAND; }), 3);
    EXPECT_EQ(wolf->standActionCode(), AniDef::STAND);
}

TEST_F(AFigure, tellsWhenItsAttackFires) {
    Wolf* wolf = addReady();
    listen(wolf, StatusType::ACTION_FIRE, "fire");
    auto fires = [&] {
        heard.clear();
        return ticksUntil([&] { return heard == "fire "; });
    };
    wolf->playActionOnce(AniDef::ATTACK, true);
    // Another action in between neither ends the waiting nor does the end of a loop end the attack.
    wolf->playActionLoop(-1);
    EXPECT_EQ(wolf->action(), AniDef::ATTACK);
    // Counted from the start of the attack, as the call with -1 used no tick.
    EXPECT_EQ(fires(), 5);
    test.frames(20);
    EXPECT_EQ(heard, "fire ");

    wolf->playActionOnce(AniDef::ATTACK, true);
    // This figure lacks DIE, and the call cuts the attack off before its shot. Whoever waits for
    // the shot must still get it, so it comes on the next tick.
    wolf->playActionOnce(AniDef::DIE);
    EXPECT_EQ(fires(), 1);

    heard.clear();
    wolf->playActionOnce(AniDef::ATTACK, true);
    // Leaving the view delivers the outstanding shot at once, without a tick.
    wolf->setPathPosition(farAway);
    EXPECT_EQ(heard, "fire ");

    // Its own skill may be its end.
    wolf->setPathPosition({35, 35});
    wolf->moveTo({37, 35}, false);
    // The listener disposes of the critter in the middle of its own tick. It still has steps to
    // walk, so a tick that simply carried on could add words such as stops to told.
    wolf->addStatusListener(StatusType::ACTION_FIRE, {wolf, "ends", [wolf](LiveObject&) { wolf->dispose(); }});
    wolf->playActionOnce(AniDef::DIE, true);
    wolf->told.clear();
    test.frames(3);
    EXPECT_TRUE(wolf->disposed());
    EXPECT_EQ(wolf->told, "");
}

TEST_F(AFigure, walksWithItsWalkingAction) {
    Wolf* wolf = addReady();
    wolf->setWalkSpeedRatio(1.5);
    wolf->playActionLoop(AniDef::SITTED);
    wolf->moveTo({38, 35}, false);
    test.frames();
    EXPECT_TRUE(wolf->walking());
    EXPECT_EQ(wolf->action(), AniDef::WALK);
    EXPECT_EQ(wolf->iPlaySettings->speedRatio, 1.5);

    // The attack lasts 10 ticks. One passes here, nine more follow, and the tenth tick counted
    // below is the one that walks on.
    wolf->playActionOnce(AniDef::ATTACK);
    test.frames();
    EXPECT_FALSE(wolf->walking());
    EXPECT_EQ(ticksUntil([&] { return wolf->walking(); }), 10);
    EXPECT_EQ(wolf->action(), AniDef::WALK);
    // Holds it without dropping the path, and is lifted under the same key.
    wolf->setDingShen("net");
    test.frames();
    EXPECT_FALSE(wolf->walking());
    wolf->unsetDingShen("net");
    test.frames();
    EXPECT_TRUE(wolf->walking());

    wolf->told.clear();
    wolf->clearWalkSteps();
    test.frames(3);
    EXPECT_FALSE(wolf->moving());
    EXPECT_EQ(wolf->told, "stops ");
    EXPECT_EQ(wolf->action(), AniDef::STAND);
    EXPECT_EQ(wolf->iPlaySettings->speedRatio, 1);

    // One that has no legs to move slides.
    Wolf* rock = addReady("rock");
    rock->setWalkSpeedRatio(1.5);
    rock->moveTo({36, 35}, false);
    test.frames();
    EXPECT_TRUE(rock->walking());
    // The walking ratio belongs to the walking action; one that slides plays its standing action
    // at normal speed.
    EXPECT_EQ(rock->iPlaySettings->speedRatio, 1);
}

TEST_F(AFigure, diesInTime) {
    // A push that does not end by itself. It lives on the stack, so dispose must leave it alone.
    struct Push : FastMoving {
        Cell finalPoint() const override { return {}; }
        void dispose() override {}
    } push;
    struct Death {
        const char* what;
        std::function<void(Wolf*)> kill;
        int ticks;
    };
    for (const Death& death : {
             Death{"at once", [](Wolf* wolf) { wolf->die(); }, 1},
             Death{"delayed", [](Wolf* wolf) { wolf->die(true); }, 47},
             Death{"delayed, then hit",
                   [](Wolf* wolf) {
                       wolf->die(true);
                       wolf->die(true);
                       // A plain death after a delayed one shortens the wait from 47 ticks to 3,
                       // and DYING is still told a single time.
                       wolf->die();
                   },
                   3},
             Death{"while pushed",
                   [&](Wolf* wolf) {
                       wolf->startFastMoving(&push);
                       wolf->die();
                       test.frames(10);
                       EXPECT_FALSE(wolf->disposed());
                       wolf->terminateFastMoving();
                   },
                   1},
         }) {
        Wolf* wolf = add();
        heard.clear();
        listen(wolf, StatusType::DYING, "dying");
        listen(wolf, StatusType::DISPOSED, "gone");
        death.kill(wolf);
        EXPECT_TRUE(wolf->dying());
        EXPECT_EQ(ticksUntil([&] { return wolf->disposed(); }), death.ticks) << death.what;
        EXPECT_EQ(heard, "dying gone ");
        EXPECT_FALSE(world->findThing("w"));
    }
    // Out of view there is nothing to wait for: it is gone before die returns.
    Wolf* unseen = add(farAway);
    unseen->die();
    EXPECT_TRUE(unseen->disposed());
}

// Speech bubbles stand on it.
TEST_F(AFigure, hasItsLabelInPlaceWhenItTellsOfItsOutline) {
    Wolf* wolf = add();
    double told = 0;
    wolf->addStatusListener(StatusType::OUTLINE_CHANGED,
                            {world.get(), "outline", [&](LiveObject&) { told = wolf->label()->y(); }});
    ASSERT_TRUE(test.until([&] { return wolf->ready(); }));
    // Room for a later shift of the label: if one came without a new event, told would still hold
    // the old height.
    test.frames(2);
    EXPECT_EQ(told, wolf->label()->y());
}

TEST_F(AFigure, playsForwardsAfterAnActionThatSwings) {
    setFigure(
        "bell",
        {{.index = 0, .directions = {{5, std::vector<jta::Frame>(5, block(0, 0, 9, 9))}}},
         {.index = AniDef::ATTACK, .swing = true, .directions = {{5, std::vector<jta::Frame>(3, block(0, 0, 9, 9))}}}});
    Wolf* bell = addReady("bell");
    bell->playActionOnce(AniDef::ATTACK);
    ticksUntil([&] { return bell->action() == AniDef::STAND; });
    // A swing ends while playing backwards, so the direction of play must be reset or the standing
    // action would begin reversed.
    EXPECT_FALSE(bell->iPlaySettings->reversed);
    EXPECT_EQ(bell->iPlaySettings->curFrame, 0);
}

TEST_F(AFigure, isOfLayersInOrder) {
    Wolf* wolf = addReady();
    Ref<Container> figure = wolf->iSprite;
    wolf->showHpBar(true);
    // The setting is static and the order counts: the clothing part after the loop needs it false.
    for (bool clothes : {true, false}) {
        CritterBase::cfg_hasClothingLayer = clothes;
        wolf->enableAvatar();
        // Twice, as a second call must not add the layers again.
        wolf->enableAvatar();
        std::vector<DisplayObject*> layers;
        for (int i = 0; i < figure->count(); ++i) layers.push_back(figure->at(i));
        std::vector<DisplayObject*> expected{wolf->iBodySprite.get(), wolf->iWeaponAnimation.get(), wolf->iHpBar.get(),
                                             wolf->headSigns().get(), wolf->label().get()};
        if (clothes) expected.insert(expected.begin() + 1, wolf->iClothingAnimation.get());
        EXPECT_EQ(layers, expected);
        wolf->disableAvatar();
        EXPECT_EQ(figure->count(), 4);
    }
    // Without a layer of their own, clothes take the place of the body.
    wolf->setClothing("rock");
    EXPECT_EQ(wolf->iAnimation->def()->id, "rock");
    wolf->setClothing("");
    EXPECT_EQ(wolf->iAnimation->def()->id, "wolf");

    // Five seconds of 24 ticks since showHpBar; no frame has run between the two.
    EXPECT_EQ(ticksUntil([&] { return !wolf->iHpBar->parent(); }), 5 * 24);
}

TEST_F(AFigure, showsOnlyItsNameWhileIconized) {
    Wolf* wolf = addReady("rock");
    Container* shadows = wolf->iShadow->parent();
    ASSERT_TRUE(shadows);
    EXPECT_EQ(shadows->parent(), world->mainEnv());
    // The animation has a shadow of its own.
    EXPECT_TRUE(test.until([&] { return wolf->iShadow->boundsIn(wolf) == Rect{-30, -5, 60, 10}; }));
    wolf->label()->setText("Rock");
    test.frames();

    wolf->setIconized(true);
    EXPECT_FALSE(wolf->parent());
    EXPECT_FALSE(wolf->iShadow->parent());
    ASSERT_EQ(wolf->iIconizedSprite->parent(), world->mainEnv());
    EXPECT_EQ(wolf->iIconizedSprite->x(), wolf->x());
    // The second child is a picture of the name; the frame run before iconizing lets the label
    // draw its text first.
    Image& name = *dynamic_cast<Bitmap&>(*wolf->iIconizedSprite->at(1)).image();
    EXPECT_FALSE(name.visibleBounds().empty());

    wolf->setIconized(false);
    EXPECT_FALSE(wolf->iIconizedSprite->parent());
    EXPECT_EQ(wolf->parent(), world->mainEnv());
    EXPECT_EQ(wolf->iShadow->parent(), shadows);
    wolf->setPathPosition(farAway);
    EXPECT_FALSE(wolf->iShadow->parent());
}

TEST_F(AFigure, isHoveredOnItsPixels) {
    Wolf* wolf = addReady();
    test.frames();
    auto hoverAt = [&](double x, double y) {
        Point at = wolf->toStage({x, y});
        test.moveTo(at.x, at.y);
        return wolf->hoverTest();
    };
    EXPECT_TRUE(hoverAt(0, -20));
    // The figure ends at x = 20, but a margin counts too: 27 still hits and 29 does not.
    EXPECT_TRUE(hoverAt(27, -20));
    EXPECT_FALSE(hoverAt(29, -20));
    wolf->setClickable(false);
    EXPECT_FALSE(hoverAt(0, -20));
    wolf->setClickable(true);

    auto glow = [&] {
        test.moveTo(1, 1);
        EXPECT_TRUE(wolf->iBodySprite->filters().empty());
        hoverAt(0, -20);
        return wolf->iBodySprite->filters();
    };
    EXPECT_EQ(glow(), Thing::HOVER_FILTERS_NORMAL);
    world->friends = true;
    EXPECT_EQ(glow(), Thing::HOVER_FILTERS_BLUE);
    // Both answers are true now, and the enemy's colour wins.
    world->enemies = true;
    EXPECT_EQ(glow(), Thing::HOVER_FILTERS_RED);
}

TEST_F(AFigure, beginsEachLifeAnew) {
    Wolf* wolf = addReady();
    // Duration 0 keeps the bar up: the next life shows it from the start and still has it after
    // 200 ticks, past the 120 of the layer test.
    world->cfg_hpBarVisibleDuration = 0;
    listen(wolf, StatusType::DRAW, "old");
    wolf->enableAvatar();
    wolf->setWeapon("rock");
    wolf->showHpBar(true);
    wolf->setDistFromGround(40);
    wolf->iSprite->setAlpha(0.2);
    wolf->setDingShen("net");
    wolf->playActionLoop(AniDef::SITTED);
    auto sign = make<Container>();
    sign->setName("task");
    wolf->headSigns()->add(sign);
    wolf->addWalkSteps({{36, 35}, {37, 35}});
    wolf->dispose();
    // Others find it where the server has it.
    EXPECT_EQ(wolf->pathPosition(), (Cell{37, 35}));
    EXPECT_FALSE(wolf->iAnimation->defined());
    EXPECT_FALSE(wolf->iWeaponAnimation->defined());
    EXPECT_FALSE(wolf->iHpBar->parent());

    heard.clear();
    Wolf* next = add();
    // What follows is about reuse, so it must be the same object; the checks look for traces of
    // what was set on it in the life before.
    ASSERT_EQ(next, wolf);
    EXPECT_FALSE(next->ready());
    EXPECT_FALSE(next->isDingShen());
    EXPECT_EQ(next->distFromGround(), 0);
    EXPECT_EQ(next->iSprite->alpha(), 1);
    EXPECT_EQ(next->headSigns()->count(), 0);
    EXPECT_TRUE(next->iHpBar->parent());
    ASSERT_TRUE(test.until([&] { return next->ready(); }));
    test.frames(200);
    EXPECT_TRUE(next->iHpBar->parent());
    EXPECT_EQ(next->action(), AniDef::STAND);
    EXPECT_EQ(heard, "");
}
