#include "mv/effect/ObtainEffect.h"

namespace mv {

void ObtainEffect::play(const std::string&, Point, DisplayObject*) {}

}  // namespace mv
