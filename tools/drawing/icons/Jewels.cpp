// What people and their pets are adorned with.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// Beads on an oval, those in front last.
void beads(Relief& icon, int count, float x, float y, float wide, float high, float size, const Material& first,
           const Material& second) {
    // Every third bead, beginning with the second, takes the second material and four fifths of
    // the size.
    for (int i = 0; i < count; ++i) {
        // Starts half a step past the top and goes clockwise. With 13 beads number 6 therefore
        // stands exactly at the bottom, where the bracelet's twig hangs.
        const float turn = 2 * pi * (float(i) + .5f) / float(count) - pi / 2;
        icon.shape(disc(x + std::cos(turn) * wide, y + std::sin(turn) * high, i % 3 == 1 ? size * .8f : size),
                   i % 3 == 1 ? second : first);
    }
}

// Drawn from back to front: the cord, the pearls on it, then the pendant over the lowest pearls.
void necklace(Relief& icon, const Look& look) {
    icon.shape(stroke("M48,70 C12,60 6,20 30,10 M48,70 C84,60 90,20 66,10", 2), metal(gold));
    const Material pearl{look.color, 9, 1, .35f};
    // The sign of end mirrors the same seven pearls to the left and right of x = 48.
    for (float end : {-1.f, 1.f})
        for (int i = 0; i < 7; ++i) {
            // The angle runs from -1.05 to 1.1, so the pearls go down from about y = 12 to y = 65
            // and swing outwards between. Their radius grows from 3.8 to 5.8 towards the pendant.
            const float part = float(i) / 6, turn = -1.05f + part * 2.15f;
            icon.shape(disc(48 + end * std::cos(turn) * 34, 38 + std::sin(turn) * 30, 3.8f + part * 2), pearl);
        }
    icon.shape("M48,56 C56,56 62,62 62,68 C62,74 56,76 48,76 C40,76 34,74 34,68 C34,62 40,56 48,56 Z", metal(gold));
    // Lies over the gold setting and reaches below it, with a third of pale blue mixed into the
    // given colour.
    icon.shape(disc(48, 76, 13), {mix(look.color, rgb(0x9fe0ff), .35f), 12, 1, .5f});
    glint(icon, 44, 71, 7);
}

void bracelet(Relief& icon, const Look& look) {
    // The 13 beads include four gold ones, numbers 1, 4, 7 and 10.
    beads(icon, 13, 48, 46, 33, 29, 8.6f, {look.color, 9, .85f, .3f}, metal(gold));
    // A twig of it hangs there.
    icon.shape(stroke("M48,74 V92 M48,84 L39,78 M48,88 L58,80 M58,80 V75 M39,78 L35,81", 5),
               {mix(look.color, {1, .5f, .4f}, .3f), 4, .6f, .3f});
    // Hides the place where the twig meets the lowest bead, so it has to come after both.
    icon.shape(disc(48, 73, 6), metal(gold));
}

void fingerRing(Relief& icon, const Look& look) {
    // The inner outline runs against the direction of the outer one. SVG fills by winding unless
    // told otherwise, so the hole stays open only as long as the two directions differ.
    icon.shape(
        "M48,32 C66,32 78,45 78,62 C78,80 65,92 48,92 C31,92 18,80 18,62 C18,45 30,32 48,32 Z M48,43 C36,43 28,51 "
        "28,62 C28,74 37,82 48,82 C59,82 68,74 68,62 C68,51 60,43 48,43 Z",
        metal(gold), stroke("M25,50 C20,60 22,74 32,83 M71,50 C76,60 74,74 64,83", 1.4f, rgb(0xb07418)));
    // The gold seat comes before the jewel, which covers its middle and leaves the lower prongs
    // showing.
    icon.shape("M30,34 L38,46 H58 L66,34 L60,26 H36 Z", metal(gold));
    // The facets are paint: they change the colour but not the height, and nothing of them shows
    // outside the jewel's outline.
    icon.shape("M36,6 H60 L71,20 L60,36 H36 L25,20 Z", {look.color, 10, .9f, .7f, 0, true},
               filled("M39,12 H57 L64,20 L57,30 H39 L32,20 Z", mix(look.color, {1, 1, 1}, .22f)) +
                   filled("M39,12 H57 L32,20 Z", mix(look.color, {1, 1, 1}, .6f)) +
                   filled("M57,30 L64,20 L50,30 Z", rgb(0xe87aa8)));
    glint(icon, 35, 13, 8);
}

// Jade beads and a bell, for the necks of pets.
void collar(Relief& icon, const Look& look) {
    // The arc ends .1 beside its start because SVG leaves out an arc whose two ends are the same.
    // It makes an oval about (48, 39) with radii 35 and 27.
    icon.shape(stroke("M48,12 a35,27 0 1 0 .1,0", 9), lacquer(rgb(0xb8392f)),
               stroke("M48,12 a35,27 0 1 0 .1,0", 1.6f, gold));
    // Uses the cord's middle and radii, so the beads sit on it. The angles come in mirrored pairs,
    // such as .95 and 2.19, which add up to pi or -pi; the wide gap around the bottom is left for
    // the bell.
    for (float turn : {.35f, .95f, 2.19f, 2.79f, -.5f, -1.2f, -1.94f, -2.64f})
        icon.shape(disc(48 + std::cos(turn) * 35, 39 + std::sin(turn) * 27, 7), jade(look.color));
    icon.shape("M48,56 C60,56 67,64 67,75 C67,86 59,92 48,92 C37,92 29,86 29,75 C29,64 36,56 48,56 Z", metal(gold),
               stroke("M29,73 H67", 2.4f, rgb(0xa86a20)) + stroke("M48,80 V92", 3.4f, rgb(0x5a3418)) +
                   disc(48, 80, 3.6f, rgb(0x5a3418)));
    // The loop comes last, as it lies over both the cord and the top of the bell.
    icon.shape(stroke("M48,50 a5,5 0 1 0 .1,0", 3), metal(gold));
}

// Of gold leaves, with a jewel of the given colour in front.
void crown(Relief& icon, const Look& look) {
    const Material leaf = metal(gold);
    // The leaves are drawn from the outer pair inwards, so the middle one lies over its
    // neighbours.
    icon.shape("M18,66 C6,48 4,32 8,20 C22,26 30,40 32,62 Z M78,66 C90,48 92,32 88,20 C74,26 66,40 64,62 Z", leaf,
               stroke("M12,28 C18,38 23,48 25,62 M84,28 C78,38 73,48 71,62", 1.6f, rgb(0xa86a20)));
    icon.shape("M30,64 C20,44 22,26 32,12 C44,24 48,40 46,62 Z M66,64 C76,44 74,26 64,12 C52,24 48,40 50,62 Z", leaf,
               stroke("M32,20 C34,34 37,48 38,60 M64,20 C62,34 59,48 58,60", 1.6f, rgb(0xa86a20)));
    icon.shape("M48,4 C60,18 64,40 58,64 H38 C32,40 36,18 48,4 Z", leaf,
               stroke("M48,12 C42,24 41,34 43,44 M48,12 C54,24 55,34 53,44", 1.6f, rgb(0xa86a20)));
    // One pearl for the tip of each side leaf; the middle leaf has none.
    for (const auto& [x, y] : {std::pair(8.f, 18.f), {32.f, 10.f}, {64.f, 10.f}, {88.f, 18.f}})
        icon.shape(disc(x, y, 4.6f), {cream, 9, 1, .35f});
    icon.shape("M10,62 C30,72 66,72 86,62 L84,84 C64,93 32,93 12,84 Z", leaf,
               stroke("M13,68 C32,77 64,77 83,68 M14,80 C32,88 64,88 82,80", 1.6f, rgb(0xa86a20)));
    // The middle of the band is left free for the jewel.
    for (const auto& [x, y] : {std::pair(22.f, 76.f), {35.f, 79.f}, {61.f, 79.f}, {74.f, 76.f}})
        icon.shape(disc(x, y, 4), jade(rgb(0x4fb89a)));
    // Reaches from y = 42 to 76, across the middle leaf and the band, and so must follow both.
    icon.shape("M48,42 C58,50 60,62 48,76 C36,62 38,50 48,42 Z", {look.color, 9, .9f, .6f});
    glint(icon, 44, 54, 7);
}

}  // namespace

// The names are those used in records, and need not match the functions: "ring" is drawn by
// fingerRing.
const Things& jewels() {
    static const Things all = {
        {"necklace", necklace}, {"bracelet", bracelet}, {"ring", fingerRing}, {"collar", collar}, {"crown", crown}};
    return all;
}

}  // namespace drawing
