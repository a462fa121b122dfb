/*
 * Adds sounds, the name of a special skill, the shaking of the screen and the player's display
 * settings to the base class's run of a skill. play() takes an instance from the pool and starts
 * it; the rest are hooks that the base class declares. onFire() works out what the source is, and
 * onHit() and the getters of effects rely on that, so it has to come first.
 */
#include "mv/effect/GenericSkill.h"

#include <map>

#include "core/Personality.h"
#include "mv/ThingType.h"
#include "mv/World.h"
#include "mv/effect/PopTextEffect.h"
#include "mv/effect/SoundEffect.h"
#include "mv/thing/Critter.h"

namespace mv {

using core::Personality;
using game::SkillEffectDef;

namespace {

using Sounds = std::map<std::string, const char*>;

const Sounds weaponSounds = {
    {"dao", "chu_dao.mp3"}, {"jian", "chu_jian.mp3"}, {"fu", "chu_dao.mp3"}, {"faqi", "chu_anqi.mp3"}};
const Sounds hitSounds = {{"dao", "hit_dao.mp3"},
                          {"jian", "hit_jian.mp3"},
                          {"fu", "hit_gun.mp3"},
                          {"faqi", "hit_anqi.mp3"},
                          {"", "hit_dao.mp3"}};

// A weapon that the table lacks makes no sound.
void playOf(const Sounds& sounds, const std::string& weapon) {
    auto found = sounds.find(weapon);
    if (found != sounds.end() && Personality::inst().soundOn())
        SoundEffect::inst().play(std::string("sound/") + found->second);
}

constexpr int shakes = 1;  // in the `xg` of an attack

// The getters return references, so the empty list has to outlive their calls.
const SkillEffectDef::Entries nothing;

}  // namespace

void GenericSkill::play(game::Env* sourceEnv, const Party& source, game::Env* targetEnv, const Party& target,
                        const Value& skill, const Value& attack, const Ref<List>& affected) {
    game::Pool::getInstance<GenericSkill>()->start(sourceEnv, source, targetEnv, target, skill, attack, affected);
}

void GenericSkill::playFireSound(const std::string& weapon) { playOf(weaponSounds, weapon); }
void GenericSkill::playHitSound(const std::string& weapon) { playOf(hitSounds, weapon); }

void GenericSkill::onFire() {
    game::Thing* master = source_ ? source_->masterThing() : nullptr;
    // Both flags are set before the early return, also without a master, since an instance from
    // the pool would otherwise keep the values of its last use.
    sourceIconized_ = master && master->iconized();
    sourceIsNPC_ = master && master->iType == NPC;
    if (!master) return;
    if (sourceInView_ && !sourceIconized_) playFireSound(skill_["owner"]["bq"].str());
    // A god's skills are his own.
    auto* player = dynamic_cast<Critter*>(world_->player());
    if (player && source_ == static_cast<game::ISkillPartner*>(player) && skill_["spec"].truthy())
        PopTextEffect::showText(*player, skill_["name"].str());
}

void GenericSkill::onHit() {
    if (!sourceIconized_) playHitSound(skill_["owner"]["bq"].str());
    const bool concernsPlayer = playerAttacks_ || playerAttacked_;
    // Only the lowest bit counts: an `xg` of 3 can shake the screen, 2 cannot.
    if (concernsPlayer && attack_["xg"].integer() & shakes && Personality::inst().shakeOn()) world_->shake();
}

// An NPC's effects depend on its own setting alone, even when it hits the player. With
// cfg_hideOtherPlayerEffects on, the player's own attacks still show.
bool GenericSkill::effectsShown() const {
    if (sourceIconized_) return false;
    return sourceIsNPC_ ? !cfg_hideNPCEffects : playerAttacks_ || !cfg_hideOtherPlayerEffects;
}

const SkillEffectDef::Entries& GenericSkill::getFireEffects() {
    return effectsShown() ? SkillEffectDef::fireEffects(skillId_) : nothing;
}

const SkillEffectDef::Entries& GenericSkill::getFlyEffects() {
    return effectsShown() ? SkillEffectDef::flyEffects(skillId_) : nothing;
}

const SkillEffectDef::Entries& GenericSkill::getHitEffects() {
    if (!effectsShown()) return nothing;
    const SkillEffectDef::Entries& own = SkillEffectDef::hitEffects(skillId_);
    return own.empty() ? SkillEffectDef::hitEffects(sourceIsNPC_ ? "*1" : "*2") : own;
}

}  // namespace mv
