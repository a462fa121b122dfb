#pragma once
#include <chrono>
#include <functional>

#include "stage/loop/Loop.h"

namespace test {

// Lets real files and peers do their work until the condition holds; false when it still does not
// after ten seconds.
inline bool waitFor(const std::function<bool()>& condition) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        stage::Loop::inst().poll(5);
    }
    return true;
}

}  // namespace test
