#pragma once
#include "stage/base/Value.h"

namespace mv {

using namespace stage;

// The items that a monster leaves fly out of it to their places.
class BaoWuPin {
public:
    // From a pixel of their layer; records with the `rid` of items that lie hidden in the scene.
    static void play(int x, int y, const Ref<List>& items);
};

}  // namespace mv
