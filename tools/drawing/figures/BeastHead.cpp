/*
 * Adds the neck, the head and what is worn on them to a model, starting from the point on the body
 * where the neck begins. The middle of the head is worked out once, from neck length, head size
 * and pose. Skull, muzzle, ears and crown are then given in units of the head's half width and
 * brought into the model's space by two small helpers, so they turn and nod together. Eyes and
 * markings are paint on the skull, chosen by look and mood. Neck to ears form one outline group;
 * antlers, crown and bell follow outside it.
 */
#include <algorithm>

#include "Beast.h"
#include "Marks.h"

namespace drawing {

namespace {

const Vec ink = rgb(0x2a1d28), white = rgb(0xfffaf2);

// Keeps references to model, look and pose, which need to last only for the one build() call in
// addBeastHead. The snout's length is divided by `size_`, so a head of 0 is not allowed.
class Head {
public:
    Head(Model& model, const BeastLook& look, const BeastPose& pose, Vec root)
        : model_(model), look_(look), pose_(pose), root_(root), size_(look.head) {
        // With neck 8 and head 12 the middle lies 10.2 ahead of the root and 12.6 above it.
        // pose.head shifts the middle alone, so the neck stretches between a root that is fixed to
        // the body and a head that moves.
        middle_ = root + Vec{0, look.neck * .45f + size_ * .55f, look.neck * .95f + size_ * .42f} + pose.head;
    }

    void build() {
        // The same number as the trunk's, which lets the neck grow out of the body without a line.
        model_.group = 1;
        neck();
        skull();
        muzzle();
        for (float side : {-1.f, 1.f}) ear(side);
        model_.group = 0;
        if (look_.horned)
            for (float side : {-1.f, 1.f}) antler(side);
        if (look_.crown) crown();
        if (look_.bell) bell();
    }

private:
    // In the head's own space, in parts of its half width.
    Vec way(Vec v) const {
        // Scales, turns by the glance, then nods; the order matters. A positive nod lowers the
        // nose, as forward {0, 1, 0} becomes {0, c, -s}. This is for directions and offsets; at()
        // adds the middle and is for places.
        v = turned(v * size_, pose_.glance);
        float c = std::cos(pose_.nod), s = std::sin(pose_.nod);
        return {v.x, v.y * c + v.z * s, v.z * c - v.y * s};
    }
    Vec at(Vec v) const { return middle_ + way(v); }

    void neck() {
        float chest = look_.girth * look_.chest;
        // Halfway up, the neck follows the girth but is at least half the head's size: girth 11
        // and head 12 give max(6, 6.8). Necks longer than 15 take .4 of the girth instead of .62
        // and stay slender.
        model_.limb({{root_ + Vec{0, -3, 0}, chest * .76f},
                     {mix(root_, middle_, .55f), std::max(size_ * .5f, look_.girth * (look_.neck > 15 ? .4f : .62f))},
                     {middle_, size_ * .62f}},
                    look_.fur);
        if (look_.maned)
            for (int i = 0; i < 9; ++i) {
                // Nine tufts behind the neck, from the root (i = 0) to the middle of the head (i =
                // 8). i % 3 - 1 gives -1, 0 and 1 in turn, so neighbours fall to different sides.
                Vec from = mix(root_, middle_, float(i) / 8) + Vec{0, -look_.girth * .35f - 1, 5};
                model_.limb({{from, 3},
                             {from + Vec{float(i % 3 - 1) * 3, -5, -2 - pose_.wag}, 2.4f},
                             {from + Vec{float(i % 3 - 1) * 4, -9, -7}, .6f}},
                            look_.belly);
            }
        if (!look_.ruff) return;
        // Fur that stands off round the neck, longer where it falls on the chest.
        Vec collar = mix(root_, middle_, .45f);
        for (int i = 0; i < 13; ++i) {
            float turn = 2 * pi * float(i) / 13;
            Vec out{std::sin(turn), -.35f, std::cos(turn)};
            // Of the 13 tufts the six lowest, i = 4 to 9, have out.z below -.3. They start farther
            // out, at 1.02 head sizes instead of .82, and reach .55 beyond that instead of .42.
            float far = size_ * (.82f + (out.z < -.3f ? .2f : 0)), long_ = size_ * (out.z < -.3f ? .55f : .42f);
            model_.limb({{collar + out * far * .5f, size_ * .42f},
                         {collar + out * far, size_ * .34f},
                         {collar + out * (far + long_) + Vec{0, -2, -1}, .6f}},
                        out.z < .2f ? look_.belly : mix(look_.fur, look_.dark, .45f));
        }
    }

    // Lists the marks from the bottom up: coat, eyes, scar. The order counts, as the iris has to
    // lie over the ink, the pupil over the iris and the light over the pupil.
    Marks face() const {
        Marks marks;
        const bool panda = look_.coat == "patched", fierce = look_.eyes == "fierce", sly = look_.eyes == "sly";
        if (!panda) {
            // Light cheeks and a light line over the eyes.
            marks.both({9, -6.5f, 7.5f, 6, look_.belly, 0, .25f});
            marks.both({6, 6.2f, 2.6f, 1.3f, mix(look_.fur, look_.belly, .7f), 0, .2f});
        }
        if (look_.coat == "saddled") marks.put({0, 11, 5, 8, mix(look_.fur, look_.dark, .6f)});
        if (look_.coat == "striped") {
            for (float high : {5.6f, 8.2f, 10.8f})
                marks.put({0, high, 4.2f - std::abs(high - 8.2f) * .3f, .75f, look_.dark});
            marks.put({0, 8.2f, .85f, 3.2f, look_.dark});
            for (float low : {-2.f, -6.f}) marks.both({15, low, 4, 1, look_.dark, 0, .2f});
            marks.both({11.5f, 7, 3.4f, .9f, look_.dark, 0, -.5f});
        }
        if (look_.coat == "spotted")
            for (Vec spot : {Vec{0, 8, 0}, {4, 9.4f, 0}, {8, 7.8f, 0}, {2.4f, 11.4f, 0}, {12, 3, 0}})
                marks.both({spot.x, spot.y, 1.2f, 1.1f, look_.dark});
        if (panda) marks.both({6.6f, .6f, 4.6f, 5.6f, look_.dark, 0, -.4f});

        const float x = 6.8f, z = 1.4f;
        // A patched face has its closed eyes on the dark patches just added, where ink would not
        // show, so their line is light.
        const Vec line = panda ? rgb(0xfaf6ec) : ink;
        // The three moods with closed or crossed eyes return at once, so that neither the open
        // eyes nor the scar are painted over them.
        switch (pose_.mood) {
            case Mood::blinking:
                marks.both({x, z, 3.2f, .95f, line, .1f});
                return marks;
            case Mood::hurt:
                // Two bars slanted opposite ways, one above the other, make a squeezed eye; for
                // `gone` they share one centre and make a cross.
                marks.both({x, z + 1.3f, 3.2f, .95f, line, 0, .5f});
                marks.both({x, z - 1.3f, 3.2f, .95f, line, 0, -.5f});
                return marks;
            case Mood::gone:
                marks.both({x, z, 3.4f, 1, line, 0, 1});
                marks.both({x, z, 3.4f, 1, line, 0, -1});
                return marks;
            default:
                break;
        }
        // A fierce mood makes cute eyes glare as well, while sly ones keep their narrower shape.
        // The heavy brow, 1.6 against 1, is kept for a look that is fierce by itself.
        if (fierce || sly || pose_.mood == Mood::fierce) {
            const float high = sly ? 2.1f : 3, tilt = sly ? .35f : .3f;
            marks.both({x, z, 4.2f, high + .8f, ink, 0, tilt});
            marks.both({x, z, 3.4f, high, look_.iris, 0, tilt});
            marks.both({x - .2f, z - .1f, sly ? .8f : 1.1f, high, ink, 0, 0});
            marks.both({x + 1, z + .9f, .8f, .7f, white});
            marks.both({x - .2f, z + high + .8f, 4.8f, fierce ? 1.6f : 1, look_.dark, 0, tilt + .1f});
        } else {
            marks.both({x, z, 3.1f, 4.1f, panda ? rgb(0x120c14) : ink});
            marks.both({x, z - 1.7f, 2.1f, 1.8f, mix(look_.iris, ink, .35f), 0, 0, .9f, true});
            // Placed one by one because the light falls from the same side on both eyes: the spots
            // lie at 7.8 and -5.8, where mirroring would give -7.8.
            for (float side : {-1.f, 1.f}) marks.put({x * side + 1, z + 1.6f, 1.1f, 1.4f, white});
        }
        if (look_.scar) {
            marks.on(1, {x + .6f, z, .8f, 8, rgb(0xd87a70), 0, .25f});
            marks.on(1, {x + 2, z - 4.4f, 2, .6f, rgb(0xd87a70)});
        }
        return marks;
    }

    void skull() {
        std::vector<Model::Ring> rings;
        constexpr int steps = 14;
        for (int i = 0; i <= steps; ++i) {
            // Rings from pole to pole, -90 to 90 degrees. At the poles the cosine is about 0 and
            // may round to just below it, so .01 keeps a ring that still has a size and a
            // direction.
            float angle = pi * (float(i) / steps - .5f), high = std::sin(angle), wide = std::max(.01f, std::cos(angle));
            // Up to 10% wider around high = -.35, a little below the middle, which makes the
            // cheeks.
            float cheek = 1 + .1f * std::exp(-(high + .35f) * (high + .35f) * 8);
            rings.push_back({at({0, 0, high * .88f}), way({wide * cheek, 0, 0}), way({0, wide * .92f, 0}), look_.fur});
        }
        model_.paintNext(face().on(size_));
        model_.tube(rings);
        if (look_.coat == "patched" || look_.neck > 15) return;
        // Tufts at the cheeks.
        for (float side : {-1.f, 1.f})
            for (float low : {-.2f, -.5f})
                model_.limb({{at({side * .78f, 0, low}), size_ * .3f},
                             {at({side * (1.3f + low * .2f), -.12f, low - .22f}), .5f}},
                            mix(look_.fur, look_.belly, .75f), .6f, {0, 1, 0});
    }

    void muzzle() {
        // at() multiplies by the size again, so the snout is a length in model units however big
        // the head is: 6 on a head of 12 gives .5, and the nose lies 1.22 half widths ahead of the
        // middle.
        const float out = look_.snout / size_, open = pose_.jaw;
        const Vec color = mix(look_.fur, look_.belly, .85f);
        const Vec nose = at({0, .72f + out, -.26f + open * .1f});
        // Up to .15 the jaw counts as shut and there is no lower half. At .5 the chin is at -.63,
        // while the nose has risen from -.26 to -.21.
        if (open > .15f) {
            Vec tip = at({0, .6f + out * .7f, -.42f - open * .42f});
            model_.limb({{at({0, .45f, -.5f}), size_ * .4f}, {tip, size_ * .26f}}, color);
            // The inside of the mouth gets no outline. The switch belongs to the model, so it must
            // be turned on again or whatever is added later would lose its lines too.
            model_.lined = false;
            model_.ball(mix(at({0, .62f, -.36f}), mix(nose, tip, .5f), .6f),
                        Vec{size_ * .3f, size_ * .3f, size_ * .26f * open + .5f}, rgb(0xa83440));
            model_.lined = true;
        }
        model_.limb({{at({0, .42f, -.26f}), size_ * .5f}, {nose, std::max(2.2f, size_ * .32f)}},
                    mix(look_.fur, color, .6f), color);
        model_.ball(nose + way({0, .26f, .14f}), Vec{size_ * .17f, size_ * .13f, size_ * .13f}, look_.dark);
        if (look_.whiskers)
            for (float side : {-1.f, 1.f})
                model_.limb({{nose + way({side * .2f, 0, 0}), 1.3f},
                             {nose + way({side * .9f, .3f, .1f + pose_.wag * .1f}), 1.1f},
                             {nose + way({side * 1.7f, -.1f, -.4f - pose_.wag * .2f}), .9f},
                             {nose + way({side * 2.2f, -.5f, .1f - pose_.wag * .3f}), .4f}},
                            rgb(0xf0c25e));
        if (!look_.fangs) return;
        for (float side : {-1.f, 1.f})
            model_.limb(
                {{nose + way({side * .24f, .06f, -.12f}), size_ * .1f}, {nose + way({side * .26f, .1f, -.42f}), .4f}},
                {1, 1, .95f});
    }

    void ear(float side) {
        const Vec color = look_.coat == "patched" ? look_.dark : look_.fur;
        if (look_.ears == "round") {
            model_.ball(at({side * .74f, -.1f, .72f}), Vec{.36f, .2f, .36f} * size_, color);
            if (look_.coat != "patched")
                model_.ball(at({side * .74f, .06f, .7f}), Vec{.22f, .1f, .22f} * size_, look_.belly);
            return;
        }
        const bool leaves = look_.ears == "leaves";
        // Leaf-shaped ears reach far to the side and rise by only .17; pointed ones rise by 1.08
        // and darken towards the tip.
        Vec root = at({side * .56f, -.1f, .58f}),
            tip = leaves ? at({side * 1.6f, -.15f, .75f}) : at({side * .92f, -.2f, 1.66f});
        model_.limb({{root, size_ * .36f}, {mix(root, tip, .5f), size_ * .3f}, {tip, .5f}}, color,
                    mix(color, look_.dark, leaves ? 0 : .75f), .5f, way({0, 1, 0}));
        model_.limb({{root + way({0, .16f, .1f}), size_ * .18f}, {mix(root, tip, .62f) + way({0, .1f, 0}), .5f}},
                    look_.belly, .4f, way({0, 1, 0}));
    }

    // So wide that one sees it behind a rider, too.
    void wideAntler(float side) {
        // Only the root follows the head's turn, nod and size. The rest are offsets in model
        // units, so the antlers stay upright and end 36 above the root on a head of any size.
        const Vec horn = at({side * .34f, -.1f, .8f}), gold = rgb(0xe9c46a), light = mix(gold, {1, 1, 1}, .5f);
        const Vec bend = horn + Vec{side * 13, -6, 3}, high = horn + Vec{side * 24, -11, 15},
                  tip = horn + Vec{side * 22, 3, 36};
        const Vec middle = mix(high, tip, .45f) + Vec{side * 3, -4, 0};
        model_.limb({{horn, 2.2f}, {bend, 2.1f}, {high, 1.9f}, {middle, 1.5f}, {tip, .6f}}, gold, light);
        // The first entry spells out its type because the bare braces after it take theirs from
        // it. Inside the loop `way` is the tine's offset and hides the method of that name.
        for (auto [from, way] : {std::pair(mix(bend, high, .3f), Vec{side, 9, 11}),
                                 {high, Vec{side * 8, -7, 8}},
                                 {middle, Vec{side * 8, -5, 10}}})
            model_.limb({{from, 1.5f}, {from + way * .5f, 1.3f}, {from + way, .5f}}, gold, light);
    }

    void antler(float side) {
        if (look_.saddled) return wideAntler(side);
        Vec horn = at({side * .34f, -.1f, .8f}), gold = rgb(0xe9c46a);
        // Offsets in model units here as well, but narrower and lower than the wide pair: 9 out
        // and 25 up against 22 and 36.
        Vec bend = horn + Vec{side * 7, -5, 10}, tip = horn + Vec{side * 9, 1, 25};
        model_.limb({{horn, 1.8f}, {bend, 1.6f}, {tip, .6f}}, gold, mix(gold, {1, 1, 1}, .5f));
        model_.limb({{mix(horn, bend, .6f), 1.4f}, {mix(horn, bend, .6f) + Vec{side, 7, 8}, .5f}}, gold);
        model_.limb({{mix(bend, tip, .4f), 1.3f}, {mix(bend, tip, .4f) + Vec{side * 7, -1, 7}, .5f}}, gold);
    }

    // Too small for him, and worn with pride.
    void crown() {
        const Vec gold = rgb(0xf0bc3c);
        // Given in the head's space, so the crown follows each nod and glance; the shift of .1 to
        // the side and back lets it sit askew.
        auto ring = [&](float high, float wide) {
            return Model::Ring{at({.1f, -.1f, high}), way({wide, 0, 0}), way({0, wide, 0}), gold};
        };
        model_.tube({ring(.84f, .4f), ring(.98f, .43f), ring(1.24f, .5f)}, {5, .2f, pi / 2});
        // The gold's front is at about .34 here, so a jewel centred at .36 sits roughly half sunk
        // in it.
        model_.ball(at({.1f, .36f, 1.02f}), size_ * .1f, rgb(0xd0403c));
    }

    void bell() {
        // Measured along the model's axes and not the head's, so the bell keeps hanging straight
        // down when the head turns or nods.
        Vec collar = mix(root_, middle_, .5f), low = collar + Vec{0, size_ * .62f, -size_ * .8f};
        for (float side : {-1.f, 1.f})
            model_.limb({{collar + Vec{side * size_ * .8f, size_ * .1f, -size_ * .35f}, 1.5f}, {low, 1.6f}},
                        rgb(0xd23c34));
        model_.ball(low + Vec{0, 1.2f, -1}, 2.6f, rgb(0xf0bc3c));
    }

    Model& model_;
    const BeastLook& look_;
    const BeastPose& pose_;
    Vec root_, middle_;
    float size_;
};

}  // namespace

void addBeastHead(Model& model, const BeastLook& look, const BeastPose& pose, Vec root) {
    Head(model, look, pose, root).build();
}

}  // namespace drawing
