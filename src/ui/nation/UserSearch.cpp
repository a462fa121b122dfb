/*
 * Asks for users by name as soon as it is made, then passes the id of the exact match to found_ or
 * alerts the player.
 */
#include "ui/nation/UserSearch.h"

#include "core/Texts.h"
#include "core/ports/GamePort.h"

namespace ui::nation {

using core::CsKeys;

void UserSearch::onMade() {
    hearAnswer(CsKeys::ACMD_FIND_USERS, CsKeys::QCMD_FIND_USER, {this, &UserSearch::onAnswer});
    // Without a window to cover, the question goes out uncovered.
    covers_.get() ? ask(CsKeys::QCMD_FIND_USER, {}, name_) : askUncovered(CsKeys::QCMD_FIND_USER, {}, name_);
}

// An answer doesn't say whom it was asked for.
bool UserSearch::isMyAnswer(int, const Value&) { return isNext(CsKeys::QCMD_FIND_USER); }

void UserSearch::onAnswer(const Value& answer) {
    if (const List* users = answer["es"].list())
        for (const Value& user : *users)
            if (user["n"].str() == name_) return found_(user["i"].str());
    core::GamePort::inst().alert(core::Texts::text("nation_no_body"));
}

void UserSearch::onCovered(bool covered) {
    if (coe::Window* window = covers_.get()) window->coverForPage(covered);
}

}  // namespace ui::nation
