#pragma once
#include <algorithm>

#include "Human.h"

namespace drawing {

// Where the parts of a person are in one pose.
class Bones {
public:
    static constexpr float hipHeight = 29, chest = 17, skull = 13.6f, reach = 21.5f;

    Bones(const HumanLook& look, const HumanPose& pose)
        : hips{0, 0, hipHeight * look.legs + pose.lift}, lean_(pose.lean + look.stoop), look_(look), pose_(pose) {
        if (pose.seat == HumanPose::Seat::crossed) hips.z = 8 + pose.lift;
    }

    // From the upper body's space, whose origin is between the hips, to the model's.
    Vec upper(Vec v) const {
        float c = std::cos(lean_), s = std::sin(lean_);
        v = turned(v, pose_.twist);
        return hips + Vec{v.x, v.y * c + v.z * s, v.z * c - v.y * s};
    }
    Vec along(Vec v) const { return upper(v) - hips; }

    // From the head's space, whose origin is its middle. People look up a little, to whoever looks down on them; who
    // stoops does it all the more.
    Vec head(Vec v) const { return upper(Vec{0, 1.5f, 25.4f + skull * look_.head}) + headAlong(v); }
    Vec headAlong(Vec v) const {
        float tip = pose_.nod - look_.stoop * .8f - .13f, c = std::cos(tip), s = std::sin(tip);
        v = turned(v, pose_.glance) * look_.head;
        return along({v.x, v.y * c + v.z * s, v.z * c - v.y * s});
    }

    Vec shoulder(int side) const {
        float wide = (look_.female ? 8.6f : 10) * look_.girth;
        return upper({side ? wide : -wide, 0, 19.5f});
    }
    // No farther than the arm is long.
    Vec hand(int side) const {
        Vec from = shoulder(side), way = upper(pose_.hands[side] + Vec{0, 0, chest}) - from;
        return from + way * std::min(1.f, reach / way.length());
    }

    Vec hips;

private:
    float lean_;
    const HumanLook& look_;
    const HumanPose& pose_;
};

// The middle joint of an arm or leg of two pieces of this length, bent towards `out`.
inline Vec joint(Vec from, Vec to, float piece, Vec out) {
    Vec way = to - from;
    float half = way.length() / 2, bend = std::sqrt(std::max(0.f, piece * piece - half * half));
    Vec along = way.unit();
    return mix(from, to, .5f) + (out - along * out.dot(along)).unit() * bend;
}

// Woven or sewn on a robe, as seen round its hem: `high` above that, `turn` once about it.
Model::Paint clothPattern(const HumanLook& look, float length);
// What is painted on the skull.
Model::Paint paintFace(const HumanLook& look, Mood mood);

void addHead(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones);
void addHeld(Model& model, const HumanLook& look, const HumanPose& pose, const Bones& bones);

}  // namespace drawing
