// What people wear, by where on the body it goes.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// The two gaps take the starting point. All after it is relative, so the whole cloud moves with
// that point.
constexpr const char* curls = "M%,% c-6,0 -8,-7 -3,-9 c0,-6 9,-7 11,-2 c5,-2 9,3 6,7 c-2,4 -9,4 -14,4 Z";

std::string cloud(float x, float y, Vec color) { return filled(svg(curls, x, y), color); }

const Vec thread = mix(gold, {1, 1, .8f}, .25f);

std::string waves(Vec color) {
    std::string all = filled("M20,82 C34,72 62,72 76,82 V96 H20 Z", rgb(0x2f6fa8));
    // Each wave is a wide arc with a small one inside, about the same middle: the first go from 19
    // to 31 and from 22.4 to 27.6, both around 25. The step of 10 is less than the width of 12, so
    // neighbours overlap by 2.
    for (int i = 0; i < 6; ++i)
        all += stroke(svg("M%,92 a6,7 0 0 1 12,0 M%,92 a2.6,3 0 0 1 5.2,0", 19 + i * 10, 22.4f + float(i) * 10), 1.8f,
                      color);
    return all;
}

// What is embroidered on the skirt of a robe.
std::string embroidery(const std::string& style, Vec color) {
    if (style == "dragon") {
        constexpr const char* body = "M40,80 C34,70 44,64 50,70 C56,76 66,70 60,62 C56,56 46,56 42,58";
        // One line drawn three times, the widest first: the dark one of 7 shows as an edge of 1 on
        // both sides of the thread of 5, and the red runs down the middle. The waves come before
        // it and lie behind.
        return waves(thread) + stroke(body, 7, color * .5f) + stroke(body, 5, thread) + stroke(body, 1.4f, cinnabar);
    }
    // Three feathers from one point, each with a green eye near its lower end.
    if (style == "phoenix")
        return stroke("M50,62 C40,66 36,76 36,86 M50,62 C48,72 48,80 50,88 M50,62 C58,68 62,78 62,86", 3.4f, thread) +
               disc(36, 84, 4, rgb(0x3fb8a0)) + disc(50, 87, 4, rgb(0x3fb8a0)) + disc(62, 84, 4, rgb(0x3fb8a0));
    if (style == "wind")
        return stroke("M28,84 C40,72 50,86 62,76 C70,69 62,62 58,67 M33,70 C42,63 48,70 54,63", 3.2f, {1, .96f, 1});
    if (style == "clouds")
        return cloud(38, 78, thread) + cloud(54, 88, mix(color, {1, 1, 1}, .7f)) + cloud(40, 93, thread);
    // Other styles leave the skirt plain. The patches of "patched" are put on by robe() itself.
    return "";
}

// Over the shoulders of those who hold an office or fly.
void mantle(Relief& icon, const Look& look) {
    // Only dragon, phoenix and wind have something here; for other styles nothing is drawn. robe()
    // calls this after the collar and before the sash, so the mantle covers the one and is held by
    // the other.
    if (look.style == "dragon") {
        // Shoulders like eaves, and the dragon's face between them.
        icon.shape(
            "M34,14 C24,14 12,18 4,28 C12,28 18,32 22,38 L38,34 Z M62,14 C72,14 84,18 92,28 C84,28 78,32 74,38 "
            "L58,34 Z",
            metal(gold), stroke("M10,26 C20,22 28,24 34,30 M86,26 C76,22 68,24 62,30", 2, cinnabar));
        icon.shape(disc(48, 32, 11), lacquer(cinnabar),
                   stroke("M42,36 C40,28 48,24 53,28 C57,32 52,38 47,35 M53,28 l3,-3 M42,36 l-2,2", 2.6f, thread));
    } else if (look.style == "phoenix") {
        // A collar of clouds, from which ribbons hang.
        icon.shape(
            "M30,20 C34,40 30,62 22,84 L30,87 C38,64 42,44 40,24 Z M66,20 C62,40 66,62 74,84 L66,87 C58,64 54,44 "
            "56,24 Z",
            cloth(rgb(0x2f9a86)), stroke("M24,79 l8,3 M72,79 l-8,3", 3, thread));
        icon.shape(
            "M34,10 C26,10 18,16 14,24 C20,24 24,28 24,34 C30,32 36,34 38,40 C42,36 46,38 48,44 C50,38 54,36 58,40 "
            "C60,34 66,32 72,34 C72,28 76,24 82,24 C78,16 70,10 62,10 L48,26 Z",
            cloth(gold), stroke("M22,22 C28,24 32,28 40,33 M74,22 C68,24 64,28 56,33", 2.2f, cinnabar));
    } else if (look.style == "wind") {
        // A scarf that flies.
        icon.shape(
            "M34,12 C44,26 60,26 68,12 C80,12 86,2 94,6 C90,16 92,22 88,30 C80,22 74,30 64,30 C54,36 40,36 32,26 Z",
            cloth(rgb(0xe8f4ff)), stroke("M40,22 C52,30 64,24 72,18 C80,14 86,14 91,10", 1.6f, rgb(0x8fb4e0)));
    }
}

// Built from back to front: sleeves, body, lining, collar, mantle, sash, and what closes it. The
// level decides how rich the stuff is and the style what is on it, independently: a patched robe
// above level 1 has both gold trim and patches.
void robe(Relief& icon, const Look& look) {
    const bool fine = look.level > 1, rough = look.style == "patched";
    // Plain trim is the robe's own colour, half way to brown, and the lining is the same colour
    // made pale, so both follow look.color.
    const Vec color = look.color, trim = fine ? gold : mix(color, rgb(0x4a3a34), .5f),
              lining = mix(color, {1, 1, 1}, .72f);
    const Material stuff = fine ? Material{color, 6, .16f, .05f, .02f} : cloth(color);
    for (float end : {-1.f, 1.f}) {
        // One sleeve serves for both sides. The mirror takes x to 96 - x, so the cuff's edge at 5
        // comes to 91.
        icon.place(end < 0 ? "" : "translate(96 0) scale(-1 1)");
        icon.shape("M37,15 C27,18 20,28 14,42 C10,52 7,60 5,68 C12,74 22,76 29,73 C33,62 37,50 39,42 Z", stuff,
                   stroke("M5,68 C12,74 22,76 29,73", fine ? 8 : 6, trim) +
                       stroke("M24,36 C20,48 17,56 15,64", 1.4f, color * .7f));
    }
    // Without this the body and all after it would be mirrored like the second sleeve.
    icon.place("");
    // The trim of the hem comes after the embroidery and covers its lower end; patches go on top
    // of both.
    icon.shape(
        "M36,14 H60 C63,26 64,36 63,46 C68,62 72,78 73,89 C58,94 38,94 23,89 C24,78 28,62 33,46 C32,36 33,26 36,14 Z",
        stuff,
        stroke("M39,54 C37,66 34,76 32,84 M57,54 C60,66 63,76 64,84", 1.4f, color * .66f) +
            embroidery(look.style, color) + stroke("M23,89 C38,94 58,94 73,89", fine ? 7 : 4, trim) +
            (rough ? filled("M52,66 l11,-2 l2,10 l-11,2 Z", rgb(0xc9a070)) +
                         stroke("M52,66 l11,-2 l2,10 l-11,2 Z", 1.2f, rgb(0x5a4634)) +
                         filled("M32,73 l8,2 l-2,8 l-8,-2 Z", rgb(0x9a7a8a))
                   : ""));
    icon.shape("M40,12 L48,26 L56,12 L52,10 H44 Z", cloth(lining * .75f));
    icon.shape("M57,10 L64,14 C60,28 50,38 36,46 L33,41 C45,34 54,24 57,10 Z", cloth(fine ? trim : lining));
    // Drawn after the longer side of the collar, to lie over it where they cross.
    icon.shape("M39,10 L32,14 C34,24 39,30 45,35 L50,31 C44,26 40,19 39,10 Z", cloth(fine ? trim : lining));
    mantle(icon, look);
    const Vec sash = rough ? rgb(0x7a5a3c) : look.style == "phoenix" ? rgb(0x2f7f74) : rgb(0xb8392f);
    icon.shape("M32,43 C42,47 54,47 64,43 L65,52 C54,56 42,56 31,52 Z", fine ? lacquer(sash) : cloth(sash));
    // A fine sash is closed by a disc of jade, others by a knot with two ends.
    if (fine)
        icon.shape(disc(48, 50, 5), jade(rgb(0x7fd8bc)));
    else
        icon.shape("M45,48 L52,48 L55,66 L49,64 L46,69 L43,65 Z", cloth(sash));
}

// look.color is only for the curls at the sides and the plume; cap, band and stone keep their own
// colours. The band comes after the cap and hides its lower edge, and the stone sits on the band.
void hat(Relief& icon, const Look& look) {
    icon.shape(
        "M21,60 C9,64 8,76 13,88 L17,82 L21,88 C22,78 26,72 30,68 Z M75,60 C87,64 88,76 83,88 L79,82 L75,88 C74,78 "
        "70,72 66,68 Z",
        cloth(look.color), stroke("M14,84 C14,74 18,68 24,64 M82,84 C82,74 78,68 72,64", 1.4f, look.color * .6f));
    icon.shape("M22,60 C20,36 32,22 48,20 C64,22 76,36 74,60 Z", lacquer(rgb(0x3a3348)),
               stroke("M48,20 V60 M36,24 C30,34 29,46 30,60 M60,24 C66,34 67,46 66,60", 1.6f, gold));
    icon.shape(
        "M48,18 C40,20 30,14 31,5 C35,9 38,6 40,2 C43,7 46,4 48,0 C50,4 53,7 56,2 C58,6 61,9 65,5 C66,14 56,20 48,18 Z",
        cloth(look.color));
    icon.shape("M18,56 C36,50 60,50 78,56 L80,68 C60,62 36,62 16,68 Z", metal(gold),
               stroke("M20,62 C38,56 58,56 76,62", 1.4f, rgb(0xa86a20)));
    icon.shape("M48,44 L57,56 L48,69 L39,56 Z", {rgb(0x3fb8a0), 9, .9f, .6f, 0, true});
}

// One boot, drawn twice from the same paths. The far one goes first and is a little darker, so
// that the near one stands in front. In each, the cuff comes last and covers the upper edge of the
// shaft.
void boots(Relief& icon, const Look& look) {
    auto one = [&](const char* place, Vec color) {
        icon.place(place);
        icon.shape("M30,70 C29,76 30,80 31,82 H74 C84,82 88,74 83,66 C80,72 72,74 62,73 Z", cloth(rgb(0xf4ecdc)));
        icon.shape(
            "M28,14 C36,17 46,17 53,14 C52,30 52,44 56,54 C64,60 76,60 80,54 C84,50 88,56 85,62 C82,74 70,76 56,76 H30 "
            "C28,56 30,34 28,14 Z",
            cloth(color),
            stroke("M34,66 c-5,-1 -4,-8 1,-8 c1,-6 9,-5 9,0 c6,-2 9,5 4,8 Z", 2.4f, {1, 1, 1}) +
                stroke("M52,66 c4,-6 10,-3 13,-1 c5,3 10,0 12,-4", 2.2f, {1, 1, 1}) +
                stroke("M40,22 C39,34 39,44 40,50", 1.4f, color * .65f));
        icon.shape("M26,10 C36,14 46,14 55,10 L55,21 C46,25 36,25 26,21 Z", cloth(gold));
    };
    // The scale works before the shift: x = 30 becomes 30 * .94 - 18 = 10.2 here and 38.2 for the
    // near boot.
    one("translate(-18 -4) scale(.94)", look.color * .85f);
    one("translate(10 10) scale(.94)", look.color);
}

// Made like the boots, far glove first and darker. Only the hand takes look.color; the cuff is
// drawn over the wrist in a fixed blue.
void gloves(Relief& icon, const Look& look) {
    auto one = [&](const char* place, Vec color) {
        icon.place(place);
        icon.shape(
            "M32,58 C24,54 17,44 12,38 C9,33 15,28 20,32 L31,42 C29,30 28,20 28,14 C28,8 36,8 37,14 L40,32 L41,9 C41,3 "
            "50,3 50,9 L50,32 L54,12 C55,6 63,7 62,13 L59,36 L65,22 "
            "C67,17 74,19 72,25 C69,36 66,48 62,60 Z",
            {color, 5, .5f},
            stroke("M33,46 C42,42 52,42 62,46", 1.6f, color * .62f) +
                stroke("M35,52 l6,-3 l6,3 l6,-3 l7,3", 1.4f, gold));
        icon.shape(
            "M30,56 C40,60 54,60 64,56 L70,84 C56,90 38,90 24,84 Z", cloth(rgb(0x54688a)),
            stroke("M25,81 C38,87 56,87 69,81", 5, gold) + stroke("M38,62 L35,82 M55,62 L59,82", 1.4f, rgb(0x34445e)));
        icon.shape(disc(47, 69, 5), jade(rgb(0x8fd8ff)));
    };
    // Read from the right: turned about the middle of the icon, 48 48, then made smaller, then
    // moved. That middle ends at x = 27.4 here and 63.3 for the near glove.
    one("translate(-10 2) scale(.78) rotate(-14 48 48)", look.color * .84f);
    one("translate(22 10) scale(.86) rotate(10 48 48)", look.color);
}

}  // namespace

// Pairs the names by which clothes are asked for with the functions that draw them. The table is
// made at the first call and then shared; a new piece needs an entry here, as its function can't
// be reached from outside.
const Things& clothes() {
    static const Things all = {{"robe", robe}, {"hat", hat}, {"boots", boots}, {"gloves", gloves}};
    return all;
}

}  // namespace drawing
