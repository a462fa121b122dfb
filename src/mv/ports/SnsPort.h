#pragma once
#include <string>

#include "game/Port.h"

namespace mv {

// The social window and the view of a team.
struct SnsPort : game::Port<SnsPort> {
    virtual void toggle(int /*slot*/) {}
    virtual void openTeam() {}
    virtual void openTeamOf(const std::string& /*userId*/) {}
    virtual void sendJoinTeam(const std::string& /*userId*/) {}
};

}  // namespace mv
