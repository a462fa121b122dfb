#include "Person.h"

#include <algorithm>

#include "Colors.h"

namespace drawing {

using namespace stage;

namespace {

constexpr float turnOf(float part) { return 2 * pi * part; }

HumanPose between(const HumanPose& a, const HumanPose& b, float part) {
    HumanPose pose = part < .5f ? a : b;
    pose.lift = mix(a.lift, b.lift, part);
    pose.lean = mix(a.lean, b.lean, part);
    pose.twist = mix(a.twist, b.twist, part);
    pose.nod = mix(a.nod, b.nod, part);
    pose.sway = mix(a.sway, b.sway, part);
    pose.fallen = mix(a.fallen, b.fallen, part);
    pose.weapon = mix(a.weapon, b.weapon, part);
    for (int side : {0, 1}) {
        pose.feet[side] = mix(a.feet[side], b.feet[side], part);
        pose.hands[side] = mix(a.hands[side], b.hands[side], part);
    }
    return pose;
}

// Through all poses, evenly.
HumanPose along(std::initializer_list<HumanPose> poses, float part) {
    float at = std::clamp(part, 0.f, 1.f) * float(poses.size() - 1);
    size_t first = std::min(size_t(at), poses.size() - 2);
    return between(poses.begin()[first], poses.begin()[first + 1], at - float(first));
}

HumanPose standing(float part) {
    HumanPose pose;
    float breath = std::sin(turnOf(part));
    pose.lift = breath * .6f;
    pose.sway = .8f + breath * .8f;
    for (Vec& hand : pose.hands) hand.z += breath * .6f;
    return pose;
}

HumanPose walking(float part) {
    HumanPose pose;
    float turn = turnOf(part), step = std::cos(turn);
    for (int side : {0, 1}) {
        float sign = side ? -1.f : 1.f;
        pose.feet[side].y = 10 * step * sign;
        pose.feet[side].z = 6 * std::max(0.f, -std::sin(turn) * sign);
        pose.hands[side] = {side ? 13.f : -13.f, 4 - 9 * step * sign, -14 + std::abs(step) * 2};
    }
    pose.lift = 1.4f * std::abs(std::sin(turn)) - .8f;
    pose.twist = -.16f * step;
    pose.lean = .1f;
    pose.sway = 4 + 1.5f * std::sin(2 * turn);
    pose.weapon = {.2f, .1f, .95f};
    return pose;
}

HumanPose ready(float part) {
    HumanPose pose;
    float beat = std::sin(turnOf(part));
    pose.feet[0] = {-7, 7, 0};
    pose.feet[1] = {8, -6, 0};
    pose.lift = -2 + beat * .8f;
    pose.lean = .12f;
    pose.twist = .25f;
    pose.hands[0] = {-9, 11, -5 + beat};
    pose.hands[1] = {11, 8, -6 + beat};
    pose.weapon = {-.25f, .75f, .7f};
    pose.sway = 1.5f + beat;
    return pose;
}

// Back, forward with all weight, and round.
HumanPose striking(float part) {
    HumanPose back = ready(0), hit = ready(0), round = ready(0);
    back.twist = .75f;
    back.lean = -.08f;
    back.hands[1] = {13, -5, 9};
    back.hands[0] = {-8, 12, 0};
    back.weapon = {.35f, -.55f, .8f};
    hit.twist = -.5f;
    hit.lean = .32f;
    hit.lift = -4;
    hit.feet[0] = {-6, -9, 0};
    hit.feet[1] = {6, 13, 0};
    hit.hands[1] = {4, 19, -1};
    hit.hands[0] = {-14, -5, -8};
    hit.weapon = {-.1f, 1, .05f};
    hit.sway = 6;
    round = hit;
    round.twist = -.8f;
    round.hands[1] = {-6, 15, -7};
    round.weapon = {-.85f, .55f, -.1f};
    round.sway = 4;
    return along({back, hit, round, between(round, ready(0), .6f), ready(0)}, part * 1.25f);
}

HumanPose hurt(float part) {
    HumanPose pose = ready(0);
    pose.lean = -.38f + .2f * part;
    pose.nod = -.25f;
    pose.hands[0] = {-14, 8, 2};
    pose.hands[1] = {14, 6, 1};
    pose.sway = -3;
    pose.blinks = true;
    return pose;
}

HumanPose falling(float part) {
    HumanPose down;
    down.fallen = 1;
    down.hands[0] = {-17, 2, -2};
    down.hands[1] = {17, 2, -4};
    down.weapon = {.7f, .1f, -.7f};
    down.blinks = true;
    return along({hurt(0), between(hurt(0), down, .62f), down, down}, part * 1.34f);
}

HumanPose sitting(float part) {
    HumanPose pose;
    float breath = std::sin(turnOf(part));
    pose.seat = HumanPose::Seat::crossed;
    pose.lift = breath * .7f;
    pose.hands[0] = {-12, 12, -11 + breath * .4f};
    pose.hands[1] = {12, 12, -11 + breath * .4f};
    pose.weapon = {.5f, -.35f, .8f};
    return pose;
}

// Mounts are as high as this: their own offsets begin there.
constexpr float saddleHeight = 47;

HumanPose riding(float part, float bounce) {
    HumanPose pose;
    float beat = std::sin(turnOf(part) * (bounce > 1 ? 2.f : 1.f));
    pose.seat = HumanPose::Seat::astride;
    pose.lift = saddleHeight + beat * bounce;
    pose.lean = bounce > 1 ? .14f : .04f;
    pose.hands[0] = {-6, 13, -9 - beat};
    pose.hands[1] = {7, 12, -8 - beat};
    pose.weapon = {.3f, .1f, .95f};
    pose.sway = bounce * 2 + beat;
    return pose;
}

HumanPose ridingStrike(float part) {
    HumanPose pose = striking(part), seat = riding(0, 0);
    pose.seat = seat.seat;
    pose.lift = seat.lift;
    pose.feet[0] = pose.feet[1] = {};
    return pose;
}

void addSeat(Model& model, const std::string& kind, float part) {
    float beat = std::sin(turnOf(part));
    if (kind == "lotus") {
        for (int row = 0; row < 2; ++row)
            for (int i = 0; i < 9; ++i) {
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
            float turn = 2 * pi * float(i) / 9, size = 9 + 2 * std::sin(float(i) * 2.1f + turnOf(part));
            model.group = 5;
            model.ball({std::cos(turn) * 15, std::sin(turn) * 12, 9}, {size, size, size * .7f},
                       mix(rgb(0xffffff), rgb(0xd6e6f2), float(i % 3) / 3));
        }
        model.group = 0;
    }
}

}  // namespace

HumanLook humanLook(const Record& source) {
    HumanLook look;
    look.female = source.flag("female");
    look.size = float(source.num("size", look.size));
    look.girth = float(source.num("girth", look.girth));
    look.hairstyle = source.str("hairstyle", look.hairstyle);
    look.hat = source.str("hat");
    look.beard = source.str("beard");
    look.weapon = source.str("weapon");
    look.armor = source.flag("armor");
    look.cape = source.flag("cape");
    look.bare = source.flag("bare");
    for (auto [key, color] : {std::pair("skin", &look.skin),
                              {"hair", &look.hair},
                              {"robe", &look.robe},
                              {"inner", &look.inner},
                              {"trim", &look.trim},
                              {"sash", &look.sash},
                              {"steel", &look.steel}})
        *color = readColor(source.get(key), *color);
    return look;
}

std::vector<Motion> Person::motions() const {
    if (!plays_)
        return {{action::stand, 4, 7},
                {action::walk, 6, 4},
                {action::attack, 5, 4, 2},
                {action::attacked, 2, 4},
                {action::die, 4, 4, 0, {0, 0, 0, 100}},
                {action::prepare, 4, 6}};
    return {{action::stand, 3, 24, 0, {}, 1, 1},    {action::walk, 6, 4, 0, {}, 2, 2},
            {action::attack, 5, 4, 2, {}, 1, 1},    {action::attacked, 2, 4},
            {action::die, 4, 4, 0, {0, 0, 0, 100}}, {action::rideStand, 3, 24, 0, {}, 1, 1},
            {action::rideWalk, 6, 3, 0, {}, 2, 2},  {action::prepare, 4, 6},
            {action::sit, 3, 12, 0, {}, 1, 1},      {action::rideAttack, 5, 4, 2, {}, 1, 1}};
}

void Person::pose(Model& model, int action, float part) const {
    HumanPose pose;
    switch (action) {
        case action::walk:
            pose = floats_.empty() ? walking(part) : standing(part);
            break;
        case action::attack:
            pose = striking(part);
            break;
        case action::attacked:
            pose = hurt(part);
            break;
        case action::die:
            pose = falling(part);
            break;
        case action::rideStand:
            pose = riding(part, .7f);
            break;
        case action::rideWalk:
            pose = riding(part, 2.2f);
            break;
        case action::prepare:
            pose = ready(part);
            break;
        case action::sit:
            pose = sitting(part);
            break;
        case action::rideAttack:
            pose = ridingStrike(part);
            break;
        default:
            pose = standing(part);
    }
    if (!floats_.empty()) {
        float rise = std::sin(turnOf(part)) * 2;
        model.at = Vec{0, 0, 6 + rise} * look_.size;
        model.scale = look_.size;
        addSeat(model, floats_, part);
        model.at = Vec{0, 0, 19 + rise} * look_.size;
        if (action == action::walk) pose.lean = .16f, pose.sway = 6;
    }
    addHuman(model, look_, pose);
}

}  // namespace drawing
