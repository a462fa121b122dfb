#pragma once
#include <string>
#include <vector>

namespace ui {

// How the skills of a sect stand: row 0 is at the top, column 0 the trunk. The marked ones are the sect's pride.
struct SkillNode {
    std::string skill;
    int row = 0, column = 0;
    bool marked = false;
};
using SkillNodes = std::vector<SkillNode>;

// 1 to 15 are the sects, 21 to 23 the factions of those who have none yet; any other tree is empty.
const SkillNodes& skillTree(int id);

}  // namespace ui
