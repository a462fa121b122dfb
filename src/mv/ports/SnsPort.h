#pragma once
#include <string>

#include "game/Port.h"

namespace mv {

// The social window, and what shows teams.
struct SnsPort : game::Port<SnsPort> {
    virtual void openTeam() {}
    // Somebody came into a team or left it. What shows teams looks again; nothing opens.
    virtual void onTeamChanged(const std::string& /*userId*/) {}
};

}  // namespace mv
