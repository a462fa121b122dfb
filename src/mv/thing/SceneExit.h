#pragma once
#include "game/world/thing/SceneExitBase.h"

namespace mv {

using namespace stage;

// A gate to another scene, for who ends his walk within its outline.
class SceneExit : public game::SceneExitBase {
protected:
    void onMade() override;
    void onCreate() override;
    Ref<game::Label> createLabel() override;
};

}  // namespace mv
