// What grows, swims and lies about, and what beasts leave.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// The husk as a whole comes first, then the leaves from the bottom to the tip, each over the one
// before where they meet.
void shoot(Relief& icon, const Look& look) {
    const Vec husk = rgb(0xb88450);
    icon.shape("M48,2 C56,18 66,40 72,62 C76,78 70,90 48,91 C26,90 20,78 24,62 C30,40 40,18 48,2 Z", cloth(husk),
               stroke("M30,60 C36,70 60,72 68,62", 1.4f, husk * .6f));
    // `part` is how far a leaf has turned from husk to look.color: .15 and .35 for the low ones,
    // .65 in the middle, and 1, the pure colour, at the tip.
    auto leaf = [&](const char* form, float part, const std::string& veins) {
        icon.shape(form, {mix(husk, look.color, part), 7, .15f}, veins);
    };
    leaf("M66,88 C80,78 78,56 68,40 C60,54 46,66 34,70 C38,84 52,92 66,88 Z", .15f,
         stroke("M68,46 C66,62 60,76 54,86 M69,48 C74,62 72,76 67,84", 1.2f, husk * .62f));
    leaf("M30,88 C16,78 18,60 28,44 C36,58 50,68 60,74 C56,86 42,92 30,88 Z", .35f,
         stroke("M28,50 C32,64 38,78 44,87 M27,54 C24,66 26,78 30,85", 1.2f, husk * .62f));
    leaf("M31,54 C30,40 38,22 45,9 C50,24 60,34 66,46 C58,58 42,62 31,54 Z", .65f,
         stroke("M45,14 C44,30 44,46 46,57 M44,16 C38,30 36,44 37,54", 1.2f, rgb(0x5f8038)));
    leaf("M48,2 C54,12 58,24 58,32 C52,38 46,36 42,28 C43,18 45,10 48,2 Z", 1,
         stroke("M48,6 C49,16 50,26 50,33", 1.2f, rgb(0x5f8038)));
    // The pale cut comes last, to cover the lower ends of the leaves.
    icon.shape("M30,86 C40,93 56,93 66,86 C62,94 56,95 48,95 C40,95 34,94 30,86 Z", cloth(cream));
}

// Grass with ears like the tails of foxes.
void herb(Relief& icon, const Look& look) {
    // Three stems in one shape. Their upper ends, near 24 36, 54 30 and 76 50, are where the ears
    // are put below; move one and its ear must follow.
    icon.shape(stroke("M46,88 C44,66 36,50 24,36 M48,88 C48,62 50,44 54,30 M50,88 C54,70 64,58 76,50", 3.6f),
               cloth(rgb(0x5aa050)));
    icon.shape("M46,86 C34,78 18,78 6,66 C22,62 40,68 48,84 Z M50,86 C60,78 76,84 90,76 C80,66 60,66 49,82 Z",
               cloth(rgb(0x4f9450)));
    // An ear is drawn around the origin, so it turns and grows about its own middle before it is
    // moved to its stem.
    auto ear = [&](const char* place) {
        icon.place(place);
        icon.shape(
            "M-2,24 C-16,18 -20,2 -14,-12 C-10,-23 2,-30 16,-32 C13,-26 14,-22 16,-18 C13,-17 13,-14 15,-9 "
            "C12,-8 12,-4 14,0 C11,2 11,6 11,10 C8,12 6,20 -2,24 Z",
            {look.color, 10, .1f, .3f},
            filled("M-6,-22 C0,-28 8,-31 16,-32 C13,-26 14,-22 16,-18 L8,-14 L5,-18 L0,-12 L-3,-17 L-9,-13 Z",
                   rgb(0xfff4e0)) +
                stroke("M-8,10 C-10,2 -8,-4 -5,-8 M0,14 C-2,6 0,0 3,-5 M6,8 C5,4 6,0 8,-3", 1.7f, look.color * .68f));
    };
    ear("translate(22 32) rotate(-34)");
    // The negative scale mirrors this ear, so that it bends to the other side.
    ear("translate(78 44) rotate(46) scale(-.9 .9)");
    ear("translate(54 28) rotate(-8) scale(1.1)");
    // Back to the icon's own place, or the ribbon would be turned and enlarged with the last ear.
    icon.place("");
    icon.shape("M38,74 C44,77 54,77 60,74 L60,83 C54,86 44,86 38,83 Z", cloth(cinnabar));
}

// The cord lies behind, then comes the tooth, darker towards the root. The gold band is drawn over
// the root's upper edge, and the red stone sits on the band.
void tooth(Relief& icon, const Look& look) {
    icon.shape(stroke("M30,30 C10,22 6,6 22,4 M40,22 C48,4 70,0 80,10", 3), cloth(rgb(0x8a3a34)));
    icon.shape("M24,34 C34,18 52,18 60,28 C74,44 78,66 66,92 C62,74 50,66 38,58 C28,52 20,46 24,34 Z",
               {look.color, 15, .7f, .2f},
               filled("M24,34 C34,18 52,18 60,28 C62,32 62,36 62,38 C50,40 34,46 28,52 C22,46 21,40 24,34 Z",
                      mix(look.color, rgb(0xb8864a), .5f)) +
                   stroke("M50,44 C60,54 65,66 65,78", 1.6f, look.color * .74f));
    icon.shape("M19,38 C28,18 50,12 64,24 L62,36 C50,28 34,34 28,50 Z", metal(gold),
               stroke("M25,42 C33,26 48,22 60,30", 1.6f, rgb(0xa86a20)));
    icon.shape(disc(42, 28, 5.4f), {cinnabar, 6, 1, .6f});
    icon.shape(disc(81, 12, 6.5f), jade(rgb(0x3fb89a)));
}

// Tail and fins come before the body, which hides where they are joined. Their colour is mixed
// from look.color, so the whole fish changes with it.
void fish(Relief& icon, const Look& look) {
    const Vec fin = mix(look.color, rgb(0xffc070), .45f);
    icon.shape("M60,52 C70,44 78,34 90,32 C84,42 84,48 88,56 C92,64 90,74 82,82 C80,72 70,64 60,60 Z",
               {fin, 5, .3f, .6f},
               stroke("M66,54 C74,48 80,42 86,36 M66,57 C74,62 80,68 82,76 M68,55 C76,54 80,54 84,56", 1.3f,
                      look.color * .7f));
    icon.shape("M36,24 C42,10 56,8 66,16 C62,22 62,28 64,36 Z", {fin, 5, .3f, .6f},
               stroke("M44,24 L50,14 M52,26 L58,15 M58,29 L63,19", 1.2f, look.color * .7f));
    icon.shape("M30,58 C30,72 38,80 48,82 C46,74 48,66 52,62 Z", {fin, 5, .3f, .6f});
    // Five rows of seven arcs. Odd rows are shifted by 3, half the step of 6, as row % 2 * 3 is
    // worked out from the left: row 0 starts at x = 32, row 1 at 35. Arcs are 8 high and rows 7
    // apart, so they touch.
    std::string scales;
    for (int row = 0; row < 5; ++row)
        for (int i = 0; i < 7; ++i)
            scales += stroke(svg("M%,% q5,4 0,8", 32 + i * 6 + row % 2 * 3, 23 + row * 7), 1.2f, look.color * .68f);
    // The order in the string is the order of painting: scales first, then belly and head, which
    // cover those that reach too far.
    icon.shape("M5,46 C12,28 30,18 46,24 C60,29 66,42 74,53 C66,62 52,68 36,66 C20,65 10,58 5,46 Z", skin(look.color),
               scales + filled("M5,48 C16,58 40,64 74,53 C66,64 52,70 36,68 C20,66 10,60 5,48 Z", rgb(0xfff0dc)) +
                   filled("M4,46 C10,30 20,24 28,23 C32,32 32,48 26,60 C16,58 8,52 4,46 Z",
                          mix(look.color, {1, .9f, .7f}, .25f)) +
                   stroke("M28,25 C32,34 32,48 26,60", 1.8f, look.color * .6f));
    icon.mark(disc(18, 41, 5, {1, 1, 1}) + disc(17.4f, 41, 3.2f, black) + disc(16.4f, 40, 1.1f, {1, 1, 1}));
    icon.shape(stroke("M8,52 C4,56 5,61 2,64 M13,55 C12,60 14,63 12,68", 1.6f), cloth(fin));
}

// Rock behind, three crystals, then lower rock in front that hides their feet.
void ore(Relief& icon, const Look& look) {
    const Vec rock = rgb(0x6a6272);
    const Vec crystal = mix(look.color, rgb(0x9fe4ff), .45f);
    icon.shape("M8,74 L16,54 L34,48 L60,50 L80,58 L90,76 L78,90 H20 Z", stone(rock));
    // A crystal stands around the origin, with a pale face on the left and a dark one on the
    // right; `place` turns and moves it after it is scaled.
    auto spike = [&](const char* place, float size) {
        icon.place(svg("% scale(%)", place, size));
        icon.shape("M-11,30 L-13,-18 L0,-38 L13,-18 L11,30 Z", {crystal, 4, .8f, .6f, 0, true},
                   filled("M-13,-18 L0,-38 L-2,-12 L-3,30 H-11 Z", mix(crystal, {1, 1, 1}, .55f)) +
                       filled("M0,-38 L13,-18 L11,30 H5 L5,-12 Z", mix(crystal, rgb(0x2a4a88), .5f)));
    };
    spike("translate(24 40) rotate(-26)", .74f);
    spike("translate(72 42) rotate(24)", .8f);
    // The largest comes last, to stand before the other two. Its point is at about 42 - 38 * 1.06
    // = 1.7, close to the icon's upper edge, so there is no room for a larger one.
    spike("translate(48 42) rotate(-3)", 1.06f);
    // The front rock and the glint are given in the icon's own measure again.
    icon.place("");
    icon.shape("M8,80 L20,66 L36,72 L48,62 L62,74 L78,66 L90,80 L78,92 H20 Z", stone(rock * 1.15f),
               filled("M26,80 l7,-5 l5,5 l-6,5 Z M58,83 l6,-5 l6,4 l-6,5 Z", crystal));
    glint(icon, 43, 20, 9);
}

// A stone of the night in which a star was caught.
void starStone(Relief& icon, const Look& look) {
    // The stone has fixed colours of the night; look.color is only for the star and its glow.
    icon.shape("M14,34 L34,10 L64,8 L84,30 L86,62 L66,86 L32,88 L10,64 Z", {rgb(0x3a3a78), 10, .8f, .5f, 0, true},
               filled("M14,34 L34,10 L64,8 L56,28 L32,34 Z", rgb(0x6a74c8)) +
                   filled("M86,62 L66,86 L32,88 L44,70 L72,62 Z", rgb(0x241f50)) + disc(24, 50, 1.6f, {1, 1, 1}) +
                   disc(72, 44, 1.8f, {1, 1, 1}) + disc(38, 76, 1.4f, {1, 1, 1}) + disc(62, 18, 1.5f, {1, 1, 1}));
    constexpr const char* star = "M48,22 L55,40 L74,41 L59,53 L64,72 L48,61 L32,72 L37,53 L22,41 L41,40 Z";
    // Glow and star share one path. The glow goes first, so the star covers its middle and only
    // the light around it is left.
    icon.glow(star, look.color, 14, .9f);
    icon.shape(star, {look.color, 6, .6f, .6f, 0, true});
    glint(icon, 48, 48, 9);
}

// A boat of silver, as it is poured.
void ingot(Relief& icon, const Look& look) {
    // The hump in the middle goes first; the hull then covers its lower edge, and it seems to rise
    // from inside.
    icon.shape("M24,50 C28,26 68,26 72,50 C62,62 34,62 24,50 Z", metal(look.color));
    icon.shape("M4,38 C16,40 24,54 36,57 C44,59 52,59 60,57 C72,54 80,40 92,38 C94,62 76,84 48,84 C20,84 2,62 4,38 Z",
               metal(look.color), stroke("M14,56 C24,72 36,77 48,77 C60,77 72,72 82,56", 1.6f, look.color * .6f));
    glint(icon, 38, 40, 9);
}

// A ring of jade on a silk cord.
void jadeRing(Relief& icon, const Look& look) {
    icon.shape(stroke("M48,26 C40,16 42,4 48,4 C54,4 56,16 48,26", 3.4f), cloth(cinnabar));
    // The tassel begins at 80 and the ring reaches down to 82, so the ring, drawn later, hides its
    // upper end.
    icon.shape("M40,80 C38,88 34,92 30,95 L66,95 C62,92 58,88 56,80 Z", cloth(cinnabar),
               stroke("M42,84 L38,95 M48,82 V95 M54,84 L58,95", 1.3f, cinnabar * .6f));
    // An arc that ends where it starts draws nothing, so each circle stops .1 short and is closed
    // by Z. The hole runs the other way round, which keeps it open when filled. Around 48 50 the
    // ring has a radius of 32 and the hole one of 12.
    icon.shape("M48,18 a32,32 0 1 0 .1,0 Z M48,38 a12,12 0 1 1 -.1,0 Z", {look.color, 8, .9f, .7f},
               stroke("M28,36 q6,-8 12,-2 q-2,5 -6,2 M68,36 q4,8 -3,11 q-4,-3 -1,-6 M66,66 q-8,6 -12,0 q2,-5 6,-2 "
                      "M29,64 q-5,-8 2,-12 "
                      "q4,3 1,6",
                      2.4f, look.color * .55f));
    // Covers the place where the cord meets the ring.
    icon.shape("M42,22 L48,16 L54,22 L48,29 Z", metal(gold));
    glint(icon, 32, 34, 8);
}

}  // namespace

// The names here are what a find is asked for by, and two differ from their functions:
// "star-stone" and "jade-ring" have a hyphen. The table is made once, at the first call.
const Things& finds() {
    static const Things all = {{"shoot", shoot},        {"herb", herb},  {"tooth", tooth},
                               {"fish", fish},          {"ore", ore},    {"star-stone", starStone},
                               {"jade-ring", jadeRing}, {"ingot", ingot}};
    return all;
}

}  // namespace drawing
