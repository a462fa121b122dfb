// Entering scenes of the game's world.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <optional>

#include "Growth.h"
#include "mv/addin/LabelImpl.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"

using namespace test;
using namespace stage;

namespace {

constexpr int users = 100, monsters = 60, pets = 40;

// Made on first use rather than at program start. Both benchmarks share this one world, so each
// has to enter its scene before it measures.
Journey& journey() {
    static Journey journey;
    return journey;
}

// A block of 20 by 10 cells around the player: for 45 it is 5 to the left and 3 up. Indices 0 to
// 199 give different cells.
game::Cell cellOf(int i) {
    const game::Cell here = journey().me().pathPosition();
    return {here.x - 10 + i % 20, here.y - 5 + i / 20};
}

// 200 creatures as the servers describe them, in what two dozen of them wear.
Ref<Record> crowd() {
    // The index runs on through the three kinds (users from 0, monsters from 100, pets from 160),
    // so no two creatures get the same cell.
    auto place = [](Ref<Record> record, int i) {
        record->set("pos_x", cellOf(i).x);
        record->set("pos_y", cellOf(i).y);
        return record;
    };
    auto us = make<List>(), ns = make<List>(), ps = make<List>();
    for (int i = 0; i < users; ++i)
        us->add(place(makeRecord({{"id", "v" + std::to_string(i)},
                                  {"ind", 100 + i},
                                  {"name", "游人" + std::to_string(i)},
                                  {"faction", 1 + i % 3},
                                  {"sex", 1 + i % 2},
                                  {"equips", makeList({makeRecord({{"rid", i % 2 ? "i11@a" : "i12@a"}}),
                                                       makeRecord({{"rid", "i1@a"}})})},
                                  {"stm", makeList({1, 100, 3, 80})}}),
                      i));
    for (int i = 0; i < monsters; ++i)
        ns->add(place(
            makeRecord(
                {{"rid", "r" + std::to_string(101 + i % 4) + "@b" + std::to_string(i)}, {"ind", 100 + i}, {"flag", 4}}),
            users + i));
    // Each pet belongs to the user of the same index: the part after @ is that user's id, and
    // owner is his ind.
    for (int i = 0; i < pets; ++i)
        ps->add(place(makeRecord({{"rid", "p1@v" + std::to_string(i)}, {"ind", 100 + i}, {"owner", 100 + i}}),
                      users + monsters + i));
    return makeRecord({{"us", us}, {"ns", ns}, {"ps", ps}});
}

// Elapsed time in milliseconds, so SetIterationTime(), which takes seconds, needs it divided by
// 1000.
template <class F>
double milliseconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The yardstick: the same figures and labels on the engine alone.
struct Plain : game::CritterBase {
protected:
    Ref<game::Label> createLabel() override { return make<mv::LabelImpl>(); }
};

void addPlainly(const Record& things) {
    mv::World& world = journey().world();
    for (const char* kind : {"us", "ns", "ps"})
        for (const Value& item : *things.list(kind)) {
            // Of the three lists the users' alone has an id; the others are known by their rid.
            const bool user = item["id"].truthy();
            const std::string name = item[user ? "id" : "rid"].str();
            // For the first user "u11", faction and then sex. The paths of weapon and clothing
            // below drop the "u" and end in 11. Monsters and pets get an empty figure.
            const std::string figure = user ? "u" + item["faction"].str() + item["sex"].str() : "";
            auto* critter =
                world.addThing<Plain>(name, figure, 1, -1, {item["pos_x"].integer(), item["pos_y"].integer()}, {});
            if (user) {
                critter->enableAvatar();
                critter->setWeapon("user/wq_1_" + figure.substr(1));
                critter->setClothing("user/yf_1_" + figure.substr(1));
            }
            critter->setLabelColor("#ffffff");
            // Monsters and pets carry no name in crowd(), so their rid is offered in its place.
            critter->label()->setNameAndTitle(item["name"].str(name));
        }
}

void enterCrowdedScene(benchmark::State& state) {
    journey().enter("s1");
    journey().world().addThings(crowd());  // their figures are there from now on
    // Leaves the figures a hundred frames to arrive, so that loading does not fall on whichever
    // side comes first.
    journey().frames(100);
    double ours = 0, bare = 0, longest = 0;
    for (auto _ : state) {
        // Both sides in each turn, each in a scene entered afresh, so that neither finds the
        // other's creatures.
        for (bool plainly : {false, true}) {
            journey().enter("s1");
            // Hidden players or names would make a side cheaper, so both are switched on again
            // after entering.
            journey().world().setHideOtherPlayers(false);
            journey().world().setHideOtherPlayersName(false);
            // Made after entering, because the cells depend on where the player stands, and before
            // the clock starts.
            Ref<Record> things = crowd();
            double time = milliseconds([&] { plainly ? addPlainly(*things) : journey().world().addThings(things); });
            // The frame that follows belongs to the cost too: work that adding puts off until then
            // would otherwise go unseen.
            const double frame = milliseconds([] { journey().frames(); });
            (plainly ? bare : ours) += time + frame;
            if (plainly) continue;
            state.SetIterationTime((time + frame) / 1000);
            // The longest single stretch, adding or frame, not their sum: the longest that the
            // player sees nothing move.
            longest = std::max({longest, time, frame});
        }
    }
    state.counters["bare_ms"] = bare / double(state.iterations());
    state.counters["ratio"] = ours / bare;
    state.counters["longest_ms"] = longest;
}
BENCHMARK(enterCrowdedScene)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

// What 400 further changes of scene add to the memory in use.
void changeScenes(benchmark::State& state) {
    constexpr int before = 100, all = 500;
    for (auto _ : state) {
        // Growth takes its starting level when constructed, so the optional holds that back until
        // turn 100, when both scenes have been entered many times and what they keep for good is
        // in place.
        std::optional<Growth> growth;
        for (int i = 0; i < all; ++i) {
            // Alternates between two scenes so that each step is a real change, with a full crowd
            // in each.
            journey().enter(i % 2 ? "s2" : "s1", crowd());
            if (i == before) growth.emplace();
        }
        growth->report(state);
    }
}
// One turn holds the whole series; a second would start from a world already warmed up.
BENCHMARK(changeScenes)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
