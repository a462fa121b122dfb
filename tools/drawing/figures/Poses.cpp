/*
 * Works out how a body stands, moves and falls at the moment `part` of an action, as a HumanPose;
 * nothing is drawn here. Looping actions set the fields of a new pose from waves over a full turn,
 * so the end meets the beginning. Strikes and falls name a few key poses instead, and through()
 * finds the two around the moment and lets between() blend them. lookAbout() and carry() change a
 * pose that exists already, so they come after the function that made it.
 */
#include "Poses.h"

#include <algorithm>

namespace drawing::poses {

// Numbers are blended in proportion, but the mood and the seat have no middle and come whole from
// the nearer pose: a below .5, b from there on. A number left out of the list below would jump at
// the half as they do.
HumanPose between(const HumanPose& a, const HumanPose& b, float part) {
    HumanPose pose = part < .5f ? a : b;
    for (float HumanPose::*field : {&HumanPose::lift, &HumanPose::lean, &HumanPose::twist, &HumanPose::nod,
                                    &HumanPose::glance, &HumanPose::sway, &HumanPose::drift, &HumanPose::fallen})
        pose.*field = mix(a.*field, b.*field, part);
    pose.weapon = mix(a.weapon, b.weapon, part);
    pose.held = mix(a.held, b.held, part);
    for (int side : {0, 1}) {
        pose.feet[side] = mix(a.feet[side], b.feet[side], part);
        pose.hands[side] = mix(a.hands[side], b.hands[side], part);
    }
    return pose;
}

// Keys must ascend in `at`, and there must be at least one, as the last is read without a test.
// Before the first key and after the last their poses hold. Between keys at .2 and .4, a part of
// .3 gives (.3 - .2) / .2 = .5, half of each.
HumanPose through(const std::vector<Key>& keys, float part) {
    for (size_t i = 1; i < keys.size(); ++i)
        if (part < keys[i].at)
            return between(keys[i - 1].pose, keys[i].pose,
                           std::max(0.f, part - keys[i - 1].at) / (keys[i].at - keys[i - 1].at));
    return keys.back().pose;
}

HumanPose standing(float part) {
    HumanPose pose;
    float breath = std::sin(turnOf(part));
    pose.feet[0] = {-5.4f, 1.2f, 0};
    pose.feet[1] = {5.4f, -1, 0};
    pose.lift = breath * .6f - .3f;
    pose.sway = .8f + breath * .9f;
    pose.drift = std::cos(turnOf(part)) * .9f;
    pose.nod = breath * .02f;
    for (Vec& hand : pose.hands) hand.z += breath * .7f;
    return pose;
}

// Overwrites glance and twist. The look is straight up to .4, then .45 aside until .6, straight
// again, and -.35 after .7; the body follows by a quarter of it.
void lookAbout(HumanPose& pose, float part) {
    const float aside = part > .4f && part < .6f ? .45f : part > .7f ? -.35f : 0;
    pose.glance = aside;
    pose.twist = aside * .25f;
}

HumanPose walking(float part, bool female) {
    HumanPose pose;
    const float stride = female ? 9.5f : 11.5f;
    float swing = 0;
    for (int side : {0, 1}) {
        // On the ground a foot goes back evenly; then it is lifted and comes forward.
        float phase = std::fmod(part + (side ? .5f : 0), 1.f), forward;
        // The foot on the ground goes from 1 to -1. The lifted half starts at -cos(0) = -1 and
        // ends at -cos(pi) = 1, so the halves join without a jump.
        if (phase < .5f) {
            forward = 1 - phase * 4;
        } else {
            float up = (phase - .5f) * 2;
            forward = -std::cos(up * pi);
            pose.feet[side].z = (female ? 6 : 7.5f) * std::sin(up * pi);
        }
        pose.feet[side].y = stride * forward;
        // The other arm goes with it.
        pose.hands[1 - side] = {side ? -13.f : 13.f, 5 + 10 * forward, -13 + 5 * std::max(0.f, forward)};
        if (!side) swing = forward;
    }
    float passing = std::cos(turnOf(part) * 2);
    // Two dips to a cycle, one for each step: at part 0 the feet are furthest apart and lift is
    // -2.9, at .25 they pass each other and it is .5.
    pose.lift = -1.2f - passing * 1.7f;
    pose.twist = -.2f * swing;
    pose.glance = .14f * swing;
    // carry() knows a walker by a lean above 0, so this must stay positive.
    pose.lean = .13f;
    pose.nod = .02f * passing;
    pose.sway = 4.6f + 1.5f * std::sin(turnOf(part) * 2);
    pose.drift = swing * 1.6f;
    pose.weapon = {.2f, .1f, .95f};
    return pose;
}

// Needs lift and lean already set: at rest the hand rises with a share of the lift, and the lean
// tells walking from rest. A style other than blade and magic is carried like a sword.
void carry(HumanPose& pose, const std::string& style) {
    const bool walks = pose.lean > 0;
    if (style == "blade") {
        // Over the shoulder.
        pose.hands[1] = {13, 9, -3 + pose.lift * .5f};
        pose.weapon = {.12f, -.8f, .62f};
    } else if (style == "magic") {
        if (walks) return;
        pose.hands[1] = {9, 13, -5 + pose.lift * .6f};
        pose.weapon = {.3f, .35f, .9f};
    } else {
        // Low, the point behind.
        pose.weapon = walks ? Vec{.3f, -.9f, -.12f} : Vec{.5f, -.4f, -.6f};
        if (!walks) pose.hands[1] = {14, 5, -11 + pose.lift * .6f};
    }
}

HumanPose ready(const std::string& style, float part) {
    HumanPose pose;
    float beat = std::sin(turnOf(part));
    pose.feet[0] = {-7, 7, 0};
    pose.feet[1] = {8, -6, 0};
    pose.lift = -2.6f + beat * .9f;
    pose.lean = .12f;
    pose.twist = .3f;
    pose.glance = -.2f;
    pose.hands[0] = {-9, 11, -5 + beat};
    pose.hands[1] = {11, 8, -6 + beat};
    pose.weapon = {-.25f, .75f, .7f};
    pose.sway = 1.5f + beat;
    pose.drift = -beat * .6f;
    if (style == "blade") {
        // Low and wide, the blade over the shoulder.
        pose.feet[0] = {-9, 6, 0};
        pose.feet[1] = {10, -6, 0};
        // Relative, to keep the beat set above: at part 0 it is -2.6 - 1.6 = -4.2.
        pose.lift -= 1.6f;
        pose.hands[1] = {12, 4, 3 + beat};
        pose.weapon = {.25f, -.6f, .75f};
        pose.hands[0] = {-12, 9, -9 + beat};
    } else if (style == "magic") {
        pose.feet[0] = {-5, 4, 0};
        pose.feet[1] = {6, -3, 0};
        pose.lift += 1.8f;
        pose.lean = .02f;
        pose.hands[0] = {-7, 14, 3 + beat};
        pose.hands[1] = {12, 9, -2 - beat};
        pose.weapon = {.15f, .5f, .85f};
    }
    return pose;
}

// Back, forward with all weight, round and to rest. What hits is the second frame.
HumanPose striking(const std::string& style, float part) {
    // The last key is ready() at 0, so a strike ends just where that loop begins.
    const HumanPose rest = ready(style, 0);
    HumanPose back = rest, hit = rest, round = rest;
    back.mood = hit.mood = round.mood = Mood::fierce;
    if (style == "blade") {
        back.lift = 1.5f;
        back.lean = -.26f;
        back.twist = .2f;
        back.hands[0] = {3, 3, 19};
        back.hands[1] = {8, 1, 20};
        back.weapon = {.1f, -.85f, .4f};
        back.sway = -3;
        hit.lift = -8;
        hit.lean = .55f;
        hit.twist = -.25f;
        hit.nod = -.25f;
        hit.feet[0] = {-8, -10, 0};
        hit.feet[1] = {9, 13, 0};
        hit.hands[1] = {4, 19, -7};
        hit.hands[0] = {-1, 17, -9};
        hit.weapon = {0, 1, -.25f};
        hit.sway = 7.5f;
        // Copied only when hit is complete, so the feet stay where the lunge put them.
        round = hit;
        round.lift = -9;
        round.weapon = {-.2f, .9f, -.4f};
        round.sway = -2;
    } else if (style == "magic") {
        back.twist = .8f;
        back.lean = -.1f;
        back.lift = -3.5f;
        back.hands[0] = {4, 12, -6};
        back.hands[1] = {13, -3, -6};
        back.weapon = {.5f, -.3f, .8f};
        back.sway = -2.5f;
        hit.twist = -.45f;
        hit.lean = .2f;
        hit.lift = .5f;
        hit.feet[0] = {-6, -7, 0};
        hit.feet[1] = {6, 10, 0};
        hit.hands[1] = {5, 20, 7};
        hit.hands[0] = {-14, 2, 6};
        hit.weapon = {-.1f, .85f, .5f};
        hit.sway = 7;
        round = hit;
        round.twist = -.7f;
        round.lean = 0;
        round.hands[1] = {10, 14, 16};
        round.hands[0] = {-16, 4, -2};
        round.weapon = {.1f, .2f, 1};
        round.sway = 3;
        round.drift = 4;
    } else {
        back.twist = .95f;
        back.lean = -.14f;
        back.lift = -3.6f;
        back.glance = -.6f;
        back.hands[1] = {13, -6, 10};
        back.hands[0] = {-6, 14, 1};
        back.weapon = {.35f, -.65f, .7f};
        back.sway = -2.5f;
        hit.twist = -.55f;
        hit.lean = .38f;
        hit.lift = -6;
        hit.nod = -.2f;
        hit.feet[0] = {-6, -13, 0};
        hit.feet[1] = {6, 14, 0};
        hit.hands[1] = {4, 20, 0};
        hit.hands[0] = {-15, -6, 1};
        hit.weapon = {-.05f, 1, .05f};
        hit.sway = 7.5f;
        round = hit;
        round.twist = -1;
        round.lift = -5;
        round.hands[1] = {-7, 15, -5};
        round.weapon = {-.95f, .4f, -.05f};
        round.sway = 3.5f;
        round.drift = -5;
    }
    // Most of the way to rest. As between() switches moods at the half, the fierce face lasts
    // until .51, midway between the keys at .4 and .62.
    HumanPose settling = between(round, rest, .65f);
    settling.sway = -1.5f;
    settling.mood = Mood::calm;
    return through({{0, back}, {.2f, hit}, {.4f, round}, {.62f, settling}, {.85f, rest}}, part);
}

HumanPose hurt(float part) {
    HumanPose pose = ready("sword", 0);
    pose.lean = -.42f + .24f * part;
    pose.nod = -.3f + .5f * part;
    pose.lift = -3.5f;
    pose.twist = -.3f;
    pose.feet[1] = {9, -11, 0};
    pose.hands[0] = {-15, 9, 3};
    pose.hands[1] = {15, 7, 1};
    pose.weapon = {.6f, .3f, .6f};
    // The blow comes before cloth and hair follow.
    pose.sway = -5 + 3 * part;
    pose.mood = Mood::hurt;
    return pose;
}

HumanPose falling(float part) {
    HumanPose down;
    down.fallen = 1;
    down.hands[0] = {-17, 2, 4};
    down.hands[1] = {17, 2, -4};
    down.feet[0] = {-8, 3, 0};
    down.feet[1] = {7, -1, 2};
    down.weapon = {.7f, .1f, -.7f};
    down.mood = Mood::gone;
    // Goes on from where hurt() ends. On the way down fallen passes .12 and .9 and is 1 at .75;
    // from there the figure lies still.
    HumanPose knees = hurt(1);
    knees.lift = -9;
    knees.lean = -.1f;
    knees.fallen = .12f;
    HumanPose bounce = down;
    bounce.fallen = .9f;
    return through({{0, hurt(0)}, {.25f, knees}, {.5f, bounce}, {.75f, down}}, part);
}

HumanPose sitting(float part) {
    HumanPose pose;
    float breath = std::sin(turnOf(part));
    pose.seat = HumanPose::Seat::crossed;
    pose.lift = breath * .7f;
    pose.hands[0] = {-12, 12, -11 + breath * .4f};
    pose.hands[1] = {12, 12, -11 + breath * .4f};
    pose.weapon = {.5f, -.35f, .8f};
    pose.sway = .6f + breath * .8f;
    pose.mood = Mood::blinking;
    return pose;
}

// Mounts are as high as this: their own offsets begin there.
constexpr float saddleHeight = 47;

HumanPose riding(float part, float bounce) {
    HumanPose pose;
    // A bounce above 1 means a mount in motion: two beats to the cycle instead of one, and a
    // stronger lean.
    float beat = std::sin(turnOf(part) * (bounce > 1 ? 2.f : 1.f));
    pose.seat = HumanPose::Seat::astride;
    pose.lift = saddleHeight + beat * bounce;
    pose.lean = bounce > 1 ? .16f : .04f;
    pose.hands[0] = {-6, 13, -9 - beat};
    pose.hands[1] = {7, 12, -8 - beat};
    pose.weapon = {.3f, .1f, .95f};
    pose.sway = bounce * 2.2f + beat;
    pose.drift = beat * .6f;
    return pose;
}

HumanPose ridingStrike(const std::string& style, float part) {
    // Arms and turns come from the strike, the seat from riding(). With part and bounce at 0 its
    // lift is exactly saddleHeight, so the crouch of the strike cannot move the rider off the
    // saddle; the steps of the lunge are cleared too.
    HumanPose pose = striking(style, part), seat = riding(0, 0);
    pose.seat = seat.seat;
    pose.lift = seat.lift;
    pose.feet[0] = pose.feet[1] = {};
    return pose;
}

}  // namespace drawing::poses
