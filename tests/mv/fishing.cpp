/*
 * Checks fishing, which an attribute turns on and off and which server texts handed to
 * DiaoYu::playText steer. The fixture stands in as the notice port and records which prompts are
 * added and played, while the pull dialog is looked up among the children of the game. The hero's
 * own fishing comes first, with its prompts, its dialog and the ways it ends. Then come other
 * players, who are iconized while they fish, and critters that enter a scene already fishing.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/Env.h"
#include "game/world/effect/SkillEffect.h"
#include "mv/AttrCode.h"
#include "mv/effect/DiaoYu.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;
using core::CsKeys;
using mv::Critter;
using mv::DiaoYu;

namespace {

struct FishingTest : testing::Test, mv::NoticePort {
    Journey journey;
    std::vector<std::string> prompts;
    std::string prompt;

    void SetUp() override {
        mv::NoticePort::set(this);
        journey.until([&] { return journey.me().ready(); });
    }
    // The port points at the fixture itself, so it is cleared before the fixture goes away.
    void TearDown() override { mv::NoticePort::set(nullptr); }
    void addFlash(const std::string&, const std::string& key, const Ref<DisplayObject>&, double, double) override {
        prompts.push_back(key);
    }
    void playFlash(const std::string&, const std::string& key) override { prompt = key; }

    // Recognizes the dialog by its btnAction child. Null means that none is open, so the tests
    // also use this to ask whether it has closed.
    Container* dialog() {
        for (int i = 0; i < journey.game->count(); ++i)
            if (auto* one = dynamic_cast<Container*>(journey.game->at(i)); one && one->find("btnAction")) return one;
        return nullptr;
    }
    static bool fishes(const Critter& critter) { return critter.data()->flag("diao_yu_inst"); }
};

}  // namespace

TEST_F(FishingTest, theServerTellsWhatTheWaterDoes) {
    journey.me().setAttrValue(mv::ATTR_DIAO_YU, 1);
    ASSERT_TRUE(fishes(journey.me()));
    // The twelve prompts are added over time, not within the call that starts the fishing, so
    // playing one has to wait for them.
    ASSERT_TRUE(journey.until([&] { return prompts.size() == 12; }));
    // The digits after "diaoyu" name the prompt and a semicolon parts them from the words:
    // "diaoyu5;浮漂动了" plays prompt "5".
    DiaoYu::playText("diaoyu5;浮漂动了");
    EXPECT_EQ(prompt, "5");
    journey.advance(1500);
    journey.save("fishing");
    DiaoYu::playText("diaoyu7");
    ASSERT_TRUE(dialog());
    journey.advance(500);
    journey.save("pull");
    // The tap closes the dialog at once; the server hears of the lift only some time later.
    journey.tap(dialog()->find("btnAction"));
    EXPECT_FALSE(dialog());
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_DIAOYU_LIFT) == 1; }));

    DiaoYu::playText("diaoyu7");
    // This text closes an open dialog without any tap.
    DiaoYu::playText("diaoyu13;1");
    EXPECT_FALSE(dialog());
    // The end is delayed: after 1300 he still fishes, after 1600 he does not. A call to pull that
    // arrives in between must not leave its dialog open.
    journey.me().setAttrValue(mv::ATTR_DIAO_YU, 0);
    journey.advance(1300);
    journey.save("caught");
    EXPECT_TRUE(fishes(journey.me()));
    DiaoYu::playText("diaoyu7");
    journey.advance(300);
    EXPECT_FALSE(fishes(journey.me()));
    EXPECT_FALSE(dialog());
    // With the fishing over, texts are ignored and the last prompt stays "7".
    DiaoYu::playText("diaoyu1");
    EXPECT_EQ(prompt, "7");
}

TEST_F(FishingTest, nobodyPullsOnALineThatHasGone) {
    using Loss = std::function<void()>;
    // Both losses are played on the same journey, so each round first waits until the scene, the
    // user and the hero are there again.
    for (const Loss& lose : {Loss([&] { journey.servers->redirect(journey.session(), journey.role().id, 1); }),
                             Loss([&] { journey.cutLine(); })}) {
        ASSERT_TRUE(journey.until(
            [&] { return journey.world().sceneReady && journey.player().user() && journey.me().ready(); }));
        journey.me().setAttrValue(mv::ATTR_DIAO_YU, 1);
        ASSERT_TRUE(journey.until([&] { return prompts.size() == 12; }));
        DiaoYu::playText("diaoyu7");
        ASSERT_TRUE(dialog());
        lose();
        EXPECT_TRUE(journey.until([&] { return !dialog(); }));
    }
}

TEST_F(FishingTest, othersAreOnlyShadowsMeanwhile) {
    auto add = [&](const char* id, int index) {
        const game::Cell here = journey.me().pathPosition();
        return static_cast<Critter*>(journey.world().addUser(makeRecord(
            {{"id", id}, {"ind", index}, {"faction", 1}, {"sex", 1}, {"pos_x", here.x + 3}, {"pos_y", here.y}})));
    };
    // Other players must be visible to begin with, otherwise the critter could be iconized for a
    // reason that has nothing to do with fishing.
    journey.world().setHideOtherPlayers(false);
    Critter* other = add("u77", 77);
    EXPECT_FALSE(other->iconized());
    other->setAttrValue(mv::ATTR_DIAO_YU, 1);
    EXPECT_TRUE(other->iconized());
    other->setAttrValue(mv::ATTR_DIAO_YU, 0);
    journey.advance(2000);
    // He shows himself again only some time after the 0. Fishing anew within that time must call
    // this off: 4000 after the first end he is still iconized, while 3100 after the last one he is
    // back.
    other->setAttrValue(mv::ATTR_DIAO_YU, 1);
    journey.advance(2000);
    EXPECT_TRUE(other->iconized());
    other->setAttrValue(mv::ATTR_DIAO_YU, 0);
    journey.advance(3100);
    EXPECT_FALSE(other->iconized());
}

TEST_F(FishingTest, whoComesBackFishingSeesHimself) {
    // A copy, so that the fishing state is added to a fresh record and not to the one the hero
    // already uses.
    Ref<Record> me = journey.me().data()->copy();
    // States travel as a flat list of attribute and value. Unlike other players, the hero is not
    // iconized when he arrives with this one.
    me->set("stm", makeList({int(mv::ATTR_DIAO_YU), 1}));
    journey.world().addUser(me);
    EXPECT_TRUE(fishes(journey.me()));
    EXPECT_FALSE(journey.me().iconized());
}

TEST_F(FishingTest, whoFishedBeforeOneCameIsSeenFishing) {
    // The cell of the water is read before enter() builds the scene anew. He stands 16 cells to
    // the left of diaoyu2 and 30 to the right of diaoyu1, so the nearer water is on his right and
    // he must turn that way.
    const game::Cell there = journey.world().findThing("diaoyu2")->pathPosition(), here{there.x - 16, there.y};
    journey.enter(
        "s1",
        makeRecord({{"us", makeList({makeRecord({{"id", "u77"},
                                                 {"ind", 77},
                                                 {"faction", 1},
                                                 {"sex", 1},
                                                 {"pos_x", here.x},
                                                 {"pos_y", here.y},
                                                 {"stm", makeList({int(mv::ATTR_DIAO_YU), 1})}})})},
                    {"os", makeList({makeRecord({{"id", "diaoyu1"}, {"pos_x", here.x - 30}, {"pos_y", here.y}}),
                                     makeRecord({{"id", "diaoyu2"}, {"pos_x", there.x}, {"pos_y", there.y}})})}}));
    auto* fisher = static_cast<Critter*>(journey.world().findThing("u77"));
    ASSERT_TRUE(fisher);
    EXPECT_TRUE(fishes(*fisher));
    EXPECT_EQ(fisher->direction(), game::UtilsDir::getDirectionOfTwoCells(here, there)) << "towards his own water";
}

TEST_F(FishingTest, withoutWaterNobodyFishes) {
    journey.enter("s16");
    journey.me().setAttrValue(mv::ATTR_DIAO_YU, 1);
    EXPECT_FALSE(fishes(journey.me()));
    // Ending what never began must do no harm.
    journey.me().setAttrValue(mv::ATTR_DIAO_YU, 0);
}
