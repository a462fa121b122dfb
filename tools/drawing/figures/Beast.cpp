#include "Beast.h"

#include <algorithm>

#include "Colors.h"

namespace drawing {

using namespace stage;

struct Beast::Pose {
    float lift = 0, lean = 0, nod = 0, wag = 0, reach = 0;
    float steps[4] = {0, 0, 0, 0}, raised[4] = {0, 0, 0, 0};  // front left, front right, hind left, hind right
    bool blinks = false;
};

Beast::Beast(const Record& source, const std::string& folder)
    : mount_(folder == "mounts"),
      size_(float(source.num("size", 1))),
      length_(float(source.num("length", 38))),
      height_(float(source.num("height", 22))),
      girth_(float(source.num("girth", 11))),
      neck_(float(source.num("neck", 8))),
      skull_(float(source.num("head", 10))),
      snout_(float(source.num("snout", 8))),
      fur_(readColor(source.get("fur"), rgb(0xd8703a))),
      belly_(readColor(source.get("belly"), rgb(0xfbeedd))),
      dark_(readColor(source.get("dark"), rgb(0x3b2c33))),
      tail_(source.str("tail", "brush")),
      ears_(source.str("ears", "pointed")),
      striped_(source.flag("striped")),
      horned_(source.flag("horned")),
      patched_(source.flag("patched")),
      spotted_(source.flag("spotted")),
      maned_(source.flag("maned")),
      saddled_(source.flag("saddled")) {}

std::vector<Motion> Beast::motions() const {
    if (mount_) return {{action::stand, 3, 24, 0, {}, 1, 1}, {action::walk, 6, 4, 0, {}, 2, 2}};
    return {{action::stand, 4, 7},
            {action::walk, 6, 3},
            {action::attack, 5, 3, 3},
            {action::attacked, 2, 4},
            {action::die, 4, 4, 0, {0, 0, 0, 100}}};
}

void Beast::body(Model& model, const Pose& pose) const {
    Vec middle{0, 0, height_ + girth_ * .2f + pose.lift};
    std::vector<Model::Ring> rings;
    constexpr int steps = 16;
    for (int i = 0; i <= steps; ++i) {
        float part = float(i) / steps, round = std::sqrt(std::max(.002f, 1 - std::pow(std::abs(2 * part - 1), 4.f)));
        float girth = girth_ * round * (patched_ ? 1.08f : .88f + .2f * std::sin(part * pi * 1.6f - .4f));
        Vec at =
            middle + Vec{0, (part - .5f) * length_ + pose.reach * part, std::sin(pose.lean) * (part - .5f) * length_};
        Vec color = striped_ && i % 3 == 1 ? dark_ : patched_ && part > .62f && part < .9f ? dark_ : fur_;
        rings.push_back({at, {girth, 0, 0}, {0, 0, girth * 1.05f}, color});
    }
    model.tube(rings);
    for (int i = 0; spotted_ && i < 26; ++i) {
        const Model::Ring& ring = rings[size_t(3 + i % 11)];
        float around = .3f + 2.4f * float(i), up = std::abs(std::sin(around)) * .9f + .1f;
        Vec out{std::cos(around) * ring.side.x, 0, up * ring.front.z};
        model.ball(ring.center + out * .95f, {2.2f, 2.6f, 2}, dark_);
    }
    if (!patched_)
        model.limb({{middle + Vec{0, -length_ * .28f, -girth_ * .42f}, girth_ * .62f},
                    {middle + Vec{0, length_ * .3f, -girth_ * .42f}, girth_ * .66f}},
                   belly_);
    if (!saddled_) return;
    Vec back = middle + Vec{0, -2, girth_ * .62f};
    auto cloth = [&](float y, Vec color) {
        return Model::Ring{middle + Vec{0, y, .8f}, {girth_ * 1.1f, 0, 0}, {0, 0, girth_ * 1.14f}, color};
    };
    model.tube({cloth(-11, rgb(0xe0ac48)), cloth(-9, rgb(0xe0ac48)), cloth(-8.9f, rgb(0xb23a3a)),
                cloth(7, rgb(0xb23a3a)), cloth(7.1f, rgb(0xe0ac48)), cloth(9, rgb(0xe0ac48))});
    model.limb({{back + Vec{0, -8, 4}, 4}, {back + Vec{0, 0, 3}, 5}, {back + Vec{0, 7, 5}, 3}}, rgb(0x7a4a32), .7f);
    for (float side : {-1.f, 1.f})
        model.limb({{middle + Vec{side * girth_ * 1.1f, 2, 2}, 1},
                    {middle + Vec{side * (girth_ + 3), 2, -9}, 1},
                    {middle + Vec{side * (girth_ + 3), 2, -11}, 2.4f}},
                   rgb(0xe0ac48));
}

void Beast::leg(Model& model, const Pose& pose, int which) const {
    bool front = which < 2;
    float side = which % 2 ? 1.f : -1.f, thick = girth_ * (patched_ ? .52f : .4f);
    Vec hip{side * girth_ * .6f, (front ? .36f : -.38f) * length_ + (front ? pose.reach : 0),
            height_ - girth_ * .1f + pose.lift + (front ? std::sin(pose.lean) * length_ * .36f : 0)};
    Vec foot{side * girth_ * .66f, hip.y + pose.steps[which], 2 + pose.raised[which]};
    Vec knee = mix(hip, foot, .5f) +
               Vec{0, (front ? 1.f : -1.f) * height_ * (patched_ ? .06f : .14f) + pose.raised[which] * .5f,
                   pose.raised[which] * .3f};
    Vec color = patched_ ? dark_ : fur_,
        end = patched_ || horned_ ? dark_ : mix(fur_, dark_, tail_ == "brush" ? .85f : .1f);
    model.limb({{hip, thick * 1.45f}, {knee, thick * .85f}, {foot + Vec{0, 0, 1.5f}, thick * .68f}}, color,
               mix(color, end, .6f));
    model.limb({{foot + Vec{0, -.5f, 0}, thick * .8f}, {foot + Vec{0, thick * .7f, -.4f}, thick * .72f}}, end, .8f);
}

void Beast::head(Model& model, const Pose& pose) const {
    float front = length_ * .43f + pose.reach,
          chest = height_ + girth_ * .5f + pose.lift + std::sin(pose.lean) * length_ * .5f;
    Vec root{0, front, chest}, at = root + Vec{0, neck_ * .45f + skull_ * .55f, neck_ * .95f + skull_ * .3f};
    at += Vec{0, pose.nod * 6, -pose.nod * 9};
    model.limb({{root + Vec{0, -3, 0}, girth_ * .72f},
                {mix(root, at, .55f), std::max(skull_ * .56f, girth_ * .42f)},
                {at, skull_ * .6f}},
               fur_);
    if (maned_)
        for (int i = 0; i < 9; ++i) {
            Vec from = mix(root, at, float(i) / 8) + Vec{0, -girth_ * .35f - 1, 5};
            model.limb({{from, 3},
                        {from + Vec{float(i % 3 - 1) * 3, -5, -2 - pose.wag}, 2.4f},
                        {from + Vec{float(i % 3 - 1) * 4, -9, -7}, .6f}},
                       belly_);
        }
    model.ball(at, Vec{skull_, skull_ * .94f, skull_ * .9f}, fur_);
    Vec nose = at + Vec{0, skull_ * .7f + snout_, -skull_ * .3f};
    model.limb({{at + Vec{0, skull_ * .4f, -skull_ * .22f}, skull_ * .62f}, {nose, std::max(2.2f, skull_ * .3f)}},
               mix(fur_, belly_, .55f), belly_);
    model.ball(nose + Vec{0, skull_ * .26f, 1}, Vec{2.1f, 1.6f, 1.6f}, dark_);
    for (float side : {-1.f, 1.f}) {
        Vec eye = at + Vec{side * skull_ * .52f, skull_ * .76f, skull_ * .16f};
        if (patched_) model.ball(eye + Vec{0, -1.4f, -.6f}, Vec{skull_ * .32f, 2.2f, skull_ * .38f}, dark_);
        model.lined = model.lit = false;
        if (pose.blinks) {
            model.ball(eye, Vec{skull_ * .2f, 1.2f, .7f}, dark_);
        } else {
            model.ball(eye, Vec{skull_ * .17f, 1.4f, skull_ * .24f}, patched_ ? rgb(0x15101a) : rgb(0x2a1f2b));
            model.ball(eye + Vec{-.6f, 1.1f, skull_ * .1f}, Vec{skull_ * .07f, .6f, skull_ * .08f}, {1, 1, 1});
        }
        model.lined = model.lit = true;
        Vec ear = at + Vec{side * skull_ * .62f, -skull_ * .1f, skull_ * .66f};
        if (ears_ == "round") {
            model.ball(ear + Vec{side, 0, 1.6f}, Vec{skull_ * .36f, skull_ * .2f, skull_ * .36f},
                       patched_ ? dark_ : fur_);
            if (!patched_)
                model.ball(ear + Vec{side, skull_ * .16f, 1.4f}, Vec{skull_ * .22f, .9f, skull_ * .22f}, belly_);
        } else {
            Vec tip = ear + Vec{side * skull_ * (horned_ ? .8f : .22f), -1, skull_ * (horned_ ? .2f : .95f)};
            model.limb({{ear, skull_ * .32f}, {mix(ear, tip, .5f), skull_ * .26f}, {tip, .5f}}, fur_,
                       mix(fur_, dark_, horned_ ? 0 : .7f), .5f, {0, 1, 0});
        }
        if (!horned_) continue;
        Vec horn = at + Vec{side * skull_ * .34f, -1, skull_ * .8f}, gold = rgb(0xe9c46a);
        Vec bend = horn + Vec{side * 7, -5, 10}, tip = horn + Vec{side * 9, 1, 25};
        model.limb({{horn, 1.8f}, {bend, 1.6f}, {tip, .6f}}, gold, mix(gold, {1, 1, 1}, .5f));
        model.limb({{mix(horn, bend, .6f), 1.4f}, {mix(horn, bend, .6f) + Vec{side, 7, 8}, .5f}}, gold);
        model.limb({{mix(bend, tip, .4f), 1.3f}, {mix(bend, tip, .4f) + Vec{side * 7, -1, 7}, .5f}}, gold);
    }
    if (striped_) {
        model.lined = false;
        for (float high : {.62f, .8f})
            model.ball(at + Vec{0, skull_ * std::sqrt(1 - high * high) + .2f, skull_ * high * .9f},
                       Vec{skull_ * .34f, 1.2f, .9f}, dark_);
        model.ball(at + Vec{0, skull_ * .72f, skull_ * .64f}, Vec{.9f, 1.4f, skull_ * .24f}, dark_);
        model.lined = true;
    }
}

void Beast::tail(Model& model, const Pose& pose) const {
    Vec root{0, -length_ * .47f, height_ + girth_ * .5f + pose.lift};
    if (tail_ == "brush") {
        Vec end = root + Vec{pose.wag * 5, -23, 4};
        model.limb(
            {{root, 2.4f}, {root + Vec{pose.wag * 2, -9, -4}, 5.4f}, {mix(root, end, .75f) + Vec{0, -2, -3}, 6.8f}},
            fur_);
        model.limb({{mix(root, end, .74f) + Vec{0, -2, -3}, 6.2f}, {end, 3.8f}, {end + Vec{pose.wag, -3, 7}, .6f}},
                   belly_);
    } else if (tail_ == "long") {
        model.limb({{root, 2.8f},
                    {root + Vec{pose.wag * 3, -12, -3}, 2.6f},
                    {root + Vec{pose.wag * 6, -21, 6}, 2.6f},
                    {root + Vec{pose.wag * 8, -21, 15}, 2.8f}},
                   fur_, dark_);
    } else if (tail_ == "flowing") {
        model.limb({{root, 3},
                    {root + Vec{pose.wag * 2, -8, -1}, 4},
                    {root + Vec{pose.wag * 4, -12, -12}, 4},
                    {root + Vec{pose.wag * 5, -11, -21}, .8f}},
                   belly_);
    } else {
        model.ball(root + Vec{pose.wag, -1, 0}, 4, patched_ ? belly_ : fur_);
    }
}

void Beast::pose(Model& model, int action, float part) const {
    Pose pose;
    float turn = 2 * pi * part, beat = std::sin(turn);
    pose.wag = beat;
    if (action == action::walk) {
        const float shifts[] = {0, .5f, .55f, .05f};
        for (int i = 0; i < 4; ++i) {
            float step = turn + 2 * pi * shifts[i];
            pose.steps[i] = std::cos(step) * height_ * .42f;
            pose.raised[i] = std::max(0.f, -std::sin(step)) * height_ * .24f;
        }
        pose.lift = std::sin(turn * 2) * 1.2f;
        pose.lean = std::sin(turn) * .05f;
        pose.nod = .1f + std::sin(turn * 2) * .08f;
    } else if (action == action::attack) {
        // Crouch, leap at it, and back.
        float leap = part < .3f ? -part / .3f * .5f : part < .7f ? 1 : 1 - (part - .7f) / .3f;
        pose.reach = leap * 12;
        pose.lift = leap * 5;
        pose.lean = leap > 0 ? .3f * leap : -.12f;
        pose.nod = leap > 0 ? -.1f : .35f;
        pose.steps[0] = pose.steps[1] = leap * 11;
        pose.raised[0] = pose.raised[1] = std::max(0.f, leap) * 11;
    } else if (action == action::attacked) {
        pose.reach = -5;
        pose.lean = .14f;
        pose.nod = -.4f;
        pose.blinks = true;
    } else {
        pose.lift = beat * .6f;
        pose.nod = beat * .06f;
    }
    pose.blinks |= action == action::die;
    model.scale = size_;
    // Where legs and neck grow out of the body there is no line.
    model.group = 1;
    body(model, pose);
    for (int i = 0; i < 4; ++i) leg(model, pose, i);
    head(model, pose);
    tail(model, pose);
    model.group = 0;
    if (action == action::die) model.roll(std::min(1.f, part * 1.6f) * pi * .47f, {girth_ * size_ * .9f, 0, 0});
}

}  // namespace drawing
