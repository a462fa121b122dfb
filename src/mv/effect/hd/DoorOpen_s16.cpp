#include "mv/effect/hd/DoorOpen_s16.h"

namespace mv {

void DoorOpen_s16::show(game::AniMap&) {}

}  // namespace mv
