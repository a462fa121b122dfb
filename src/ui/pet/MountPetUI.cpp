/*
 * Shows a page of mounts and a page of pets behind two tabs, and sends the requests that call a
 * companion out, call it back or dismiss it. A kind becomes a tab index, which also indexes
 * pages_, so a refresh or renewal goes to the page whose tab is selected. Hiding the window, or a
 * successful dismissal, hides the detail windows of single companions too.
 */
#include "ui/pet/MountPetUI.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "ui/panels.h"
#include "ui/pet/ListPanels.h"
#include "ui/pet/MountDetailUI.h"
#include "ui/pet/PetDetailUI.h"

namespace ui {

namespace {

constexpr int mountsTab = 0, petsTab = 1;
// Kinds are told apart by address, so callers must pass the objects pets and mounts themselves; a
// copy of pets would count as mounts.
int tabOf(const CompanionKind& kind) { return &kind == &pets ? petsTab : mountsTab; }

void hideDetails(int mode) {
    if (MountDetailUI::exists() && MountDetailUI::inst().isShowing()) MountDetailUI::inst().hide(mode);
    if (PetDetailUI::exists() && PetDetailUI::inst().isShowing()) PetDetailUI::inst().hide(mode);
}

}  // namespace

MountPetUI::MountPetUI() : Screen("mountspets") {}
MountPetUI::~MountPetUI() = default;

void MountPetUI::onMade() {
    Screen::onMade();
    setDefaultXY();
}

void MountPetUI::build() {
    pages_[mountsTab] = make<MountListPanel>();
    pages_[petsTab] = make<PetListPanel>();
    for (const auto& page : pages_) contentPane()->add(page);
    const Ref<Container> strip = art().createObject<Container>("mobile骑宠tabs");
    contentPane()->add(strip);
    tabs_ = makeTabs(*strip, {{"tabMounts", pages_[mountsTab].get()}, {"tabPets", pages_[petsTab].get()}},
                     {this, &MountPetUI::refresh});
    tabs_->setSelectedIndex(tab_);
}

void MountPetUI::refresh() { refreshPage(pages_[tabs_->selectedIndex()].get()); }

void MountPetUI::renew() { pages_[tabs_->selectedIndex()]->renew(); }

void MountPetUI::showList(const CompanionKind& kind) {
    tab_ = tabOf(kind);
    // Before build() there are no tabs yet; tab_ then keeps the choice, and build() selects it as
    // its last step.
    if (tabs_) tabs_->setSelectedIndex(tab_);
    isShowing() ? update() : show(LEFT);
}

void MountPetUI::findNewForm(const CompanionKind& kind) {
    // The pages are null until build(), so built() has to be asked before one is used.
    if (built() && isShowing()) pages_[tabOf(kind)]->renew();
}

void MountPetUI::onHide() { hideDetails(RIGHT); }

void MountPetUI::callOut(int kind, const std::string& rid) {
    constexpr int always = 2;  // the server wants it so
    if (waits(CsKeys::QCMD_CALL_OUT)) return;
    ask(CsKeys::QCMD_CALL_OUT, {}, kind, always, rid);
}

void MountPetUI::callBack(int kind, const std::string& rid) {
    if (waits(CsKeys::QCMD_CALL_BACK)) return;
    ask(CsKeys::QCMD_CALL_BACK, {}, kind, rid);
}

void MountPetUI::dismiss(int kind, const std::string& rid, const std::string& name) {
    // The closure copies kind and rid, because the references passed in need not live until the
    // player answers.
    core::GamePort::inst().confirm(core::Texts::text("dismiss_confirm", name), [this, kind, rid] {
        ask(CsKeys::QCMD_CHUCK, {this, &MountPetUI::onDismissed}, kind, rid);
    });
}

void MountPetUI::onDismissed(const Value& result) {
    // A refused dismissal leaves the windows as they are, since the companion is still there.
    if (result["code"].integer() != 0) return;
    hideDetails(AT_ONCE);
    update();
}

}  // namespace ui
