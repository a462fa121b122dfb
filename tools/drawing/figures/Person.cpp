/*
 * Turns a record into a look and, for an action and a part of its course, into a pose added to a
 * model. The constructor settles look, floating seat, gesture and style of fighting once. Then
 * pose() picks a base pose by action, adjusts it, and adds seat or mount, body and workplace in
 * that order. The helpers share the model's place, scale, layer and drawing flags, so whatever one
 * of them leaves set applies to what is added next.
 */
#include "Person.h"

#include <utility>

#include "Beast.h"
#include "Fields.h"
#include "Poses.h"

namespace drawing {

using namespace stage;

namespace {

void addSeat(Model& model, const std::string& kind, float part) {
    float beat = std::sin(poses::turnOf(part));
    if (kind == "lotus") {
        for (int row = 0; row < 2; ++row)
            for (int i = 0; i < 9; ++i) {
                // The inner row is turned by half a step, 20 degrees, so that its petals stand in
                // the gaps of the outer one.
                float turn = 2 * pi * (float(i) + float(row) * .5f) / 9;
                Vec out{std::cos(turn), std::sin(turn), 0};
                float wide = row ? 15.f : 21.f;
                model.limb({{out * 6 + Vec{0, 0, 13}, 4},
                            {out * wide + Vec{0, 0, 15}, 6.4f},
                            {out * (wide + 5) + Vec{0, 0, 24 + beat}, .6f}},
                           rgb(0xfff2f0), rgb(0xf08aa6), .35f, out);
            }
        model.ball({0, 0, 14}, {14, 14, 5}, rgb(0xf4d66c));
    } else {
        for (int i = 0; i < 9; ++i) {
            // Each puff swells between 7 and 11 at its own moment, because its number shifts the
            // sine; the cloud billows instead of pulsing as a whole.
            float turn = 2 * pi * float(i) / 9, size = 9 + 2 * std::sin(float(i) * 2.1f + poses::turnOf(part));
            model.group = 5;
            model.ball({std::cos(turn) * 15, std::sin(turn) * 12, 9}, {size, size, size * .7f},
                       mix(rgb(0xffffff), rgb(0xd6e6f2), float(i % 3) / 3));
        }
        model.group = 0;
    }
}

// What stands before somebody at work.
void addWorkplace(Model& model, const std::string& gesture, float part) {
    if (gesture != "hammer") return;
    const Vec iron = rgb(0x59616c), wood = rgb(0x8a5c38);
    const float y = 25;
    model.tube({{{0, y, 0}, {8, 0, 0}, {0, 7.4f, 0}, wood * .8f},
                {{0, y, 8}, {7.4f, 0, 0}, {0, 7, 0}, wood},
                {{0, y, 8.1f}, {6.4f, 0, 0}, {0, 6, 0}, wood * 1.2f}});
    // Rings from the bottom up: a foot, a narrower waist and a top wider than both. The iron
    // begins at 8, where the wooden block ends, so the two heights must change together.
    model.tube({{{0, y, 8}, {5, 0, 0}, {0, 4, 0}, iron * .8f},
                {{0, y, 11}, {3.6f, 0, 0}, {0, 3.4f, 0}, iron * .9f},
                {{0, y, 13}, {9, 0, 0}, {0, 5, 0}, iron},
                {{0, y, 16.5f}, {9.6f, 0, 0}, {0, 5.4f, 0}, mix(iron, {1, 1, 1}, .25f)}});
    model.limb({{{8, y, 14.5f}, 2.8f}, {{17, y, 15.5f}, .6f}}, iron);
    // Sparks show only in this stretch of the gesture, and from .55 on they start 1.7 times as far
    // out, so they seem to fly.
    if (part < .45f || part > .7f) return;
    model.lined = model.lit = false;
    for (int i = 0; i < 9; ++i) {
        float turn = 2.4f * float(i), far = part > .55f ? 1.7f : 1;
        // The last part is .4, .9 or 1.4 in turn, so every spark goes upward, at three different
        // slopes.
        Vec out{std::cos(turn), std::sin(turn) * .6f, .4f + .5f * float(i % 3)};
        Vec from = Vec{1, y, 19} + out * 5 * far;
        model.limb({{from, .8f}, {from + out * 4, .4f}}, rgb(0xffe27a), rgb(0xff9a3c));
    }
    model.lined = model.lit = true;
}

// What a mount hides of its rider, who is drawn after it: a back and a neck that all of them have. Nothing of it is
// seen, because it is on a layer of its own.
void addMount(Model& model) {
    const int layer = std::exchange(model.layer, mountLayer);
    // From the ground below the mount to that of the rider's pictures.
    model.at = {0, 2, 22};
    addBeastBody(model,
                 {.length = 56, .height = 42, .girth = 11.5f, .neck = 22, .head = 10, .snout = 7, .tail = "short"}, {});
    // Place and layer are put back because the rider is added to the same model next.
    model.at = {};
    model.layer = layer;
}

// The manner of fighting that a weapon asks for.
std::string styleOf(const std::string& weapon) {
    // Spears, brooms, rods and empty hands all fall through to the sword's manner.
    if (weapon == "blade" || weapon == "hammer") return "blade";
    if (weapon == "fan" || weapon == "staff" || weapon == "lotus") return "magic";
    return "sword";
}

FaceLook faceLook(const Record& source) {
    // A fresh face supplies the fallbacks, so the defaults are written down in FaceLook alone.
    FaceLook face;
    face.eyes = source.str("eyes", face.eyes);
    face.brows = source.str("brows", face.brows);
    face.mouth = source.str("mouth", face.mouth);
    face.iris = readColor(source.get("iris"), face.iris);
    face.wrinkles = source.flag("wrinkles");
    face.freckles = source.flag("freckles");
    face.scar = source.flag("scar");
    face.mark = source.flag("mark");
    face.nose = float(source.num("nose"));
    return face;
}

}  // namespace

HumanLook humanLook(const Record& source) {
    HumanLook look;
    look.female = source.flag("female");
    readFields(
        source,
        {{"size", &look.size},       {"girth", &look.girth}, {"legs", &look.legs},           {"head", &look.head},
         {"belly", &look.belly},     {"stoop", &look.stoop}, {"hairstyle", &look.hairstyle}, {"fringe", &look.fringe},
         {"hat", &look.hat},         {"beard", &look.beard}, {"pattern", &look.pattern},     {"back", &look.back},
         {"weapon", &look.weapon},   {"left", &look.left},   {"armor", &look.armor},         {"cape", &look.cape},
         {"ribbons", &look.ribbons}, {"bare", &look.bare},   {"apron", &look.apron},         {"fur", &look.fur},
         {"fine", &look.fine},       {"skin", &look.skin},   {"hair", &look.hair},           {"robe", &look.robe},
         {"inner", &look.inner},     {"trim", &look.trim},   {"sash", &look.sash},           {"steel", &look.steel}});
    look.face = faceLook(source);
    return look;
}

// The style falls back on the weapon in look_, so look_ must stay declared before style_: members
// are initialized in the order of their declaration, not of this list.
Person::Person(const Record& source, bool plays)
    : look_(humanLook(source)),
      plays_(plays),
      floats_(source.str("floats")),
      gesture_(source.str("gesture")),
      style_(source.str("fights", styleOf(look_.weapon))) {}

// Which set applies is decided in order: a gesture comes first, whatever plays_ says, then those
// who don't play, then players, who alone have the actions for riding and sitting.
std::vector<Motion> Person::motions() const {
    // Villagers seldom fight, and briefly.
    if (!gesture_.empty())
        return {{action::stand, poses::gestureFrames, 4},
                {action::walk, 6, 4},
                {action::attack, 3, 6, 2},
                {action::attacked, 1, 8},
                {action::die, 2, 6, 0, {0, 100}}};
    if (!plays_)
        return {{action::stand, 4, 7},
                {action::walk, 6, 4},
                {action::attack, 5, 4, 2},
                {action::attacked, 2, 4},
                {action::die, 4, 4, 0, {0, 0, 0, 100}},
                {action::prepare, 4, 6}};
    // Who strikes can't walk. The client shows each pose of a player's blow for four ticks; two are enough.
    const std::vector<int> quick(6, -2);
    return {{action::stand, 4, 24, 0, {}, 1, 1},    {action::walk, 6, 4, 0, {}, 2, 2},
            {action::attack, 5, 4, 2, quick, 1, 1}, {action::attacked, 2, 4},
            {action::die, 4, 4, 0, {0, 0, 0, 100}}, {action::rideStand, 3, 24, 0, {}, 1, 1},
            {action::rideWalk, 6, 3, 0, {}, 2, 2},  {action::prepare, 3, 8},
            {action::sit, 3, 12, 0, {}, 1, 1},      {action::rideAttack, 5, 4, 2, quick, 1, 1}};
}

// The base pose comes first, since it replaces the whole HumanPose; changes made before the switch
// would be lost. The model is added to only after that.
void Person::pose(Model& model, int action, float part) const {
    HumanPose pose;
    switch (action) {
        case action::walk:
            // Who floats doesn't move the legs: the standing pose is kept, and a lean and trailing
            // cloth further down show the movement.
            pose = floats_.empty() ? poses::walking(part, look_.female) : poses::standing(part);
            break;
        case action::attack:
            pose = poses::striking(style_, part);
            break;
        case action::attacked:
            pose = poses::hurt(part);
            break;
        case action::die:
            pose = poses::falling(part);
            break;
        case action::rideStand:
            pose = poses::riding(part, .7f);
            break;
        case action::rideWalk:
            pose = poses::riding(part, 2.2f);
            break;
        case action::prepare:
            pose = poses::ready(style_, part);
            break;
        case action::sit:
            pose = poses::sitting(part);
            break;
        case action::rideAttack:
            pose = poses::ridingStrike(style_, part);
            break;
        default:
            // Standing ends up here, as does any action without a case of its own. Players look
            // about, while others without a gesture close their eyes in the last three tenths.
            pose = poses::gesture(gesture_, part);
            if (plays_)
                poses::lookAbout(pose, part);
            else if (gesture_.empty() && part > .7f)
                pose.mood = Mood::blinking;
    }
    // Gestures need the hands for themselves, and blows, falls and riding bring their own, so the
    // style adjusts only plain standing and walking.
    if (gesture_.empty() && floats_.empty() && (action == action::stand || action == action::walk))
        poses::carry(pose, style_);
    if (!floats_.empty()) {
        // Seat and person share this rise and stay 13 apart. At size 1 the seat moves between 4
        // and 8 and the person between 17 and 21.
        float rise = std::sin(poses::turnOf(part)) * 2;
        model.at = Vec{0, 0, 6 + rise} * look_.size;
        // The seat knows nothing of the look, so its size has to come from the model's scale.
        model.scale = look_.size;
        addSeat(model, floats_, part);
        model.at = Vec{0, 0, 19 + rise} * look_.size;
        if (action == action::walk) pose.lean = .16f, pose.sway = 6;
    }
    if (pose.seat == HumanPose::Seat::astride) addMount(model);
    addHuman(model, look_, pose);
    if (action == action::stand) addWorkplace(model, gesture_, part);
}

void Person::sitForPortrait(Model& model) const {
    HumanPose pose = poses::gesture(gesture_, .05f);
    // Nothing long before the face.
    pose.hands[1] = {15, 7, -7};
    pose.weapon = {.42f, .05f, .9f};
    // The frame from face() is reckoned from the look alone. A body that leans or drifts would
    // carry its head out of that frame.
    pose.lean = pose.drift = pose.twist = 0;
    pose.nod = .11f;
    addHuman(model, look_, pose);
}

// Legs, trunk and part of the head add up to the middle of the face. With all proportions at 1,
// that is 29 + 25 + 12.92 = 66.92 high with a reach of 33; legs of .7 and a head of 1.2 give about
// 60.8 and 36.4.
Figure::Frame Person::face() const {
    float head = 13.6f * look_.head;
    return {Vec{0, 0, 29 * look_.legs + 25 + head * .95f} * look_.size, (16 + head * 1.25f) * look_.size};
}

}  // namespace drawing
