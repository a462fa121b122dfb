/*
 * Builds models from tubes, limbs, balls and boxes, as shared lists of corners and triangles
 * divided into parts. A shape opens its part with begin(), which takes over the settings in force,
 * adds its corners and triangles, and closes with end(). Limbs and balls are lists of rings handed
 * to tube(). Turn, scale and position apply while a corner is added, so they must be set before
 * the shape; tipping and rolling move the corners that are already there.
 */
#include "Model.h"

#include <algorithm>
#include <utility>

namespace drawing {

namespace {
// The same way without bends: in large pictures one would see them.
std::vector<Model::Knot> rounded(const std::vector<Model::Knot>& path) {
    // A Catmull-Rom curve, which passes through every knot, in four steps for each stretch: 3
    // knots become 9. At the ends a knot stands in for its missing neighbour.
    std::vector<Model::Knot> smooth;
    auto curve = [](auto a, auto b, auto c, auto d, float t) {
        return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) *
               .5f;
    };
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        const Model::Knot &a = path[i ? i - 1 : 0], &b = path[i], &c = path[i + 1],
                          &d = path[std::min(i + 2, path.size() - 1)];
        // At 0 the curve is at the knot itself; 1 is left to the next stretch, so the last knot is
        // added after the loop. The curve of the radii can swing below 0, hence the lower limit.
        for (float t : {0.f, .25f, .5f, .75f})
            smooth.push_back(
                {curve(a.at, b.at, c.at, d.at, t), std::max(.3f, curve(a.radius, b.radius, c.radius, d.radius, t))});
    }
    smooth.push_back(path.back());
    return smooth;
}

// Smaller things need fewer corners.
int segmentsFor(const std::vector<Model::Ring>& rings, int folds, float scale) {
    float widest = 0;
    for (const Model::Ring& ring : rings) widest = std::max({widest, ring.side.length(), ring.front.length()});
    // A radius of 10 at scale 1 gives 15 segments. Folds may exceed the 48, since each needs five
    // segments to show: 12 folds take 60.
    int wanted = 7 + int(widest * scale * .8f);
    return std::max(std::min(wanted, 48), folds * 5);
}
}  // namespace

void Model::begin() {
    int paint = next_ ? int(paints_.size()) : -1;
    // A paint serves one part only: taking it leaves none for the next, which then gets -1. Its
    // index is the list's size before it is appended.
    if (next_) paints_.push_back(std::exchange(next_, nullptr));
    parts_.push_back({triangles_.size(), triangles_.size(), layer, group, lined, lit, paint});
}

void Model::clear() {
    // Saves the memory of the two large lists through the reset, while everything else, settings
    // included, returns to its defaults.
    std::vector<Corner> corners = std::move(corners_);
    std::vector<uint32_t> triangles = std::move(triangles_);
    *this = Model();
    corners.clear();
    triangles.clear();
    corners_ = std::move(corners);
    triangles_ = std::move(triangles);
}

// Turns, then scales, then moves. The normal is only turned, as it is a direction, and `own` stays
// as it was for the paints.
uint32_t Model::add(const Corner& corner) {
    Corner placed = corner;
    if (turn != 0) {
        Turn turned(turn);
        placed.place = turned(corner.place);
        placed.normal = turned(corner.normal);
    }
    placed.place = placed.place * scale + at;
    corners_.push_back(placed);
    return uint32_t(corners_.size() - 1);
}

Model Model::flattened(Vec fall) const {
    Model flat;
    flat.corners_ = corners_;
    flat.triangles_ = triangles_;
    for (Corner& corner : flat.corners_) {
        // Corners below the ground count as lying on it. One 10 high moves by ten times `fall`:
        // with {.42, -.3, 0} that is 4.2 and -3.
        float high = std::max(0.f, corner.place.z);
        corner = {Vec{corner.place.x, corner.place.y, 0} + fall * high, {0, 0, 1}, {}, {}};
    }
    // A single part over all triangles, without lines, light or paint, as only the outline
    // matters.
    flat.parts_ = {{0, triangles_.size(), 0, 0, false, false, -1}};
    return flat;
}

// Needs two rings or more, since it divides by count - 1 and looks at the ring next to each end.
void Model::tube(const std::vector<Ring>& rings, const Folds& folds) {
    begin();
    int around = segmentsFor(rings, folds.count, scale * detail);
    size_t count = rings.size();
    std::vector<Corner> grid(count * size_t(around));
    // Segments wrap around, so -1 is the last one and `around` the first.
    auto at = [&](size_t ring, int segment) -> Corner& {
        return grid[ring * size_t(around) + size_t((segment + around) % around)];
    };
    float length = 0, passed = 0;
    for (size_t i = 1; i < count; ++i) length += (rings[i].center - rings[i - 1].center).length();
    for (size_t i = 0; i < count; ++i) {
        const Ring& ring = rings[i];
        if (i) passed += (ring.center - rings[i - 1].center).length();
        float wide = ring.side.length(), deep = ring.front.length();
        for (int j = 0; j < around; ++j) {
            float angle = 2 * pi * float(j) / float(around);
            float part = float(i) / float(count - 1);
            // The folds deepen along the tube, from none at the first ring to their full depth at
            // the last.
            float ripple = 1 + folds.depth * part * std::cos(float(folds.count) * angle + folds.phase);
            at(i, j).place =
                ring.center + ring.side * (std::cos(angle) * ripple) + ring.front * (std::sin(angle) * ripple);
            at(i, j).color = ring.color;
            // Coordinates for paints: across the ring, and along the tube from minus half its
            // length to plus half.
            at(i, j).own = {std::cos(angle) * wide, std::sin(angle) * deep, passed - length / 2};
        }
    }
    for (size_t i = 0; i < count; ++i) {
        Vec inside = rings[i].center;
        for (int j = 0; j < around; ++j) {
            Vec along = at(std::min(i + 1, count - 1), j).place - at(i ? i - 1 : 0, j).place;
            Vec across = at(i, j + 1).place - at(i, j - 1).place;
            // The cross product may point inwards, depending on how the rings are laid out, so it
            // is turned away from the ring's centre. Where a ring shrinks to a point it vanishes,
            // and the direction of the tube takes its place. This needs all places, hence a second
            // loop.
            Vec normal = across.cross(along);
            Vec outward = at(i, j).place - inside;
            // The ends of a tube may be points.
            if (normal.length() < 1e-4f)
                normal = i ? rings[i].center - rings[i - 1].center : inside - rings[1].center;
            else if (normal.dot(outward) < 0)
                normal = -normal;
            at(i, j).normal = normal.unit();
        }
    }
    // add() numbers corners one after the other, so index() can reckon each from this first one.
    uint32_t first = uint32_t(corners_.size());
    for (const Corner& corner : grid) add(corner);
    auto index = [&](size_t ring, int segment) {
        return first + uint32_t(ring * size_t(around) + size_t(segment % around));
    };
    for (size_t i = 0; i + 1 < count; ++i) {
        for (int j = 0; j < around; ++j) {
            triangle(index(i, j), index(i + 1, j), index(i + 1, j + 1));
            triangle(index(i, j), index(i + 1, j + 1), index(i, j + 1));
        }
    }
    // Closes both ends with a fan of triangles around a middle corner.
    for (size_t i : {size_t(0), count - 1}) {
        Vec normal = (i ? rings[i].center - rings[i - 1].center : rings[0].center - rings[1].center).unit();
        uint32_t middle = add({rings[i].center, normal, rings[i].color, {0, 0, i ? length / 2 : -length / 2}});
        // The rim is added again because its normals here point along the tube, not outwards. It
        // is taken from the grid, as corners_ holds places already turned, scaled and moved.
        for (int j = 0; j < around; ++j) add({at(i, j).place, normal, at(i, j).color, at(i, j).own});
        for (int j = 0; j < around; ++j)
            triangle(middle, middle + 1 + uint32_t(j), middle + 1 + uint32_t((j + 1) % around));
    }
    end();
}

// Changes every corner added so far, whatever its part; `pivot` is therefore a place in the
// finished model. Normals are directions and skip the pivot, which suits turns but would not suit
// stretching.
template <typename Change>
void Model::change(Change changed, Vec pivot) {
    for (Corner& corner : corners_) {
        corner.place = changed(corner.place - pivot) + pivot;
        corner.normal = changed(corner.normal);
    }
}

// Turns about the x axis: a quarter turn takes y to z.
void Model::tip(float radians, Vec pivot) {
    float c = std::cos(radians), s = std::sin(radians);
    change([=](Vec v) { return Vec{v.x, v.y * c - v.z * s, v.z * c + v.y * s}; }, pivot);
}

// Turns about the y axis: a quarter turn takes z to x.
void Model::roll(float radians, Vec pivot) {
    float c = std::cos(radians), s = std::sin(radians);
    change([=](Vec v) { return Vec{v.x * c + v.z * s, v.y, v.z * c - v.x * s}; }, pivot);
}

void Model::limb(const std::vector<Knot>& corners, Vec color, Vec endColor, float flat, Vec up) {
    // Two knots make a straight line, which rounding could not improve.
    const std::vector<Knot> path = detail > 1.5f && corners.size() > 2 ? rounded(corners) : corners;
    std::vector<Ring> rings;
    size_t count = path.size();
    auto ring = [&](Vec center, Vec along, float radius, float part) {
        // A limb that runs nearly along `up` leaves almost no cross product to take a direction
        // from, so other axes are tried.
        Vec side = along.cross(up);
        if (side.length() < .05f) side = along.cross({0, 1, 0});
        if (side.length() < .05f) side = along.cross({1, 0, 0});
        side = side.unit();
        rings.push_back(
            {center, side * radius, side.cross(along).unit() * (radius * flat), mix(color, endColor, part)});
    };
    for (size_t i = 0; i < count; ++i) {
        // From the knot before to the one after, so that a ring at a bend stands midway between
        // both stretches.
        Vec along = (path[std::min(i + 1, count - 1)].at - path[i ? i - 1 : 0].at).unit();
        float radius = path[i].radius, part = float(i) / float(count - 1);
        // Rounds the end like a half ball: with radius 10, the ring 7 beyond the knot has radius
        // 7.1. Rings must follow each other along the limb, so the steps shrink here and grow at
        // the other end.
        if (!i)
            for (float step : {.97f, .7f, .35f})
                ring(path[i].at - along * (radius * step), along, radius * std::sqrt(1 - step * step), part);
        ring(path[i].at, along, radius, part);
        if (i == count - 1)
            for (float step : {.35f, .7f, .97f})
                ring(path[i].at + along * (radius * step), along, radius * std::sqrt(1 - step * step), part);
    }
    tube(rings);
}

void Model::limb(const std::vector<Knot>& path, Vec color, float flat, Vec up) { limb(path, color, color, flat, up); }

void Model::ball(Vec center, Vec radii, Vec color) {
    std::vector<Ring> rings;
    // Rings are stacked along z, so that radius sets their number: 10 at scale and detail 1 gives
    // 10 steps.
    int steps = std::clamp(5 + int(radii.z * scale * detail * .5f), 6, 24);
    for (int i = 0; i <= steps; ++i) {
        // From the bottom, -90 degrees, to the top. The small minimum keeps the end rings from
        // shrinking to a point.
        float angle = pi * (float(i) / float(steps) - .5f), wide = std::max(std::cos(angle), .01f);
        rings.push_back(
            {center + Vec{0, 0, std::sin(angle) * radii.z}, {radii.x * wide, 0, 0}, {0, radii.y * wide, 0}, color});
    }
    tube(rings);
}

void Model::box(Vec center, Vec halfSide, Vec halfFront, Vec halfUp, Vec color) {
    begin();
    auto face = [&](Vec out, Vec a, Vec b) {
        // Each face has four corners of its own, because shared ones could not hold the flat
        // normals of three faces.
        Vec normal = out.unit(), middle = center + out;
        uint32_t first = add({middle - a - b, normal, color});
        for (Vec corner : {middle + a - b, middle + a + b, middle - a + b}) add({corner, normal, color});
        // The corners go around the face, so these two triangles share its diagonal.
        triangle(first, first + 1, first + 2);
        triangle(first, first + 2, first + 3);
    };
    for (float sign : {1.f, -1.f}) {
        face(halfSide * sign, halfFront, halfUp);
        face(halfFront * sign, halfSide, halfUp);
        face(halfUp * sign, halfSide, halfFront);
    }
    end();
}

}  // namespace drawing
