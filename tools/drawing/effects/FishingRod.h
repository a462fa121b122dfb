#pragma once
#include "figures/Figure.h"

namespace drawing {

// The rod, line and float of somebody who sits and fishes; an effect that turns with him. Its actions are
// the client's: the float rests, a fish nibbles, it is caught, it is lost, and the player's own casting.
class FishingRod : public Figure {
public:
    enum { resting, nibbling, caught, lost, casting };

    std::vector<Motion> motions() const override {
        return {{resting, 6, 6},
                {nibbling, 6, 3},
                {caught, 8, 3},
                {lost, 6, 5},
                {casting, 8, 3, 0, {0, 0, 0, 0, 0, 6, 12, 60}}};
    }
    void pose(Model& model, int action, float part) const override;
};

}  // namespace drawing
