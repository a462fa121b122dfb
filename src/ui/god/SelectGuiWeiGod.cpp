/*
 * Lets the player choose a god from a list and runs a callback when he confirms. open stores the
 * question, the gods and the callback before the window is shown, and refresh puts the first two
 * on the screen. getSelected gives the choice by its rid.
 */
#include "ui/god/SelectGuiWeiGod.h"

#include <utility>

#include "game/utils/UtilsStr.h"
#include "stage/input/KeyEvent.h"
#include "stage/text/TextField.h"
#include "ui/god/GodRows.h"
#include "ui/god/TianShenSelectMenu.h"
#include "ui/panels.h"

namespace ui {

void SelectGuiWeiGod::onMade() {
    PanelScreen::onMade();
    setModal(true);
    setDragAnywhere(true);
}

void SelectGuiWeiGod::open(const std::string& prompt, const Value& gods, std::function<void()> chosen) {
    prompt_ = prompt;
    gods_ = gods;
    chosen_ = std::move(chosen);
    if (built()) setCenterPosition();
    reopen();
}

std::string SelectGuiWeiGod::getSelected() const {
    const auto* row = list_->getItem<SelectGodListItem>(list_->selectedIndex());
    // Without a selected row the result is empty, so callers must be ready for that.
    return row ? row->data()["rid"].str() : "";
}

void SelectGuiWeiGod::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    list_ = placeList<SelectGodListItem>(*panel_, "list", coe::ListView::LVS_MULTI_COLUMN);
    list_->setColumnMargin(0);
    list_->scrollPane()->setStep(godListStep);
    onTap(*panel_, "btnOk", {this, &SelectGuiWeiGod::onChosen});
    onTap(*panel_, "btnCancel", {this, "cancel", [this](Event&) { hide(); }});
}

void SelectGuiWeiGod::refresh() {
    panel_->need<TextField>("text")->setMarkup(game::UtilsStr::markupOf(prompt_));
    fillRows(*list_, gods_);
}

void SelectGuiWeiGod::onPressKey(const std::string& pressed) {
    if (pressed[0] == key::escape) hide();
}

// The rows open this menu under the pointer, and a row that vanishes with the window may get no
// roll-out to close it.
void SelectGuiWeiGod::onHide() { TianShenSelectMenu::inst().hide(); }

void SelectGuiWeiGod::onChosen() {
    hide();
    // chosen_ is emptied before the call, so it runs once for each open, and a callback that opens
    // this window again keeps the new one it sets.
    if (auto chosen = std::exchange(chosen_, {})) chosen();
}

}  // namespace ui
