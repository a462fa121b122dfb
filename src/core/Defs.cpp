/*
 * Keeps the game's definitions in one tree of shared records and completes them after loading.
 * addAll() puts in the raw categories, then init() runs over them: items, scenes and skills first,
 * effects last, because these go by the tricks that the skills yield. Lookups work on the same
 * records and may change them: getDef() enters placeholders, and getNPCSpeakWord() keeps its
 * position in the NPC's definition. The path search and the scene lists read the scene table.
 */
#include "core/Defs.h"

#include <algorithm>
#include <deque>

#include "game/utils/Utils.h"
#include "game/world/effect/SkillEffectDef.h"
#include "stage/base/Numbers.h"
#include "stage/base/TextHash.h"
#include "stage/base/Utf.h"

namespace core {

using game::SkillEffectDef;

const Ref<Record> Defs::all = make<Record>();

namespace {

// Calls with the id and the definition of each entry that is one.
template <class F>
void forEach(const Ref<Record>& table, F&& change) {
    for (const Record::Entry& entry : *table.get())
        if (Ref<Record> definition = entry.value.record()) change(std::string(entry.key.view()), *definition.get());
}

// What phones show instead.
void takeMobileSource(Record& definition) {
    if (definition.flag("src_mobile")) definition.set("src", definition.get("src_mobile"));
}

void completeScene(Record& scenes, const std::string& id, Record& scene) {
    scene.set("id", id);
    // Has to come before `src` is read, or `img` and `path` would keep the other source.
    takeMobileSource(scene);
    Value source = scene.get("src");
    Value image = source.truthy() ? source : id;
    scene.set("img", image);
    scene.set("path", image);
    // The parent is the shared record itself, so it doesn't matter whether the loop has completed
    // it yet.
    if (scene.flag("zid")) scene.set("parent", scenes.get(scene.str("zid")));
}

// A skill is a trick itself, and has some of its own.
void completeSkill(Record& tricks, const std::string& id, Record& skill) {
    skill.set("owner", &skill);
    skill.set("id", id);
    tricks.set(id, &skill);
    List* own = skill.list("tricks");
    if (!own) return;
    int order = 0;
    for (const Value& item : *own) {
        Record* trick = item.record();
        // Counts entries that are no records, too: with a record, a text and a record the tricks
        // get 1 and 3, and `trick_count` is 3.
        ++order;
        if (!trick) continue;
        std::string tid = trick->str("id");
        // Saves the short id before the next line overwrites it: trick "1" of skill "k4" keeps
        // `tid` "1" and becomes "k4.1". A second run would make it "k4.k4.1", which is one reason
        // why init() may run only once.
        trick->set("tid", trick->get("id"));
        trick->set("id", id + "." + tid);
        trick->set("owner", &skill);
        trick->set("order", order);
        trick->set("type", skill.get("type"));
        trick->set("bq", skill.get("bq"));
        tricks.set(id + "." + tid, trick);
    }
    skill.set("trick_count", order);
}

}  // namespace

Ref<Record> Defs::table(std::string_view category) {
    Ref<Record> table = all->record(category);
    if (!table) all->set(category, table = make<Record>());
    return table;
}

void Defs::addAll(const Record& tables) {
    // Replaces a category whole, without merging, and with it whatever init() had completed there.
    for (const Record::Entry& entry : tables) all->set(entry.key, entry.value);
}

Ref<Record> Defs::getDef(std::string_view category, std::string_view id) {
    Ref<Record> definitions = table(category);
    Ref<Record> definition = definitions->record(id);
    if (!definition) {
        // The result is never null, so callers read fields without a check. The placeholder is
        // stored only where the table has nothing; where a list stands it is made anew for each
        // call, and changes to it are lost.
        definition = new Record{{"id", id}, {"name", id}, {"type", "etc"}};
        // Some entries are lists, which have readers of their own.
        if (definitions->get(id).isNothing()) definitions->set(id, definition);
    }
    return definition;
}

Ref<Record> Defs::globals() {
    Ref<Record> global = table("global");
    Ref<Record> game = global->record("game");
    if (!game) global->set("game", game = make<Record>());
    return game;
}

void Defs::init() {
    initItems();
    initScenes();
    initSkills();
    for (const char* category : {"robot", "pet"})
        forEach(table(category), [](const std::string&, Record& definition) { takeMobileSource(definition); });
    initEffects();

    // Single achievements are looked up under another key than their list has.
    Record* achievements = globals()->record("cjs");
    if (achievements && !achievements->has("xxcj") && achievements->has("xxlc"))
        achievements->set("xxcj", achievements->get("xxlc"));
}

// Clothes and weapons look different from level 20 on.
void Defs::initItems() {
    forEach(table("item"), [](const std::string& id, Record& item) {
        item.set("id", id);
        std::string type = item.str("type");
        if (type != "fangju.yifu" && game::Utils::getItemMainType(type) != "bingqi") return;
        if (item.integer("use_lvl") == 0) item.set("use_lvl", 1);
        int level = item.integer("use_lvl");
        // Each comparison that holds adds 1: level 5 gives 1, level 20 gives 2, a negative level
        // 0.
        item.set("jta_lvl", (level >= 0) + (level >= 20));
    });
}

void Defs::initScenes() {
    Ref<Record> scenes = table("scene");
    forEach(scenes, [&](const std::string& id, Record& scene) { completeScene(*scenes.get(), id, scene); });
}

void Defs::initSkills() {
    Ref<Record> tricks = make<Record>(), skills = table("skill");
    all->set("trick", tricks);
    // What a player without any skill does.
    Value range = skills->get("k4")["tricks"][0]["range"];
    tricks->set("", new Record{{"id", ""}, {"range", range}, {"target", 1}});
    forEach(skills, [&](const std::string& id, Record& skill) { completeSkill(*tricks.get(), id, skill); });
}

void Defs::initEffects() {
    Ref<Record> effects = table("effect");
    // The entries here are lists of effects, which forEach() would skip.
    for (const Record::Entry& entry : *effects.get()) {
        const List* list = entry.value.list();
        if (!list) continue;
        for (const Value& item : *list)
            if (Record* effect = item.record()) effect->set("src", "skill/" + effect->str("src"));
    }

    for (auto [id, source] : {std::pair("*1", "skill/npc_1002"), std::pair("*2", "skill/npc_2001")}) {
        Ref<Record> effect = new Record{{"src", source},
                                        {"type", int(SkillEffectDef::TYPE_HIT_ALL_TARGETS)},
                                        {"custom", true},
                                        {"scale_x", 1.5},
                                        {"scale_y", 1.5}};
        SkillEffectDef::setDef(id, *makeList({effect}).get());
    }

    forEach(table("trick"), [&](const std::string&, Record& trick) {
        std::string id = trick.str("id");
        // A trick may borrow: "k4.1" with `src` "k2" gets the effects listed under "k2", stored
        // under "k4.1". Without a list nothing is set.
        if (const List* list = effects->list(trick.flag("src") ? trick.str("src") : id))
            SkillEffectDef::setDef(id, *list);
    });
}

// Searches breadth first, so the path found passes the fewest scenes. An empty path means that
// both ends are the same scene; no way at all gives nullopt.
std::optional<std::vector<std::string>> Defs::findMapPath(const std::string& from, const std::string& to) {
    std::vector<std::string> path;
    if (from == to) return path;
    Ref<Record> scenes = table("scene");
    TextMap<std::string> cameFrom{{from, {}}};
    std::deque<std::string> queue{from};
    for (; !queue.empty(); queue.pop_front()) {
        const Record* scene = scenes->record(queue.front());
        const List* exits = scene ? scene->list("exits") : nullptr;
        if (!exits) continue;
        for (const Value& exit : *exits) {
            std::string next = exit.str();
            // The first arrival is by a shortest way, so a scene reached before is not queued
            // again, which also keeps circles of exits from running on.
            if (!cameFrom.emplace(next, queue.front()).second) continue;
            if (next != to) {
                queue.push_back(next);
                continue;
            }
            // Walks back from the target: for a way from a over b to d it collects d and b, stops
            // at a, and the reversal gives b, d.
            for (; next != from; next = cameFrom[next]) path.push_back(next);
            std::reverse(path.begin(), path.end());
            return path;
        }
    }
    return {};
}

std::string Defs::getNPCSpeakWord(std::string_view id, bool attacking) {
    Ref<Record> npc = table("robot")->record(id);
    if (!npc) return {};
    std::string field = attacking ? "attack_words" : "words", indexField = field + "_idx";
    int index = 0;
    if (const List* lines = npc->list(field)) {
        // With two lines the index goes from 0 to 1, and then 2 is past the end and becomes 0.
        index = npc->integer(indexField) + 1;
        if (index < 0 || static_cast<size_t>(index) >= lines->size()) index = 0;
    } else {
        std::string text = npc->str(field);
        if (text.empty()) return {};
        Ref<List> split = make<List>();
        // Splits the text once and puts the list in its place: "a|b" returns "a" now, and the next
        // call takes the branch above and returns "b". After the last piece `end` is npos, which
        // ends the loop.
        for (size_t start = 0, end = 0; end != std::string::npos; start = end + 1) {
            end = text.find('|', start);
            split->add(text.substr(start, end - start));
        }
        npc->set(field, split);
    }
    npc->set(indexField, index);
    return npc->get(field)[index].str();
}

std::optional<std::vector<std::string>> Defs::getFbScenes(std::string_view map) {
    const Record* maps = globals()->record("maps");
    if (!maps || !maps->has(map)) return {};
    std::vector<std::string> scenes;
    forEach(table("scene"), [&](const std::string& id, Record& scene) {
        if (scene.str("map") == map && scene.flag("exits")) scenes.push_back(id);
    });
    std::stable_sort(scenes.begin(), scenes.end(),
                     [](const std::string& a, const std::string& b) { return sortName(a, b) < 0; });
    return scenes;
}

double Defs::sortName(std::string_view a, std::string_view b) {
    size_t endA = 0, endB = 0;
    // Numbers count only right after one shared first character: "s2" and "s10" give 2 - 10 = -8,
    // while "scene10" and "scene2" are compared as text, which puts "scene10" first.
    bool sameStart = !a.empty() && !b.empty() && utf::next(a, endA) == utf::next(b, endB);
    auto digitAt = [](std::string_view id, size_t at) { return at < id.size() && id[at] >= '0' && id[at] <= '9'; };
    if (!sameStart || !digitAt(a, endA) || !digitAt(b, endB)) return a.compare(b);
    return static_cast<double>(leadingWhole(a.substr(endA))) - static_cast<double>(leadingWhole(b.substr(endB)));
}

}  // namespace core
