#pragma once
#include <string>
#include <vector>

#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

// Achievements as the definitions describe them.
namespace ui {

using namespace stage;

// In the order of the tabs. The first two letters of an id name its kind.
struct AchievementKind {
    const char *prefix, *list, *tab, *icon;
};
inline constexpr AchievementKind achievementKinds[] = {
    {"sj", "sjcj", "btnShengJi", "升级"}, {"sg", "sgcj", "btnShaGuai", "杀怪"}, {"jn", "jncj", "btnJiNeng", "技能"},
    {"dh", "dhcj", "btnDaoHeng", "道行"}, {"xx", "xxlc", "btnXiuXing", "修行"}, {"ts", "tscj", "btnTianShen", "天神"},
    {"zl", "zlcj", "btnZhanLi", "战力"},
};

// All of a list; nothing when there is none.
const Value& achievementsOf(const std::string& list);
// The definition of one; nothing for an unknown id.
Value findAchievement(const std::string& id);

// What an achievement gives: kinds such as "lj" and "cj_hp", and amounts.
struct Prize {
    std::string kind, amount;
};
std::vector<Prize> prizesOf(const Value& definition);

// The titles that a player can carry, of the server's list of his achievements.
struct OwnedTitle {
    std::string title, achievement;
};
std::vector<OwnedTitle> titlesIn(const Value& achievements);

// The pictures of all kinds, one of which is seen at a time.
class AchievementIcons : public Sprite {
public:
    // None for an unknown kind.
    void show(const std::string& achievement);

protected:
    void onMade() override;
};

}  // namespace ui
