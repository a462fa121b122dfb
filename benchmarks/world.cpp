// What searching for paths costs on a large scene.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>

#include "support/PathGrids.h"

using namespace game;

namespace {

constexpr int side = 400;

// Walls from one edge almost to the other, left and right in turn: the longest way there is.
test::GridRows maze() {
    test::GridRows rows(side, std::string(side, '.'));
    for (int y = 20; y < side; y += 20) {
        rows[y].assign(side, '#');
        rows[y][y % 40 == 0 ? 0 : side - 1] = '.';
    }
    return rows;
}

// Houses of a town, with streets between them.
test::GridRows town() {
    test::GridRows rows(side, std::string(side, '.'));
    std::mt19937 chance(1);
    for (int house = 0; house < 900; ++house) {
        int x = 5 + chance() % (side - 20), y = 5 + chance() % (side - 20), width = 3 + chance() % 10,
            height = 3 + chance() % 10;
        for (int row = y; row < y + height; ++row) rows[row].replace(x, width, width, '#');
    }
    return rows;
}

void findPath(benchmark::State& state, test::GridRows (*rows)()) {
    auto grid = test::gridOf(rows());
    size_t steps = 0;
    for (auto _ : state) {
        std::vector<Cell> path;
        if (!grid->findPath({1, 1}, {side - 2, side - 2}, path)) return state.SkipWithError("there was no path");
        steps = path.size();
    }
    state.counters["steps"] = static_cast<double>(steps);
}
BENCHMARK_CAPTURE(findPath, town, town)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(findPath, maze, maze)->Unit(benchmark::kMillisecond);

// The yardstick: reaching every cell of the maze once, in an array and without any choice.
void floodPlainly(benchmark::State& state) {
    const test::GridRows rows = maze();
    for (auto _ : state) {
        std::vector<int> steps(side * side, -1), reached{side + 1};
        steps[side + 1] = 0;
        for (size_t next = 0; next < reached.size(); ++next) {
            int x = reached[next] % side, y = reached[next] / side;
            for (int ny = std::max(0, y - 1); ny <= std::min(side - 1, y + 1); ++ny) {
                for (int nx = std::max(0, x - 1); nx <= std::min(side - 1, x + 1); ++nx) {
                    int cell = ny * side + nx;
                    if (steps[cell] >= 0 || rows[ny][nx] == '#') continue;
                    steps[cell] = steps[reached[next]] + 1;
                    reached.push_back(cell);
                }
            }
        }
        benchmark::DoNotOptimize(reached);
    }
}
BENCHMARK(floodPlainly)->Unit(benchmark::kMillisecond);

// Fifty creatures plan their walks through the town at once.
void findPathsOfATick(benchmark::State& state) {
    auto grid = test::gridOf(town());
    std::mt19937 chance(2);
    auto freeCell = [&](Cell near) {
        for (;;) {
            Cell cell{int(near.x + chance() % 41) - 20, int(near.y + chance() % 41) - 20};
            if (!grid->isBlock(cell)) return cell;
        }
    };
    std::vector<std::pair<Cell, Cell>> walks;
    for (int i = 0; i < 50; ++i) {
        Cell from = freeCell({int(chance() % side), int(chance() % side)});
        walks.emplace_back(from, freeCell(from));
    }
    std::vector<Cell> path;
    for (auto _ : state) {
        for (auto [from, to] : walks) {
            path.clear();
            benchmark::DoNotOptimize(grid->findPath(from, to, path));
        }
    }
}
BENCHMARK(findPathsOfATick)->Unit(benchmark::kMillisecond);

}  // namespace
