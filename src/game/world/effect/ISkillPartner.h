#pragma once
#include "game/world/thing/CritterRef.h"
#include "game/world/thing/StatusDispatcher.h"

namespace game {

class Thing;

// What a skill needs of its source and of its target. Pointers to one are safe as to an IEffectPartner.
class ISkillPartner {
public:
    virtual int direction() const = 0;
    virtual int bodyHeight() const = 0;
    // Where its missiles start, relative to its ground point.
    virtual Point firePoint() const = 0;
    // Its pixel within its layer.
    virtual int envX() const = 0;
    virtual int envY() const = 0;
    // The thing that it is or belongs to; null for none.
    virtual Thing* masterThing() = 0;

    // Plays its part as the source. True when the skill is to wait for ACTION_FIRE. `enemy` becomes the
    // creature that the targets will know as their attacker.
    virtual bool attack(ISkillPartner* target, const Value& skill, const Value& attack, CritterRef& enemy) = 0;
    // Takes a hit: `attributes` is the list code, value, code, value, ... of what it changes. `target` is
    // whom the skill was aimed at. Source and attacker may be gone.
    virtual void attacked(ISkillPartner* source, CritterBase* attacker, ISkillPartner* target, const Value& skill,
                          const Value& attack, const Value& attributes) = 0;

    virtual void addStatusListener(StatusType code, const StatusListener& listener) = 0;
    virtual void removeStatusListener(StatusType code, const DelegateId& listener) = 0;

protected:
    ~ISkillPartner() = default;
};

}  // namespace game
