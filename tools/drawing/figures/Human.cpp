#include "Human.h"

#include <algorithm>

namespace drawing {

namespace {

using Knot = Model::Knot;

constexpr float hipHeight = 29, chest = 17, headHeight = 39, headRadius = 14.5f;

// The middle joint of an arm or leg of two pieces of this length, bent towards `out`.
Vec joint(Vec from, Vec to, float piece, Vec out) {
    Vec way = to - from;
    float half = way.length() / 2, bend = std::sqrt(std::max(0.f, piece * piece - half * half));
    Vec along = way.unit();
    return mix(from, to, .5f) + (out - along * out.dot(along)).unit() * bend;
}

class Builder {
public:
    Builder(Model& model, const HumanLook& look, const HumanPose& pose)
        : model_(model), look_(look), pose_(pose), hips_{0, 0, hipHeight + pose.lift} {
        if (pose.seat == HumanPose::Seat::crossed) hips_.z = 8 + pose.lift;
    }

    void build() {
        model_.scale = look_.size;
        legs();
        skirt();
        torso();
        for (int side : {0, 1}) arm(side);
        head();
        hair();
        hat();
        if (look_.cape) cape();
        model_.layer = weaponLayer;
        weapon();
        model_.layer = bodyLayer;
        if (pose_.fallen > 0) model_.tip(pose_.fallen * pi / 2, {0, -4 * look_.size, 4 * look_.size});
    }

    void weapon();

private:
    // From the upper body's space, whose origin is between the hips, to the model's.
    Vec upper(Vec v) const {
        float c = std::cos(pose_.lean), s = std::sin(pose_.lean);
        v = turned(v, pose_.twist);
        return hips_ + Vec{v.x, v.y * c + v.z * s, v.z * c - v.y * s};
    }
    Vec along(Vec v) const { return upper(v) - hips_; }
    Model::Ring ring(Vec center, float wide, float deep, Vec color) const {
        return {upper(center), along({wide * look_.girth, 0, 0}), along({0, deep * look_.girth, 0}), color};
    }

    void legs() {
        Vec cloth = mix(look_.inner, look_.robe, .35f) * .9f, boot = look_.bare ? look_.skin : rgb(0x3b3440);
        for (int side : {0, 1}) {
            float sign = side ? 1.f : -1.f;
            Vec hip = hips_ + Vec{4.5f * sign, 0, -1}, foot = pose_.feet[side] + Vec{0, 0, 5};
            if (pose_.seat == HumanPose::Seat::crossed) {
                Vec knee = hips_ + Vec{15 * sign, 9, -4}, ankle = hips_ + Vec{-3 * sign, 13, -5};
                model_.limb({{hip, 6}, {knee, 5.5f}, {ankle, 4}}, look_.robe);
                continue;
            }
            if (pose_.seat == HumanPose::Seat::astride) {
                Vec knee = hips_ + Vec{13 * sign, 8, -6};
                foot = hips_ + Vec{13 * sign, 5 + pose_.feet[side].y, -21};
                model_.limb({{hip, 6}, {knee, 5}, {foot + Vec{0, 0, 3}, 3.8f}}, cloth);
            } else {
                Vec knee = joint(hip, foot, 12.5f, {.15f * sign, 1, 0});
                model_.limb({{hip, 5}, {knee, 4.4f}, {foot, 3.6f}}, cloth);
            }
            model_.limb({{foot + Vec{0, 0, 4}, 3.9f}, {foot, 4}, {foot + Vec{0, -.5f, -1.5f}, 3.6f}}, boot);
            model_.limb({{foot + Vec{0, -1, -2}, 3.4f}, {foot + Vec{0, 5, -2.4f}, 3}}, boot, .8f);
        }
    }

    // The robe below the waist: as wide as the feet are apart, trailing a little behind them.
    void skirt() {
        if (look_.bare) return;
        bool astride = pose_.seat == HumanPose::Seat::astride, crossed = pose_.seat == HumanPose::Seat::crossed;
        float hemHeight = astride ? hips_.z - 15 : crossed ? 2 : look_.female ? 3.5f : look_.armor ? 14 : 8;
        float stride = std::abs(pose_.feet[0].y - pose_.feet[1].y),
              spread = std::abs(pose_.feet[0].x - pose_.feet[1].x);
        float wide = (look_.female ? 14 : 12) + std::max(0.f, spread - 10) * .5f, deep = 11 + stride * .35f;
        Vec hem{(pose_.feet[0].x + pose_.feet[1].x) * .4f, (pose_.feet[0].y + pose_.feet[1].y) * .35f - pose_.sway,
                hemHeight};
        if (astride) wide = 17, deep = 14, hem = {0, 1, hemHeight};
        if (crossed) wide = 19, deep = 16, hem = {0, 4, hemHeight};
        std::vector<Model::Ring> rings;
        rings.push_back(ring({0, 0, 7}, 7.6f, 6.2f, look_.robe));
        rings.push_back(ring({0, 0, 2}, 8.8f, 7.4f, look_.robe));
        Vec top = upper({0, 0, 0});
        for (float part : {.25f, .5f, .72f, .86f, .87f, 1.f}) {
            float flare = std::pow(part, .85f), girth = look_.girth;
            Vec center = mix(top, hem, part);
            center.y += pose_.sway * .4f * std::sin(part * pi);
            rings.push_back({center,
                             {mix(9, wide, flare) * girth, 0, 0},
                             {0, mix(7.8f, deep, flare) * girth, 0},
                             part > .865f ? look_.trim : mix(look_.robe, look_.robe * .86f, part)});
        }
        model_.tube(rings, {look_.female ? 9 : 7, crossed ? .03f : .075f, pose_.sway * .6f + .4f});
        if (crossed) return;
        // The front panel and the ends of the sash.
        Vec knot = upper({0, 7, 5}), low = mix(top, hem, .8f) + Vec{0, deep * .92f, 0};
        if (astride) return;
        model_.limb({{knot, 3.2f}, {mix(knot, low, .55f) + Vec{0, 1.8f, 0}, 4}, {low, 4.4f}}, look_.inner, .25f,
                    {0, 1, .2f});
        for (float sign : {-1.f, 1.f})
            model_.limb({{knot + Vec{sign, 1, 0}, 1.5f},
                         {knot + Vec{sign * 2.5f, 2.5f + pose_.sway * .2f, -7}, 1.5f},
                         {knot + Vec{sign * 3 - pose_.sway * .3f, 3.5f - pose_.sway * .2f, -14}, 1.8f}},
                        look_.sash, .3f, {0, 1, 0});
    }

    void torso() {
        Vec cloth = look_.bare ? look_.skin : look_.robe;
        float shoulders = look_.female ? 8.6f : 10;
        model_.tube({ring({0, 0, 3}, 7.8f, 6.4f, cloth), ring({0, 0, 8}, look_.female ? 6.8f : 7.8f, 6, cloth),
                     ring({0, .8f, 14}, look_.female ? 8 : 9, 6.8f, cloth), ring({0, .3f, 18}, shoulders, 6.4f, cloth),
                     ring({0, 0, 21.5f}, shoulders * .72f, 5, cloth), ring({0, 0, 23.5f}, 4.4f, 4, cloth)});
        model_.limb({{upper({0, 0, 22}), 3.6f}, {upper({0, .6f, 28}), 3.6f}}, look_.skin);
        // The sash, and the collar that crosses over the chest.
        model_.tube({ring({0, 0, 3.6f}, 8.9f, 7.4f, look_.sash), ring({0, 0, 5.5f}, 8.8f, 7.4f, look_.sash),
                     ring({0, 0, 8}, 8.2f, 6.8f, look_.sash)});
        if (look_.bare) return;
        for (float sign : {-1.f, 1.f}) {
            Vec neck = upper({4.6f * sign, -1, 23.8f}), front = upper({3.8f * sign, 5, 20}), meet = upper({.3f, 8, 13}),
                end = upper({-2.2f, 7.9f, 8.5f});
            std::vector<Knot> band = {{neck, 1.9f}, {front, 2.1f}, {meet, 2}};
            if (sign > 0) band.push_back({end, 1.9f});
            model_.limb(band, sign > 0 ? look_.trim : look_.inner, .7f, along({0, 1, 0}));
        }
        if (look_.armor) {
            for (float sign : {-1.f, 1.f}) {
                model_.ball(upper({11.5f * sign, 0, 20}), Vec{5.6f, 6, 4.4f}, look_.trim);
                model_.ball(upper({12.3f * sign, 0, 17.4f}), Vec{5, 5.6f, 3.6f}, mix(look_.trim, look_.robe, .45f));
            }
            model_.ball(upper({0, 6.6f, 14}), Vec{4, 1.8f, 4}, look_.trim);
            model_.ball(upper({0, 8, 14}), Vec{2, 1.2f, 2}, rgb(0x58c9ae));
        }
    }

    Vec hand(int side) const { return upper(pose_.hands[side] + Vec{0, 0, chest}); }

    void arm(int side) {
        float sign = side ? 1.f : -1.f;
        Vec shoulder = upper({(look_.female ? 8.6f : 10) * sign * look_.girth, 0, 19.5f}), palm = hand(side);
        Vec way = palm - shoulder;
        if (way.length() > 21.5f) palm = shoulder + way.unit() * 21.5f;
        Vec elbow = joint(shoulder, palm, 11, along({.7f * sign, -.9f, -.4f}));
        Vec cloth = look_.bare ? look_.skin : look_.robe;
        if (look_.bare || look_.armor) {
            model_.limb({{shoulder, 4.6f}, {elbow, 4}, {mix(elbow, palm, .8f), 3.4f}}, cloth);
            if (look_.armor) model_.limb({{mix(elbow, palm, .25f), 4}, {mix(elbow, palm, .75f), 4.1f}}, look_.trim);
        } else {
            // Wide sleeves that hang from the arm.
            model_.group = 2 + side;
            Vec cuff = mix(elbow, palm, .86f), drop{0, -pose_.sway * .4f, -3};
            model_.limb({{shoulder, 4.8f}, {elbow, 4.8f}, {mix(elbow, cuff, .5f) + drop * .4f, 5.6f}}, cloth);
            Vec out = (cuff - elbow).unit(), across = out.cross({0, 0, 1});
            across = across.length() < .2f ? Vec{1, 0, 0} : across.unit();
            Vec down = across.cross(out).unit();
            if (down.z > 0) down = -down;
            auto sleeve = [&](float part, float wide, float deep, Vec color) {
                return Model::Ring{mix(elbow, cuff, part) + down * (deep - 4.4f), across * wide, down * deep, color};
            };
            model_.tube({sleeve(.1f, 4.6f, 4.8f, cloth), sleeve(.5f, 5, 6.4f, cloth), sleeve(.84f, 5.2f, 8, cloth),
                         sleeve(.85f, 5.3f, 8.1f, look_.trim), sleeve(1, 5.3f, 8.6f, look_.trim),
                         sleeve(1.01f, 4.4f, 7.6f, look_.inner)});
            model_.group = 0;
        }
        model_.ball(palm, 3.1f, look_.skin);
    }

    // From the head's space, whose origin is its middle.
    Vec head(Vec v) const {
        float c = std::cos(pose_.nod), s = std::sin(pose_.nod);
        return upper(Vec{v.x, v.y * c + v.z * s, v.z * c - v.y * s} + Vec{0, 1.5f, headHeight});
    }

    void head() {
        model_.ball(head({0, 0, 0}), Vec{headRadius, 13.6f, 13.6f}, look_.skin);
        for (float sign : {-1.f, 1.f}) model_.ball(head({14.3f * sign, -1, -2}), Vec{2, 2.4f, 3.2f}, look_.skin);
        model_.lined = model_.lit = false;
        // On the face, a little in front of the skin.
        auto on = [&](float x, float z, float wide, float high, Vec color, float before) {
            float deep = std::sqrt(std::max(0.f, 1 - x * x / 210 - z * z / 185)) * 13.6f;
            Vec out = Vec{x / 210, deep / 185, z / 185}.unit(), side = Vec{out.y, -out.x, 0}.unit(),
                up = side.cross(out);
            Vec center = Vec{x, deep, z} + out * before;
            Vec top = head(center);
            auto way = [&](Vec v) { return head(center + v) - top; };
            model_.tube({{top - way(out * .3f), way(side * wide), way(up * high), color},
                         {top + way(out * .1f), way(side * wide), way(up * high), color}});
        };
        const Vec dark = rgb(0x2a1f2b), lid = mix(look_.skin, dark, .75f);
        for (float sign : {-1.f, 1.f}) {
            float x = 5.5f * sign;
            if (pose_.blinks || pose_.fallen > .6f) {
                on(x, -2.6f, 2.6f, .65f, dark, .5f);
            } else {
                on(x, -2.2f, 2.8f, 4, dark, .4f);
                on(x, -3.7f, 1.9f, 1.9f, mix(dark, look_.female ? rgb(0x8a5a78) : rgb(0x5a6a8a), .8f), .6f);
                on(x - 1, -.6f, 1.15f, 1.4f, {1, 1, 1}, .8f);
            }
            on(x + .4f * sign, 2.8f, 2.7f, look_.female ? .55f : .85f, lid, .4f);
            on(x + 3 * sign, -6.2f, 2.5f, 1.4f, mix(look_.skin, rgb(0xf08070), .42f), .25f);
        }
        on(0, -7.4f, 1.5f, .75f, rgb(0xb84a48), .4f);
        if (look_.female) on(0, 5.2f, .9f, 1.3f, rgb(0xc8323c), .4f);
        model_.lined = model_.lit = true;
        if (look_.beard.empty()) return;
        Vec white = look_.hair;
        float length = look_.beard == "long" ? 20 : 9;
        model_.limb({{head({0, 11, -8}), 4.4f},
                     {head({0, 13, -8 - length * .5f}), 3.6f},
                     {head({0, 12 - pose_.sway, -8 - length}), 1}},
                    white, .6f, along({0, 1, 0}));
        for (float sign : {-1.f, 1.f})
            model_.limb({{head({.8f * sign, 14, -5.6f}), 1.1f},
                         {head({5 * sign, 12.6f, -7.4f}), 1.1f},
                         {head({7 * sign, 11.5f, -11}), .5f}},
                        white);
    }

    void hair() {
        if (look_.hairstyle == "bald") return;
        Vec color = look_.hair, light = mix(color, rgb(0x8a86b0), .16f);
        // A shell further back and up than the head: where the two meet is the hairline.
        model_.tube({{head({0, -4, -9}), along({12.2f, 0, 0}), along({0, 9.5f, 0}), color},
                     {head({0, -4.4f, -3}), along({15.2f, 0, 0}), along({0, 12, 0}), color},
                     {head({0, -3.6f, 3}), along({15.8f, 0, 0}), along({0, 13.2f, 0}), color},
                     {head({0, -2.6f, 8}), along({14.6f, 0, 0}), along({0, 13.6f, 0}), light},
                     {head({0, -2, 12.4f}), along({11, 0, 0}), along({0, 11.4f, 0}), light},
                     {head({0, -2, 15}), along({5.6f, 0, 0}), along({0, 6, 0}), color},
                     {head({0, -2, 16}), along({1, 0, 0}), along({0, 1, 0}), color}});
        // Locks over the forehead and beside the face.
        for (float sign : {-1.f, 1.f}) {
            model_.limb({{head({.6f * sign, 9, 12.6f}), 2.2f},
                         {head({5 * sign, 11.5f, 10}), 2.8f},
                         {head({10 * sign, 9.6f, 5.4f}), 2.2f},
                         {head({13 * sign, 6.5f, 0}), .8f}},
                        color, .5f, along({0, 1, .4f}));
            float low = look_.female ? -17.f : -10.f;
            model_.limb({{head({13 * sign, 4.5f, 3}), 2.2f},
                         {head({14 * sign, 4.5f, -6}), 2},
                         {head({12.6f * sign, 5 - pose_.sway * .3f, low}), .8f}},
                        color, .6f, along({0, 1, 0}));
        }
        if ((look_.hairstyle == "knot" || look_.hairstyle == "tail") && (look_.hat.empty() || look_.hat == "scarf")) {
            model_.ball(head({0, -2.5f, 18}), Vec{4.6f, 4.6f, 4.4f}, color);
            model_.limb({{head({-6.5f, -2.5f, 17}), .9f}, {head({6.5f, -2.5f, 17}), .9f}}, look_.trim);
            model_.ball(head({0, -2.5f, 15.6f}), Vec{3.9f, 3.9f, 1.5f}, look_.trim);
        }
        if (look_.hairstyle == "buns") {
            for (float sign : {-1.f, 1.f}) {
                model_.ball(head({9.5f * sign, -2, 14.5f}), 5.4f, color);
                model_.ball(head({7.6f * sign, -1.5f, 11.4f}), Vec{3.6f, 3.6f, 1.6f}, look_.sash);
                model_.limb({{head({11 * sign, -1, 10}), 1},
                             {head({15 * sign, -2 - pose_.sway * .5f, 2}), 1.1f},
                             {head({15.5f * sign, -3 - pose_.sway, -5}), .9f}},
                            look_.sash, .5f);
            }
        }
        if (look_.hairstyle == "long") {
            model_.ball(head({0, -5, 16}), Vec{6, 5, 4.5f}, color);
            for (float sign : {-1.f, 1.f}) {
                Vec flower = head({9 * sign, 5, 12.5f});
                for (int i = 0; i < 5 && sign > 0; ++i) {
                    float a = 2 * pi * float(i) / 5;
                    model_.ball(flower + along({std::cos(a) * 2.1f, .5f, std::sin(a) * 2.1f}), 1.6f, rgb(0xf49ab0));
                }
                if (sign > 0) model_.ball(flower + along({0, 1.4f, 0}), 1.1f, rgb(0xffe08a));
            }
            model_.limb({{head({-8, -5, 15}), .8f}, {head({8, -5, 18}), .8f}, {head({11, -5, 16}), 1.2f}}, look_.trim);
        }
        if (look_.hairstyle != "buns") {
            float length = look_.female ? 36 : look_.hairstyle == "tail" ? 26 : 12;
            float back = pose_.sway;
            Vec top = look_.hairstyle == "tail" ? head({0, -9, 14}) : head({0, -9, 0});
            Vec low = upper({0, -11 - back * 1.6f, headHeight - length});
            model_.limb({{top, 6},
                         {mix(top, low, .4f) + Vec{0, -3 - back * .3f, 0}, 8.5f},
                         {mix(top, low, .75f) + Vec{0, -2, 0}, 7.4f},
                         {low, 2.4f}},
                        color, light, .42f, along({0, 1, 0}));
        }
    }

    void hat() {
        if (look_.hat == "straw") {
            Vec straw = rgb(0xdcb56a), edge = rgb(0xa87c3c);
            model_.tube({{head({0, 0, 8}), along({23, 0, 0}), along({0, 22, 0}), edge},
                         {head({0, 0, 9.2f}), along({23, 0, 0}), along({0, 22, 0}), straw},
                         {head({0, -.5f, 15}), along({13, 0, 0}), along({0, 12.5f, 0}), straw},
                         {head({0, -1, 20.9f}), along({4, 0, 0}), along({0, 4, 0}), straw},
                         {head({0, -1, 24}), along({.5f, 0, 0}), along({0, .5f, 0}), edge}},
                        {24, .015f, 0});
        } else if (look_.hat == "crown") {
            model_.tube({{head({0, -1, 12}), along({7.5f, 0, 0}), along({0, 7, 0}), look_.trim},
                         {head({0, -1, 15}), along({8.2f, 0, 0}), along({0, 7.6f, 0}), look_.trim},
                         {head({0, -1, 20}), along({6, 0, 0}), along({0, 5.4f, 0}), look_.trim}},
                        {5, .22f, pi / 2});
            model_.ball(head({0, 7, 15.5f}), 2, rgb(0xd0403c));
        } else if (look_.hat == "scarf") {
            model_.tube({{head({0, -1, 5}), along({16.4f, 0, 0}), along({0, 15, 0}), look_.sash},
                         {head({0, -1, 9}), along({15.2f, 0, 0}), along({0, 14.8f, 0}), look_.sash}});
            model_.limb({{head({0, -15, 6}), 2.4f},
                         {head({3, -19 - pose_.sway, 0}), 2.2f},
                         {head({4, -20 - pose_.sway * 2, -8}), 1.6f}},
                        look_.sash, .4f);
        } else if (look_.hat == "scholar") {
            Vec cloth = look_.robe * .7f;
            model_.tube({{head({0, -2, 9}), along({12, 0, 0}), along({0, 11.5f, 0}), cloth},
                         {head({0, -2, 13}), along({11.6f, 0, 0}), along({0, 11, 0}), cloth},
                         {head({0, -3, 21}), along({9.5f, 0, 0}), along({0, 7, 0}), cloth}});
            for (float sign : {-1.f, 1.f})
                model_.limb({{head({8 * sign, -9, 13}), 1.4f},
                             {head({18 * sign, -10, 12}), 2.6f},
                             {head({25 * sign, -11, 9}), 2}},
                            cloth, .4f);
        }
    }

    void cape() {
        Vec dark = look_.sash * .85f;
        auto row = [&](float part, float wide) {
            Vec center = mix(upper({0, -7, 20}), Vec{0, -13 - pose_.sway * 1.8f, 9 + pose_.lift}, part);
            center.y -= std::sin(part * pi) * 2;
            return Model::Ring{
                center, along({wide, 0, 0}), {0, 1.6f, 0}, part > .9f ? look_.trim : mix(look_.sash, dark, part)};
        };
        model_.tube({row(0, 9), row(.3f, 11), row(.6f, 12.5f), row(.9f, 14), row(.91f, 14), row(1, 14.5f)},
                    {5, .05f, pose_.sway});
    }

    Model& model_;
    const HumanLook& look_;
    const HumanPose& pose_;
    Vec hips_;
};

void Builder::weapon() {
    if (look_.weapon.empty()) return;
    Vec palm = hand(1), way = along(pose_.weapon.unit()), side = way.cross(along({0, 1, 0})).unit();
    auto at = [&](float distance, float aside = 0) { return palm + way * distance + side * aside; };
    Vec gold = look_.trim, wood = rgb(0x7a4a32);
    if (look_.weapon == "sword" || look_.weapon == "blade") {
        bool broad = look_.weapon == "blade";
        float wide = broad ? 3.6f : 2, length = broad ? 37 : 42;
        model_.limb({{at(-7), 1.3f}, {at(4), 1.3f}}, rgb(0x5a3350));
        model_.ball(at(-8), 1.9f, gold);
        model_.limb({{at(4, -4.6f), 1.4f}, {at(5, 0), 1.9f}, {at(4, 4.6f), 1.4f}}, gold);
        model_.limb({{at(6), wide},
                     {at(length * .55f), wide * 1.1f},
                     {at(length * .85f), wide * (broad ? 1.5f : .95f)},
                     {at(length), .4f}},
                    look_.steel, mix(look_.steel, {1, 1, 1}, .5f), .35f, along({0, 1, 0}));
        model_.limb({{at(-8), .7f},
                     {at(-10) + Vec{0, -1 - pose_.sway * .4f, -5}, .9f},
                     {at(-10) + Vec{0, -2 - pose_.sway, -11}, 1.5f}},
                    look_.sash);
    } else if (look_.weapon == "fan") {
        for (int i = -3; i <= 3; ++i) {
            float a = float(i) * .27f;
            Vec end = palm + way * (22 * std::cos(a)) + side * (22 * std::sin(a));
            model_.limb({{at(1), .8f}, {mix(palm, end, .55f), 2.4f}, {end, 3.4f}}, i % 2 ? look_.inner : look_.steel,
                        look_.steel, .22f, along({0, 1, 0}));
        }
        model_.limb({{at(-4), 1.2f}, {at(8), 1.3f}}, gold);
    } else if (look_.weapon == "staff" || look_.weapon == "lotus") {
        model_.limb({{at(-22), 1.4f}, {at(22), 1.5f}}, wood);
        if (look_.weapon == "staff") {
            model_.limb({{at(22), 1.8f}, {at(27, 5), 2}, {at(33, 3), 1.8f}, {at(33, -3), 1.4f}, {at(29, -3), 1}}, wood);
            model_.ball(at(29, 1), 2.2f, look_.steel);
        } else {
            for (int i = 0; i < 6; ++i) {
                float a = 2 * pi * float(i) / 6;
                Vec out = side * std::cos(a) + way.cross(side) * std::sin(a);
                model_.limb({{at(22), 1.2f}, {at(27) + out * 5, 3}, {at(33) + out * 4, .6f}}, look_.steel,
                            mix(look_.steel, rgb(0xf07898), .7f), .5f, out);
            }
            model_.ball(at(28), 2.6f, rgb(0xffe08a));
        }
    } else if (look_.weapon == "hammer") {
        model_.limb({{at(-6), 1.4f}, {at(17), 1.5f}}, wood);
        model_.limb({{at(18, -6), 4}, {at(18, 6), 4}}, rgb(0x6a7078));
    } else if (look_.weapon == "basket") {
        Vec low = palm + Vec{0, 1, -9};
        model_.tube({{low + Vec{0, 0, -4}, {5, 0, 0}, {0, 4, 0}, rgb(0xb98346)},
                     {low + Vec{0, 0, 3}, {7, 0, 0}, {0, 6, 0}, rgb(0xd4a35c)}},
                    {12, .04f, 0});
        for (int i = 0; i < 5; ++i)
            model_.ball(low + Vec{float(i % 3 - 1) * 3.6f, float(i / 3) * 3 - 1, 4}, 2.5f,
                        i % 2 ? rgb(0x74b04e) : rgb(0xe88aa0));
        model_.limb({{low + Vec{-6, 0, 3}, .8f}, {palm, .9f}, {low + Vec{6, 0, 3}, .8f}}, rgb(0x8a5a30));
    }
}

}  // namespace

void addHuman(Model& model, const HumanLook& look, const HumanPose& pose) { Builder(model, look, pose).build(); }

void addWeapon(Model& model, const HumanLook& look, const HumanPose& pose) { Builder(model, look, pose).weapon(); }

}  // namespace drawing
