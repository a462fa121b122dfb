/*
 * Attaches things to a creature: status effects, other display objects, mounts and elves. Status
 * effects come from a pool and are held in statusEffects_ by name, one for each name, until
 * onStatusEffectEnd() erases the entry. A companion gets its owner and id before create(), because
 * its creation already reads them.
 */
#include <algorithm>

#include "game/world/WorldBase.h"
#include "game/world/effect/SkillEffect.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/ElfSpriteBase.h"
#include "game/world/thing/MountSpriteBase.h"

namespace game {

SkillEffect* CritterBase::playStatusEffect(const std::string& name, const std::string& effectId, int duration) {
    if (disposed()) return nullptr;
    // onStatusEffectEnd() erases by name alone, so the old effect has to end before the new one
    // takes over the entry.
    terminateStatusEffect(name);
    auto effect = Pool::getInstance<SkillEffect>(effectId.empty() ? name : effectId);
    effect->setName(name);
    effect->playIn(this, duration);
    effect->iOnEnd = {this, &CritterBase::onStatusEffectEnd};
    statusEffects_[name] = effect;
    return effect.get();
}

void CritterBase::terminateStatusEffect(const std::string& name) {
    auto found = statusEffects_.find(name);
    if (found == statusEffects_.end()) return;
    // This reference keeps the effect alive through dispose(), even if its end callback erases the
    // map entry meanwhile.
    Ref<SkillEffect> effect = found->second;
    effect->dispose();
}

void CritterBase::onStatusEffectEnd(SkillEffect& effect) { statusEffects_.erase(effect.name()); }

void CritterBase::addEffect(const Ref<DisplayObject>& given, EffectPlace place) {
    // A copy, so the object survives leaving its old parent even if that parent held the last
    // other reference.
    Ref<DisplayObject> effect = given;
    effect->removeFromParent();
    switch (place) {
        case EffectPlace::front:
            return iSprite->addAt(effect, iSprite->count() - 1);  // the label stays on top
        case EffectPlace::back:
            // The first one stays next to the body.
            return iSprite->addAt(effect, std::max(0, iSprite->indexOf(iBodySprite.get()) - 1));
        case EffectPlace::bottom:
            return addAt(effect, 0);
    }
}

void CritterBase::mountOn(const Ref<MountSpriteBase>& sprite, const std::string& id, int ridingAction, bool hasWing,
                          double speedRatio, const Ref<Record>& data) {
    terminateFastMoving();
    sprite->iOwner = this;
    sprite->iDefId = id;
    sprite->setRidingAction(ridingAction);
    sprite->setHasWing(hasWing);
    sprite->create(data);
    setWalkSpeedRatio(speedRatio);
}

void CritterBase::removeMountSprite(MountSpriteBase* sprite) {
    terminateFastMoving();
    // A mount that throws a standard exception while going is reported, and the walking speed
    // still returns to 1.
    try {
        sprite->dispose();
    } catch (const std::exception& error) {
        world()->onError("removeMountSprite", error.what());
    }
    setWalkSpeedRatio(1);
}

void CritterBase::accompanyBy(const Ref<ElfSpriteBase>& sprite, const std::string& id, const Ref<Record>& data) {
    sprite->iOwner = this;
    sprite->iDefId = id;
    sprite->create(data);
    addEffect(sprite, EffectPlace::front);
}

void CritterBase::removeElfSprite(ElfSpriteBase* sprite) { sprite->dispose(); }

}  // namespace game
