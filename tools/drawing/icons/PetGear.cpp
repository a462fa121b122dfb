// What pets wear, by where on the body it goes.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// Shared by the straps and linings below; each use may darken it by a factor.
const Vec leather = rgb(0x8a5a38);

// Three blades on a strap.
void claws(Relief& icon, const Look& look) {
    // The blades come before the strap, which covers their roots at y = 52 to 54.
    for (int i = 0; i < 3; ++i) {
        const float x = 24 + float(i) * 20;
        // Every number depends on x, so the three blades are the same form at 24, 44 and 64, with
        // the tip 16 to the right of the root.
        icon.shape(svg("M%,52 C%,34 %,18 %,6 C%,20 %,38 %,54 Z", x, x - 4, x + 4, x + 16, x + 15, x + 15, x + 12),
                   {look.color, 7, .9f, 0, 0, true});
    }
    icon.shape("M14,50 C30,42 68,42 84,50 L80,72 C66,64 30,64 16,72 Z", cloth(leather),
               stroke("M18,55 C34,48 64,48 80,55", 1.6f, gold));
    for (float x : {28.f, 48.f, 68.f}) icon.shape(disc(x, 58, 4.6f), metal(gold));
    icon.shape("M22,68 L30,66 V90 H22 Z M74,68 L66,66 V90 H74 Z", cloth(leather * .85f));
}

// As in the theatre: a tiger's.
void mask(Relief& icon, const Look& look) {
    // The ears go first, and the face covers their inner edges.
    for (float x : {24.f, 72.f}) icon.shape(disc(x, 20, 13), lacquer(look.color), disc(x, 20, 6, cream));
    // Muzzle and stripes are paint on one form, so the face keeps a single smooth curve beneath
    // them.
    icon.shape("M48,12 C74,12 86,30 84,50 C82,72 66,90 48,90 C30,90 14,72 12,50 C10,30 22,12 48,12 Z",
               lacquer(look.color),
               filled("M30,64 C38,56 58,56 66,64 C66,80 56,88 48,88 C40,88 30,80 30,64 Z", cream) +
                   stroke("M36,20 H60 M34,28 H62 M48,14 V36", 4, gold) +
                   stroke("M16,56 l12,3 M16,66 l13,0 M80,56 l-12,3 M80,66 l-13,0", 3, black));
    // Eyes, nose and mouth lie flat, without light or line of their own, and stay within what is
    // already drawn.
    icon.mark(
        filled("M22,46 C28,36 38,38 42,48 C36,54 26,54 22,46 Z M74,46 C68,36 58,38 54,48 C60,54 70,54 74,46 Z", black) +
        filled("M42,60 H54 L48,68 Z", black) + stroke("M48,68 V74 M38,78 C44,82 52,82 58,78", 2.4f, black));
}

// A breastplate of woven cane.
void harness(Relief& icon, const Look& look) {
    // The straps pass behind the breastplate and so come first.
    icon.shape(stroke("M24,22 C10,34 10,60 22,74 M72,22 C86,34 86,60 74,74", 7), cloth(leather));
    std::string woven;
    // Six rows from y = 26 to 81 and six columns from x = 24 to 74. They run past the plate, whose
    // outline cuts them off.
    for (int i = 0; i < 6; ++i)
        woven += stroke(svg("M16,% H80", 26 + i * 11), 2.2f, look.color * .6f) +
                 stroke(svg("M%,14 V90", 24 + i * 10), 1.6f, look.color * .72f);
    icon.shape("M26,16 C38,24 58,24 70,16 L78,40 C78,64 64,80 48,90 C32,80 18,64 18,40 Z", wood(look.color), woven);
    icon.shape(disc(48, 48, 11), metal(gold), stroke("M42,48 H54 M48,42 V54", 2.6f, rgb(0x8a5418)));
}

void wings(Relief& icon, const Look& look) {
    // One wing is described and the other is its mirror, where x becomes 96 - x. Only the form is
    // mirrored: the light is worked out afterwards and falls from the same side on both.
    for (float end : {-1.f, 1.f}) {
        icon.place(end < 0 ? "" : "translate(96 0) scale(-1 1)");
        // From the lowest feather up, so that each upper one covers the one below it.
        for (int i = 4; i >= 0; --i) {
            // The tip goes from (4, 34) for the top feather to (32, 86) for the lowest, so the
            // wing narrows downwards, while lower feathers also get whiter.
            const float low = 34 + float(i) * 13, out = 4 + float(i) * 7;
            icon.shape(svg("M44,% C30,% %,% %,% C%,% 30,% 44,% Z", 36 + i * 6, 24 + i * 8, out + 8, low - 18, out, low,
                           out + 14, low + 8, low + 6, 46 + i * 7),
                       {mix(look.color, {1, 1, 1}, .15f * float(i)), 6, .3f});
        }
    }
    // Without this the brooch would still be mirrored. It covers the gap between the roots, which
    // end at x = 44 and 52.
    icon.place("");
    icon.shape("M48,26 L58,46 L48,78 L38,46 Z", metal(gold));
    icon.shape(disc(48, 46, 6), jade(rgb(0x4fb89a)));
}

void anklet(Relief& icon, const Look& look) {
    icon.shape(stroke("M48,20 a36,20 0 1 0 .1,0", 11), metal(look.color), stroke("M48,20 a36,20 0 1 0 .1,0", 2, gold));
    for (float x : {24.f, 48.f, 72.f}) {
        // The middle bell hangs 6 lower, because the ring curves down towards its front.
        const float y = x == 48 ? 76 : 70;
        // The slit is painted on the bell: a line across its middle and a short one down from it.
        icon.shape(disc(x, y, 11), metal(gold),
                   stroke(svg("M%,% h22", x - 11, y), 2, rgb(0xa86a20)) + stroke(svg("M%,% v9", x, y + 2), 3, black));
    }
}

void greave(Relief& icon, const Look& look) {
    icon.shape("M30,8 H66 C72,30 70,54 64,88 H34 C26,54 24,30 30,8 Z", cloth(look.color),
               stroke("M40,14 C37,40 38,62 42,84 M56,14 C59,40 58,62 54,84", 1.8f, look.color * .6f));
    // Three straps, each 9 high; the buckles stand out 2 above and below, so they must follow
    // their strap.
    for (int y : {18, 46, 74}) {
        icon.shape(svg("M24,% H72 V% H24 Z", y, y + 9), cloth(leather * .7f));
        icon.shape(svg("M42,% H54 V% H42 Z", y - 2, y + 11), metal(gold));
    }
}

// Rings with a point, one for each toe.
void clawRings(Relief& icon, const Look& look) {
    // The third ring stands lower and in front, so it comes last.
    for (auto [x, y] : {std::pair(28.f, 34.f), {68.f, 34.f}, {48.f, 62.f}}) {
        icon.shape(svg("M%,% C%,% %,% %,% C%,% %,% %,% Z", x - 9, y - 8, x - 6, y - 20, x + 2, y - 26, x + 12, y - 28,
                       x + 8, y - 20, x + 10, y - 14, x + 9, y - 6),
                   {look.color, 6, .9f, 0, 0, true});
        // The ring is drawn over the root of its claw. The oval has its middle at y + 6 and its
        // lowest point at y + 16, where the bead goes.
        icon.shape(stroke(svg("M%,% a14,10 0 1 0 .1,0", x, y - 4), 8), metal(look.color));
        icon.shape(disc(x, y + 16, 4.6f), {cinnabar, 8, 1, .4f});
    }
}

// A row that stands along the back.
void spikes(Relief& icon, const Look& look) {
    // These are heights in the picture, counted from the top: the smallest number, 10, is the
    // tallest spike. There must be one for each turn of the loop.
    constexpr float heights[] = {34, 20, 10, 18, 32};
    for (int i = 0; i < 5; ++i) {
        const float x = 16 + float(i) * 16;
        // A foot is 18 wide and the spikes stand 16 apart, so neighbours overlap by 2 and leave no
        // gap. Their flat feet at y = 70 vanish behind the band drawn below.
        icon.shape(svg("M%,70 C%,50 %,% %,% C%,% %,52 %,70 Z", x - 9, x - 6, x, heights[i] + 14, x + 5, heights[i],
                       x + 5, heights[i] + 16, x + 9, x + 9),
                   jade(look.color));
    }
    icon.shape("M6,66 C30,58 66,58 90,66 L86,82 C66,74 30,74 10,82 Z", metal(gold),
               stroke("M12,72 C34,65 62,65 84,72", 1.6f, rgb(0xa86a20)));
}

// Armour for the whole body.
void scales(Relief& icon, const Look& look) {
    icon.shape("M12,26 C30,10 66,10 84,26 L88,74 C66,92 30,92 8,74 Z", cloth(leather));
    // Rows go from the bottom up, as each row hangs over the one beneath: a scale is 20 high but
    // the rows are only 12 apart.
    for (int row = 4; row >= 0; --row)
        for (int i = 0; i < 5 - row % 2; ++i)
            icon.shape(
                svg("M%,% h16 v8 c0,8 -5,11 -8,12 c-3,-1 -8,-4 -8,-12 Z", 8 + i * 16 + row % 2 * 8, 20 + row * 12),
                metal(mix(look.color, {1, 1, 1}, .08f * float(row))));
    // The collar hides the straight upper edge of the first row.
    icon.shape("M10,26 C30,8 66,8 86,26 L82,34 C64,20 32,20 14,34 Z", metal(gold));
    icon.shape(disc(48, 18, 7), jade(rgb(0xd8443a)));
}

}  // namespace

// A kind is found by its key here, which may differ from the function's name, as with "claw-ring".
const Things& petGear() {
    static const Things all = {{"claws", claws},         {"mask", mask},     {"harness", harness},
                               {"wings", wings},         {"anklet", anklet}, {"greave", greave},
                               {"claw-ring", clawRings}, {"spikes", spikes}, {"scales", scales}};
    return all;
}

}  // namespace drawing
