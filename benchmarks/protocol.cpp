// Frames of the game server, cut, decoded and dispatched on one core.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <new>

#include "core/SocketClient.h"
#include "game/Logger.h"
#include "support/describe.h"

namespace {
// Counts the calls of the operator new below in the whole program, set-up included, so only the
// difference of two readings says anything. Arrays count too, because the standard new[] calls
// this operator.
size_t allocations = 0;
}
__attribute__((noinline)) void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Both forms must be replaced along with operator new: its memory comes from malloc and has to go
// back through free, whether or not the compiler passes the size.
__attribute__((noinline)) void operator delete(void* memory) noexcept { std::free(memory); }
__attribute__((noinline)) void operator delete(void* memory, size_t) noexcept { std::free(memory); }

using namespace core;

namespace {

// Stands at the end of both ways out of the client, queued updates and listeners, and only counts.
// What is measured therefore stops at the dispatch, without the work of a game world.
struct Sink : Object, MainHandlerPort {
    size_t updates = 0;
    void queueUpdate(WorldUpdate, Arguments) override { ++updates; }
    void onEvent(Event&) { ++updates; }
};

struct Client {
    // Declared before the client and so destroyed after it. The port and the listeners are given
    // the bare pointer, and this reference is what keeps the object alive.
    Ref<Sink> sink = make<Sink>();
    Ref<SocketClient> client;
    Packet packet;

    Client() {
        // The keys, the logger and the port are set up before the SocketClient is made. Only the
        // two commands below get a listener; the other frames of MixedFrames have none here.
        CsKeys::build();
        game::Logger::init(1, "log.txt");  // as a player has it: off
        MainHandlerPort::set(sink.get());
        client = make<SocketClient>();
        client->addACmdListener(CsKeys::ACMD_VIEW_NPC, {sink.get(), &Sink::onEvent});
        client->addACmdListener(CsKeys::ACMD_THINGS, {sink.get(), &Sink::onEvent});
    }
    void receive(int command, ByteView body) {
        // One packet serves all calls: its content is replaced before each dispatch, so nothing
        // may rely on the body of an earlier call.
        packet.assign(body);
        client->notifyData(command, packet);
    }
};

// Moves, attacks, changed attributes and small JSON, in the proportions of a busy scene.
void MixedFrames(benchmark::State& state) {
    // Built before the loop, so that turning the text into bytes is not measured. One iteration
    // sends all six frames.
    const std::pair<int, Bytes> frames[] = {
        {CsKeys::ACMD_MOVE_NPC, test::bytes("01 0004 000A 0014 55 55 15 38")},
        {CsKeys::ACMD_MOVE_USER, test::bytes("00 0004 000A 0014 19 11 55 30")},
        {CsKeys::ACMD_MOVE_NPC, test::bytes("01 0007 000A 0014 55 38")},
        {CsKeys::ACMD_CHANGE_ATTRS, test::bytes("01 0002 09 0000000A 0A 00000064")},
        {CsKeys::ACMD_ATTACK,
         test::bytes("04 'k101' 01 0002 04 0003 0006 0007 0001 01 04 0003 02 01 FFFFFFF0 1E 00000000")},
        {CsKeys::ACMD_VIEW_NPC,
         test::bytes("00 '{\"id\":\"r18\",\"lv\":12,\"ops\":[\"talk\",\"shop\"],\"na\":\"abc\"}'")},
    };
    Client client;
    for (auto _ : state)
        for (const auto& [command, body] : frames) client.receive(command, body);
    // The library divides the count by the elapsed time: 1000 iterations of 6 frames in 0.01 s
    // give 600,000 a second.
    state.counters["frames a second"] =
        benchmark::Counter(static_cast<double>(state.iterations() * std::size(frames)), benchmark::Counter::kIsRate);
}
BENCHMARK(MixedFrames);

// The largest message of a scene, in one piece; the slowest one counts, since the game stands still for it.
void ThingsWith500Creatures(benchmark::State& state) {
    // The creatures share 40 prefixes but have distinct ids and numbers: 45 becomes "r5@45" with
    // "ind" 45. The whole message is written as JSON once, ahead of the loop, which then only
    // reads it.
    auto creatures = make<List>();
    for (int i = 0; i < 500; ++i)
        creatures->add(makeRecord({{"rid", "r" + std::to_string(i % 40) + "@" + std::to_string(i)},
                                   {"ind", i},
                                   {"x", i % 200},
                                   {"y", i / 3},
                                   {"na", "青狼妖"},
                                   {"lv", i % 90},
                                   {"flag", 4},
                                   {"mhp", 1000 + i},
                                   {"hp", 900 + i},
                                   {"tk", 0}}));
    auto things = make<Record>();
    things->set("eid", "s1");
    things->set("ns", creatures);
    Packet body;
    body.writeJSON(things);

    Client client;
    // The mean that the library prints would hide a single long stop, so the maximum is kept
    // beside it: with times of 2, 2 and 9 ms this shows 9.
    double slowest = 0;
    for (auto _ : state) {
        auto start = std::chrono::steady_clock::now();
        client.receive(CsKeys::ACMD_THINGS, body.bytes());
        slowest = std::max(slowest,
                           std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["slowest ms"] = slowest;
}
BENCHMARK(ThingsWith500Creatures)->Unit(benchmark::kMillisecond);

// What nobody asked for must cost nothing.
void DroppedFrames(benchmark::State& state) {
    Client client;
    const Bytes body = test::bytes("01 02 03");
    // Client has no listener for 95. One frame goes through before the count is read, so that
    // memory taken only the first time, such as the packet's own, is not held against the loop.
    client.receive(95, body);
    size_t before = allocations;
    for (auto _ : state) client.receive(95, body);
    // The sum over all iterations, not the mean, so even a single allocation shows.
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(DroppedFrames);

}  // namespace
