/*
 * Draws a team as a row with its title and a button. The row doesn't know what the button does: it
 * takes the function from its list when it is built, and passes itself to it, so that iTeamId and
 * iUserId tell which team was meant.
 */
#include "ui/team/TeamListItem.h"

#include "core/Texts.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

void TeamListItem::build(coe::ListView& owner) {
    // Read once, so the list needs its "onClickAction" before it makes rows. Without one the
    // button does nothing.
    const Action action = owner.getUserData<Action>("onClickAction").value_or(Action());
    onTap(*panel_, "btnAction", {this, "action", [this, action](Event& event) {
                                     // Keeps a tap on the button from counting as a tap on the row
                                     // as well.
                                     event.stop();
                                     if (action) action(*this);
                                 }});
}

void TeamListItem::show(const Value& team) {
    iTeamId = team["id"].str();
    iUserId = team["dz"].str();
    setText(titleOf(team));
    setButtonText(core::Texts::text("team_join"));
}

void TeamListItem::setText(const std::string& title) { fill(*panel_, {{"txtTitle", title}}); }
void TeamListItem::setButtonText(const std::string& caption) { fill(*panel_, {{"btnAction.txtTitle", caption}}); }

void TeamListItem::setSelected(bool selected) {
    ArtRow::setSelected(selected);
    const TextFormat format{.color = selected ? 0x99FF00 : 0xFFF2DD};
    auto* title = panel_->need<TextField>("txtTitle");
    // The default format is for titles set later, the other for the text already there.
    title->setDefaultFormat(format);
    title->setFormat(format);
}

std::string TeamListItem::titleOf(const Value& team) {
    return team["na"].str() + "(" + team["mc"].str("0") + core::Texts::text("team_people") + ")";
}

}  // namespace ui
