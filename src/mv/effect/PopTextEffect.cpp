#include "mv/effect/PopTextEffect.h"

namespace mv {

void PopTextEffect::showNumber(Critter&, int, const std::string&) {}
void PopTextEffect::showText(Critter&, const std::string&, int, const std::string&, bool) {}

}  // namespace mv
