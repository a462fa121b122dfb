/*
 * Shared ground for whatever is built on a head. Callers give places in the head's own space; at()
 * turns them into places in the model, and way() does the same for directions. Balls and rings do
 * this for their centres, but the knots of a limb must be placed beforehand.
 */
#pragma once
#include "Bones.h"

namespace drawing {

// Places and pieces in the head's own space, for all that sits on it.
class HeadParts {
public:
    HeadParts(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones)
        : model_(model), look_(look), pose_(pose), bones_(bones) {}

protected:
    using Knot = Model::Knot;
    using Ring = Model::Ring;

    Vec at(Vec v) const { return bones_.head(v); }
    Vec way(Vec v) const { return bones_.headAlong(v); }
    // What hangs from the head lags behind it.
    Vec hanging(Vec v, float lag = 1) const {
        // Lag scales the whole shift. A sway of 2 with lag .5 moves a point 1 back and .2 up; the
        // rise uses the absolute value, so swaying either way lifts it.
        return at(v) + Vec{-pose_.drift, -pose_.sway, std::abs(pose_.sway) * .2f} * lag;
    }
    Ring ring(Vec center, float wide, float deep, Vec color) const {
        return {at(center), way({wide, 0, 0}), way({0, deep, 0}), color};
    }
    void limb(std::vector<Knot> path, Vec color, Vec end, float flat = 1, Vec up = {0, 0, 1}) const {
        // The path is a copy, so the caller's knots stay as they were. The overload with one
        // colour leaves the scaling to this one, or it would happen twice.
        for (Knot& knot : path) knot.radius *= look_.head;
        model_.limb(path, color, end, flat, way(up));
    }
    void limb(const std::vector<Knot>& path, Vec color, float flat = 1, Vec up = {0, 0, 1}) const {
        limb(path, color, color, flat, up);
    }
    void ball(Vec center, Vec radii, Vec color) const { model_.ball(at(center), radii * look_.head, color); }

    Model& model_;
    const HumanLook& look_;
    const HumanPose& pose_;
    const Bones& bones_;
};

void addHat(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones);

}  // namespace drawing
