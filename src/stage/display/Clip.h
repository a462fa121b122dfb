#pragma once
#include <functional>

#include "stage/display/Sprite.h"

namespace stage {

// A sprite with frames, counted from 1. Children that code uses exist on every frame; a frame says
// which of them are seen, where, and how. Plays at the display's rate from the moment it is told to.
class Clip : public Sprite {
public:
    explicit Clip(int frameCount = 1) : frameCount_(frameCount) {}

    int currentFrame() const { return frame_; }
    int frameCount() const { return frameCount_; }
    bool playing() const { return playing_; }
    // Frames beyond either end are the end.
    void gotoAndStop(int frame);
    void gotoAndPlay(int frame);
    void play();
    void stop();

    // Called whenever the frame is entered from another one; it may move the clip on, and what else
    // waits for the frame then is not called.
    void onFrame(int frame, std::function<void()> call);

protected:
    // Shows the frame; called for each one entered.
    virtual void showFrame(int) {}

private:
    void enter(int frame);
    void tick();

    int frame_ = 1, frameCount_;
    uint64_t entries_ = 0;
    bool playing_ = false;
    std::vector<std::pair<int, std::function<void()>>> calls_;
};

}  // namespace stage
