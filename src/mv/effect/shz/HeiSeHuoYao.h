#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"

namespace game {
class JtSprite;
}

namespace mv {

// The black powder blows up, over the whole screen.
class HeiSeHuoYao : public ScriptedScene, public Single<HeiSeHuoYao> {
public:
    static void show();

private:
    friend class Single<HeiSeHuoYao>;
    HeiSeHuoYao() = default;

    void onMade() override;
    void play();
    void endUnseen();
    void onEnd() override;

    Ref<game::JtSprite> explosion_;
};

}  // namespace mv
