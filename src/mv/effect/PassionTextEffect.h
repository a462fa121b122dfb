#pragma once
#include <string>

namespace mv {

// An animation that plays once over the middle of the screen: "got_task", "complete_task", "pet_upgrade"...
class PassionTextEffect {
public:
    static void show(const std::string& name);
};

}  // namespace mv
