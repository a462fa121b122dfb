#pragma once
#include <string>

#include "game/world/effect/ISkillPartner.h"
#include "stage/display/Geometry.h"

namespace game {
class Env;
}

namespace mv {

using namespace stage;

// Plays a use of a skill as the server tells it: the attack, what flies, the hits and their sounds.
class GenericSkill {
public:
    static inline bool cfg_hideNPCEffects = false, cfg_hideOtherPlayerEffects = false;

    // The target may be a pixel of its layer. `affected` lists whom the skill hits, with `attrs` for each.
    static void play(game::Env* sourceEnv, game::ISkillPartner* source, game::Env* targetEnv,
                     game::ISkillPartner* target, const Value& skill, const Value& attack, const Ref<List>& affected);
    static void play(game::Env* sourceEnv, game::ISkillPartner* source, game::Env* targetEnv, Point target,
                     const Value& skill, const Value& attack, const Ref<List>& affected);

    static void playFireSound(const std::string& weapon);
    static void playHitSound(const std::string& weapon);
};

}  // namespace mv
