/*
 * Fills a row for a skill that can be learnt and passes a tap on its button to the list's
 * callback.
 */
#include "ui/skill/SkillListItem3.h"

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void SkillListItem3::build(coe::ListView& owner) {
    icon_ = placeIcon(*panel_, "icon");
    // Empty if the list has no "onLearn"; calling it untested would throw.
    const Learn learn = owner.getUserData<Learn>("onLearn").value_or(Learn());
    onTap(*panel_, "btnLearn", {this, "learn", [this, learn](Event& event) {
                                    event.stop();
                                    // The id is read at the tap, so it is that of the skill the
                                    // row holds then.
                                    if (learn) learn(data()["id"].str());
                                }});
}

void SkillListItem3::show(const Value& skill) {
    using game::UtilsStr;
    const std::string id = skill["id"].str();
    icon_->setIconSrc(id);
    const Ref<Record> definition = core::Defs::getDef("skill", id);
    fill(*panel_,
         {{"txtName", definition->get("name")}, {"txtLvl", skill["lvl"]}, {"txtDesc", definition->get("dsc")}});
    panel_->need<TextField>("txtRemark")->setMarkup(UtilsStr::markupOf(skill["lvs"].str()));
}

}  // namespace ui
