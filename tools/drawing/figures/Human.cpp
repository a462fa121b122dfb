/*
 * Builds a whole person in a model from a look, which says what they wear, and a pose, which says
 * how they stand. Bones are worked out once from both, and each part hangs its tubes, limbs and
 * balls on them. The order counts: the legs note how far the knees reach, and the skirt then makes
 * room for them. Parts set a group on the model for their own shapes and put it back to 0. A
 * fallen figure is tipped over at the very end, as one piece.
 */
#include "Human.h"

#include "Bones.h"

namespace drawing {

namespace {

using Knot = Model::Knot;
using Ring = Model::Ring;

// The group of all that the robe covers.
constexpr int robed = 12;

class Builder {
public:
    Builder(Model& model, const HumanLook& look, const HumanPose& pose)
        : model_(model), look_(look), pose_(pose), bones_(look, pose), hips_(bones_.hips) {}

    void build() {
        // The scale is set before any shape is added.
        model_.scale = look_.size;
        // legs() must run before skirt(), which reads knees_.
        legs();
        skirt();
        torso();
        for (int side : {0, 1}) arm(side);
        addHead(model_, look_, pose_, bones_);
        if (look_.cape) cape();
        if (!look_.back.empty()) back();
        addHeld(model_, look_, pose_, bones_);
        // Fallen runs up to a quarter turn at 1, so .5 tips by 45 degrees. It comes last so that
        // the head, the cape and the things held go over with the body. The pivot grows with the
        // figure's size.
        if (pose_.fallen > 0) model_.tip(pose_.fallen * pi / 2, {0, -4 * look_.size, 4 * look_.size});
    }

private:
    Vec upper(Vec v) const { return bones_.upper(v); }
    Vec along(Vec v) const { return bones_.along(v); }
    Ring ring(Vec center, float wide, float deep, Vec color) const {
        // Girth widens the trunk sideways and in depth, but leaves the heights alone.
        return {upper(center), along({wide * look_.girth, 0, 0}), along({0, deep * look_.girth, 0}), color};
    }

    void legs() {
        Vec cloth = look_.bare ? look_.robe * .8f : mix(look_.inner, look_.robe, .35f) * .9f, boot = rgb(0x3b3440);
        for (int side : {0, 1}) {
            float sign = side ? 1.f : -1.f;
            Vec hip = hips_ + Vec{4.5f * sign, 0, -1}, foot = pose_.feet[side] + Vec{0, 0, 5};
            if (pose_.seat == HumanPose::Seat::crossed) {
                // The ankle lies past the middle on the other side, which crosses the legs. The
                // robe hides the feet here, so the loop goes on without drawing boots.
                Vec knee = hips_ + Vec{15 * sign, 9, -4}, ankle = hips_ + Vec{-3 * sign, 13, -5};
                model_.limb({{hip, 6}, {knee, 5.5f}, {ankle, 4}}, look_.robe);
                continue;
            }
            if (pose_.seat == HumanPose::Seat::astride) {
                Vec knee = hips_ + Vec{13 * sign, 8, -6};
                // In the saddle the foot hangs from the hips. Of the foot's pose just the forward
                // part counts, so a stride still swings the leg.
                foot = hips_ + Vec{13 * sign, 5 + pose_.feet[side].y, -21};
                model_.limb({{hip, 6}, {knee, 5}, {foot + Vec{0, 0, 3}, 3.8f}}, cloth);
            } else {
                // The knee bends forward and slightly outwards. Legs shorter than .8 count as .8
                // here, which gives 9.6.
                Vec knee = joint(hip, foot, 12 * std::max(look_.legs, .8f), {.15f * sign, 1, 0});
                // Keeps the further of the two knees, with 7.5 added so that the cloth clears the
                // leg. Seated figures do not reach this line and leave it at 0.
                knees_ = std::max(knees_, knee.y + 7.5f);
                // Where a knee presses through the robe, it is the robe that one sees.
                Vec shin = mix(knee, foot, .3f);
                model_.group = robed;
                model_.limb({{hip, 5.2f}, {knee, 4.6f}, {shin, 4.2f}}, look_.bare ? cloth : look_.robe * .93f);
                model_.group = 0;
                // Starts at .25 of the shin, while the piece above ends at .3, so the two overlap
                // and no gap shows.
                model_.limb({{mix(knee, foot, .25f), 4.2f}, {foot, 3.7f}}, cloth);
            }
            // A lifted foot points down.
            float drop = std::min(3.f, pose_.feet[side].z * .5f);
            model_.limb({{foot + Vec{0, 0, 4}, 4}, {foot, 4.1f}, {foot + Vec{0, -.5f, -1.5f}, 3.6f}}, boot);
            // The toe sinks by half the foot's lift, at most 3: a foot raised by 4 has its toe 4
            // below the heel's knot, a flat one 2.
            model_.limb({{foot + Vec{0, -1, -1.8f}, 3.5f}, {foot + Vec{0, 5.6f, -2 - drop}, 3.1f}}, boot, .8f);
        }
    }

    // The robe below the waist: as wide as the feet are apart, trailing a little behind them.
    void skirt() {
        const bool astride = pose_.seat == HumanPose::Seat::astride, crossed = pose_.seat == HumanPose::Seat::crossed;
        const float legs = look_.legs;
        // The first match wins, so the seat comes before the clothes, and someone bare gets 17
        // even when armoured.
        float hemHeight = astride        ? hips_.z - 15
                          : crossed      ? 2
                          : look_.bare   ? 17
                          : look_.armor  ? 13
                          : look_.female ? 3.5f
                                         : 8;
        // Standing hems follow the length of the legs: 8 becomes 6.4 for legs of .8. The seated
        // heights do not depend on it in this way.
        if (!astride && !crossed) hemHeight *= legs;
        float stride = std::abs(pose_.feet[0].y - pose_.feet[1].y),
              spread = std::abs(pose_.feet[0].x - pose_.feet[1].x);
        // Feet up to 10 apart leave the width as it is, and beyond that half of the rest is added:
        // 16 apart gives 3 more. Long strides and lifted feet deepen the robe.
        float wide = (look_.female ? 14 : 12) + std::max(0.f, spread - 10) * .5f,
              deep = 11 + stride * .35f + (pose_.feet[0].z + pose_.feet[1].z) * .3f;
        if (look_.bare) wide = 10.5f, deep = 9 + stride * .2f;
        // The hem follows the feet part of the way and lags behind the movement. Sway above 3 also
        // lifts it, by .7 for a sway of 5.
        Vec hem{(pose_.feet[0].x + pose_.feet[1].x) * .4f - pose_.drift,
                (pose_.feet[0].y + pose_.feet[1].y) * .35f - pose_.sway,
                hemHeight + std::max(0.f, pose_.sway - 3) * .35f};
        if (astride) wide = 17, deep = 14, hem = {0, 1, hemHeight};
        if (crossed) wide = 19, deep = 16, hem = {0, 4, hemHeight};
        std::vector<Ring> rings;
        const float belly = look_.belly;
        rings.push_back(ring({0, belly * .4f, 7}, 7.6f + belly * .5f, 6.2f + belly * .7f, look_.robe));
        rings.push_back(ring({0, belly * .4f, 2}, 8.8f + belly * .4f, 7.4f + belly * .7f, look_.robe));
        Vec top = upper({0, 0, 0});
        // The rings at .86 and .87 nearly touch, and the colour changes between them, so the trim
        // starts in a sharp line. The lookups of rings 3, 4 and 5 further down count on this list:
        // they are the parts .5, .72 and .86.
        for (float part : {.25f, .5f, .72f, .86f, .87f, 1.f}) {
            Vec center = mix(top, hem, part);
            // The sine is 0 at the waist and at the hem, so sway bends the middle of the robe and
            // leaves both ends where they are.
            center.y += pose_.sway * .4f * std::sin(part * pi);
            float girth = look_.girth, flare = std::pow(part, .85f),
                  front = mix(7.8f + belly * .6f, deep, flare) * girth;
            // Bent knees push it out before them.
            if (!astride && !crossed) {
                // The bulge is how far the knee passes the cloth at this ring, and it fades to 0
                // at the hem. Half moves the centre and half the depth: for a bulge of 4 the front
                // edge goes 4 forward while the back edge stays.
                float bulge = std::max(0.f, knees_ - center.y - front) * std::sin((part * .88f + .12f) * pi);
                center.y += bulge * .5f;
                front += bulge * .5f;
            }
            // These rings use the model's own axes and not along(), so the robe hangs level below
            // a leaning body.
            rings.push_back({center,
                             {mix(9 + belly * .4f, wide, flare) * girth, 0, 0},
                             {0, front, 0},
                             part > .865f && !look_.bare ? look_.trim : mix(look_.robe, look_.robe * .86f, part)});
        }
        // How far the cloth reaches before the body, halfway down and near the hem.
        auto front = [&](size_t ring) { return rings[ring].center.y + rings[ring].front.y; };
        // Needed to lay the front panel on top of the cloth. The middle of the panel spans two
        // rings, so it takes the one that reaches further.
        const float halfFront = std::max(front(3), front(4)), lowFront = front(5);
        // The 7 is the height of the topmost ring above the waist, so the length covers the whole
        // tube.
        if (!look_.pattern.empty()) model_.paintNext(clothPattern(look_, (top - hem).length() + 7));
        // The same group as the thighs drawn in legs(), which this cloth covers.
        model_.group = robed;
        model_.tube(rings, {look_.female ? 9 : 7, crossed ? .03f : .075f, pose_.sway * .6f + .4f});
        model_.group = 0;
        // The apron, the panel and the hanging sash are laid out for a standing robe.
        if (crossed || astride) return;
        Vec knot = upper({0, 7 + belly, 5}), low = mix(top, hem, .8f), middle = mix(knot, low, .55f);
        // Replaces the blended depths with the measured ones plus a little, so that neither point
        // sinks into the robe when the knees push it out.
        low.y = lowFront + .3f;
        middle.y = halfFront + .9f;
        if (look_.apron) {
            auto row = [&](Vec at, float half, Vec color) { return Ring{at, {half, 0, 0}, {0, 1, .2f}, color}; };
            model_.tube({row(knot + Vec{0, .6f, 1}, 6.4f, look_.inner), row(middle + Vec{0, .8f, 0}, 8, look_.inner),
                         row(low + Vec{0, 1, 1.5f}, 8.6f, look_.inner), row(low + Vec{0, 1, 1.4f}, 8.6f, look_.sash),
                         row(low + Vec{0, 1, 0}, 8.8f, look_.sash)});
            return;
        }
        if (look_.bare) return;
        // The front panel and the ends of the sash.
        model_.limb({{knot, 3.2f}, {middle, 4}, {low, 4.4f}}, look_.inner, .25f, {0, 1, .2f});
        // Ribbons make the sash ends 1.6 times as long, so the tips hang 22.4 down instead of 14.
        float length = look_.ribbons ? 1.6f : 1;
        for (float sign : {-1.f, 1.f})
            model_.limb(
                {{knot + Vec{sign, 1, 0}, 1.5f},
                 {knot + Vec{sign * 2.5f - pose_.drift * .5f, 2.5f + pose_.sway * .2f, -7 * length}, 1.5f},
                 {knot + Vec{sign * 3 - pose_.drift - pose_.sway * .3f, 3.5f - pose_.sway * .2f, -14 * length}, 1.8f}},
                look_.sash, .3f, {0, 1, 0});
    }

    void torso() {
        Vec cloth = look_.bare ? look_.skin : look_.robe;
        float shoulders = look_.female ? 8.6f : 10, belly = look_.belly;
        // A belly grows mostly forwards, as the centre moves out together with the depth. With
        // girth 1, a belly of 2 takes the front of the lowest ring from 6.4 to 8.6 and the back
        // from 6.4 to just 7.
        model_.tube({ring({0, belly * .4f, 3}, 7.8f + belly * .5f, 6.4f + belly * .7f, cloth),
                     ring({0, belly * .4f, 8}, (look_.female ? 6.8f : 7.8f) + belly * .5f, 6 + belly * .7f, cloth),
                     ring({0, .8f, 14}, look_.female ? 8 : 9, 6.8f + belly * .2f, cloth),
                     ring({0, .3f, 18}, shoulders, 6.4f, cloth), ring({0, 0, 21.5f}, shoulders * .72f, 5, cloth),
                     ring({0, 0, 23.5f}, 4.4f, 4, cloth)});
        model_.limb({{upper({0, 0, 22}), 3.6f}, {upper({0, .6f, 28}), 3.6f}}, look_.skin * .94f);
        // The sash, and the collar that crosses over the chest.
        auto waist = [&](float high, float wide, float deep) {
            // The sash takes the same belly terms as the body below it, so it stays outside the
            // cloth at any belly.
            return ring({0, belly * .4f, high}, wide + belly * .5f, deep + belly * .7f, look_.sash);
        };
        model_.tube({waist(3.6f, 8.9f, 7.4f), waist(5.5f, 8.8f, 7.4f), waist(8, 8.2f, 6.8f)});
        if (look_.apron)
            model_.limb({{upper({0, 7.2f + belly * .4f, 17}), 4.6f}, {upper({0, 7.8f + belly, 7}), 5.6f}}, look_.inner,
                        .3f, along({0, 1, 0}));
        if (!look_.bare) {
            for (float sign : {-1.f, 1.f}) {
                Vec neck = upper({4.6f * sign, -1, 23.8f}), front = upper({3.8f * sign, 5, 20}),
                    meet = upper({.3f, 8 + belly * .2f, 13}), end = upper({-2.2f, 7.9f + belly * .8f, 8.5f});
                std::vector<Knot> band = {{neck, 1.9f}, {front, 2.1f}, {meet, 2}};
                // The right band goes on past the meeting point to the other side, so it lies over
                // the left one, which stops there.
                if (sign > 0) band.push_back({end, 1.9f});
                model_.limb(band, sign > 0 ? look_.trim : look_.inner, .7f, along({0, 1, 0}));
            }
        }
        if (look_.fur) {
            const Vec fur = mix(look_.inner, {1, 1, 1}, .3f);
            model_.group = 6;
            for (int i = 0; i < 9; ++i) {
                float turn = 2 * pi * float(i) / 9 + .35f;
                // Nine tufts stand 40 degrees apart round the neck. The ring is tilted: about 20
                // high at the front and 23.2 at the back.
                model_.ball(upper({std::sin(turn) * 8.6f, std::cos(turn) * 6.4f, 21.6f - std::cos(turn) * 1.6f}), 3.7f,
                            fur);
            }
            model_.group = 0;
        }
        if (!look_.armor) return;
        for (float sign : {-1.f, 1.f}) {
            model_.ball(upper({12.3f * sign, 0, 17.2f}), Vec{5, 5.6f, 3.6f}, mix(look_.trim, look_.robe, .45f));
            model_.ball(upper({11.5f * sign, 0, 20}), Vec{5.8f, 6.2f, 4.4f}, look_.trim);
        }
        model_.ball(upper({0, 6.6f, 14}), Vec{4.4f, 1.9f, 4.4f}, look_.trim);
        // Its front comes to 9.2 against 8.5 for the plate behind it, so the stone shows.
        model_.ball(upper({0, 8, 14}), Vec{2.1f, 1.2f, 2.1f}, rgb(0x58c9ae));
    }

    void arm(int side) {
        float sign = side ? 1.f : -1.f;
        Vec shoulder = bones_.shoulder(side), palm = bones_.hand(side);
        // The elbow bends outwards, back and a little down.
        Vec elbow = joint(shoulder, palm, 11, along({.7f * sign, -.9f, -.4f}));
        Vec cloth = look_.bare ? look_.skin : look_.robe;
        // Bare and armoured arms are close fitting. Among these, armour adds a guard in the trim
        // colour to the forearm, and an apron without armour adds a darker wrap.
        if (look_.bare || look_.armor) {
            model_.group = 2 + side;
            model_.limb({{shoulder, 4.8f}, {elbow, 4.2f}, {mix(elbow, palm, .8f), 3.4f}}, cloth);
            if (look_.armor || look_.apron)
                model_.limb({{mix(elbow, palm, .25f), 4.1f}, {mix(elbow, palm, .75f), 4.2f}},
                            look_.armor ? look_.trim : look_.robe * .7f);
        } else {
            // Wide sleeves that hang from the arm.
            model_.group = 2 + side;
            // The cuff ends at .86 of the forearm, which leaves the hand free.
            Vec cuff = mix(elbow, palm, .86f), drop{-pose_.drift * .4f, -pose_.sway * .4f, -3};
            model_.limb({{shoulder, 4.8f}, {elbow, 4.8f}, {mix(elbow, cuff, .5f) + drop * .4f, 5.6f}}, cloth);
            Vec out = (cuff - elbow).unit(), across = out.cross({0, 0, 1});
            // An arm that points almost straight up or down gives a product near 0, too short for
            // a steady direction. Below .2, within about 12 degrees of upright, the x axis stands
            // in.
            across = across.length() < .2f ? Vec{1, 0, 0} : across.unit();
            Vec down = across.cross(out).unit();
            // Depending on the arm, the product may point up. Turned over, the sleeve always hangs
            // down from it.
            if (down.z > 0) down = -down;
            down = (down + Vec{-pose_.drift, -pose_.sway, 0} * .05f).unit();
            auto sleeve = [&](float part, float wide, float deep, Vec color) {
                // Deeper rings are lowered by as much as they grow, so the top edge stays 4.4
                // above the arm and the extra cloth hangs below. A depth of 8.6 lowers the centre
                // by 4.2.
                return Ring{mix(elbow, cuff, part) + down * (deep - 4.4f), across * wide, down * deep, color};
            };
            model_.tube({sleeve(.1f, 4.6f, 4.8f, cloth), sleeve(.5f, 5, 6.4f, cloth), sleeve(.84f, 5.2f, 8, cloth),
                         sleeve(.85f, 5.3f, 8.1f, look_.trim), sleeve(1, 5.3f, 8.6f, look_.trim),
                         sleeve(1.01f, 4.4f, 7.6f, look_.inner)});
        }
        // Hands get groups of their own, 10 and 11, apart from the sleeves in 2 and 3.
        model_.group = 10 + side;
        model_.ball(palm, 3.3f, look_.skin);
        // The thumb lies towards the body.
        model_.ball(palm + along({-2.2f * sign, 1.6f, 1.4f}), 1.5f, look_.skin);
        model_.group = 0;
    }

    void cape() {
        Vec dark = look_.sash * .8f;
        // Sway throws the hem back and up: at 5 it lies at y -22.5 and 5.5 higher than at rest. A
        // negative sway brings it forward but does not push it lower.
        Vec low = Vec{-pose_.drift * 1.6f, -13 - pose_.sway * 1.9f, 8 + pose_.lift + std::max(0.f, pose_.sway) * 1.1f};
        auto row = [&](float part, float wide) {
            Vec center = mix(upper({0, -7, 20}), low, part);
            // The cape bows out backwards by up to 2 halfway down.
            center.y -= std::sin(part * pi) * 2;
            // The row at .9 still has the cloth's colour and the one at .91 the trim, which keeps
            // the border sharp.
            return Ring{
                center, along({wide, 0, 0}), {0, 1.6f, 0}, part > .9f ? look_.trim : mix(look_.sash, dark, part)};
        };
        model_.tube({row(0, 9), row(.3f, 11), row(.6f, 12.8f), row(.9f, 14.6f), row(.91f, 14.6f), row(1, 15.2f)},
                    {5, .05f, pose_.sway});
    }

    // What people carry there.
    void back() {
        const Vec behind = along({0, -1, 0}), up = along({0, 0, 1}), side = along({1, 0, 0});
        if (look_.back == "basket") {
            const Vec straw = rgb(0xc9964e), low = upper({0, -13, 3});
            model_.paintNext([=](const Vec& own, const Vec& color) {
                // Weave: the two sines change sign round the basket and up its side, and where the
                // signs agree the straw is darker, as on a chessboard.
                float turn = std::atan2(own.x, own.y) * 5;
                return std::sin(turn) * std::sin(own.z * 1.5f) > 0 ? color * .84f : color;
            });
            // The third ring lies just above the rim, narrower and darker, and makes the basket
            // look open.
            model_.tube({{low, side * 6, behind * 5, straw},
                         {low + up * 15, side * 9.4f, behind * 7.4f, straw},
                         {low + up * 15.1f, side * 8, behind * 6, straw * .6f}});
            for (int i = 0; i < 7; ++i) {
                // Two rows, of four and three. The whole-number division picks the row: i = 5 is
                // the second in the back row, at -1.8 across and 2 behind.
                Vec root = low + up * 14 + side * (float(i % 4) * 3.6f - 5.4f) + behind * (float(i / 4) * 4 - 2);
                Vec leaf = root + up * (6.f + float(i % 3) * 2) + side * (float(i % 3) - 1) * 2;
                model_.limb({{root, 1.4f}, {mix(root, leaf, .6f), 2.6f}, {leaf, .5f}}, rgb(0x5c9a48), rgb(0x9ccb62),
                            .5f);
            }
        } else if (look_.back == "sword") {
            Vec low = upper({-11, -9, 2}), top = upper({9, -9, 27});
            model_.limb({{low, 2}, {top, 2.2f}}, look_.sash * .7f);
            // The hilt goes on for 9 along the line of the sheath, so the two stay straight when
            // either end is moved.
            model_.limb({{top, 2.6f}, {top + (top - low).unit() * 9, 1.4f}}, look_.trim);
        } else if (look_.back == "gourd") {
            Vec low = upper({-2, -12, 7});
            model_.ball(low, 7.4f, rgb(0xcf8a3c));
            model_.ball(low + up * 10 + side * 2, 5, rgb(0xdc9a48));
            model_.limb({{low + up * 6 - side * 5, 1.2f}, {low + up * 6 + side * 6, 1.2f}}, rgb(0xb23a3a));
            model_.limb({{low + up * 14 + side * 3, 1.5f}, {low + up * 18 + side * 4, 1.3f}}, rgb(0x7a4a32));
        }
    }

    Model& model_;
    const HumanLook& look_;
    const HumanPose& pose_;
    // A copy made for this figure, while look and pose are references that must outlive the
    // builder. It has to be declared before hips_, which is read from it.
    Bones bones_;
    Vec hips_;
    float knees_ = 0;  // how far forward they are
};

}  // namespace

void addHuman(Model& model, const HumanLook& look, const HumanPose& pose) { Builder(model, look, pose).build(); }

}  // namespace drawing
