#pragma once
#include <vector>

#include "game/Port.h"
#include "stage/base/Value.h"

namespace core {

// The handlers of MainHandler that world messages name.
enum class WorldUpdate {
    AddThings,
    AddUser,
    AddPet,
    AddMount,
    AddNPC,
    AddItem,
    AddScene,
    AddGod,
    AddTanBao,
    AddExit,
    AddOp,
    RemoveUser,
    RemovePet,
    RemoveMount,
    RemoveNPC,
    RemoveItem,
    RemoveScene,
    RemoveGod,
    RemoveExit,
    RemoveOp,
    RemoveTanBao,
    MoveUser,
    MovePet,
    MoveMount,
    MoveNPC,
    MoveScene,
    ShiftUser,
    ShiftPet,
    ShiftMount,
    ShiftNPC,
    Attack,
    ChangeAttrs,
    ChangeAttrs2,
    UpdateCritterInfo,
    AddRobotType,
    RemoveRobotType,
    AddLingQi,
    TaskMove,
    FinishTask,
};

// MainHandler, as far as the protocol needs it.
struct MainHandlerPort : game::Port<MainHandlerPort> {
    using Arguments = std::vector<stage::Value>;

    // Drops all that waits: it belongs to the scene that is left.
    virtual void clearQueue() {}
    // Appends to the queue that is worked off on frames while the scene is ready.
    virtual void queueUpdate(WorldUpdate, Arguments) {}
    // Appends to the queue that waits until the player is idle.
    virtual void queueIdleJob(WorldUpdate, Arguments) {}
    // Offers the command that a result carries in `do_cmd`, and empties the result's `msg`.
    virtual void showCommandBuyWindow(stage::Record&) {}
};

}  // namespace core
