/*
 * Fills a row of the skill list and sets how closely the rows lie.
 */
#include "ui/skill/SkillListItem.h"

#include <cmath>

#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem::build(coe::ListView&) {
    icon_ = placeIcon(*panel_, "icon");
    // Taken before show() moves the texts, so that a row used again for a skill with a remark can
    // put them back.
    nameY_ = panel_->need<DisplayObject>("txtName")->y();
}

void SkillListItem::show(const Value& skill) {
    const std::string id = skill["id"].str();
    icon_->setIconSrc(id);
    fill(*panel_, {{"txtName", core::Defs::getString("skill", id, "name")}, {"txtLvl", skill["lvl"].str("0")}});
    using game::UtilsStr;
    const std::string remark = skill["lvs"].str();
    panel_->need<TextField>("txtRemark")->setMarkup(UtilsStr::markupOf(remark));
    // A name without a remark stands in the middle.
    for (const char* part : {"txtName", "txtLvl"}) {
        auto* text = panel_->need<DisplayObject>(part);
        // With a background of 60 and a text of 25 this gives 17, as trunc drops the half.
        text->setY(remark.empty() ? std::trunc((background_->height() - text->height()) / 2) : nameY_);
    }
}

double SkillListItem::getHeight() const {
    // The row reports less than its background's height, so that neighbours overlap.
    const double overlap = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_960x540 ? 8 : 3;
    return background_->height() - overlap;
}

}  // namespace ui
