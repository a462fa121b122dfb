#include "mv/effect/shz/HeiSeHuoYao.h"

namespace mv {

void HeiSeHuoYao::show() {}

}  // namespace mv
