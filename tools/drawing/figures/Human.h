#pragma once
#include <string>

#include "Model.h"

namespace drawing {

// How a person stands in one frame. Places are in the person's own space, hands relative to the chest.
struct HumanPose {
    enum class Seat { none, crossed, astride };

    float lift = 0;   // of the hips
    float lean = 0;   // forward, in radians
    float twist = 0;  // of the upper body, to the right
    float nod = 0;
    float sway = 0;  // how far cloth and hair trail behind
    Vec feet[2] = {{-5, 0, 0}, {5, 0, 0}};
    Vec hands[2] = {{-13, 4, -15}, {13, 4, -15}};  // left, right
    Vec weapon = {.15f, .35f, .9f};                // where the weapon points
    Seat seat = Seat::none;
    float fallen = 0;  // 1 lies on the back
    bool blinks = false;
};

// Who it is and what they wear, as written in the figure's file.
struct HumanLook {
    bool female = false;
    float size = 1, girth = 1;
    Vec skin = rgb(0xf6d3b4), hair = rgb(0x2c2630);
    std::string hairstyle = "knot";  // knot, long, buns, tail, bald
    std::string hat;                 // straw, crown, scarf, scholar
    std::string beard;               // long, short
    Vec robe = rgb(0x2e8b7a), inner = rgb(0xf1e6cf), trim = rgb(0xd9a441), sash = rgb(0xa83a32);
    bool armor = false, cape = false, ribbons = false, bare = false;
    std::string weapon;  // sword, blade, fan, staff, lotus, hammer, basket
    Vec steel = rgb(0xdfe8ea);
};

constexpr int bodyLayer = 0, weaponLayer = 1;

void addHuman(Model& model, const HumanLook& look, const HumanPose& pose);
// Only what the hand would hold.
void addWeapon(Model& model, const HumanLook& look, const HumanPose& pose);

}  // namespace drawing
