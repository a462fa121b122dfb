#pragma once
#include "game/mappath/PathValue.h"

namespace game {

// What the values and tags of cells mean on one kind of layer.
class IPathValueTest {
public:
    virtual bool isAlpha(const PathValue& cell) const = 0;
    virtual bool isSkillThrough(const PathValue& cell) const = 0;
    // Walkers stop in front of a cell that blocks; the search has a view of its own, and may plan across.
    virtual bool isBlock(const PathValue& cell) const = 0;
    virtual bool isBlockForPathFinder(const PathValue& cell) const = 0;
    virtual bool isSameArea(const PathValue& a, const PathValue& b) const = 0;
    virtual bool isSameAreaForPathFinder(const PathValue& a, const PathValue& b) const = 0;

protected:
    ~IPathValueTest() = default;
};

}  // namespace game
