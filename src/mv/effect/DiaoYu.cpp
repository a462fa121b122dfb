#include "mv/effect/DiaoYu.h"

namespace mv {

void DiaoYu::play(Critter&) {}
void DiaoYu::terminate(Critter&) {}
void DiaoYu::playText(const std::string&) {}

}  // namespace mv
