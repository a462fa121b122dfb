/*
 * Fills a row of the area list from the area's record: name, the player's role and level, portrait
 * and status.
 */
#include "ui/login/ServerItem.h"

#include "core/Texts.h"
#include "ui/panels.h"
#include "ui/users.h"

namespace ui {

void ServerItem::build(coe::ListView&) { icon_ = placeIcon(*panel_, "mcIcon"); }

void ServerItem::show(const Value& area) {
    std::string role;
    if (area["rna"].truthy())
        role = area["rna"].str() + "(" + core::Texts::text("level_n", area["rlv"].integer()) + ")";
    fill(*panel_, {{"txtName", area["name"]}, {"txtDesc", role}});
    // Without a role the icon is cleared, so no earlier portrait stays.
    if (area["rfc"].truthy())
        icon_->setIconSrc(portraitOf(area["rfc"], area["rse"]));
    else
        icon_->clear();
    constexpr int normal = 1, preferred = 2, marked = 3;
    // "pri" goes before "sta": an area with both "pri" and status 2 shows frame 2.
    panel_->need<Clip>("mcStatus")
        ->gotoAndStop(area["pri"].truthy()         ? preferred
                      : area["sta"].integer() == 2 ? marked
                                                   : normal);
}

}  // namespace ui
