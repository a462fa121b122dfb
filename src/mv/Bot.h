#pragma once
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "core/XDataEvent.h"
#include "game/utils/Cell.h"
#include "game/world/thing/CritterRef.h"
#include "game/world/thing/ThingRef.h"

namespace mv {

using namespace stage;

class Critter;

// Auto-play, which the servers call hanging: once they have allowed it, it looks for something to do whenever the
// player is idle. It comes back to the scene in which it began.
//
// Bot.cpp has its life and its ticks, BotTargets.cpp the search for monsters.
class Bot : public Object {
public:
    enum Type {
        FIGHT = 0,  // all over the scene; in an instance, scene after scene
        FISH = 1,
        FIGHT_IN_PLACE = 2,  // the player meditates, his companions fight
    };

    // Without targets, those that stand around now.
    void start(int type, const std::vector<std::string>& targets);
    void abortQuery();  // asks the player first
    // A reason is told to the player.
    void abort(const std::string& reason = {});

    bool active() const { return iActive; }
    bool routingBack() const { return iRoutingBack; }
    int type() const { return iType; }
    // The scene in which it plays. A change of scenes that the server refused makes it the present one.
    std::string iEnvId;

private:
    using Target = std::variant<std::monostate, Critter*, game::Cell>;

    void onStarted(core::XDataEvent& event);
    void onStopped(core::XDataEvent& event);
    void stop();

    void tick();
    void comeBack();
    void fish();
    void pick(Critter& monster);
    void moveTo(const Target& target);
    void waitForMonsters();
    void leaveClearedScene();

    // BotTargets.cpp
    std::vector<std::string> kindsAround() const;
    // Where the kind stands in iTargets; in an instance it is added. None for a kind that is not wanted.
    std::optional<size_t> indexOf(const std::string& definition);
    std::optional<size_t> wants(const Critter& monster);
    Critter* findInSight();
    Target findAnywhere(bool balanced);
    void forgetFailures();

    int iType = FIGHT;
    std::vector<std::string> iTargets;
    std::vector<int> iKillCount;  // of each target
    int iTotalKillCount = 0, iWaitRefresh = 0;
    bool iActive = false, iRoutingBack = false, iSendDaZuo = false;
    game::ThingRef iDiaoYuOp;
    bool iAutoFb = false;  // goes on through the scenes of an instance
    std::vector<std::string> iFbScenes;
    std::string iLastEnv;
};

}  // namespace mv
