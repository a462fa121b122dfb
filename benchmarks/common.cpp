// The common library, each task beside the plain library that does the same.
#include <benchmark/benchmark.h>
#include <zlib.h>

#include <cstdio>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "game/Timers.h"
#include "game/json/JSONrev.h"
#include "game/zip/UnzipAsync.h"
#include "game/zip/ZipFile.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/TemporaryFolder.h"

using namespace game;

namespace {

// A list of things as the server sends them.
const std::string& things() {
    // Built once, on first use, so both readers get the very same text and its making is not
    // timed.
    static const std::string text = [] {
        auto list = make<List>();
        std::string result;
        // The size is looked at before each thing is added, so the text ends with the first thing
        // that passes two million bytes.
        for (int i = 0; result.size() < 2'000'000; ++i) {
            Record thing{{"id", "r" + std::to_string(i)},
                         {"name", "青龙寺守卫"},
                         {"lvl", i % 120},
                         {"hp", i * 37 % 10007},
                         {"x", i * 0.25},
                         {"dead", i % 7 == 0},
                         {"own", nullptr},
                         {"desc", "说：\"欢迎来到长安城\"\n请小心"}};
            thing.set("pos", makeList({i % 300, i % 211}));
            // The first thing opens the array and the later ones bring their comma; the bracket
            // that closes it is added on return.
            result += (i ? "," : "[") + JSONrev::encode(thing.copy());
        }
        return result + "]";
    }();
    return text;
}

void readJSON(benchmark::State& state) {
    const std::string& text = things();
    for (auto _ : state) benchmark::DoNotOptimize(JSONrev::decode(text));
}
void readJSONPlainly(benchmark::State& state) {
    const std::string& text = things();
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(text));
}
BENCHMARK(readJSON)->Unit(benchmark::kMillisecond);
BENCHMARK(readJSONPlainly)->Unit(benchmark::kMillisecond);

// A frame of the scheduler with so many entries that wait.
void tickIdleEntries(benchmark::State& state) {
    Clock::makeVirtual();
    // Serves as nothing but an owner for the callbacks, and so has to outlive their removal below.
    auto owner = make<Blob>();
    std::vector<Delegate<void()>> callbacks;
    // A name of its own for each callback, so that the entries differ although owner and function
    // are alike.
    for (int i = 0; i < state.range(0); ++i)
        callbacks.emplace_back(owner.get(), Name(std::string_view("entry" + std::to_string(i))), [] {});
    // Far beyond reach: at 42 a turn it would take about 23.8 million turns until an entry is due.
    for (const auto& callback : callbacks) Timers::inst().add(1e9, 0, callback);
    for (auto _ : state) {
        Clock::advance(42);
        Frames::beat();
    }
    // The scheduler is shared and this function may run several times, so entries left behind
    // would be added to the next count.
    for (const auto& callback : callbacks) Timers::inst().remove(callback);
}
// The run without entries shows what a frame costs by itself; the difference is the price of the
// waiting ones.
BENCHMARK(tickIdleEntries)->Arg(0)->Arg(100'000);

// 2,000 files of 25 KB that shrink to about a half, as pictures and tables do.
struct Pack {
    test::TemporaryFolder folder;
    // Built from the folder and therefore declared after it.
    std::string path = folder / "pack.zip";
    Pack(int count, int size) {
        std::filesystem::create_directories(folder / "in");
        // A fixed start and arithmetic that wraps at 32 bits give the same files on each run.
        uint32_t chance = 1;
        for (int i = 0; i < count; ++i) {
            std::string text;
            while (text.size() < static_cast<size_t>(size)) {
                chance = chance * 1664525 + 1013904223;
                // Numbers of at most eight digits, so a file ends no more than seven bytes over
                // the size. A digit carries about 3.3 bits in a byte of 8, which is what makes the
                // text shrink.
                text += std::to_string(chance >> 8);
            }
            // Spread over 50 folders by the remainder: file 123 becomes in/23/123.
            files::write(folder / ("in/" + std::to_string(i % 50) + "/" + std::to_string(i)), bytesOf(text));
        }
        // Packs from within the folder so that names in the pack are relative to it. The pack
        // itself lies one level up and is not packed.
        if (std::system(("cd '" + folder.path + "/in' && zip -qr ../pack.zip .").c_str()) != 0)
            throw Error("no zip tool");
    }
};

const Pack& largePack() {
    // Made once and shared by both ways of unpacking, since writing and zipping the files takes
    // long.
    static const Pack pack(2000, 25000);
    return pack;
}

// Every run writes new files: how long replacing old ones takes depends on the disk's mood.
void renew(benchmark::State& state, const std::string& folder) {
    state.PauseTiming();
    files::remove(folder);
    state.ResumeTiming();
}

// The whole road on real frames' worth of ticks, without waiting for them.
void unzip(benchmark::State& state) {
    Clock::makeVirtual();
    const Pack& pack = largePack();
    struct Done : Object {
        bool done = false;
        void set() { done = true; }
    };
    for (auto _ : state) {
        renew(state, pack.folder / "out");
        auto done = make<Done>();
        auto engine = make<UnzipAsync>();
        engine->start({make<ZipFile>(pack.path)}, pack.folder / "out/", {done.get(), &Done::set}, {}, {});
        for (int frames = 0; !done->done; ++frames) {
            // Some 24 frames to the virtual second; nobody waits for them to pass.
            Clock::advance(42);
            if (frames < 10) Frames::beat();
            // The beat may just have finished the work, and then there is nothing left to poll
            // for.
            if (!done->done) Loop::inst().poll(1);
            if (frames > 10) Frames::beat();
        }
    }
}

void unzipPlainly(benchmark::State& state) {
    const Pack& packed = largePack();
    auto listed = make<ZipFile>(packed.path);
    auto entries = listed->entries();
    // Offsets are looked up before the timing, so the plain side pays for neither listing nor
    // searching, while unzip() opens the pack anew each turn.
    for (ZipEntry& entry : entries) entry.offset = listed->dataOffset(entry);
    for (auto _ : state) {
        renew(state, packed.folder / "plain");
        std::FILE* pack = std::fopen(packed.path.c_str(), "rb");
        std::vector<unsigned char> in, out;
        for (const ZipEntry& entry : entries) {
            in.resize(entry.size);
            out.resize(entry.sourceSize);
            std::fseek(pack, entry.offset, SEEK_SET);
            if (std::fread(in.data(), 1, in.size(), pack) != in.size()) throw Error("short");
            z_stream stream = {};
            // Negative window bits mean bare deflate data, which is how zip keeps its entries,
            // without the header and checksum of zlib.
            inflateInit2(&stream, -MAX_WBITS);
            stream.next_in = in.data();
            stream.avail_in = in.size();
            stream.next_out = out.data();
            stream.avail_out = out.size();
            // One call is enough because the output buffer already has the full size of the
            // unpacked entry.
            inflate(&stream, Z_FINISH);
            inflateEnd(&stream);
            std::string path = packed.folder / ("plain/" + entry.name);
            std::filesystem::create_directories(std::filesystem::path(path).parent_path());
            std::FILE* file = std::fopen(path.c_str(), "wb");
            std::fwrite(out.data(), 1, out.size(), file);
            std::fclose(file);
        }
        std::fclose(pack);
    }
}
// By the wall clock, because the processor time of this thread would leave out other threads and
// waiting for the disk.
BENCHMARK(unzip)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(unzipPlainly)->Unit(benchmark::kMillisecond)->UseRealTime();

void listPack(benchmark::State& state) {
    // Static because the library may call this function several times to settle the number of
    // turns, and the 20,000 files should be made once.
    static const Pack pack(20'000, 10);
    for (auto _ : state)
        if (make<ZipFile>(pack.path)->entries().size() != 20'000) state.SkipWithError("not all were listed");
}
BENCHMARK(listPack)->Unit(benchmark::kMillisecond);

}  // namespace
