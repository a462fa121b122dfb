/*
 * Runs the beat of the display: a timer calls beat(), which calls the listeners of each() and then
 * those of last().
 */
#include "stage/loop/Frames.h"

#include "stage/loop/SystemTimer.h"

namespace stage {

namespace {
SystemTimer& beatTimer() {
    static auto& timer = *new Ref<SystemTimer>(make<SystemTimer>(1000.0 / Frames::rate, &Frames::beat));
    return *timer;
}
}  // namespace

Signal<>& Frames::each() {
    static auto& signal = *new Signal<>();
    return signal;
}

Signal<>& Frames::last() {
    static auto& signal = *new Signal<>();
    return signal;
}

void Frames::start() { beatTimer().start(); }
void Frames::stop() { beatTimer().stop(); }

void Frames::beat() {
    try {
        each()();
    } catch (...) {
        // The display is drawn even so.
        last()();
        // Passed on only after last() has run, so the caller of beat() still learns of the error.
        throw;
    }
    last()();
}

}  // namespace stage
