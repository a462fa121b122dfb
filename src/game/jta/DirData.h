#pragma once
#include <vector>

#include "game/jta/FrameData.h"

namespace game {

class ActionData;

// One of the eight directions of an action.
class DirData {
public:
    bool empty() const { return frameList.empty(); }
    // Shows the frames of another direction, as that one shows them or mirrored.
    void copyFrom(const DirData& source);
    void flipFrom(const DirData& source);

    ActionData* owner = nullptr;
    int index = 0;
    Rect boundsRect;
    Point firePoint;    // where missiles and effects leave the figure
    Point ridingPoint;  // where a rider sits
    bool flip = false;  // drawn mirrored, left to right
    bool copy = false;  // the frames belong to another direction
    std::vector<Ref<FrameData>> frameList;
};

}  // namespace game
