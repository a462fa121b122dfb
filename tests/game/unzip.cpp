/*
 * Tests the engines that unpack zip files into a folder, the helper that chooses one of them and
 * the installer that works with them. A common fixture writes files, packs them with the zip
 * command, starts an engine and drives it until the outcome object has heard of an end. Typed
 * tests run the same checks for the engine that works in slices on frames and for the asynchronous
 * one. Further fixtures cover what is special to each, and a scripted extension plays the part of
 * the device, which does the unpacking there.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>
#include <cstdlib>

#include "game/Timers.h"
#include "game/update/PackInstaller.h"
#include "game/zip/UnzipAsync.h"
#include "game/zip/UnzipHelper.h"
#include "game/zip/UnzipProxy.h"
#include "game/zip/UnzipSync.h"
#include "stage/base/Numbers.h"
#include "stage/device/Device.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "support/TemporaryFolder.h"

using namespace game;

namespace {

struct Outcome : Object {
    int completed = 0;
    std::vector<std::string> errors;
    std::vector<int64_t> progress;
    int64_t total = 0;
    void onCompleted() { ++completed; }
    void onProgress(int64_t done, int64_t all) {
        progress.push_back(done);
        total = all;
    }
    void onError(const UnzipEngine::Failure& failure) { errors.push_back(failure.text); }
    // Stays true after the first end. A test that starts another run has to reset the outcome or
    // make a new one, or finish returns at once.
    bool ended() const { return completed || !errors.empty(); }
};

template <class Engine>
struct Unpacking : testing::Test {
    Unpacking() {
        Clock::makeVirtual();
        Timers::inst();
        frame();
        files::makeFolder(folder / "in");
    }
    void frame() {
        Clock::advance(42);
        Frames::beat();
    }
    // Runs to the end; gives the number of frames it took.
    int finish() {
        int frames = 0;
        // Each round beats a frame and polls the loop, so that engines driven by either get on.
        // The limit ends a run that never reports its end.
        for (; !outcome->ended() && frames < 5000; ++frames) {
            frame();
            Loop::inst().poll(1);
        }
        return frames;
    }
    void put(const std::string& name, std::string_view text) { files::write(folder / ("in/" + name), bytesOf(text)); }
    // The command runs inside the folder "in" and writes the pack beside it, so a pack of "." does
    // not take in itself. The second argument may begin with switches such as -0.
    Ref<ZipFile> zip(const std::string& name, const std::string& files) {
        EXPECT_EQ(std::system(("cd '" + folder.path + "/in' && zip -qr ../" + name + " " + files).c_str()), 0);
        return make<ZipFile>(folder / name);
    }
    void start(const UnzipEngine::Packs& packs) {
        engine->start(packs, folder / "out/", {outcome.get(), &Outcome::onCompleted},
                      {outcome.get(), &Outcome::onProgress}, {outcome.get(), &Outcome::onError});
    }
    std::string out(const std::string& name) { return std::string(textOf(files::read(folder / ("out/" + name)))); }

    test::TemporaryFolder folder;
    Ref<Outcome> outcome = make<Outcome>();
    Ref<UnzipEngine> engine = make<Engine>();
};

// A pack with one entry of that name, written by hand.
void writePack(const std::string& path, const std::string& name) {
    // Numbers in a zip file have their lowest byte first.
    auto number = [](uint64_t value, int width) {
        std::string text;
        for (int i = 0; i < width; ++i) text += static_cast<char>(value >> (8 * i));
        return text;
    };
    auto zeros = [](size_t count) { return std::string(count, '\0'); };
    // The part that both headers share: 20 bytes from the flags to the sizes, the length of the
    // name and that of the extra field. Zeros stand for a stored, empty file, whose checksum is 0
    // as well.
    std::string fields = zeros(20) + number(name.size(), 2) + zeros(2);
    std::string local = "PK\3\4" + number(10, 2) + fields + name;
    std::string central = "PK\1\2" + number(10, 4) + fields + zeros(14) + name;
    // The end record gives one entry, the size of the directory and its offset, which is the
    // length of the local part before it. The entry itself lies at offset 0, as the zeros in the
    // directory say.
    std::string end = "PK\5\6" + zeros(4) + number(1, 2) + number(1, 2) + number(central.size(), 4) +
                      number(local.size(), 4) + zeros(2);
    files::write(path, bytesOf(local + central + end));
}

std::string longText(size_t size) {
    std::string text;
    // Digits of a fixed sequence: the same size gives the same text in each run, and the content
    // does not shrink to almost nothing as a repeated letter would. The unsigned overflow wraps
    // round as intended.
    for (uint32_t i = 1; text.size() < size; i = i * 1664525 + 1013904223) text += std::to_string(i);
    return text.substr(0, size);
}

}  // namespace

using Engines = testing::Types<UnzipSync, UnzipAsync>;
TYPED_TEST_SUITE(Unpacking, Engines);

TYPED_TEST(Unpacking, WritesTheFilesOfAllPacks) {
    std::string large = longText(300000);
    this->put("a/b/large", large);
    this->put("empty", "");
    this->put("same", "old");
    for (int i = 0; i < 60; ++i) this->put("many/" + std::to_string(i), std::to_string(i));
    auto first = this->zip("1.zip", "a empty same many");
    this->put("same", "new");
    // Holds another text under the name "same" than the first pack, and the later pack has to win.
    auto second = this->zip("2.zip", "-0 same a");
    files::makeFolder(this->folder / "in/folder");
    // This file is longer than the one that replaces it, so a leftover of its end would show.
    files::write(this->folder / "out/same", bytesOf("a longer text from before"));

    this->start({first, second, this->zip("3.zip", "folder")});
    this->finish();
    EXPECT_EQ(this->outcome->errors, std::vector<std::string>());
    EXPECT_EQ(this->outcome->completed, 1);
    EXPECT_EQ(this->out("a/b/large"), large);
    EXPECT_EQ(this->out("empty"), "");
    EXPECT_EQ(this->out("same"), "new");
    EXPECT_EQ(this->out("many/59"), "59");
    EXPECT_EQ(files::list(this->folder / "out/many").size(), 60u);
    EXPECT_TRUE(std::is_sorted(this->outcome->progress.begin(), this->outcome->progress.end()));

    // It may be used again.
    files::remove(this->folder / "out");
    // Without this reset finish would return at once, as the first run has already completed.
    this->outcome->completed = 0;
    this->start({first});
    this->finish();
    EXPECT_EQ(this->out("same"), "old");
}

TYPED_TEST(Unpacking, ChecksAllPacksBeforeItWrites) {
    this->put("good", "good");
    auto good = this->zip("good.zip", "good");
    // Steps upwards, absolute paths, a drive, backslashes and a zero byte. The last name is given
    // with its length, or it would end at the zero.
    for (std::string name : std::initializer_list<std::string>{"../bad", "a/../../bad", "/bad", "C:/bad",
                                                               "a\\..\\..\\bad", std::string("a\0b", 3)}) {
        writePack(this->folder / "bad.zip", name);
        this->outcome = make<Outcome>();
        // The good pack comes first, so an engine that checked each pack just before writing it
        // would leave a file behind.
        this->start({good, make<ZipFile>(this->folder / "bad.zip")});
        // The failure is not reported from inside start but on the next frame, which is why finish
        // takes exactly 1.
        EXPECT_FALSE(this->outcome->ended());
        EXPECT_EQ(this->finish(), 1) << name;
        EXPECT_EQ(this->outcome->errors.size(), 1u);
    }
    this->outcome = make<Outcome>();
    this->start({good, make<ZipFile>(this->folder / "none.zip")});
    this->finish();
    EXPECT_EQ(this->outcome->errors.size(), 1u);
    EXPECT_FALSE(files::exists(this->folder / "out"));

    // Two dots at the start of a longer name are no step upwards.
    writePack(this->folder / "fine.zip", "a/..b");
    this->outcome = make<Outcome>();
    this->start({make<ZipFile>(this->folder / "fine.zip")});
    this->finish();
    EXPECT_EQ(this->out("a/..b"), "");
}

TYPED_TEST(Unpacking, LetsTheLastPackWinUnderAnySpellingOfAName) {
    this->put("a/b", "old");
    auto old = this->zip("old.zip", "a/b");
    // Another spelling of a/b with an empty content. If the two names were taken for different
    // files, the old text could remain.
    writePack(this->folder / "new.zip", "./a//b");
    this->start({old, make<ZipFile>(this->folder / "new.zip")});
    this->finish();
    EXPECT_EQ(this->outcome->completed, 1);
    EXPECT_EQ(this->out("a/b"), "");
}

TYPED_TEST(Unpacking, CompletesWithoutFiles) {
    files::makeFolder(this->folder / "in/folder");
    this->start({this->zip("1.zip", "folder")});
    // Even with nothing to write, the end is not told before start has returned.
    EXPECT_FALSE(this->outcome->completed);
    EXPECT_EQ(this->finish(), 1);
    EXPECT_EQ(this->outcome->completed, 1);
}

TYPED_TEST(Unpacking, EndsWithDamageAndWithWhatCannotBeWritten) {
    this->put("x", longText(5000));
    auto pack = this->zip("1.zip", "x");
    Bytes bytes = files::read(pack->file());
    // The lowest bit of 7 marks the last block, and the two bits after it give kind 3, which
    // deflate does not define.
    bytes[pack->dataOffset(pack->entries()[0])] = 7;  // no kind of deflated block
    files::write(this->folder / "2.zip", bytes);
    this->start({make<ZipFile>(this->folder / "2.zip")});
    this->finish();
    EXPECT_EQ(this->outcome->errors.size(), 1u);

    // A folder stands where the file should go.
    files::makeFolder(this->folder / "out/x/y");
    this->outcome = make<Outcome>();
    // The pack itself is good. The folder in the way has something in it, so it cannot simply give
    // place to a file.
    this->start({pack});
    this->finish();
    EXPECT_EQ(this->outcome->errors.size(), 1u);
    EXPECT_EQ(this->outcome->completed, 0);
}

TYPED_TEST(Unpacking, NeverLeavesHalfAFile) {
    const std::string large = longText(200000), before = "a good file";
    this->put("x", large);
    // Stored without compression, so that a flipped byte cannot upset the decoder and only the
    // checksum reveals it.
    auto pack = this->zip("1.zip", "-0 x");
    files::write(this->folder / "out/x", bytesOf(before));
    // The old file is untouched, and no partly written one lies beside it.
    auto stands = [&] {
        EXPECT_EQ(this->out("x"), before);
        EXPECT_EQ(files::list(this->folder / "out"), std::vector<std::string>{"x"});
    };

    // One byte was flipped on the way.
    Bytes bytes = files::read(pack->file());
    // The damage lies at 150000 of 200000 bytes, so much of the file has been read before it can
    // be noticed.
    bytes[pack->dataOffset(pack->entries()[0]) + 150000] ^= 1;
    files::write(this->folder / "2.zip", bytes);
    this->start({make<ZipFile>(this->folder / "2.zip")});
    this->finish();
    EXPECT_EQ(this->outcome->errors, std::vector<std::string>{"x is damaged"});
    stands();

    // The disk is full.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit all, little;
    getrlimit(RLIMIT_FSIZE, &all);
    little = all;
    // The file of 200000 bytes passes this limit on the way. The signal for that is ignored above,
    // as it would end the process, and so the write fails with an error instead. Only the soft
    // limit is lowered, which allows raising it again.
    little.rlim_cur = 120000;
    setrlimit(RLIMIT_FSIZE, &little);
    this->outcome = make<Outcome>();
    this->start({pack});
    this->finish();
    // Put back before the checks, so that later tests can write large files.
    setrlimit(RLIMIT_FSIZE, &all);
    EXPECT_EQ(this->outcome->errors.size(), 1u);
    stands();
}

TYPED_TEST(Unpacking, IsSilentAfterCancel) {
    this->put("x", longText(500000));
    this->put("y", "y");
    this->start({this->zip("1.zip", "x y")});
    // Two frames bring the work under way, so that cancel meets an engine in the middle of it.
    for (int i = 0; i < 2; ++i) this->frame();
    this->outcome->progress.clear();
    this->engine->cancel();
    // Work that had been handed out before the cancel gets time to come back, and must not be
    // reported.
    for (int i = 0; i < 50; ++i) {
        this->frame();
        Loop::inst().poll(1);
    }
    EXPECT_FALSE(this->outcome->ended());
    EXPECT_TRUE(this->outcome->progress.empty());
}

struct InSlices : Unpacking<UnzipSync> {};

TEST_F(InSlices, ReadsAndWritesSoMuchOnAFrame) {
    // Files of a size, how many, and the frames they take.
    struct Case {
        size_t size;
        int count, frames;
    };
    // A single file needs one more frame at 51200 bytes and another at 102400. Small files go five
    // to a frame: 12 of them take 3 frames, and 70 take 14.
    for (auto [size, count, frames] : {Case{51199, 1, 1}, {51200, 1, 2}, {102400, 1, 3}, {10, 12, 3}, {10, 70, 14}}) {
        files::remove(folder / "in");
        // The zip command adds to a pack that exists, so files of the case before would be packed
        // again.
        files::remove(folder / "1.zip");
        for (int i = 0; i < count; ++i) put(std::to_string(i), longText(size));
        outcome = make<Outcome>();
        start({zip("1.zip", "-0 .")});
        EXPECT_EQ(finish(), frames) << size;
    }
}

TEST_F(InSlices, KeepsLittleInMemoryWhateverThePackBecomes) {
    auto peak = [] {  // in megabytes
        rusage usage;
        // This is the highest use so far and never falls, so a short peak between two readings is
        // caught too.
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss / 1024;
    };
    // Twenty files of 8 MB are 160 MB unpacked, yet the pack is small because they are all zeros.
    for (int i = 0; i < 20; ++i) put(std::to_string(i), std::string(8 << 20, '\0'));
    auto pack = zip("1.zip", ".");
    // Read after the packing, so that making the files does not count.
    const long before = peak();
    start({pack});
    for (int i = 0; i < 20; ++i) frame();
    EXPECT_LT(peak() - before, 60);
}

struct AtOnce : Unpacking<UnzipAsync> {};

TEST_F(AtOnce, ReportsBytes) {
    put("a", longText(100));
    put("b", longText(1000));
    auto pack = zip("1.zip", "a b");
    // The first pack is made already and keeps its 100 bytes under this name.
    put("a", longText(7));
    start({pack, zip("2.zip", "a")});
    // The first report comes from inside start, before any frame.
    EXPECT_EQ(outcome->progress, std::vector<int64_t>{0});
    finish();
    // Both copies of a count, although one replaces the other: 100 + 1000 + 7.
    EXPECT_EQ(outcome->total, 1107);
    ASSERT_EQ(outcome->progress.size(), 3u);
    EXPECT_EQ(outcome->progress[2], 1107);
}

TEST_F(AtOnce, MayBeLetGoWhileTheyReport) {
    for (int i = 0; i < 9; ++i) put(std::to_string(i), "x");
    int reports = 0;
    engine->start({zip("1.zip", ".")}, folder / "out/", {outcome.get(), &Outcome::onCompleted},
                  {outcome.get(), "progress",
                   [&](int64_t done, int64_t) {
                       ++reports;
                       if (done < 3) return;
                       // Cancels the engine and drops the reference of the test while the engine
                       // is still in the middle of its report, so the engine must last until the
                       // callback returns.
                       engine->cancel();
                       engine = nullptr;
                   }},
                  {outcome.get(), &Outcome::onError});
    for (int i = 0; i < 500 && engine; ++i) {
        frame();
        Loop::inst().poll(1);
    }
    // One byte in each file gives the reports 0, 1, 2 and 3. The last of them cancels, and none
    // may follow.
    EXPECT_EQ(reports, 4);
    EXPECT_FALSE(outcome->ended());
}

TEST_F(AtOnce, NeverOverwriteWhatTheNextRunWrites) {
    // The names run from 1000 to 1499, so the file that both packs contain is the last of the
    // large one and may still be waiting when its run is cancelled.
    for (int i = 0; i < 500; ++i) put(std::to_string(1000 + i), "old");
    auto large = zip("1.zip", "1*");
    put("1499", "new");
    auto small = zip("2.zip", "1499");
    start({large});
    frame();
    engine->cancel();
    engine = make<UnzipAsync>();
    start({small});
    finish();
    EXPECT_EQ(outcome->completed, 1);
    // Leftovers of the cancelled run get time to do harm before the file is read.
    for (int i = 0; i < 100; ++i) Loop::inst().poll(1);
    EXPECT_EQ(out("1499"), "new");
}

TEST_F(AtOnce, GoOnWhenTheProgressCannotBeShown) {
    put("x", "x");
    engine->start({zip("1.zip", "x")}, folder / "out/", {outcome.get(), &Outcome::onCompleted},
                  {outcome.get(), "progress", [](int64_t, int64_t) { throw Error("no window"); }},
                  {outcome.get(), &Outcome::onError});
    // An error thrown by the progress callback must neither stop the unpacking nor count as its
    // failure.
    finish();
    EXPECT_EQ(outcome->completed, 1);
}

namespace {
// Stands in for the extension of the device. It unpacks nothing but writes down in order what it
// is asked, and a test answers in its place with say, as a status event.
struct UnzipExtension : ScriptedExtension {
    std::string calls;
    void onMade() override {
        on("PUSHFILE", [this](const auto& given) {
            calls += "push " + given[0].str() + ";";
            return Value();
        });
        on("UNZIP", [this](const auto& given) {
            calls += "unzip " + given[0].str();
            return Value();
        });
    }
    void say(const char* code, const char* level) { dispatch(make<StatusEvent>(code, level)); }
};
}  // namespace

struct ByTheDevice : Unpacking<UnzipSync> {
    // The member below is made before this body runs, so the proxy gets a finished extension in
    // place of the engine that the base made.
    ByTheDevice() { engine = make<UnzipProxy>(extension); }
    Ref<UnzipExtension> extension = make<UnzipExtension>();
};

TEST_F(ByTheDevice, PassesThePacksOnAndFollowsTheWork) {
    put("x", "x");
    auto pack = zip("1.zip", "x");
    start({pack});
    EXPECT_EQ(extension->calls, "push " + pack->file() + ";unzip " + (folder / "out/"));
    for (int i = 0; i < 120; ++i) frame();  // 5 seconds
    extension->say("0:0", "PROGRESS");
    // Half of the work after about 5 seconds means 10 seconds in all. The progress is given in
    // milliseconds of that estimate, and the 48 frames that follow add about 2 seconds.
    extension->say("5:10", "PROGRESS");
    for (int i = 0; i < 48; ++i) frame();
    EXPECT_GE(outcome->progress.back(), 7000);  // 7 of an estimated 10 seconds
    EXPECT_EQ(outcome->total, 10000);
    extension->say("", "SUCCESS");
    // Said twice, but the end may be reported only once.
    extension->say("", "SUCCESS");
    EXPECT_EQ(outcome->completed, 1);

    start({pack});
    extension->say("no space", "FAILURE");
    EXPECT_EQ(outcome->errors, std::vector<std::string>{"no space"});
    start({pack});
    engine->cancel();
    // An answer that comes after the cancel is dropped, so the count stays at 1.
    extension->say("", "SUCCESS");
    EXPECT_EQ(outcome->completed, 1);
}

TEST_F(ByTheDevice, GetsNoPackThatLeadsElsewhere) {
    writePack(folder / "bad.zip", "../bad");
    start({make<ZipFile>(folder / "bad.zip")});
    finish();
    EXPECT_EQ(outcome->errors.size(), 1u);
    // The names are checked before anything is passed on, so the extension never hears of this
    // pack.
    EXPECT_EQ(extension->calls, "");
}

struct PhoneInstalling : ByTheDevice {
    // Sets up a phone with an extension, so that the installer takes the way through the proxy.
    // The folder res already holds an old x, which shows whether an install has replaced it.
    PhoneInstalling() {
        struct Phone : Device {
            std::string systemName() override { return "Android 14"; }
            std::string runtimeType() override { return "Mobile"; }
        };
        Device::use(make<Phone>());
        UnzipHelper::nativeUnzipProxy = extension;
        installer = make<PackInstaller>(data);
        installer->listen(Event::COMPLETE, {outcome.get(), &Outcome::onCompleted});
        installer->listen(Event::ERROR, {outcome.get(), "failed", [this](Event& event) {
                                             outcome->onError({static_cast<ErrorEvent&>(event).text});
                                         }});
        put("x", "new");
        files::write(data + "/res/x", bytesOf("old"));
    }
    const std::string data = folder / "data";
    Ref<PackInstaller> installer;
};

// It may write what it finds and be content.
TEST_F(PhoneInstalling, TakesNoDamagedPack) {
    Bytes pack = files::read(zip("1.zip", "-0 x")->file());
    // The content is stored as it is, so "new" can be found in the pack. Flipping the lowest bit
    // of the n makes it an o, while the checksum in the pack still belongs to "new".
    pack[textOf(pack).find("new")] ^= 1;
    files::write(data + "/1.zip", pack);
    installer->install({"1.zip"}, makeRecord({{"lib_ver", 2}}));
    const std::string target = extension->calls.substr(extension->calls.find("unzip ") + 6);
    // Plays an extension that does not check: it writes the damaged text where it was told to and
    // then says that all went well.
    files::write(target + "x", bytesOf("oew"));
    extension->say("", "SUCCESS");
    finish();
    // The installer has to find the damage by itself. It names the bad pack, keeps the old file
    // and leaves neither the pack nor the folder of the attempt behind.
    EXPECT_EQ(outcome->errors.size(), 1u);
    EXPECT_EQ(installer->badPack(), data + "/1.zip");
    EXPECT_EQ(textOf(files::read(data + "/res/x")), "old");
    EXPECT_EQ(files::list(data), std::vector<std::string>{"res"});
}

TEST_F(PhoneInstalling, NeedsNoExtensionThatFails) {
    files::write(data + "/1.zip", files::read(zip("1.zip", "x")->file()));
    installer->install({"1.zip"}, makeRecord({{"lib_ver", 2}}));
    // After this failure the installer unpacks the pack without the extension, and the caller
    // hears only of the completion.
    extension->say("something", "FAILURE");
    finish();
    EXPECT_EQ(outcome->completed, 1);
    EXPECT_EQ(textOf(files::read(data + "/res/x")), "new");
}

TEST_F(InSlices, LeaveTheOldFileWhenTheyAreCancelled) {
    put("x", longText(200000));
    files::write(folder / "out/x", bytesOf("old"));
    start({zip("1.zip", "-0 x")});
    for (int i = 0; i < 6; ++i) frame();
    // The old file stays whole under its name while the new content goes to a second one, which
    // the cancel has to remove.
    EXPECT_EQ(files::list(folder / "out").size(), 2u);  // it was being written
    engine->cancel();
    EXPECT_EQ(out("x"), "old");
    EXPECT_EQ(files::list(folder / "out").size(), 1u);
}

TEST_F(InSlices, ShowASmoothProgress) {
    auto progress = make<SmoothProgress>();
    std::vector<int> values;
    progress->listen(ProgressEvent::PROGRESS, {outcome.get(), "value", [&](Event& event) {
                                                   values.push_back(whole(static_cast<ProgressEvent&>(event).loaded));
                                               }});
    progress->start(10);
    auto run = [&](int seconds) {
        for (int i = 0; i < seconds * 24; ++i) frame();
        return values.back();
    };
    EXPECT_GE(run(9), 9000);
    EXPECT_LT(values.back(), 9040);
    // Twelve seconds have passed of the 10 that were estimated. Without word of the end the value
    // waits just below 10000.
    EXPECT_EQ(run(3), 9999);
    // Word of less progress than is shown must not pull the value back.
    progress->adjust(0);
    EXPECT_EQ(run(1), 9999);
    progress->adjust(100);
    EXPECT_EQ(run(1), 10000);
    EXPECT_TRUE(std::is_sorted(values.begin(), values.end()));
    // With the check above this means that each reported value is greater than the one before.
    EXPECT_EQ(std::adjacent_find(values.begin(), values.end()), values.end());
}

TEST_F(InSlices, AreChosenForPhones) {
    struct Phone : Device {
        std::string system, runtime;
        std::string systemName() override { return system; }
        std::string runtimeType() override { return runtime; }
    };
    auto phone = make<Phone>();
    Device::use(phone);
    put("x", "x");
    auto pack = zip("1.zip", "x");
    auto extension = make<UnzipExtension>();
    // The systems, whether there is an extension, and who does the work.
    struct Case {
        const char *system, *runtime;
        bool extension;
        char engine;
    };
    // The kind of runtime decides and not the name of the system: Linux is in the table both as a
    // desktop and as a mobile one. Desktops do not use the extension even if there is one, and
    // phones without it unpack in slices.
    for (auto [system, runtime, extended, expected] : {Case{"Windows 10", "Desktop", true, 'a'},
                                                       {"Mac OS 13", "Desktop", false, 'a'},
                                                       {"Linux 6", "Desktop", true, 'a'},
                                                       {"Linux 3.4", "Mobile", true, 'p'},
                                                       {"Android 14", "Mobile", false, 's'},
                                                       {"iPhone OS 17", "Mobile", false, 's'}}) {
        phone->system = system;
        phone->runtime = runtime;
        UnzipHelper::nativeUnzipProxy = extended ? extension : Ref<Extension>();
        extension->calls = "";
        outcome = make<Outcome>();
        auto helper = make<UnzipHelper>();
        helper->start({pack}, folder / "out/", {}, {outcome.get(), &Outcome::onProgress});
        // Tells the engines apart by what they do inside start. The proxy calls the extension at
        // once, and the asynchronous engine reports the total at once, which is 1 for the single
        // byte in the pack. What remains is the engine that waits for a frame.
        char engine = !extension->calls.empty() ? 'p' : outcome->total == 1 ? 'a' : 's';
        EXPECT_EQ(engine, expected) << system;
        // Ends the run before the next row uses the same folder.
        helper->cancel();
    }
}
