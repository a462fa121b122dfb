/*
 * Measures the two halves of an update, fetching a pack over a slowed local line and unpacking a
 * zip, with the game's own classes and then with plain libcurl and zlib for comparison. The game's
 * classes report by events, so finish() polls the loop until their end, while a Watch gathers the
 * gaps between frames and the growth of memory. The plain versions block and use neither. The pack
 * comes from a child process, forked while static objects are set up, before main() runs.
 */
#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <sys/prctl.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "game/loader/Downloader.h"
#include "game/update/PackInstaller.h"
#include "practice/server/WebServer.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/TemporaryFolder.h"

namespace {

using namespace stage;
using namespace game;

// What a player notices of an update at work: frames that come late, and the memory it takes.
class Watch : public Object {
public:
    // The temporary stream closes at the end of its statement, so the peak is already lowered to
    // the present use when VmRSS is read. What stop() finds above that belongs to the work since.
    Watch() {
        std::ofstream("/proc/self/clear_refs") << 5;  // forgets the peak
        before_ = memory("VmRSS:");
    }
    void start() {
        Frames::start();
        Frames::each().add({this, &Watch::onFrame});
    }
    // What comes next is no part of the work.
    void pause() { last_ = 0; }
    void stop(benchmark::State& state) {
        Frames::each().remove({this, &Watch::onFrame});
        // Without a gap neither counter is set, as the index below needs at least one. For 200
        // gaps it is 198, the second longest.
        if (intervals_.empty()) return;
        std::sort(intervals_.begin(), intervals_.end());
        state.counters["frames_99_ms"] = intervals_[intervals_.size() * 99 / 100];
        state.counters["memory_MB"] = (memory("VmHWM:") - before_) / 1024;
    }

private:
    // A last_ of 0 means there is no earlier frame to measure from, so the first beat after the
    // start or after pause() only sets it.
    void onFrame() {
        const double now = Clock::running();
        if (last_ > 0) intervals_.push_back(now - last_);
        last_ = now;
    }
    static double memory(const std::string& kind) {
        std::ifstream status("/proc/self/status");
        for (std::string word; status >> word;)
            if (word == kind && status >> word) return std::stod(word);
        return 0;
    }
    double before_ = 0, last_ = 0;
    std::vector<double> intervals_;
};

// Texts and pictures, so to say: half of it can be packed.
std::string contents(size_t size, uint32_t seed) {
    std::string text(size, 'a');
    for (size_t i = 0; i < size; ++i) {
        // Unsigned overflow wraps, so a seed gives the same bytes each time. The top byte is used
        // because the low bits of such a generator repeat soon. Bytes 0 to 63 are mixed, 64 to 127
        // stay 'a', and so on.
        seed = seed * 1664525 + 1013904223;
        if (i / 64 % 2 == 0) text[i] = static_cast<char>(seed >> 24);
    }
    return text;
}

// An error must end the wait as well as a success, or the loop would turn for ever. It also marks
// the benchmark as failed, with the event's own text.
template <class T>
void finish(T& work, benchmark::State& state) {
    bool ended = false;
    work.listen(Event::COMPLETE, {&work, "end", [&](Event&) { ended = true; }});
    work.listen(Event::ERROR, {&work, "end", [&](Event& event) {
                                   ended = true;
                                   state.SkipWithError(static_cast<ErrorEvent&>(event).text.c_str());
                               }});
    while (!ended) Loop::inst().poll(5);
}

// ---- 20 MB over a line of 8 MB a second

constexpr int64_t packSize = 20'000'000;
constexpr double lineRate = 8e6;

// The server has a process of its own, since it must disturb neither frames nor memory here. It is made before this
// program has a loop, which two processes can't share, and ends with this program.
class Server {
public:
    // The port comes back through a pipe: read() blocks until the child has written it, so the
    // address is known once the constructor ends. If fork() fails or the child ends early, read()
    // meets the end of the pipe and the port stays 0.
    Server() {
        int told[2];
        if (pipe(told) != 0) return;
        if (fork() == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            serve(told[1]);
        }
        // Otherwise the parent would itself hold the writing end open and wait for ever on a child
        // that died before it wrote.
        close(told[1]);
        if (read(told[0], &port_, sizeof port_) != sizeof port_) port_ = 0;
        close(told[0]);
    }
    std::string address() const { return "http://127.0.0.1:" + std::to_string(port_) + "/pack"; }

private:
    [[noreturn]] static void serve(int tell) {
        test::TemporaryFolder folder;
        const std::string file = folder / "pack";
        files::write(file, bytesOf(contents(packSize, 1)));
        auto web = make<practice::WebServer>();
        web->fileRate = lineRate;
        web->on("/pack", [file](const auto&) { return practice::WebServer::Reply{.type = "a/b", .file = file}; });
        const int port = web->port();
        if (write(tell, &port, sizeof port) != sizeof port) _exit(1);
        _exit(Loop::inst().run());
    }
    int port_ = 0;
};
const Server server;

void downloadPack(benchmark::State& state) {
    test::TemporaryFolder folder;
    auto watch = make<Watch>();
    watch->start();
    for (auto _ : state) {
        auto download = make<Downloader>();
        download->download(server.address(), folder / "pack");
        finish(*download, state);
    }
    watch->stop(state);
}

void downloadByCurl(benchmark::State& state) {
    test::TemporaryFolder folder;
    for (auto _ : state) {
        FILE* file = std::fopen((folder / "pack").c_str(), "wb");
        CURL* transfer = curl_easy_init();
        curl_easy_setopt(transfer, CURLOPT_URL, server.address().c_str());
        curl_easy_setopt(transfer, CURLOPT_WRITEDATA, file);
        if (curl_easy_perform(transfer) != CURLE_OK) state.SkipWithError("not fetched");
        curl_easy_cleanup(transfer);
        std::fclose(file);
    }
}

// ---- a pack of 3,000 files and one large one, 150 MB in all

struct Pack {
    Pack() {
        for (uint32_t i = 0; i < 3000; ++i)
            files::write(folder / ("in/" + std::to_string(i % 30) + "/" + std::to_string(i)),
                         bytesOf(contents(30'000, i)));
        files::write(folder / "in/large", bytesOf(contents(60'000'000, 7)));
        if (std::system(("cd '" + folder.path + "/in' && zip -qr1 ../pack.zip .").c_str()) != 0) throw Error("no zip");
        files::remove(folder / "in");
    }
    test::TemporaryFolder folder;
};

void unpack(benchmark::State& state) {
    // Made before the watch, so that the 60 MB text behind the large file is not in the measured
    // peak.
    Pack pack;
    auto watch = make<Watch>();
    watch->start();
    for (auto _ : state) {
        auto installer = make<PackInstaller>(pack.folder.path);
        installer->install({"pack.zip"}, make<Record>());
        finish(*installer, state);
        // Removing the result is neither timed nor taken for a late frame, and the next round
        // starts without the old files.
        state.PauseTiming();
        watch->pause();
        files::remove(pack.folder / "res");
        state.ResumeTiming();
    }
    watch->stop(state);
}

void unpackByZlib(benchmark::State& state) {
    Pack pack;
    for (auto _ : state) {
        auto zip = make<ZipFile>(pack.folder / "pack.zip");
        std::ifstream archive(pack.folder / "pack.zip", std::ios::binary);
        std::vector<char> packed(1 << 16), plain(1 << 18);
        for (const ZipEntry& entry : zip->entries()) {
            const std::string path = pack.folder / ("res/" + entry.name);
            std::filesystem::create_directories(std::filesystem::path(path).parent_path());
            FILE* file = std::fopen(path.c_str(), "wb");
            archive.seekg(zip->dataOffset(entry));
            z_stream stream{};
            // Negative window bits mean raw deflate data, as a zip holds it, without zlib's
            // header.
            inflateInit2(&stream, -MAX_WBITS);
            for (int status = Z_OK; status == Z_OK;) {
                // A refill may run past this entry into the next. inflate() still stops at the end
                // mark of its own stream, and the next entry seeks anew.
                if (stream.avail_in == 0) {
                    archive.read(packed.data(), static_cast<std::streamsize>(packed.size()));
                    stream.next_in = reinterpret_cast<Bytef*>(packed.data());
                    stream.avail_in = static_cast<uInt>(archive.gcount());
                    // A short read at the end of the archive sets the fail bit, with which later
                    // seeks and reads would do nothing.
                    archive.clear();
                }
                stream.next_out = reinterpret_cast<Bytef*>(plain.data());
                stream.avail_out = static_cast<uInt>(plain.size());
                status = inflate(&stream, Z_NO_FLUSH);
                // Writes what this call filled: after 30,000 bytes avail_out is 262,144 - 30,000 =
                // 232,144.
                std::fwrite(plain.data(), 1, plain.size() - stream.avail_out, file);
            }
            inflateEnd(&stream);
            std::fclose(file);
        }
        state.PauseTiming();
        files::remove(pack.folder / "res");
        state.ResumeTiming();
    }
}

BENCHMARK(downloadPack)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2);
BENCHMARK(downloadByCurl)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(2);
BENCHMARK(unpack)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);
BENCHMARK(unpackByZlib)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(3);

}  // namespace
