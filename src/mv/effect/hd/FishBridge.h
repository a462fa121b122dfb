#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"
#include "stage/base/Value.h"

namespace mv {

// Glowing fish build a bridge; without animation it is there at once.
class FishBridge : public ScriptedScene, public Single<FishBridge> {
public:
    static void show(bool animated);

private:
    friend class Single<FishBridge>;
    FishBridge() = default;

    void findFish();
    void addNext();
    void onEnd() override;

    Ref<List> fish_;  // the effects, from left to right
    size_t added_ = 0;
};

}  // namespace mv
