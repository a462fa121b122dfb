/*
 * Shows a pet's skills on four tabs by type and one for special skills, with the details in
 * SkillDetailUI2. Lists from the server and single changes go into skills_, from which fillTab()
 * picks those of the selected tab into shown_ and fills the rows. The first list after a refresh
 * opens the details, later ones only bring them up to date.
 */
#include "ui/skill/PetSkillUI.h"

#include <utility>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "ui/panels.h"
#include "ui/skill/SkillChange.h"
#include "ui/skill/SkillDetailUI2.h"
#include "ui/skill/SkillListItem.h"
#include "ui/skill/SkillListItem2.h"

namespace ui {

using coe::ItemEvent;
using core::CsKeys;
using core::Defs;

namespace {
constexpr int ofPet = 1, specialTab = 4;
}

void PetSkillUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_MY_SKILLS, CsKeys::QCMD_MY_SKILLS, {this, &PetSkillUI::onSkills}, true);
}

void PetSkillUI::open(const std::string& petRid, const std::string&) {
    if (petRid == pet_) return show();
    pet_ = petRid;
    reopen();
}

void PetSkillUI::build() {
    panel_ = art().createObject<Container>("mobile技能面板");
    specialPanel_ = art().createObject<Container>("mobile技能特殊面板");
    contentPane()->add(panel_);
    contentPane()->add(specialPanel_);
    list_ = placeList<SkillListItem>(*panel_, "mcList");
    specialList_ = placeList<SkillListItem2>(*specialPanel_, "mcList");
    list_->listen(ItemEvent::CLICK, {this, &PetSkillUI::showDetails});
    Ref<Container> strip = art().createObject<Container>("mobile技能tabs");
    contentPane()->add(strip);
    DisplayObject* const panel = panel_.get();
    tabs_ = makeTabs(*strip,
                     {{"tabAttack", panel},
                      {"tabRecovery", panel},
                      {"tabMagic", panel},
                      {"tabAssistent", panel},
                      {"tabSpecial", specialPanel_.get()}},
                     {this, &PetSkillUI::showTab});
}

void PetSkillUI::refresh() {
    opensDetails_ = true;
    renew();
}

void PetSkillUI::renew() { ask(CsKeys::QCMD_MY_SKILLS, {}, ofPet, pet_); }

bool PetSkillUI::isMyAnswer(int, const Value& list) {
    // A list without tgr passes, as the pet's own id is then the default; one that names another
    // pet doesn't.
    return list["tp"].integer() == ofPet && list["tgr"].str(pet_) == pet_;
}

void PetSkillUI::onHide() {
    if (SkillDetailUI2::exists() && SkillDetailUI2::inst().isShowing()) SkillDetailUI2::inst().hide(RIGHT);
}

void PetSkillUI::onSkills(const Value& list) {
    skills_ = list;
    fill(*panel_, {{"txtXianQi", list["xq"].str("0")}});
    // Reading the flag also clears it, so a list that only renews doesn't open the details again.
    if (std::exchange(opensDetails_, false)) return showTab();
    fillTab();
    SkillDetails::showNewer(skills_["sks"], pet_);
}

void PetSkillUI::showTab() {
    fillTab();
    tabs_->selectedIndex() == specialTab ? onHide() : showDetails();
}

void PetSkillUI::fillTab() {
    const int tab = tabs_->selectedIndex();
    shown_ = make<List>();
    if (const List* skills = skills_["sks"].list())
        for (const Value& skill : *skills) {
            const Ref<Record> definition = Defs::getDef("skill", skill["id"].str());
            // Tabs count from 0 and types from 1, so tab 2 shows type 3. A skill with the base
            // flag can stand on the special tab as well as on that of its type.
            if (tab == specialTab ? definition->flag("base") : definition->integer("type") == tab + 1)
                shown_->add(skill);
        }
    fillRows(tab == specialTab ? *specialList_ : *list_, shown_);
}

void PetSkillUI::showDetails() {
    // shown_ has the order of the rows, so the selected row finds its skill. Without a record, or
    // while this window is hidden, the details are closed instead.
    const Value& skill = shown_->get(static_cast<size_t>(list_->selectedIndex()));
    if (!isShowing() || !skill.record()) return onHide();
    SkillDetailUI2::inst().open(skill, pet_);
}

void PetSkillUI::notifySkillChange(const Value& result) {
    if (!built() || !result.record()) return;
    fill(*panel_, {{"txtXianQi", result["xq"].integer()}});
    // False means that the skill isn't in this pet's list; the rows and details then stay as they
    // are, though txtXianQi is already set.
    if (!applySkillChange(skills_["sks"], result)) return;
    fillTab();
    SkillDetails::showNewer(skills_["sks"], pet_);
}

}  // namespace ui
