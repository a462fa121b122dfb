#pragma once
#include <string>
#include <vector>

#include "stage/module/ModuleRoot.h"

namespace core {

// What the whole game module asks about its build and about the device. Set once, first thing at start.
class GameConfig {
public:
    static bool TEST_VERSION;  // test data folder and test servers
    static bool DEBUGGER;      // errors pass through instead of being caught and logged
    static constexpr int GAME_VERSION = 254;
    static int SHELL_VERSION;  // of the installed app, a*100 + b*10 + c; 0 without a shell
    static std::string VELMOR_DIR;
    static double NORMAL_SPEED_VALUE;  // walking, in pixels a millisecond
    static bool IOS, PC;

    // Scenes whose maps come only with the deferred resource pack, and travel targets that are always allowed.
    static const std::vector<std::string> DELAY_DOWNLOAD_MAPS, SPECIAL_MAPS_ID;

    // The shell is the loader that runs the module, or null when the module runs alone.
    static void init(stage::ModuleRoot* shell);
};

}  // namespace core
