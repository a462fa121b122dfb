/*
 * The small dialogs of the nation. Those with data store it first and then show themselves, and
 * refresh writes it into the text; the others read their field or choice in onOk. Requests sent
 * with act close the dialog when the answer comes.
 */
#include "ui/nation/NationDialogs.h"

#include "coe/TypedNumber.h"
#include "core/Texts.h"
#include "ui/nation/NationPanel.h"
#include "ui/panels.h"

namespace ui::nation {

using core::CsKeys;
using core::Texts;

namespace {
std::string inBrackets(Post post) { return "[" + textOf(post) + "]" + Texts::text("nation_ba_mian_txt1"); }
}  // namespace

void TanHeUI::setData(int votes) {
    votes_ = votes;
    show();
}

void TanHeUI::refresh() {
    // The base counts the showings. Without this call, act couldn't tell an old answer from one
    // that belongs to what is shown now.
    NationDialog::refresh();
    fill(*panel_, {{"txt", votes_}});
}

void BaMianUI::setData(Post post, const std::string& name, const std::string& userId) {
    post_ = post;
    name_ = name;
    userId_ = userId;
    // After the fields are set, since refresh makes the sentence from them.
    reopen();
}

void BaMianUI::refresh() {
    NationDialog::refresh();
    fill(*panel_, {{"txt", Texts::text("nation_ba_mian_txt0") + name_ + inBrackets(post_)}});
}

void XiuGaiUI::build() {
    // First, because the base creates the panel in which the field is sought.
    NationDialog::build();
    panel_->need<TextField>("txt")->setMaxLength(longestText);
}

void XiuGaiUI::onOk() { act(CsKeys::QCMD_NATION_RENAME, textIn(*panel_, "txt")); }

void TishiUI::setData(const Value& nation) {
    nation_ = nation;
    show();
}

void TishiUI::refresh() {
    NationDialog::refresh();
    const std::string amount = nation_["my_mny"].str();
    // With no amount there is nothing to fetch: the dialog only says so and sends no request.
    if (!nation_["my_mny"].truthy()) return fill(*panel_, {{"txt", Texts::text("nation_lx_txt3")}});
    fill(*panel_, {{"txt", Texts::text("nation_lx_txt1") + amount + Texts::text("nation_lx_txt2")}});
    // Asked for by the showing itself, without waiting for OK. The amount in the text is the one
    // from the nation's data, not from this answer.
    ask(CsKeys::QCMD_NATION_FETCH_PRIZE, {this, &TishiUI::onFetched});
}

void TishiUI::onFetched(const Value& result) {
    // Only a granted request makes the nation's page renew itself; after any other code it stays
    // as it is.
    if (result["code"].integer() == 0) NationPanel::onChanged();
}

void ChiGuanUI::getData(Post post) {
    post_ = post;
    show();
}

void ChiGuanUI::refresh() {
    NationDialog::refresh();
    fill(*panel_, {{"txt", Texts::text("nation_cj_txt") + inBrackets(post_)}});
}

void ChongXuanUI::build() {
    NationDialog::build();
    // The art's list serves as a measure: the choice takes its place, and the second nation starts
    // at half its width, so at 120 for a width of 240.
    auto* rows = panel_->need<DisplayObject>("mcList");
    nations_ = make<RadioButton>(std::vector<RadioButton::Row>{{Texts::text("nation_name1"), 0, 0},
                                                               {Texts::text("nation_name2"), rows->width() / 2, 0}});
    nations_->setPosition(rows->x(), rows->y());
    panel_->add(nations_);
}

// The index of the row is what is sent, 0 or 1, so the order of the rows above matters.
void ChongXuanUI::onOk() { askUncovered(CsKeys::QCMD_NATION_SELECT, {}, nations_->getSelected()); }

// The typed text becomes a number with mostMoney as its limit, up to which a Value keeps whole
// numbers exact.
void JuanZengUI::onOk() { act(CsKeys::QCMD_NATION_DONATE, coe::typedNumber(textIn(*panel_, "txt"), mostMoney)); }

}  // namespace ui::nation
