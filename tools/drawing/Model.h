#pragma once
#include <functional>
#include <initializer_list>
#include <vector>

#include "Vec.h"

namespace drawing {

// What figures and scenery are made of: tubes whose rings have any size and slant. A ball, a robe, a
// horse's body, a wing and a roof tile are all tubes.
class Model {
public:
    struct Ring {
        Vec center, side, front;  // half axes of the ellipse
        Vec color;
    };
    struct Corner {
        Vec place, normal, color;
        Vec own = {};  // the place from the middle of its tube, along `side`, `front` and the tube, however that lies
    };
    // What is painted on a surface: the colour at such a place of its own, given the one below.
    using Paint = std::function<Vec(const Vec& own, const Vec& color)>;
    struct Part {
        size_t first, last;  // in the list of triangles
        int layer, group;
        bool lined, lit;
        int paint;  // in paints(), or -1
    };

    // Parts that follow belong to this layer; layers can be drawn alone, cut by what hides them.
    int layer = 0;
    // No lines are drawn between parts of the same group, unless it is 0.
    int group = 0;
    // Parts that follow have an ink line around them; they take light.
    bool lined = true, lit = true;
    // Faces, stripes and embroidery lie on the next tube, ball or limb; so they end where it does.
    void paintNext(Paint paint) { next_ = std::move(paint); }
    // Parts that follow are moved, turned about the vertical axis and scaled.
    Vec at;
    float turn = 0, scale = 1;
    // Above 1 for large pictures, which need rounder shapes.
    float detail = 1;

    // `folds` ripples the surface, for cloth.
    struct Folds {
        int count = 0;
        float depth = 0, phase = 0;
    };
    void tube(const std::vector<Ring>& rings, const Folds& folds);
    void tube(const std::vector<Ring>& rings) { tube(rings, Folds()); }
    // A round tube along a path, with rounded ends. `flat` below 1 presses it along `up`.
    struct Knot {
        Vec at;
        float radius;
    };
    void limb(const std::vector<Knot>& path, Vec color, float flat = 1, Vec up = {0, 0, 1});
    void limb(const std::vector<Knot>& corners, Vec color, Vec endColor, float flat = 1, Vec up = {0, 0, 1});
    void ball(Vec center, Vec radii, Vec color);
    void ball(Vec center, float radius, Vec color) { ball(center, {radius, radius, radius}, color); }
    // A thin plate: walls, doors, petals. `depth` is its half thickness.
    void box(Vec center, Vec halfSide, Vec halfFront, Vec halfUp, Vec color);
    // Empty again, as if new, but for the memory that it has.
    void clear();

    void lift(float high) {
        for (Corner& corner : corners_) corner.place.z += high;
    }
    // Tips everything so far over backward (or, below 0, forward) about a line across `pivot`.
    void tip(float radians, Vec pivot = {});
    // The same to the right side.
    void roll(float radians, Vec pivot = {});

    // Laid on the ground as one flat part, everything shifted by `fall` times its height.
    Model flattened(Vec fall) const;

    const std::vector<Corner>& corners() const { return corners_; }
    // Indices of corners, three for each triangle.
    const std::vector<uint32_t>& triangles() const { return triangles_; }
    const std::vector<Part>& parts() const { return parts_; }
    const std::vector<Paint>& paints() const { return paints_; }

private:
    template <typename Change>
    void change(Change changed, Vec pivot);
    void begin();
    void end() { parts_.back().last = triangles_.size(); }
    uint32_t add(const Corner& corner);
    void triangle(uint32_t a, uint32_t b, uint32_t c) { triangles_.insert(triangles_.end(), {a, b, c}); }

    std::vector<Corner> corners_;
    std::vector<uint32_t> triangles_;
    std::vector<Part> parts_;
    std::vector<Paint> paints_;
    Paint next_;
};

}  // namespace drawing
