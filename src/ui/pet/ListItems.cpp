/*
 * Draws the rows of the pet and mount lists and lets their button call a companion out or back.
 * The base class handles the icon, level and button, and the subclasses run its show first, then
 * add the name and the button's label.
 */
#include "ui/pet/ListItems.h"

#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "ui/panels.h"
#include "ui/pet/MountPetUI.h"

namespace ui {

using core::Texts;

void CompanionListItem::build(coe::ListView&) {
    icon_ = placeIcon(*panel_, "icon");
    icon_->setShowProgress(true);
    // The companion's own window offers that.
    for (const char* part : {"btnDismiss", "txtDismiss"}) panel_->need<DisplayObject>(part)->setVisible(false);
    onTap(*panel_, "btnCall", {this, "call", [this](Event& event) {
                                   // Keeps the tap from travelling on to the list, where a click
                                   // on a row opens the details window.
                                   event.stop();
                                   call();
                               }});
}

void CompanionListItem::show(const Value& companion) {
    const std::string rid = companion["rid"].str();
    // A record without a rid names its definition directly in "id".
    icon_->setIconSrc(rid.empty() ? companion["id"].str() : game::Utils::getIdFromRid(rid));
    if (panel_->find<TextField>("txtLvl")) fill(*panel_, {{"txtLvl", companion["lvl"]}});
}

void CompanionListItem::call() {
    // Read at the tap, so it fits the companion the row holds then.
    const std::string rid = data()["rid"].str();
    if (data()["sta"].truthy())
        MountPetUI::inst().callBack(kind_.number, rid);
    else
        MountPetUI::inst().callOut(kind_.number, rid);
}

void PetListItem::show(const Value& pet) {
    CompanionListItem::show(pet);
    showPetName(*panel_, pet);
    // The label names what a tap will do, so it has to follow the same sta test as call.
    fill(*panel_, {{"txtCall", Texts::text(pet["sta"].truthy() ? "rest" : "can_zhan")}});
}

void MountListItem::show(const Value& mount) {
    CompanionListItem::show(mount);
    fill(*panel_,
         {{"txtName", mount["name"]}, {"txtCall", Texts::text(mount["sta"].truthy() ? "callback" : "callout")}});
}

}  // namespace ui
