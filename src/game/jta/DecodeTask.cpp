/*
 * On every tick step() watches one action, and once that is ready findWork() picks the next and
 * puts it ahead in the decoding queue. The raised decoding rate from start() lasts until reset(),
 * which also runs before the callback.
 */
#include "game/jta/DecodeTask.h"

#include "game/Timers.h"
#include "game/jta/DecodeSupport.h"
#include "stage/base/Numbers.h"
#include "stage/loop/Frames.h"

namespace game {

void DecodeTask::start(const Delegate<void()>& callback, double seconds) {
    callback_ = callback;
    ticksLeft_ = whole(seconds * Frames::rate);
    DecodeSupport::incUsage();
    Timers::inst().add(1, 0, {this, &DecodeTask::step});
}

void DecodeTask::reset() {
    items_.clear();
    Timers::inst().remove({this, &DecodeTask::step});
    action_ = nullptr;
    callback_ = nullptr;
    DecodeSupport::decUsage();
}

void DecodeTask::step() {
    // A limit of 0 becomes -1 here and so does not end the wait.
    if (--ticksLeft_ == 0) {
        // Copied because reset() clears the member; the callback may then start this task anew.
        Delegate<void()> callback = callback_;
        reset();
        return callback();
    }
    bool waits = action_ && action_->owner && !action_->ready;
    // With nothing left, the next tick ends the wait as if time had run out.
    if (!waits && !findWork()) ticksLeft_ = 1;
}

bool DecodeTask::findWork() {
    action_ = nullptr;
    bool loading = false;
    for (const auto& animation : items_) {
        if (!animation->loaded) {
            loading = loading || animation->loading;
            continue;
        }
        for (const auto& action : animation->actionList) {
            if (!action || action->ready) continue;
            action_ = action;
            if (!action->queued) DecodeSupport::putQueue(action, 1);
            return true;
        }
    }
    return loading;
}

}  // namespace game
