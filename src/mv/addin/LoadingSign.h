#pragma once
#include "game/Pool.h"
#include "stage/display/Container.h"

namespace game {
class Thing;
}

namespace mv {

using namespace stage;

// The silhouette of a creature whose animation is on its way.
class LoadingSign : public Container, public game::Pooled {
public:
    static Ref<LoadingSign> getFor(const game::Thing& thing);
    void dispose();
};

}  // namespace mv
