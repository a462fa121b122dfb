// Every screen of the game, opened for the first time in a run: the slowest frame of each opening, and the memory in
// use when all of them have been open. Only the first picture of all may take longer.
//
// Here the processor lays the finished pictures over each other, which elsewhere a graphics chip does. That is measured
// by painting the open screen once more, and left out; `whole_frame` has it.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstring>
#include <map>
#include <memory>

#include "benchmarks/OwnProcess.h"
#include "benchmarks/median.h"
#include "benchmarks/threadTime.h"
#include "practice/server/Serving.h"
#include "stage/draw/KeptImage.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/loop/Frames.h"
#include "support/Screens.h"

namespace {

using namespace stage;

constexpr int screenWidth = 1280, screenHeight = 720, turns = 3, told = 6;
constexpr double longestFrame = 12, mostMemory = 150;  // ms, MB

double heap() {
    const struct mallinfo2 used = mallinfo2();
    return double(used.uordblks + used.hblkhd) / 1e6;
}

// Memory costs most when it is first touched, and how much depends on the machine. The game has it all from here on, so
// that its own work is measured.
void touchMemory() {
    constexpr size_t block = 1 << 20, blocks = 600;
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, INT_MAX);
    std::vector<std::unique_ptr<char[]>> all;
    for (size_t i = 0; i < blocks; ++i) std::memset(all.emplace_back(new char[block]).get(), 1, block);
}

// The longest work from one picture to the next, or from the beat of a frame to its picture: answers of the servers,
// timers and drawing. What workers and servers do holds nobody up.
struct SlowestFrame : MemoryScreen {
    SlowestFrame() : MemoryScreen(screenWidth, screenHeight) {}
    void onMade() override {
        Frames::each().add({this, &SlowestFrame::pass});
        practice::Serving::heard = [this](bool begins) {
            if (begins) served = threadTime();
            start += threadTime() - served;
        };
    }
    void end() override {
        MemoryScreen::end();
        pass();
        if (!first) first = std::exchange(slowest, 0);
    }
    void pass() {
        const double now = threadTime();
        slowest = std::max(slowest, now - start);
        start = now;
    }
    double start = threadTime(), served = 0, slowest = 0, first = 0;
};

// What a screen takes once all of it is ready.
double repainting(Stage& stage) {
    double least = INFINITY;
    for (int i = 0; i < 3; ++i) {
        stage.redrawAll();
        const double start = threadTime();
        stage.draw();
        least = std::min(least, threadTime() - start);
    }
    return least;
}

[[noreturn]] void openAll() {
    touchMemory();
    std::vector<std::string> names;
    std::vector<double> numbers;
    test::Screens player(screenWidth, screenHeight);
    auto frame = make<SlowestFrame>();
    player.stage.open(frame);
    double slowest = 0;
    player.visit([&](const std::string& screen) {
        frame->pass();
        names.push_back(screen);
        slowest = std::max(slowest, frame->slowest);
        numbers.push_back(std::max(0., frame->slowest - repainting(player.stage)));
        frame->pass();
        frame->slowest = 0;
    });
    numbers.push_back(slowest);
    numbers.push_back(frame->first);
    // A moment later, what was closed has let go of its pictures.
    Clock::advance(2 * KeptImage::keptFor);
    player.frames(2);
    numbers.push_back(heap());
    own_process::report(numbers, names);
}

void firstOpenings(benchmark::State& state) {
    if (own_process::inside()) openAll();
    std::map<std::string, std::vector<double>> frames;
    std::vector<double> wholeFrame, firstPicture, memory;
    for (auto _ : state) {
        const own_process::Turn turn = own_process::run("firstOpenings");
        state.SetIterationTime(turn.time);
        if (turn.names.empty() || turn.numbers.size() != turn.names.size() + 3)
            return state.SkipWithError("the screens did not open");
        for (size_t i = 0; i < turn.names.size(); ++i) frames[turn.names[i]].push_back(turn.numbers[i]);
        wholeFrame.push_back(turn.numbers[turn.names.size()]);
        firstPicture.push_back(turn.numbers[turn.names.size() + 1]);
        memory.push_back(turn.numbers.back());
    }
    std::vector<std::pair<double, std::string>> slowest;
    for (const auto& [screen, times] : frames) slowest.emplace_back(median(times), screen);
    std::ranges::sort(slowest, std::greater());
    for (size_t i = 0; i < told && i < slowest.size(); ++i) state.counters[slowest[i].second] = slowest[i].first;
    state.counters["screens"] = double(slowest.size());
    state.counters["whole_frame"] = median(wholeFrame);
    state.counters["first_picture"] = median(firstPicture);  // when nothing is there yet
    state.counters["heap_MB"] = median(memory);
    // An error hides the counters, so it says them itself.
    std::string error;
    if (slowest[0].first > longestFrame)
        error = slowest[0].second + " opens too slowly: " + std::to_string(slowest[0].first) + " ms";
    else if (median(memory) > mostMemory)
        error = "closed screens keep too much memory: " + std::to_string(median(memory)) + " MB";
    if (!error.empty()) state.SkipWithError(error.c_str());
}
BENCHMARK(firstOpenings)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(turns);

}  // namespace
