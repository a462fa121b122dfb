#pragma once
#include <string>

#include "game/utils/LineGenerator.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace game {

using namespace stage;

class JtBitmap;
class LoaderExt;
class PlaySettings;

// The picture of a SceneEffect: an animation or an asset that plays in place, or wanders about in a
// range, with pauses.
class MapEffect : public Container {
public:
    MapEffect();
    ~MapEffect() override;

    // The record says how it looks (alpha, blend_mode, color, scale, rotation) and wanders (range, speed,
    // interval).
    void create(const std::string& source, const Record& record);
    void dispose();
    void setPlaying(bool playing);

protected:
    void onMade() override;

private:
    void readRange(const Record& record);
    void frameStep();
    void wander();
    void startWander();
    void setAction(int action);
    void playAnimation();
    void onAssetLoaded();

    Ref<Container> inner_;  // what looks and moves as the record says
    Ref<PlaySettings> settings_;
    Ref<JtBitmap> animation_;
    Ref<LoaderExt> loader_;  // for an asset
    std::string source_;
    bool isAsset_ = false, ready_ = false;

    double rangeWidth_ = 0, rangeHeight_ = 0;
    LineGenerator line_;
    int pause_ = 0;         // ticks until it goes on
    int moveInterval_ = 0;  // ticks from one move to the next, 0 for an effect that stays
    int moveTicks_ = 0, step_ = 0;
    int pauseSeconds_ = 0;  // the longest pause
};

}  // namespace game
