// What people hold: weapons in the right hand, and the tools of their trade.
#include "Bones.h"

namespace drawing {

namespace {

// Draws one thing in one hand. The constructor fixes a frame at the palm: way_ along the thing,
// ahead_ before the body and side_ across both. build() then picks shapes by name and places them
// in that frame, so they turn with the grip.
class Held {
public:
    // Side 0 points along pose.held and side 1 along pose.weapon.
    Held(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones, int side)
        : model_(model),
          look_(look),
          sway_(pose.sway),
          palm_(bones.hand(side)),
          way_(bones.along((side ? pose.weapon : pose.held).unit())),
          ahead_(bones.along({0, 1, 0})),
          side_(way_.cross(ahead_).unit()) {}

    void build(const std::string& kind) {
        // Each pair shares one method, and the flag picks the second form: a broad blade, or a
        // staff with a flower. Names not known here go on to goods(), which adds nothing if it
        // does not know them either.
        if (kind == "sword" || kind == "blade") return blade(kind == "blade");
        if (kind == "staff" || kind == "lotus") return staff(kind == "lotus");
        if (kind == "fan") return fan();
        if (kind == "hammer") {
            stick(-6, 17, 1.5f);
            model_.limb({{at(18, -7), 4.4f}, {at(18, 7), 4.4f}}, rgb(0x6a7078));
            // The cap is a bit thicker than the head, 4.7 against 4.4, and reaches 1 beyond it, so
            // it covers that face.
            model_.limb({{at(18, 6.6f), 4.7f}, {at(18, 8), 4.7f}}, rgb(0x9aa2aa));
        } else if (kind == "spear") {
            stick(-27, 34, 1.2f);
            model_.limb({{at(34), 1.4f}, {at(39), 2.8f}, {at(49), .4f}}, look_.steel, {1, 1, 1}, .35f, ahead_);
            // The tassel's shifts are added in the model's own axes and not along way_, so it
            // hangs down however the spear is tilted.
            model_.limb(
                {{at(34), 2.4f}, {at(31, 1.5f) + Vec{0, -sway_ * .5f, -3}, 3}, {at(27, 2) + Vec{0, -sway_, -5}, .8f}},
                rgb(0xd23c34));
        } else if (kind == "broom") {
            stick(-20, 16, 1.1f);
            // Negative distances lie behind the palm, so the brush is at the end away from where
            // way_ points.
            model_.limb({{at(-19), 1.6f}, {at(-25), 3.6f}, {at(-34), 5.4f}}, rgb(0xb98346), rgb(0xe0bb74), .5f, ahead_);
            model_.limb({{at(-21.5f, -2.6f), 1}, {at(-21.5f, 2.6f), 1}}, rgb(0xa83a32));
        } else if (kind == "rod") {
            model_.limb({{at(-8), 1.3f}, {at(20), 1}, {at(50) - ahead_ * 4, .5f}}, rgb(0x9a7a3c));
        } else {
            goods(kind);
        }
    }

private:
    // A place `distance` along the thing, counted from the palm, and `aside` across it; both may
    // be negative.
    Vec at(float distance, float aside = 0) const { return palm_ + way_ * distance + side_ * aside; }

    void stick(float from, float to, float radius) {
        model_.limb({{at(from), radius}, {at(to), radius}}, rgb(0x7a4a32));
    }

    void blade(bool broad) {
        Vec gold = look_.trim, bright = mix(look_.steel, {1, 1, 1}, .6f);
        const float grown = look_.fine ? 1.14f : 1;
        // Fine blades grow by 14% both ways: a broad one goes from 38 to about 43.3 long and from
        // 3.9 to about 4.4 wide.
        float wide = (broad ? 3.9f : 2.2f) * grown, length = (broad ? 38.f : 43.f) * grown;
        model_.limb({{at(-7), 1.3f}, {at(4), 1.3f}}, rgb(0x5a3350));
        model_.ball(at(-8), 1.9f, gold);
        model_.limb({{at(4, -4.8f), 1.5f}, {at(5, 0), 2}, {at(4, 4.8f), 1.5f}}, gold);
        // One half of it catches the light.
        model_.paintNext([=](const Vec& own, const Vec& color) { return own.x > 0 ? mix(color, bright, .8f) : color; });
        // The knots are fractions of the length, so a fine blade keeps its shape. A plain broad
        // one swells to about 6 at 32.3 of its 38 before the point, while the narrow one tapers
        // slightly there. This limb has to follow the paint directly, as the paint is meant for
        // it.
        model_.limb({{at(6), wide},
                     {at(length * .55f), wide * 1.1f},
                     {at(length * .85f), wide * (broad ? 1.55f : .95f)},
                     {at(length), .4f}},
                    look_.steel, mix(look_.steel, {1, 1, 1}, .4f), .35f, ahead_);
        if (look_.fine) {
            // Wings at the guard, a jewel, and teeth along a broad back.
            for (float side : {-1.f, 1.f})
                model_.limb({{at(5, side * 3), 1.7f}, {at(8, side * 7), 1.5f}, {at(13, side * 8.5f), .5f}}, gold,
                            mix(gold, {1, 1, 1}, .4f));
            model_.ball(at(5) - ahead_ * 1.6f, 2.1f, mix(look_.steel, rgb(0xe04a5c), .5f));
            // The condition on `broad` ends the loop at once for a narrow blade. On a broad one
            // the teeth root at 15, 22 and 29, `wide` to one side, which is the edge.
            for (int i = 0; broad && i < 3; ++i)
                model_.limb({{at(15 + float(i) * 7, wide), 1.6f}, {at(18 + float(i) * 7, wide + 4), .4f}}, gold);
        }
        model_.limb(
            {{at(-8), .7f}, {at(-10) + Vec{0, -1 - sway_ * .4f, -5}, .9f}, {at(-10) + Vec{0, -2 - sway_, -11}, 1.5f}},
            look_.sash);
    }

    void staff(bool lotus) {
        Vec wood = rgb(0x7a4a32);
        model_.limb({{at(-22), 1.4f}, {at(22), 1.5f}}, wood);
        if (!lotus) {
            // A plain staff ends in a crook that bends out to 5, over the top and back to -3, with
            // the ball resting inside the curve.
            model_.limb({{at(22), 1.8f}, {at(27, 5), 2}, {at(33, 3), 1.8f}, {at(33, -3), 1.4f}, {at(29, -3), 1}}, wood);
            model_.ball(at(29, 1), 2.4f, look_.steel);
            return;
        }
        for (int i = 0; i < 6; ++i) {
            float a = 2 * pi * float(i) / 6;
            // The two axes here are both square to the shaft, so the six petals open evenly round
            // it, 60 degrees apart. Passing `out` on as the last argument gives each petal its own
            // facing.
            Vec out = side_ * std::cos(a) + way_.cross(side_) * std::sin(a);
            model_.limb({{at(22), 1.2f}, {at(27) + out * 5, 3}, {at(33) + out * 4, .6f}}, look_.steel,
                        mix(look_.steel, rgb(0xf07898), .7f), .5f, out);
        }
        model_.ball(at(28), 2.6f, rgb(0xffe08a));
    }

    void fan() {
        for (int i = -3; i <= 3; ++i) {
            // Seven ribs, .27 radians apart, reach .81 to either side, about 93 degrees in all.
            float a = float(i) * .27f;
            Vec end = palm_ + (way_ * std::cos(a) + side_ * std::sin(a)) * (look_.fine ? 25.f : 22.f);
            // For negative odd i the remainder is -1, which still counts as true, so the colours
            // alternate right across the fan.
            model_.limb({{at(1), .8f}, {mix(palm_, end, .55f), 2.4f}, {end, 3.4f}}, i % 2 ? look_.inner : look_.steel,
                        look_.steel, .22f, ahead_);
        }
        model_.limb({{at(-4), 1.2f}, {at(8), 1.3f}}, look_.trim);
        if (!look_.fine) return;
        // Steps of 2 from -3 put the four beads on the odd ribs, at 27, just past the rib ends at
        // 25.
        for (int i = -3; i <= 3; i += 2) {
            float a = float(i) * .27f;
            model_.ball(palm_ + (way_ * std::cos(a) + side_ * std::sin(a)) * 27, 1.8f, rgb(0xf0c25e));
        }
    }

    void goods(const std::string& kind) {
        const Vec green = rgb(0x6fae4c), straw = rgb(0xd4a35c), red = rgb(0xd6362f);
        if (kind == "haws") {
            // Candied haws stuck into a bundle of straw on a pole.
            stick(-24, 24, 1.2f);
            model_.limb({{at(23), 4.6f}, {at(38), 5}}, straw, rgb(0xe6c078));
            for (int i = 0; i < 9; ++i) {
                // Nine skewers wind up the bundle from 24 to 38.4, each turned 2.4 radians on from
                // the last so that they do not line up.
                float turn = 2.4f * float(i), high = 24 + float(i) * 1.8f;
                // The share of way_ tilts every skewer towards the top. Its first haw sits 6 out
                // from the pole, beyond the straw's radius of 5.
                Vec out = side_ * std::cos(turn) + ahead_ * std::sin(turn) + way_ * .7f;
                for (int ball = 0; ball < 3; ++ball)
                    model_.ball(at(high) + out * (6 + float(ball) * 3.1f), 2 - float(ball) * .2f, red);
            }
        } else if (kind == "pinwheel") {
            stick(-4, 13, .7f);
            Vec middle = at(14) + ahead_ * 1.5f;
            for (int i = 0; i < 4; ++i) {
                // Sway turns the wheel: a sway of 1 adds 1.3 radians to all four vanes.
                float turn = pi / 2 * float(i) + sway_ * 1.3f;
                // `next` is `out` a quarter turn further on. Pushing the middle knot that way
                // curves each vane, so the wheel looks as if it spins in one direction.
                Vec out = side_ * std::cos(turn) + way_ * std::sin(turn),
                    next = side_ * -std::sin(turn) + way_ * std::cos(turn);
                model_.limb({{middle, .6f}, {middle + out * 5 + next * 2.4f, 3}, {middle + out * 9, .7f}},
                            i % 2 ? rgb(0xf2c343) : rgb(0xe0524a), .3f, ahead_);
            }
            model_.ball(middle + ahead_, 1.2f, {1, 1, 1});
        } else if (kind == "tray") {
            // The tray is built from ahead_ and the upright axis and leaves way_ out, so it does
            // not roll with the grip.
            Vec middle = palm_ + ahead_ * 4 + Vec{0, 0, 1.4f}, across = ahead_.cross({0, 0, 1}).unit();
            // Moves the tray sideways, towards the body when it is in hand 0.
            middle += across * 8;
            // The last ring is narrower, darker and just .1 above the rim, which makes the tray
            // look hollow.
            model_.tube({{middle, across * 9, ahead_ * 7, straw * .85f},
                         {middle + Vec{0, 0, 2.6f}, across * 11.6f, ahead_ * 9, straw},
                         {middle + Vec{0, 0, 2.7f}, across * 10, ahead_ * 7.6f, straw * .7f}},
                        {14, .03f, 0});
            for (int i = 0; i < 9; ++i) {
                // The pieces wind outwards from .28 to .76 of the tray's size, so the outermost
                // stays inside the rim.
                float turn = 2.4f * float(i), out = .28f + .06f * float(i);
                model_.ball(middle + across * (std::cos(turn) * 9 * out) + ahead_ * (std::sin(turn) * 7 * out) +
                                Vec{0, 0, 3.4f},
                            {2.5f, 2.5f, 1.8f},
                            i % 3 == 0   ? rgb(0xe07aa0)
                            : i % 3 == 1 ? green
                                         : rgb(0xf2dc8c));
            }
        } else if (kind == "book") {
            for (float half : {-1.f, 1.f}) {
                // The halves mirror each other, and the negative share of ahead_ bends both outer
                // edges towards the holder. The pages are shifted the same way, so they lie on the
                // reader's side of the covers.
                Vec across = side_ * half, middle = at(4) + across * 4.4f;
                model_.box(middle, across * 4.4f + ahead_ * -1.2f, ahead_ * .6f, way_ * 6, rgb(0x35587a));
                model_.box(middle - ahead_ * .9f, across * 4 + ahead_ * -1.1f, ahead_ * .4f, way_ * 5.4f,
                           rgb(0xfbf4e2));
            }
        } else if (kind == "gourd") {
            model_.ball(at(-1), 4.4f, rgb(0xcf8a3c));
            model_.ball(at(5), 3, rgb(0xdc9a48));
            model_.limb({{at(4.6f, -3), .8f}, {at(4.6f, 3), .8f}}, red);
            model_.limb({{at(7.4f), 1}, {at(9.4f), .9f}}, rgb(0x7a4a32));
        } else if (kind == "tongs") {
            for (float jaw : {-1.f, 1.f})
                model_.limb({{at(-3, jaw * 1.6f), .8f}, {at(8), .8f}, {at(15, jaw * 1.2f), .8f}}, rgb(0x5a6068));
            // The hot iron is drawn with lighting off. It must be switched on again, because the
            // model is shared with whatever is added next.
            model_.lit = false;
            model_.limb({{at(14), 1.8f}, {at(25), 1.6f}}, rgb(0xff9a3c), rgb(0xffe08a));
            model_.lit = true;
        } else if (kind == "fish") {
            // The fish hangs straight down from the palm in the model's axes, whatever way_ is.
            // The wag grows towards the tail: with a sway of 1 it is .8 at the belly, 2 at the
            // root of the tail and 3 at the fins.
            Vec mouth = palm_ + Vec{0, 1, -5}, wag = Vec{sway_ * 2, 0, 0};
            model_.limb({{palm_, .5f}, {mouth, .5f}}, rgb(0x6a5a3c));
            model_.limb({{mouth, 1.6f},
                         {mouth + Vec{0, 0, -6}, 4.6f},
                         {mouth + Vec{0, 0, -13} + wag * .4f, 3.4f},
                         {mouth + Vec{0, 0, -18} + wag, 1}},
                        rgb(0xf0683c), rgb(0xffe6d0), .6f, {0, 1, 0});
            for (float fin : {-1.f, 1.f})
                model_.limb({{mouth + Vec{0, 0, -18} + wag, 1}, {mouth + Vec{fin * 4, 0, -23} + wag * 1.5f, 1.6f}},
                            rgb(0xf0683c), .4f, {0, 1, 0});
        } else if (kind == "lantern") {
            stick(-5, 12, .9f);
            // The lantern hangs 9 below the end of the stick and trails a little with the sway.
            // Its caps are placed from `low`, so they move along with it.
            Vec low = at(12) + Vec{0, -sway_ * .4f, -9};
            model_.limb({{at(12), .4f}, {low, .4f}}, rgb(0x3b3440));
            model_.ball(low, {5.4f, 5.4f, 6}, rgb(0xf05a3c));
            model_.ball(low + Vec{0, 0, -6}, {2.6f, 2.6f, 1}, rgb(0xe8b84c));
            model_.ball(low + Vec{0, 0, 6}, {2.6f, 2.6f, 1}, rgb(0xe8b84c));
        }
    }

    Model& model_;
    const HumanLook& look_;
    float sway_;
    // The order matters: members are set up in the order they are declared, and side_ is worked
    // out from way_ and ahead_.
    Vec palm_, way_, ahead_, side_;
};

}  // namespace

// The left hand's thing goes into whichever layer is current, the right hand's into the weapon
// layer. The body layer is set afterwards even if there is no weapon, so later shapes land there.
// An empty name adds nothing.
void addHeld(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones) {
    if (!look.left.empty()) Held(model, look, pose, bones, 0).build(look.left);
    model.layer = weaponLayer;
    if (!look.weapon.empty()) Held(model, look, pose, bones, 1).build(look.weapon);
    model.layer = bodyLayer;
}

// For callers without bones of their own. It runs through addHeld, so a thing in the left hand is
// added as well.
void addWeapon(Model& model, const HumanLook& look, const HumanPose& pose) {
    addHeld(model, look, pose, Bones(look, pose));
}

}  // namespace drawing
