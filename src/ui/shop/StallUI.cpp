/*
 * Lists the goods of one player's stall by kind and page. The tabs and pages made in build()
 * decide what refresh() asks for, isMyAnswer() lets through only lists of the current owner, and
 * onList() fills the cells. Derived classes supply the owner and the heading.
 */
#include "ui/shop/StallUI.h"

#include <cmath>

#include "core/CsKeys.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using tooltip::CellSprite;

namespace {
constexpr int pages = 4;
}

void StallUI::onMade() {
    Screen::onMade();
    setDefaultXY(atTheRight_);
    hearAnswer(CsKeys::ACMD_LIST_USER_ITEMS, CsKeys::QCMD_LIST_USER_ITEMS, {this, &StallUI::onList}, true);
}

void StallUI::build() {
    const std::string& screen = CoeConfig::RES_SUFFIX;
    const int rows = screen == coe::SCREEN_960x540 || screen == coe::SCREEN_960x640 ? 6 : 5,
              columns = screen == coe::SCREEN_960x540 ? 6 : 5;
    const bool narrow = screen == coe::SCREEN_480x320;
    types_ = make<ItemTypeTabs>();
    types_->onChange({this, &StallUI::onTypeChosen});
    contentPane()->add(types_->view());

    Ref<Container> tabs = art().createObject<Container>("mobile商店分页");
    pages_ = makeTabs(*tabs, numberedTabs("btnP", pages), {this, &StallUI::update});

    cells_ = make<CellSprite>(CellSprite::CSS_HAND_CURSOR);
    const bool large = screen == coe::SCREEN_1280x720;
    cells_->create(rows, columns, large ? 10 : 4, large ? 30 : 4);
    iForm = make<coe::Form>();
    iForm->setLineBackground("");
    if (narrow) iForm->setPaddingH(0);
    addHeading(*iForm);
    iForm->addObject("pages", {}, tabs, Align::center);
    iForm->newLine();
    iForm->addObject("cells", {}, cells_, Align::center);
    iForm->updateLayout();
    // The pages stand beside the kinds, below the title.
    const Rect kinds = types_->view()->boundsIn(contentPane());
    // Centres the form in the room right of the kinds: if they end at 100 in a window 500 wide, a
    // form 300 wide starts at 150. The height of the heading is subtracted, which needs the layout
    // done before.
    iForm->setPosition(std::floor(kinds.right() + (getWidth() - kinds.right() - iForm->formWidth()) / 2),
                       kinds.y - iForm->getItemDisplayObject("pages")->y());
    addBoxBehind(*iForm, *cells_);
    contentPane()->add(iForm);
}

void StallUI::refresh() {
    // The owner is captured with the request, so a late refusal for one stall doesn't reach
    // onRefused() when another is open.
    const auto done = [this, owner = ownerId()](const Value& result) {
        if (result["code"].integer() != 0 && owner == ownerId()) onRefused();
    };
    // The page becomes an offset: with 25 cells, page index 2 asks for 25 goods from 50 on.
    ask(CsKeys::QCMD_LIST_USER_ITEMS, {this, "listed", done}, ownerId(), types_->type(), types_->subType(),
        pages_->selectedIndex() * cells_->count(), cells_->count());
}

bool StallUI::isMyAnswer(int, const Value& list) { return list["uid"].str() == ownerId(); }

void StallUI::onList(const Value& list) { fillCells(*cells_, list["items"], ownerId(), actions_); }

void StallUI::choosePage(int page) { pages_->setSelectedIndex(page); }

}  // namespace ui
