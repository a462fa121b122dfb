#include "mv/effect/hd/FishBridge.h"

namespace mv {

void FishBridge::show(bool) {}

}  // namespace mv
