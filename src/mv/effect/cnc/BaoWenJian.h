#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"
#include "stage/display/Container.h"

namespace game {
class JtSprite;
}

namespace mv {

// The patterned sword appears over its keeper and flies into the player's backpack.
class BaoWenJian : public ScriptedScene, public Single<BaoWenJian> {
public:
    static void show();

private:
    friend class Single<BaoWenJian>;
    BaoWenJian() = default;

    void onMade() override;
    void play(Point place);
    void endUnseen();
    void startFlight();
    void fly();
    void onEnd() override;

    Ref<Container> view_;
    Ref<game::JtSprite> sword_;
    Point start_, target_;
    int ticks_ = 0;
};

}  // namespace mv
