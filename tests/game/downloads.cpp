/*
 * Downloads a pack from a small HTTP server and checks how ranges are put together, resumed,
 * repeated and refused. The fixture's listeners note the end, the error and the progress, and
 * run() starts a download and waits for either ending. What arrives is collected in a .tmp file
 * beside the target. It outlives a failed run, and the next run goes on from its size, which is
 * why tests write it, measure it and run again.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>

#include "game/loader/Downloader.h"
#include "practice/server/WebServer.h"
#include "stage/files/Files.h"
#include "support/HttpServer.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace game;
using test::HttpServer;

namespace {

// The size of a range when no options are given.
constexpr size_t part = 1'024'000;

// Repeatable bytes in which parts differ from each other, so a part put in the wrong place is
// noticed. The state wraps at 32 bits, and its top byte is used.
std::string noise(size_t size) {
    std::string text(size, '\0');
    uint32_t state = 7;
    for (char& byte : text) byte = static_cast<char>((state = state * 1664525 + 1013904223) >> 24);
    return text;
}

struct RangeDownloads : testing::Test {
    RangeDownloads() {
        download->listen(Event::COMPLETE, {download.get(), "end", [this](Event&) { ended = true; }});
        download->listen(Event::ERROR, {download.get(), "end", [this](Event& event) {
                                            ended = true;
                                            error = static_cast<ErrorEvent&>(event).text;
                                        }});
        download->listen(ProgressEvent::PROGRESS, {download.get(), "progress", [this](Event& event) {
                                                       auto& progress = static_cast<ProgressEvent&>(event);
                                                       if (first < 0) first = progress.loaded;
                                                       last = progress.loaded;
                                                   }});
    }
    // The error's text; empty when it went well.
    std::string run(Downloader::Options options = {}) {
        ended = false;
        error.clear();
        first = last = -1;
        download->download(server.address("/pack"), target, options);
        EXPECT_TRUE(test.until([this] { return ended; }, 60000));
        return error;
    }
    std::string got() { return std::string(textOf(files::read(target))); }
    // Poses as what an earlier download left behind.
    void keep(const std::string& text) { files::write(target + ".tmp", bytesOf(text)); }
    // The ranges that were asked for, without the question for the size.
    std::vector<std::string> ranges() {
        std::vector<std::string> all;
        for (const auto& request : server.requests())
            if (auto range = request.headers.find("Range"); range != request.headers.end())
                all.push_back(range->second);
        return all;
    }

    test::TestStage test;
    test::TemporaryFolder folder;
    const std::string target = folder / "pack";
    HttpServer server;
    Ref<Downloader> download = make<Downloader>();
    bool ended = false;
    std::string error;
    double first = -1, last = -1;
};

}  // namespace

TEST_F(RangeDownloads, PutsPartsTogetherAndGoesOnWhereItEnded) {
    const std::string pack = noise(12 * part + 5);
    server.put("/pack", {.body = pack});
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(got() == pack);
    EXPECT_EQ(last, double(pack.size()));
    EXPECT_FALSE(files::exists(target + ".tmp"));
    // 12 full parts and one of 5 bytes.
    EXPECT_EQ(ranges().size(), 13u);

    // Leaves 1,023,928 bytes, less than a part: one more range, cut from where the file ended and
    // not at a multiple of the part size.
    const size_t had = 11 * part + 77;
    keep(pack.substr(0, had));
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(got() == pack);
    EXPECT_GE(first, double(had));
    EXPECT_EQ(ranges().size(), 14u);
    EXPECT_EQ(ranges().back(), "bytes=" + std::to_string(had) + "-" + std::to_string(pack.size() - 1));

    // All of it is there, and more than all.
    keep(pack);
    EXPECT_EQ(run(), "");
    EXPECT_EQ(ranges().size(), 14u);
    keep(pack + "x");
    // One byte too many cannot be a beginning of this file, so all of it is loaded anew: 12 parts
    // and 5 bytes in ranges of 5 parts make 3 requests, 14 + 3 = 17.
    EXPECT_EQ(run({.loaders = 1, .partSize = 5 * part}), "");
    EXPECT_TRUE(got() == pack);
    EXPECT_EQ(ranges().size(), 17u);
}

TEST_F(RangeDownloads, RefusesWhatIsNotTheFile) {
    struct Case {
        const char* what;
        HttpServer::Reply reply;
        const char* error;
    };
    for (const Case& refused :
         std::initializer_list<Case>{{"missing", {.status = 404, .body = "not here"}, "服务器回应 404"},
                                     {"an empty file", {.body = ""}, "内容异常"}}) {
        keep("start");
        server.on("/pack", [&](const auto&) { return refused.reply; });
        EXPECT_EQ(run(), refused.error) << refused.what;
        // A refused answer leaves the beginning already there alone.
        EXPECT_EQ(files::size(target + ".tmp"), 5) << refused.what;
        EXPECT_FALSE(files::exists(target));
    }
}

TEST_F(RangeDownloads, AsksAgainForCutPartsAndGivesUpInTheEnd) {
    const std::string pack = noise(3 * part);
    std::atomic<int> cuts = 0;
    std::atomic<bool> always = false;
    server.on("/pack", [&](const HttpServer::Request& request) {
        const bool second =
            request.headers.contains("Range") && request.headers.at("Range").starts_with("bytes=1024000");
        // The first two answers for the second part are cut 1000 bytes into it; with always set,
        // every answer for it is.
        const bool cut = second && (always || cuts < 2);
        if (cut) ++cuts;
        return HttpServer::Reply{.body = pack, .cutAt = cut ? part + 1000 : SIZE_MAX};
    });
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(got() == pack);
    EXPECT_EQ(cuts, 2);

    always = true;
    files::remove(target);
    EXPECT_NE(run(), "");
    // The third part may have arrived, but is not kept behind a gap, so that the size of the .tmp
    // file tells where to go on.
    EXPECT_EQ(files::size(target + ".tmp"), int64_t(part));  // what lay before the missing part
    always = false;
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(got() == pack);
}

TEST_F(RangeDownloads, ServersWithoutRangesAreGoodForSmallFiles) {
    auto plain = make<practice::WebServer>();
    std::string pack = noise(part / 2);
    // Answers with whatever pack holds at the time, so changing it below changes the reply.
    plain->on("/pack", [&](const auto&) { return practice::WebServer::Reply{.body = pack, .type = "a/b"}; });
    auto fetch = [&] {
        ended = false;
        error.clear();
        download->download(plain->address("/pack"), target);
        EXPECT_TRUE(test.until([this] { return ended; }, 60000));
        return error;
    };
    EXPECT_EQ(fetch(), "");
    EXPECT_TRUE(got() == pack);
    // The page of a network that wants its guests to log in.
    plain->on("/pack", [&](const auto&) { return practice::WebServer::Reply{.body = pack, .type = "Text/HTML"}; });
    EXPECT_EQ(fetch(), "内容异常");
    plain->on("/pack", [&](const auto&) { return practice::WebServer::Reply{.body = pack, .type = "a/b"}; });
    pack = noise(2 * part);
    // Now the type is fine again and the size is the reason: the file no longer fits into one
    // part.
    EXPECT_EQ(fetch(), "内容异常");
    EXPECT_EQ(files::size(target + ".tmp"), 0);
}

TEST_F(RangeDownloads, ASilentLineHasNoSpeed) {
    int shown = 0;
    // Changes only with a progress event, so the 0 awaited at the end shows that events go on
    // while nothing arrives.
    download->listen(ProgressEvent::PROGRESS, {download.get(), "speed", [&](Event&) { shown = download->speed(); }});
    const std::string pack = noise(3 * part);
    server.on("/pack", [&](const HttpServer::Request& request) {
        const auto range = request.headers.find("Range");
        // The second and the third part stall; who asks for the size gets all and goes.
        size_t stallAt = SIZE_MAX;
        if (range != request.headers.end())
            for (const auto& [from, at] : {std::pair("bytes=1024000", part), std::pair("bytes=2048000", 2 * part)})
                if (range->second.starts_with(from)) stallAt = at + 1000;
        return HttpServer::Reply{.body = pack, .stallAt = stallAt};
    });
    download->download(server.address("/pack"), target, {.loaders = 1});
    ASSERT_TRUE(test.until([&] { return download->speed() > 0; }));
    // The first part gave the speed. This lets the second go on, after which the third stalls.
    server.resume();
    ASSERT_TRUE(test.until([&] { return shown > 0; }));
    EXPECT_TRUE(test.until([&] { return shown == 0; }));
}

TEST_F(RangeDownloads, CancelEndsItSilently) {
    // The third part never comes, so the download is still running when it is cancelled.
    server.put("/pack", {.body = noise(3 * part), .stallAt = 2 * part});
    download->download(server.address("/pack"), target);
    ASSERT_TRUE(test.until([this] { return files::size(target + ".tmp") >= int64_t(part); }));
    download->cancel();
    const size_t asked = server.requests().size();
    const int64_t kept = files::size(target + ".tmp");
    // Time in which a late answer or another attempt would show.
    test.advance(10000);
    EXPECT_FALSE(ended);
    EXPECT_EQ(server.requests().size(), asked);
    EXPECT_EQ(files::size(target + ".tmp"), kept);
}

TEST_F(RangeDownloads, AFullDiskKeepsWhatIsThere) {
    const std::string pack = noise(2 * part);
    server.put("/pack", {.body = pack});
    // Writing past the limit raises this signal, which ends the process by default. Ignored, it
    // lets the write fail with an error instead.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // The hard limit stays as it is, since an ordinary process could not raise it again for the
    // second run.
    const rlimit full{part + 500, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_NE(run().find("cannot write"), std::string::npos) << error;
    setrlimit(RLIMIT_FSIZE, &before);
    // Even the 500 bytes of the unfinished part stay, and the next run completes the file.
    EXPECT_EQ(files::size(target + ".tmp"), int64_t(part + 500));
    EXPECT_EQ(run(), "");
    EXPECT_TRUE(got() == pack);
}
