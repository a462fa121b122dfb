#include "ui/skill/SkillListItem.h"

#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem::build(coe::ListView&) { icon_ = placeIcon(*panel_, "icon"); }

void SkillListItem::show(const Value& skill) {
    const std::string id = skill["id"].str();
    icon_->setIconSrc(id);
    fill(*panel_, {{"txtName", core::Defs::getString("skill", id, "name")}, {"txtLvl", skill["lvl"].str("0")}});
    using game::UtilsStr;
    panel_->need<TextField>("txtRemark")->setMarkup(UtilsStr::markupOf(skill["lvs"].str()));
}

double SkillListItem::getHeight() const {
    const double overlap = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_960x540 ? 8 : 3;
    return background_->height() - overlap;
}

}  // namespace ui
