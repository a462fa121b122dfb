#pragma once
#include <deque>

#include "game/jta/ActionData.h"
#include "game/jta/FrameLoader.h"
#include "stage/base/Single.h"

namespace game {

// Has the frames of all animations decoded, a bounded number every second tick, so that the game stays
// smooth while new figures arrive.
class DecodeSupport : public Object, public Single<DecodeSupport> {
public:
    // Decodings that a run may start: while the player waits for them, and in play.
    static constexpr int HIGH_USAGE = 50, NORMAL_USAGE = 25;

    // And the milliseconds that it may take, which end it first on a slow device.
    static constexpr double longestRun = 4;

    // With a priority of 1 the action comes before all that wait already; so do those of the player's
    // own character.
    static void putQueue(const Ref<ActionData>& action, int priority = 0);
    static void incUsage() { inst().framesToLoadOneRound_ = HIGH_USAGE; }
    static void decUsage() { inst().framesToLoadOneRound_ = NORMAL_USAGE; }
    static int framesToLoadOneRound() { return inst().framesToLoadOneRound_; }

private:
    friend class Single<DecodeSupport>;
    friend class FrameLoader;
    DecodeSupport() = default;
    void onMade() override;

    void run();
    bool takeAction();
    // True when a decoding was started.
    bool decodeNext();
    bool decode(const Ref<FrameData>& frame);
    void onLoaded(FrameLoader* loader, const Ref<FrameData>& frame, const Ref<Image>& picture);
    static void show(FrameData& frame, const Ref<Image>& picture);

    int framesToLoadOneRound_ = HIGH_USAGE;
    std::vector<Ref<ActionData>> mainQueue_;  // the last one comes first
    std::deque<Ref<ActionData>> normalQueue_;
    std::vector<Ref<FrameLoader>> idleLoaders_;
    // Where the last run stopped.
    Ref<ActionData> action_;
    int direction_ = 1;
    size_t frame_ = 0;
};

}  // namespace game
