/*
 * Builds a four-legged beast out of tubes, limbs and balls, from a look (what it is) and a pose
 * (what has moved in this frame). Two points, one over the hind legs and one over the front legs,
 * carry the rest: trunk, hips, tail and gear are placed from them, while the paws are placed from
 * the ground. Trunk, legs and tail share one outline group, the gear goes on after it, and the
 * head comes last, from the front point. A coat is a function from a place on the skin to a
 * colour.
 */
#include <algorithm>

#include "Beast.h"

namespace drawing {

namespace {

using Ring = Model::Ring;

// The pelt, as seen round the body from the middle of the back and along it.
Model::Paint pelt(const BeastLook& look) {
    // The closure holds its own copy of the look. `around` is 0 at the middle of the back and ±pi
    // under the belly.
    return [=](const Vec& own, const Vec& color) {
        float around = std::atan2(own.x, own.y), down = std::abs(around), along = own.z / look.length;
        // Decided before the belly is, so a patched beast has no light underside: its dark band
        // goes all the way round.
        if (look.coat == "patched") return along > .13f && along < .4f ? look.dark : color;
        // The belly begins about 1.95 radians (112 degrees) from the middle of the back, with a
        // wavy border. The coats below therefore stop short of ±pi, where `around` jumps and a
        // pattern would not meet itself.
        float edge = 1.95f + .12f * std::sin(own.z * 1.1f);
        if (down > edge) return look.belly;
        if (look.coat == "striped") {
            // Dark wherever `wave` is near a whole number, so a stripe comes every length / 7.5,
            // about 5 units at a length of 38. Stripes taper downwards: at the back .3 to either
            // side makes 60% dark, at 1.8 radians .11 makes 22%.
            float wave = along * 7.5f + .22f * std::sin(down * 3), in = std::abs(wave - std::round(wave));
            if (in < .25f * (1 - down / 2.4f) + .05f) return look.dark;
        } else if (look.coat == "spotted") {
            // Cells of 6.4 units, measured along the skin, each row shifted by half a cell against
            // the one before. `away` is the distance from the cell's middle: a paler heart up to
            // .17, then a dark ring up to .36.
            float row = std::floor(own.z / 6.4f), x = around * look.girth / 6.4f + row * .5f;
            float dx = x - std::round(x), dz = own.z / 6.4f - row - .5f, away = std::sqrt(dx * dx + dz * dz);
            if (away < .36f) return away < .17f ? mix(color, look.dark, .35f) : look.dark;
        } else if (look.coat == "saddled") {
            if (down < 1.05f + .25f * std::sin(own.z * .9f)) return mix(color, look.dark, .62f);
        } else if (look.coat == "dappled") {
            // The same staggered cells, 7 units wide. Comparing squares spares the root: .045 is a
            // radius of .21 cells, about 1.5 units.
            float row = std::floor(own.z / 7), x = around * look.girth / 7 + row * .5f;
            float dx = x - std::round(x), dz = own.z / 7 - row - .5f;
            if (down < 1.2f && dx * dx + dz * dz < .045f) return look.belly;
        }
        return color;
    };
}

// Holds references only, so model, look and pose must outlive it; addBeastBody makes one, builds
// and drops it within a single call.
class Body {
public:
    Body(Model& model, const BeastLook& look, const BeastPose& pose) : model_(model), look_(look), pose_(pose) {
        float high = look.height + look.girth * .2f;
        // With length 38, height 22 and girth 11 the two points rest at y -12.9 and 12.9, both
        // 24.2 high. The pose is added here once, and whatever hangs on the points moves along.
        rump_ = Vec{0, -look.length * .34f, high} + pose.rump;
        chest_ = Vec{0, look.length * .34f, high} + pose.chest;
    }

    void build() {
        // Where legs and neck grow out of the body there is no line.
        model_.group = 1;
        trunk();
        for (int i = 0; i < 4; ++i) leg(i);
        tail();
        // Back to 0, so that saddle and sword are set off from the fur by lines of their own.
        model_.group = 0;
        if (look_.saddled) saddle();
        if (look_.sword) sword();
        addBeastHead(model_, look_, pose_, chest_ + Vec{0, look_.length * .08f, look_.girth * .3f});
    }

private:
    void trunk() {
        std::vector<Ring> rings;
        constexpr int steps = 16;
        const float girth = look_.girth;
        for (int i = 0; i <= steps; ++i) {
            // `at` runs from -.21 to 1.21, past both points, so that rump and breast stand out
            // beyond the legs. This needs a mix that carries on outside 0 to 1.
            float part = float(i) / steps, at = part * 1.42f - .21f;
            // Stays nearly full along the middle and drops quickly at the ends: at part .25 it is
            // still .97, the root of 1 - .5^4. The floor of .002 leaves the end rings a radius
            // factor of .045 instead of nothing.
            float round = std::sqrt(std::max(.002f, 1 - std::pow(std::abs(2 * part - 1), 4.f)));
            // Widens from .94 at the rear to look.chest in front; coats other than patched also
            // get a waist, 12% narrower around part .4.
            float wide = girth * round * mix(.94f, look_.chest, smooth(.35f, .8f, part)) *
                         (look_.coat == "patched" ? 1.05f : 1 - .12f * std::exp(-(part - .4f) * (part - .4f) * 22));
            Vec center = mix(rump_, chest_, at);
            center.z += std::sin(part * pi) * girth * .06f;
            rings.push_back({center, {wide, 0, 0}, {0, 0, wide * 1.04f}, look_.fur});
        }
        model_.paintNext(pelt(look_));
        model_.tube(rings);
    }

    void leg(int which) {
        const bool front = which < 2, heavy = look_.coat == "patched";
        const float side = which % 2 ? 1.f : -1.f, girth = look_.girth,
                    thick = girth * (heavy               ? .5f
                                     : look_.height > 34 ? .3f
                                                         : .38f);
        const Vec body = front ? chest_ : rump_;
        Vec hip = body + Vec{side * girth * .58f, front ? -girth * .1f : girth * .05f, -girth * .25f};
        // The hip moves with the body, but the paw is set from the length and its own step alone,
        // so the feet stay planted while the body sways or sinks.
        Vec paw{side * girth * .66f, (front ? .35f : -.36f) * look_.length + pose_.steps[which],
                1.6f + thick * .3f + pose_.raised[which]};
        // Front legs bend slightly backwards. Hind legs go forward at the knee and back again at
        // the heel, and the caps of 3 stop tall beasts from bending ever further: the knee reaches
        // its cap at a height of 25.
        Vec knee = mix(hip, paw, .5f) + Vec{0, front ? -look_.height * .05f : std::min(3.f, look_.height * .12f), 0};
        Vec heel = mix(hip, paw, .78f) + Vec{0, front ? 0 : -std::min(3.f, look_.height * .13f), 0};
        const Vec color = heavy ? look_.dark : look_.fur;
        const Vec end = heavy || look_.horned                            ? look_.dark
                        : look_.tail == "brush" || look_.tail == "three" ? mix(look_.fur, look_.dark, .85f)
                                                                         : look_.fur;
        model_.limb(
            {{hip, thick * (front ? 1.35f : 1.7f)}, {knee, thick * 1.05f}, {heel, thick * .74f}, {paw, thick * .78f}},
            color, mix(color, end, .7f));
        // Hooves take the place of paws. Because of the return, a horned beast gets no claws even
        // if it has fangs.
        if (look_.horned) {
            model_.limb({{paw + Vec{0, 0, 1}, thick * .85f}, {paw + Vec{0, thick * .4f, -1}, thick * .95f}},
                        look_.dark);
            return;
        }
        model_.ball(paw + Vec{0, thick * .5f, 0}, Vec{thick * 1.02f, thick * 1.3f, thick * .84f}, mix(color, end, .8f));
        if (!look_.fangs) return;
        for (float toe : {-1.f, 0.f, 1.f})
            model_.limb({{paw + Vec{toe * thick * .6f, thick * 1.5f, -.4f}, .9f},
                         {paw + Vec{toe * thick * .66f, thick * 2.1f, -1}, .4f}},
                        {1, 1, .94f});
    }

    // From the root up and back, then wherever it waves.
    void brush(float aside, float size) {
        Vec root = rump_ + Vec{aside * .1f, -look_.length * .13f, look_.girth * .35f};
        // With `aside` at 13 and no wag the end lies 18.2 out while the root shifts by only 1.3,
        // which fans three tails out from nearly one spot.
        float up = 6 + pose_.raise * 14, wag = pose_.wag * 4 + aside;
        Vec bend = root + Vec{wag * .35f, -10 * size, up * .3f - 2}, wide = root + Vec{wag, -19 * size, up + 3},
            end = root + Vec{wag * 1.4f, -25 * size, up * 1.5f + 12 * size};
        // Size and tip colour are copied in, so the paint does not lean on this short-lived Body.
        // The border of the tip waves five times round.
        model_.paintNext([=, tip = look_.belly](const Vec& own, const Vec& color) {
            return own.z > (7.5f + 1.2f * std::sin(std::atan2(own.x, own.y) * 5)) * size ? tip : color;
        });
        model_.limb({{root, 2.6f},
                     {bend, 5.4f * size},
                     {wide, 7.8f * size},
                     {mix(wide, end, .5f), 6.6f * size},
                     {end + Vec{wag * .2f, 3, 2}, .6f}},
                    look_.fur);
    }

    void tail() {
        Vec root = rump_ + Vec{0, -look_.length * .13f, look_.girth * .4f};
        float wag = pose_.wag, up = pose_.raise * 12;
        if (look_.tail == "brush") {
            brush(0, 1);
        } else if (look_.tail == "three") {
            for (float aside : {-13.f, 13.f, 0.f}) brush(aside, aside == 0 ? 1.05f : .92f);
        } else if (look_.tail == "long") {
            // fmod keeps the sign of its first argument, so without the + 100 the half with
            // negative own.z would come out dark throughout instead of ringed.
            model_.paintNext([look = look_](const Vec& own, const Vec& color) {
                return std::fmod(own.z + 100, 9.f) < 3.6f ? look.dark : color;
            });
            model_.limb({{root, 3.2f},
                         {root + Vec{wag * 3, -10, -3 + up * .3f}, 3},
                         {root + Vec{wag * 6, -19, 4 + up}, 3},
                         {root + Vec{wag * 8, -20, 15 + up * 1.2f}, 3.4f}},
                        look_.fur);
        } else if (look_.tail == "flowing") {
            model_.limb({{root, 3},
                         {root + Vec{wag * 2, -8, -1}, 4},
                         {root + Vec{wag * 4, -12, -12}, 4},
                         {root + Vec{wag * 5, -11, -21}, .8f}},
                        look_.belly);
        } else {
            model_.ball(root + Vec{wag, -1, 0}, 4, look_.coat == "patched" ? look_.belly : look_.fur);
        }
    }

    void saddle() {
        const Vec middle = mix(rump_, chest_, .5f), back = middle + Vec{0, -2, look_.girth * .62f},
                  gold = rgb(0xe0ac48), red = rgb(0xb23a3a);
        const float girth = look_.girth;
        auto cloth = [&](float y, Vec color) {
            return Ring{middle + Vec{0, y, .8f}, {girth * 1.1f, 0, 0}, {0, 0, girth * 1.14f}, color};
        };
        // Gold and red rings stand only .1 apart where they meet, so the hem ends in a sharp edge
        // and does not fade into the cloth.
        model_.tube(
            {cloth(-11, gold), cloth(-9, gold), cloth(-8.9f, red), cloth(7, red), cloth(7.1f, gold), cloth(9, gold)});
        model_.limb({{back + Vec{0, -8, 4}, 4}, {back + Vec{0, 0, 3}, 5}, {back + Vec{0, 7, 5}, 3}}, rgb(0x7a4a32),
                    .7f);
        for (float side : {-1.f, 1.f})
            model_.limb({{middle + Vec{side * girth * 1.1f, 2, 2}, 1},
                         {middle + Vec{side * (girth + 3), 2, -9}, 1},
                         {middle + Vec{side * (girth + 3), 2, -11}, 2.4f}},
                        gold);
    }

    // The blade that it guards, across its back.
    void sword() {
        // All of the sword is measured along `way`: sheath from -22 to 14, guard at 15, grip from
        // 16 to 24, knob at 25. The guard's (4, -3) is nearly square to it, as .55 * 4 - .8 * 3 is
        // only -.2.
        const Vec at = mix(rump_, chest_, .45f) + Vec{0, 0, look_.girth * 1.04f}, way = Vec{.55f, .8f, .12f}.unit();
        const Vec red = rgb(0xb23a3a), gold = rgb(0xe0ac48);
        model_.limb({{at - way * 22, 1.8f}, {at + way * 14, 2.2f}}, rgb(0x2f6f78), rgb(0x3f8f90), .8f);
        model_.limb({{at + way * 15 + Vec{-4, 3, 0}, 1.6f}, {at + way * 15 + Vec{4, -3, 0}, 1.6f}}, gold);
        model_.limb({{at + way * 16, 1.5f}, {at + way * 24, 1.6f}}, rgb(0x5a3350));
        model_.ball(at + way * 25, 2.1f, gold);
        const Vec middle = mix(rump_, chest_, .5f);
        auto strap = [&](float y) {
            return Ring{middle + Vec{0, y, .4f}, {look_.girth * 1.03f, 0, 0}, {0, 0, look_.girth * 1.08f}, red};
        };
        model_.tube({strap(-2), strap(2)});
    }

    Model& model_;
    const BeastLook& look_;
    const BeastPose& pose_;
    Vec rump_, chest_;
};

}  // namespace

// The head comes with it, since build() calls addBeastHead; a caller that does so too would put on
// a second one.
void addBeastBody(Model& model, const BeastLook& look, const BeastPose& pose) { Body(model, look, pose).build(); }

}  // namespace drawing
