/*
 * Gathers facts about the device and the loading shell into static fields, in one call of init.
 * The values below hold until then, so init has to run before other code asks. The loader is
 * looked up in the shell first and is then asked for the test flag and the version.
 */
#include "core/GameConfig.h"

#include "stage/base/Utf.h"
#include "stage/device/Device.h"
#include "stage/loop/Loop.h"

namespace core {

using namespace stage;

bool GameConfig::TEST_VERSION = false, GameConfig::DEBUGGER = false, GameConfig::IOS = false, GameConfig::PC = false;
int GameConfig::SHELL_VERSION = 0;
std::string GameConfig::VELMOR_DIR = "velmor";
double GameConfig::NORMAL_SPEED_VALUE = 0.14;

const std::vector<std::string> GameConfig::DELAY_DOWNLOAD_MAPS = {"s18",  "s88",  "s93",  "s98", "s110",
                                                                  "s140", "s148", "s200", "s154"};
const std::vector<std::string> GameConfig::SPECIAL_MAPS_ID = {"RETURN_LAST_SCENE", "NATION_TIME_DOOR", "qduiai"};

void GameConfig::init(ModuleRoot* shell) {
    Device& device = Device::inst();
    DEBUGGER = device.debugger();
    const std::string system = utf::lower(device.systemName());
    IOS = system.starts_with("ip");
    PC = system.starts_with("win") || system.starts_with("mac");

    // An installed shell may be of any age: what it can't tell is absent.
    auto read = [](ModuleRoot* root, const char* member) {
        // Stays empty when there is no root or when guard catches a failing get.
        Value value;
        if (root) Loop::inst().guard([&] { value = root->get(member); });
        return value;
    };
    const Value core = read(shell, "core");
    ModuleRoot* loader = core.as<ModuleRoot>();
    // A null loader is fine: read gives an empty value, so the app id alone decides.
    TEST_VERSION = device.appId().find(".test") != std::string::npos || read(loader, "useTestDataDir").truthy();
    SHELL_VERSION = read(loader, "shellVersion").integer();
    VELMOR_DIR = TEST_VERSION ? "velmor_test" : "velmor";
}

}  // namespace core
