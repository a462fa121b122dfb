/*
 * Judges cells by their value: 0 and 1 can be walked on, 2 stops walkers but not skills, and
 * higher values stop both, except that OUTSIDE lets skills pass.
 */
#pragma once
#include "game/mappath/IPathValueTest.h"

namespace game {

// Walking on the ground, and on floating scenes.
class GroundTest : public IPathValueTest {
public:
    // The tests hold no state, so one instance can serve many grids.
    static const GroundTest& inst() {
        static const GroundTest test;
        return test;
    }

    bool isAlpha(const PathValue& cell) const override { return cell.value == 1; }
    bool isSkillThrough(const PathValue& cell) const override {
        return cell.value <= 2 || cell.value == PathValue::OUTSIDE;
    }
    bool isBlock(const PathValue& cell) const override { return cell.value >= 2; }
    // A cell with the passable tag and value 3 may be planned across, yet isBlock() still stops
    // the walker before it.
    bool isBlockForPathFinder(const PathValue& cell) const override {
        return cell.tag != PathValue::PASSABLE_TAG && cell.value >= 2;
    }
    bool isSameArea(const PathValue& a, const PathValue& b) const override { return a.area == b.area; }
    bool isSameAreaForPathFinder(const PathValue& a, const PathValue& b) const override {
        return a.realArea == b.realArea;
    }

protected:
    ~GroundTest() = default;
};

}  // namespace game
