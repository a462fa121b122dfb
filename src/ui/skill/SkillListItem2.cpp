/*
 * Fills a row with a pet skill's name and elv, and the name of the skill in enb or the text for
 * none while enb is empty.
 */
#include "ui/skill/SkillListItem2.h"

#include "core/Defs.h"
#include "core/Texts.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem2::show(const Value& skill) {
    const std::string awakened = skill["enb"].str();
    fill(*panel_, {{"txtName", core::Defs::getString("skill", skill["id"].str(), "name")},
                   {"txtLvl", skill["elv"]},
                   {"txtSkillName",
                    awakened.empty() ? core::Texts::text("none") : core::Defs::getString("skill", awakened, "name")}});
}

}  // namespace ui
