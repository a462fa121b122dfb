#pragma once
#include "Figure.h"
#include "Human.h"

namespace drawing {

struct BeastLook {
    float size = 1, length = 38, height = 22, girth = 11, neck = 8, head = 12, snout = 6;
    float chest = 1.08f;  // more for those who are all shoulders
    Vec fur = rgb(0xd8703a), belly = rgb(0xfbeedd), dark = rgb(0x3b2c33), iris = rgb(0xf0b23c);
    std::string coat;              // striped, spotted, patched, saddled (dark along the back), dappled
    std::string tail = "brush";    // brush, three, long, flowing, short
    std::string ears = "pointed";  // pointed, round, leaves
    std::string eyes = "cute";     // cute, sly, fierce
    bool horned = false, maned = false, saddled = false, ruff = false, fangs = false, scar = false, crown = false,
         whiskers = false, sword = false, bell = false;
};

BeastLook beastLook(const stage::Record& source);

// How it stands in one frame: what moves from where it is at rest.
struct BeastPose {
    Vec rump, chest, head;
    float nod = 0, glance = 0, jaw = 0, wag = 0, raise = 0;   // `raise` is the tail
    float steps[4] = {0, 0, 0, 0}, raised[4] = {0, 0, 0, 0};  // front left, front right, hind left, hind right
    Mood mood = Mood::calm;
};

// Everything on four legs: monsters, pets and mounts.
class Beast : public Figure {
public:
    Beast(const stage::Record& source, const std::string& folder);

    std::vector<Motion> motions() const override;
    void pose(Model& model, int action, float part) const override;
    Frame face() const override;
    Vec firePoint() const override { return Vec{0, look_.length * .7f, look_.height * 1.2f} * look_.size; }
    Vec seat() const override { return Vec{0, -2, look_.height + look_.girth * .9f} * look_.size; }

private:
    bool mount_ = false;
    BeastLook look_;
};

// Its body without, and its head at the end of a neck that begins there.
void addBeastBody(Model& model, const BeastLook& look, const BeastPose& pose);
void addBeastHead(Model& model, const BeastLook& look, const BeastPose& pose, Vec root);

}  // namespace drawing
