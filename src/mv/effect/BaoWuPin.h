#pragma once
#include <vector>

#include "game/Pool.h"
#include "game/world/thing/ThingRef.h"
#include "stage/base/Value.h"

namespace mv {

using namespace stage;

// The items that a monster leaves fly out of it to their places.
class BaoWuPin : public Object, public game::Pooled {
public:
    // From a pixel of their layer; records with the `rid` of items that lie hidden in the scene.
    static void play(int x, int y, const Ref<List>& items);

private:
    void frameScript();

    std::vector<game::ThingRef> items_;
    double x_ = 0, y_ = 0;
    int ticks_ = 0;
};

}  // namespace mv
