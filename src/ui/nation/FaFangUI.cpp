/*
 * A form with a target, a player's name and an amount. onOk reads the form and closes it; a group
 * is paid at once, while a named player is first looked up by UserSearch, whose result leads to
 * the same allot. A granted request tells the nation's page.
 */
#include "ui/nation/FaFangUI.h"

#include "coe/TypedNumber.h"
#include "core/Texts.h"
#include "ui/nation/NationPanel.h"
#include "ui/nation/UserSearch.h"

namespace ui::nation {

using coe::Form;
using core::CsKeys;
using core::Texts;

namespace {
// The place in this array is the row of the choice, so the entries of "nation_ff_txt" have to keep
// this order, with the named player at 3.
constexpr const char* groups[] = {"zx", "jj", "sb"};  // before the one who is named
constexpr int named = 3;
}  // namespace

void FaFangUI::build() {
    NationDialog::build();
    const int font = coe::CoeConfig::SMALL_FONT_SIZE;
    form_ = make<Form>();
    form_->addText({}, {}, Texts::text("nation_ff_txt2_0"));
    form_->newLine();
    std::vector<Value> targets;
    for (const Value& target : *Texts::g["nation_ff_txt"].list()) targets.push_back(target);
    form_->addCapAligned(Texts::text("nation_ff_txt2_1"))
        ->addComboBox("type", font * 6, targets)
        ->listen(coe::ItemEvent::CLICK, {this, &FaFangUI::onTarget});
    form_->addInput("playerName", font * 6, "", 1, Align::center);
    form_->newLine();
    form_->addCapAligned(Texts::text("nation_ff_txt2_2"))
        ->addInput("money", font * 9, "", 1, Align::left, Form::INPUT_NUMBER);
    placeForm(form_);
    // Puts the name field into the state that fits the first selection, before anything was
    // tapped.
    onTarget();
}

void FaFangUI::onTarget() {
    // Each choice empties the name, so none is left over when a group is picked.
    form_->setText("playerName", "");
    form_->setEnabled("playerName", form_->getSelectedIndex("type") == named);
}

void FaFangUI::onOk() {
    // Read before the field is emptied, which is done so that the next opening doesn't offer the
    // old amount.
    const int64_t amount = coe::typedNumber(form_->getText("money"), mostMoney);
    const int target = form_->getSelectedIndex("type");
    form_->setText("money", "");
    hide();
    if (target < named) return allot(groups[target], amount);
    // Holds the amount by value, since the field is empty by the time the search answers.
    const auto found = [this, amount](const std::string& userId) { allot(userId, amount); };
    make<UserSearch>(form_->getText("playerName"), UserSearch::Found{this, "found", found});
}

void FaFangUI::allot(const std::string& target, int64_t amount) {
    const auto done = [](const Value& result) {
        if (result["code"].integer() == 0) NationPanel::onChanged();
    };
    askUncovered(CsKeys::QCMD_NATION_ALLOT, {this, "allotted", done}, target, amount);
}

}  // namespace ui::nation
