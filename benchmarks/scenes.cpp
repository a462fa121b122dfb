// What changing the scene costs, and whether anything stays behind.
#include <benchmark/benchmark.h>

#include <fstream>

#include "practice/scene/Person.h"
#include "practice/scene/Scene.h"
#include "support/Folders.h"
#include "support/TestStage.h"

namespace {

// The first two numbers in statm are the total and the resident size in pages. With pages of 4096
// bytes, 25,600 of them are 100 MB. If the file cannot be read, the result is 0.
double residentMegabytes() {
    constexpr double pagesToMegabytes = 4096.0 / (1 << 20);
    double size = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * pagesToMegabytes;
}

void sceneChange(benchmark::State& state) {
    test::TestStage test;
    auto scene = practice::Scene::open(test::built());
    auto enter = [&](const std::string& id) {
        scene->enter(id);
        // A change counts as done only when the id is the new one, nothing is loading and the
        // player's own figure is ready.
        test.until([&] { return scene->sceneId() == id && !scene->loadingScene() && scene->me()->ready(); }, 60000);
        test.frames(6);
    };
    // Goes to s2 and s1 in turn and remembers which is next. Both the 60 rounds and the 1000
    // measured ones are even, so both readings are taken in s1; an odd number would compare two
    // different scenes.
    auto there = [&, second = true]() mutable {
        enter(second ? "s2" : "s1");
        second = !second;
    };
    // The first rounds fill the caches and pools.
    for (int i = 0; i < 60; ++i) there();
    double objects = double(stage::Object::living()), memory = residentMegabytes();
    for (auto _ : state) there();
    state.counters["more_objects"] = double(stage::Object::living()) - objects;
    state.counters["more_MB"] = residentMegabytes() - memory;
    state.counters["MB"] = residentMegabytes();
}
BENCHMARK(sceneChange)->Unit(benchmark::kMillisecond)->Iterations(1000);

}  // namespace
