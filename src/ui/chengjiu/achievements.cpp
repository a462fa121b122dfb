/*
 * Looks up achievements in the loaded definitions, reads their prizes and titles, and shows the
 * icon of their kind. The first two letters of an id name the list that holds its definition, so
 * findAchievement searches that list alone.
 */
#include "ui/chengjiu/achievements.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "game/utils/UtilsStr.h"

namespace ui {

using game::UtilsStr;

const Value& achievementsOf(const std::string& list) { return core::Defs::globals()->get("cjs")[list]; }

Value findAchievement(const std::string& id) {
    // An id that starts with hp is sought in the list hpcj.
    if (const List* definitions = achievementsOf(id.substr(0, 2) + "cj").list())
        for (const Value& definition : *definitions)
            if (definition["id"].view() == id) return definition;
    return {};
}

std::vector<Prize> prizesOf(const Value& definition) {
    std::vector<Prize> prizes;
    if (definition["prize"].truthy())
        for (const std::string& item : UtilsStr::split(definition["prize"].view(), ',')) {
            const size_t end = item.find(':');
            // From lj:100,cj_hp:5 come {lj, 100} and {cj_hp, 5}; an item without a colon becomes
            // the kind as a whole, with an empty amount.
            prizes.push_back({item.substr(0, end), end == std::string::npos ? "" : item.substr(end + 1)});
        }
    return prizes;
}

std::vector<OwnedTitle> titlesIn(const Value& achievements) {
    std::vector<OwnedTitle> titles;
    if (const List* all = achievements.list())
        for (const Value& achievement : *all) {
            // An entry without ft counts as reached; one whose ft is there but not truthy does
            // not.
            const bool reached = achievement["ft"].isNothing() || achievement["ft"].truthy();
            const std::string id = achievement["id"].str(), title = reached ? findAchievement(id)["title"].str() : "";
            if (!title.empty()) titles.push_back({title, id});
        }
    return titles;
}

void AchievementIcons::onMade() {
    Sprite::onMade();
    setTakesPointer(false);
    setInsideTakesPointer(false);
    for (const AchievementKind& kind : achievementKinds) add(core::SwfLib::createObject(kind.icon, "cheng_jiu"));
}

void AchievementIcons::show(const std::string& achievement) {
    // The children stand in the order of achievementKinds, so nothing else may be added to this
    // sprite.
    for (int i = 0; i < count(); ++i) at(i)->setVisible(achievement.starts_with(achievementKinds[i].prefix));
}

}  // namespace ui
