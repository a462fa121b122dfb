#include "mv/effect/QingGong.h"

namespace mv {

void QingGong::play(Critter&, game::Cell, game::Env*) {}
game::Cell QingGong::finalPoint() const { return {}; }
void QingGong::dispose() {}

}  // namespace mv
