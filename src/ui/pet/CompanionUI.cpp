/*
 * Holds what the windows for a single pet or mount share: asking for its description, keeping the
 * answer and sending what the player does for it. The id in rid_ steers it all: open sets it,
 * refresh asks with it, and isMyAnswer lets through only an answer that bears it. onCompanion then
 * stores the answer and passes it to the subclass and to the evolution panel, so a subclass has to
 * call addEvolution before an answer arrives.
 */
#include "ui/pet/CompanionUI.h"

#include "coe/ScrollPane.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "ui/PressOnHandler.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/panels.h"
#include "ui/pet/EvolutionPanel.h"
#include "ui/pet/MountPetUI.h"
#include "ui/pet/PetImage.h"

namespace ui {

CompanionUI::CompanionUI(const CompanionKind& kind) : Screen("mountspets", true, STYLE_RIGHT), kind_(kind) {}
CompanionUI::~CompanionUI() = default;

void CompanionUI::onMade() {
    constexpr int atTheRight = 1;
    Screen::onMade();
    setDefaultXY(atTheRight);
    hearAnswer(kind_.viewed, kind_.view, {this, &CompanionUI::onCompanion}, true);
    listen(coe::DragDropEvent::DRAG_DROPPED, {this, &CompanionUI::onDropped});
    // Notes whose window the finger went down on. isMeant compares this when the action runs, so a
    // change of companion in between cancels it.
    listen(PointerEvent::PRESS, {this, "pressed", [this](Event&) { pressedFor_ = rid_; }}, true);
}

void CompanionUI::open(const std::string& rid) {
    rid_ = rid;
    reopen(isShowing() ? AT_ONCE : RIGHT);
}

void CompanionUI::build() {
    const Ref<Container> frame = art().createObject<Container>("mobile骑宠");
    // The placeholder is hidden but kept, since addPage measures the panes by it. Subclasses
    // therefore call this build before they add pages.
    place_ = frame->need<DisplayObject>("mcListViewPlaceHolder");
    place_->setVisible(false);
    contentPane()->add(frame);
}

Ref<coe::ScrollPane> CompanionUI::addPage(const Ref<DisplayObject>& page) {
    auto pane = make<coe::ScrollPane>(page);
    game::Utils::setObjectAreaWithHolder(pane.get(), place_.get(), false);
    contentPane()->add(pane);
    return pane;
}

Ref<PetImage> CompanionUI::placeImage(Container& page, const char* holder, int width, int height) {
    auto* place = page.need<DisplayObject>(holder);
    auto image = make<PetImage>(width, height);
    // Centres the picture: in a place 120 wide, one of 90 starts 15 further right. The place is
    // measured before the picture replaces it.
    image->setPosition(place->x() + (place->width() - width) / 2, place->y() + (place->height() - height) / 2);
    page.replace(place, image);
    return image;
}

void CompanionUI::refresh() {
    if (!rid_.empty()) ask(kind_.view, {}, rid_, "");
}

bool CompanionUI::isMyAnswer(int, const Value& data) { return !rid_.empty() && data["rid"].view() == rid_; }

void CompanionUI::onCompanion(const Value& companion) {
    completeName(kind_, companion);
    // Stored before showCompanion runs, so companion() already gives the new data there.
    companion_ = companion;
    showCompanion(companion);
    evolution_->update(companion);
}

// After open has changed rid_, the stored record still belongs to the former companion. The ids
// then differ, and the result stays empty until the new answer is in.
Value CompanionUI::companion() const { return companion_["rid"].view() == rid_ ? companion_ : Value(); }

std::string CompanionUI::defId() const { return game::Utils::getIdFromRid(rid_); }

// ---- what one does for it

void CompanionUI::onPressed(const Container& page, const std::string& button, const std::function<void()>& act) {
    onTap(page, button, {this, Name(button), [this, act](Event&) {
                             if (isMeant()) act();
                         }});
}

void CompanionUI::addCare(const Container& page) {
    onPressed(page, "btnCall", [this] { call(); });
    onPressed(page, "btnWeiYang", [this] { feed(); });
    onPressed(page, "btnDismiss",
              [this] { MountPetUI::inst().dismiss(kind_.number, rid_, companion()["name"].str()); });
}

void CompanionUI::call() {
    // A set sta means that the companion is out, so the same button calls it back.
    if (companion()["sta"].truthy())
        MountPetUI::inst().callBack(kind_.number, rid_);
    else
        MountPetUI::inst().callOut(kind_.number, rid_);
}

void CompanionUI::feed() {
    SelectItemDialog::inst().open(core::Texts::text("embed_text5"), kind_.table, {},
                                  [this, fed = rid_](const std::string& item) {
                                      askUncovered(CsKeys::QCMD_USE_ITEM, {}, kind_.number, fed, item);
                                  });
}

void CompanionUI::onDropped(coe::DragDropEvent& event) {
    event.stop();
    // Only items dragged out of the bag window count, and only once the server has described the
    // companion.
    if (event.source != &MyItemsUI::inst() || !companion().record()) return;
    askUncovered(CsKeys::QCMD_USE_ITEM, {}, kind_.number, rid_, event.data["rid"].str());
}

void CompanionUI::onChanged(const Value& result) {
    if (result["code"].integer() == 0) update();
}

// ---- evolution

void CompanionUI::addEvolution(const Ref<EvolutionPanel>& panel) {
    evolution_ = panel;
    // This button does not go through onPressed, so evolve has to check isMeant itself.
    PressOnHandler::add(panel->button(), {this, "evolve", [this](Event&) { evolve(); }}, this);
}

void CompanionUI::evolve() {
    // The list may be about to tell under which id it goes on.
    if (isMeant() && !MountPetUI::inst().modalWaiting())
        ask(kind_.evolve, {this, &CompanionUI::onEvolved}, rid_, evolution_->option() ? 1 : 0);
}

void CompanionUI::onEvolved(const Value& result) {
    constexpr int newForm = 100;  // under another id, which the list tells
    // With this code the old id is no longer the one to ask for, so the list looks for the new
    // one. Other codes are handled like any change: 0 updates the window, the rest do nothing.
    if (result["code"].integer() != newForm) return onChanged(result);
    MountPetUI::inst().findNewForm(kind_);
}

}  // namespace ui
