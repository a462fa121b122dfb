#include "mv/effect/DaZuo.h"

namespace mv {

void DaZuo::play(Critter&) {}
void DaZuo::terminate(Critter&) {}

}  // namespace mv
