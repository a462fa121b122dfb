/*
 * Shows one skill in a window beside a list and sends the requests that change it. open() and
 * showNewer() put a record into skill_, and refresh() draws the icon, experience and talisman
 * slots from it; a derived window can add its own texts. Upgrades and talisman changes go out
 * through ask(), and their results do not alter skill_ directly: onImproved() hands them to the
 * list window, and for the player the changed record comes back through showNewer().
 */
#include "ui/skill/SkillDetails.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "coe/ItemEvent.h"
#include "coe/WindowManager.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/SelectItemDialog.h"
#include "ui/items.h"
#include "ui/panels.h"
#include "ui/skill/PetSkillUI.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillDetailUI2.h"
#include "ui/skill/SkillUI.h"

namespace ui {

using core::CsKeys;
using tooltip::CellSprite;

namespace {
constexpr int slots = 3, levelsASlot = 100;
}

void SkillDetails::onMade() {
    Screen::onMade();
    setDefaultXY(1);
    setYieldsToIcons(true);  // it lies over the hotkeys
}

void SkillDetails::open(const Value& skill, const std::string& pet) {
    if (!skill.record()) return;
    // A new list brings new records of the same skills.
    const bool same = skill["id"].view() == id() && pet == pet_ && coe::WindowManager::inst().rightWindow() == this;
    // Only now, because same was worked out from the skill and pet shown until here.
    skill_ = skill;
    pet_ = pet;
    if (!same) show(RIGHT);  // else it would come before what asks for a talisman
    update();
}

void SkillDetails::showNewer(const Value& skills, const std::string& pet) {
    const List* list = skills.list();
    for (SkillDetails* shown : std::initializer_list<SkillDetails*>{&SkillDetailUI::inst(), &SkillDetailUI2::inst()}) {
        // Both the pet and the skill id have to match; an empty pet stands for the player.
        if (!list || shown->pet_ != pet) continue;
        for (const Value& skill : *list) {
            if (!skill.record() || skill["id"].view() != shown->id()) continue;
            shown->skill_ = skill;
            shown->update();
        }
    }
}

void SkillDetails::build() {
    panel_ = art().createObject<Container>(symbol_);
    pane_ = make<coe::ScrollPane>(panel_);
    const double top = coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT;
    pane_->setPosition(0, top);
    pane_->setWidth(getWidth() - 2 * coe::CoeConfig::WINDOW_BORDER_WIDTH);
    pane_->setHeight(getHeight() - top - 2 * coe::CoeConfig::WINDOW_BORDER_WIDTH);
    contentPane()->add(pane_);
    contentPane()->add(art().createObject("技能详情标题"));
    auto* info = panel_->find<Container>("info");
    icon_ = placeIcon(info ? *info : *panel_, "icon");

    slots_ = make<CellSprite>(CellSprite::CSS_EVENTS_EVEN_EMPTY | CellSprite::CSS_HAND_CURSOR);
    slots_->create(1, slots, 10);
    slots_->setPosition(20, 40);
    slots_->listen(coe::ItemEvent::CLICK, {this, &SkillDetails::onSlotTapped});
    panel_->need<Container>("mcXiangKong")->add(slots_);

    constexpr int once = 0, all = 1;
    // The last number is 0 for a skill of the player and 1 for one of a pet; improve() adds pet_
    // behind it.
    const auto upgrade = [this](int how) { improve(CsKeys::QCMD_XQ_UP_SKILL, how, pet_.empty() ? 0 : 1); };
    onTap(*panel_, "btnUpgrade", {this, "upgrade", [=](Event&) { upgrade(once); }});
    onTap(*panel_, "btnUpgradeAll", {this, "upgradeAll", [=](Event&) { upgrade(all); }});
}

void SkillDetails::refresh() {
    icon_->setIconSrc(id());
    const Value &exp = skill().get("exp"), &needed = skill().get("uexp");
    auto* bar = panel_->need<Clip>("expBar");
    bar->gotoAndStop(barState(exp.num(), needed.num(), bar->frameCount()));
    fill(*panel_, {{"txtExp", std::to_string(exp.integer64()) + "/" + std::to_string(needed.integer64())}});
    showSlots();
    pane_->refresh();
}

void SkillDetails::showSlots() {
    panel_->need<DisplayObject>("mcXiangKong")->setVisible(attacks() && pet_.empty());
    // One slot opens for each full 100 of mlvl: 250 / 100 gives 2 open slots and a locked third,
    // 99 gives none, and 400 is held at 3.
    const int open = std::clamp(skill().integer("mlvl") / levelsASlot, 0, slots);
    for (int i = 0; i < slots; ++i) {
        // A locked slot does not look at lfs and stays empty.
        const std::string rid = i < open ? skill().get("lfs")[i].str() : "";
        slots_->clearCell(i);
        slots_->setLock(i, i >= open);
        if (rid.empty()) continue;
        showItem(*slots_, i, rid, mv::Player::inst().id(), slotActions_);
    }
}

void SkillDetails::onSlotTapped(Event& event) {
    auto& tap = static_cast<coe::ItemEvent&>(event);
    if (slots_->isLock(tap.index)) return;
    if (!slots_->isCellEmpty(tap.index)) return onTalismanTapped(tap.index, tap.onStage);
    // The id is copied when the dialog opens, so the talisman goes into the skill that was tapped
    // even if the window shows another by then.
    SelectItemDialog::inst().open(
        core::Texts::text("embed_text4"), "etc.lingfu", {},
        [this, skill = id()](const std::string& rid) { changeTalisman(CsKeys::QCMD_SIGN_ON, skill, rid); });
}

void SkillDetails::changeTalisman(int request, const std::string& skill, const std::string& rid) {
    ask(request, improved(), 0, "", skill, rid);
}

core::Asking::Heard SkillDetails::improved() {
    // The pet is copied with the request, as pet_ may name another by the time the answer comes.
    return {this, "improved", [this, pet = pet_](const Value& result) { onImproved(pet, result); }};
}

void SkillDetails::onImproved(const std::string& pet, const Value& result) {
    if (result["code"].integer() != 0) return;
    if (result["ctype"].truthy()) {
        // A pet's result is passed on only while pet_ is still that pet; the player's goes on in
        // either case.
        if (pet == pet_) PetSkillUI::inst().notifySkillChange(result);
        return;
    }
    SkillUI::inst().notifySkillChange(result);
}

}  // namespace ui
