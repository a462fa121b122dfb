#pragma once
#include <map>
#include <string>

#include "game/utils/LoopList.h"
#include "stage/base/Value.h"

namespace mv {

using namespace stage;

// The skills that the player has learnt, and the choice of the next one when he fights by himself.
class SkillSet {
public:
    // Takes the place of all: records with kid, ct, dep and range.
    void updateAll(const Value& skills);
    void setOwnerData(const Ref<Record>& owner) { owner_ = owner; }
    // Then the plain attack is always chosen.
    void setManual(bool manual) { manual_ = manual; }

    // The definition of the next skill that can be used and reaches so far; the plain attack when none can.
    Ref<Record> getTrick(int minRange = 0);
    // In seconds; 0 for an unknown skill.
    double getCdOf(const std::string& skill) const;
    // The server refused it: it is passed over for a while.
    void markFailed(const std::string& skill);

private:
    bool usable(const Record& skill, int minRange) const;

    std::map<std::string, Ref<Record>> skills_;
    game::LoopList<Ref<Record>> rotation_;
    Ref<Record> owner_ = make<Record>();
    bool manual_ = true;
};

}  // namespace mv
