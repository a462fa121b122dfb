// What one swallows.
#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// Clears any placement first, so x and y count in the whole icon, and what the caller draws next
// does too. The size also serves as the depth of the rounding, so the pill is a dome right up to
// its middle. The stamp uses the same coordinates as the pill and shows only inside it.
void pill(Relief& icon, float x, float y, float size, Vec color, const std::string& stamp = "") {
    icon.place("");
    icon.shape(disc(x, y, size), {color, size, .85f, .25f}, stamp);
}

// Pills in a dish of celadon.
void pills(Relief& icon, const Look& look) {
    const Vec blue = rgb(0xcdeee8);
    // The inside of the dish comes first, then the pills, then its front wall, which makes the
    // pills lie in it.
    icon.shape(R"(<ellipse cx="48" cy="58" rx="41" ry="18"/>)", porcelain(rgb(0x4f8fa0)));
    pill(icon, 31, 46, 14, look.color);
    pill(icon, 64, 47, 14, look.color);
    pill(icon, 48, 30, 14, look.color);
    // The stamped pill is the last of the four and covers parts of the others. It reaches down to
    // y = 69, just behind the rim, which is at about 68.5 there.
    pill(icon, 48, 54, 15, look.color, stroke("M43,54 q5,-7 10,0 q-5,7 -10,0", 1.8f, mix(look.color, gold, .8f)));
    icon.shape(
        "M7,58 C20,72 76,72 89,58 C89,74 74,84 64,86 L62,92 H34 L32,86 C22,84 7,74 7,58 Z", porcelain(rgb(0x3f8296)),
        stroke("M9,63 C24,76 72,76 87,63", 2, blue) +
            stroke("M34,79 c-4,0 -4,-5 0,-5 c1,-4 7,-4 8,0 M54,79 c4,0 4,-5 0,-5 c-1,-4 -7,-4 -8,0", 1.8f, blue));
}

// One large pill on a leaf, stamped for whom it is.
void petPill(Relief& icon, const Look& look) {
    icon.shape("M6,66 C12,40 40,34 62,44 C78,50 86,62 92,84 C70,92 20,94 6,66 Z", cloth(rgb(0x4f9a58)),
               stroke("M10,68 C34,66 62,70 88,82 M34,67 L44,52 M34,68 L40,84 M56,72 L66,58 M56,72 L58,86", 1.8f,
                      rgb(0x2d6a40)));
    // A quarter of the pill's colour stays in the mark, so that it suits any colour given.
    const Vec mark = mix(look.color, rgb(0x1f3a24), .75f);
    // The stamp is a paw: one broad pad and four toes above it.
    pill(icon, 46, 42, 31, look.color,
         svg(R"(<ellipse cx="46" cy="50" rx="11" ry="9" fill="%"/>)", mark) + disc(31, 39, 4.8f, mark) +
             disc(40, 30, 5.2f, mark) + disc(52, 30, 5.2f, mark) + disc(61, 39, 4.8f, mark));
}

// The same for mounts, in a pouch of hemp.
void mountPill(Relief& icon, const Look& look) {
    const Vec hemp = rgb(0xb88a54);
    // The back of the pouch, darker than its front, has to come before the pill that stands in it.
    icon.shape("M12,50 C8,70 16,88 30,91 H66 C80,88 88,70 84,50 Z", cloth(hemp * .7f));
    const Vec mark = mix(look.color, rgb(0x3a2010), .8f);
    // The dots have the pill's own colour, so they look like holes in the horseshoe.
    pill(icon, 48, 38, 30, look.color,
         stroke("M36,52 C28,26 40,20 48,20 C56,20 68,26 60,52", 6.4f, mark) + disc(36, 34, 1.4f, look.color) +
             disc(60, 34, 1.4f, look.color) + disc(41, 25, 1.4f, look.color) + disc(55, 25, 1.4f, look.color));
    // The front of the pouch covers the foot of the pill, which reaches down to y = 68.
    icon.shape("M8,50 C20,62 30,54 40,62 C50,68 62,54 88,50 C92,72 82,90 66,92 H30 C14,90 4,72 8,50 Z", cloth(hemp),
               stroke("M20,66 V86 M32,68 V90 M46,72 V91 M60,68 V90 M74,62 V86", 1.2f, hemp * .72f));
    icon.shape(stroke("M8,68 C30,78 66,78 88,68", 4.4f), cloth(cinnabar));
}

// A pill that calls souls back, in a lotus from which they rise.
void soulPill(Relief& icon, const Look& look) {
    // The light goes first so that souls, petals and pill all stand before it.
    icon.glow(disc(48, 42, 30), mix(look.color, {1, 1, 1}, .3f), 14, .75f);
    const Material soul{mix(look.color, {1, 1, 1}, .72f), 5, .2f, .9f};
    // Both souls are one form, so they get their light, line and shadow in a single step.
    icon.shape("M20,46 C6,34 22,24 16,8 C30,16 34,32 27,46 Z M76,46 C90,34 74,24 80,8 C66,16 62,32 69,46 Z", soul);
    const Material petal{rgb(0xf6a0c0), 7, .25f, .5f};
    // The outer pair comes first, and the pair at 30 degrees overlaps it.
    for (float turn : {-62.f, 62.f, -30.f, 30.f}) {
        // Each petal turns about its foot at (48, 88). Its tip is 46 away, so a turn of 62 degrees
        // brings it to about (88.6, 66.4).
        icon.place(svg("translate(48 88) rotate(%)", turn));
        icon.shape("M0,0 C-15,-12 -14,-32 0,-46 C14,-32 15,-12 0,0 Z", petal,
                   filled("M0,-46 C-8,-37 -11,-30 -10,-22 C-4,-32 4,-32 10,-22 C11,-30 8,-37 0,-46 Z", rgb(0xe0568c)));
    }
    // Comes after the back petals and also ends their turn, on which the front petal below
    // depends.
    pill(icon, 48, 44, 22, look.color, stroke("M40,46 q8,-13 16,0 q-8,10 -13,2", 3, mix(look.color, gold, .85f)));
    // Covers the feet of the turned petals and the bottom of the pill.
    icon.shape("M22,72 C32,62 64,62 74,72 C70,88 58,92 48,92 C38,92 26,88 22,72 Z", petal,
               stroke("M48,68 V90 M36,68 C36,78 40,86 44,90 M60,68 C60,78 56,86 52,90", 1.5f, rgb(0xe0568c)));
}

// A gourd of blue glass on a cord, for what is clear as water.
void gourd(Relief& icon, const Look& look) {
    // The stopper comes before the gourd, whose neck then closes over its lower end.
    icon.shape("M42,6 C42,2 54,2 54,6 L53,18 H43 Z", lacquer(cinnabar));
    // The water is painted as a block down to y = 92, wider than the gourd in places; the gourd's
    // outline cuts it to size.
    icon.shape(
        "M48,13 C58,13 65,20 65,29 C65,36 61,40 60,43 C73,47 81,56 81,68 C81,83 66,91 48,91 C30,91 15,83 15,68 "
        "C15,56 23,47 36,43 C35,40 31,36 31,29 C31,20 38,13 48,13 Z",
        {mix(look.color, {1, 1, 1}, .22f), 14, 1, .75f},
        filled("M15,66 C27,59 38,71 50,65 C62,59 70,67 82,63 V92 H15 Z", look.color) +
            stroke("M15,66 C27,59 38,71 50,65 C62,59 70,67 82,63", 2, {1, 1, 1}));
    // The cord is tied at the waist, over the glass, and its loose ends come after the knot line.
    icon.shape(stroke("M36,43 C42,47 54,47 60,43", 5.6f), cloth(cinnabar));
    icon.shape(stroke("M58,45 C68,43 76,48 75,57 M60,46 C64,50 68,54 66,62", 2.6f), cloth(cinnabar));
    icon.shape("M39,52 C45,60 49,65 49,70 C49,76 45,80 39,80 C33,80 29,76 29,70 C29,65 33,60 39,52 Z",
               {rgb(0xe6fbff), 8, 1, .8f});
    glint(icon, 40, 24, 7);
}

void sweets(Relief& icon, const Look& look) {
    // The stick goes first, so that the sweets look threaded on it.
    icon.shape(stroke("M10,90 L82,10", 3.6f), wood(rgb(0xe2bd80)));
    for (int i = 0; i < 4; ++i) {
        // The steps of 14.4 and -16 have the slope of the stick, so all four stay on it, from (29,
        // 69) to (72.2, 21). They are about 21.5 apart with a radius of 13, so each covers a
        // little of the one before.
        const float x = 29 + float(i) * 14.4f, y = 69 - float(i) * 16.f;
        icon.shape(disc(x, y, 13), {look.color, 12, 1, .35f},
                   disc(x + 4, y + 5, 1.2f, rgb(0xffdf9a)) + disc(x - 2, y + 8, 1.1f, rgb(0xffdf9a)) +
                       disc(x + 8, y - 1, 1.1f, rgb(0xffdf9a)));
    }
}

}  // namespace

// The keys are the kinds a record may name; a new drawing can be reached only once it is entered
// here.
const Things& medicines() {
    static const Things all = {{"pills", pills},        {"pet-pill", petPill}, {"mount-pill", mountPill},
                               {"soul-pill", soulPill}, {"gourd", gourd},      {"sweets", sweets}};
    return all;
}

}  // namespace drawing
