#pragma once
#include <variant>

#include "game/utils/Cell.h"
#include "game/world/thing/ThingRef.h"

namespace game {

class CritterBase;

// What a creature approaches: a thing, a cell or nothing. A thing that was disposed reads as nothing.
class MovingTarget {
public:
    MovingTarget() = default;
    MovingTarget(std::nullptr_t) {}
    MovingTarget(Thing* thing);
    MovingTarget(Cell cell) : target_(cell) {}

    explicit operator bool() const { return thing() || cell(); }
    Thing* thing() const;
    // Null when the thing is no creature.
    CritterBase* critter() const;
    const Cell* cell() const { return std::get_if<Cell>(&target_); }
    // For a creature the cell at which the server knows it. Only for a target that there is.
    Cell position() const;
    friend bool operator==(const MovingTarget& a, const MovingTarget& b);

private:
    std::variant<std::monostate, ThingRef, Cell> target_;
};

}  // namespace game
