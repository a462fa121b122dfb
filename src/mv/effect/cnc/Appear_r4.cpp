#include "mv/effect/cnc/Appear_r4.h"

namespace mv {

void Appear_r4::show() {}

}  // namespace mv
