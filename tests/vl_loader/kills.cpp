// An update must survive everything a phone does, so here it is killed again and again.
#include <gtest/gtest.h>

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>
#include <random>
#include <thread>

#include "game/Timers.h"
#include "game/update/ServerAddressInfo.h"
#include "practice/server/UpdateServer.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "vl_loader/ResourceUpdater.h"
#include "vl_loader/Update.h"

using namespace stage;

namespace {

// A process of its own, ended with its owner.
class Process {
public:
    // The parent returns at once with the child's id. The child does the work, runs the loop and
    // leaves through _exit, so that it neither returns into the test nor runs destructors and exit
    // handlers on its copies of the parent's objects. Code 3 stands for an exception.
    explicit Process(const std::function<void()>& work) : id_(fork()) {
        if (id_ != 0) return;
        int code = 3;
        try {
            work();
            code = Loop::inst().run();
        } catch (const std::exception& error) {
            std::fprintf(stderr, "%s\n", error.what());
        }
        // _exit does not flush the stdio buffers, so this is done first.
        std::fflush(nullptr);
        _exit(code);
    }
    ~Process() {
        // An id of 0 means the process has already been waited for; its number may belong to
        // another process by then.
        if (id_ > 0) kill();
    }
    // Waits so long for its end, or until the moment has come; its code, or -1 when it had to be killed.
    int endWithin(std::chrono::microseconds limit, const std::function<bool()>& moment) {
        const auto end = std::chrono::steady_clock::now() + limit;
        for (int status = 0; std::chrono::steady_clock::now() < end && !moment();) {
            // WNOHANG keeps the wait from blocking, so the limit and the moment are looked at
            // about every 200 microseconds. A child ended by a signal of its own gives 4, which
            // keeps a crash apart from the -1 of a kill made here.
            if (waitpid(id_, &status, WNOHANG) == id_) {
                id_ = 0;
                return WIFEXITED(status) ? WEXITSTATUS(status) : 4;
            }
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        kill();
        return -1;
    }

private:
    void kill() {
        ::kill(id_, SIGKILL);
        // Waiting after the signal makes sure that the process is gone, with its locks and open
        // files, before the test looks at the folder.
        waitpid(id_, nullptr, 0);
        id_ = 0;
    }
    pid_t id_;
};

// Notes in a file who asks for what.
void serve(const test::Update& update, const std::string& addressFile, const std::string& log) {
    // Static because the loop runs only after this function has returned, and the server has to
    // outlive it.
    static Ref<practice::UpdateServer> server;
    server = make<practice::UpdateServer>(make<practice::WebServer>());
    practice::WebServer& web = server->web();
    web.fileRate = 12e6;
    auto offer = [&](const std::string& name) {
        const std::string file = update.pack(name);
        Ref<Record> pack = server->offer(file);
        // Each request adds one line with the name of the pack. The stream is closed at the end of
        // the statement, so the test in the parent process can read the line straight away.
        web.on("/packs/" + name + "_v2.zip", [file, name, log](const auto&) {
            std::ofstream(log, std::ios::app) << name << '\n';
            return practice::WebServer::Reply{.type = "application/zip", .file = file};
        });
        return pack;
    };
    Ref<Record> level = offer("res0");
    level->set("lvl", 0);
    auto library = makeRecord({{"ver", 2}, {"add", offer("lib")}});
    Ref<Record> definitions = offer("def");
    definitions->set("ver", 2);
    server->versions = makeRecord({{"code", 0},
                                   {"lib", library},
                                   {"def", definitions},
                                   {"res", makeRecord({{"ver", 2}, {"add", makeList({level})}})}});
    // Written last, since the Kills constructor takes the appearance of this file as the sign that
    // the packs and versions are ready.
    files::write(addressFile, bytesOf(web.address("/mVer.do")));
}

// As the loader core does it: while another client is at work this one waits.
void begin(vl_loader::ResourceUpdater& updater, bool& resumed) {
    // A failed attempt sets a timer that calls begin again, so the waiting client goes on by
    // itself once the other has finished or been killed.
    if (!updater.lock()) return game::Timers::inst().add(1, 1, {&updater, "begin", [&] { begin(updater, resumed); }});
    updater.init();
    resumed = updater.interrupted();
    if (resumed)
        updater.resume();
    else
        updater.checkVersion();
}

void runClient(const test::Update& update, const std::string& address) {
    game::ServerAddressInfo::current() = {.verCheck = address, .verCheck2 = address};
    files::setFolders(update.folder / "app", update.folder / "documents");
    // Static like resumed, because the listeners use both while the loop runs, after this function
    // has returned.
    static auto updater =
        make<vl_loader::ResourceUpdater>(update.data(), vl_loader::ResourceUpdater::Versions{172, 381}, "");
    static bool resumed = false;
    updater->listen(vl_loader::ResourceUpdater::VERSION_CHECK_COMPLETE, {updater.get(), "checked", [](Event&) {
                                                                             if (!updater->download())
                                                                                 Loop::inst().quit(0);
                                                                         }});
    updater->listen(vl_loader::ResourceUpdater::UPDATE_COMPLETE, {updater.get(), "complete", [](Event&) {
                                                                      // After a resume the first completion ends only the
                                                                      // interrupted work. The exchange clears the flag, so
                                                                      // the client checks the versions again and quits at
                                                                      // the next completion. Without this it would quit
                                                                      // before asking the server what else is new.
                                                                      if (!std::exchange(resumed, false))
                                                                          return Loop::inst().quit(0);
                                                                      updater->init();
                                                                      updater->checkVersion();
                                                                  }});
    updater->listen(Event::ERROR, {updater.get(), "error", [](Event& event) {
                                       std::fprintf(stderr, "%s\n", static_cast<ErrorEvent&>(event).text.c_str());
                                       // Any code above 0 fails the tests: 5 comes from here, 3
                                       // and 4 from Process.
                                       Loop::inst().quit(5);
                                   }});
    Frames::start();
    begin(*updater, resumed);
}

constexpr const char* names[] = {"lib", "def", "res0"};

struct Kills : testing::Test {
    Kills() {
        while (!files::exists(addressFile)) std::this_thread::sleep_for(std::chrono::milliseconds(5));
        address = textOf(files::read(addressFile));
    }
    test::Update update;
    const std::string addressFile = update.folder / "address", log = update.folder / "asked";
    // Declared after the folder and the paths, because the child uses them as soon as it is
    // forked. Members are destroyed in reverse, so the server is ended before its folder goes.
    const Process server{[this] { serve(update, addressFile, log); }};
    std::string address;
    // A fixed seed repeats the same delays in every run, though what a client has reached by then
    // still depends on the machine.
    std::mt19937 chance{20250101};
};

}  // namespace

TEST_F(Kills, OfOneAppLetAnotherFinish) {
    for (int round = 0; round < 6; ++round) {
        update.installOld();
        // Both clients work on the same folder, and the lock taken in begin decides which one goes
        // first.
        Process first([this] { runClient(update, address); }), second([this] { runClient(update, address); });
        const auto never = [] { return false; };
        const bool kill = round > 0;
        // Round 0 lets the first client finish within a minute; the later rounds kill it after
        // less than two seconds, if it is still running.
        const int code = first.endWithin(std::chrono::microseconds(kill ? chance() % 2'000'000 : 60'000'000), never);
        EXPECT_LE(code, 0);
        // The second has to finish whether the first completed, died while it held the lock or
        // died waiting for it.
        EXPECT_EQ(second.endWithin(std::chrono::seconds(60), never), 0);
        for (const char* name : names) EXPECT_EQ(update.installed(name), 2) << name;
        // The list is exact, so an unpacking.db or a lib or def pack left behind fails the test.
        EXPECT_EQ(files::list(update.data()),
                  (std::vector<std::string>{"packs.db", "res", "res0_v2.zip", "resver.db"}));
    }
}

TEST_F(Kills, AtRandomMomentsOfAnUpdateHarmNothing) {
    int kills = 0, halfway = 0;
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    // At least two rounds are played; more follow until there are 30 kills or 30 seconds have
    // passed. A round that has begun is played to its end.
    for (int round = 0; round < 2 || (kills < 30 && std::chrono::steady_clock::now() < end); ++round) {
        update.installOld();
        // The requests are counted per round, so the log starts empty.
        files::write(log, {});
        std::map<std::string, int64_t> whole;  // packs that were there, and how much had been asked for before
        for (int code = -1; code != 0;) {
            Process client([&] { runClient(update, address); });
            // Files are moved into place in no time, so some kills wait for that.
            const bool waits = chance() % 2 == 0 && !files::exists(update.data() + "/unpacking.db");
            // Holds the kill back until unpacking.db appears, then sleeps up to 40 ms more so that
            // it lands somewhere among the moves. A note left by the previous client would trigger
            // this at once, so waits is false when one is there.
            const auto moves = [&] {
                if (!waits || !files::exists(update.data() + "/unpacking.db")) return false;
                std::this_thread::sleep_for(std::chrono::microseconds(chance() % 40'000));
                return true;
            };
            code = client.endWithin(std::chrono::microseconds(waits ? 5'000'000 : chance() % 1'500'000), moves);
            ASSERT_LE(code, 0);
            if (code < 0) ++kills;

            // While unpacking.db exists, files and record may disagree, because the next client
            // finishes the work from it. Without the note each pack must be wholly of the version
            // that resver.db names.
            const bool noted = files::exists(update.data() + "/unpacking.db");
            const Value record = game::PackInstaller::readFile(update.data() + "/resver.db");
            const char* kinds[] = {"lib_ver", "def_ver", "plvl0"};
            for (int i = 0; i < 3; ++i) {
                const int installed = update.installed(names[i]);
                // Counts packs whose files are mixed (0) or already new (2) while the record still
                // says 1.
                if (noted && installed != record[kinds[i]].integer()) ++halfway;
                if (!noted) {
                    EXPECT_EQ(installed, record[kinds[i]].integer()) << names[i];
                }
            }
            // What has been fetched is not fetched again.
            const std::string asked(textOf(files::read(log)));
            for (const std::string name : names) {
                int64_t times = 0;
                for (size_t at = 0; (at = asked.find(name + "\n", at)) != asked.npos; ++at) ++times;
                // If the pack lay there after an earlier kill, the count must not have grown
                // since. With "lib" asked for once by then, a second "lib" line in the log fails
                // here.
                if (auto known = whole.find(name); known != whole.end()) {
                    EXPECT_EQ(times, known->second) << name;
                }
                if (files::exists(update.data() + "/" + name + "_v2.zip")) whole[name] = times;
            }
        }
        for (const char* name : names) EXPECT_EQ(update.installed(name), 2) << name;
        EXPECT_EQ(files::list(update.data()),
                  (std::vector<std::string>{"packs.db", "res", "res0_v2.zip", "resver.db"}));
        EXPECT_EQ(files::list(update.data() + "/res/img").size(), 100u);
    }
    std::printf("%d kills, %d packs in place but not recorded\n", kills, halfway);
    // These two show that the kills really happened and that some fell between moving the files
    // and recording them; otherwise the test would pass without having tried anything.
    EXPECT_GT(kills, 5);
    EXPECT_GT(halfway, 0);
}
