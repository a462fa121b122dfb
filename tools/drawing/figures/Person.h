#pragma once
#include "Figure.h"
#include "Human.h"

namespace drawing {

HumanLook humanLook(const stage::Record& source);

// People and all that walk like them.
class Person : public Figure {
public:
    Person(const stage::Record& source, bool plays);

    std::vector<Motion> motions() const override;
    void pose(Model& model, int action, float part) const override;
    void sitForPortrait(Model& model) const override;
    Frame face() const override;
    Vec firePoint() const override { return Vec{0, 14, 44} * look_.size; }

private:
    HumanLook look_;
    bool plays_;           // rides, sits and fights as players do
    std::string floats_;   // on a "lotus" or a "cloud"
    std::string gesture_;  // of villagers, who never fight
    std::string style_;    // of fighting
};

// Stands beside its owner and strikes; the client shows nothing else of it.
class God : public Person {
public:
    explicit God(const stage::Record& source) : Person(source, false) {}
    std::vector<Motion> motions() const override {
        return {{action::stand, 3, 24, 0, {}, 1, 1}, {action::attack, 5, 4, 2}};
    }
};

}  // namespace drawing
