#include "ui/skill/SkillListItem.h"

#include "coe/CoeConfig.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem::create(coe::ListView&) {
    panel_ = core::SwfLib::createObject<Container>("mobile技能列表项目", "skillsui");
    panel_->need<Clip>("mcBg")->setHandCursor(true);
    icon_ = make<coe::UILoader>();
    icon_->setScaleContent(true);
    place(*panel_, "icon", icon_);
    add(panel_);
}

void SkillListItem::setData(const Value& skill) {
    const std::string id = skill["id"].str();
    icon_->setIconSrc(id);
    fill(*panel_, {{"txtName", core::Defs::getString("skill", id, "name")}, {"txtLvl", skill["lvl"].str("0")}});
    using game::UtilsStr;
    panel_->need<TextField>("txtRemark")->setMarkup(UtilsStr::markupOf(skill["lvs"].str()));
}

void SkillListItem::setSelected(bool selected) { panel_->need<Clip>("mcBg")->gotoAndStop(selected ? 2 : 1); }

double SkillListItem::getHeight() const {
    const double overlap = coe::CoeConfig::RES_SUFFIX == "_960x540" ? 8 : 3;
    return panel_->need<DisplayObject>("mcBg")->height() - overlap;
}

double SkillListItem::getWidth() const { return panel_->need<DisplayObject>("mcBg")->width() + 2; }

}  // namespace ui
