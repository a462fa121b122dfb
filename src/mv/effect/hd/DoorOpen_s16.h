#pragma once
#include "mv/effect/ScriptedScene.h"
#include "stage/base/Single.h"
#include "stage/display/Bitmap.h"
#include "stage/display/Container.h"

namespace game {
class AniMap;
}

namespace mv {

// The door that a floating scene was slides open.
class DoorOpen_s16 : public ScriptedScene, public Single<DoorOpen_s16> {
public:
    static void show(game::AniMap& map);

private:
    friend class Single<DoorOpen_s16>;
    DoorOpen_s16() = default;

    void onMade() override;
    void slide();
    void onEnd() override;

    Ref<Container> frame_;  // what the door fills while it is closed
    Ref<Bitmap> door_;
    int shift_ = 0;
};

}  // namespace mv
