/*
 * Keeps the learnt skills twice: by id for lookups, and in a rotation from which the next one is
 * chosen. Both hold the same records, so a failure marked through the map is seen when the
 * rotation tests its candidates.
 */
#include "mv/SkillSet.h"

#include "core/Defs.h"
#include "game/Timers.h"
#include "mv/SkillCD.h"

namespace mv {

using core::Defs;
using game::Timers;

void SkillSet::updateAll(const Value& skills) {
    skills_.clear();
    rotation_.reset();
    const List* list = skills.list();
    if (!list) return;
    for (const Value& item : *list) {
        Ref<Record> skill = item.record();
        if (!skill) continue;
        skills_[skill->str("kid")] = skill;
        rotation_.push(skill);
    }
}

Ref<Record> SkillSet::getTrick(int minRange) {
    Ref<Record> next;
    // In manual mode the rotation is not asked at all, so next stays null.
    if (!manual_) next = rotation_.next([&](const Ref<Record>& skill) { return usable(*skill, minRange); });
    return Defs::getDef("trick", next ? next->str("kid") : "");
}

bool SkillSet::usable(const Record& skill, int minRange) const {
    constexpr double failureForgotten = 60000;
    constexpr int notByItself = 4;
    const std::string id = skill.str("kid");
    if (!SkillCD::inst().canUse(id) || owner_->num("mp") < skill.num("dep")) return false;
    if (Defs::getDef("trick", id)->get("owner")["type"].integer() == notByItself) return false;
    // A minRange of 0 turns the range test off.
    if (minRange != 0 && skill.integer("range") < minRange) return false;
    // Marked at 10000, a skill is passed over up to 69999 and can be chosen again at 70000.
    return !skill.has("lastFailedTime") || Timers::time() - skill.num("lastFailedTime") >= failureForgotten;
}

double SkillSet::getCdOf(const std::string& skill) const {
    auto found = skills_.find(skill);
    return found == skills_.end() ? 0 : found->second->num("ct");
}

void SkillSet::markFailed(const std::string& skill) {
    if (auto found = skills_.find(skill); found != skills_.end()) found->second->set("lastFailedTime", Timers::time());
}

}  // namespace mv
