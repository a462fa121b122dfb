/*
 * A cell test that looks at the value alone: tags, areas and floating scenes play no part, and the
 * path finder gets the same answer from isBlock() as the walker.
 */
#pragma once
#include "game/mappath/IPathValueTest.h"

namespace game {

// Flying: only the end of the map stops anyone.
class SkyTest final : public IPathValueTest {
public:
    // The class adds no fields, so one shared instance serves all callers.
    static const SkyTest& inst() {
        static const SkyTest test;
        return test;
    }

    bool isAlpha(const PathValue&) const override { return false; }
    bool isSkillThrough(const PathValue&) const override { return true; }
    bool isBlock(const PathValue& cell) const override { return cell.value == PathValue::OUTSIDE; }
    bool isBlockForPathFinder(const PathValue& cell) const override { return isBlock(cell); }
    bool isSameArea(const PathValue&, const PathValue&) const override { return true; }
    bool isSameAreaForPathFinder(const PathValue&, const PathValue&) const override { return true; }
};

}  // namespace game
