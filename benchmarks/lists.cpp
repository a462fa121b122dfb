// Dragging a list of 1,000 rows, beside one with hardly more rows than can be seen.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>

#include "coe/ListItem.h"
#include "coe/ListView.h"
#include "stage/display/Stage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/input/PointerInput.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

// A list with a given number of rows and the finger that drags it. Both lists have the same size
// and share the one stage, so they differ only in how many rows lie out of sight.
struct Dragged {
    Ref<ListView> list = make<ListView>();
    Stage& stage = Stage::inst();

    explicit Dragged(int rows) {
        list->setWidth(1000);
        list->setHeight(600);
        for (int i = 0; i < rows; ++i) list->addItem<ListItem>()->setText("第" + std::to_string(i + 1) + "行 白鹤门");
        list->refresh();
    }
    // Seconds of work for each frame in which a finger moves the rows, up and back again.
    double frames(int count) {
        stage.add(list);
        stage.pointerInput().touchPress(1, {500, 300});
        // Draws the list once before the clock starts, so that its first picture after being added
        // is not counted.
        stage.draw();
        std::clock_t start = std::clock();
        for (int i = 0; i < count; ++i) {
            // With 20 frames the finger goes up by 0, 8 and so on to 72, and back to 0, so each
            // call leaves the rows where it found them.
            stage.pointerInput().touchMove(1, {500, 300.0 - 8 * std::min(i, count - 1 - i)});
            stage.draw();
        }
        double passed = double(std::clock() - start) / CLOCKS_PER_SEC;
        stage.pointerInput().touchRelease(1, {500, 300});
        // The other list is dragged next on the same stage and must not be drawn together with
        // this one.
        list->removeFromParent();
        return passed / count;
    }
};

void draggingALongList(benchmark::State& state) {
    test::Toolkit::load("coe");
    Stage::inst().open(make<MemoryScreen>(1280, 720));
    Dragged longList(1000), shortList(24);
    double longTime = 0, shortTime = 0;
    for (auto _ : state) {
        longTime += longList.frames(20);
        shortTime += shortList.frames(20);
    }
    state.counters["frame_us"] = longTime / double(state.iterations()) * 1e6;
    state.counters["short_list_us"] = shortTime / double(state.iterations()) * 1e6;
    // Stays near 1 as long as the work of a frame does not grow with the rows that are out of
    // sight.
    state.counters["ratio"] = longTime / shortTime;
}
BENCHMARK(draggingALongList)->Unit(benchmark::kMillisecond);

}  // namespace
