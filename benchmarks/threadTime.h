#pragma once
#include <ctime>

// Milliseconds that this thread has worked: neither what other threads do counts, nor waiting on a busy machine.
inline double threadTime() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
