/*
 * Gives the time and random numbers to the program; once makeVirtual() is called, both times
 * change only through advance() or another makeVirtual().
 */
#include "stage/loop/Clock.h"

#include <chrono>
#include <random>

namespace stage {

namespace {
using std::chrono::duration;
using Milliseconds = duration<double, std::milli>;

const auto programStart = std::chrono::steady_clock::now();
bool virtualTime = false;
double virtualWall = 0, virtualRunning = 0;

std::mt19937_64& source() {
    static std::mt19937_64 generator{std::random_device()()};
    return generator;
}
}  // namespace

double Clock::wall() {
    if (virtualTime) return virtualWall;
    return static_cast<double>(
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch())
            .count());
}

double Clock::running() {
    return virtualTime ? virtualRunning : Milliseconds(std::chrono::steady_clock::now() - programStart).count();
}

void Clock::makeVirtual(double wallStart) {
    virtualTime = true;
    virtualWall = wallStart;
    virtualRunning = 0;
}

void Clock::advance(double milliseconds) {
    virtualWall += milliseconds;
    virtualRunning += milliseconds;
}

bool Clock::isVirtual() { return virtualTime; }

// The upper 53 bits, as many as a double holds exactly, times 2 to the power of -53: at most just
// below 1.
double Chance::next() { return static_cast<double>(source()() >> 11) * 0x1p-53; }

int32_t Chance::between(int32_t from, int32_t to) {
    int64_t span = int64_t(to) - from + 1;
    return span <= 0 ? from : static_cast<int32_t>(from + static_cast<int64_t>(next() * static_cast<double>(span)));
}

void Chance::seed(uint64_t seed) { source().seed(seed); }

}  // namespace stage
