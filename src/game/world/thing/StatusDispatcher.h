#pragma once
#include <map>
#include <vector>

#include "game/world/thing/LiveObject.h"
#include "game/world/thing/StatusType.h"
#include "stage/base/Delegate.h"

namespace game {

// Listeners are given the source, as the class that they name: void onOwnerDraw(CritterBase&).
using StatusListener = Delegate<void(LiveObject&)>;

// Tells the listeners of one object what happens to it, in the order in which they were added. The lists
// may change while they are told, also by what a listener has dispatched itself: one that was removed is
// not called any more, one that was added is called in the same round, none is skipped or called twice. One
// that fails does not stop the others, nor what the object was doing.
class StatusDispatcher {
public:
    // A listener that the code has already is not added again.
    void addListener(StatusType code, const StatusListener& listener);
    void removeListener(StatusType code, const DelegateId& listener);
    void dispatch(LiveObject& source, StatusType code);
    void clear();

private:
    // The next listener of a running dispatch. Dispatches within it have cursors of their own.
    struct Cursor {
        StatusType code;
        size_t next;
    };
    std::map<StatusType, std::vector<StatusListener>> listeners_;
    std::vector<Cursor*> cursors_;
};

}  // namespace game
