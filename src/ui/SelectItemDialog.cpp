/*
 * Lets the player pick one item out of a filtered list of their own. open() stores the wanted
 * type, the allowed ids and the callback, empties the cells and asks the server; isMyAnswer()
 * drops lists of another type, and onItems() puts the rest through fillCell(). A choice comes back
 * through onSelected() or onSelected2(), which hand the rid to the stored callback. onMade() has
 * to run first, since it makes the form and the cells that the others use.
 */
#include "ui/SelectItemDialog.h"

#include <algorithm>
#include <utility>

#include "core/CsKeys.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "mv/Player.h"
#include "stage/input/KeyEvent.h"
#include "tooltip/ItemPanel.h"
#include "ui/items.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using game::Utils;
using tooltip::CellSprite;

namespace {

// 20 rows of 5 give 100 cells, of which 4 rows show at a time and the others are reached by
// scrolling.
constexpr int rows = 20, columns = 5, shownRows = 4;
constexpr double margin = 15;

Point gaps() {
    const std::string& screen = CoeConfig::RES_SUFFIX;
    if (screen == coe::SCREEN_1280x720) return {10, 10};
    return screen == coe::SCREEN_800x480 ? Point{3, 3} : Point{10, 8};
}

}  // namespace

void SelectItemDialog::onMade() {
    Window::onMade();
    setModal(true);
    Ref<DisplayObject> background = core::SwfLib::createObject("Mobile内容背景new", "ui_common");
    iForm = make<coe::Form>();
    iForm->setPosition(margin, margin);
    iForm->setLineBackground({});
    iForm->addText("prompt", 280, {}, 0xFFFFFF, Align::left, coe::Form::MULTILINE_TEXT | coe::Form::HTML_TEXT);
    closeWith(iForm->addButton("cancel", core::Texts::text("cancel"), Align::right));
    iForm->newLine();
    cells_ = make<CellSprite>(CellSprite::CSS_HAND_CURSOR | CellSprite::CSS_SCROLLABLE);
    cells_->create(rows, columns, gaps().x, gaps().y);
    cells_->setDisplayRows(shownRows);
    iForm->addObject("cells", {}, cells_, Align::center);
    iForm->updateLayout();
    contentPane()->add(background);
    contentPane()->add(iForm);
    // Only after updateLayout() is the form's size known. A form 400 wide makes a window of 430,
    // 15 on either side, and the background then takes the window's size.
    setSize(iForm->formWidth() + 2 * margin, iForm->formHeight() + 2 * margin);
    background->setWidth(getWidth());
    background->setHeight(getHeight());
    hearAnswer(CsKeys::ACMD_MY_ITEMS, CsKeys::QCMD_MY_ITEMS, {this, &SelectItemDialog::onItems});
}

void SelectItemDialog::open(const std::string& prompt, const std::string& type, std::vector<std::string> allowed,
                            Chosen chosen) {
    iForm->setText("prompt", game::UtilsStr::markupOf(prompt), true);
    type_ = Utils::getItemMainType(type);
    subType_ = Utils::getItemSubType(type);
    allowed_ = std::move(allowed);
    chosen_ = std::move(chosen);
    // Items of the last opening must go before the window shows, or they could be chosen for the
    // new callback until the answer comes.
    cells_->clearAll();
    cells_->refreshScrollPane();
    setCenterPosition();
    endWaits();
    show();
    ask(CsKeys::QCMD_MY_ITEMS, {}, type_, subType_, 0, cells_->count());
}

// The dialog may be opened for another type while an answer is under way; a list for the former
// type is refused here.
bool SelectItemDialog::isMyAnswer(int, const Value& list) {
    return list["type"].str() == type_ && list["sub_type"].str() == subType_;
}

void SelectItemDialog::onPressKey(const std::string& pressed) {
    if (pressed[0] == key::escape) hide();
}

void SelectItemDialog::onItems(const Value& list) {
    // Runs over the cells, not over the items, so that a cell without an item is emptied too.
    for (int i = 0; i < cells_->count(); ++i) fillCell(i, list["items"][i]);
    cells_->refreshScrollPane();
}

void SelectItemDialog::fillCell(int index, const Value& item) {
    const std::string rid = item["rid"].str(), id = Utils::getIdFromRid(rid);
    // A refused item leaves its cell empty and the next ones do not move up: if only the second of
    // three is not allowed, cells 0 and 2 are filled.
    if (!item.record() || (!allowed_.empty() && std::ranges::find(allowed_, id) == allowed_.end()))
        return cells_->clearCell(index);
    completeItem(item, mv::Player::inst().id());
    cells_->setCell(index, rid, item["count"].str(), item, tooltip::TO_CHOOSE);
}

void SelectItemDialog::onSelected(const std::string& rid) {
    hide();
    // The callback is taken out of chosen_ before it runs, so it can call open() again without its
    // new callback being wiped, and a second choice finds none.
    if (Chosen chosen = std::exchange(chosen_, {})) chosen(rid);
}

void SelectItemDialog::onSelected2(const std::string& rid) {
    // Runs a copy, because open() called from within it replaces chosen_, which would destroy the
    // function while it runs.
    if (Chosen chosen = chosen_) chosen(rid);  // it may ask for the next item
}

void SelectItemDialog::updateUI(const std::string& rid, int count) {
    const int cell = cells_->findCellById(rid);
    if (count == 0)
        cells_->clearCell(cell);
    else
        cells_->setDesc(cell, std::to_string(count));
}

}  // namespace ui
