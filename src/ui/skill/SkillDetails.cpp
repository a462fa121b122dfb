#include "ui/skill/SkillDetails.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "coe/ItemEvent.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/SelectItemDialog.h"
#include "ui/items.h"
#include "ui/panels.h"
#include "ui/skill/PetSkillUI.h"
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
}

void SkillDetails::open(const Value& skill, const std::string& pet) {
    if (!skill.record()) return;
    const bool same = skill_.record() == skill.record() && isShowing();
    skill_ = skill;
    pet_ = pet;
    show(same ? AT_ONCE : RIGHT);
    update();
}

void SkillDetails::build() {
    panel_ = art().createObject<Container>(symbol_);
    pane_ = make<coe::ScrollPane>(panel_);
    const double top = coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT;
    pane_->setPosition(0, top);
    pane_->setWidth(getWidth() - 2 * coe::CoeConfig::WINDOW_BORDER_WIDTH);
    pane_->setHeight(getHeight() - top - 2 * coe::CoeConfig::WINDOW_BORDER_WIDTH);
    contentPane()->add(pane_);

    slots_ = make<CellSprite>(CellSprite::CSS_EVENTS_EVEN_EMPTY | CellSprite::CSS_HAND_CURSOR);
    slots_->create(1, slots, 10);
    slots_->setPosition(20, 40);
    slots_->listen(coe::ItemEvent::CLICK, {this, &SkillDetails::onSlotTapped});
    panel_->need<Container>("mcXiangKong")->add(slots_);

    constexpr int once = 0, all = 1;
    const auto upgrade = [this](int how) { improve(CsKeys::QCMD_XQ_UP_SKILL, how, pet_.empty() ? 0 : 1); };
    onTap(*panel_, "btnUpgrade", {this, "upgrade", [=](Event&) { upgrade(once); }});
    onTap(*panel_, "btnUpgradeAll", {this, "upgradeAll", [=](Event&) { upgrade(all); }});
}

void SkillDetails::refresh() {
    constexpr int barStates = 25;
    const int exp = skill().integer("exp"), needed = skill().integer("uexp");
    panel_->need<Clip>("expBar")->gotoAndStop(barState(exp, needed, barStates));
    fill(*panel_, {{"txtExp", std::to_string(exp) + "/" + std::to_string(needed)}});
    showSlots();
    pane_->refresh();
}

void SkillDetails::showSlots() {
    panel_->need<DisplayObject>("mcXiangKong")->setVisible(attacks() && pet_.empty());
    const int open = std::clamp(skill().integer("mlvl") / levelsASlot, 0, slots);
    for (int i = 0; i < slots; ++i) {
        const std::string rid = i < open ? skill().get("lfs")[i].str() : "";
        slots_->clearCell(i);
        slots_->setLock(i, i >= open);
        if (rid.empty()) continue;
        auto talisman = makeRecord({{"rid", rid}});
        completeItem(talisman, mv::Player::inst().id());
        slots_->setCell(i, rid, {}, talisman, slotActions_);
    }
}

void SkillDetails::onSlotTapped(Event& event) {
    auto& tap = static_cast<coe::ItemEvent&>(event);
    if (slots_->isLock(tap.index)) return;
    if (!slots_->isCellEmpty(tap.index)) return onTalismanTapped(tap.index, tap.onStage);
    SelectItemDialog::inst().open(core::Texts::text("embed_text4"), "etc.lingfu", {},
                                  [this](const std::string& rid) { changeTalisman(CsKeys::QCMD_SIGN_ON, rid); });
}

void SkillDetails::changeTalisman(int request, const std::string& rid) {
    const auto changed = [](const Value& result) {
        if (result["code"].integer() != 0) return;
        SkillUI::inst().update();
        SkillUI::inst().notifySkillChange(result);
    };
    ask(request, {this, "talisman", changed}, 0, "", id(), rid);
}

void SkillDetails::onImproved(const Value& result) {
    if (result["code"].integer() != 0) return;
    if (result["ctype"].truthy())
        PetSkillUI::inst().notifySkillChange(result);
    else
        SkillUI::inst().notifySkillChange(result);
}

}  // namespace ui
