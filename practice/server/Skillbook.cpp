/*
 * Keeps a role's skills, sect and client settings in the role's state, where Start makes a value
 * the first time it is asked for and hands back the stored one from then on. The families lean on
 * one another: the settings ask tricksOf() for the role's tricks, which asks for the skills, so
 * these come into being first without any fixed order of calls. Learning and improving both go
 * through improveSkill(), which changes the stored records in place.
 */
#include "practice/server/Skillbook.h"

#include <algorithm>
#include <map>

#include "core/Defs.h"
#include "practice/server/Start.h"

namespace practice {

using core::Defs;

namespace {

constexpr int highestLevel = 200, energyOfLevel = 100, burst = 4;
constexpr int sectFrom = 10;  // a level

// By faction: what beginners can do, and what those know who have been in their first sect for a while.
struct School {
    // The first of them is the sect that a role gets when it starts at level 10 or above.
    std::vector<int> sects;
    std::vector<std::pair<const char*, int>> first, later;
};
// Factions outside 1 to 3 are pulled to the nearest one, so 0 gives the first school and 4 the
// third. The table is static, so references into it stay valid.
const School& schoolOf(int faction) {
    static const School schools[] = {
        {{1, 5}, {{"k6", 1}, {"k178", 3}, {"k261", 1}}, {{"k179", 5}, {"k180", 4}, {"k181", 2}}},
        {{6, 7}, {{"k8", 1}, {"k218", 3}, {"k266", 1}}, {{"k219", 5}, {"k229", 4}, {"k230", 2}}},
        {{11, 13}, {{"k7", 1}, {"k198", 3}, {"k271", 1}}, {{"k199", 5}, {"k209", 4}, {"k210", 2}}},
    };
    return schools[std::clamp(faction, 1, 3) - 1];
}

// One trick with an attack is enough; a skill without a list of tricks does not strike.
bool strikes(const std::string& skill) {
    const Ref<Record> definition = Defs::getDef("skill", skill);
    const List* tricks = definition->list("tricks");
    return tricks && std::ranges::any_of(*tricks, [](const Value& trick) { return trick["attack"].truthy(); });
}

// The list starts empty and improveSkill() counts from level 0, so the numbers in the tables are
// the levels themselves. A role of faction 1 and level 10 gets k178 at 3 and also k179 at 5; at
// level 9 it gets no k179.
const Start skillbook("skillbook", [](const Role& role) {
    Ref<List> skills = makeList({});
    const School& school = schoolOf(role.faction);
    for (auto [id, level] : school.first) improveSkill(*skills, id, level);
    if (role.level >= sectFrom)
        for (auto [id, level] : school.later) improveSkill(*skills, id, level);
    improveSkill(*skills, "k30", 2);
    improveSkill(*skills, "k1", 1);
    return skills;
});

// What each sect teaches first.
const std::map<int, const char*> beginnings = {{1, "k180"}, {5, "k189"},  {6, "k229"},
                                               {7, "k220"}, {11, "k209"}, {13, "k200"}};

// Settled when first asked for: a role that was asked about at level 9 keeps its 0 at level 10
// until something else writes the key.
const Start sect("fmy", [](const Role& role) { return role.level >= sectFrom ? schoolOf(role.faction).sects[0] : 0; });

// The role's skills are on the buttons. A beginner's first page has room for what he learns next, so it begins with no
// more than his best trick and a remedy.
const Start settings("settings", [](const Role& role) {
    Ref<Record> all = makeRecord({{"hideOtherPlayers", "0"}, {"hideOtherEffects", "0"}, {"max_show_user", "50"}});
    constexpr int shownSlots = 4;
    std::vector<std::string> ids;
    const Ref<List> tricks = tricksOf(role);
    for (const Value& trick : *tricks) ids.push_back(trick["kid"].str());
    // The check for tricks matters, since the swap and the place behind the first entry below need
    // at least one.
    const bool begins = role.level < sectFrom && !ids.empty();
    if (begins) std::swap(ids.front(), ids.back());
    ids.insert(begins ? ids.begin() + 1 : ids.end(), "i31");
    for (const char* id : {"k30.1", "i32", "k1.jump"}) ids.push_back(id);
    // For a beginner with tricks A, B and C the order is now C, i31, B, A and then the three fixed
    // ones. C takes slot 0 and i31 slot 1, then the count jumps to 4, so slots 2 and 3 stay free
    // and B lands on 4. Other roles fill the slots without a gap.
    for (int slot = 0; const std::string& id : ids) {
        all->set("hotkey." + std::to_string(slot++), id);
        if (begins && id == "i31") slot = shownSlots;
    }
    return all;
});

}  // namespace

// The record still belongs to the list, so changes to it are changes to the skill. Null if the
// skill has not been learnt.
Record* findSkill(const List& skills, const std::string& id) {
    for (const Value& skill : skills)
        if (skill["id"].view() == id) return skill.record();
    return nullptr;
}

// An unknown skill is added at level 0 first and then raised like any other, so learning and
// improving share the same steps.
Record& improveSkill(List& skills, const std::string& id, int levels) {
    Record* skill = findSkill(skills, id);
    if (!skill) {
        Ref<Record> learnt = makeRecord({{"id", id},
                                         {"lvl", 0},
                                         {"mlvl", highestLevel},
                                         {"exp", 0},
                                         {"uexp", energyOfLevel},
                                         {"lfs", makeList({})}});
        skills.add(learnt);
        skill = learnt.get();
    }
    // Levels beyond the highest are lost: 198 and 5 more make 200.
    const int level = std::min(skill->integer("lvl") + levels, highestLevel);
    skill->set("lvl", level);
    // Follows the level, so it has to be set again at each change; skills that do not strike go
    // without the field.
    if (strikes(id)) skill->set("hurt", level * 2);
    return *skill;
}

List& skillsOf(const Role& role) { return skillbook.list(role); }

Record* findSkill(const Role& role, const std::string& id) { return findSkill(skillsOf(role), id); }

Record& improveSkill(const Role& role, const std::string& id, int levels) {
    return improveSkill(skillsOf(role), id, levels);
}

int manaFor(const Value& trick) { return trick["dep_attr"].view() == "mp" ? 10 : 0; }

// Builds a new list at each call, so it follows the levels as they are now. A skill of the type
// `burst` is left out whole, and so are single tricks that have no attack or need a higher level
// than the skill has.
Ref<List> tricksOf(const Role& role) {
    auto tricks = make<List>();
    for (const Value& skill : skillsOf(role)) {
        const Ref<Record> definition = Defs::getDef("skill", skill["id"].str());
        const List* all = definition->list("tricks");
        if (!all || definition->integer("type") == burst) continue;
        for (const Value& trick : *all)
            if (trick["attack"].truthy() && trick["use_lvl"].integer() <= skill["lvl"].integer())
                tricks->add(makeRecord({{"kid", trick["id"]},
                                        {"ct", trick["cool_time"].num()},
                                        {"dep", manaFor(trick)},
                                        {"range", trick["range"]}}));
    }
    return tricks;
}

int sectOf(const Role& role) { return sect.of(role).integer(); }

// Empty for a sect that is not in the table, such as 0.
std::string beginningOf(int sect) {
    const auto skill = beginnings.find(sect);
    return skill == beginnings.end() ? "" : skill->second;
}

const std::vector<int>& sectsOf(int faction) { return schoolOf(faction).sects; }

Record& settingsOf(const Role& role) { return settings.record(role); }

}  // namespace practice
