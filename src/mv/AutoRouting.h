#pragma once
#include <deque>
#include <optional>
#include <string>

#include "game/utils/Cell.h"
#include "game/world/thing/ActionType.h"
#include "stage/base/Object.h"

namespace game {
class Thing;
}

namespace mv {

using namespace stage;

// Takes the player to a scene, and there to a thing or a cell: exit by exit, a step a second while he is idle.
class AutoRouting : public Object {
public:
    // The thing by its name, or by its definition for the nearest of its kind. Replaces what is under way.
    void start(const std::string& scene, const std::string& thing, const std::optional<game::Cell>& cell,
               game::ActionType action);
    void cancel();
    bool started() const { return iStarted; }
    // While the player's creature is gone.
    void pause();
    void continues();
    void onReachPoint(game::Cell cell);
    void onReachObject(const game::Thing& thing);

private:
    // A leg of the way, or the target at its end.
    struct Stop {
        std::string eid;   // the scene in which it counts
        std::string exit;  // of a leg: the scene to leave for
        std::string rid = {};
        std::optional<game::Cell> pos = {};
        game::ActionType actionType = game::ActionType::LOOK;
    };

    static std::string here();
    void tick();
    void plan();
    bool takeNext();
    void leaveFor(const std::string& scene);
    game::Thing* findTarget() const;

    Stop iDestination;
    std::deque<Stop> iRoute;
    std::optional<Stop> iTarget;
    bool iStarted = false, iParsed = false;
};

}  // namespace mv
