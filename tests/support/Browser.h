#pragma once
#include <string>
#include <vector>

#include "stage/device/Device.h"

namespace test {

// A device that only notes which addresses were to be opened outside of the game.
struct Browser : stage::Device {
    void openAddress(const std::string& address) override { opened.push_back(address); }
    std::vector<std::string> opened;
};

}  // namespace test
