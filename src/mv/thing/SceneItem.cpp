#include "mv/thing/SceneItem.h"

namespace mv {

void SceneItem::pick() {}

}  // namespace mv
