/*
 * Tests the loaders and the looping sound against a local HTTP server, plain files and byte ranges
 * inside a pack, with the files in a temporary folder. Time is virtual: the tests move the clock
 * and beat the frames by hand, and results arrive while they wait in until(). Listeners append
 * what they hear to a string, so one comparison checks which events came, in what order and how
 * often. The queue tests also hold the server's answers back and let them go one by one, which
 * shows what runs beside what.
 */
#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "game/Timers.h"
#include "game/loader/BulkLoader.h"
#include "game/loader/EasyLoader.h"
#include "game/loader/SoundExt.h"
#include "stage/draw/PictureFile.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"
#include "support/Wait.h"

using namespace game;

namespace {

struct Loading : testing::Test {
    Loading() {
        // Goes before Timers::inst(), so that a scheduler made there starts on the virtual time
        // that frame() moves.
        Clock::makeVirtual();
        Timers::inst();
        auto image = make<Image>(3, 2, 0xff112233);
        Bytes png = image->encodePng();
        // A pack as the lookup finds it: other bytes around the picture.
        Bytes pack(1000, 'x');
        pack.insert(pack.end(), png.begin(), png.end());
        pack.resize(pack.size() + 1000, 'y');
        files::write(folder / "pack.zip", pack);
        files::write(folder / "图 1.PNG", png);
        files::write(folder / "data/defs.o", bytesOf("defs"));
        // The picture starts at offset 1000 and is png.size() bytes long. The name a/b.png stands
        // nowhere in the pack, so the bytes are found by offset and length alone.
        packed =
            PackAddress{files::addressOf(folder / "pack.zip"), 1000, static_cast<int64_t>(png.size())}.write("a/b.png");
    }
    // Frames and results, until it is so. Time passes slowly here, or requests would run into their limits.
    static bool until(const std::function<bool()>& condition) {
        // Turn 0 runs a frame before the condition is asked. A call whose condition is true at
        // once therefore passes exactly one frame, which the tests use to let time go on.
        int turns = 0;
        return test::waitFor([&] {
            if (turns++ % 5 == 0) frame();
            return condition();
        });
    }
    // One frame is 42 ms of virtual time. The clock moves first, so that the beat and the due
    // timers see the new time.
    static void frame() {
        Clock::advance(42);
        Frames::beat();
        SystemTimer::fireDue();
    }
    void watch(EventDispatcher& loader) {
        for (Name type : {Event::COMPLETE, Event::ERROR, ProgressEvent::PROGRESS})
            loader.listen(type,
                          {watcher.get(), "watch", [this](Event& event) { events += event.type().text() + " "; }});
    }
    // Starts a load and gives back the events it led to, each with a blank behind it. Nothing may
    // be told before load() returns, not even with syncMode, so a caller can rely on the call
    // being over when its listeners run.
    std::string load(LoaderExt& loader, const std::string& url, const Ref<Record>& props = {}) {
        events.clear();
        loader.load(url, props);
        EXPECT_EQ(events, "") << "told inside of the call";
        EXPECT_TRUE(
            until([&] { return events.find("complete") != events.npos || events.find("error") != events.npos; }));
        // A late or doubled event gets three more frames to turn up in the string that the caller
        // compares.
        for (int i = 0; i < 3; ++i) until([] { return true; });
        return events;
    }

    test::TemporaryFolder folder;
    test::HttpServer server{folder.path};
    std::string packed, events;
    // Owner of the listeners. A test can drop it to see whether something else keeps it alive.
    Ref<Blob> watcher = make<Blob>();
};

Ref<Record> props(std::initializer_list<std::pair<std::string_view, Value>> entries) { return make<Record>(entries); }

}  // namespace

// One loader goes through all cases, the successes first, so each load has to replace the url,
// content and error of the one before.
TEST_F(Loading, GivesWhatTheAddressNames) {
    struct Case {
        std::string url;
        Ref<Record> props;
        const char* events;
        char content;  // i: the picture, d: the bytes of defs.o, e: empty bytes, p: a picture's bytes
    };
    std::string local = files::addressOf(folder / "data/defs.o");
    Ref<Record> counted = props({{"progress_enabled", true}});
    // The ending in a query doesn't count: defs.o?x=a.png comes as bytes. A given type wins over
    // the ending, so the PNG stays bytes as Binary and defs.o fails as an image. A range of length
    // 0 is a success with an empty blob, and rawContent needs no real address.
    const Case cases[] = {
        {server.address("/图 1.PNG"), {}, "complete ", 'i'},
        {server.address("/data/defs.o?x=a.png"), {}, "complete ", 'd'},
        {files::addressOf(folder / "图 1.PNG"), {}, "complete ", 'i'},
        {server.address("/图 1.PNG"), props({{"type", "Binary"}}), "complete ", 'p'},
        {local, {}, "complete ", 'd'},
        {local, counted, "progress complete ", 'd'},
        {local, props({{"syncMode", true}}), "complete ", 'd'},
        {packed, {}, "complete ", 'i'},
        {PackAddress{files::addressOf(folder / "pack.zip"), 1000, 0}.write("a.jta"), {}, "complete ", 'e'},
        {"#", props({{"rawContent", make<Blob>(files::read(folder / "图 1.PNG"))}, {"type", "image"}}), "complete ",
         'i'},
        // Failures: a range beyond the pack's end, missing files, what is no picture or library, no address.
        {PackAddress{files::addressOf(folder / "pack.zip"), 1000, 100000}.write("a.png"), {}, "error ", 0},
        {PackAddress{files::addressOf(folder / "none.zip"), 1, 1}.write("a.png"), {}, "error ", 0},
        {server.address("/none.png"), {}, "error ", 0},
        {files::addressOf(folder / "none"), props({{"syncMode", true}}), "error ", 0},
        {local, props({{"type", "image"}}), "error ", 0},
        {local, props({{"type", "movieclip"}}), "error ", 0},
        {"npc/r4.jta", {}, "error ", 0},
        {"", {}, "error ", 0},
    };
    auto loader = make<LoaderExt>();
    watch(*loader);
    for (const auto& [url, properties, expected, content] : cases) {
        EXPECT_EQ(load(*loader, url, properties), expected) << url;
        EXPECT_EQ(loader->url(), url);
        // There is an error text exactly when the case expects no content.
        EXPECT_EQ(loader->error().empty(), content != 0) << loader->error();
        auto* image = loader->contentAs<Image>();
        auto* blob = loader->contentAs<Blob>();
        // One pixel of the right colour shows that the picture was decoded. The order matters: a
        // null blob has to be ruled out before its bytes are looked at, and 'p' is what remains
        // for other bytes, here the undecoded PNG.
        char found = image && image->pixel(1, 1) == 0xff112233 ? 'i'
                     : !blob                                   ? 0
                     : blob->bytes.empty()                     ? 'e'
                     : textOf(blob->bytes) == "defs"           ? 'd'
                                                               : 'p';
        EXPECT_EQ(found, content) << url;
    }
}

TEST_F(Loading, AsksTheServerAsItWasTold) {
    auto loader = make<LoaderExt>();
    watch(*loader);
    load(*loader, server.address("/data/defs.o"),
         props({{"preventCache", true}, {"headers", props({{"X-Key", "k"}})}, {"weight", 0}}));
    // The weight of 0 isn't taken over but counts as 1.
    EXPECT_EQ(loader->weight(), 1);
    // The nocache value goes out with the request but doesn't show in url().
    EXPECT_EQ(loader->url(), server.address("/data/defs.o"));
    load(*loader, server.address("/data/defs.o?a=1"),
         props({{"preventCache", true}, {"weight", 2.5}, {"progress_enabled", true}}));
    auto requests = server.requests();
    ASSERT_EQ(requests.size(), 2u);
    EXPECT_EQ(requests[0].headers["X-Key"], "k");
    EXPECT_TRUE(requests[0].query.contains("nocache"));
    EXPECT_EQ(requests[1].query["a"], "1");
    EXPECT_TRUE(requests[1].query.contains("nocache"));
    // The bytes of "defs" are 4, and with all of them loaded the weighted share is the whole
    // weight: 2.5 * 4 / 4 = 2.5.
    EXPECT_EQ(loader->bytesTotal(), 4);
    EXPECT_EQ(loader->weightPercentLoaded(), 2.5);

    // One byte above the limit is enough to be refused. The body is no PNG either, so the test
    // looks for this very error text and not just for a failure.
    server.put("/large.png", {.body = std::string(PictureFile::mostBytes + 1, 'x')});
    load(*loader, server.address("/large.png"));
    EXPECT_NE(loader->error().find("the answer is too large"), std::string::npos) << loader->error();
}

// Closes a load from the server, from a file and from a pack before the first frame passes, then
// uses the same loader again.
TEST_F(Loading, IsSilentAfterClose) {
    for (std::string url : {server.address("/图 1.PNG"), files::addressOf(folder / "图 1.PNG"), packed}) {
        auto loader = make<LoaderExt>();
        watch(*loader);
        loader->load(url);
        loader->close();
        // Twenty frames give the work that was under way time to end, and still no event may come
        // of it.
        for (int i = 0; i < 20; ++i) until([] { return true; });
        EXPECT_EQ(events, "");
        EXPECT_EQ(loader->url(), "");
        EXPECT_EQ(load(*loader, url), "complete ");
        // A newer load takes the place of the older one.
        loader->load(url);
        // The older load's picture must neither tell an event nor take the place of the blob: a
        // single complete comes, and the bytes of defs.o are the content.
        EXPECT_EQ(load(*loader, server.address("/data/defs.o")), "complete ");
        EXPECT_TRUE(loader->contentAs<Blob>());
        // load() clears the events itself, but the next round begins with a plain loader->load()
        // and expects an empty string.
        events.clear();
    }
}

// The callback comes once for the whole list, after all loads have ended well or badly, with the
// loaders in the order of the addresses.
TEST_F(Loading, GoesEasilyForSeveralAtOnce) {
    EasyLoader::Loaders loaded;
    int calls = 0;
    auto onLoaded = [&](const EasyLoader::Loaders& loaders) {
        loaded = loaders;
        ++calls;
    };
    EasyLoader::loadMultiple({server.address("/none"), packed}, {}, {watcher.get(), "several", onLoaded});
    // An empty list calls nobody: calls is still 1 at the end of the test.
    EasyLoader::loadMultiple({}, {}, {watcher.get(), "none", onLoaded});
    // Who waits is kept.
    Weak<Blob> waiting(watcher);
    // Gives up the test's own reference while the loads are under way. The callback must still
    // come, and by then the waiting call has let go of its owner, so the weak reference is empty.
    watcher = nullptr;
    ASSERT_TRUE(until([&] { return calls > 0; }));
    EXPECT_FALSE(waiting);
    ASSERT_EQ(loaded.size(), 2u);
    EXPECT_FALSE(loaded[0]->content());
    EXPECT_NE(loaded[0]->error(), "");
    EXPECT_TRUE(loaded[1]->contentAs<Image>());

    auto other = make<Blob>();
    std::string text;
    EasyLoader::load(server.address("/data/defs.o"), {},
                     {other.get(), "one", [&](LoaderExt& loader) { text = textOf(loader.contentAs<Blob>()->bytes); }});
    until([&] { return !text.empty(); });
    EXPECT_EQ(text, "defs");
    EXPECT_EQ(calls, 1);
}

namespace {

// Answers wait until they are let go, so that the order is the test's.
struct Queue : Loading {
    // A handler stops in server.wait() after its request has been counted, so asked() sees what is
    // under way. The tests call server.resume() once for each answer they let go.
    Queue() {
        for (std::string path : {"/a", "/b", "/c", "/d"}) {
            server.on(path, [this](const test::HttpServer::Request&) {
                server.wait();
                return test::HttpServer::Reply{.body = "x"};
            });
        }
    }
    // The log gets the id of an item that ended well, the id behind a ! for a failure, and
    // "complete" without a blank at the end of a run. That is why ends_with("complete") can tell
    // that a run is over.
    Ref<BulkLoader> loader(int connections, bool started = true) {
        auto made = make<BulkLoader>(connections, started);
        made->listen(BulkItemEvent::ITEM_COMPLETE, {watcher.get(), "ended", [this](Event& event) {
                                                        log += static_cast<BulkItemEvent&>(event).item->id() + " ";
                                                    }});
        made->listen(BulkItemEvent::ITEM_ERROR, {watcher.get(), "ended", [this](Event& event) {
                                                     log += "!" + static_cast<BulkItemEvent&>(event).item->id() + " ";
                                                 }});
        made->listen(Event::COMPLETE, {watcher.get(), "complete", [this](Event&) { log += "complete"; }});
        return made;
    }
    void add(BulkLoader& queue, const std::string& id, const Ref<Record>& given = {}) {
        queue.add(server.address("/" + id), id, given);
    }
    // The paths asked for so far, once they are so many.
    std::string asked(size_t count) {
        // Three frames follow the wanted count, so that a request too many would show. The result
        // is sorted because parallel requests may arrive in either order: "ab" tells which were
        // asked for, not which came first.
        until([&] { return server.requests().size() >= count; });
        for (int i = 0; i < 3; ++i) until([] { return true; });
        std::string paths;
        for (const auto& request : server.requests()) paths += request.path.substr(1);
        std::sort(paths.begin(), paths.end());
        return paths;
    }
    std::string log;
};

}  // namespace

// With one connection the urgent c overtakes a and b, which were added before it.
TEST_F(Queue, RunsSoManyAndTheUrgentFirst) {
    auto queue = loader(1, false);
    add(*queue, "a");
    add(*queue, "b");
    add(*queue, "b", props({{"prior", true}}));  // is there already
    add(*queue, "c", props({{"prior", true}}));
    // The second b has an id that is already waiting, so it adds nothing and the count is 3, not
    // 4.
    EXPECT_EQ(queue->itemCount(), 3);
    EXPECT_TRUE(queue->find("a"));
    queue->start();
    // Once started, c can be neither found nor removed by its id, while the waiting a can. With a
    // gone, b is all that follows.
    EXPECT_FALSE(queue->find("c"));
    EXPECT_FALSE(queue->remove("c"));
    EXPECT_TRUE(queue->remove("a"));
    EXPECT_EQ(asked(1), "c");
    server.resume();
    EXPECT_EQ(asked(2), "bc");
    server.resume();
    until([&] { return queue->itemCount() == 0; });
    EXPECT_EQ(log, "c b complete");
}

// An exclusive item may start beside those already running, here b beside a, but c has to wait
// until b has ended although a third connection is free.
TEST_F(Queue, RunsNothingBesideAnExclusiveItem) {
    auto queue = loader(3, false);
    add(*queue, "a");
    add(*queue, "b", props({{"mutex", true}}));
    add(*queue, "c");
    queue->start();
    EXPECT_EQ(asked(2), "ab");
    server.resume();
    server.resume();
    EXPECT_EQ(asked(3), "abc");
    server.resume();
    until([&] { return log.ends_with("complete"); });
    EXPECT_EQ(queue->itemCount(), 0);
}

// The run's complete event is held back when an item failed, although the queue is empty and goes
// on to serve p.
TEST_F(Queue, CompletesOnlyWithoutFailures) {
    auto queue = loader(1);
    queue->add(server.address("/none"), "none");
    queue->add(packed, "p");
    // Waiting for a count of 0 works because running items are counted too; otherwise the log
    // would be compared too early.
    until([&] { return queue->itemCount() == 0; });
    EXPECT_EQ(log, "!none p ");

    // A new run forgets the failure, and failures may be forgiven.
    log.clear();
    queue->add(packed, "p");
    until([&] { return queue->itemCount() == 0; });
    EXPECT_EQ(log, "p complete");
    log.clear();
    // The listener clears the error while the failure is being told, early enough for the end of
    // the run to count as complete.
    queue->listen(BulkItemEvent::ITEM_ERROR, {watcher.get(), "forgive", [&](Event&) { queue->clearError(); }});
    queue->add(server.address("/none"), "none");
    until([&] { return queue->itemCount() == 0; });
    EXPECT_EQ(log, "!none complete");
}

// The listener that throws comes after the one that writes the log. Neither the next item nor the
// final complete may be lost by it. The two items share an address but not an id, so both are
// taken.
TEST_F(Queue, GoesOnWhenListenersFail) {
    auto queue = loader(1);
    int failures = 0;
    queue->listen(BulkItemEvent::ITEM_COMPLETE, {watcher.get(), "fail", [&](Event&) {
                                                     ++failures;
                                                     throw Error("no room for it");
                                                 }});
    queue->add(packed, "p");
    queue->add(packed, "q");
    until([&] { return log.ends_with("complete"); });
    EXPECT_EQ(log, "p q complete");
    EXPECT_EQ(failures, 2);
}

TEST_F(Queue, GoesOnWithWhatListenersAdd) {
    auto queue = loader(2);
    int more = 2;
    // The ended item's id is free again when its event is told, so p can be added anew. more goes
    // 2, 1, 0, which makes two additions and three runs of p, and complete waits for the last of
    // them.
    queue->listen(BulkItemEvent::ITEM_COMPLETE, {watcher.get(), "add", [&](Event&) {
                                                     if (more-- > 0) queue->add(packed, "p");
                                                 }});
    std::vector<double> progress;
    queue->listen(BulkProgressEvent::PROGRESS,
                  {watcher.get(), "progress",
                   [&](Event& event) { progress.push_back(static_cast<BulkProgressEvent&>(event).percentLoaded); }});
    queue->add(packed, "p", props({{"progress_enabled", true}, {"weight", 4}}));
    until([&] { return log.ends_with("complete"); });
    EXPECT_EQ(log, "p p p complete");
    // The figure is the weight loaded, 4 of 4, and not a percentage of 100. The two items added
    // later don't ask for progress and add no entry.
    EXPECT_EQ(progress, std::vector<double>{4});

    add(*queue, "a");
    add(*queue, "b");
    add(*queue, "c");
    // Two requests are held at the server and c is still waiting when the queue is cleared. The
    // answers let go afterwards must not reach the log.
    asked(2);
    queue->clear();
    EXPECT_EQ(queue->itemCount(), 0);
    server.resume();
    server.resume();
    for (int i = 0; i < 20; ++i) until([] { return true; });
    EXPECT_EQ(log, "p p p complete");
}

TEST_F(Loading, PlaysSoundsOnceAndOverAndOver) {
    // A tenth of a second of silence in a pack.
    std::string wave = "RIFF";
    // Appends a value in so many bytes, the lowest first, as WAV files want it: number(16, 4)
    // gives 16, 0, 0, 0.
    auto number = [&](uint32_t value, int width) {
        for (int i = 0; i < width; ++i) wave += static_cast<char>(value >> (8 * i));
    };
    // 4410 samples of two bytes, at 44100 samples a second. The header's first number is 36 + 8820
    // = 8856, the whole file of 8864 bytes without its first eight.
    uint32_t size = 4410 * 2;
    number(36 + size, 4);
    wave += "WAVEfmt ";
    number(16, 4), number(1, 2), number(1, 2), number(44100, 4), number(88200, 4), number(2, 2), number(16, 2);
    wave += "data";
    number(size, 4);
    wave += std::string(size, '\0');
    files::write(folder / "sounds.zip", bytesOf("...." + wave + "...."));
    std::string address =
        PackAddress{files::addressOf(folder / "sounds.zip"), 4, static_cast<int64_t>(wave.size())}.write("a.wav");

    // Makes playNext reachable from outside, so that the test can ask the scheduler for this very
    // callback.
    struct Watched : SoundExt {
        using SoundExt::playNext;
        using SoundExt::SoundExt;
    };
    auto sound = make<Watched>(address);
    sound->playShort();  // too early, and no harm
    sound->playLoop(2);
    // The next play stands in the scheduler while the pause lasts.
    auto pausing = [&] { return Timers::inst().exists({sound.get(), &Watched::playNext}); };
    ASSERT_TRUE(until(pausing));
    int frames = 0;
    for (; pausing() && frames < 100; ++frames) frame();
    // The pause is 2 seconds: 48 frames of 42 ms make 2016 ms, while 47 would make just 1974. The
    // bound of 100 ends the loop if the timer never fires.
    EXPECT_EQ(frames, 48);
    ASSERT_TRUE(until(pausing));
    // Meanwhile another sound needs the room, so this one has to be read again. The device has a clock of its own.
    ASSERT_TRUE(test::waitFor([] { return Mix_Playing(-1) == 0; }));
    Sound::mostMemory = 20'000;
    auto other = make<Sound>();
    other->load(Bytes(wave.begin(), wave.end()));
    ASSERT_TRUE(test::waitFor([&] { return other->length() > 0; }));
    while (pausing()) frame();
    // Another pause shows that the loop went on, although the other sound had needed the memory in
    // between.
    ASSERT_TRUE(until(pausing));
    // Takes the waiting play out of the scheduler at once, without another frame.
    sound->stopLoop();
    EXPECT_FALSE(pausing());
    // Both references end with their statements while the loads are still to fail. The 50 frames
    // check nothing but that a failure then does no harm.
    make<SoundExt>(server.address("/none.mp3"))->playLoop();
    make<SoundExt>(files::addressOf(folder / "none.mp3"))->playShort();
    for (int i = 0; i < 50; ++i) until([] { return true; });
}
