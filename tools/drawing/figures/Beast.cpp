/*
 * Turns a record into the look of a beast and, for an action and a moment in it, into a posed
 * model. The constructor reads the look once, and pose then picks one of the pose functions, sets
 * the scale and has addBeastBody build the body from look and pose. The pose functions keep no
 * state, and those for walking, attacking and being hurt measure their movement by the look, so it
 * suits beasts of different build.
 */
#include "Beast.h"

#include <algorithm>

#include "Fields.h"

namespace drawing {

using namespace stage;

// The table gives readFields the address of each member of the local look, which is filled in
// place. A new member has to be entered here before a record can set it.
BeastLook beastLook(const Record& source) {
    BeastLook look;
    readFields(
        source,
        {{"size", &look.size},     {"length", &look.length},    {"height", &look.height},   {"girth", &look.girth},
         {"neck", &look.neck},     {"head", &look.head},        {"snout", &look.snout},     {"chest", &look.chest},
         {"fur", &look.fur},       {"belly", &look.belly},      {"dark", &look.dark},       {"iris", &look.iris},
         {"coat", &look.coat},     {"tail", &look.tail},        {"ears", &look.ears},       {"eyes", &look.eyes},
         {"horned", &look.horned}, {"maned", &look.maned},      {"saddled", &look.saddled}, {"ruff", &look.ruff},
         {"fangs", &look.fangs},   {"scar", &look.scar},        {"crown", &look.crown},     {"sword", &look.sword},
         {"bell", &look.bell},     {"whiskers", &look.whiskers}});
    return look;
}

namespace {

BeastPose between(const BeastPose& a, const BeastPose& b, float part) {
    // What is not blended below, such as the mood, comes whole from the nearer pose and switches
    // at .5. A new number in BeastPose would jump there too unless it is added to the lists.
    BeastPose pose = part < .5f ? a : b;
    for (Vec BeastPose::*place : {&BeastPose::rump, &BeastPose::chest, &BeastPose::head})
        pose.*place = mix(a.*place, b.*place, part);
    for (float BeastPose::*field :
         {&BeastPose::nod, &BeastPose::glance, &BeastPose::jaw, &BeastPose::wag, &BeastPose::raise})
        pose.*field = mix(a.*field, b.*field, part);
    for (int i = 0; i < 4; ++i) {
        pose.steps[i] = mix(a.steps[i], b.steps[i], part);
        pose.raised[i] = mix(a.raised[i], b.raised[i], part);
    }
    return pose;
}

BeastPose standing(float part) {
    BeastPose pose;
    // One full turn over the run, so the breath ends where it began and the motion can repeat
    // without a jump.
    float turn = 2 * pi * part, breath = std::sin(turn);
    pose.chest.z = breath * .8f;
    pose.rump.z = -breath * .3f;
    pose.head = {0, breath * .3f, breath * .9f};
    pose.glance = std::cos(turn) * .12f;
    pose.wag = std::cos(turn);
    if (part > .8f) pose.mood = Mood::blinking;
    return pose;
}

BeastPose walking(const BeastLook& look, float part) {
    BeastPose pose;
    float turn = 2 * pi * part;
    // A trot: the legs across from each other move together, nearly.
    const float shifts[] = {0, .5f, .56f, .06f};
    for (int i = 0; i < 4; ++i) {
        // In the first half the foot is on the ground and slides back evenly from reach to -reach.
        // In the second it is lifted and swings forward again. Both halves meet at the same places
        // with the foot down. At height 50, reach is 20, and at phase .75 the foot passes 0,
        // lifted by 14.
        float phase = std::fmod(part + shifts[i], 1.f), reach = look.height * .4f;
        if (phase < .5f) {
            pose.steps[i] = reach * (1 - phase * 4);
        } else {
            pose.steps[i] = -reach * std::cos((phase - .5f) * 2 * pi);
            pose.raised[i] = look.height * .28f * std::sin((phase - .5f) * 2 * pi);
        }
    }
    // Two rises in each cycle, one for each pair of legs. The rump and head are shifted in phase,
    // so the body does not move as one block.
    pose.chest.z = std::sin(turn * 2) * 1.3f;
    pose.rump.z = -std::sin(turn * 2 + .6f) * 1.3f;
    pose.head = {0, 0, std::sin(turn * 2 - .8f) * 1.4f};
    pose.nod = .06f;
    pose.wag = std::sin(turn) * 1.2f;
    pose.raise = .15f;
    return pose;
}

// A crouch that gathers it, the leap, the bite, and back. What hits is the third frame.
BeastPose attacking(const BeastLook& look, float part) {
    const float reach = look.length * .34f, high = look.height;
    BeastPose crouch, deep, leap, land;
    crouch.mood = deep.mood = leap.mood = land.mood = Mood::fierce;
    crouch.rump = {0, -3, 1};
    crouch.chest = {0, -4, -high * .22f};
    crouch.head = {0, -3, -high * .25f};
    crouch.nod = .1f;
    crouch.raise = .5f;
    // Copied once the crouch is complete, so the nod and mood carry over.
    deep = crouch;
    deep.rump = {0, -7, high * .1f};
    deep.chest = {0, -8, -high * .34f};
    deep.head = {0, -7, -high * .3f};
    deep.raise = .9f;
    deep.wag = 1;
    leap.rump = {0, reach * .7f, high * .25f};
    leap.chest = {0, reach * 1.2f, high * .5f};
    leap.head = {0, reach * 1.5f, high * .35f};
    leap.nod = -.15f;
    leap.jaw = 1;
    leap.raise = -.3f;
    for (int i : {0, 1}) leap.steps[i] = reach * 1.1f, leap.raised[i] = high * (.7f + .15f * float(i));
    for (int i : {2, 3}) leap.steps[i] = -reach * .9f, leap.raised[i] = high * .2f;
    land.rump = {0, reach * .8f, high * .2f};
    land.chest = {0, reach, -high * .2f};
    land.head = {0, reach * 1.1f, -high * .3f};
    land.nod = .25f;
    land.jaw = .1f;
    land.raise = .6f;
    const BeastPose poses[] = {crouch, deep, leap, land, between(land, standing(0), .6f), standing(0)};
    // Six poses make five spans. The limit of .999 keeps at below 5, so the index plus one stays
    // inside the array. Part .4 is the leap itself, .5 halfway from it to the landing.
    float at = std::clamp(part, 0.f, .999f) * 5;
    return between(poses[int(at)], poses[int(at) + 1], at - std::floor(at));
}

BeastPose hurt(const BeastLook& look, float part) {
    BeastPose pose;
    // The blow is strongest at part 0 and dies away to 0, while the mood and the raise stay as
    // they are to the end.
    float shock = 1 - part;
    pose.rump = {0, -5 * shock, -2};
    pose.chest = {0, -9 * shock, look.height * .12f * shock};
    pose.head = {0, -8 * shock, 4 * shock};
    pose.nod = -.45f * shock;
    pose.jaw = .6f * shock;
    pose.raise = -.4f;
    pose.raised[0] = 5 * shock;
    pose.mood = Mood::hurt;
    return pose;
}

}  // namespace

Beast::Beast(const Record& source, const std::string& folder) : mount_(folder == "mounts"), look_(beastLook(source)) {}

std::vector<Motion> Beast::motions() const {
    if (mount_) return {{action::stand, 3, 24, 0, {}, 1, 1}, {action::walk, 6, 4, 0, {}, 2, 2}};
    return {{action::stand, 5, 6},
            {action::walk, 6, 3},
            {action::attack, 5, 3, 3},
            {action::attacked, 2, 4},
            {action::die, 4, 4, 0, {0, 0, 0, 100}}};
}

// Long necks leave little room for a head when all is shown.
Figure::Frame Beast::face() const {
    // A shorter neck gets an empty frame. The other is multiplied by size because pose scales the
    // model by the same number.
    if (look_.neck < 15) return {};
    return {
        Vec{0, look_.length * .34f + look_.neck * .45f + look_.head, look_.height + look_.neck * 1.5f + 6} * look_.size,
        36 * look_.size};
}

void Beast::pose(Model& model, int action, float part) const {
    BeastPose pose = action == action::walk                                ? walking(look_, part)
                     : action == action::attack                            ? attacking(look_, part)
                     : action == action::attacked || action == action::die ? hurt(look_, part)
                                                                           : standing(part);
    // Dying begins as being hurt. After .2 the pose starts afresh, with the front legs stretched
    // forward, the hind legs back and every second leg lifted higher.
    if (action == action::die && part > .2f) {
        pose = {};
        pose.mood = Mood::gone;
        pose.nod = -.2f;
        pose.raise = -.3f;
        for (int i = 0; i < 4; ++i) pose.raised[i] = 2 + float(i % 2) * 4, pose.steps[i] = i < 2 ? 5.f : -5.f;
    }
    model.scale = look_.size;
    addBeastBody(model, look_, pose);
    if (action != action::die || part < .2f) return;
    // Over on its side, where it bounces once.
    float over = part < .45f ? .55f : part < .7f ? 1.06f : 1;
    // A full roll is about 85 degrees. The beast is first at about 47, then goes past the end to
    // 90 and settles back at 85. The body has to be in the model before it is rolled.
    model.roll(over * pi * .47f, {look_.girth * look_.size * .9f, 0, 0});
}

}  // namespace drawing
