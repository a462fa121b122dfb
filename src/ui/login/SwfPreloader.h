#pragma once
#include <string>
#include <vector>

#include "stage/base/Delegate.h"

namespace ui {

using namespace stage;

// Fetches what the game needs from the start, in two batches: the art of the entry screens, and while the player
// logs in, the definition tables and the art of the main screen.
class SwfPreloader {
public:
    static void start();
    static void start2();

    // Each calls `ready` once, at once when the batch is there already. `failed` is told all that could not be
    // loaded, and told again when more fails; such a batch is never ready. A newer pair of calls takes the place of
    // the older one.
    using Failed = Delegate<void(const std::string& errors)>;
    static void checkReady1(const Delegate<void()>& ready, const Failed& failed);
    static void checkReady2(const Delegate<void()>& ready, const Failed& failed);
    // The paths of what could not be loaded.
    static const std::vector<std::string>& failedFiles();
};

}  // namespace ui
