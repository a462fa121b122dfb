/*
 * Actions wait in two queues, and a timer calls run(), which works through one action at a time.
 * Its place is kept in action_, direction_ and frame_, so a run can stop between any two frames
 * and the next one goes on there. Finished pictures return through onLoaded() to show(), which
 * also gives a blank picture to frames that have none.
 */
#include "game/jta/DecodeSupport.h"

#include "game/Timers.h"
#include "game/jta/AniDef.h"
#include "stage/loop/Clock.h"

namespace game {

namespace {
constexpr int ticksBetweenRuns = 2, lastDirection = 8;
}  // namespace

void DecodeSupport::onMade() { Timers::inst().add(ticksBetweenRuns, 0, {this, &DecodeSupport::run}); }

void DecodeSupport::putQueue(const Ref<ActionData>& action, int priority) {
    if (!action) return;
    action->queued = true;
    if (priority >= 1 || (action->owner && action->owner->frameDecodePriority >= 1))
        inst().mainQueue_.push_back(action);
    else
        inst().normalQueue_.push_back(action);
}

void DecodeSupport::run() {
    double end = Clock::running() + longestRun;
    // Only started decodings count towards the number; steps over copied or finished frames are
    // limited by the time alone.
    for (int started = 0; started < framesToLoadOneRound_ && Clock::running() < end;) {
        if (!action_ && !takeAction()) return;
        if (decodeNext()) ++started;
    }
}

bool DecodeSupport::takeAction() {
    while (!mainQueue_.empty() || !normalQueue_.empty()) {
        Ref<ActionData> action;
        if (!mainQueue_.empty()) {
            action = mainQueue_.back();
            mainQueue_.pop_back();
        } else {
            action = normalQueue_.front();
            normalQueue_.pop_front();
        }
        if (!action->owner) continue;
        // The action keeps its queued mark when it is dropped here, so draws do not put it back
        // while libraries are missing.
        if (action->frameToLoad > 0) {
            action->renderFailed = true;  // comes back with its last frame library
            continue;
        }
        action_ = action;
        direction_ = 1;
        frame_ = 0;
        return true;
    }
    return false;
}

bool DecodeSupport::decodeNext() {
    const DirData& dir = action_->dirList[direction_];
    // A copied direction shares its frames with its source, whose own turn decodes them.
    if (action_->owner && !dir.copy && frame_ < dir.frameList.size()) return decode(dir.frameList[frame_++]);
    frame_ = 0;
    if (action_->owner && ++direction_ <= lastDirection) return false;
    if (action_->frameToDecode == 0) action_->ready = true;  // none of its frames has a picture
    action_ = nullptr;
    return false;
}

bool DecodeSupport::decode(const Ref<FrameData>& frame) {
    if (frame->img || frame->state == FrameData::State::decoding) return false;
    // The check above must come first, because takes() adds the pixels of the frame to the sum of
    // the animation. A refused frame becomes blank but counts as decoded, so it does not hold up
    // its action.
    if (frame->raw.empty() || !frame->owner->owner->owner->takes(*frame)) {
        show(*frame, nullptr);
        return false;
    }
    Ref<FrameLoader> loader;
    if (idleLoaders_.empty()) {
        loader = make<FrameLoader>();
    } else {
        loader = idleLoaders_.back();
        idleLoaders_.pop_back();
    }
    frame->owner->owner->setState(*frame, FrameData::State::decoding);
    loader->load(frame);
    return true;
}

void DecodeSupport::onLoaded(FrameLoader* loader, const Ref<FrameData>& frame, const Ref<Image>& picture) {
    // The loader is free again even if its frame was removed meanwhile; then the picture is
    // dropped.
    idleLoaders_.push_back(loader);
    if (frame->owner) show(*frame, picture);
}

void DecodeSupport::show(FrameData& frame, const Ref<Image>& picture) {
    frame.img = picture ? picture : make<Image>(1, 1);
    frame.raw = frame.rawAlpha = {};
    frame.file = nullptr;
    frame.owner->owner->setState(frame, FrameData::State::decoded);
}

}  // namespace game
