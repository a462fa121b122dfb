#include "mv/effect/PassionTextEffect.h"

namespace mv {

void PassionTextEffect::show(const std::string&) {}

}  // namespace mv
