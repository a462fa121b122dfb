#include "ui/skill/SkillListItem3.h"

#include "coe/ListView.h"
#include "core/Defs.h"
#include "core/SwfLib.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem3::create(coe::ListView& owner) {
    panel_ = core::SwfLib::createObject<Container>("技能列表项目3", "skillsui");
    icon_ = make<coe::UILoader>();
    icon_->setScaleContent(true);
    place(*panel_, "icon", icon_);
    const Learn learn = owner.getUserData<Learn>("onLearn").value_or(Learn());
    onTap(*panel_, "btnLearn", {this, "learn", [this, learn](Event& event) {
                                    event.stop();
                                    if (learn) learn(id_);
                                }});
    add(panel_);
}

void SkillListItem3::setData(const Value& skill) {
    using game::UtilsStr;
    id_ = skill["id"].str();
    icon_->setIconSrc(id_);
    const Ref<Record> definition = core::Defs::getDef("skill", id_);
    fill(*panel_,
         {{"txtName", definition->get("name")}, {"txtLvl", skill["lvl"]}, {"txtDesc", definition->get("dsc")}});
    panel_->need<TextField>("txtRemark")->setMarkup(UtilsStr::markupOf(skill["lvs"].str()));
}

void SkillListItem3::setSelected(bool selected) { panel_->need<Clip>("mcBg")->gotoAndStop(selected ? 2 : 1); }

double SkillListItem3::getHeight() const { return panel_->need<DisplayObject>("mcBg")->height() + 2; }

}  // namespace ui
