/*
 * Plays the status effect "upgrade" once, by way of the creature's own effect handling.
 */
#include "mv/effect/UpgradeEffect.h"

#include "game/world/effect/SkillEffect.h"
#include "mv/thing/Critter.h"

namespace mv {

void UpgradeEffect::play(Critter& critter) {
    critter.playStatusEffect("upgrade", "upgrade", game::SkillEffect::DURATION_ONCE);
}

}  // namespace mv
