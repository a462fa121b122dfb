/*
 * Keeps menu entries as plain data and turns them into list rows only when the menu is shown.
 * Adding, removing or retexting an entry marks the layout as changed; onShown() then rebuilds the
 * rows and fits the list, the background and the window to them, in that order. A tap finds its
 * way back from row to entry by counting the visible entries.
 */
#include "coe/PopupMenu.h"

#include <algorithm>

#include "coe/CoeAssets.h"
#include "coe/CoeConfig.h"
#include "coe/MenuItem.h"
#include "stage/display/Stage.h"

namespace coe {

void PopupMenu::onMade() {
    PopupWindow::onMade();
    iBackground = CoeAssets::createObject("下拉菜单背景");
    iBackground->setWidth(120);
    contentPane()->add(iBackground);

    iListView = make<ListView>();
    iListView->setItemClass<MenuItem>();
    iListView->setUserData(CoeConfig::OPT_HAS_CHECK_BOX, iHasCheckbox);
    iListView->setBackground(false);
    iListView->scrollPane()->setPaddings({.left = 5, .right = 5, .top = 5, .bottom = 5});
    iListView->setWidth(100);
    iListView->setHeight(100);
    iListView->listen(ItemEvent::CLICK, {this, &PopupMenu::onItem});
    contentPane()->add(iListView);

    // Not put on the display: it only serves measure(), which reads the width that the label takes
    // on for a caption.
    iTestTextField = make<Label>(CoeConfig::LARGE_FONT_SIZE, 0);
    iTestTextField->setFitsText(true);
}

double PopupMenu::measure(const std::string& caption) {
    iTestTextField->show(caption);
    return iTestTextField->width();
}

void PopupMenu::addItem(const std::string& caption, const std::optional<std::string>& name, const Callback& callback,
                        std::optional<uint32_t> textColor, const std::string& tips) {
    // The width is measured once here and again in setItemText(), so that resize() can compare
    // stored numbers. The entry starts visible and without a mark.
    iListData.push_back({caption, name, callback, textColor, tips, measure(caption)});
    iLayoutChanged = true;
}

// The pointer is into iListData, so it holds only until entries are added or removed. An entry
// without a name equals no string, not even an empty one, and can't be reached this way.
PopupMenu::Entry* PopupMenu::find(const std::string& name) {
    auto found =
        std::find_if(iListData.begin(), iListData.end(), [&](const Entry& entry) { return entry.name == name; });
    return found == iListData.end() ? nullptr : &*found;
}

void PopupMenu::setItemVisible(const std::string& name, bool visible) {
    if (Entry* entry = find(name)) entry->visible = visible;
    iLayoutChanged = true;
}

void PopupMenu::setItemText(const std::string& name, const std::string& caption) {
    Entry* entry = find(name);
    if (!entry) return;
    entry->caption = caption;
    entry->width = measure(caption);
    iLayoutChanged = true;
}

void PopupMenu::setItemTextColor(const std::string& name, std::optional<uint32_t> color) {
    if (Entry* entry = find(name)) entry->textColor = color;
}

void PopupMenu::setItemTips(const std::string& name, const std::string& tips) {
    if (Entry* entry = find(name)) entry->tips = tips;
}

void PopupMenu::setItemChecked(const std::string& name, std::optional<bool> checked) {
    if (Entry* entry = find(name)) entry->checked = checked;
    iLayoutChanged = true;
}

void PopupMenu::removeItem(const std::string& name) {
    if (Entry* entry = find(name)) iListData.erase(iListData.begin() + (entry - iListData.data()));
    iLayoutChanged = true;
}

void PopupMenu::clearItems() {
    iListData.clear();
    iLayoutChanged = true;
}

void PopupMenu::setVisibleItemCount(int count) {
    iVisibleItemCount = count;
    iLayoutChanged = true;
}

void PopupMenu::onShown() {
    // Reopening an unchanged menu keeps its rows and size.
    if (!iLayoutChanged) return;
    iLayoutChanged = false;
    addRows();
    resize();
}

void PopupMenu::addRows() {
    iListView->removeAllItems();
    for (const Entry& entry : iListData) {
        // Hidden entries get no row, so rows and entries are numbered differently once one is
        // hidden; onItem() relies on the same rule.
        if (!entry.visible) continue;
        auto* row = iListView->addItem<MenuItem>();
        row->setText(entry.caption);
        row->setChecked(entry.checked);
        row->setTextColor(entry.textColor);
        row->setTips(entry.tips);
    }
    iListView->refresh();
}

void PopupMenu::resize() {
    int shown = iListView->itemCount();
    if (iVisibleItemCount > 0) shown = std::min(shown, iVisibleItemCount);
    // Never higher than the screen.
    auto bottom = [&](int row) { return iListView->getItem(row)->y() + iListView->getItem(row)->getHeight(); };
    // Row positions are measured inside the scroll pane, so what the list needs around it is added
    // before comparing with the stage. One row is kept even if it is too high.
    const double margins = iListView->height() - iListView->scrollPane()->displayHeight();
    while (shown > 1 && bottom(shown - 1) + margins > Stage::inst().stageHeight()) --shown;
    if (IListItem* last = iListView->getItem(shown - 1)) iListView->setDisplayHeight(last->y() + last->getHeight());

    double widest = -1;
    for (const Entry& entry : iListData)
        if (entry.visible) widest = std::max(widest, entry.width);
    // A widest caption of 80 gives 86, or 106 with check boxes. With no visible entry it is -1 + 6
    // = 5.
    iListView->setDisplayWidth(widest + (iHasCheckbox ? 20 : 0) + 6);
    if (iListView->width() < iMinItemWidth) iListView->setWidth(iMinItemWidth);
    iListView->refresh();

    // getContentWidth() and getContentHeight() read the background, so it has to take the list's
    // final size for the window to be placed by it.
    iBackground->setWidth(iListView->width());
    iBackground->setHeight(iListView->height());
    setSize(iListView->width(), iListView->height());
}

void PopupMenu::onItem(ItemEvent& event) {
    // Comes first, so that a callback may open this menu again without having it closed
    // afterwards.
    hide();
    // Rows are those of the visible entries.
    int row = event.index;
    // Only visible entries count the row down. With the second of three entries hidden, a tap on
    // row 1 passes the first (1 to 0), skips the second and stops at the third, whose index is 2.
    auto chosen = std::find_if(iListData.begin(), iListData.end(),
                               [&](const Entry& entry) { return entry.visible && row-- == 0; });
    if (chosen == iListData.end()) return;
    // A copy, because the callback may change or clear the entries and with them the one it is
    // stored in.
    Callback callback = chosen->callback;
    auto choice = make<ItemEvent>(
        ItemEvent::CLICK, ItemEvent::Item{int(chosen - iListData.begin()), chosen->name, event.keys, event.onStage});
    if (callback)
        callback(*choice);
    else
        dispatch(choice);
}

}  // namespace coe
