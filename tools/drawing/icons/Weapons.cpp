// What one fights with. Weapons point to the upper right, so that the count beneath them can be read.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// For weapons drawn upright around x = 48. Read from the right: widen by 1.3 across that axis,
// keep the length, then turn 45 degrees clockwise about the icon's middle. A tip at (48,-12),
// above the icon while upright, lands near (90,6) and is inside it.
constexpr const char* slanted = "rotate(45 48 48) translate(48 0) scale(1.3 1) translate(-48 0)";

// The handle of several weapons, in the upright coordinates of whoever calls it. The wraps are
// painted on its surface rather than raised.
void grip(Relief& icon, float top, float length, Vec color) {
    std::string wraps;
    // A wrap every 4 pixels: top 72 and length 22 give strokes at 75, 79, 83, 87 and 91. They run
    // from 42 to 54, past both sides of the handle, so their round ends do not show on it.
    for (float y = top + 3; y < top + length; y += 4)
        wraps += stroke(svg("M42,% L54,%", y + 2, y - 2), 1.3f, color * .45f);
    icon.shape(svg(R"(<rect x="43.5" y="%" width="9" height="%" rx="2.5"/>)", top, length), wood(color), wraps);
}

// Uses the transform already set, so it hangs along with the weapon. The bead comes last and
// covers the place where cord and fringe meet.
void tassel(Relief& icon, Vec color) {
    icon.shape(stroke("M48,99 C38,101 32,92 30,84", 1.8f), cloth(gold));
    icon.shape("M27,80 C31,78 35,80 36,83 C35,90 32,97 26,103 L23,99 L20,100 L20,95 L17,94 C22,90 25,86 27,80 Z",
               cloth(color), stroke("M31,84 C29,91 27,95 23,99 M28,83 C26,89 24,92 20,95", 1, color * .55f));
    icon.shape(disc(31, 81, 4), metal(gold));
}

// Level 1 is a bamboo sword; from 2 on it is steel with a gold guard and a tassel; from 3 on it
// also glows and its stone turns from green to red.
void sword(Relief& icon, const Look& look) {
    const bool fine = look.level > 1;
    icon.place(slanted);
    // Painted first, so that the blade lies over it.
    if (look.level > 2) icon.glow("M48,-8 L56,6 V64 H40 V6 Z", mix(look.color, {1, 1, 1}, .3f), 12, .8f);
    // Before the pommel, whose disc around (48,97) then hides the start of the cord at (48,99).
    if (fine) tassel(icon, cinnabar);
    grip(icon, 72, 22, fine ? rgb(0x35506e) : rgb(0x6f9a4a));
    icon.shape(disc(48, 97, fine ? 6.f : 5.f), fine ? metal(gold) : wood(rgb(0xb98a4e)));
    if (fine)
        icon.shape("M48,-12 C53,-5 55.5,2 55,10 L54,66 H42 L41,10 C40.5,2 43,-5 48,-12 Z", steel(look.color),
                   stroke("M48,14 V60", 2.2f, mix(look.color, rgb(0x2f6f88), .75f)) +
                       stroke("M45,22 q3,-4 6,0 M45,32 q3,-4 6,0 M45,42 q3,-4 6,0", 1.2f, rgb(0x2f6f88)));
    else
        icon.shape("M48,-9 L54.5,3 L53.5,67 H42.5 L41.5,3 Z", steel(look.color));
    // The plain sword is finished in this branch and returns, so the guard and the stone below
    // belong to finer ones.
    if (!fine) {
        // A joint of bamboo holds the blade.
        icon.shape("M37,64 Q48,60 59,64 L58,72 Q48,75 38,72 Z", wood(rgb(0x8fbc5a)),
                   stroke("M38,68 Q48,71 58,68", 1.4f, rgb(0x4c7030)));
        icon.shape("M59,66 C65,58 70,58 74,60 C71,67 66,69 59,69 Z", cloth(rgb(0x74b24c)));
        return;
    }
    // Drawn after blade and grip because it hides the gap between them, from 66 to 72.
    icon.shape(
        "M48,60 C43,62 40,59 35,57 C28,55 23,60 25,66 C27,71 33,70 33,66 C38,74 43,74 48,74 C53,74 58,74 63,66 "
        "C63,70 69,71 71,66 C73,60 68,55 61,57 C56,59 53,62 48,60 Z",
        metal(gold));
    icon.shape(disc(48, 67, 4.2f), jade(look.level > 2 ? cinnabar : rgb(0x3fb89a)));
}

// The plain one that everybody begins with.
void ironSword(Relief& icon, const Look& look) {
    // Takes only the colour from `look`; level and style change nothing.
    icon.place(slanted);
    grip(icon, 70, 22, rgb(0x8a5c3a));
    icon.shape(disc(48, 95, 5), metal(rgb(0x9a938c)));
    // The groove and the nicks are darker shades of the blade's own colour, so they follow it.
    icon.shape("M48,4 L56,16 L55,66 H41 L40,16 Z", steel(look.color),
               stroke("M48,22 V60", 3, look.color * .72f) + stroke("M55,30 l-4,3 M41,44 l4,2", 1.6f, look.color * .5f));
    // Spans 64 to 72 and so covers the gap between the blade's end at 66 and the grip's start at
    // 70.
    icon.shape("M33,64 H63 L61,72 H35 Z", metal(rgb(0xa39a90)));
    icon.shape("M43,74 L54,79 L53,84 L42,79 Z M52,80 C59,80 62,88 70,86 L66,92 C59,93 55,88 51,85 Z",
               cloth(rgb(0xd8c8a4)));
}

void dagger(Relief& icon, const Look& look) {
    // Its own version of the slant, for a shorter weapon: 1.25 across, 1.02 along, and moved so
    // that y = 2 comes to 4 before the turn.
    icon.place("rotate(45 48 48) translate(48 4) scale(1.25 1.02) translate(-48 -2)");
    // A ring drawn as one arc that ends .1 beside its start, since SVG draws nothing for an arc
    // that ends where it began. It hangs below the point (48,96).
    icon.shape(stroke("M48,90 m0,6 a5,5 0 1 0 .1,0", 3.4f), metal(gold));
    grip(icon, 66, 24, rgb(0x7a3f52));
    // A leaf of willow.
    icon.shape("M48,0 C59,16 62,34 54,62 H42 C34,34 37,16 48,0 Z", steel(look.color),
               stroke("M48,12 V58 M48,26 l6,-6 M48,26 l-6,-6 M48,38 l7,-7 M48,38 l-7,-7 M48,50 l6,-6 M48,50 l-6,-6",
                      1.5f, mix(look.color, rgb(0x3f6a3a), .7f)));
    // Comes last to hide the gap between the blade's end at 62 and the grip's start at 66.
    icon.shape("M34,60 C40,64 56,64 62,60 C64,66 58,70 48,70 C38,70 32,66 34,60 Z", metal(gold));
}

// Levels above 1 share one richer form, with a jagged back, rings and a glow; there is no further
// step at 3.
void blade(Relief& icon, const Look& look) {
    const bool fine = look.level > 1;
    icon.place(slanted);
    if (fine) icon.glow("M40,66 C38,40 36,14 50,-8 C62,10 63,40 58,66 Z", rgb(0xffa24a), 10, .55f);
    icon.shape("M48,96 C42,104 32,102 24,94 L29,92 L27,86 L33,88 C38,92 42,90 48,92 Z", cloth(cinnabar));
    grip(icon, 70, 22, fine ? rgb(0x50323a) : rgb(0x9a6a42));
    icon.shape(stroke("M48,92 m0,0 a5.5,5.5 0 1 0 .1,0", 3.6f), metal(fine ? gold : rgb(0xb0a89c)));
    if (fine) {
        // A back like a mountain's crest, with rings.
        icon.shape(
            "M41,67 L39,52 L34,47 L38,40 L32,33 L37,26 L32,18 L38,11 C40,2 46,-6 55,-13 C64,2 66,26 61,46 C59,56 57,62 "
            "56,67 Z",
            steel(look.color),
            stroke("M42,62 L41,16", 3, rgb(0x8a4a2c)) + stroke("M47,60 C48,40 48,20 54,2", 1.6f, rgb(0xfff0c8)));
        // Rings 8 across at steps of 13.5, so they stay apart. They follow the blade and therefore
        // lie on it, along its jagged back.
        for (float y : {20.f, 33.5f, 47.f}) icon.shape(stroke(svg("M36,% a4,4 0 1 0 .1,0", y), 2.2f), metal(gold));
    } else {
        icon.shape("M42,68 C39,44 40,20 41,6 L56,-8 C64,10 65,34 59,54 C57,60 56,64 56,68 Z", steel(look.color),
                   stroke("M45,62 C43,44 44,24 45,10", 2.6f, look.color * .62f));
    }
    // Reaches from 64.4 to 73.6, over the joint of blade and grip in both forms.
    icon.shape(R"(<ellipse cx="48.5" cy="69" rx="14" ry="4.6"/>)", metal(fine ? gold : rgb(0xa0968c)));
}

void axe(Relief& icon, const Look& look) {
    // Puts the shaft's axis at 44 instead of 48 before the turn, which makes room for a head that
    // stands out to one side.
    icon.place("rotate(38 48 48) translate(44 0) scale(1.16 1) translate(-48 0)");
    icon.shape(stroke("M48,4 C46,40 50,70 47,100", 8), wood(rgb(0xb07a48)),
               stroke("M47,30 C46,50 50,70 47,96", 1.2f, rgb(0x7a4e2c)));
    icon.shape("M42,8 H56 L59,12 C66,9 72,2 76,-4 C84,12 84,34 75,48 C71,40 66,35 58,34 L54,38 H42 Z",
               steel(look.color),
               stroke("M77,2 C82,14 81,32 75,42", 3.4f, rgb(0xf4fbff)) + stroke("M62,15 V31", 1.8f, look.color * .6f));
    // The binding has to follow both shaft and head, as it crosses over them.
    icon.shape(stroke("M43,15 L54,20 M43,22 L54,27", 3), cloth(rgb(0xc9a06a)));
}

void fan(Relief& icon, const Look& look) {
    const bool fine = look.level > 1;
    const Vec tip = fine ? rgb(0x2d6fb8) : rgb(0x8d99a4);
    // An odd number, so that one feather stands in the middle and can lie on top.
    const int feathers = fine ? 9 : 7;
    if (fine) icon.glow(disc(48, 42, 32), rgb(0x8fd0ff), 12, .55f);
    // The outer ones lie beneath.
    for (int i = 0; i < feathers; ++i) {
        // Goes from both ends towards the middle: nine feathers are drawn as 0, 8, 1, 7, 2, 6, 3,
        // 5, 4.
        const int from = i / 2, at = i == feathers - 1 ? feathers / 2 : i % 2 ? feathers - 1 - from : from;
        // Spreads them evenly about 0: nine run from -73 to 73 degrees in steps of 18.25, seven
        // from -62 to 62.
        const float turn = (float(at) / float(feathers - 1) - .5f) * (fine ? 146.f : 124.f);
        // The feather's axis at 48 is moved onto the pivot at (44,74). The 10 degrees are the
        // handle's own tilt, set again below, so the fan stays even about its handle.
        icon.place(svg("rotate(% 44 74) translate(-4 0)", turn + 10));
        icon.shape("M48,70 C41,56 38,34 41,18 C43,10 46,7 48,6 C50,7 53,10 55,18 C58,34 55,56 48,70 Z",
                   cloth(look.color),
                   filled("M40,24 C42,12 45,7 48,6 C51,7 54,12 56,24 C52,19 44,19 40,24 Z", tip) +
                       (fine ? disc(48, 25, 4.6f, gold) + disc(48, 25, 2.8f, rgb(0x1d8a7c)) : "") +
                       stroke("M48,68 V12", 1.2f, look.color * .7f) +
                       stroke("M42,40 l5,5 M54,46 l-5,5", 1, look.color * .75f));
    }
    // The handle and its plate follow the feathers to hide where their feet meet.
    icon.place("rotate(10 44 74)");
    icon.shape("M41,70 L47,70 L46.5,94 Q44,97 41.5,94 Z", fine ? jade(rgb(0x4fb89c)) : wood(rgb(0xa8744a)));
    icon.shape("M30,66 C34,56 54,56 58,66 C56,76 50,79 44,79 C38,79 32,76 30,66 Z",
               fine ? metal(gold) : lacquer(rgb(0xa8483a)));
    if (fine) icon.shape(disc(44, 68, 5), jade(rgb(0x3fa8e0)));
}

// Woven of rattan and bamboo, with a tiger's brow.
void shield(Relief& icon, const Look& look) {
    std::string weave;
    for (int ring = 0; ring < 5; ++ring)
        weave += svg(R"(<circle cx="48" cy="47" r="%" fill="none" stroke="%" stroke-width="1.4"/>)", 12 + ring * 6,
                     look.color * .6f);
    // Twenty spokes, 18 degrees apart. They are 37 long on a disc of radius 34, so no loose ends
    // show.
    for (int i = 0; i < 20; ++i)
        weave +=
            stroke(svg("M48,47 L%,%", 48 + std::sin(float(i) * pi / 10) * 37, 47 + std::cos(float(i) * pi / 10) * 37),
                   1.3f, look.color * .66f);
    // The face laid on it has radius 34 against 42 here, so a green rim 8 wide stays in sight, and
    // the short strokes sit there.
    icon.shape(disc(48, 47, 42), wood(rgb(0x7fb04c)),
               stroke("M48,8 v6 M48,80 v6 M9,47 h6 M81,47 h6 M20,19 l5,5 M71,70 l5,5 M76,19 l-5,5 M25,70 l-5,5", 3,
                      rgb(0x45682a)));
    // Rises over 26 of its 34 pixels, so the face is a dome rather than a plate with a rounded
    // edge.
    icon.shape(disc(48, 47, 34), {look.color, 26, .15f, 0, .05f}, weave);
    icon.shape("M30,30 C38,36 58,36 66,30 C70,40 70,52 64,60 C58,68 38,68 32,60 C26,52 26,40 30,30 Z", metal(gold),
               stroke("M40,37 H56 M42,43 H54 M48,37 V49", 3, rgb(0x7a3a18)) +
                   filled("M34,46 L43,51 L34,53 Z M62,46 L53,51 L62,53 Z", cinnabar) +
                   stroke("M41,60 q7,4 14,0", 2.4f, rgb(0x7a3a18)));
}

}  // namespace

// A new weapon needs an entry here to be found by name. Apart from the shield, these functions set
// a transform and leave it on the icon, so whoever draws on it afterwards has to place anew.
const Things& weapons() {
    static const Things all = {
        {"sword", sword}, {"iron-sword", ironSword}, {"dagger", dagger}, {"blade", blade}, {"axe", axe},
        {"fan", fan},     {"shield", shield}};
    return all;
}

}  // namespace drawing
