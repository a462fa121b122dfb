// What is written and painted, and what it comes in.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

void talisman(Relief& icon, const Look& look) {
    // The turn stays in force for the whole talisman, flames included, so everything below is
    // written as if the sheet stood upright.
    icon.place("rotate(9 48 48)");
    icon.glow("M30,6 H68 V88 H30 Z", rgb(0xff9a3a), 12, .6f);
    const Vec ink = rgb(0xb8241a);
    // The lower edge is ragged by its corners, while the writing is only paint and follows the
    // light of the paper.
    icon.shape("M28,7 L66,5 L68,84 L61,80 L56,88 L49,82 L42,89 L36,82 L29,87 Z", paper(look.color),
               stroke("M32,11 L62,10 L63,76 M32,11 V78", 1.2f, ink) +
                   filled("M47,13 C52,18 58,24 53,30 C51,27 50,26 49,23 C47,28 42,30 42,25 C42,20 47,19 47,13 Z", ink) +
                   stroke("M37,37 H58", 3.6f, ink) +
                   stroke("M47,33 C47,44 40,50 36,52 M48,42 C52,48 56,50 60,51", 3, ink) +
                   stroke("M38,59 H57 V68 H38 Z M47,55 V76", 2.6f, ink) + stroke("M38,76 q9,-5 20,0", 2.4f, ink));
    // It begins to burn.
    icon.shape("M60,22 C72,16 66,6 74,0 C76,8 86,12 82,24 C80,32 70,34 64,30 Z", {rgb(0xf4642a), 7, .3f, .9f});
    // The yellow heart of the flame lies inside the red one and has to follow it.
    icon.shape("M67,26 C73,22 71,16 75,12 C79,18 79,28 70,28 Z", {rgb(0xffd860), 5, .2f, 1});
}

// One's share of a god: her flower in a frame of gold.
void card(Relief& icon, const Look& look) {
    icon.place("rotate(-7 48 48)");
    // The frame is a full plate of gold; the sheet laid on it leaves only its border to be seen.
    icon.shape("M22,4 H74 Q80,4 80,10 V84 Q80,90 74,90 H22 Q16,90 16,84 V10 Q16,4 22,4 Z", metal(gold));
    // The picture is collected as paint first. It is a pixel wider than the sheet on each side, so
    // no bare paper shows at the edges.
    std::string sky = filled("M22,10 H74 V84 H22 Z", mix(look.color, rgb(0xfff6e4), .75f)) +
                      disc(48, 36, 21, rgb(0xfff3c0)) +
                      filled("M22,70 C34,62 44,74 56,68 C64,64 70,70 74,67 V84 H22 Z", rgb(0x58a8a8)) +
                      stroke("M26,77 q6,-4 12,0 q6,4 12,0 q6,-4 12,0 q5,3 9,0", 1.6f, rgb(0xd8f4f0));
    icon.shape("M23,11 H73 V83 H23 Z", paper(cream), sky);
    // Petals go in pairs from the outside to the middle, and the upright one lies on top.
    for (float turn : {-66.f, 66.f, -38.f, 38.f, 0.f}) {
        // Placing replaces the earlier transform, so the turn of the card is repeated before that
        // of the petal.
        icon.place(svg("rotate(-7 48 48) translate(48 66) rotate(%)", turn));
        icon.shape("M0,0 C-13,-12 -13,-28 0,-40 C13,-28 13,-12 0,0 Z", {look.color, 9, .2f, .5f},
                   filled("M0,-40 C-7,-32 -9,-26 -8,-20 C-3,-28 3,-28 8,-20 C9,-26 7,-32 0,-40 Z",
                          mix(look.color, rgb(0xd83a78), .55f)));
    }
    // Back to the turn of the card alone, for the leaf that covers the feet of the petals.
    icon.place("rotate(-7 48 48)");
    icon.shape("M26,66 C36,60 60,60 70,66 C62,76 34,76 26,66 Z", cloth(rgb(0x3f9a74)));
}

// A box of brocade with a lock of gold, a little open.
void box(Relief& icon, const Look& look) {
    // The light from inside lies behind the lid and shows around it.
    icon.glow("M14,40 H82 L74,16 H22 Z", rgb(0xffd25a), 14, .9f);
    // Five lens-shaped marks in a row at height top, from x = 13 in steps of 15, so the last ends
    // at 83. The lid and the body share it.
    auto pattern = [&](float top) {
        std::string all;
        for (int i = 0; i < 5; ++i)
            all += stroke(svg("M%,% q5,-7 10,0 q-5,7 -10,0", 13 + i * 15, top), 1.5f, mix(look.color, gold, .75f));
        return all;
    };
    icon.shape("M12,34 C14,16 24,8 34,8 H62 C72,8 82,16 84,34 L80,38 H16 Z", lacquer(look.color), pattern(24));
    // The bright gap between lid and body; the body is drawn next and covers its lower edge.
    icon.shape("M16,36 H80 L78,48 H18 Z", {rgb(0xffe9a0), 3, 0, 1});
    icon.shape("M11,46 H85 L81,86 Q80,90 75,90 H21 Q16,90 15,86 Z", lacquer(look.color), pattern(74));
    // All mounts are separate outlines in one path, so they are lit together and cast no shadow on
    // each other.
    icon.shape(
        "M9,43 H87 V54 H9 Z M11,30 C13,26 15,24 17,23 L22,38 H11 Z M85,30 C83,26 81,24 79,23 L74,38 H85 Z M14,78 "
        "L26,90 H18 Q15,89 14,78 Z M82,78 L70,90 H78 Q81,89 82,78 Z",
        metal(gold));
    // Comes after the band of gold, on which it lies.
    icon.shape("M38,42 H58 V60 Q48,70 38,60 Z", metal(gold),
               disc(48, 53, 3.6f, black) + stroke("M48,54 V60", 2.8f, black));
    glint(icon, 30, 34, 8);
    glint(icon, 64, 28, 6);
}

}  // namespace

// Each name leads to the function that draws it, and the reference stays valid while the program
// runs.
const Things& papers() {
    static const Things all = {{"talisman", talisman}, {"card", card}, {"box", box}};
    return all;
}

}  // namespace drawing
