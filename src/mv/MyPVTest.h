#pragma once
#include "game/mappath/GroundTest.h"

namespace mv {

// Walking on the ground of this game's scenes. Some cells are planned across, but not entered.
class MyPVTest final : public game::GroundTest {
public:
    static constexpr int BLOCKED_TAG = 1, BRIDGE_TAG = 2;
    // Of the scene with the bridge; 0 in all others.
    static constexpr int BRIDGE_MISSING = 1, BRIDGE_BUILT = 2;
    static inline int fishBridgeStatus = 0;

    static const MyPVTest& inst() {
        static const MyPVTest test;
        return test;
    }

    bool isBlock(const game::PathValue& cell) const override {
        return GroundTest::isBlock(cell) || cell.tag == BLOCKED_TAG ||
               (cell.tag == BRIDGE_TAG && fishBridgeStatus == BRIDGE_MISSING);
    }
};

}  // namespace mv
