/*
 * Shows four tracks of progress and a table of formulas for the player or a pet, and sends the
 * requests to raise a track or use a formula. open stores whose window it is, and refresh asks the
 * server for that owner. The answer reaches onInfo, which keeps it in info_ and draws everything
 * from it: tracks, table and the details of the selected row. Raising or using something changes
 * nothing here directly; the window updates once the server has answered.
 */
#include "ui/character/DaoHengUI.h"

#include <algorithm>

#include "coe/GridView.h"
#include "coe/placeOnReference.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::Texts;

namespace {

// The position is the number in the names of the panel's parts: the second belongs to mcProgress1,
// txtExp1 and btnAdd1.
constexpr const char* tracks[] = {"tlxm_exp", "dlxm_exp", "rlxm_exp", "mlxm_exp"};
// Each has its picture; pets have no third and fourth.
constexpr const char* allFormulas[] = {"k117", "k118", "k119", "k120", "k121", "k122"};

// The frame count of the bar itself goes into the reckoning, so bars with different numbers of
// frames can share this.
void showBar(const Container& panel, const std::string& name, const Value& progress, const Value& most) {
    auto* bar = panel.need<Clip>(name);
    bar->gotoAndStop(barState(progress.num(), most.num(), bar->frameCount()));
}

}  // namespace

DaoHengUI::DaoHengUI() : Screen("dao_heng", false) {}
DaoHengUI::~DaoHengUI() = default;

void DaoHengUI::onMade() {
    Screen::onMade();
    // An answer doesn't say whose it is. After one for the owner before, the right one must still be heard.
    hearAnswer(CsKeys::ACMD_DH_INFO, CsKeys::QCMD_DH_INFO, {this, &DaoHengUI::onInfo}, true);
}

void DaoHengUI::open(Owner owner, const std::string& petId) {
    // Both must be stored before reopen, because the requests name the owner and the pet.
    owner_ = owner;
    petId_ = petId;
    reopen();
}

void DaoHengUI::build() {
    const Ref<Container> background = art().createObject<Container>("道行背景");
    contentPane()->add(background);
    closeWith(background->need<DisplayObject>("btnClose"), true);
    panel_ = art().createObject<Container>("道行面板");
    const Ref<DisplayObject> place = background->need<DisplayObject>("spPlaceHolder");
    panel_->setPosition(place->x(), place->y());
    background->replace(place.get(), panel_);
    // Buttons count from 0 and the request counts from 1: btnAdd2 raises track 3.
    for (int i = 0; i < 4; ++i)
        onTap(*panel_, "btnAdd" + std::to_string(i),
              {this, Name("add" + std::to_string(i)), [this, i](Event&) { onRaise(i + 1); }});

    table_ = placeTable(*panel_, "mcHolder1",
                        {{"name", Texts::text("dao_heng_text3"), 0.4},
                         {"level", Texts::text("dao_heng_text4"), 0.4},
                         {"use", "", -1, Align::left, false, {.underline = true}}});
    table_->listen(coe::ItemEvent::CLICK, {this, &DaoHengUI::onRowTapped});
    setSize(background->width(), background->height());
    coe::placeOnReference(*this, 0, 0);
}

// Draws nothing itself; the panel changes when onInfo gets the answer.
void DaoHengUI::refresh() { ask(CsKeys::QCMD_DH_INFO, {}, int{owner_}, petId_); }

void DaoHengUI::onRaise(int track) {
    const auto raised = [this](const Value& result) {
        // Any code but 0 is a refusal, after which the figures on the panel still hold.
        if (result["code"].integer() == 0) update();
    };
    ask(CsKeys::QCMD_UP_DHXM, {this, "raised", raised}, track, int{owner_}, petId_);
}

void DaoHengUI::onInfo(const Value& info) {
    // Kept first, since fillTable, showSelected and progressOf read the answer from here, also on
    // later taps.
    info_ = info;
    const Value& most = info["dh_uexp"];
    for (int i = 0; i < 4; ++i) {
        const Value& progress = info[tracks[i]];
        showBar(*panel_, "mcProgress" + std::to_string(i), progress, most);
        // Without a maximum nothing is full, or 0 of 0 would count as such. 50 of 50 shows the
        // text, 49 of 50 shows "49".
        const bool full = most.truthy() && progress.num() == most.num();
        fill(*panel_, {{"txtExp" + std::to_string(i), full ? Texts::text("dao_heng_text2") : progress.str("0")}});
    }
    fill(*panel_, {{"txtDh", info["dh"]}, {"txtXianQi", info["xq"]}, {"txtUpgradeExp", most}});
    fillTable();
    showSelected();
}

// ---- formulas

std::vector<std::string> DaoHengUI::formulas() const {
    std::vector<std::string> all(std::begin(allFormulas), std::end(allFormulas));
    // Takes out the third and fourth, k119 and k120, which leaves pets k117, k118, k121 and k122.
    if (owner_ == PET) all.erase(all.begin() + 2, all.begin() + 4);
    return all;
}

Value DaoHengUI::progressOf(const std::string& formula) const {
    if (const List* known = info_["fjs"].list())
        for (const Value& one : *known)
            if (one["id"].view() == formula) return one;
    // Nothing for a formula that the server didn't list, and for all of them before the first
    // answer.
    return {};
}

void DaoHengUI::fillTable() {
    const List* known = info_["fjs"].list();
    std::string attack, defence;
    table_->removeAllRows();
    // The rows follow formulas() without gaps; showSelected and onRowTapped rely on that when they
    // take a row's number as an index into the same list.
    for (const std::string& id : formulas()) {
        const std::string name = Defs::getString("skill", id, "name");
        if (info_["fjat"].view() == id) attack = " " + name;
        if (info_["fjre"].view() == id) defence = " " + name;
        coe::GridItem* row = table_->addRow();
        row->setText("name", name);
        const Value progress = progressOf(id);
        // A formula with a level shows it as "3/10" and can be used. One that is listed without a
        // level shows "--", and so do all when the list is missing or empty. If others are listed
        // but this one isn't, the cell stays blank.
        if (progress["lvl"].integer() > 0) {
            row->setText("level", progress["lvl"].str() + "/" + progress["mlvl"].str());
            row->setHtmlText("use", game::UtilsStr::linked(Texts::text("shi_yong"), "onUse"));
        } else if (!known || !known->size() || progress.record()) {
            row->setText("level", "--");
        }
    }
    table_->refresh();
    fill(*panel_, {{"txtGongJi", attack}, {"txtFangYu", defence}});
}

void DaoHengUI::showSelected() {
    const int row = table_->selectedIndex();
    const std::vector<std::string> all = formulas();
    // No row is selected until one is tapped, and a pet has fewer rows than the player.
    if (row < 0 || row >= static_cast<int>(all.size())) return;
    const std::string& id = all[row];
    // The picture goes by the full list, not by the row: a pet's third row is k121, the fifth
    // formula, and needs frame 5.
    const auto picture = std::ranges::find(allFormulas, id) - std::begin(allFormulas);
    panel_->need<Clip>("mcFaJue")->gotoAndStop(static_cast<int>(picture) + 1);
    const Value progress = progressOf(id);
    showBar(*panel_, "expBar", progress["exp"], progress["uexp"]);
    fill(*panel_, {{"txtShuoMing", "    " + Defs::getString("skill", id, "dsc")},
                   {"txtExp", progress["exp"].str("0") + "/" + progress["uexp"].str("0")}});
}

void DaoHengUI::onRowTapped(coe::ItemEvent& event) {
    // The details come at once from the last answer. A tap beside the link then asks for fresh
    // figures, while one on the link asks to use the formula.
    showSelected();
    const std::vector<std::string> all = formulas();
    if (event.text != "onUse" || event.index < 0 || event.index >= static_cast<int>(all.size())) return refresh();
    ask(CsKeys::QCMD_USE_FAJUE, {this, "used", [this](const Value&) { update(); }}, int{owner_}, petId_,
        all[event.index]);
}

}  // namespace ui
