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
    ground_.settle();
    haze_ = float(source->num("haze"));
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
    });
    each(*source, "groves", [&](const Value& grove) { addGrove(grove); });
    addMeadow(int(source->num("meadow_plants")));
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

bool Landscape::freeFor(Vec at, float room) const {
    if (ground_.fromWater(at.x, at.y) < room + 12 || ground_.fromPath(at.x, at.y) < room) return false;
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
        if (!freeFor(at, room)) continue;
        add(kinds.get(chance_.next() % kinds.size()).str(), at, false, 1);
        --wanted;
    }
}

void Landscape::addMeadow(int count) {
    for (int i = 0; i < count; ++i) {
        Vec at{std::round(chance_.upTo(float(ground_.width))), std::round(chance_.upTo(float(ground_.height))), 0};
        if (freeFor(at, 14)) add(chance_.next() % 4 ? "grass" : "flowers", at, false, 1);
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
        found->second.shadow = shadow(model, view, .26f);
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
    for (const Thing& thing : things_) put(drawn(thing).shadow, thing);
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
    return picture;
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
            Vec paper = mix(rgb(0xe9f0e6), rgb(0xcfe0da), clouds(float(x) / 300, float(y) / 90, 3, 95));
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
            if (ground_.fromWater(x, y) < 10 || ground_.mist(x, y) > .62f) value = GridCell::BLOCKS_WALKING;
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
