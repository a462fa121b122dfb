/*
 * Shows either the prizes for recharging or the sign board, both of which lie in the same art.
 * refresh() reads the chosen tab, makes one side visible and asks for its data. Answers about
 * recharging come to onRebate, while SignBoard hears its own boards and this page listens to them
 * merely to end its wait. The balance is asked for on either side and written by onBalance.
 */
#include "ui/zhiyin/PrizePanel.h"

#include "core/Defs.h"
#include "core/SwfLib.h"
#include "game/utils/UtilsStr.h"
#include "partner/Partner.h"
#include "tooltip/CellSprite.h"
#include "ui/items.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"
#include "ui/zhiyin/names.h"

namespace ui {

using core::CsKeys;

namespace {

// A row with the name of a prize and one cell for its item. build makes the cell that show fills,
// and since setSelected does nothing a selected row looks like the others.
class PrizeItem : public ArtRow {
public:
    void setSelected(bool) override {}
    double getHeight() const override { return panel_->height() + 2; }
    double getWidth() const override { return panel_->width() + 2; }

private:
    const char* symbol() const override { return "奖励项目"; }
    const char* library() const override { return "mall"; }
    void build(coe::ListView&) override {
        cell_ = make<tooltip::CellSprite>(tooltip::CellSprite::CSS_HAND_CURSOR);
        cell_->create(1, 1);
        panel_->add(cell_);
    }
    void show(const Value& prize) override {
        fill(*panel_, prize, {{"txtName", "text"}});
        showItem(*cell_, 0, game::UtilsStr::getIdFromRid(prize["id"].str()));
    }
    Ref<tooltip::CellSprite> cell_;
};

}  // namespace

void PrizePanel::onMade() {
    Page::onMade();
    panel_ = core::SwfLib::createObject<Container>("mobile抽奖面板new", "mall");
    add(panel_);
    board_ = make<SignBoard>(panel_->need<Container>("enter"));
    rebate_ = panel_->need<Container>("prize");
    rebate_->setVisible(false);
    items_ = placeList<PrizeItem>(*rebate_, "itemBg", coe::ListView::LVS_MULTI_COLUMN);

    // This sends 1 where refresh() sends 0 with the same request. Both answers go to onRebate, so
    // after a claim the panel shows the step that the answer names.
    onTap(*rebate_, "btnGetPrize", {this, "claim", [this](Event&) {
                                        askUncovered(CsKeys::QCMD_CHONGZHI_YOULI, {this, &PrizePanel::onRebate}, 1);
                                    }});
    onTap(*rebate_, "btnChongZhi", {this, "recharge", [this](Event&) { partner::Partner::payment(window()); }});
    hear(CsKeys::ACMD_QUERY_ATTR, {this, &PrizePanel::onBalance});
    // It ends the wait of this page; what it says is for the board.
    hearAnswer(CsKeys::ACMD_SIGN_PRIZE, CsKeys::QCMD_SIGN_PRIZE, {this, "board", [](const Value&) {}});
}

void PrizePanel::refresh() {
    const bool isBoard = ChangYongZhiYinUI::inst().priceSelection() == 1;
    rebate_->setVisible(!isBoard);
    board_->panel().setVisible(isBoard);
    if (isBoard)
        ask(CsKeys::QCMD_SIGN_PRIZE, {}, 0);
    else
        ask(CsKeys::QCMD_CHONGZHI_YOULI, {this, &PrizePanel::onRebate}, 0);
    Asking::tell(CsKeys::QCMD_QUERY_ATTR, 1);
}

void PrizePanel::onBalance(const Value& balance) {
    // The 1 is the same that refresh() sends with its query; attributes of other types leave the
    // text as it is.
    if (balance["type"].integer() == 1) fill(*panel_, balance, {{"txtMoney", "amount"}});
}

// The step in the answer is the key of a record in "czyls", which holds the name, the text and the
// items. An answer with a code other than 0, or a step without a record, leaves the panel
// unchanged.
void PrizePanel::onRebate(const Value& result) {
    constexpr int allTaken = 11;
    const int number = result["step"].integer();
    const Value step = core::Defs::globals()->get("czyls")[std::to_string(number)];
    if (result["code"].integer() != 0 || !step.record()) return;
    auto prizes = make<List>();
    rebate_->need<DisplayObject>("txtJiang")->setVisible(number != allTaken);
    // At step 11 the list stays empty and so clears the rows, while the name and text of that step
    // are still written below.
    if (number != allTaken)
        for (const std::string& pair : game::UtilsStr::split(step["items"].str(), ',')) {
            // The items are pairs parted by commas: from "i31:5,i32:1" the first row gets the id
            // "i31" and a text that ends in " x5" and three spaces.
            const NamedItem item = itemIn(pair);
            prizes->add(makeRecord({{"id", item.id}, {"text", item.name + " x" + item.count + "   "}}));
        }
    fillRows(*items_, prizes);
    fill(*rebate_, step, {{"txtName", "name"}, {"txtDesc", "desc"}});
}

}  // namespace ui
