#include "ui/skill/SkillListItem2.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem2::create(coe::ListView&) {
    panel_ = core::SwfLib::createObject<Container>("mobile特殊技能列表项目", "skillsui");
    panel_->need<Clip>("mcBg")->setHandCursor(true);
    add(panel_);
}

void SkillListItem2::setData(const Value& skill) {
    const std::string awakened = skill["enb"].str();
    fill(*panel_, {{"txtName", core::Defs::getString("skill", skill["id"].str(), "name")},
                   {"txtLvl", skill["elv"]},
                   {"txtSkillName",
                    awakened.empty() ? core::Texts::text("none") : core::Defs::getString("skill", awakened, "name")}});
}

}  // namespace ui
