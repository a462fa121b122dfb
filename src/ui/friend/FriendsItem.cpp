/*
 * Fills one row of the friend panel: build places the portrait once, and show sets its source, the
 * name and the line below for each player the row is given.
 */
#include "ui/friend/FriendsItem.h"

#include "stage/text/TextField.h"
#include "ui/panels.h"
#include "ui/users.h"

namespace ui {

void FriendsItem::build(coe::ListView&) { portrait_ = placeIcon(*panel_, "img"); }

void FriendsItem::show(const Value& user) {
    portrait_->setIconSrc(portraitOf(user["f"], user["g"]));
    panel_->need<TextField>("name_txt")
        ->setMarkup(nameOf(user["n"], user["p"], user["m"].truthy() ? "#22ff22" : "#cccccc"));
    fill(*panel_, {{"content_txt", user["d"]}});
}

}  // namespace ui
