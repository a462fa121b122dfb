/*
 * Moves a clip through its frames: play() registers tick() with the frame list, and jumps and
 * ticks alike end in enter().
 */
#include "stage/display/Clip.h"

#include <algorithm>

#include "stage/loop/Frames.h"

namespace stage {

void Clip::gotoAndStop(int frame) {
    stop();
    enter(frame);
}

void Clip::gotoAndPlay(int frame) {
    // Playing starts first, so that a stop() called from the entered frame has the last word.
    play();
    enter(frame);
}

void Clip::play() {
    if (playing_ || frameCount_ < 2) return;
    playing_ = true;
    Frames::each().add({this, &Clip::tick});
}

void Clip::stop() {
    if (!playing_) return;
    playing_ = false;
    Frames::each().remove({this, &Clip::tick});
}

void Clip::onFrame(int frame, std::function<void()> call) { calls_.emplace_back(frame, std::move(call)); }

// With 3 frames, 3 % 3 + 1 leads back to 1.
void Clip::tick() { enter(frame_ % frameCount_ + 1); }

void Clip::enter(int frame) {
    frame = std::clamp(frame, 1, std::max(frameCount_, 1));
    if (frame == frame_) return;
    // A call may drop the last other reference to the clip.
    Ref<Clip> alive(this);
    frame_ = frame;
    uint64_t entry = ++entries_;
    showFrame(frame);
    // A nested enter() raises entries_, which ends this outer loop.
    for (size_t i = 0; i < calls_.size() && entry == entries_; ++i) {
        if (calls_[i].first != frame) continue;
        auto call = calls_[i].second;  // the list may grow meanwhile
        call();
    }
}

}  // namespace stage
