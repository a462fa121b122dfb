/*
 * Shapes the dragon as one long tube from the tip of the tail to the head. riseOf() turns the
 * action and its part into the course of the neck and the state of the head; pose() lays the tail
 * and body on the ground, bends the neck up from there and sets a ring across the path at each
 * knot. Crest, arms and shackle are placed by those rings, so they follow the body by themselves.
 * The head comes last, at the point where the path ends.
 */
#include "Dragon.h"

#include <algorithm>

namespace drawing {

namespace {

// Where its neck goes, from the coils to the head, and what the head does there.
struct Rise {
    Vec middle{0, -10, 52}, top{0, 10, 86};
    BeastPose head;
};

// Only the two places, the nod and the jaw are blended. Everything else about the head, such as
// its mood, comes whole from the nearer pose and changes over at part .5.
Rise between(const Rise& a, const Rise& b, float part) {
    Rise rise = part < .5f ? a : b;
    rise.middle = mix(a.middle, b.middle, part);
    rise.top = mix(a.top, b.top, part);
    rise.head.nod = mix(a.head.nod, b.head.nod, part);
    rise.head.jaw = mix(a.head.jaw, b.head.jaw, part);
    return rise;
}

Rise riseOf(int action, float part) {
    const float turn = 2 * pi * part;
    Rise rest, back, far, bite, low, down;
    rest.head.nod = .12f;
    // The head circles while the middle of the neck swings the other way. Part 1 gives the same as
    // part 0, so standing repeats without a jump.
    rest.top += Vec{std::sin(turn) * 5, 0, std::cos(turn) * 2.5f};
    rest.middle.x = -std::sin(turn) * 4;
    rest.head.wag = std::cos(turn);
    rest.head.glance = std::sin(turn) * .15f;
    if (action == action::attack) {
        back.middle = {0, -20, 54};
        back.top = {0, -12, 100};
        back.head.nod = -.1f;
        far = back;
        far.top = {0, -24, 98};
        far.head.jaw = .8f;
        bite.middle = {0, 14, 58};
        bite.top = {0, 54, 42};
        bite.head.nod = .5f;
        bite.head.jaw = 1;
        low = bite;
        low.top = {0, 50, 28};
        low.head.jaw = .1f;
        // Done after far and low were copied, so all four strike poses are set. The way back, at
        // .6 towards rest, already has the mood of rest.
        for (Rise* rise : {&back, &far, &bite, &low}) rise->head.mood = Mood::fierce;
        const Rise all[] = {back, far, bite, low, between(low, rest, .6f), rest};
        // Six poses make five spans. The action's five frames have the parts 0, .2, .4, .6 and .8,
        // so they meet the first five poses one by one. The limit of .999 keeps the index at 4 or
        // less, since all[int(at) + 1] must still exist.
        float at = std::clamp(part, 0.f, .999f) * 5;
        return between(all[int(at)], all[int(at) + 1], at - std::floor(at));
    }
    if (action == action::attacked) {
        rest.middle = {6, -22, 48};
        rest.top = {14 * (1 - part), -22, 84};
        rest.head.nod = -.5f;
        rest.head.jaw = .7f;
        rest.head.mood = Mood::hurt;
    } else if (action == action::die) {
        down.middle = {22, 8, 24};
        down.top = {42, 32, 7};
        down.head.nod = .3f;
        down.head.mood = rest.head.mood = Mood::gone;
        rest.top = {-10, -18, 96};
        rest.head.nod = -.5f;
        // Squared, so that it falls faster and faster. It is down by part 2/3, because the last of
        // the four frames is only at .75: they come to 0, .14, .56 and 1.
        float fall = std::min(1.f, part * 1.5f);
        return between(rest, down, fall * fall);
    }
    return rest;
}

}  // namespace

void Dragon::pose(Model& model, int action, float part) const {
    const Rise rise = riseOf(action, part);
    const float girth = look_.girth, turn = 2 * pi * part;
    // From the tip of the tail to the head.
    std::vector<Model::Knot> path;
    if (action == action::walk) {
        for (int i = 0; i <= 12; ++i) {
            // The sway is 15 wide at the tail and half that at the neck, and a whole turn per
            // action closes the loop.
            float along = float(i) / 12, y = mix(-96, -12, along);
            path.push_back({{std::sin(along * 8 - turn) * 15 * (1 - along * .5f), y, girth * .7f * (.3f + along)},
                            girth * std::min(1.f, .12f + along * 1.3f)});
        }
    } else {
        for (int i = 0; i <= 20; ++i) {
            // A little over one and a half turns, drawn in from 44 to 17. They end at 2.5 pi,
            // which is straight ahead on the middle line, where the neck begins.
            float along = float(i) / 20, angle = along * 3.1f * pi - .6f * pi, far = mix(44, 17, along);
            path.push_back({{std::cos(angle) * far, std::sin(angle) * far * .9f - 6, girth * (.35f + along * 1.5f)},
                            girth * std::min(1.f, .1f + along * 2.4f)});
        }
    }
    // A copy, as adding knots may move those already in the path.
    const Vec from = path.back().at;
    for (int i = 1; i <= 9; ++i) {
        float t = float(i) / 9;
        // A curve that leaves the coils towards the middle and arrives at the top without touching
        // the middle itself. Counting from 1 avoids a second knot at the start.
        Vec a = mix(from, rise.middle, t), b = mix(rise.middle, rise.top, t);
        path.push_back({mix(a, b, t), girth * (1 - .22f * t)});
    }

    std::vector<Model::Ring> rings;
    Vec back{0, 0, 1};
    for (size_t i = 0; i < path.size(); ++i) {
        // Direction from the knot before to the knot after; the two ends have only one neighbour
        // and use themselves as the other.
        Vec along = (path[std::min(i + 1, path.size() - 1)].at - path[i ? i - 1 : 0].at).unit();
        // The back stays the back while the body turns up: up on the ground, behind on the neck.
        Vec wanted = mix(Vec{0, 0, 1}, Vec{0, -1, .1f}, smooth(.2f, .8f, along.z));
        // Takes away what points along the body, so the ring stands square to it.
        back = (wanted - along * along.dot(wanted)).unit();
        rings.push_back({path[i].at, along.cross(back) * path[i].radius, back * path[i].radius, look_.fur});
    }
    model.scale = look_.size;
    model.group = 1;
    model.paintNext([look = look_](const Vec& own, const Vec& color) {
        // Zero along the back and pi under the belly. Adding 1000 keeps the lengthwise values
        // positive, because fmod keeps the sign of what it divides.
        float around = std::atan2(own.x, own.y), down = std::abs(around);
        if (down > 2.05f) return std::fmod(own.z + 1000, 5.2f) < 1 ? look.belly * .78f : look.belly;
        // Scales in rows, each set off from the last.
        float row = std::floor((own.z + 1000) / 4.6f), up = (own.z + 1000) / 4.6f - row;
        // Each row is shifted by half a scale. off runs from 0 in the middle of a scale to 1 at
        // its side, so the dark edge reaches up .12 in the middle and .62 at the sides, which
        // makes it round.
        float across = around * 2.4f + row * .5f, off = std::abs(across - std::round(across)) * 2;
        return up < off * off * .5f + .12f ? mix(color, look.dark, .3f) : mix(color, look.belly, .1f * up);
    });
    model.tube(rings);
    // A crest of flames along the back.
    const Vec flame = rgb(0xf08a3c), bright = rgb(0xffd98a);
    // The tip of the tail stays bare. Roots start at .8 of the radius, inside the skin, so no gap
    // shows when the body bends.
    for (size_t i = 4; i < rings.size(); ++i) {
        Vec root = rings[i].center + rings[i].front * .8f, tip = rings[i].center + rings[i].front * 1.75f;
        Vec along = (rings[i].center - rings[i - 1].center).unit();
        model.limb({{root, girth * .34f}, {tip - along * girth * .7f, .5f}}, flame, bright, .45f, rings[i].side);
    }
    // Arms that are too short for it, one still in its shackle.
    const Model::Ring& shoulder = rings[rings.size() - 6];
    for (float side : {-1.f, 1.f}) {
        Vec out = shoulder.side.unit() * side, ahead = -shoulder.front.unit();
        Vec root = shoulder.center + out * girth * .8f, elbow = root + out * 8 + ahead * 5 + Vec{0, 0, -7},
            palm = elbow + ahead * 11 + Vec{0, 0, 3 + std::sin(turn + side) * 1.5f};
        model.limb({{root, girth * .5f}, {elbow, girth * .36f}, {palm, girth * .36f}}, look_.fur);
        for (float claw : {-1.f, 0.f, 1.f})
            model.limb({{palm + ahead * 2 + out * claw * 2.4f, 1.7f},
                        {palm + ahead * 8 + out * claw * 4 + Vec{0, 0, -3}, .4f}},
                       rgb(0xfff2d0));
        if (side < 0) continue;
        const Vec iron = rgb(0x6c7480);
        Vec wrist = mix(elbow, palm, .6f);
        model.group = 0;
        model.limb({{wrist - ahead * 2, girth * .5f}, {wrist + ahead * 2, girth * .5f}}, iron);
        // The links hang straight down whatever the arm does, and lower ones swing wider and
        // later: up to .7 for the first, 2.8 for the fourth.
        for (int i = 1; i <= 4; ++i)
            model.ball(wrist + Vec{std::sin(turn + float(i) * .5f) * float(i) * .7f, 0, -4 - float(i) * 4.2f},
                       i % 2 ? Vec{2.6f, 1.2f, 2.8f} : Vec{1.2f, 2.6f, 2.8f}, mix(iron, {1, 1, 1}, .15f));
        model.group = 1;
    }
    model.group = 0;
    addBeastHead(model, look_, rise.head, rise.top);
}

}  // namespace drawing
