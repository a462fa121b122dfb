// Opening a window with 200 controls, up to its first picture. It has to fit into one frame.
#include <benchmark/benchmark.h>

#include "benchmarks/LargeWindow.h"
#include "stage/loop/Frames.h"
#include "support/Toolkit.h"

namespace {

using namespace stage;

void openingAWindow(benchmark::State& state) {
    test::Toolkit game;
    for (auto _ : state) {
        auto window = bench::largeWindow();
        window->show();
        game.stage.draw();
        state.PauseTiming();
        window->hide();
        state.ResumeTiming();
    }
    // The part of a frame's time that it takes, to be below 1.
    state.counters["of_a_frame"] = benchmark::Counter(
        1.0 / Frames::rate, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(openingAWindow)->Unit(benchmark::kMillisecond);

}  // namespace
