#pragma once
#include <spawn.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string>
#include <vector>

#include <sys/resource.h>
#include <sys/wait.h>

// For benchmarks of what happens once in a run: each turn is a process of its own, which runs the same benchmark, finds
// itself inside() and ends with report().
namespace own_process {

constexpr const char* mark = "VELMOR_BENCH_CHILD";

inline bool inside() { return std::getenv(mark); }

inline double processorTime(const rusage& used) {
    auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) / 1e6; };
    return seconds(used.ru_utime) + seconds(used.ru_stime);
}
inline double processorTime() {
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    return processorTime(used);
}

// Names say whose the numbers are where that is known only inside.
[[noreturn]] inline void report(const std::vector<double>& numbers, const std::vector<std::string>& names = {}) {
    for (double number : numbers) std::cout << number << ' ';
    for (const std::string& name : names) std::cout << name << ' ';
    std::cout << std::endl;
    _exit(0);
}

struct Turn {
    std::vector<double> numbers;
    std::vector<std::string> names;
    double time = 0;  // of processors, from its start to its end
};

inline Turn run(const char* benchmark) {
    Turn turn;
    int channel[2];
    if (pipe(channel) != 0) return turn;
    setenv(mark, "1", 1);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, channel[1], STDOUT_FILENO);
    std::string program = "/proc/self/exe", filter = std::string("--benchmark_filter=") + benchmark;
    char* arguments[] = {program.data(), filter.data(), nullptr};
    pid_t process;
    posix_spawn(&process, program.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    unsetenv(mark);
    close(channel[1]);
    FILE* said = fdopen(channel[0], "r");
    for (double number; std::fscanf(said, "%lf", &number) == 1;) turn.numbers.push_back(number);
    for (char name[64]; std::fscanf(said, "%63s", name) == 1;) turn.names.emplace_back(name);
    std::fclose(said);
    rusage used{};
    wait4(process, nullptr, 0, &used);
    turn.time = processorTime(used);
    return turn;
}

}  // namespace own_process
