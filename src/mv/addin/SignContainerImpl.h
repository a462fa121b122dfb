#pragma once
#include <string>

#include "game/world/addin/SignContainer.h"

namespace mv {

using namespace stage;

// The signs over a head: "team" and "task".
class SignContainerImpl : public game::SignContainer {
public:
    // A picture of the common library; by default the one that has the name of the sign.
    Ref<DisplayObject> addCommon(const std::string& name, const std::string& symbol = {});
    void addTeam(const std::string& teamId);
    void addTask(int task);
};

}  // namespace mv
