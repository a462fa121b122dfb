/*
 * Takes a world through entries, failed entries and later server messages, and checks what they
 * leave behind: things, weather, labels, positions and hit points. The fixture stands in for the
 * main screen and the notices and writes down the calls it overrides, so that a test can compare
 * them with a string. It sets itself as both ports before a test and takes itself away afterwards.
 * Records for things come from at, which counts from the player's cell at that moment, so a test
 * enters its scene before it makes them.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Personality.h"
#include "game/world/addin/Label.h"
#include "mv/MyPVTest.h"
#include "mv/ports/GuidePort.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/Pet.h"
#include "mv/thing/SceneItem.h"
#include "support/Journey.h"
#include "ui/login/EntryUI.h"

using namespace test;
using namespace stage;
using core::CsKeys;
using mv::Critter;

namespace {

struct Scenes : testing::Test, mv::MainPort, mv::NoticePort {
    Journey journey;
    // Bound to the journey's world, so journey has to stay declared above it: members are
    // initialised in the order of their declaration.
    mv::World& world = journey.world();
    // The dash tells a relive screen that was not asked for from one opened with an empty killer.
    std::string main, relive = "-";

    void SetUp() override {
        MainPort::set(this);
        NoticePort::set(this);
    }
    void TearDown() override {
        MainPort::set(nullptr);
        NoticePort::set(nullptr);
    }
    // These calls add a word and a space to main, so "quit pk3 weather1 " tells three calls with
    // their order and arguments.
    void addQuitButton() override { main += "quit "; }
    void showPkModel(int mode) override { main += "pk" + std::to_string(mode) + " "; }
    void setWeather(int type) override { main += "weather" + std::to_string(type) + " "; }
    void showCritterStatus(game::Thing* thing) override { main += thing->name() + " "; }
    void openRelive(const std::string& killer) override { relive = killer; }
};

// Cells around the place where the player arrives.
Ref<Record> at(Journey& journey, const char* key, const std::string& name, int index, int dx, int dy) {
    const game::Cell here = journey.me().pathPosition();
    return makeRecord({{key, name}, {"ind", index}, {"pos_x", here.x + dx}, {"pos_y", here.y + dy}});
}

}  // namespace

TEST_F(Scenes, takeEverythingFromTheFirstMessage) {
    journey.enter("s1");
    // Drops the calls of the first entry, which was needed for a cell to count from. What main
    // holds later comes from the second.
    main.clear();
    auto ghost = at(journey, "id", "ghost", 5, 1, 1);
    ghost->set("flag", 2);
    auto rogue = at(journey, "rid", "r999@1", 6, 2, 1);
    rogue->set("flag", 4);
    // A record that is not what it should be costs only itself.
    auto things = makeRecord({{"etp", 6},
                              {"atype", 3},
                              {"wea", 1},
                              {"gt", 39600},
                              {"nat", "2"},
                              {"npcs", makeRecord({{"r1", "12,34"}, {"r2", "bad"}})},
                              {"us", makeList({ghost, "nobody", 5})},
                              {"ns", makeList({rogue, makeRecord({})})},
                              {"os", "none"}});
    // The definition has to name a weather before the entry. Without one the world stays at 0
    // whatever it is told, as the check after the removal shows.
    core::Defs::getDef("scene", "s1")->set("weather", 1);
    journey.enter("s1", things);
    EXPECT_EQ(main, "quit pk3 weather1 ");
    EXPECT_TRUE(world.isNight());
    EXPECT_EQ(world.weather(), 1);
    // Numbers outside the known kinds fall back to 0. The screen's "weather0 " and the world's "0"
    // are joined, so one comparison covers both the call and the state.
    for (int unknown : {4, 2147483647, -1}) {
        main.clear();
        world.setWeather(unknown);
        EXPECT_EQ(main + std::to_string(world.weather()), "weather0 0") << unknown;
    }
    core::Defs::getDef("scene", "s1")->remove("weather");
    world.setWeather(2);
    EXPECT_EQ(world.weather(), 0) << "such a scene has none of its own";
    EXPECT_EQ(world.nationName(), "仙界");
    EXPECT_TRUE(world.isKuaFu());
    // The text "12,34" is read as the cell 12, 34, and "bad" beside it must not cost r1 its place
    // in the list.
    EXPECT_EQ(game::cellOf(world.getNPCList(false)->get("r1")), (game::Cell{12, 34}));
    // The user with flag 2 is not in the world after the entry, and the relive screen was not
    // opened for anybody.
    EXPECT_FALSE(world.findThing("ghost"));
    EXPECT_EQ(relive, "-");

    auto* stranger = static_cast<Critter*>(world.findThing("r999@1"));
    ASSERT_TRUE(stranger && stranger->parent());
    EXPECT_TRUE(journey.player().canAttack(stranger));
    // The record has no name, so the part of the rid before the @ serves as one.
    EXPECT_EQ(stranger->data()->str("name"), "r999");

    // The map in small, for the navigation box no larger than what is there.
    EXPECT_NEAR(world.iSmallMapScale, world.iSmallMap->width() / double(world.mainEnv()->pathInfo()->mapWidth()), 1e-9);
    EXPECT_LE(world.iNavMapScale, world.iSmallMapScale);
    EXPECT_EQ(mv::MyPVTest::fishBridgeStatus, 0);
}

TEST_F(Scenes, aMissingMapLeadsHome) {
    journey.world().enterScene2(makeRecord({{"eid", "nowhere"}, {"first", 1}}));
    EXPECT_TRUE(journey.until([&] { return !journey.said.empty(); }));
    EXPECT_EQ(journey.said.front(), "地图加载失败，正在送你回村");
    // Between the failed map and the arrival the world is not ready. The way home is asked of the
    // server with QCMD_FLY, and the scene changes when its answer has come.
    EXPECT_FALSE(world.sceneReady);
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_FLY) == 1; }));
    journey.arrive();
    EXPECT_EQ(world.sceneId(), "s1");
    // Reports go out once a minute.
    world.onError("mainQueue", "one");
    journey.settle();
    EXPECT_EQ(journey.heard(CsKeys::QCMD_DEBUG), 1);
    // One report has gone out by now. 61000 milliseconds are a second more than the minute, so the
    // next one is let through.
    journey.advance(61000);
    world.onError("mainQueue", "two");
    EXPECT_TRUE(journey.until([&] { return journey.heard(CsKeys::QCMD_DEBUG) == 2; }));
}

// Home may be missing, or closed: then one enters the game anew.
TEST_F(Scenes, whoHasNowhereToGoStartsAgain) {
    constexpr int refused = 1;
    // The server now refuses each flight home, for both rounds of the loop.
    journey.servers->replace(CsKeys::QCMD_FLY, [](practice::Session& session, practice::Role&, core::Packet&) {
        session.result(CsKeys::QCMD_FLY, refused, "清溪村正在封山");
    });
    // With "nowhere" the player is to be sent home and the flight is refused. With "s1" it is home
    // itself that comes with a bad src, so there is nowhere to send him. Both rounds must end in
    // the same question.
    for (const char* missing : {"nowhere", "s1"}) {
        SCOPED_TRACE(missing);
        world.enterScene2(makeRecord({{"eid", missing}, {"src", "nowhere"}, {"first", 1}}));
        ASSERT_TRUE(journey.until([&] { return bool(journey.yes); }));
        EXPECT_FALSE(world.sceneReady);
        journey.yes();
        ASSERT_TRUE(ui::EntryUI::inst().parent());
        journey.settle();
        journey.role().online = true;  // it is chosen by itself
        ui::EntryUI::inst().doSelectRole();
        journey.arrive();
        EXPECT_EQ(world.sceneId(), "s1");
        EXPECT_TRUE(journey.player().user());
        // Emptied so that the wait in the next round ends at its own question and not at this one.
        journey.yes = nullptr;
    }
}

// A screen that fails keeps nobody out.
TEST_F(Scenes, beginWhateverTheScreensDo) {
    struct Broken : mv::MainPort, mv::GuidePort {
        void reset() override { throw Error("reset"); }
        void updateStickVisible() override { throw Error("stick"); }
        void updatePlayerInfo() override { throw Error("info"); }
        void setWeather(int) override { throw Error("weather"); }
        void enterScene() override { throw Error("guide"); }
    } broken;
    MainPort::set(&broken);
    mv::GuidePort::set(&broken);
    journey.keepErrors = true;
    journey.enter("s1");
    EXPECT_TRUE(world.sceneReady && journey.player().user());
    EXPECT_TRUE(journey.said.empty());
    // Five overrides throw and five errors are kept. Had one failure stopped the calls after it,
    // there would be fewer.
    EXPECT_EQ(journey.errors.size(), 5u);
    // TearDown clears the main and notice ports but not this one, which would go on pointing at a
    // local that is gone.
    mv::GuidePort::set(nullptr);
}

// All in a scene hear of a newcomer, and he himself may, too.
TEST_F(Scenes, nobodyReplacesThePlayer) {
    journey.enter("s1");
    const Critter* me = &journey.me();
    auto echo = at(journey, "id", journey.player().id(), 1, 0, 0);
    // The world hands back the critter it already has for this id. Pointers to the player
    // therefore stay valid, and no second figure is made.
    EXPECT_EQ(world.addUser(echo), me);
    EXPECT_FALSE(me->disposed());
    EXPECT_EQ(relive, "-");
}

// A message that leaves the settings out does not take them away.
TEST_F(Scenes, keepTheSettingsThatTheyDoNotTell) {
    core::Personality& settings = core::Personality::inst();
    settings.updateAll(makeRecord({{"sound_off", "1"}}));
    journey.enter("s1");
    EXPECT_FALSE(settings.soundOn());
}

TEST_F(Scenes, aNumberBelongsToOneThingOnly) {
    journey.enter("s1");
    world.addNPC(at(journey, "rid", "r101@old", 70, 1, 1));
    // The ids differ but the number is the same, so the newcomer drives out the first. A lookup by
    // type and number then has one answer.
    world.addNPC(at(journey, "rid", "r101@new", 70, 1, 1));
    EXPECT_FALSE(world.findThing("r101@old"));
    EXPECT_EQ(world.findThing(mv::NPC, 70), world.findThing("r101@new"));
    // Treasures have none.
    for (const char* id : {"t1", "t2"}) world.addTanBao(at(journey, "id", id, 0, 1, 1));
    // Both came with ind 0, and neither drove the other out.
    EXPECT_TRUE(world.findThing("t1") && world.findThing("t2"));
}

TEST_F(Scenes, othersAreShownAsTheSettingsSay) {
    // The settings are one shared instance that another test changes too, so this test sends its
    // own update before it enters.
    core::Personality::inst().updateAll({});
    journey.enter("s1");
    auto user = at(journey, "id", "friend", 7, 1, 1);
    auto* friendly = static_cast<Critter*>(world.addUser(user));
    auto petRecord = at(journey, "rid", "p1@a", 7, 2, 1);
    // The owner is given by number: 7 is the friend's ind. The pet may have 7 as well, since
    // numbers are kept apart by type.
    petRecord->set("owner", 7);
    auto* pet = static_cast<mv::Pet*>(world.addPet(petRecord));
    auto* seller = static_cast<Critter*>(world.addNPC(at(journey, "rid", "r2@x", 70, 1, 2)));
    auto* me = &journey.me();
    // One sign each for me, friend, pet and seller, in this order. "+--+" means that the friend
    // and his pet are without names.
    auto names = [&] {
        std::string shown;
        for (Critter* each : std::initializer_list<Critter*>{me, friendly, pet, seller})
            shown += each->label()->visible() ? "+" : "-";
        return shown;
    };
    EXPECT_TRUE(friendly->iconized() && pet->iconized());
    EXPECT_FALSE(me->iconized() || seller->iconized());
    EXPECT_EQ(names(), "+--+");
    // A tap shows the name, of the pet's owner with it, until the next one.
    world.clickObject(pet);
    EXPECT_EQ(names(), "++++");
    EXPECT_TRUE(main.ends_with("p1@a "));
    world.clickObject(seller);
    EXPECT_EQ(names(), "+--+");
    world.setHideOtherPlayersName(false);
    world.setHideOtherPlayers(false);
    // Both setters work on what already stands in the scene, with no new entry.
    EXPECT_EQ(names(), "++++");
    EXPECT_FALSE(friendly->iconized() || pet->iconized());
}

TEST_F(Scenes, serversMoveWhatIsNotThePlayers) {
    journey.enter("s1");
    auto* walker = static_cast<Critter*>(world.addNPC(at(journey, "rid", "r2@x", 70, 1, 1)));
    const game::Cell from = walker->pathPosition(), to{from.x + 2, from.y};
    // Kind 1 walks the cells one after another, so the walker is not there yet when the call
    // returns. Kind 2 puts it on the cell at once.
    world.moveCritter(walker, 1, {{from.x + 1, from.y}, to});
    EXPECT_NE(walker->pathPosition(), to);
    EXPECT_TRUE(journey.until([&] { return walker->pathPosition() == to; }));
    world.moveCritter(walker, 2, {from});
    EXPECT_EQ(walker->pathPosition(), from);
    // Neither an unknown kind nor a jump without cells moves the walker.
    world.moveCritter(walker, 9, {to});
    world.moveCritter(walker, 2, {});
    EXPECT_EQ(walker->pathPosition(), from);
    // A long way is walked step by step. Who has more of one left when the next comes begins anew where that does.
    std::vector<game::Cell> way;
    // The way swings between from.x + 1 for odd i and from.x for even i: 60 steps that stay beside
    // the start.
    for (int i = 1; i <= 60; ++i) way.push_back({from.x + i % 2, from.y});
    world.moveCritter(walker, 1, way);
    journey.frames(10);
    EXPECT_GT(walker->stepsLeft(), 50u);
    world.moveCritter(walker, 1, {{from.x, from.y + 5}, {from.x, from.y + 6}});
    EXPECT_EQ(walker->pathPosition(), (game::Cell{from.x, from.y + 5}));
    // The new way has two cells. The walker is put on the first, which leaves one step.
    EXPECT_EQ(walker->stepsLeft(), 1u);

    Critter& me = journey.me();
    const game::Cell here = me.pathPosition();
    // A walk told for the player himself is passed over, even after twenty frames, while kind 2
    // moves him too.
    world.moveCritter(&me, 1, {{here.x + 1, here.y}});
    journey.frames(20);
    EXPECT_EQ(me.pathPosition(), here);
    world.moveCritter(&me, 2, {{here.x + 1, here.y}});
    EXPECT_EQ(me.pathPosition(), (game::Cell{here.x + 1, here.y}));
}

// Whoever is hit loses what the server says, whether or not there is something to see.
TEST_F(Scenes, hitsCountWithoutTheAttacker) {
    journey.enter("s1");
    auto record = at(journey, "rid", "r101@x", 70, 1, 1);
    record->set("hp", 60);
    auto* fox = static_cast<Critter*>(world.addNPC(record));
    // The attrs are pairs of code and value. The value is what remains and not what is lost: 60
    // becomes 20.
    auto hit = makeRecord({{"type", int(mv::NPC)}, {"ind", 70}, {"attrs", makeList({3, 20})}});
    auto gone = makeRecord({{"type", int(mv::NPC)}, {"ind", 71}, {"attrs", makeList({3, 20})}});
    // Nobody in the scene has number 99 or 71. The hit on 71 stands first in the list, so finding
    // no one there must not end the work on the rest.
    world.playAttack(
        makeRecord({{"kid", "k4.1"}, {"srcType", int(mv::USER)}, {"src", 99}, {"hs", makeList({gone, hit})}}));
    EXPECT_EQ(fox->data()->integer("hp"), 20);
}

// The row for m2 shows that the definition counts and not the id: both its paths lead to m30. An
// id of no known kind, such as x, comes back as it is.
TEST(ResourcePaths, followTheDefinitions) {
    Journey journey;
    for (auto [id, path, icon] : {std::tuple("u11", "user/u11", "icon/user/u11"),
                                  {"r1", "npc/r1", "icon/npc/r1"},
                                  {"m2", "mounts/m30", "icon/mount/m30"},
                                  {"r999", "npc/r999", "icon/npc/r999"},
                                  {"i31", "i31", "icon/item/i31"},
                                  {"x", "x", "x"}}) {
        EXPECT_EQ(journey.world().getResourcePath(id), path);
        EXPECT_EQ(mv::World::getIconResourcePath(id), icon);
    }
}
