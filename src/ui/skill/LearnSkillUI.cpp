/*
 * Lists the skills that a master teaches and learns them one by one or all together. refresh()
 * asks for the list of masterId_, onSkills() keeps it and fills the rows, and each learn() sends a
 * request whose answer goes to onLearnt(). Rows and skills_ share one order, so an index in the
 * list also finds the row.
 */
#include "ui/skill/LearnSkillUI.h"

#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "mv/effect/ObtainEffect.h"
#include "ui/main/MainUI.h"
#include "ui/main/NPCInfoUI.h"
#include "ui/panels.h"
#include "ui/skill/SkillListItem3.h"

namespace ui {

using core::CsKeys;

void LearnSkillUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setCenterPosition();
    // An answer doesn't say whose it is. After one for the master before, the right one must still be heard.
    hearAnswer(CsKeys::ACMD_MASTER_SKILLS, CsKeys::QCMD_MASTER_SKILLS, {this, &LearnSkillUI::onSkills}, true);
}

void LearnSkillUI::open(const std::string& masterId, const std::string&) {
    // The same master only needs showing. For another the id is stored first, because refresh()
    // sends it.
    if (masterId == masterId_) return show();
    masterId_ = masterId;
    reopen();
}

void LearnSkillUI::build() {
    const Ref<Container> panel = art().createObject<Container>("学艺面板");
    contentPane()->add(panel);
    list_ = placeList<SkillListItem3>(*panel, "mcList");
    list_->setUserData("onLearn", SkillListItem3::Learn([this](const std::string& skill) { learn(skill); }));
    learnAll_ = make<coe::AutoFitButton>();
    learnAll_->setKind(coe::AutoFitButton::Kind::main);
    learnAll_->setText(core::Texts::text("skill_text12"));
    place(*panel, "btnLearnAll", learnAll_);
    learnAll_->setVisible(false);
    learnAll_->listen(core::EventConfig::CLICK, {this, &LearnSkillUI::onLearnAll});
}

void LearnSkillUI::refresh() { ask(CsKeys::QCMD_MASTER_SKILLS, {}, masterId_); }

void LearnSkillUI::onSkills(const Value& list) {
    skills_ = list["sks"];
    fillRows(*list_, skills_);
    learnAll_->setVisible(list_->itemCount() > 0);
}

void LearnSkillUI::learn(const std::string& skill) {
    ask(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER,
        {this, "learnt", [this, skill](const Value& result) { onLearnt(skill, result); }}, masterId_, skill);
}

void LearnSkillUI::onLearnAll() {
    // Holds the list itself during the loop, even if skills_ is given another one meanwhile. Each
    // skill gets its own request and answer.
    const Ref<List> skills = skills_.list();
    if (!skills) return learnAll_->setVisible(false);
    for (const Value& skill : *skills) learn(skill["id"].str());
}

void LearnSkillUI::onLearnt(const std::string& skill, const Value& result) {
    if (result["code"].integer() != 0) return;
    const List* skills = skills_.list();
    // A missing list counts as 0, so no effect plays and the window stays.
    const size_t count = skills ? skills->size() : 0;
    for (size_t i = 0; i < count; ++i)
        if (skills->get(i)["id"].view() == skill)
            if (auto* row = list_->getItem<SkillListItem3>(static_cast<int>(i)))
                mv::ObtainEffect::play(skill, row->iconOnStage(), MainUI::inst().button("btnSkill"));
    // Counts the list as it stands now: with one skill in it this window and the NPC's are hidden,
    // with three both stay.
    if (count != 1) return;
    hide();
    NPCInfoUI::inst().hide();
}

}  // namespace ui
