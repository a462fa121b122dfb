/*
 * Shows the player's items page by page and is the place where their numbers are kept up to date.
 * A tab or page button leads through choosePage() to refresh(), which asks for one page;
 * isMyAnswer() checks the answer and onItems() fills the cells. A tap hands the item to the give
 * or sell panel if one is attached, and a double tap uses it. After a deal the panel calls
 * updateUI(), which changes the one cell without asking for the page again.
 */
#include "ui/bag/MyItemsUI.h"

#include <algorithm>

#include "coe/ItemEvent.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "mv/SkillCD.h"
#include "stage/text/TextField.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/GoodsPanel.h"
#include "ui/bag/ItemTypeTabs.h"
#include "ui/items.h"
#include "ui/main/TestUI.h"
#include "ui/panels.h"
#include "ui/play/LuckyBoardUI.h"
#include "ui/shop/UserShopUI.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::GameLine;
using core::GamePort;
using core::Texts;
using game::Utils;
using mv::Player;
using tooltip::CellSprite;

namespace {

// 4 rows of 5 make 20 items a page, and 16 pages make 320 places.
constexpr int rows = 4, columns = 5, pageSize = rows * columns;
constexpr int pages = 16, pageTabs = 6;  // the other pages are reached with the arrow
constexpr const char* moreRoom = "i925";

}  // namespace

MyItemsUI::MyItemsUI() : Screen("beibao") {}
// Defined here, where the panel and tab classes that the header only declares are complete.
MyItemsUI::~MyItemsUI() = default;

void MyItemsUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_MY_ITEMS, CsKeys::QCMD_MY_ITEMS, {this, &MyItemsUI::onItems});
    GameLine::inst().client().addACmdListener(CsKeys::ACMD_XYLP_INFO, {this, &MyItemsUI::onLuckyBoard});
}

void MyItemsUI::build() {
    panel_ = art().createObject<Container>("mobile背包面板");
    contentPane()->add(panel_);
    types_ = make<ItemTypeTabs>();
    types_->onChange({this, &MyItemsUI::onTypeChosen});
    contentPane()->add(types_->view());
    cells_ = makeCells(*panel_, "mcPlaceHolder", rows, columns, CellSprite::CSS_HAND_CURSOR);
    cells_->setDragSource(this);
    cells_->listen(coe::ItemEvent::CLICK, {this, &MyItemsUI::onItemTapped});
    cells_->listen(coe::ItemEvent::DOUBLE_CLICK, {this, &MyItemsUI::onItemTappedTwice});
    for (int i = 0; i < pageTabs; ++i) {
        const std::string tab = "btnP" + std::to_string(i + 1);
        // i is captured by value, since the loop variable is gone when the tap comes: "btnP1"
        // chooses page 0 and "btnP6" page 5.
        onTap(*panel_, tab, {this, Name(tab), [this, i](Event&) { choosePage(i); }});
    }
    // Neither arrow checks the range; choosePage() ignores a step below the first or past the last
    // page.
    onTap(*panel_, "btnP7", {this, "back", [this](Event&) { choosePage(page_ - 1); }});
    onTap(*panel_, "btnP8", {this, "on", [this](Event&) { choosePage(page_ + 1); }});
    onTap(*panel_, "btnMyShop", {this, "stall", [](Event&) { UserShopUI::inst().open(Player::inst().id(), ""); }});
    onTap(*panel_, "btnAdd", {this, &MyItemsUI::onMore});
}

// Marks the button of the page with frame 3 and asks for its items: page 2 starts at item 40. From
// page 6 on no button is marked.
void MyItemsUI::refresh() {
    for (int i = 0; i < pageTabs; ++i)
        panel_->need<Clip>("btnP" + std::to_string(i + 1))->gotoAndStop(i == page_ ? 3 : 1);
    ask(CsKeys::QCMD_MY_ITEMS, {}, types_->type(), types_->subType(), page_ * pageSize, pageSize);
}

bool MyItemsUI::isMyAnswer(int, const Value& list) {
    // An answer that leaves a key empty passes for it; one that names another type than the chosen
    // tab belongs to an earlier choice and is dropped.
    const auto fits = [&](const char* key, const std::string& asked) {
        const std::string given = list[key].str();
        return given.empty() || given == asked;
    };
    return fits("type", types_->type()) && fits("sub_type", types_->subType());
}

void MyItemsUI::onItems(const Value& list) {
    // The money is optional in the answer; if given, it is stored before moneyText() is called for
    // the field.
    if (!list["money"].isNothing()) Player::inst().setMoney(list["money"].integer64());
    fill(*panel_, {{"txtBur", list["bur"].str() + "/" + list["max_bur"].str()}, {"txtMoney", moneyText()}});
    fillCells(*cells_, list["items"], Player::inst().id(), tooltip::IN_BACKPACK);
    if (cells_->selectedIndex() < 0) cells_->setSelectedIndex(0);
}

void MyItemsUI::onLuckyBoard(core::XDataEvent& event) {
    LuckyBoardUI::inst().setData(event.data);
    hide();
}

// The panel beside it lasts as long as one showing.
void MyItemsUI::onHide() {
    // Either panel may still be null, because each is made at its first use. Removing one from its
    // parent keeps the object for the next time.
    for (const Ref<DisplayObject>& panel : {Ref<DisplayObject>(givePanel_), Ref<DisplayObject>(sellPanel_)})
        if (panel) panel->removeFromParent();
}

// The old page number means nothing in another list, so a new type begins at the first page.
void MyItemsUI::onTypeChosen() { choosePage(0); }

void MyItemsUI::choosePage(int page) {
    if (page < 0 || page >= pages) return;
    page_ = page;
    refresh();
}

void MyItemsUI::onItemTapped() {
    const Value item = cells_->getCellData(cells_->selectedIndex());
    // A parent tells that a panel is showing. At most one has it, as showBeside() detaches both
    // before it adds one.
    if (givePanel_ && givePanel_->parent())
        givePanel_->setItem(item);
    else if (sellPanel_ && sellPanel_->parent())
        sellPanel_->setItem(item);
}

void MyItemsUI::onItemTappedTwice() {
    if (isShowing() && cells_->selectedIndex() >= 0) useItem(cells_->getCellId(cells_->selectedIndex()));
}

// The order of the cases matters: an item still cooling down goes no further, one with a skill
// closes the backpack and starts the skill instead of being sent, one with a question waits for
// the player's consent, and the others are sent at once.
void MyItemsUI::useItem(const std::string& rid) {
    const std::string id = Utils::getIdFromRid(rid);
    if (id == TestUI::ITEM) return TestUI::inst().show();
    mv::SkillCD& cooldowns = mv::SkillCD::inst();
    if (!cooldowns.canUse(id)) return;
    const Ref<Record> definition = Defs::getDef("item", id);
    if (const std::string skill = definition->str("kid"); !skill.empty()) {
        hide();
        Player::inst().useSkill(skill);
        return;
    }
    // rid is copied into the callback, as the reference may be gone when the player answers.
    if (const std::string question = definition->str("use_confirm"); !question.empty())
        return GamePort::inst().confirm(question, [this, rid] { sendUse(rid); });
    cooldowns.coolDown(id);
    sendUse(rid);
}

void MyItemsUI::sendUse(const std::string& rid) {
    constexpr int onMyself = 0;
    askUncovered(CsKeys::QCMD_USE_ITEM, {}, onMyself, "", rid);
}

void MyItemsUI::onMore() {
    // Goes through useItem(), so this item meets the same checks as one tapped in a cell.
    GamePort::inst().confirm(Texts::text("usr_packet_comfirn"), [this] { useItem(moreRoom); });
}

// Money is stored even if the screen was never built, and shown only while it is open. An item
// that is not on the loaded page has no cell, and then nothing else is changed.
void MyItemsUI::updateUI(const std::string& rid, int count, const Value& money) {
    if (money.isNumber()) Player::inst().setMoney(money.integer64());
    if (!built()) return;
    if (isShowing()) fill(*panel_, {{"txtMoney", moneyText()}});
    const int cell = cells_->findCellById(rid);
    if (cell < 0) return;
    // The record in the cell is changed along with the label, because countOf() reads the number
    // from there.
    cells_->getCellData(cell).record()->set("count", count);
    if (count != 0) return cells_->setDesc(cell, std::to_string(count));
    cells_->clearCell(cell);
    auto* room = panel_->need<TextField>("txtBur");
    const std::string text = room->text();
    // Without a slash, find() gives npos, and substr() would throw for it; min() makes it the
    // length and the tail empty. "12/40" becomes "11/40" when an item is used up, and max() keeps
    // the number from going below 0.
    const size_t slash = std::min(text.find('/'), text.size());
    const int used = std::max(0, Value(text.substr(0, slash)).integer() - 1);
    room->setText(std::to_string(used) + text.substr(slash));
}

int64_t MyItemsUI::countOf(const Value& item) const {
    // Before build() there are no cells, and after a change of page the item may have none; then
    // the count it carries itself is taken.
    const Value here = cells_ ? cells_->getCellData(cells_->findCellById(item["rid"].str())) : Value();
    return (here.record() ? here : item)["count"].integer64();
}

void MyItemsUI::showGivePanel(const std::string& id, const std::string& name, int kind) {
    if (!givePanel_) givePanel_ = make<GiveItemPanel>();
    // Sets the receiver before the panel shows, which also empties it of the last item.
    givePanel_->setReceiver(id, name, kind);
    showBeside(givePanel_);
}

void MyItemsUI::showSellPanel(const std::string& npcId, const std::string& name) {
    if (!sellPanel_) sellPanel_ = make<SellToNPCPanel>();
    sellPanel_->setReceiver(npcId, name);
    showBeside(sellPanel_);
}

void MyItemsUI::showBeside(const Ref<DisplayObject>& panel) {
    constexpr double gap = 12;
    show(RIGHT);
    // Called only to detach a panel left from before; the window itself stays open.
    onHide();
    contentPane()->add(panel);
    // The negative x puts the panel to the left of the window: 200 wide, it stands at -212, which
    // leaves a gap of 12.
    panel->setPosition(-panel->width() - gap, coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT);
    tooltip::TooltipManager::inst().keepFree(panel.get());
}

}  // namespace ui
