#include "mv/thing/SceneOp.h"

namespace mv {

void SceneOp::fire() {}

}  // namespace mv
