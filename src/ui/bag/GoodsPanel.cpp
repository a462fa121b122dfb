/*
 * Shows one item with a count and sends both to the server for a gift or a sale. setItem() keeps
 * the item, onDeal() passes its rid and the typed count to the deal() of the derived panel, and
 * that names onDealt() as the handler of the answer. From there the new count and money go to the
 * backpack, which owns the numbers; this panel only asks it for them.
 */
#include "ui/bag/GoodsPanel.h"

#include "coe/DragDropEvent.h"
#include "coe/TypedNumber.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "tooltip/ItemPanel.h"
#include "ui/bag/MyItemsUI.h"

namespace ui {

using coe::DragDropEvent;
using coe::Form;
using core::CsKeys;
using core::EventConfig;
using core::Texts;
using tooltip::CellSprite;

void GoodsPanel::onMade() {
    constexpr double margin = 10;
    constexpr uint32_t hintColor = 0xCCCC00;
    Ref<DisplayObject> background = core::SwfLib::createObject("Mobile内容背景new", "ui_common");
    iForm = make<Form>();
    iForm->setPosition(margin, margin);
    iForm->setLineBackground("");
    iForm->addCap(Texts::text(texts_.receiver))->addText("receiver", 8 * coe::CoeConfig::SMALL_FONT_SIZE);
    iForm->newLine();
    iForm->addText("hint", {}, Texts::text(texts_.hint), hintColor);
    iForm->newLine();
    cell_ = make<CellSprite>(CellSprite::CSS_HAND_CURSOR);
    cell_->create(1, 1);
    iForm->addObject("cell", {}, cell_, Align::center);
    iForm->newLine();
    iForm->addCap(Texts::text(texts_.count));
    iForm->newLine();
    iForm->addNumberInput("count", "1");
    // On the smallest of the screens told apart here the buttons start a line of their own instead
    // of following the count.
    if (coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320) iForm->newLine();
    iForm->addButton("all", Texts::text("all"))->listen(EventConfig::CLICK, {this, &GoodsPanel::onAll});
    iForm->addActionButton("deal", Texts::text(texts_.deal))->listen(EventConfig::CLICK, {this, &GoodsPanel::onDeal});
    iForm->addActionButton("close", Texts::text("close"))->listen(EventConfig::CLICK, {this, &GoodsPanel::onClose});
    iForm->updateLayout();
    // The background is measured after the layout and added before the form, so that it lies
    // behind it.
    background->setWidth(iForm->formWidth() + 2 * margin);
    background->setHeight(iForm->formHeight() + 2 * margin);
    add(background);
    add(iForm);
}

void GoodsPanel::setItem(const Value& item) {
    item_ = item;
    // A value without a record empties the panel; item_ is already replaced by then, so onAll()
    // and onDeal() do nothing until another item comes.
    if (!item.record()) return cell_->clearCell(0);
    cell_->setCell(0, item["rid"].str(), {}, item, tooltip::NO_ACTIONS);
    iForm->setText("count", "1");
}

void GoodsPanel::onAll() {
    // Asks the backpack instead of reading the count in item_, which dates from the tap and may
    // have changed through an earlier deal.
    if (item_.record()) iForm->setText("count", Value(MyItemsUI::inst().countOf(item_)).str());
}

// An impatient second tap is none.
void GoodsPanel::onDeal() {
    if (item_.record() && !waits()) deal(item_["rid"].str(), coe::typedNumber(iForm->getText("count")));
}

void GoodsPanel::onClose() {
    // The item is dropped first, so that the panel comes back empty; the backpack goes along with
    // the panel.
    setItem({});
    removeFromParent();
    MyItemsUI::inst().hide();
}

void GoodsPanel::onDealt(const Value& result) {
    // Only code 0 together with a rid changes the backpack; any other answer leaves its numbers as
    // they are.
    if (result["code"].integer() != 0 || result["rid"].isNothing()) return;
    MyItemsUI::inst().updateUI(result["rid"].str(), result["count"].integer(), result["money"]);
}

void GiveItemPanel::onMade() {
    GoodsPanel::onMade();
    listen(DragDropEvent::DRAG_DROPPED, {this, &GiveItemPanel::onDropped});
}

void GiveItemPanel::setReceiver(const std::string& id, const std::string& name, int kind) {
    receiver_ = id;
    kind_ = kind;
    showReceiver(name);
    // An item picked for the former receiver must not be given to the new one by a quick tap.
    setItem({});
}

void GiveItemPanel::onDropped(Event& event) {
    // The cast holds because this handler is registered for DRAG_DROPPED alone. Drags from other
    // sources are left unstopped for other listeners.
    auto& dropped = static_cast<DragDropEvent&>(event);
    if (dropped.source != &MyItemsUI::inst()) return;
    event.stop();
    setItem(dropped.data);
}

void GiveItemPanel::deal(const std::string& rid, int64_t count) {
    askUncovered(kind_ == TO_NPC ? CsKeys::QCMD_GIVE_ITEM_TO_NPC : CsKeys::QCMD_GIVE_ITEM,
                 {this, &GiveItemPanel::onDealt}, receiver_, rid, count);
}

void SellToNPCPanel::setReceiver(const std::string& id, const std::string& name) {
    receiver_ = id;
    showReceiver(name);
}

void SellToNPCPanel::deal(const std::string& rid, int64_t count) {
    askUncovered(CsKeys::QCMD_SALE_ITEM_TO_NPC, {this, &SellToNPCPanel::onDealt}, receiver_, rid, count);
}

}  // namespace ui
