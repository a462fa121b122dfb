/*
 * Times how long the stage takes to pass a mouse move on to a crowd of nested sprites, where only
 * the 30 outer panels listen and the cells inside them are what is painted.
 */
#include <benchmark/benchmark.h>

#include "support/TestStage.h"

using namespace stage;

// A pointer that moves over 3,000 objects, three levels deep, some of them with listeners.
static void pointerMove(benchmark::State& state) {
    static test::TestStage test;
    // The stage outlives this call, and the listeners of an earlier one refer to its `heard`,
    // which is gone. They have to leave before the pointer moves.
    test.stage.removeAll();
    int heard = 0;
    for (int i = 0; i < 30; ++i) {
        auto panel = make<Sprite>();
        panel->setPosition(i % 6 * 210, i / 6 * 140);
        panel->listen(PointerEvent::MOVE, {panel.get(), "move", [&](Event&) { ++heard; }});
        for (int j = 0; j < 33; ++j) {
            auto row = make<Sprite>();
            row->setPosition(j % 11 * 18, j / 11 * 44);
            for (int k = 0; k < 2; ++k) {
                auto cell = make<Sprite>();
                cell->graphics().fill(0x336699).rect(0, k * 20, 16, 18);
                row->add(cell);
            }
            panel->add(row);
        }
        test.stage.add(panel);
    }
    int step = 0;
    // The steps of 37 and 23 wrap at the edges of the screen: step 35 is at x = 1295 % 1280 = 15.
    for (auto _ : state) {
        ++step;
        test.stage.pointerInput().mouseMove({double(step * 37 % 1280), double(step * 23 % 720)});
    }
    state.counters["heard"] = double(heard) / step;
    if (heard == 0) state.SkipWithError("the pointer met nothing");
}
BENCHMARK(pointerMove)->Unit(benchmark::kMicrosecond);
