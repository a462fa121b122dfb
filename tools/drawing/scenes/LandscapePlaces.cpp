/*
 * Turns the painted scene into cells to walk on, and the places written in the scene's source into
 * such cells. grid() judges a cell by its middle, from water, mist, slopes, the footprints of
 * things and the cover_ that paint() left. places() expects that grid with its areas numbered: it
 * takes the area of "arrive" and throws an Error for an exit, person or guest outside it.
 */
#include <algorithm>

#include "Landscape.h"
#include "SceneFile.h"

namespace drawing {

using namespace stage;
using content::GridCell;

content::PathGrid Landscape::grid() const {
    content::PathGrid grid(ground_.width, ground_.height);
    for (int row = 0; row < grid.rows(); ++row) {
        for (int column = 0; column < grid.columns(); ++column) {
            GridCell& cell = grid.at(column, row);
            if (cell.value == GridCell::OUTSIDE) continue;
            Point middle = grid.centre(column, row);
            float x = float(middle.x), y = float(middle.y);
            int value = GridCell::FREE;
            // A thing hides a cell only when its foot is lower in the picture: a tree standing at
            // y 500 hides a covered cell at 430, but not one at 520.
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
            // A thing that carries outweighs whatever else was found here, even water or another
            // thing on the same cell, so a bridge can be crossed.
            cell.value = carried ? GridCell::FREE : value;
            // These cells would otherwise be blocked or hidden. They become free before
            // numberAreas() runs, so it sees them as walkable, and the tag tells them from
            // ordinary ground.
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
    // One column further adds 1 to both u and v; one row further takes 1 from u and adds 1 to v.
    // So u = 2 and v = 6 give column 4 and row 2.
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
        // The number keeps ids apart where the same "who" appears twice, as in "fox@1" and
        // "fox@2".
        thing.set("rid", person.str("who") + "@" + std::to_string(number));
        thing.set("ind", number);
        if (person.flag("wild")) thing.set("flag", attackable);
    };
    list("ns", "people", stand);
    // Those who come when something happens.
    list("later", "guests", [&](Record& thing, const Record& person, int number) {
        // Guests count on after the people, so with three people the first guest is number 4. The
        // list "ns" has to be set before this runs.
        stand(thing, person, number + int(places->list("ns")->size()));
    });
    list(
        "ss", "floating",
        [&](Record& thing, const Record& scene, int number) {
            stand(thing, scene, number);
            // Neither end needs walkable ground or the area of "arrive", but both must lie inside
            // the grid.
            if (scene.has("to")) thing.set("to", cell(scene.get("to"), grid, false));
        },
        false);
    // Places where one can do something; all that is written there goes to the client.
    list(
        "os", "operations",
        [](Record& thing, const Record& operation, int) {
            // "at" stays out because x and y already give it as a cell.
            for (const Record::Entry& entry : operation)
                if (entry.key.view() != "at") thing.set(entry.key, entry.value);
        },
        false);
    return places;
}

}  // namespace drawing
