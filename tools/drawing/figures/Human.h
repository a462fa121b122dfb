#pragma once
#include <string>

#include "Model.h"

namespace drawing {

// What somebody's face shows; the look has it at other times.
enum class Mood { calm, blinking, fierce, hurt, gone, laughing };

// How a person stands in one frame. Places are in the person's own space, hands relative to the chest.
struct HumanPose {
    enum class Seat { none, crossed, astride };

    float lift = 0;   // of the hips
    float lean = 0;   // forward, in radians
    float twist = 0;  // of the upper body, to the right
    float nod = 0, glance = 0;
    float sway = 0;   // how far cloth and hair trail behind
    float drift = 0;  // and how far to the left
    Vec feet[2] = {{-5, 0, 0}, {5, 0, 0}};
    Vec hands[2] = {{-13, 4, -15}, {13, 4, -15}};  // left, right
    Vec weapon = {.15f, .35f, .9f};                // where the weapon points
    Vec held = {0, .1f, 1};                        // and what the left hand holds
    Seat seat = Seat::none;
    float fallen = 0;  // 1 lies on the back
    Mood mood = Mood::calm;
};

struct FaceLook {
    std::string eyes = "round";  // round, sharp, narrow, beady, smiling, patch
    std::string brows = "soft";  // soft, thick, fierce, kind, white
    std::string mouth = "calm";  // calm, smile, grin, stern, pout
    Vec iris = rgb(0x5a6a8a);
    bool wrinkles = false, freckles = false, scar = false, mark = false;  // `mark` is painted on the forehead
    float nose = 0;                                                       // how large
};

// Who it is and what they wear, as written in the figure's file.
struct HumanLook {
    bool female = false;
    float size = 1, girth = 1;
    float legs = 1, head = 1;  // children have short legs and large heads
    float belly = 0, stoop = 0;
    Vec skin = rgb(0xf6d3b4), hair = rgb(0x2c2630);
    FaceLook face;
    std::string hairstyle = "knot";  // knot, long, buns, tail, braid, loops, tufts, wild, wreath, bald
    std::string fringe = "parted";   // parted, full, swept, none
    std::string hat;                 // straw, crown, scarf, scholar, band, kerchief, helmet
    std::string beard;               // long, short, full, goatee, whiskers
    Vec robe = rgb(0x2e8b7a), inner = rgb(0xf1e6cf), trim = rgb(0xd9a441), sash = rgb(0xa83a32);
    std::string pattern;  // waves, dots, checks, stripes, patches
    bool armor = false, cape = false, ribbons = false, bare = false, apron = false, fur = false;
    std::string back;    // basket, sword, gourd
    std::string weapon;  // sword, blade, fan, staff, lotus, hammer, spear, broom, rod
    std::string left;    // in the other hand: haws, pinwheel, tray, book, gourd, tongs, fish, lantern
    Vec steel = rgb(0xdfe8ea);
    bool fine = false;  // a weapon that has a name
};

constexpr int bodyLayer = 0, weaponLayer = 1, mountLayer = 2;

void addHuman(Model& model, const HumanLook& look, const HumanPose& pose);
// Only what the right hand would hold.
void addWeapon(Model& model, const HumanLook& look, const HumanPose& pose);

}  // namespace drawing
