/*
 * Answers from whichever alternative the variant holds; a thing is read through its ThingRef at
 * each call, so an answer may become null later.
 */
#include "game/world/thing/MovingTarget.h"

#include "game/world/thing/Thing.h"

namespace game {

MovingTarget::MovingTarget(Thing* thing) {
    if (thing) target_ = ThingRef(thing);
}

Thing* MovingTarget::thing() const {
    auto* ref = std::get_if<ThingRef>(&target_);
    return ref ? ref->thing() : nullptr;
}

CritterBase* MovingTarget::critter() const {
    Thing* target = thing();
    return target ? target->critter() : nullptr;
}

Cell MovingTarget::position() const {
    if (const Cell* target = cell()) return *target;
    Thing* target = thing();
    if (!target) throw Error("there is no target to go to");
    return target->critter() ? target->serverPosition() : target->pathPosition();
}

bool operator==(const MovingTarget& a, const MovingTarget& b) {
    if (a.thing() != b.thing()) return false;
    const Cell *first = a.cell(), *second = b.cell();
    // Without two cells to compare, the pointers are equal only if both are null; a thing that has
    // ended therefore equals no target.
    return first && second ? *first == *second : first == second;
}

}  // namespace game
