/*
 * Turns the description of a figure into animation files and icons. makeFigure() picks the class,
 * and the figure says which motions it has; a Sheet poses it anew in a model for each direction
 * and moment, and inks the model into a frame. saveAll() gathers a figure's actions and shadows in
 * one file. Players take a longer way: they are drawn once as they are, then once for each piece
 * of clothing and each weapon, with a large portrait beside each.
 */
#include "Figure.h"

#include "Beast.h"
#include "Colors.h"
#include "Crab.h"
#include "Crane.h"
#include "Dragon.h"
#include "Ink.h"
#include "Person.h"
#include "Portraits.h"
#include "Sprout.h"
#include "stage/files/Files.h"

namespace drawing {

using namespace stage;

namespace {

constexpr int drawnDirections = 5;  // the client mirrors the rest

// Direction 1 is no turn and 5 is half a turn, which shows the front; 6 to 8 are needed for
// shadows only.
View viewOf(int direction, float scale) { return {.turn = float(direction - 1) * 45, .scale = scale}; }

// The moments of an action that are drawn, spare frames between their neighbours.
std::vector<float> moments(const Motion& motion) {
    // Part never reaches 1, so a looping action doesn't show its first pose twice. Six frames with
    // two spares at 2 give 0, .167, .222, .278, .333, .5, .667 and .833. A single spare needs a
    // spareAt of 1 or more, because it repeats the frame before it.
    std::vector<float> parts;
    for (int i = 0; i < motion.frames; ++i) {
        // A single one is dropped everywhere, so it may be any; the same as before it costs the least.
        if (i == motion.spareAt && motion.spares == 1) parts.push_back(parts.back());
        if (i == motion.spareAt && motion.spares > 1)
            for (int j = 0; j < motion.spares; ++j)
                parts.push_back((float(i - 1) + float(j + 1) / float(motion.spares + 1)) / float(motion.frames));
        parts.push_back(float(i) / float(motion.frames));
    }
    return parts;
}

// How to draw a figure: which layer, how large, and from which direction on. It only refers to the
// figure, which must outlive it.
struct Sheet {
    const Figure& figure;
    int layer = -1;
    float scale = 1;
    int firstDirection = 1;

    jta::Action draw(const Motion& motion) const {
        jta::Action action{
            .index = motion.action, .speed = motion.speed, .fireFrame = motion.fireFrame, .frameDelays = motion.delays};
        Model model;
        for (int direction = firstDirection; direction <= drawnDirections; ++direction) {
            View view = viewOf(direction, scale);
            // Good only until the next direction is added, which may move the earlier ones; so it
            // is taken afresh in each round.
            jta::Direction& drawn = action.directions.emplace_back();
            drawn.index = direction;
            drawn.firePoint = project(figure.firePoint(), view);
            drawn.ridingPoint = project(figure.seat(), view);
            for (float part : moments(motion)) {
                // One model serves all frames. It has to be emptied before each pose, or the
                // shapes would pile up.
                model.clear();
                model.detail = scale;
                figure.pose(model, motion.action, part);
                drawn.frames.push_back(frame(ink(model, view, layer)));
            }
        }
        return action;
    }

    // Shadows are shown beside every action, so there are as many as the longest has frames.
    jta::Action drawShadow(int index, const Motion& motion, int frames) const {
        jta::Action action{.index = index, .speed = motion.speed};
        Model model;
        // The sun stays where it is, so mirrored shadows would be wrong.
        for (int direction = 1; direction <= 8; ++direction) {
            jta::Direction& drawn = action.directions.emplace_back();
            drawn.index = direction;
            for (int i = 0; i < frames; ++i) {
                // The standing shadow doesn't move, so its first frame is posed once and then
                // repeated.
                if (i && index == action::standShadow) {
                    drawn.frames.push_back(drawn.frames[0]);
                    continue;
                }
                model.clear();
                figure.pose(model, motion.action, float(i) / float(motion.frames));
                drawn.frames.push_back(frame(shadow(model, viewOf(direction, scale))));
            }
        }
        return action;
    }

    static jta::Frame frame(const Drawing& drawing) { return jta::frameOf(*drawing.image, drawing.ground); }
};

void save(const jta::Animation& animation, const std::string& path) {
    files::write(path + ".jta", jta::write(animation).animation);
}

void saveAll(const Figure& figure, int layer, const std::string& path) {
    Sheet sheet{figure, layer};
    jta::Animation animation;
    int longest = 0;
    for (const Motion& motion : figure.motions()) {
        animation.actions.push_back(sheet.draw(motion));
        longest = std::max(longest, motion.frames);
    }
    // A shadow is cast by the whole model, as shadow() is given no layer, so the sheet of the body
    // has it already.
    if (layer != weaponLayer)
        for (const Motion& motion : figure.motions()) {
            // For a crab, whose longest actions have 6 frames, the 4 frames of standing get a
            // shadow of 6. Walking keeps its own count, as its shadow has to move in step.
            if (motion.action == action::stand)
                animation.actions.push_back(sheet.drawShadow(action::standShadow, motion, longest));
            if (motion.action == action::walk)
                animation.actions.push_back(sheet.drawShadow(action::walkShadow, motion, motion.frames));
        }
    save(animation, path);
}

// The large picture in windows: standing, seen from the front.
void savePortrait(const Figure& figure, int layer, const std::string& path) {
    // Starting at the last drawn direction leaves just that one, the front.
    Sheet sheet{figure, layer, 2.6f, drawnDirections};
    save({{sheet.draw({action::stand, 6, 5})}}, path);
}

// Entries of the item replace those of the same name in the look and leave the others alone. An
// item that is no record changes nothing.
void wear(Record& look, const Value& item) {
    if (!item.record()) return;
    for (const Record::Entry& entry : *item.record()) look.set(entry.key, entry.value);
}

// "user/u11" and, worn by it, "user/yf_1_11" and "user/wq_1_11"; "user/zs_..." are their portraits.
void drawPlayer(const Record& source, const std::string& folder, const std::string& name) {
    auto draw = [&](const Record& look, int layer, const std::string& file) {
        Person person(look, true);
        saveAll(person, layer, folder + "/" + file);
        savePortrait(person, layer, folder + "/zs_" + file);
    };
    draw(source, bodyLayer, name);
    // Drops the first letter, so u11 becomes 11, and clothes with the key 1 become yf_1_11. The
    // name must not be empty, or substr() throws.
    std::string who = name.substr(1);
    for (auto [part, layer, prefix] : {std::tuple("clothes", bodyLayer, "yf_"), {"weapons", weaponLayer, "wq_"}})
        if (const Record* items = source.record(part))
            for (const Record::Entry& item : *items) {
                // A fresh copy for each item, so that nothing from the item before is still worn.
                Ref<Record> look = source.copy();
                wear(*look, item.value);
                draw(*look, layer, prefix + std::string(item.key.view()) + "_" + who);
            }
}

}  // namespace

// The player's own record stays as it is. The weapon is put on last and wins where both set the
// same entry.
Ref<Record> dressed(const Record& player, const char* clothes, const char* weapon) {
    Ref<Record> look = player.copy();
    wear(*look, player.get("clothes")[clothes]);
    wear(*look, player.get("weapons")[weapon]);
    return look;
}

std::unique_ptr<Figure> makeFigure(const Record& source, const std::string& folder) {
    // The folder decides for players, whatever kind their record names.
    if (folder == "user") return std::make_unique<Person>(*dressed(source, "2", "2"), true);
    std::string kind = source.str("kind", "person");
    float size = float(source.num("size", 1));
    // Has to come before the plain person, which would otherwise take gods as well.
    if (kind == "person" && folder == "god") return std::make_unique<God>(source);
    if (kind == "person") return std::make_unique<Person>(source, false);
    if (kind == "beast") return std::make_unique<Beast>(source, folder);
    if (kind == "dragon") return std::make_unique<Dragon>(source);
    if (kind == "crane") return std::make_unique<Crane>(size);
    if (kind == "sprout") return std::make_unique<Sprout>(size, readColor(source.get("cap"), rgb(0xd2553f)));
    if (kind == "crab") return std::make_unique<Crab>(size, readColor(source.get("shell"), rgb(0xd2543a)));
    throw Error("there are no figures of the kind " + kind);
}

// Plain sheets at scale 1 in the five drawn directions, each action marked with the same effect
// position.
void drawMotions(const Figure& figure, int effectPosition, const std::string& path) {
    jta::Animation animation;
    for (const Motion& motion : figure.motions())
        animation.actions.emplace_back(Sheet{figure}.draw(motion)).effectPosition = effectPosition;
    save(animation, path);
}

// The animations go to the category's own folder, named after the figure; the icons go below icon,
// where the folder for mounts is called mount.
void drawFigure(const Record& source, const std::string& resources, const std::string& category,
                const std::string& name) {
    std::string folder = resources + "/" + category;
    if (category == "user")
        drawPlayer(source, folder, name);
    else
        saveAll(*makeFigure(source, category), -1, folder + "/" + name);
    // Made anew even for players, whose icon shows them in clothes 2 with weapon 2, while
    // drawPlayer() starts from the bare record.
    drawPortraits(*makeFigure(source, category),
                  resources + "/icon/" + (category == "mounts" ? "mount" : category) + "/" + name);
}

}  // namespace drawing
