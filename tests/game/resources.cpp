/*
 * Checks how resource paths become addresses and how files are downloaded one by one and in
 * batches, with real files in a temporary folder, packs made by the zip command and a local HTTP
 * server. The first fixture prepares the folders and the virtual clock. The second builds on it,
 * points the download manager at the server and writes down what its callbacks are told. Files
 * arrive while a test waits, but the end of a batch is told on a frame, so waiting and frames are
 * separate steps.
 */
#include <gtest/gtest.h>

#include <cstdlib>

#include "game/Timers.h"
#include "game/world/AirResLocation.h"
#include "game/world/DownloadManager.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"
#include "support/Wait.h"

using namespace game;

namespace {

struct Resources : testing::Test {
    Resources() {
        Clock::makeVirtual();
        Timers::inst();
        files::setFolders(folder / "app", folder / "documents");
    }
    void put(const std::string& name, std::string_view text) { files::write(folder / name, bytesOf(text)); }
    // The command runs inside the folder, so entries are named relative to it. The options hold
    // both the switches and the files to pack.
    std::string zip(const std::string& name, const std::string& options) {
        EXPECT_EQ(std::system(("cd '" + folder.path + "' && zip -qr " + name + " " + options).c_str()), 0);
        return folder / name;
    }
    test::TemporaryFolder folder;
    Ref<Blob> owner = make<Blob>();
};

}  // namespace

TEST_F(Resources, AreFoundInTheirFourPlaces) {
    auto location = make<AirResLocation>();
    EXPECT_EQ(location->getURL("a/1"), "a/1");
    location->setBaseURL("http://res");
    location->setStoragePath(folder / "documents/velmor/res");
    location->setBoundedPath("app:/res");
    EXPECT_EQ(location->baseURL(), "http://res/");
    EXPECT_EQ(location->boundedPath(), "app:/res/");

    for (const char* name : {"a/1", "a/2", "a/3", "a/4 中"}) put(name, std::string("packed ") + name);
    // The same names lie in several places to show which one wins: a/1 in a pack and the app, a/2
    // in two packs, a/3 in a pack and the storage. The storage goes before packs, the later pack
    // before the earlier one, packs before the app, and the base URL comes last. With -0 the
    // entries are stored uncompressed.
    std::string first = zip("1.pack", "-0 a/1 a/2 a/3 'a/4 中'");
    put("a/2", "newer");
    std::string second = zip("2.pack", "-0 a/2");
    for (const char* name : {"a/1", "a/5 中"}) put("app/res/" + std::string(name), "app");
    put("documents/velmor/res/a/3", "stored");
    EXPECT_EQ(location->addPackage(first), 4);
    EXPECT_EQ(location->addPackage(second), 1);
    EXPECT_EQ(location->addPackage(folder / "none"), 0);

    // What is loaded from each address is what counts.
    auto content = [&](const std::string& path) {
        auto loader = make<LoaderExt>();
        loader->load(location->getURL(path));
        test::waitFor([&] { return loader->content() || !loader->error().empty(); });
        auto* blob = loader->contentAs<Blob>();
        return blob ? std::string(textOf(blob->bytes)) : "none";
    };
    EXPECT_EQ(content("a/1"), "packed a/1");
    EXPECT_EQ(content("a/2"), "newer");
    EXPECT_EQ(content("a/3"), "stored");
    EXPECT_EQ(content("a/4 中"), "packed a/4 中");
    EXPECT_EQ(content("a/5 中"), "app");
    EXPECT_TRUE(location->getURL("a/5 中").starts_with("app:/res/a/5"));
    EXPECT_EQ(location->getURL("a/6"), "http://res/a/6");
    // Names are compared with their case: A/1 is not the packed a/1.
    EXPECT_EQ(location->getURL("A/1"), "http://res/A/1");
    // Written to disk since: nothing is remembered.
    put("documents/velmor/res/a/6", "new");
    EXPECT_EQ(content("a/6"), "new");

    // A path that could leave its place gets an empty address. So does one with the mark -!!-,
    // which the addresses of packed files use themselves.
    for (const char* path :
         {"", "../a/1", "a/../../secret", "/etc/passwd", "a//1", "a\\1", "http://other/x", "x-!!-1-2/y"}) {
        EXPECT_EQ(location->getURL(path), "");
        EXPECT_EQ(content(path), "none");
    }
}

TEST_F(Resources, InPacksAreNamedByTheirPlace) {
    put("npc/r4.jta", std::string(306, 'j'));
    std::string pack = zip("1.pack", "-0 npc/r4.jta");
    auto location = make<AirResLocation>();
    location->addPackage(pack);
    std::string bytes(textOf(files::read(pack)));
    // The name of the entry has a single j, so the first three in a row are the start of its data.
    // The address joins the pack, this offset, the length 306 and the name.
    size_t offset = bytes.find("jjj");
    EXPECT_EQ(location->getURL("npc/r4.jta"), "file://" + pack + "-!!-" + std::to_string(offset) + "-306/npc/r4.jta");

    // Packed ones cannot be served in place, and then an older copy is not the right one either.
    put("npc/r4.jta", std::string(400, 'k'));
    // Without -0 the 400 equal letters are deflated. The entry still counts as 1, but its address
    // is the bare path, as no base URL is set.
    EXPECT_EQ(location->addPackage(zip("2.pack", "npc/r4.jta")), 1);
    EXPECT_EQ(location->getURL("npc/r4.jta"), "npc/r4.jta");
}

namespace {

struct Downloads : Resources {
    Downloads() {
        for (std::string path : {"a", "b", "c"}) put("server/" + path, "content of " + path);
        auto location = make<ResLocation>();
        location->setBaseURL(server.address("/server"));
        downloads.setResLocation(location);
        // The throw comes before the id is added, so a file whose content is refused never shows
        // up in handled.
        downloads.setContentHandler({owner.get(), "content", [this](LoadingItem& item) {
                                         if (item.id() == failing) throw Error("bad content");
                                         handled += item.id();
                                         return item.id() == "a";
                                     }});
    }
    void frame() {
        Clock::advance(42);
        Frames::beat();
    }
    bool until(const std::function<bool()>& condition) { return test::waitFor(condition); }
    // The log keeps the order of events: each failure as "!id " and the end of the batch as
    // "complete ".
    void start() {
        downloads.startBatch({owner.get(), "complete", [this] { log += "complete "; }},
                             {owner.get(), "error", [this](LoadingItem& item) { log += "!" + item.id() + " "; }},
                             {owner.get(), "progress", [this] { progress.push_back(downloads.batchTotalProgress()); }});
    }
    test::HttpServer server{folder.path};
    // One manager serves all tests, so what a batch leaves behind has to be cleared with
    // resetBatch.
    DownloadManager& downloads = DownloadManager::inst();
    std::string handled, failing, log;
    std::vector<double> progress;
};

}  // namespace

TEST_F(Downloads, HandOverWhatHasArrived) {
    EXPECT_TRUE(downloads.load("b"));
    EXPECT_TRUE(downloads.load("b"));
    downloads.load("none");
    downloads.load("../secret");
    until([&] { return handled == "b"; });
    // These extra rounds give a second hand-over of b the chance to show. Two loads of one file
    // must end in one.
    for (int i = 0; i < 20; ++i) Loop::inst().poll(1);
    EXPECT_EQ(handled, "b");
    // The path that leads upwards is refused before a request is made for it.
    for (const auto& request : server.requests()) EXPECT_EQ(request.path.find("secret"), std::string::npos);
}

TEST_F(Downloads, CompleteInBatches) {
    downloads.resetBatch();
    downloads.addBatch("a");
    downloads.addBatch("b", make<Record>());
    // The second a joins the first, so the batch counts 3 files and not 4.
    downloads.addBatch("a", {}, DownloadManager::SIZE_LEVEL_SMALL);
    downloads.addBatch("c", {}, DownloadManager::SIZE_LEVEL_NORMAL);
    start();
    EXPECT_EQ(downloads.batchTotalCount(), 3);
    until([&] { return handled.size() == 3; });
    EXPECT_EQ(downloads.batchLoadedCount(), 3);
    EXPECT_EQ(downloads.batchTotalProgress(), 1);
    // All files are there, but the end is told on the next frame and not while the last file is
    // handed over.
    EXPECT_EQ(log, "");
    frame();
    EXPECT_EQ(log, "complete ");
    EXPECT_EQ(downloads.batchTotalCount(), 0);
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress.back(), 1);

    // Without files it is done on the next frame.
    start();
    EXPECT_EQ(log, "complete ");
    frame();
    EXPECT_EQ(log, "complete complete ");
}

TEST_F(Downloads, CompleteWhenTheirProgressCannotBeShown) {
    for (const char* path : {"a", "b"}) downloads.addBatch(path);
    downloads.startBatch({owner.get(), "complete", [this] { log += "complete"; }}, {},
                         {owner.get(), "progress", [] { throw Error("no window"); }});
    until([&] {
        frame();
        return !log.empty();
    });
    EXPECT_EQ(log, "complete");
}

TEST_F(Downloads, OfABatchTellEachFailure) {
    failing = "b";
    for (const char* path : {"a", "b", "none"}) downloads.addBatch(path);
    start();
    // Both failures in either order, "!b " and "!none ", make 3 + 6 = 9 characters.
    until([&] { return log.size() >= 9 && !handled.empty(); });
    // A batch with failures must not complete, and these frames would bring that to light.
    for (int i = 0; i < 5; ++i) frame();
    EXPECT_TRUE(log == "!b !none " || log == "!none !b ") << log;

    failing.clear();
    log.clear();
    // After the reset b may be loaded again: its failure is not remembered.
    downloads.resetBatch();
    downloads.addBatch("b");
    start();
    until([&] {
        frame();
        return !log.empty();
    });
    EXPECT_EQ(log, "complete ");
}
