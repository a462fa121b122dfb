// What people do who have a trade, or time.
#include <map>

#include "Poses.h"

namespace drawing::poses {

namespace {

// Eyes close for a moment now and then.
void blink(HumanPose& pose, float part, float at) {
    // Only a calm face blinks, so a laugh or a yawn is never interrupted. The .01 lets a frame
    // that falls exactly on the moment count: for .5 the eyes are shut from just above .49 to just
    // below .6.
    if (pose.mood == Mood::calm && part > at - .01f && part < at + .1f) pose.mood = Mood::blinking;
}

// Built on standing(0) rather than on the current part, so only the blow moves the body.
HumanPose hammering(float part) {
    HumanPose up = standing(0), down;
    up.feet[0] = {-8, 3, 0};
    up.feet[1] = {8, -4, 0};
    up.hands[0] = {-8, 12, -16};
    up.held = {.45f, .75f, -.3f};
    up.twist = .3f;
    // Copied here so that feet, left hand and what it holds are the same in both poses; from here
    // on the two differ.
    down = up;
    up.hands[1] = {14, 2, 17};
    up.weapon = {.1f, -.5f, .85f};
    up.lean = -.08f;
    up.sway = 0;
    down.hands[1] = {7, 16, -14};
    down.weapon = {-.3f, .95f, -.2f};
    down.twist = -.15f;
    down.lean = .28f;
    down.lift = -2.5f;
    down.nod = .1f;
    down.sway = 2;
    HumanPose rebound = between(down, up, .22f);
    // Lifts, waits, strikes within an eighth of the action, bounces back by .22 and comes to rest.
    // The first and last keys are the same pose, so the blows follow each other smoothly.
    HumanPose pose = through({{0, between(down, up, .6f)},
                              {.25f, up},
                              {.375f, up},
                              {.5f, down},
                              {.625f, rebound},
                              {.75f, down},
                              {1, between(down, up, .6f)}},
                             part);
    // Eyes shut at the strike, which falls on .5.
    pose.mood = part > .45f && part < .55f ? Mood::blinking : Mood::calm;
    return pose;
}

HumanPose sorting(float part) {
    HumanPose pose = standing(part);
    pose.hands[0] = {-8, 13, -9};
    // Both start as copies of the standing pose with the left hand placed, so only the right hand,
    // the nod and the glance tell them apart.
    HumanPose pick = pose, look = pose;
    pick.hands[1] = {5, 17, -4};
    pick.nod = .22f;
    look.hands[1] = {10, 14, 7};
    look.nod = .02f;
    look.glance = .3f;
    pose = through({{0, pick}, {.12f, pick}, {.4f, look}, {.65f, look}, {1, pick}}, part);
    // Must follow through(), which makes a new pose. At .5 the look is being held, between .4 and
    // .65.
    blink(pose, part, .5f);
    return pose;
}

HumanPose stroking(float part) {
    HumanPose pose = standing(part);
    // Goes from 0 to 1 and back with soft turns at both ends. The hand sinks from 4 to -8
    // meanwhile, and the head follows it a little.
    float down = .5f - .5f * std::cos(turnOf(part));
    pose.hands[0] = {-3 - down, 17, 4 - 12 * down};
    pose.hands[1] = {14, 10, -4};
    pose.weapon = {.05f, .05f, 1};
    pose.nod = .05f + .1f * down;
    blink(pose, part, .625f);
    return pose;
}

HumanPose waving(float part) {
    HumanPose pose = standing(part);
    float wave = std::sin(turnOf(part) * 2);
    pose.hands[0] = {-17, 9, 0};
    pose.held = {-.22f, .05f, 1};
    // The hand is highest in the middle, at 17, and at 15 when 4 out to either side, so it moves
    // in an arc rather than along a line.
    pose.hands[1] = {17 + 4 * wave, 4, 17 - std::abs(wave) * 2};
    pose.twist = .1f * wave;
    pose.glance = .12f * wave;
    pose.drift = wave;
    pose.mood = part > .6f ? Mood::laughing : Mood::calm;
    return pose;
}

HumanPose playing(float part) {
    HumanPose pose = standing(part);
    // Never negative, so each action has two hops, one for each leg.
    float hop = std::abs(std::sin(turnOf(part)));
    bool left = part < .5f;
    // From -1.5 on landing, with the body sunk a little, to 5.5 at the top.
    pose.lift = hop * 7 - 1.5f;
    // One foot goes ahead and rises to 8 while the other stays behind and rises to 3; they change
    // places at half time, when both are on the ground.
    pose.feet[left ? 0 : 1] = {left ? -5.f : 5.f, 4, hop * 8};
    pose.feet[left ? 1 : 0] = {left ? 5.f : -5.f, -2, hop * 3};
    pose.hands[0] = {-13, 9, 9 + hop * 4};
    pose.hands[1] = {16, 3, 2 + hop * 8};
    pose.twist = .2f * std::sin(turnOf(part));
    // The pinwheel turns with it.
    pose.sway = part * 4.8f - 2;
    pose.mood = Mood::laughing;
    return pose;
}

HumanPose sweeping(float part) {
    HumanPose pose = standing(part);
    float swing = std::sin(turnOf(part));
    pose.hands[1] = {7 + 3 * swing, 14, -9};
    pose.hands[0] = {-2 + 4 * swing, 13, 1};
    // Leans against the swing of the hands, and the drift below moves the body against it too, as
    // a counterweight.
    pose.weapon = {.55f * -swing, -.2f, 1};
    pose.twist = .3f * swing;
    pose.lean = .1f;
    pose.nod = .08f;
    pose.drift = -swing * 1.5f;
    blink(pose, part, .25f);
    return pose;
}

HumanPose reading(float part) {
    HumanPose pose = standing(part);
    pose.hands[0] = {-4, 16, -1};
    pose.held = {0, .35f, 1};
    pose.hands[1] = {13, 5, -14};
    pose.nod = .2f;
    pose.glance = .12f * std::sin(turnOf(part));
    // For the last part of the action the right hand comes up to what the left one holds, and the
    // head lifts slightly. It changes at once, without a blend.
    if (part > .7f) pose.hands[1] = {2, 17, 1}, pose.nod = .12f;
    blink(pose, part, .375f);
    return pose;
}

HumanPose yawning(float part) {
    HumanPose pose = standing(part), yawn;
    pose.hands[1] = {15, 8, -5};
    pose.weapon = {0, 0, 1};
    yawn = pose;
    yawn.hands[0] = {-3, 16, 4};
    yawn.nod = -.28f;
    yawn.lean = -.1f;
    yawn.mood = Mood::hurt;
    pose = through({{0, pose}, {.35f, pose}, {.55f, yawn}, {.8f, yawn}, {1, pose}}, part);
    // Hurt only marks the yawn among the keys and never leaves this function. Blinking shuts the
    // eyes but keeps the face's own mouth and brows, which hurt would change.
    if (pose.mood == Mood::hurt) pose.mood = Mood::blinking;
    return pose;
}

HumanPose drinking(float part) {
    HumanPose pose = standing(part), sip;
    pose.hands[0] = {-11, 12, -4};
    pose.held = {.2f, .2f, 1};
    // Copied before the sip is set, so the right hand and the feet are the same in both.
    sip = pose;
    sip.hands[0] = {-3, 17, 9};
    sip.held = {.2f, -.75f, -.2f};
    sip.nod = -.4f;
    sip.lean = -.16f;
    sip.mood = Mood::blinking;
    HumanPose merry = pose;
    merry.drift = 3;
    merry.lean = .08f;
    merry.twist = .25f;
    merry.hands[1] = {18, 5, 2};
    merry.mood = Mood::laughing;
    // Drinks from .25 to .55, is merry at .75 and ends as it began, ready to start over.
    return through({{0, pose}, {.25f, sip}, {.55f, sip}, {.75f, merry}, {1, pose}}, part);
}

HumanPose laughing(float part) {
    HumanPose pose = standing(part);
    // Drives hand, body and head together, so that the whole figure shakes in one rhythm.
    float shake = std::abs(std::sin(turnOf(part) * 2));
    pose.hands[0] = {-6, 13, -10 + shake * 2};
    pose.hands[1] = {15, 9, -3};
    pose.weapon = {.05f, .05f, 1};
    pose.lift = -1 + shake * 1.6f;
    pose.lean = -.12f + shake * .06f;
    pose.nod = -.14f + shake * .1f;
    pose.mood = part < .7f ? Mood::laughing : Mood::calm;
    return pose;
}

HumanPose showing(float part) {
    HumanPose pose = standing(part);
    float beat = std::sin(turnOf(part) * 2);
    pose.hands[0] = {-17, 10, 12 + beat};
    pose.hands[1] = {13, 7, -2};
    pose.weapon = {.25f, -.35f, .9f};
    pose.sway = beat * 1.8f;
    // Towards the left hand, which holds up what is shown.
    pose.glance = -.25f;
    blink(pose, part, .5f);
    return pose;
}

// On tiptoe, from one side to the other.
HumanPose peeking(float part) {
    HumanPose pose = standing(part);
    float side = std::sin(turnOf(part));
    pose.twist = side * .35f;
    pose.glance = side * .3f;
    // Rises at either side and stands flat in between, while the drift moves the body against the
    // turn.
    pose.lift = std::abs(side) * 1.6f;
    pose.drift = -side * 2;
    pose.hands[0] = {-11, 13, 2 + side};
    pose.hands[1] = {9, 12, 6};
    blink(pose, part, .5f);
    return pose;
}

}  // namespace

// The way in for all gestures, by the name used for them. An unknown or empty name is no error:
// the figure just stands.
HumanPose gesture(const std::string& name, float part) {
    // Built at the first call and kept, as gestures are looked up anew for each pose.
    static const std::map<std::string, HumanPose (*)(float)> all{
        {"hammer", hammering}, {"sort", sorting},   {"stroke", stroking}, {"wave", waving},
        {"play", playing},     {"sweep", sweeping}, {"read", reading},    {"yawn", yawning},
        {"drink", drinking},   {"laugh", laughing}, {"show", showing},    {"peek", peeking}};
    auto found = all.find(name);
    return found == all.end() ? standing(part) : found->second(part);
}

}  // namespace drawing::poses
