#pragma once
#include "game/world/thing/Thing.h"

namespace ui {

using namespace stage;

// The markers of the small map: which a thing gets, and their pictures.
class MapIndManager {
public:
    // In the order of their symbols.
    enum Indicator {
        IND_NONE = -1,
        IND_NPC,
        IND_PLAYER,  // a frame for each direction
        IND_USER,
        IND_MONSTER,
        IND_EXIT,
        IND_ALIEN,
        IND_TEAMMATE,
        IND_NPC_TASK1,
        IND_NPC_TASK2,
        IND_NPC_TASK3,
        IND_TAN_BAO,
        COUNT
    };

    static Ref<DisplayObject> createIndicator(Indicator kind);
    // Copies the marker's picture, its origin at that pixel.
    static void drawIndicator(Indicator kind, Image& target, int x, int y);
    static Indicator getIndType(const game::Thing& thing);
};

}  // namespace ui
