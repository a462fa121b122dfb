#include "mv/effect/SoundEffect.h"

namespace mv {

void SoundEffect::play(const std::string&) {}
void SoundEffect::playEnvSound(const std::string&, int) {}
void SoundEffect::stopEnvSound() {}

}  // namespace mv
