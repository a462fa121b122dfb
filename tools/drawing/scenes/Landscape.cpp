#include "Landscape.h"

#include <algorithm>

#include "Colors.h"
#include "Noise.h"
#include "stage/base/Error.h"

namespace drawing {

using namespace stage;
using content::GridCell;

namespace {

constexpr uint32_t looks = 4;
constexpr float seenFrom = 30;  // degrees above the ground

Vec point(const Value& value) {
    const List* list = value.list();
    if (!list || list->size() < 2) throw Error("a place is written as [x, y]");
    return {float(list->get(0).num()), float(list->get(1).num()), 0};
}

std::vector<Vec> points(const Value& value) {
    std::vector<Vec> all;
    if (!value.list()) throw Error("a list of places is missing");
    for (const Value& item : *value.list()) all.push_back(point(item));
    return all;
}

template <typename Use>
void each(const Record& source, std::string_view key, Use use) {
    if (const List* list = source.get(key).list())
        for (const Value& item : *list) use(item);
}

}  // namespace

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
    ground_.settle();
    haze_ = float(source->num("haze"));
    dusk_ = float(source->num("dusk"));
    kept_.push_back(point(source->get("arrive")));
    for (const char* key : {"exits", "people", "guests", "operations"})
        each(*source, key, [&](const Value& item) { kept_.push_back(point(item["at"])); });
    if (const Record* bridge = source->record("light_bridge"))
        bridge_ = {float(bridge->num("width")), false, points(bridge->get("way"))};
    each(*source, "things", [&](const Value& item) {
        // - house: [x, y, turned, 1.2]
        const Record::Entry& entry = *item.record()->begin();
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
        if (thing.foot.alongX > 3 && !thing.foot.carries && ground_.fromPath(thing.at.x, thing.at.y) < -6)
            throw Error(thing.kind + " stands in the way at [" + entry.value[0].str() + ", " + entry.value[1].str() +
                        "]");
    });
    each(*source, "groves", [&](const Value& grove) { addGrove(grove); });
    addMeadow(int(source->num("meadow_plants")));
    addShores(int(source->num("shore_plants")));
}

void Landscape::add(const std::string& kind, Vec at, bool turned, float size) {
    Thing thing{kind, at, turned, size, chance_.next() % looks, {}};
    thing.foot = drawn(thing).foot;
    things_.push_back(thing);
}

// Whether a point of the picture lies on the ground that a thing takes up.
bool Landscape::stands(const Thing& thing, double x, double y) {
    double dx = x - thing.at.x, dy = (y - thing.at.y) * 2, half = std::sqrt(.5);
    return std::abs((dx + dy) * half) <= thing.foot.alongX && std::abs((dy - dx) * half) <= thing.foot.alongY;
}

bool Landscape::inTheWay(Vec at, float room) const {
    return std::any_of(kept_.begin(), kept_.end(),
                       [&](const Vec& place) { return std::hypot(place.x - at.x, (place.y - at.y) * 2) < room + 40; });
}

// Whether one would lose sight of somebody on a path, or of those who stand there.
bool Landscape::hidesWays(const Thing& thing) {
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
    for (int tries = wanted * 12; wanted > 0 && tries > 0; --tries) {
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

const Landscape::Drawn& Landscape::drawn(const Thing& thing) {
    std::string name = thing.kind + std::to_string(thing.look) + (thing.turned ? "t" : "") + std::to_string(thing.size);
    auto [found, added] = drawn_.try_emplace(name);
    if (added) {
        Model model;
        found->second.foot = addScenery(model, thing.kind, thing.look, thing.turned, thing.size);
        View view{.turn = 0, .height = seenFrom};
        found->second.picture = ink(model, view);
        found->second.shade = castBy(model);
    }
    return found->second;
}

Ref<Image> Landscape::paint() {
    Ref<Image> picture = ground_.paint();
    cover_ = make<Image>(picture->width(), picture->height());
    std::stable_sort(things_.begin(), things_.end(), [](const Thing& a, const Thing& b) {
        return std::pair(!a.foot.carries, a.at.y) < std::pair(!b.foot.carries, b.at.y);
    });
    auto put = [&](const Drawing& drawing, const Thing& thing) {
        picture->copyFrom(*drawing.image, drawing.image->rect(),
                          {thing.at.x - drawing.ground.x, thing.at.y - drawing.ground.y}, true);
    };
    Light light(picture->width(), picture->height());
    for (const Thing& thing : things_) {
        light.shade(drawn(thing).shade, thing.at);
        if (thing.foot.shines > 0) light.lamp(thing.at, thing.foot.shines);
        scatterLeaves(*picture, thing);
    }
    light.fall(*picture);
    for (const Thing& thing : things_) mirror(*picture, drawn(thing).picture, thing);
    for (const Thing& thing : things_) {
        const Drawing& drawing = drawn(thing).picture;
        put(drawing, thing);
        if (thing.foot.alongX <= 0 || thing.foot.carries) continue;
        for (int y = 0; y < drawing.image->height(); ++y)
            for (int x = 0; x < drawing.image->width(); ++x)
                if (drawing.image->pixel(x, y) >> 24 > 100)
                    cover_->setPixel(x + int(thing.at.x - drawing.ground.x), y + int(thing.at.y - drawing.ground.y),
                                     0xff000000 | uint32_t(std::max(0.f, thing.at.y)));
    }
    veil(*picture);
    light.dusk(*picture, dusk_);
    return picture;
}

// What trees have dropped around them.
void Landscape::scatterLeaves(Image& picture, const Thing& thing) {
    static const std::map<std::string, Vec> fallen = {
        {"peach", rgb(0xffc4d0)}, {"plum", rgb(0xffffff)}, {"maple", rgb(0xe87a40)}, {"ginkgo", rgb(0xffd860)}};
    auto found = fallen.find(thing.kind);
    if (found == fallen.end()) return;
    for (int i = 0; i < 150; ++i) {
        float turn = chance_.upTo(2 * pi), out = std::pow(chance_.upTo(1), .7f) * 92;
        int x = int(thing.at.x + 12 + std::cos(turn) * out), y = int(thing.at.y + 4 + std::sin(turn) * out * .5f);
        Vec tone = found->second * chance_.between(.84f, 1);
        if (ground_.steep(float(x), float(y))) continue;
        for (int side = 0; side < 2 + int(chance_.next() % 2); ++side)
            picture.setPixel(
                x + side, y,
                0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255));
    }
}

// In the water before it.
void Landscape::mirror(Image& picture, const Drawing& drawing, const Thing& thing) const {
    const Image& image = *drawing.image;
    const int high = int(drawing.ground.y), left = int(thing.at.x - drawing.ground.x);
    if (thing.foot.carries && thing.kind != "bridge") return;
    for (int down = 2; down < high; ++down) {
        const int y = int(thing.at.y) + down;
        const int shift = int(std::lround(std::sin(float(y) * .55f) * (1 + float(down) * .02f)));
        for (int x = 0; x < image.width(); ++x) {
            const int to = left + x;
            if (to < 0 || y < 0 || to >= picture.width() || y >= picture.height()) continue;
            const int from = x + shift;
            if (from < 0 || from >= image.width()) continue;
            const uint32_t seen = image.pixel(from, high - down);
            if (seen >> 24 < 128 || ground_.fromWater(float(to), float(y)) > -16) continue;
            if (ground_.cliffs.face(to, y).down > 0) continue;
            uint32_t& pixel = picture.pixels()[y * picture.stride() + to];
            const Vec tone = mix(rgb(pixel & 0xffffff), rgb(seen & 0xffffff) * Vec{.6f, .85f, .9f},
                                 .42f * (1 - .6f * float(down) / float(high)));
            pixel = 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255);
        }
    }
}

// Mist around the scene, and a little in its air.
void Landscape::veil(Image& picture) const {
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            float mist = ground_.mist(float(x), float(y));
            if (haze_ > 0) {
                float drift = clouds(float(x) / 520, float(y) / 130, 4, ground_.seed + 97);
                mist = std::max(mist, smooth(.5f, .78f, drift) * haze_);
            }
            if (mist <= 0) continue;
            uint32_t& pixel = picture.pixels()[y * picture.stride() + x];
            Vec paper =
                mix(rgb(0xe9f0e6), rgb(0xcfe0da), clouds(float(x) / 300, float(y) / 90, 3, 95)) * (1 - dusk_ * .55f);
            Vec tone = mix(rgb(pixel & 0xffffff), paper, mist * .94f);
            pixel = 0xff000000 | uint32_t(tone.x * 255) << 16 | uint32_t(tone.y * 255) << 8 | uint32_t(tone.z * 255);
        }
    }
    picture.touched();
}

content::PathGrid Landscape::grid() const {
    content::PathGrid grid(ground_.width, ground_.height);
    for (int row = 0; row < grid.rows(); ++row) {
        for (int column = 0; column < grid.columns(); ++column) {
            GridCell& cell = grid.at(column, row);
            if (cell.value == GridCell::OUTSIDE) continue;
            Point middle = grid.centre(column, row);
            float x = float(middle.x), y = float(middle.y);
            int value = GridCell::FREE;
            if (uint32_t covered = cover_->pixel(int(x), int(y)); covered && float(covered & 0xffffff) > y)
                value = GridCell::HIDES;
            if (ground_.fromWater(x, y) < 10 || ground_.mist(x, y) > .62f || ground_.steep(x, y))
                value = GridCell::BLOCKS_WALKING;
            bool carried = false;
            for (const Thing& thing : things_) {
                if (thing.foot.alongX <= 0 || !stands(thing, x, y)) continue;
                if (thing.foot.carries)
                    carried = true;
                else
                    value =
                        std::max<int>(value, thing.foot.stopsSkills ? GridCell::BLOCKS_ALL : GridCell::BLOCKS_WALKING);
            }
            cell.value = carried ? GridCell::FREE : value;
            if (cell.value != GridCell::FREE && onLightBridge(x, y)) {
                cell.value = GridCell::FREE;
                cell.tag = GridCell::BRIDGE_TAG;
            }
        }
    }
    grid.numberAreas();
    return grid;
}

bool Landscape::onLightBridge(float x, float y) const {
    for (size_t i = 0; i + 1 < bridge_.way.size(); ++i)
        if (toLine({x, y, 0}, bridge_.way[i], bridge_.way[i + 1]) < bridge_.width / 2) return true;
    return false;
}

Value Landscape::cell(const Value& place, content::PathGrid& grid, bool standing) {
    Vec at = point(place);
    Point origin = grid.centre(0, 0), next = grid.centre(1, 0);
    double u = (at.x - origin.x) / (next.x - origin.x), v = (at.y - origin.y) / (next.y - origin.y);
    int column = int(std::lround((u + v) / 2)), row = int(std::lround((v - u) / 2));
    bool inside = column >= 0 && row >= 0 && column < grid.columns() && row < grid.rows();
    if (!inside || (standing && grid.at(column, row).value >= GridCell::BLOCKS_WALKING))
        throw Error("nobody can stand at [" + place[0].str() + ", " + place[1].str() + "]");
    return makeList({column, row});
}

Value Landscape::places(content::PathGrid& grid) const {
    Ref<Record> places = make<Record>();
    const Record& source = *source_.record();
    Value arrive = cell(source.get("arrive"), grid);
    int area = grid.at(arrive[0].integer(), arrive[1].integer()).area;
    places->set("arrive", arrive);
    auto list = [&](const char* key, std::string_view from, auto describe, bool standing = true) {
        Ref<List> all = make<List>();
        each(source, from, [&](const Value& item) {
            Value at = cell(item["at"], grid, standing);
            if (standing && grid.at(at[0].integer(), at[1].integer()).area != area)
                throw Error("nobody can walk to [" + item["at"][0].str() + ", " + item["at"][1].str() + "]");
            Ref<Record> thing = make<Record>();
            describe(*thing, *item.record(), int(all->size()) + 1);
            thing->set("x", at[0]);
            thing->set("y", at[1]);
            all->add(thing);
        });
        places->set(key, all);
    };
    list("es", "exits", [](Record& thing, const Record& exit, int number) {
        thing.set("id", "exit" + std::to_string(number));
        thing.set("ted", exit.get("to"));
        thing.set("na", exit.get("name"));
    });
    auto stand = [](Record& thing, const Record& person, int number) {
        constexpr int attackable = 4;
        thing.set("rid", person.str("who") + "@" + std::to_string(number));
        thing.set("ind", number);
        if (person.flag("wild")) thing.set("flag", attackable);
    };
    list("ns", "people", stand);
    // Those who come when something happens.
    list("later", "guests", [&](Record& thing, const Record& person, int number) {
        stand(thing, person, number + int(places->list("ns")->size()));
    });
    list(
        "ss", "floating",
        [&](Record& thing, const Record& scene, int number) {
            stand(thing, scene, number);
            if (scene.has("to")) thing.set("to", cell(scene.get("to"), grid, false));
        },
        false);
    // Places where one can do something; all that is written there goes to the client.
    list(
        "os", "operations",
        [](Record& thing, const Record& operation, int) {
            for (const Record::Entry& entry : operation)
                if (entry.key.view() != "at") thing.set(entry.key, entry.value);
        },
        false);
    return places;
}

}  // namespace drawing
