#pragma once
#include <algorithm>
#include <array>
#include <initializer_list>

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
    // At most four; they lie in the queue itself, since hundreds can come in a moment.
    class Arguments {
    public:
        Arguments(std::initializer_list<stage::Value> values) : size_(std::min(values.size(), values_.size())) {
            std::copy_n(values.begin(), size_, values_.begin());
        }
        size_t size() const { return size_; }
        const stage::Value* begin() const { return values_.data(); }
        const stage::Value* end() const { return begin() + size_; }
        // Nothing beyond the end.
        const stage::Value& operator[](size_t index) const {
            return index < size_ ? values_[index] : stage::Value::nothing;
        }

    private:
        std::array<stage::Value, 4> values_;
        size_t size_;
    };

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
