/*
 * Takes the process's resident memory and the number of living stage objects at construction, and
 * report() later writes the difference as benchmark counters, so construct it exactly where growth
 * should start to count.
 */
#pragma once
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <fstream>

#include "stage/base/Object.h"

// What is added to the memory in use from here on.
class Growth {
public:
    void report(benchmark::State& state) const {
        state.counters["grown_MB"] = megabytes() - level_;
        state.counters["grown_objects"] = double(stage::Object::living()) - double(objects_);
        state.counters["MB"] = level_;
    }

private:
    static double megabytes() {
        long pages = 0, resident = 0;
        // The second field of statm is the resident set in pages.
        std::ifstream("/proc/self/statm") >> pages >> resident;
        return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1e6;
    }

    double level_ = megabytes();
    size_t objects_ = stage::Object::living();
};
