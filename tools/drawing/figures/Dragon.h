#pragma once
#include "Beast.h"

namespace drawing {

// A water dragon that broke its chains: it coils, rises and strikes from above.
class Dragon : public Figure {
public:
    explicit Dragon(const stage::Record& source) : look_(beastLook(source)) {}

    std::vector<Motion> motions() const override {
        return {{action::stand, 5, 6},
                {action::walk, 5, 4},
                {action::attack, 5, 4, 3},
                {action::attacked, 2, 4},
                {action::die, 4, 5, 0, {0, 0, 0, 100}}};
    }
    void pose(Model& model, int action, float part) const override;
    Frame face() const override { return {Vec{0, 12, 93} * look_.size, 42 * look_.size}; }
    Vec firePoint() const override { return Vec{0, 40, 70} * look_.size; }

private:
    BeastLook look_;
};

}  // namespace drawing
