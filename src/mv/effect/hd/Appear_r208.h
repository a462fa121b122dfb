#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"

namespace mv {

// The giant crab bursts into view.
class Appear_r208 : public ScriptedScene, public Single<Appear_r208> {
public:
    static void show(Critter& critter);

private:
    friend class Single<Appear_r208>;
    Appear_r208() = default;

    void burst();
    void onEnd() override;
};

}  // namespace mv
