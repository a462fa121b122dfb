#pragma once
#include <string>

#include "game/world/effect/SkillBase.h"

namespace mv {

using namespace stage;

// A use of a skill as this game shows it: with the sounds of weapons and the name of a special skill, and
// without the effects that the player does not want to see.
class GenericSkill : public game::SkillBase {
public:
    static inline bool cfg_hideNPCEffects = false, cfg_hideOtherPlayerEffects = false;

    // Source and target may be pixels of their layers. `affected` lists whom the skill hits, with `attrs` for
    // each.
    static void play(game::Env* sourceEnv, const Party& source, game::Env* targetEnv, const Party& target,
                     const Value& skill, const Value& attack, const Ref<List>& affected);

    // Of the kinds of weapons that skills name in `bq`.
    static void playFireSound(const std::string& weapon);
    static void playHitSound(const std::string& weapon);

protected:
    void onFire() override;
    void onHit() override;
    const game::SkillEffectDef::Entries& getFireEffects() override;
    const game::SkillEffectDef::Entries& getFlyEffects() override;
    const game::SkillEffectDef::Entries& getHitEffects() override;

private:
    bool effectsShown() const;

    bool sourceIconized_ = false, sourceIsNPC_ = false;
};

}  // namespace mv
