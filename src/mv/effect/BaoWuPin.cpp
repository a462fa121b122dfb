#include "mv/effect/BaoWuPin.h"

namespace mv {

void BaoWuPin::play(int, int, const Ref<List>&) {}

}  // namespace mv
