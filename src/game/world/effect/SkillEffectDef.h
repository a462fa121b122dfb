#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"

namespace game {

using namespace stage;

// The effects of every skill, registered from the definition tables at start.
class SkillEffectDef {
public:
    enum Type {
        TYPE_FIRE,                 // at the caster when the skill starts
        TYPE_MOVE_TO_TARGET,       // a missile to the skill's target
        TYPE_MOVE_TO_ALL_TARGETS,  // one to each affected creature
        TYPE_DIRECT_TO_TARGET,     // stands at the caster and points at the target
        TYPE_DIRECT_TO_ALL_TARGETS,
        TYPE_WAVE,             // hits whatever its frames cover
        TYPE_HIT_ALL_TARGETS,  // on every creature that is hit
        TYPE_HIT,              // on the skill's target only
        TYPE_STATUS,           // only loaded together with the skill
    };
    struct Entry {
        std::string src;  // the id by which SkillEffects are made and pooled
        int type;
    };
    using Entries = std::vector<Entry>;

    // Replaces all that the skill had. Each record has `src` and `type`; one with `custom` is drawn in its
    // own way and becomes an effect with an id of its own.
    static void setDef(const std::string& skillId, const List& records);
    // Has the skill's animations fetched, once in the run.
    static void preloadSkillEffects(const std::string& skillId);

    // Empty for a skill that has none.
    static const Entries& fireEffects(const std::string& skillId);
    static const Entries& flyEffects(const std::string& skillId);
    static const Entries& hitEffects(const std::string& skillId);
    static const Entries& statusEffects(const std::string& skillId);
    // The record of a custom effect; null for an id that simply names its animation.
    static Ref<Record> effectClass(const std::string& effectId);
};

}  // namespace game
