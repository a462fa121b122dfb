#pragma once
#include "stage/event/EventDispatcher.h"

namespace game {

// Makes a steadily rising progress out of an estimated time and an occasional percentage: ProgressEvents
// with values up to 10,000, the last of which comes only once 100 percent were reported.
class SmoothProgress : public stage::EventDispatcher {
public:
    static constexpr int total = 10000;

    // `interval` is in frames.
    void start(int seconds, int interval = 4);
    // Corrects the estimate by what is done already.
    void adjust(int percent);
    void stop();

private:
    void onTimer();
    void send(int value);

    int estimatedSeconds_ = 0;  // 0: finished
    double startTime_ = 0;
    int latest_ = 0;
};

}  // namespace game
