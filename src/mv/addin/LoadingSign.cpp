#include "mv/addin/LoadingSign.h"

namespace mv {

Ref<LoadingSign> LoadingSign::getFor(const game::Thing&) { return make<LoadingSign>(); }
void LoadingSign::dispose() {}

}  // namespace mv
