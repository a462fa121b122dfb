#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"

namespace mv {

// The earth god rises out of the ground, and the player goes to him.
class Appear_r4 : public ScriptedScene, public Single<Appear_r4> {
public:
    static void show();

private:
    friend class Single<Appear_r4>;
    Appear_r4() = default;

    void breakGround();
    void emerge();
    void rise();
    void stand();
    void onEnd() override;
};

}  // namespace mv
