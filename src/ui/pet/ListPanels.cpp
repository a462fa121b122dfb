/*
 * Keeps the list of pets or mounts in step with the window that shows one of them. An answer to
 * refresh or renew rebuilds the rows in onList, which then follows an evolved companion to its new
 * id or opens the window. ids_ has the order of the rows, so one index serves both, and idsBefore_
 * holds the ids of the previous answer for comparison.
 */
#include "ui/pet/ListPanels.h"

#include <algorithm>

#include "core/SwfLib.h"
#include "mv/Player.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "ui/pet/ListItems.h"
#include "ui/pet/MountDetailUI.h"
#include "ui/pet/PetDetailUI.h"

namespace ui {

using mv::Player;

void CompanionListPanel::onMade() {
    constexpr int wheelStep = 105;
    Page::onMade();
    const Ref<Container> panel = core::SwfLib::createObject<Container>("mobile骑宠", "mountspets");
    add(panel);
    list_ = placeList(*panel, "mcListViewPlaceHolder");
    setItemClass(*list_);
    list_->scrollPane()->setStep(wheelStep);
    list_->listen(coe::ItemEvent::CLICK, {this, &CompanionListPanel::showSelected});
    hearAnswer(kind_.listed, kind_.list, {this, &CompanionListPanel::onList}, true);
}

void CompanionListPanel::refresh() {
    opensDetails_ = true;
    renew();
}

void CompanionListPanel::renew() { ask(kind_.list, {}); }

bool CompanionListPanel::inView() const { return visible() && window() && window()->isShowing(); }

void CompanionListPanel::onList(const Value& list) {
    // Taken before the rows are filled; the companion that is out is preselected only while
    // nothing is selected.
    const bool first = list_->selectedIndex() < 0;
    // Moves the old ids aside and leaves ids_ empty for the loop below.
    idsBefore_ = std::exchange(ids_, {});
    if (const List* all = list["ns"].list())
        for (const Value& companion : *all) {
            completeName(kind_, companion);
            ids_.push_back(companion["rid"].str());
        }
    fillRows(*list_, list["ns"]);
    const auto out = std::ranges::find(ids_, idOfOneOut());
    if (first && out != ids_.end()) {
        list_->setSelectedIndex(static_cast<int>(out - ids_.begin()));
        list_->refresh();
    }
    // Used up by this answer even if no window opens, so a later renew cannot open one.
    const bool opens = std::exchange(opensDetails_, false);
    // The new form is looked for first, as goOnWithNewForm opens the window itself.
    if (!goOnWithNewForm() && opens && inView() && !ids_.empty() && !details().isShowing()) showSelected();
}

// One that evolved is another one to the server.
bool CompanionListPanel::goOnWithNewForm() {
    const auto has = [](const std::vector<std::string>& ids, const std::string& id) {
        return std::ranges::find(ids, id) != ids.end();
    };
    const std::string& shown = details().rid();
    // Goes on only if the shown id was in the last list and is gone from this one. With a and b
    // before, a and c now, and b shown, c is taken as the new form of b.
    if (!details().isShowing() || has(ids_, shown) || !has(idsBefore_, shown)) return false;
    const auto form = std::ranges::find_if(ids_, [&](const std::string& id) { return !has(idsBefore_, id); });
    // The shown one is gone and nothing new came, so there is no form to follow.
    if (form == ids_.end()) return false;
    list_->setSelectedIndex(static_cast<int>(form - ids_.begin()));
    list_->refresh();
    details().open(*form);
    return true;
}

void CompanionListPanel::showSelected() {
    // No selection, -1, counts as the first row; with an empty list even 0 is out of range and
    // nothing opens.
    const size_t selected = static_cast<size_t>(std::max(0, list_->selectedIndex()));
    if (selected < ids_.size()) details().open(ids_[selected]);
}

void PetListPanel::setItemClass(coe::ListView& list) { list.setItemClass<PetListItem>(); }
CompanionUI& PetListPanel::details() { return PetDetailUI::inst(); }
std::string PetListPanel::idOfOneOut() const {
    const mv::Pet* pet = Player::inst().pet();
    // onList looks this name up among the rids, so an empty one selects nothing.
    return pet ? pet->name() : "";
}

void MountListPanel::setItemClass(coe::ListView& list) { list.setItemClass<MountListItem>(); }
CompanionUI& MountListPanel::details() { return MountDetailUI::inst(); }
std::string MountListPanel::idOfOneOut() const {
    const mv::Mount* mount = Player::inst().mount();
    return mount ? mount->name() : "";
}

}  // namespace ui
