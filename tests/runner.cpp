// Runs every test in a process of its own, several at once: the client is full of objects that live
// for the whole run, and a test must meet them new.
#include <gtest/gtest.h>

#include <unistd.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <thread>
#include <vector>

#include <sys/wait.h>

#include "support/TestStage.h"

namespace {

using Clock = std::chrono::steady_clock;
constexpr auto timeLimit = std::chrono::seconds(300);  // more where others have work, too

// They start first, so that nobody waits for them at the end.
constexpr const char* longTests[] = {"Looks.",  "Roles.", "StrayAnswers.", "Fights.",
                                     "Journey", "Kills",  "AnyLong",       "Nonsense"};

struct Run {
    std::string name;
    pid_t process;
    FILE* output;
    Clock::time_point started;
    bool expired = false;
};

std::vector<std::string> selectedTests() {
    std::vector<std::string> names;
    const auto& all = *testing::UnitTest::GetInstance();
    for (int s = 0; s < all.total_test_suite_count(); ++s) {
        const auto& suite = *all.GetTestSuite(s);
        for (int t = 0; t < suite.total_test_count(); ++t) {
            std::string name = std::string(suite.name()) + "." + suite.GetTestInfo(t)->name();
            if (name.find("DISABLED_") == std::string::npos) names.push_back(name);
        }
    }
    return names;
}

Run start(const std::string& name) {
    Run run{name, 0, std::tmpfile(), Clock::now()};
    std::fflush(nullptr);
    run.process = fork();
    if (run.process == 0) {
        setpgid(0, 0);
        dup2(fileno(run.output), STDOUT_FILENO);
        dup2(fileno(run.output), STDERR_FILENO);
        testing::GTEST_FLAG(filter) = name;
        test::TestStage::glances = true;
        int result = RUN_ALL_TESTS();
        std::fflush(nullptr);
        _exit(result);
    }
    return run;
}

bool report(const Run& run, int status) {
    bool passed = WIFEXITED(status) && WEXITSTATUS(status) == 0;
    if (!passed) {
        std::printf("---- %s %s\n", run.name.c_str(), run.expired ? "took too long" : "failed");
        std::rewind(run.output);
        char part[4096];
        while (size_t size = std::fread(part, 1, sizeof part, run.output)) std::fwrite(part, 1, size, stdout);
    }
    std::fclose(run.output);
    return passed;
}

// With sanitizers each test may need half a gigabyte.
bool roomForAnother() {
    std::ifstream memory("/proc/meminfo");
    constexpr size_t needed = 2'000'000;  // kilobytes
    std::string field;
    for (size_t kilobytes; memory >> field; memory.ignore(99, '\n'))
        if (field == "MemAvailable:") return memory >> kilobytes && kilobytes > needed;
    return true;
}

// How often the machine's work exceeds its processors.
double crowding() {
    double load = 0;
    getloadavg(&load, 1);
    return std::max(1.0, load / std::max(1u, std::thread::hardware_concurrency()));
}

}  // namespace

int main(int argc, char** argv) {
    for (auto [name, value] : {std::pair("SDL_VIDEODRIVER", "dummy"), std::pair("SDL_AUDIODRIVER", "dummy")})
        setenv(name, value, 1);
    std::string filter = argc > 1 && argv[1][0] != '-' ? argv[1] : "";
    testing::InitGoogleTest(&argc, argv);

    std::vector<std::string> names = selectedTests();
    std::erase_if(names, [&](const std::string& name) { return name.find(filter) == std::string::npos; });
    if (testing::GTEST_FLAG(list_tests)) return RUN_ALL_TESTS();
    std::stable_partition(names.begin(), names.end(), [](const std::string& name) {
        return std::any_of(std::begin(longTests), std::end(longTests),
                           [&](const char* part) { return name.find(part) != std::string::npos; });
    });

    const size_t atOnce = std::max(1u, std::thread::hardware_concurrency());
    std::vector<Run> running;
    size_t next = 0, passed = 0, failed = 0;
    while (next < names.size() || !running.empty()) {
        if (next < names.size() && running.size() < atOnce && (running.empty() || roomForAnother()))
            running.push_back(start(names[next++]));
        int status;
        pid_t ended = waitpid(-1, &status, WNOHANG);
        for (size_t i = 0; i < running.size(); ++i) {
            if (running[i].process == ended) {
                ++(report(running[i], status) ? passed : failed);
                running.erase(running.begin() + i);
                break;
            }
            if (!running[i].expired && Clock::now() - running[i].started > timeLimit * crowding()) {
                running[i].expired = true;
                kill(-running[i].process, SIGKILL);
            }
        }
        if (ended <= 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    std::printf("%zu passed, %zu failed\n", passed, failed);
    return failed == 0 && passed > 0 ? 0 : 1;
}
