#pragma once
#include "stage/base/Value.h"
#include "ui/zhenying/ZhenYingUI.h"

namespace ui {

// The operations of QCMD_KING_OPS. Their results are told by the game's root.
struct KingOrder {
    static constexpr int mute = 1, imprison = 2, release = 3, summon = 4, decree = 5;
    // No such operation, but asked for in the same window.
    static constexpr int appointQueen = 4;
};

// A granted one changes what the camp says.
inline void afterOrder(const Value& result) {
    if (result["code"].integer() == 0) ZhenYingUI::inst().refreshGuanZhi();
}

}  // namespace ui
