/*
 * Paints a skill's icon from a record by looking up its sect, its motif and the figure the motif
 * stands in, then laying them on a Relief from back to front: ground, metal disc, dim motif, glow,
 * motif. The lookups throw an Error for a name their table lacks. Relief keeps the transform and
 * the ink strength from one call to the next, so the steps here depend on their order, and
 * drawSkill puts both back when it has changed them.
 */
#include "Skills.h"

#include <map>

#include "Motifs.h"
#include "Svg.h"
#include "stage/base/Error.h"

namespace drawing {

using namespace stage;

namespace {

// The colours of a sect, and what its ground is strewn with.
struct Sect {
    Vec light, main, accent, deep;
    // SVG path data without colour or width; drawSkill strokes it 3 wide, and draw() never reads
    // it.
    const char* ground;  // flat strokes on the whole plate
};

const Sect& sectOf(const std::string& name) {
    // Built on the first call and kept until the program ends, so the references handed out stay
    // valid.
    static const std::map<std::string, Sect> all = {
        {"wandering",
         {rgb(0xfdf3dc), rgb(0xd8a868), rgb(0xf2bc4a), rgb(0x5a3a30),
          "M-6,70 C20,52 40,84 66,64 S100,62 104,50 M-6,30 C16,14 34,40 60,22 S94,24 104,8"}},
        {"azure",
         {rgb(0xf2fbff), rgb(0x62b4f0), rgb(0xffd56a), rgb(0x174a8c),
          "M-4,82 q10,-14 22,-4 q8,-14 24,-4 q12,-12 24,2 q14,-8 34,4 M-4,26 q12,-12 22,0 q10,-12 22,0 M60,14 q10,-12 "
          "20,0 q8,-8 20,0"}},
        {"gale",
         {rgb(0xf0fff6), rgb(0x58d8a8), rgb(0xffe07a), rgb(0x0f5c54),
          "M-4,88 C30,80 60,50 100,44 M-4,64 C26,58 50,30 100,20 M-4,38 C16,32 36,12 60,-4"}},
        {"sand",
         {rgb(0xfff6d8), rgb(0xf0b050), rgb(0xff7a3a), rgb(0x7c4616),
          "M-4,60 q13,-14 26,0 t26,0 t26,0 t26,0 M-4,76 q13,-14 26,0 t26,0 t26,0 t26,0 M-4,92 q13,-14 26,0 t26,0 t26,0 "
          "t26,0"}},
        {"peak",
         {rgb(0xf6f0e8), rgb(0xb49a88), rgb(0xf08a50), rgb(0x463a4c),
          "M-4,40 L20,10 L36,30 L58,4 L100,48 M-4,78 L26,46 L46,66 L72,38 L100,70"}},
        {"fire",
         {rgb(0xfff4c4), rgb(0xff8438), rgb(0xffd23a), rgb(0x8c1c1a),
          "M4,100 C-4,70 22,66 14,40 C34,54 26,80 34,100 M50,100 C42,76 62,70 58,50 C76,62 68,84 74,100 M84,100 C80,84 "
          "94,78 92,60"}},
        {"thunder",
         {rgb(0xf8f4ff), rgb(0xa68cff), rgb(0xffe45a), rgb(0x38207c),
          "M14,-4 L4,26 L18,28 L6,62 M84,30 L74,60 L88,62 L78,100 M60,-4 L54,16 L64,18 L56,36"}},
        {"frost",
         {rgb(0xf6ffff), rgb(0x7ad8f4), rgb(0xc8f4ff), rgb(0x1a5a84),
          "M16,8 V30 M6,13 L26,25 M26,13 L6,25 M80,62 V86 M70,68 L90,80 M90,68 L70,80 M76,12 V24 M70,15 L82,21"}},
        {"spring",
         {rgb(0xf8ffe0), rgb(0x8cd858), rgb(0xffb8c8), rgb(0x205c38),
          "M-4,90 C10,60 30,60 44,78 M100,24 C84,44 66,40 56,20 M4,10 C14,30 10,44 -4,50 M70,100 C72,80 84,74 100,76"}},
        {"music",
         {rgb(0xfff4fc), rgb(0xf08cc4), rgb(0xffd88a), rgb(0x6c2464),
          "M-4,34 C30,20 60,60 100,40 M-4,44 C30,30 60,70 100,50 M-4,54 C30,40 60,80 100,60 M-4,64 C30,50 60,90 "
          "100,70"}},
    };
    auto found = all.find(name);
    if (found == all.end()) throw Error("there is no sect " + name);
    return found->second;
}

// Where a motif stands, once or several times, the last in front.
const std::vector<std::string>& figure(const std::string& name) {
    // Transforms around the icon's middle, since draw() puts "translate(48 48)" before them. SVG
    // applies the rightmost first: "translate(0 30) rotate(62) translate(0 -32) scale(.8)" shrinks
    // the motif, lifts it by 32, swings it and lowers it by 30, so a fan turns about a point 30
    // below the middle. Order matters too: in a row the larger middle one comes last and covers
    // its neighbours.
    static const std::map<std::string, std::vector<std::string>> all = {
        {"", {"scale(1.06)"}},
        {"slanted", {"rotate(42) scale(1.06)"}},
        {"falling", {"rotate(205) scale(1.06)"}},
        {"small", {"translate(-13 13) scale(.66)"}},
        {"pair", {"translate(13 -11) scale(.7)", "translate(-12 12) scale(.78)"}},
        {"crossed", {"rotate(42) scale(1)", "rotate(-42) scale(1)"}},
        {"three", {"translate(20 -14) scale(.56)", "translate(-20 -4) scale(.56)", "translate(6 18) scale(.6)"}},
        {"row", {"translate(-23 6) scale(.62)", "translate(23 6) scale(.62)", "translate(0 0) scale(.86)"}},
        {"fan",
         {"translate(0 30) rotate(-62) translate(0 -32) scale(.8)",
          "translate(0 30) rotate(62) translate(0 -32) scale(.8)",
          "translate(0 30) rotate(-32) translate(0 -36) scale(.84)",
          "translate(0 30) rotate(32) translate(0 -36) scale(.84)", "translate(0 -6) scale(.9)"}},
        {"wheel",
         {"rotate(0) translate(0 -23) scale(.5)", "rotate(60) translate(0 -23) scale(.5)",
          "rotate(120) translate(0 -23) scale(.5)", "rotate(180) translate(0 -23) scale(.5)",
          "rotate(240) translate(0 -23) scale(.5)", "rotate(300) translate(0 -23) scale(.5)"}},
        {"rain",
         {"translate(25 -9) rotate(200) scale(.62)", "translate(-25 -4) rotate(200) scale(.62)",
          "translate(0 8) rotate(200) scale(.78)"}},
        {"inner", {"scale(.72)"}},
        {"echoes",
         {"translate(16 -8) rotate(24) scale(.62)", "translate(4 0) rotate(24) scale(.78)",
          "translate(-10 6) rotate(24) scale(.96)"}},
    };
    auto found = all.find(name);
    if (found == all.end()) throw Error("motifs cannot stand as " + name);
    return found->second;
}

const std::vector<Piece>& motifOf(const std::string& name) {
    auto found = motifs().find(name);
    if (found == motifs().end()) throw Error("there is no motif " + name);
    return found->second;
}

// Paints one copy of a motif, piece by piece in the order listed. A flat piece is a mark clipped
// to what already stands, so it needs something beneath it; the others are raised and cover what
// came before.
void draw(Relief& icon, const std::string& name, const std::string& place, const Sect& sect) {
    icon.place("translate(48 48) " + place);
    for (const Piece& piece : motifOf(name)) {
        const Vec color = piece.tone == Tone::light    ? sect.light
                          : piece.tone == Tone::main   ? sect.main
                          : piece.tone == Tone::accent ? sect.accent
                                                       : sect.deep;
        // A line width above 0 makes the path a stroke, 0 or less fills it.
        const std::string form = piece.line > 0 ? stroke(piece.path, piece.line, color) : filled(piece.path, color);
        if (piece.flat)
            icon.mark(form);
        else
            icon.shape(form, {color, 5, .45f, .3f});
    }
}

// Gathers the raised pieces into one form for the glow. Flat ones are left out, as they lie on the
// others, and colours are left at their default because glow() is given its own.
std::string whole(const std::string& name) {
    std::string form;
    for (const Piece& piece : motifOf(name))
        if (!piece.flat) form += piece.line > 0 ? stroke(piece.path, piece.line) : filled(piece.path, {});
    return form;
}

// A ground over the full 96 by 96 pixels. Its bright spot sits up and left of the middle, to agree
// with the light on the shapes. The positions are fractions because svg() would take a percent
// sign for a slot to fill.
std::string plate(const Vec& inner, const Vec& outer) {
    return svg(R"svg(<defs><radialGradient id="g" cx=".42" cy=".36" r=".78"><stop offset="0" stop-color="%"/>
               <stop offset="1" stop-color="%"/></radialGradient></defs><rect width="96" height="96" fill="url(#g)"/>)svg",
               inner, outer);
}

}  // namespace

void drawSkill(Relief& icon, const Record& source) {
    const Sect& sect = sectOf(source.str("sect"));
    const std::string motif = source.str("motif"), behind = source.str("behind");
    // A medal is always round; what sets it apart is that it gets no plate, so nothing is painted
    // around its disc.
    const bool medal = source.flag("medal"), round = medal || source.flag("round");
    const Vec dark = sect.deep * .42f;

    if (!medal) {
        // The plate needs `outside`, as nothing stands yet that it could be clipped to. The
        // strokes after it are clipped, so they have to follow it.
        icon.mark(round ? plate(sect.deep * .62f, dark) : plate(mix(sect.deep, sect.main, .78f), sect.deep * .55f),
                  true);
        icon.mark(stroke(sect.ground, 3, round ? sect.deep * .85f : mix(sect.deep, sect.main, .42f)));
    }
    if (round) {
        // The gold disc reaches 43 from the middle and the one on it 36.5, which leaves a rim 6.5
        // wide.
        icon.shape(disc(48, 48, 43), metal(mix(gold, sect.main, .25f)));
        icon.shape(disc(48, 48, 36.5f), {mix(sect.deep, sect.main, .2f), 4, .2f});
    }
    // Fits the motif into the inner disc: what lies 48 from the middle comes to 48 * .76 = 36.48,
    // just within 36.5. A figure's own scale multiplies with this.
    const float size = round ? .76f : 1;
    if (!behind.empty()) {
        // Dim, so that it does not quarrel with what is in front.
        const Sect dim{mix(sect.deep, sect.light, .62f), mix(sect.deep, sect.main, .75f),
                       mix(sect.deep, sect.accent, .7f), sect.deep * .8f, ""};
        // Relief remembers the strength, so it must be back at 1 before the motif in front is
        // drawn.
        icon.lines(.5f);
        // On a square ground it is enlarged to 1.08 and moved 3 right and 3 up, to show past the
        // motif in front. On a round one it stays centred at .76 * 1.08, written as 0.82.
        draw(icon, behind, svg("translate(% %) scale(%)", round ? 0 : 3, round ? 0 : -3, size * 1.08f), dim);
        icon.lines(1);
    }
    // An unknown figure throws only here, after the ground has been painted.
    const std::vector<std::string>& places = figure(source.str("as"));
    // All glows come before the first motif, so that the light of one copy does not fall on
    // another.
    if (!round)
        for (const std::string& place : places) {
            // `size` can be left out here because it is 1 whenever the icon is not round.
            icon.place("translate(48 48) " + place);
            icon.glow(whole(motif), mix(sect.main, sect.light, .6f), 10, .6f);
        }
    // The scale stands before the place, so it shrinks the distances between copies along with the
    // copies: in a round row the side ones move from 23 to about 17.5 from the middle.
    for (const std::string& place : places) draw(icon, motif, svg("scale(%) %", size, place), sect);
    // Otherwise whatever is drawn on this icon next would be shifted and scaled as the last copy
    // was.
    icon.place("");
}

}  // namespace drawing
