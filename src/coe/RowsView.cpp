/*
 * Builds a background and a scroll pane, and keeps one row selected through taps, links and
 * refills. Taps and links meet in choose(), which selects first and then sends the event, so that
 * the event carries the checked index. A refill needs rememberSelection() while the old index is
 * still set, then selectAgain() for each row added.
 */
#include "coe/RowsView.h"

#include <cmath>

#include "coe/CoeAssets.h"
#include "coe/ItemEvent.h"
#include "core/EventConfig.h"
#include "stage/base/Numbers.h"
#include "stage/display/Stage.h"

namespace coe {

void RowsView::onMade() {
    UISprite::onMade();
    iMyBackground = CoeAssets::createObject(backgroundSymbol_);
    iContent = make<Sprite>();
    iScrollPane = make<ScrollPane>(iContent);
    add(iMyBackground);
    add(iScrollPane);
}

// Without rows there is a faint drawing, so that nobody thinks it broken.
void RowsView::showEmptiness() {
    // Made on first need and then kept, so a view that has had rows at every call creates none.
    if (!emptiness_) {
        if (countRows() > 0) return;
        emptiness_ = CoeAssets::createObject("空列表");
        addAt(emptiness_, indexOf(iScrollPane.get()) + 1);
    }
    const double x = std::floor((width() - emptiness_->width()) / 2);
    const double y = std::floor((height() - emptiness_->height()) / 2);
    emptiness_->setPosition(x, y);
    // A drawing larger than the view stays hidden: 120 wide in a view of 100 gives x = -10.
    emptiness_->setVisible(countRows() == 0 && x >= 0 && y >= 0);
}

void RowsView::setSelectedIndex(int index) {
    // A direct choice, even of the row already selected, cancels the one waiting for
    // selectAgain().
    iLastSelected = -1;
    if (index == iSelectedIndex) return;
    highlight(false);
    iSelectedIndex = index >= 0 && index < countRows() ? index : -1;
    highlight(true);
    iScrollPane->refresh();
}

void RowsView::highlight(bool selected) {
    if (showsSelection_ && iSelectedIndex >= 0) showSelected(iSelectedIndex, selected);
}

void RowsView::selectAgain(int index) {
    if (iSelectedIndex >= 0 || iLastSelected != index) return;
    iSelectedIndex = index;
    iLastSelected = -1;
    highlight(true);
}

void RowsView::rememberSelection() {
    // A second call before a row is selected again must not overwrite the remembered index with
    // -1.
    if (iSelectedIndex < 0) return;
    highlight(false);
    iLastSelected = iSelectedIndex;
    iSelectedIndex = -1;
}

void RowsView::watch(Sprite* row) {
    row->listen(PointerEvent::PRESS, {this, &RowsView::onRowPress});
    row->listen(core::EventConfig::CLICK, {this, &RowsView::onRowTap});
    row->listen(TextEvent::LINK, {this, &RowsView::onRowLink});
}

void RowsView::onRowTap(PointerEvent& event) {
    if (!clickOnLink) choose(event, "", event.keys, event.onStage);
}

// A link tells of itself before the tap on it does.
void RowsView::onRowLink(TextEvent& event) {
    clickOnLink = true;
    choose(event, event.text, {}, {});
}

void RowsView::choose(Event& event, const std::string& text, Modifiers keys, Point onStage) {
    auto* row = static_cast<DisplayObject*>(event.currentTarget());
    setSelectedIndex(whole(textNumber(row->name())));
    dispatch(make<ItemEvent>(ItemEvent::CLICK, ItemEvent::Item{iSelectedIndex, text, keys, onStage}));
    Stage::inst().redrawSoon();
}

}  // namespace coe
