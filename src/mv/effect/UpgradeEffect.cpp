#include "mv/effect/UpgradeEffect.h"

namespace mv {

void UpgradeEffect::play(Critter&) {}

}  // namespace mv
