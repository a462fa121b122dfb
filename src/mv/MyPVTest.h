#pragma once
#include "game/mappath/GroundTest.h"

namespace mv {

// Walking on the ground of this game's scenes. Some cells are planned across, but not entered.
class MyPVTest final : public game::GroundTest {
public:
    static constexpr int BLOCKED_TAG = 1, BRIDGE_TAG = 2;
    // Of the bridge scene: 1 until its bridge has appeared, 2 from then on. 0 in all others.
    static inline int fishBridgeStatus = 0;

    static const MyPVTest& inst() {
        static const MyPVTest test;
        return test;
    }

    bool isBlock(const game::PathValue& cell) const override {
        return GroundTest::isBlock(cell) || cell.tag == BLOCKED_TAG ||
               (cell.tag == BRIDGE_TAG && fishBridgeStatus == 1);
    }
};

}  // namespace mv
