// What the order of a crowded layer costs.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>

#include "game/world/Env.h"
#include "game/world/thing/Thing.h"

using namespace game;

namespace {

struct Stone : Thing {};

// Every sorting after all things have moved; the limit is half a millisecond for 1,000.
void depthOrder(benchmark::State& state) {
    auto layer = make<Env>(Env::MAIN);
    std::vector<Ref<Stone>> stones(state.range(0));
    for (auto& stone : stones) {
        stone = make<Stone>();
        layer->add(stone);
    }
    std::mt19937 chance(1);
    for (auto _ : state) {
        state.PauseTiming();
        for (auto& stone : stones) stone->setPosition(chance() % 2000, chance() % 2000);
        layer->iDepthChanged = true;
        state.ResumeTiming();
        for (int tick = 0; tick < Env::cfg_sortIntervalByFrame; ++tick) layer->frameScript();
    }
}

// The yardstick: the same number of places put in order by themselves.
void plainSort(benchmark::State& state) {
    std::mt19937 chance(1);
    std::vector<std::pair<double, int>> places(state.range(0));
    for (auto _ : state) {
        state.PauseTiming();
        for (auto& place : places) place = {chance() % 2000, 0};
        state.ResumeTiming();
        std::sort(places.begin(), places.end());
        benchmark::DoNotOptimize(places.data());
    }
}

}  // namespace

BENCHMARK(plainSort)->Arg(1000)->Unit(benchmark::kMicrosecond);
BENCHMARK(depthOrder)->Arg(1000)->Unit(benchmark::kMicrosecond);
