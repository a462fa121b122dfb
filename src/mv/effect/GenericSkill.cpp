#include "mv/effect/GenericSkill.h"

namespace mv {

void GenericSkill::play(game::Env*, game::ISkillPartner*, game::Env*, game::ISkillPartner*, const Value&, const Value&,
                        const Ref<List>&) {}
void GenericSkill::play(game::Env*, game::ISkillPartner*, game::Env*, Point, const Value&, const Value&,
                        const Ref<List>&) {}
void GenericSkill::playFireSound(const std::string&) {}
void GenericSkill::playHitSound(const std::string&) {}

}  // namespace mv
