#include "mv/effect/hd/Appear_r208.h"

namespace mv {

void Appear_r208::show(Critter&) {}

}  // namespace mv
