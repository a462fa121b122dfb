#include "mv/effect/cnc/BaoWenJian.h"

namespace mv {

void BaoWenJian::show() {}

}  // namespace mv
