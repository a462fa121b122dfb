/*
 * Builds a head in a shared model: skull and painted face first, then beard and hair, and the hat
 * last. Names in the look choose the pieces, and hair and hat depend on each other, since some
 * hats leave out the fringe or the topknot. Points that are fixed to the head go through at() and
 * loose ends through hanging(), so tips trail behind the movement. Paint and group are set on the
 * model just before the shapes they are meant for, and the group is put back to 0 afterwards.
 */
#include "HeadParts.h"

namespace drawing {

namespace {

// Hair shines in a band that runs round the head.
Vec shine(const Vec& own, const Vec& color) {
    // The band lies around height 4.6 and waves nine times round the head. Nine is a whole number,
    // so the wave meets itself at the back, where atan2 jumps from pi to -pi. Straight ahead the
    // wave is 0: height 5 is .4 away and shines, height 7 is 2.4 away and does not.
    float wave = std::sin(std::atan2(own.x, own.y) * 9) * 1.1f, away = std::abs(own.z - 4.6f - wave);
    return away < 1.5f ? mix(color, {.93f, .92f, 1}, .2f) : color;
}

class Head : private HeadParts {
public:
    using HeadParts::HeadParts;

    void build() {
        skull();
        if (!look_.beard.empty()) beard();
        // Bald skips the shell, the fringe and the style together. An unknown style still gets
        // shell and fringe, with nothing added on top.
        if (look_.hairstyle != "bald") hair();
    }

private:
    void skull() {
        std::vector<Ring> rings;
        constexpr int steps = 14;
        // Fifteen rings from the bottom pole to the top one, with i = 7 at the widest place. The
        // lower limit on `wide` keeps the end rings from shrinking to nothing or turning negative
        // through rounding.
        for (int i = 0; i <= steps; ++i) {
            float angle = pi * (float(i) / steps - .5f), high = std::sin(angle), wide = std::max(.01f, std::cos(angle));
            // Full cheeks.
            float cheek = 1 + .05f * std::exp(-(high + .4f) * (high + .4f) * 9);
            // The swell is the full 5% at high = -.4, a little below the middle, and about 1.2% at
            // the middle itself, where the half width is then 14.7.
            rings.push_back(ring({0, 0, high * Bones::skull}, 14.5f * wide * cheek, 13.6f * wide * cheek, look_.skin));
        }
        model_.group = 9;
        // Someone who has fallen more than .6 of the way shows the face for `gone`, whatever mood
        // the pose asks for.
        model_.paintNext(paintFace(look_, pose_.fallen > .6f ? Mood::gone : pose_.mood));
        model_.tube(rings);
        for (float side : {-1.f, 1.f}) ball({14.4f * side, -1, -2.4f}, {2, 2.4f, 3.2f}, look_.skin);
        // Size and tint go by different limits. A nose of 0 is drawn at .62 with a faint tint of
        // .12; a nose of .3 is drawn just as small but takes the stronger tint of .3.
        const float nose = std::max(.62f, look_.face.nose);
        ball({0, 13.5f, -4.5f}, Vec{1.5f, 1.5f, 1.4f} * nose,
             mix(look_.skin, rgb(0xe8785c), look_.face.nose > 0 ? .3f : .12f));
        model_.group = 0;
    }

    void beard() {
        const Vec color = look_.hair, tip = mix(color, {1, 1, 1}, .2f);
        // The moustache goes with all names but these three, so "long" and "whiskers" have one.
        // Whiskers keep their tips high, at -6.5 instead of -13, and end there.
        if (look_.beard != "full" && look_.beard != "goatee" && look_.beard != "short")
            for (float side : {-1.f, 1.f})
                limb({{at({.8f * side, 14, -6.4f}), 1.1f},
                      {at({5 * side, 12.9f, -7.6f}), 1.2f},
                      {hanging({8 * side, 12, look_.beard == "whiskers" ? -6.5f : -13}, .3f), .5f}},
                     color);
        if (look_.beard == "whiskers") return;
        if (look_.beard == "full") {
            model_.group = 7;
            for (int i = -3; i <= 3; ++i) {
                // Strands start on a curve that follows the chin: 12.6 forward in the middle and
                // about 8.1 at x = 10.8. The root needs x * x below 200, so a fourth strand on
                // each side, at x = 14.4, would take the root of a negative number.
                float x = float(i) * 3.6f, deep = std::sqrt(1 - x * x / 200) * 12.6f;
                // The middle strand reaches down to -18.5 and the outer ones to -13.1, which
                // rounds the beard off.
                limb({{at({x, deep, -9.5f + std::abs(x) * .45f}), 2.6f},
                      {at({x * 1.02f, deep + 1.6f, -12}), 3},
                      {hanging({x * .8f, deep, -18.5f + std::abs(x) * .5f}, .3f), .7f}},
                     color, tip, .7f, {0, 1, 0});
            }
            model_.group = 0;
            return;
        }
        // Names not listed here come out as a short beard: 8 long and 4.6 wide.
        float length = look_.beard == "long"     ? 21.f
                       : look_.beard == "goatee" ? 7.f
                                                 : 8.f,
              wide = look_.beard == "goatee" ? 2.2f : 4.6f;
        limb({{at({0, 11.6f, -9.6f}), wide},
              {hanging({0, 13.2f, -9.6f - length * .5f}, .3f), wide * .85f},
              {hanging({0, 12, -9.6f - length}, 1), .8f}},
             color, tip, .6f, {0, 1, 0});
    }

    void hair() {
        const Vec color = look_.hair, light = mix(color, rgb(0x8a86b0), .14f);
        const bool wreath = look_.hairstyle == "wreath";
        model_.group = 8;
        // A wreath has no shell, fringe or style, so it leaves before them and has to put the
        // group back itself.
        if (wreath) {
            // Round the bald top.
            for (int i = 0; i < 9; ++i) {
                // The turn runs from -.12 pi to 1.12 pi, a little more than half a circle round
                // the back. The middle ball lies at y -12.5 and the two ends come forward to about
                // 1.9, beside the ears.
                float turn = pi * (float(i) / 8 * 1.24f - .12f);
                ball({std::cos(turn) * 14, -2 - std::sin(turn) * 10.5f, -1 + float(i % 2) * 1.6f}, {4, 4, 4.6f}, color);
            }
            model_.group = 0;
            return;
        }
        // A shell further back and up than the head: where the two meet is the hairline.
        model_.paintNext(shine);
        model_.tube({ring({0, -4, -9}, 12.2f, 9.5f, color), ring({0, -4.4f, -3}, 15.2f, 12, color),
                     ring({0, -3.6f, 3}, 15.9f, 13.3f, color), ring({0, -2.6f, 8}, 14.8f, 13.8f, light),
                     ring({0, -2, 12.4f}, 11.2f, 11.6f, light), ring({0, -2, 15.2f}, 5.8f, 6.2f, color),
                     ring({0, -2, 16.2f}, 1, 1, color)});
        // The parted and full locks start close to the surface of the helmet's dome and would poke
        // through it. The strands before the ears are part of fringe() and go too.
        if (look_.hat != "helmet") fringe(color);
        model_.group = 0;
        style(color, light);
    }

    // The root gets .8 of the radius and the last knot a fixed .6, so each lock ends in a point.
    // Four places with radius 2.9 give 2.32, 2.9, 2.9 and .6, before limb() scales them to the
    // head. The size is read before the knot is pushed, hence the + 1.
    void lock(std::initializer_list<Vec> path, float radius, Vec color) const {
        std::vector<Knot> knots;
        for (const Vec& place : path)
            knots.push_back({at(place), knots.size() + 1 == path.size() ? .6f : radius * (knots.empty() ? .8f : 1)});
        limb(knots, color, .5f, {0, 1, .4f});
    }

    void fringe(Vec color) {
        for (float side : {-1.f, 1.f}) {
            // A name that matches none of these adds no locks over the brow but still gets the
            // side strands below; "none" alone stops those.
            if (look_.fringe == "parted") {
                lock({{.6f * side, 9.4f, 12.8f}, {5.4f * side, 12, 10}, {11 * side, 8.4f, 6}, {14 * side, 3, 1.5f}},
                     2.9f, color);
            } else if (look_.fringe == "full") {
                lock({{2 * side, 8.5f, 13.5f}, {2.6f * side, 13, 9.4f}, {2.2f * side, 13.9f, 4.8f}}, 3.2f, color);
                lock({{5 * side, 7.5f, 13}, {7.4f * side, 11.4f, 8.4f}, {7.4f * side, 12.2f, 4}}, 3.3f, color);
                lock({{8 * side, 5, 12}, {12 * side, 6.4f, 7}, {13 * side, 5.6f, 1.5f}}, 3, color);
            } else if (look_.fringe == "swept" && side > 0) {
                // The swept lock crosses from right to left, so it is drawn once, on the positive
                // side.
                lock({{8, 7, 12.5f}, {5, 12.4f, 10.4f}, {-3, 14, 7.5f}, {-10.5f, 10.6f, 2}}, 3.4f, color);
                lock({{9, 6.5f, 12}, {11.4f, 8, 7}, {14, 4, 1}}, 2.8f, color);
            }
            if (look_.fringe == "none") continue;
            float low = look_.female ? -17.f : -9.f;
            limb({{at({13.4f * side, 1.6f, 3}), 2.2f},
                  {at({14.8f * side, 1.8f, -6}), 2},
                  {hanging({13.4f * side, 2.4f, low}, .35f), .7f}},
                 color, .6f, {0, 1, 0});
        }
    }

    // Hair that falls over the back, down to `low` in the head's space.
    void fall(Vec top, float low, float wide, Vec color, Vec light) const {
        // The end is placed in the space of the upper body, not the head, so that it stays on the
        // back when the head turns. Adding 39 changes the height over: a `low` of -36 ends at 3.
        // Sway carries the end back and a little up, by 3.2 and 1 for a sway of 2.
        Vec end = bones_.upper({0, -11, 39 + low}) + Vec{-pose_.drift * 1.5f, -pose_.sway * 1.6f, pose_.sway * .5f};
        Vec from = at(top);
        // The strand is widest at its second knot. Both middle knots are pushed backwards, so that
        // the hair bows out instead of running straight through the shoulders.
        limb({{from, wide * .7f},
              {mix(from, end, .4f) + Vec{0, -3 - pose_.sway * .3f, 0}, wide},
              {mix(from, end, .75f) + Vec{0, -2, 0}, wide * .88f},
              {end, wide * .26f}},
             color, light, .42f, {0, 1, 0});
    }

    void style(Vec color, Vec light) {
        const std::string& style = look_.hairstyle;
        // These hats leave the crown free. Under others the topknot and its pin are left out,
        // while the tail or the falling hair below is still drawn.
        const bool open = look_.hat.empty() || look_.hat == "scarf" || look_.hat == "band";
        if (style == "knot" || style == "tail") {
            if (open) {
                ball({0, -2.5f, 18.4f}, {4.8f, 4.8f, 4.6f}, color);
                limb({{at({-7, -2.5f, 17.4f}), .9f}, {at({7, -2.5f, 17.4f}), .9f}}, look_.trim);
                ball({0, -2.5f, 15.8f}, {4, 4, 1.6f}, look_.trim);
            }
            if (style == "tail") {
                limb({{at({0, -6, 17}), 4},
                      {hanging({0, -15, 16}, .4f), 5},
                      {hanging({0, -19, 4}, 1), 5.4f},
                      {hanging({0, -17, -12}, 2), .9f}},
                     color, light, .7f, {0, 1, 0});
                return;
            }
            fall({0, -9, 0}, look_.female ? -36 : -13, 8, color, light);
        } else if (style == "long") {
            ball({0, -5, 16.4f}, {6, 5, 4.6f}, color);
            flower({9.5f, 5, 12.6f});
            limb({{at({-8, -5, 15}), .8f}, {at({8, -5, 18}), .8f}, {at({11, -5, 16}), 1.2f}}, look_.trim);
            fall({0, -9, 0}, -36, 9, color, light);
        } else if (style == "buns") {
            for (float side : {-1.f, 1.f}) {
                ball({9.8f * side, -2, 14.5f}, {5.8f, 5.8f, 5.6f}, color);
                ball({7.8f * side, -1.5f, 11.4f}, {3.8f, 3.8f, 1.7f}, look_.sash);
                limb({{at({11 * side, -1, 10}), 1},
                      {hanging({15.4f * side, -2, 2}, .5f), 1.2f},
                      {hanging({16 * side, -3, -6}, 1.2f), 1}},
                     look_.sash, .5f);
            }
        } else if (style == "braid") {
            // These places are already in the model's space, so the beads use model_.ball
            // directly; ball() would place them a second time. It also means the head's size has
            // to be multiplied in by hand.
            std::vector<Vec> path = {at({8, -9, -5}), hanging({14, -1, -12}, .3f), hanging({12, 7, -19}, .6f),
                                     hanging({11, 8.5f, -27}, 1)};
            for (int i = 0; i < 10; ++i) {
                float part = float(i) / 3;
                // Ten beads are spread over three stretches. Bead 5 has part 1.67 and lies two
                // thirds along the second. Bead 9 has part 3, and without the limit of 2 it would
                // read path[4], past the end.
                size_t first = std::min(size_t(part), size_t(2));
                Vec place = mix(path[first], path[first + 1], part - float(first));
                model_.ball(place, (3.4f - float(i) * .1f) * look_.head, i % 2 ? color : light);
            }
            model_.ball(path[3] + Vec{0, 0, 1}, 2.2f, look_.sash);
            limb({{path[3], 1.6f}, {path[3] + Vec{0, 0, -5}, .8f}}, color);
        } else if (style == "loops") {
            for (float side : {-1.f, 1.f}) {
                std::vector<Knot> loop;
                for (int i = 0; i <= 12; ++i) {
                    // The turn starts at the bottom of the loop, and the thirteenth knot falls on
                    // the first again, which closes it.
                    float turn = 2 * pi * (float(i) / 12 - .25f);
                    loop.push_back({at({side * (8 - std::cos(turn) * 5), -3, 20 + std::sin(turn) * 6.6f}), 2.1f});
                }
                limb(loop, color, light);
            }
            flower({0, 8, 14.6f});
            fall({0, -9, 0}, -40, 9, color, light);
        } else if (style == "tufts") {
            for (float side : {-1.f, 1.f}) {
                limb({{at({8 * side, -2, 13}), 2.4f},
                      {at({11 * side, -2, 19}), 3.6f},
                      {at({13.5f * side, -3, 25}), .8f}},
                     color);
                ball({8.4f * side, -2, 13.6f}, {3, 3, 1.5f}, look_.sash);
            }
        } else if (style == "wild") {
            for (int i = 0; i < 13; ++i) {
                // Steps of 2.4 radians, close to the golden angle, scatter the tufts without
                // visible rows, while they climb and draw in towards the top.
                float turn = 2.4f * float(i), high = float(i) / 12;
                Vec out{std::cos(turn) * (1.1f - high * .8f), std::sin(turn) * (1.1f - high * .8f) - .3f,
                        high * 1.1f - .2f};
                // Tufts that would stand before the face are dropped. For i = 3, y is about .41
                // and z about .08, so it goes; high ones may point forward.
                if (out.y > .35f && out.z < .6f) continue;
                limb({{at(out * 11), 6}, {at(out * 16), 4.4f}, {hanging(out * 20 + Vec{0, 0, -2}, .4f), .6f}}, color,
                     light, .7f);
            }
        }
    }

    // Petals are offset with way(), so the flower keeps facing the way the head does. They lie 72
    // degrees apart, with the heart 1 further out.
    void flower(Vec place) const {
        Vec middle = at(place);
        for (int i = 0; i < 5; ++i) {
            float turn = 2 * pi * float(i) / 5;
            model_.ball(middle + way({std::cos(turn) * 2.3f, .5f, std::sin(turn) * 2.3f}), 1.7f, rgb(0xf49ab0));
        }
        model_.ball(middle + way({0, 1.5f, 0}), 1.2f, rgb(0xffe08a));
    }
};

}  // namespace

// Both builders keep references to these arguments and are gone once build() returns, so nothing
// has to outlive the call.
void addHead(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones) {
    Head(model, look, pose, bones).build();
    addHat(model, look, pose, bones);
}

}  // namespace drawing
