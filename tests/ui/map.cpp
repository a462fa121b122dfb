/*
 * Drives the map window on a simulated stage: once per screen size to see that it fits, then
 * through a longer scenario in which taps on its lists and on the small map send the player off.
 * The helpers reach into the one MapUI instance by child position and name, so they work only once
 * its content pane has been filled. The last test needs no window: it disguises one thing of the
 * world in turn and asks MapIndManager which kind of mark it gets.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"
#include "ui/main/MapIndManager.h"
#include "ui/main/MapUI.h"

using namespace stage;
using ui::MapIndManager;
using ui::MapUI;

namespace {

struct Size {
    int width, height;
};
struct MapScreens : testing::TestWithParam<Size> {};

// The cast is unchecked and takes for granted that the first child of the content pane is the
// panel with the pages.
Container* page(const char* name) {
    return static_cast<Container*>(MapUI::inst().contentPane()->at(0))->need<Container>(name);
}

// The tables come in the order in which the page holds them. The test below counts on that: entry
// 1 lists people and entry 2 the places.
std::vector<coe::GridView*> tables() {
    std::vector<coe::GridView*> found;
    Container* current = page("Current");
    for (int i = 0; i < current->count(); ++i)
        if (auto* table = dynamic_cast<coe::GridView*>(current->at(i))) found.push_back(table);
    return found;
}

std::vector<std::string> rows(coe::GridView* table) {
    std::vector<std::string> names;
    for (int i = 0; i < table->rowCount(); ++i) names.push_back(table->getRow(i)->getText("name"));
    return names;
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(All, MapScreens,
                         testing::Values(Size{1280, 720}, Size{1080, 720}, Size{960, 640}, Size{960, 540},
                                         Size{800, 480}, Size{480, 320}),
                         [](const auto& info) {
                             // GoogleTest accepts only letters, digits and underscores in such a
                             // suffix, hence the x, as in 1280x720.
                             return std::to_string(info.param.width) + "x" + std::to_string(info.param.height);
                         });

TEST_P(MapScreens, HaveRoomForTheMap) {
    const auto [width, height] = GetParam();
    test::Journey test(width, height);
    MapUI::inst().show();
    test.frames(3);
    const std::string name = "map-" + std::to_string(width) + "x" + std::to_string(height);
    test.save(name);
    auto* panel = static_cast<Container*>(MapUI::inst().contentPane()->at(0));
    const Rect place = panel->boundsIn(&test.stage);
    // Cutting the panel to the screen leaves it unchanged only if no edge sticks out.
    EXPECT_EQ(place.intersection({0, 0, double(width), double(height)}), place);
    test.tap(panel->need<DisplayObject>("tabworld"));
    test.frames(2);
    test.save(name + "-world");
    EXPECT_TRUE(page("World")->visible());
    EXPECT_FALSE(page("Current")->visible());
}

TEST(Map, SendsThePlayerWhereHeTaps) {
    test::Journey test;
    MapUI& map = MapUI::inst();
    // Both lists are emptied so that the rows counted later are just the ones set here through
    // this reference.
    const Ref<Record>& people = test.world().getNPCList(false);
    people->clear();
    test.world().getNPCList(true)->clear();
    map.show();
    test.frames(2);
    const auto all = tables();
    ASSERT_EQ(all.size(), 3u);
    EXPECT_EQ(all[1]->rowCount(), 0);

    // People that come and go while it is open; later names first.
    for (const char* who : {"r1", "r2", "r5"}) people->set(who, makeRecord({{"x", 70}, {"y", 80}}));
    map.notifyNPCListUpdated();
    auto names = rows(all[1]);
    EXPECT_EQ(names.size(), 3u);
    // Sorted when read backwards means descending: r5, r2, r1. Row 0 is therefore r5, which the
    // command expected after the tap names.
    EXPECT_TRUE(std::is_sorted(names.rbegin(), names.rend()));
    test.tap(all[1]->getRow(0));
    EXPECT_EQ(test.commands, std::vector<std::string>{"move r5|70,80"});
    test.frames(8);
    EXPECT_EQ(all[1]->selectedIndex(), -1);

    // The small map is the ground in small.
    auto* layer = static_cast<Container*>(page("Current")->at(page("Current")->count() - 4));
    const Image& picture = *test.world().iSmallMap;
    const game::Cell before = test.me().pathPosition();
    // The first point lies 2 pixels beyond the right edge of the picture. The second is the
    // player's own place, scaled from the ground to the picture and moved by 5 and 3 pixels, so
    // that the walk is short but leaves his cell.
    const Point outside = layer->toStage({picture.width() + 2.0, 5}),
                place = layer->toStage({test.me().globalX() * test.world().iSmallMapScale + 5,
                                        test.me().globalY() * test.world().iSmallMapScale + 3});
    test.tap(outside.x, outside.y);
    // A walk started by mistake gets time to show; without this the comparison would pass too
    // early to mean anything.
    test.settle();
    EXPECT_EQ(test.me().pathPosition(), before);
    test.tap(place.x, place.y);
    EXPECT_TRUE(test.until([&] { return test.me().pathPosition() != before; }));

    // Another scene, while the map is away.
    map.hide();
    test.visit("s2");
    test.frames(2);
    map.show();
    test.frames(2);
    // The table and the layer were looked up before the window was hidden, so this also demands
    // that the window keeps its controls and merely fills them anew.
    EXPECT_EQ(rows(all[2]), (std::vector<std::string>{"锁龙谷", "清溪村", "云顶观"}));
    EXPECT_EQ(static_cast<Bitmap*>(layer->at(0))->image(), test.world().iSmallMap);
}

TEST(Map, MarksThingsByWhatTheyAre) {
    test::Journey test;
    test.player().data()->set("team_id", "t7");
    // Each call borrows the same thing, overwrites its type and adds the given keys, then takes
    // those keys away again so that the next case doesn't inherit them. The type stays changed,
    // which does no harm because each call sets it first.
    auto kindOf = [&](int type, std::initializer_list<std::pair<std::string_view, Value>> data) {
        game::Thing* thing = test.world().findThing("r1@1");
        thing->iType = type;
        for (const auto& [key, value] : data) thing->data()->set(key, value);
        const auto kind = MapIndManager::getIndType(*thing);
        for (const auto& [key, value] : data) thing->data()->remove(key);
        return kind;
    };
    EXPECT_EQ(MapIndManager::getIndType(test.me()), MapIndManager::IND_PLAYER);
    EXPECT_EQ(kindOf(mv::USER, {{"team_id", "t7"}}), MapIndManager::IND_TEAMMATE);
    EXPECT_EQ(kindOf(mv::USER, {{"team_id", "t8"}}), MapIndManager::IND_USER);
    EXPECT_EQ(kindOf(mv::NPC, {{"kill", true}}), MapIndManager::IND_MONSTER);
    EXPECT_EQ(kindOf(mv::NPC, {{"kill", true}, {"sth", 1}}), MapIndManager::IND_NONE);
    EXPECT_EQ(kindOf(mv::NPC, {{"task", 2}}), MapIndManager::IND_NPC_TASK2);
    // A number without a mark of its own is no error: 2 gets TASK2, while 9 ends up as TASK3.
    EXPECT_EQ(kindOf(mv::NPC, {{"task", 9}}), MapIndManager::IND_NPC_TASK3);
    EXPECT_EQ(kindOf(mv::ITEM, {{"is_tanbao", 1}}), MapIndManager::IND_TAN_BAO);
    EXPECT_EQ(kindOf(mv::EXIT, {{"is_tanbao", 1}}), MapIndManager::IND_NONE);
}
