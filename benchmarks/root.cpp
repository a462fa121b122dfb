// The spine of the game: how soon it shows its first screen, and what the queue of the world's updates adds.
#include <benchmark/benchmark.h>

#include <chrono>

#include "app/MainHandler.h"
#include "benchmarks/OwnProcess.h"
#include "mv/AttrCode.h"
#include "mv/thing/Critter.h"
#include "support/Journey.h"
#include "support/StartedGame.h"

using namespace stage;

namespace {

using own_process::processorTime;

// Reads the clock between the steps and reports the differences in the order of the names in
// startToEntryScreen. The first reading is reported as it is, as the time used before this
// function began. Readings of 0.1, 0.4, 1.5 and 1.6 s give 0.1, 0.3, 1.1 and 0.1.
[[noreturn]] void showEntryScreen() {
    const double linked = processorTime();
    auto* game = new test::StartedGame;
    const double started = processorTime();
    game->until([&] { return game->seen("btnLogin"); });
    const double loaded = processorTime();
    game->picture();
    own_process::report({linked, started - linked, loaded - started, processorTime() - loaded});
}

void startToEntryScreen(benchmark::State& state) {
    // In the process that run() starts, this call does not return, so the loop is left to the
    // process that collects the numbers.
    if (own_process::inside()) showEntryScreen();
    const char* parts[] = {"linking_s", "init_s", "loading_s", "drawing_s"};
    double sums[4] = {};
    for (auto _ : state) {
        const own_process::Turn turn = own_process::run("startToEntryScreen");
        state.SetIterationTime(turn.time);
        for (size_t i = 0; i < turn.numbers.size(); ++i) sums[i] += turn.numbers[i];
    }
    // Means over the turns, in seconds, while the time of the benchmark itself is shown in
    // milliseconds.
    for (int i = 0; i < 4; ++i) state.counters[parts[i]] = sums[i] / double(state.iterations());
}
BENCHMARK(startToEntryScreen)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5);

// Built at the first call and then shared by the benchmarks below, so what one of them leaves in
// the world is there for the next.
test::Journey& journey() {
    static test::Journey journey;
    return journey;
}

template <class F>
double seconds(F work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// 125 monsters come, walk, are hurt and go: 500 updates, queued and worked off, and the same calls made directly.
void queuedUpdates(benchmark::State& state) {
    using core::WorldUpdate;
    // The monsters take the numbers 1000 to 1124. Moving, wounding and removing find them by these
    // numbers alone, so no other creature in the world may have one of them.
    constexpr int monsters = 125, first = 1000, walk = 1;
    const game::Cell here = journey().me().pathPosition();
    auto way = make<game::CellPath>(std::vector{here, game::Cell{here.x + 1, here.y}});
    auto arrival = [&](int i) {
        return makeRecord({{"eid", "s1"},
                           {"rid", "r101@q" + std::to_string(i)},
                           {"ind", first + i},
                           {"pos_x", here.x},
                           {"pos_y", here.y}});
    };
    auto wound = [](int i) {
        return makeRecord({{"type", mv::NPC + 0}, {"trg", first + i}, {"attrs", makeList({mv::ATTR_HP + 0, 50})}});
    };
    app::MainHandler& handler = app::MainHandler::inst();
    mv::World& world = journey().world();
    double queued = 0, direct = 0;
    for (auto _ : state) {
        std::vector<Ref<Record>> arrivals, wounds;
        // The first half is for the queue, the second for the direct calls, so neither gets
        // records that the other has already used. The remainder makes the halves equal: entries 5
        // and 130 both describe number 1005. Building them is not timed.
        for (int i = 0; i < 2 * monsters; ++i) {
            arrivals.push_back(arrival(i % monsters));
            wounds.push_back(wound(i % monsters));
        }
        const double time = seconds([&] {
            // The order matters: a monster must have come before it can be moved or hurt. As each
            // one is removed at the end, the direct calls and the next iteration can use the same
            // numbers again.
            for (int i = 0; i < monsters; ++i) {
                handler.queueUpdate(WorldUpdate::AddNPC, {arrivals[i]});
                handler.queueUpdate(WorldUpdate::MoveNPC, {walk, first + i, way});
                handler.queueUpdate(WorldUpdate::ChangeAttrs, {wounds[i]});
                handler.queueUpdate(WorldUpdate::RemoveNPC, {first + i});
            }
            // Works off the queue, so it has to be inside the timed work; without it only the
            // queueing would be measured.
            handler.frameScript();
        });
        state.SetIterationTime(time);
        queued += time;
        direct += seconds([&] {
            for (int i = 0; i < monsters; ++i) {
                world.addNPC(arrivals[monsters + i]);
                world.moveCritter(world.findThing(mv::NPC, first + i)->critter(), walk, way->cells);
                const Record& change = *wounds[monsters + i];
                game::Thing* thing = world.findThing(change.integer("type"), change.integer("trg"));
                // The list holds the attribute's code and then its value, here ATTR_HP and 50.
                // Reading the record and finding the thing are part of the direct time on purpose
                // of comparison: the queued update starts from the same record.
                thing->setAttrValue(change.list("attrs")->get(0).integer(), change.list("attrs")->get(1).integer());
                world.removeThing(world.findThing(mv::NPC, first + i));
            }
        });
    }
    // Compares the sums of both ways: 1.2 means that the queue adds a fifth to the bare calls.
    // Only the queued part is given to the library as the iteration's time.
    state.counters["ratio"] = queued / direct;
}
BENCHMARK(queuedUpdates)->UseManualTime()->Unit(benchmark::kMicrosecond);

void emptyTick(benchmark::State& state) {
    // Called before the loop so that building the journey is not counted as part of the first
    // tick.
    journey();
    for (auto _ : state) app::MainHandler::inst().frameScript();
}
BENCHMARK(emptyTick);

}  // namespace
