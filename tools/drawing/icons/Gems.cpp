// Gems: each kind has a cut of its own, and each level adds to its setting.
#include <algorithm>
#include <vector>

#include "Svg.h"
#include "Things.h"

namespace drawing {

namespace {

// A corner lies relative to the gem's middle at (0, 0), with y growing downwards, so that scaling
// and turning happen about that middle.
struct Corner {
    float x, y;
};
using Outline = std::vector<Corner>;

// Closes the outline by itself, so the first corner must not be repeated at the end.
std::string pathOf(const Outline& corners) {
    std::string path;
    for (const Corner& corner : corners) path += svg(path.empty() ? "M%,%" : " L%,%", corner.x, corner.y);
    return path + " Z";
}

// Scales about the middle; a part above 1 makes the outline larger, as set() does for the gold
// rim, and down then moves it.
Outline shrunk(const Outline& corners, float part, float down = 0) {
    Outline inner;
    for (const Corner& corner : corners) inner.push_back({corner.x * part, corner.y * part + down});
    return inner;
}

// Facets between the stone's edge and its table, each lit by where it looks.
std::string facets(const Outline& edge, const Outline& table, Vec color) {
    std::string all;
    // Corner i of the edge belongs to corner i of the table, so both outlines need the same count
    // and order.
    const size_t count = edge.size();
    for (size_t i = 0; i < count; ++i) {
        // The remainder joins the last corner to the first, which closes the ring of facets.
        const Corner &a = edge[i], &b = edge[(i + 1) % count], &c = table[(i + 1) % count], &d = table[i];
        // The added .01 keeps the division below from failing when the middle of an edge falls on
        // the gem's own middle.
        const float x = (a.x + b.x) / 2, y = (a.y + b.y) / 2, away = std::hypot(x, y) + .01f;
        // Runs from about -1 to 1, highest for facets that look up and left. The star's first edge
        // has its middle at (7.5, -35.5), which gives about .70 and so mixes in .38 of white.
        const float lit = (-x * .55f - y * .83f) / away;
        // Some of the light comes back from the far side.
        Vec tone = lit > 0 ? mix(color, {1, 1, 1}, lit * .55f) : mix(color, color * .36f, -lit);
        // Only odd facets are warmed, so dark ones stay beside them. In the star facet 3, at about
        // -.97, turns warm while facet 4, at about -.59, keeps its dark tone.
        if (lit < -.55f && i % 2) tone = mix(color, {1, .95f, .8f}, .3f);
        // Each facet is painted whole, then a lighter triangle splits it, and a bright line marks
        // the ridge from edge to table.
        all += filled(pathOf({a, b, c, d}), tone) +
               filled(pathOf({a, {x * 1.0f, y * 1.0f}, d}), mix(tone, {1, 1, 1}, .16f)) +
               stroke(pathOf({a, d}), .7f, mix(tone, {1, 1, 1}, .5f));
    }
    const Outline glass = shrunk(table, 1);
    // The gleam on the table spans corners 0, 1 and the last, and dips a fifth of the way towards
    // the opposite corner, so the corner an outline begins with decides where it lies.
    return all + filled(pathOf(glass), mix(color, {1, 1, 1}, .12f)) +
           filled(pathOf({glass[0], glass[1], {glass[count / 2].x * .2f, glass[count / 2].y * .2f}, glass[count - 1]}),
                  mix(color, {1, 1, 1}, .5f)) +
           stroke(pathOf(glass), .9f, mix(color, {1, 1, 1}, .6f));
}

// Leaves the icon placed at the stone; whoever draws next has to place it again.
void stone(Relief& icon, const Outline& edge, const Outline& table, Vec color, float x, float y, float size) {
    icon.place(svg("translate(% %) scale(%)", x, y, size));
    icon.shape(pathOf(edge), {color, 3, .5f, .8f, 0, true}, facets(edge, table, color));
}

// The stone in the middle, and more gold and light around it with each of its eight levels.
void set(Relief& icon, const Look& look, const Outline& edge, const Outline& table) {
    // The tests below are mostly "at least", so a level above 8 looks like 8. The caller in
    // Icons.cpp keeps it at 1 or more.
    const int level = look.level;
    // The stone gives up room as the setting grows: .74 at levels 3 to 5 and .66 from 6 on.
    const float size = level == 1 ? .94f : level == 2 ? .92f : level < 6 ? .74f : .66f;
    constexpr float middle = 47;
    // Draws copies at even turns about the gem's middle. Each draws upwards from its own origin,
    // towards negative y; 8 copies with a turn of 22.5 stand at 22.5, 67.5 and so on to 337.5
    // degrees.
    auto around = [&](int count, float turn, auto draw) {
        for (int i = 0; i < count; ++i) {
            icon.place(svg("translate(48 %) rotate(%)", middle, float(i) * 360 / float(count) + turn));
            draw();
        }
    };
    icon.place("");
    // What is drawn later covers what came before, so the setting is built from the back to the
    // front and the stone follows at the end.
    if (level >= 4) icon.glow(disc(48, middle, level >= 7 ? 38 : 33), mix(look.color, {1, 1, 1}, .35f), 14, .85f);
    if (level >= 8) around(12, 15, [&] { icon.mark(filled("M-3,-30 L0,-48 L3,-30 Z", rgb(0xfff3b0)), true); });
    if (level >= 7)
        around(4, 45,
               [&] { icon.shape("M-12,-28 C-14,-38 -6,-46 0,-47 C6,-46 14,-38 12,-28 Z", metal(rgb(0xf4f0ff))); });
    if (level >= 6)
        around(8, 0, [&] {
            icon.shape("M-9,-24 C-10,-35 -4,-42 0,-45 C4,-42 10,-35 9,-24 Z", lacquer(mix(look.color, black, .35f)));
        });
    // Half a step of turn sets these leaves between the eight of level 6, which they partly cover.
    if (level >= 3)
        around(8, 22.5f, [&] {
            icon.shape("M-9,-24 C-9,-33 -4,-38 0,-42 C4,-38 9,-33 9,-24 Z", metal(gold),
                       level >= 5 ? disc(0, -33, 3.4f, {1, 1, 1}) + disc(0, -33, 2.5f, look.color) : "");
        });
    if (level >= 2) {
        icon.place(svg("translate(48 %) scale(%)", middle, size));
        icon.shape(pathOf(shrunk(edge, 1.16f)), metal(gold));
    }
    stone(icon, edge, table, look.color, 48, middle, size);
    if (level == 2) {
        icon.place(svg("translate(48 %) scale(%)", middle, size));
        // A quarter of the corners per step gives four studs: corners 0, 2, 4, 6 of eight, or 0,
        // 3, 6, 9 of twelve. With fewer than four corners the step would be zero and the loop
        // would not end.
        for (size_t i = 0; i < edge.size(); i += edge.size() / 4)
            icon.shape(disc(edge[i].x * 1.04f, edge[i].y * 1.04f, 4.4f), metal(gold));
    }
    // The glints are given in coordinates of the whole icon, so the stone's placement has to go
    // first.
    icon.place("");
    glint(icon, 38, middle - 16, 7 + float(std::min(level, 6)));
    if (level >= 4) glint(icon, 68, middle + 18, 7);
    if (level >= 7) glint(icon, 74, 18, 8);
}

// A star with sharp corners, for those who attack.
void star(Relief& icon, const Look& look) {
    // Corners run clockwise from the top. The table is moved 4 down, so its top lies at -45 * .5 +
    // 4 = -18.5.
    const Outline edge = {{0, -45}, {15, -26}, {38, -6}, {22, 18}, {0, 43}, {-22, 18}, {-38, -6}, {-15, -26}};
    set(icon, look, edge, shrunk(edge, .5f, 4));
}

// A shield with steps, for those who defend.
void steps(Relief& icon, const Look& look) {
    const Outline edge = {{-20, -38}, {20, -38}, {34, -24}, {34, 24}, {20, 38}, {-20, 38}, {-34, 24}, {-34, -24}};
    set(icon, look, edge, shrunk(edge, .56f));
}

// A heart, for life.
void heart(Relief& icon, const Look& look) {
    // Begins at the notch, so the gleam on the table starts there.
    const Outline edge = {{0, -24}, {10, -35}, {25, -35}, {37, -22},  {34, -2},   {19, 20},
                          {0, 38},  {-19, 20}, {-34, -2}, {-37, -22}, {-25, -35}, {-10, -35}};
    set(icon, look, edge, shrunk(edge, .54f, -1));
}

}  // namespace

// Built at the first call and kept until the program ends, so the reference stays valid. The keys
// are what a record gives as its "thing".
const Things& gems() {
    static const Things all = {{"star-gem", star}, {"step-gem", steps}, {"heart-gem", heart}};
    return all;
}

}  // namespace drawing
