// What moving and touching things costs in large trees.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <numeric>
#include <random>

#include "median.h"
#include "stage/display/Sprite.h"
#include "stage/display/Stage.h"
#include "threadTime.h"

using namespace stage;

namespace {

using Tree = std::vector<Ref<Sprite>>;

// Each object is put into the one that parentOf names, which comes before it.
template <class F>
Tree grow(int count, F parentOf) {
    Tree tree;
    for (int i = 0; i < count; ++i) {
        auto sprite = make<Sprite>();
        sprite->graphics().fill(0).rect(0, 0, 10, 10);
        sprite->setPosition(i % 50, i % 30);
        if (i > 0) tree[parentOf(i)]->add(sprite);
        tree.push_back(sprite);
    }
    return tree;
}

Tree chain(int count) {
    return grow(count, [](int i) { return i - 1; });
}
Tree wide(int count) {
    return grow(count, [](int) { return 0; });
}
Tree branching(int count) {
    return grow(count, [](int i) { return (i - 1) / 5; });
}
Tree turned(int count) {
    Tree tree = branching(count);
    for (int i = 0; i < count; ++i) tree[i]->setRotation(i % 90);
    return tree;
}

// Moves every object and reads where it then is: each at once, or all after all have moved.
double moveAndMeasure(const Tree& tree, const std::vector<int>& order, bool atOnce) {
    static double step = 0;
    step = step == 0 ? 1 : 0;
    double sum = 0;
    for (int i : order) {
        tree[i]->setX(i % 50 + step);
        if (atOnce) sum += tree[i]->boundsIn(nullptr).x;
    }
    if (!atOnce)
        for (int i : order) sum += tree[i]->boundsIn(nullptr).x;
    return sum;
}

// `growth` is how much longer one large tree takes than sixteen small ones with as many objects together: 1 is in
// proportion, 16 is by the square. Both fill the caches alike, and as they take turns, they have the same neighbours.
void moving(benchmark::State& state, Tree (*make)(int), bool atOnce, bool shuffled) {
    auto orderOf = [&](int count) {
        std::vector<int> order(count);
        std::iota(order.begin(), order.end(), 0);
        if (shuffled) std::shuffle(order.begin(), order.end(), std::mt19937(1));
        return order;
    };
    Tree tree = make(2000);
    std::vector<int> order = orderOf(2000);
    for (auto _ : state) benchmark::DoNotOptimize(moveAndMeasure(tree, order, atOnce));

    constexpr int objects = 4000, smallTrees = 16;
    const Tree large = make(objects);
    Tree small;
    for (int i = 0; i < smallTrees; ++i) std::ranges::copy(make(objects / smallTrees), std::back_inserter(small));
    order = orderOf(objects);
    const auto timeOf = [&](const Tree& all) {
        const double start = threadTime();
        // There and back, so that each time all of them move.
        for (int i = 0; i < 2; ++i) benchmark::DoNotOptimize(moveAndMeasure(all, order, atOnce));
        return threadTime() - start;
    };
    std::vector<double> ratios(15);
    for (double& ratio : ratios) ratio = timeOf(large) / timeOf(small);
    const double growth = median(ratios);
    state.counters["growth"] = growth;
    if (growth > 3) state.SkipWithError("the cost grows with the square of the tree");
}

// A pointer over 3,000 things that lie side by side, always between them, so that none ends the search.
void pointing(benchmark::State& state) {
    Stage& stage = Stage::inst();
    Tree things = wide(3000);
    for (int i = 1; i < 3000; ++i) things[i]->setPosition(i % 60 * 20, i / 60 * 14);
    things[0]->graphics().clear();
    things[0]->setPosition(0, 0);
    stage.add(things[0]);
    int found = 0, x = 0;
    for (auto _ : state) {
        x = (x + 1) % 59;
        found += stage.objectAt({x * 20 + 15.0, 300}) != nullptr;
    }
    if (found > 0) state.SkipWithError("something was found where nothing is");
    stage.removeAll();
}

}  // namespace

BENCHMARK_CAPTURE(moving, chain, chain, true, false)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(moving, chain_shuffled, chain, false, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(moving, wide, wide, true, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(moving, branching, branching, true, true)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(moving, turned, turned, false, true)->Unit(benchmark::kMicrosecond);
BENCHMARK(pointing)->Unit(benchmark::kMicrosecond);
