/*
 * Puts treasures, items, corpses and operation places into a scene and checks how they show
 * themselves and what picking or firing them sets off. The fixture is the NpcPort itself, so the
 * talk that a treasure opens and the operation that a place runs land in its two strings, where
 * the tests read them. Records made by beside lie three cells along x from where the player stands
 * at that moment.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "core/CsKeys.h"
#include "game/Timers.h"
#include "game/world/JtSprite.h"
#include "game/world/addin/Label.h"
#include "mv/ports/NpcPort.h"
#include "mv/thing/Corpse.h"
#include "mv/thing/Critter.h"
#include "mv/thing/SceneExit.h"
#include "mv/thing/SceneItem.h"
#include "mv/thing/SceneOp.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;

namespace {

struct SceneThingsTest : testing::Test, mv::NpcPort {
    Journey journey;
    std::string talked, operation;

    void SetUp() override { mv::NpcPort::set(this); }
    void TearDown() override { mv::NpcPort::set(nullptr); }
    void talk(const Value& content) override { talked = content["ws"][0]["cmt"].str(); }
    void runOperation(const Ref<Record>& record) override { operation = record->str("id"); }

    Ref<Record> beside(std::initializer_list<std::pair<const char*, Value>> fields) {
        const game::Cell here = journey.me().pathPosition();
        Ref<Record> record = makeRecord({{"pos_x", here.x + 3}, {"pos_y", here.y}});
        for (const auto& [key, value] : fields) record->set(key, value);
        return record;
    }
};

}  // namespace

TEST_F(SceneThingsTest, aTreasureCanBeHadByItsOwnerFirst) {
    struct Case {
        bool own;
        int age;
        std::string command, wait;
    };
    // The age is in seconds. The waits fit whole minutes, cut down, until 3600 for the owner and
    // 5400 for anyone else: (5400 - 4000) / 60 gives 23. An empty command means that the talk has
    // no link.
    const Case cases[] = {{true, 3000, "tanbao_cancel t1", "10"}, {false, 3000, "", "40"},
                          {true, 4000, "tanbao_gain t1", ""},     {false, 4000, "", "23"},
                          {true, 5500, "tanbao_gain t1", ""},     {false, 5500, "tanbao_gain t1", ""}};
    for (const Case& one : cases) {
        SCOPED_TRACE((one.own ? "own after " : "another's after ") + std::to_string(one.age));
        journey.world().addTanBao(beside({{"id", "t1"},
                                          {"uid", one.own ? journey.player().id() : "u2"},
                                          {"una", "[color=#ff0000]小[/color][url=event:exit]龙[/url][url=x"},
                                          {"time", std::floor(game::Timers::time() / 1000) - one.age}}));
        auto& marker = dynamic_cast<mv::SceneItem&>(*journey.world().findThing("t1"));
        EXPECT_FALSE(marker.label()->visible());
        marker.pick();
        // The name brings a link and a broken tag of its own. Its colour stays, the link goes and
        // the broken tag loses its bracket, or the search below would find the name's link first.
        EXPECT_TRUE(talked.starts_with("[color=#ff0000]小[/color]龙url=x")) << talked;
        const size_t link = talked.find("[url=event:");
        EXPECT_EQ(link != std::string::npos, !one.command.empty()) << talked;
        // 11 is the length of "[url=event:", so the command is compared from its first letter up
        // to the closing bracket.
        EXPECT_TRUE(one.command.empty() || talked.substr(link + 11).starts_with(one.command + "]")) << talked;
        // An empty wait is found in any text, so those rows test nothing here.
        EXPECT_NE(talked.find(one.wait), std::string::npos) << talked;
    }
}

TEST_F(SceneThingsTest, itemsLieThereWithTheirNames) {
    auto* item = dynamic_cast<mv::SceneItem*>(journey.world().addSceneItem(beside({{"rid", "i31@7"}, {"ind", 7}})));
    ASSERT_TRUE(item);
    EXPECT_TRUE(item->label()->visible());
    journey.advance(500);
    journey.save("item");
    item->pick();
    EXPECT_TRUE(journey.until([&] { return journey.heard(core::CsKeys::QCMD_PICK_ITEM) == 1; }));
}

TEST_F(SceneThingsTest, aCorpseCanBeLookedIntoWhenItsRecordSaysSo) {
    auto* corpse = journey.world().addThing<mv::Corpse>("c1", "r18", mv::ITEM, 5, journey.me().pathPosition(),
                                                        makeRecord({{"name", "白额虎王"}}));
    EXPECT_FALSE(corpse->clickable());
    corpse = journey.world().addThing<mv::Corpse>("c1", "r18", mv::ITEM, 5, journey.me().pathPosition(),
                                                  makeRecord({{"name", "白额虎王"}, {"viw", 2}}));
    EXPECT_TRUE(corpse->clickable());
    EXPECT_TRUE(journey.until([&] { return corpse->outline().width > 40; }));
    journey.advance(300);
    journey.save("corpse");
}

TEST_F(SceneThingsTest, operationsAreRunAndSomeAreSeen) {
    struct Case {
        const char* id;
        bool hidden, seen;
    };
    for (const Case& one :
         {Case{"diaoyu9", false, true}, {"hq_xc@2", false, true}, {"shrine", false, false}, {"diaoyu8", true, false}}) {
        SCOPED_TRACE(one.id);
        auto* place =
            dynamic_cast<mv::SceneOp*>(journey.world().addOp(beside({{"id", one.id}, {"no_manul", one.hidden}})));
        ASSERT_TRUE(place);
        EXPECT_EQ(journey.world().findThing(one.id), place);
        place->fire();
        EXPECT_EQ(operation, one.id);
        // The result is dropped: a place that stays narrow uses up the wait and fails nothing.
        journey.until([&] { return place->boundsIn(place).width > 110; }, 1000);
        // A place with no_manul set is found and fired like the others, but it hangs in no
        // container.
        EXPECT_EQ(place->parent() != nullptr, !one.hidden);
    }
    journey.save("operations");
}
