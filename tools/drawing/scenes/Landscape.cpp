/*
 * Reads a scene and decides what stands where. The constructor fills and settles the ground, notes
 * in kept_ the places that must stay open, sets the things the scene names, and last scatters
 * groves, meadow plants and shore plants over what is left. Random places are tried and dropped
 * when freeFor(), or for shores a set of tests of their own, refuses them, and things already set
 * can block later ones. The draws come from chance_, so changing their order or number moves what
 * is placed afterwards.
 */
#include "Landscape.h"

#include <algorithm>

#include "Colors.h"
#include "Noise.h"
#include "SceneFile.h"

namespace drawing {

using namespace stage;

constexpr uint32_t looks = 4;

Landscape::Landscape(const Value& value) : source_(value), chance_(1) {
    const Record* source = value.record();
    if (!source) throw Error("the scene is empty");
    Vec size = point(source->get("size"));
    ground_.width = int(size.x);
    ground_.height = int(size.y);
    ground_.seed = uint32_t(source->num("seed"));
    chance_ = Chance(ground_.seed);
    ground_.meadow = readColor(source->get("meadow"), ground_.meadow);
    ground_.shade = readColor(source->get("shade"), ground_.shade);
    ground_.bloom = readColor(source->get("bloom"), ground_.bloom);
    each(*source, "waters", [&](const Value& shore) { ground_.waters.push_back(points(shore)); });
    each(*source, "paths", [&](const Value& item) {
        const Record& path = *item.record();
        ground_.paths.push_back({float(path.num("width")), path.get("paved").truthy(), points(path.get("way"))});
    });
    each(*source, "cliffs", [&](const Value& item) {
        const Record& cliff = *item.record();
        ground_.cliffs.cliffs.push_back({float(cliff.num("height", 100)), points(cliff.get("rim"))});
    });
    each(*source, "moods", [&](const Value& item) {
        const Record& mood = *item.record();
        ground_.moods.push_back({point(mood.get("at")), point(mood.get("reach")), readColor(mood.get("color"), {}),
                                 float(mood.num("strength", .6))});
    });
    // Has to follow the reading of waters, paths and cliffs, which it rounds and measures, and to
    // come before the things, since placing them asks fromPath() and fromWater().
    ground_.settle();
    haze_ = float(source->num("haze"));
    dusk_ = float(source->num("dusk"));
    night_ = float(source->num("night"));
    if (source->has("arrive")) kept_.push_back(point(source->get("arrive")));
    for (const char* key : {"exits", "people", "guests", "operations"})
        each(*source, key, [&](const Value& item) { kept_.push_back(point(item["at"])); });
    if (const Record* bridge = source->record("light_bridge"))
        bridge_ = {float(bridge->num("width")), false, points(bridge->get("way"))};
    each(*source, "things", [&](const Value& item) {
        // - house: [x, y, turned, 1.2]
        const Record::Entry& entry = *item.record()->begin();
        // The first two values are the place. After them the order is free: a number is the size,
        // anything else means turned.
        bool turned = false;
        float large = 1;
        for (size_t i = 2; i < entry.value.list()->size(); ++i) {
            const Value& more = entry.value[i];
            if (more.isNumber())
                large = float(more.num());
            else
                turned = true;
        }
        add(std::string(entry.key.view()), point(entry.value), turned, large);
        const Thing& thing = things_.back();
        // Only the middle of the thing is tested, and it has to be more than 6 inside a path, so
        // the edges of a footprint may reach over one.
        if (thing.foot.alongX > 3 && !thing.foot.carries && ground_.fromPath(thing.at.x, thing.at.y) < -6)
            throw Error(thing.kind + " stands in the way at [" + entry.value[0].str() + ", " + entry.value[1].str() +
                        "]");
    });
    each(*source, "groves", [&](const Value& grove) { addGrove(grove); });
    addMeadow(int(source->num("meadow_plants")));
    addShores(int(source->num("shore_plants")));
}

void Landscape::add(const std::string& kind, Vec at, bool turned, float size) {
    // The place isn't tested here; the scattering methods do that before they call. drawn() gets
    // the thing with its look already chosen, and the footprint comes from what it returns.
    Thing thing{kind, at, turned, size, chance_.next() % looks, {}};
    thing.foot = drawn(thing).foot;
    things_.push_back(thing);
}

// Whether a point of the picture lies on the ground that a thing takes up.
bool Landscape::stands(const Thing& thing, double x, double y) {
    // Doubling dy undoes the slant, and the sums turn by 45 degrees, because the sides of a
    // footprint run diagonally in the picture. For 30 right and 15 down, dy becomes 30 and the two
    // distances are 42.4 and 0.
    double dx = x - thing.at.x, dy = (y - thing.at.y) * 2, half = std::sqrt(.5);
    return std::abs((dx + dy) * half) <= thing.foot.alongX && std::abs((dy - dx) * half) <= thing.foot.alongY;
}

bool Landscape::inTheWay(Vec at, float room) const {
    return std::any_of(kept_.begin(), kept_.end(),
                       [&](const Vec& place) { return std::hypot(place.x - at.x, (place.y - at.y) * 2) < room + 40; });
}

// Whether one would lose sight of somebody on a path, or of those who stand there.
bool Landscape::hidesWays(const Thing& thing) {
    // What is farther back has a smaller y, so the search goes up from the foot. With an image 200
    // wide and ground.y at 180, wide is 60, and the heights tried are 30, 55 and so on up to 155;
    // a path nearer than 30 to one of them counts as hidden.
    const Drawing& picture = drawn(thing).picture;
    const float high = float(picture.ground.y), wide = float(picture.image->width()) * .3f;
    for (float up = 30; up < high * .9f; up += 25)
        if (ground_.fromPath(thing.at.x, thing.at.y - up) < wide * .5f) return true;
    return std::any_of(kept_.begin(), kept_.end(), [&](const Vec& place) {
        return std::abs(place.x - thing.at.x) < wide + 25 && place.y < thing.at.y && place.y > thing.at.y - high;
    });
}

bool Landscape::freeFor(Vec at, float room) const {
    if (ground_.fromWater(at.x, at.y) < room + 12 || ground_.fromPath(at.x, at.y) < room) return false;
    if (ground_.steep(at.x, at.y) || ground_.steep(at.x, at.y + 14) || inTheWay(at, room)) return false;
    for (const Thing& thing : things_) {
        // The footprint is taken as a circle of its longer half side. Things whose alongX is 0
        // take no room here.
        float reach = std::max(thing.foot.alongX, thing.foot.alongY) + room;
        float dx = at.x - thing.at.x, dy = (at.y - thing.at.y) * 2;
        if (thing.foot.alongX > 0 && dx * dx + dy * dy < reach * reach) return false;
    }
    return true;
}

// {of: [bamboo, bush], count: 20, at: [x, y], reach: [rx, ry], room: 30}
void Landscape::addGrove(const Value& value) {
    const Record& grove = *value.record();
    Vec middle = point(grove.get("at")), reach = point(grove.get("reach"));
    const List& kinds = *grove.get("of").list();
    float room = grove.has("room") ? float(grove.num("room")) : 26;
    int wanted = int(grove.num("count"));
    // Twelve tries for each plant wanted, so a crowded grove ends with fewer plants instead of
    // looping on.
    for (int tries = wanted * 12; wanted > 0 && tries > 0; --tries) {
        // The root spreads the places evenly over the ellipse; without it they would crowd in the
        // middle.
        float turn = chance_.upTo(2 * pi), out = std::sqrt(chance_.upTo(1));
        Vec at = middle + Vec{std::cos(turn) * out * reach.x, std::sin(turn) * out * reach.y, 0};
        at = {std::round(at.x), std::round(at.y), 0};
        // With clearings in it.
        if (clouds(at.x / 140, at.y / 70, 2, ground_.seed + 94) < .4f || !freeFor(at, room)) continue;
        constexpr float sizes[] = {.85f, 1, 1, 1.18f};
        Thing thing{kinds.get(chance_.next() % kinds.size()).str(),
                    at,
                    false,
                    sizes[chance_.next() % 4],
                    chance_.next() % looks,
                    {}};
        thing.foot = drawn(thing).foot;
        if (hidesWays(thing)) continue;
        things_.push_back(thing);
        --wanted;
    }
}

// Tufts and flowers keep together.
void Landscape::addMeadow(int count) {
    // A success doesn't lower count, so up to three times as many plants can come out.
    for (int i = 0; i < count * 3; ++i) {
        Vec at{std::round(chance_.upTo(float(ground_.width))), std::round(chance_.upTo(float(ground_.height))), 0};
        float together = clouds(at.x / 130, at.y / 65, 2, ground_.seed + 92);
        if (together < .55f || !freeFor(at, 10)) continue;
        const char* kinds[] = {"grass", "grass", "flowers"};
        add(kinds[chance_.next() % 3], at, false, 1);
    }
}

void Landscape::addShores(int count) {
    for (int tries = count * 400; count > 0 && tries > 0; --tries) {
        Vec at{std::round(chance_.upTo(float(ground_.width))), std::round(chance_.upTo(float(ground_.height))), 0};
        float shore = ground_.fromWater(at.x, at.y);
        // Leaves a strip from 14 inside the water to 9 on land. So few places pass that each plant
        // gets 400 tries.
        if (shore < -14 || shore > 9 || ground_.fromPath(at.x, at.y) < 20 || inTheWay(at, 30)) continue;
        if (ground_.cliffs.face(int(at.x), int(at.y)).down > 0 ||
            clouds(at.x / 90, at.y / 45, 2, ground_.seed + 93) < .5f)
            continue;
        if (std::any_of(things_.begin(), things_.end(), [&](const Thing& thing) {
                return thing.foot.carries &&
                       std::hypot(thing.at.x - at.x, (thing.at.y - at.y) * 2) < thing.foot.alongY + thing.foot.alongX;
            }))
            continue;
        add(chance_.next() % 6 ? "reeds" : "rock", at, false, chance_.next() % 2 ? .7f : .9f);
        --count;
    }
}

}  // namespace drawing
