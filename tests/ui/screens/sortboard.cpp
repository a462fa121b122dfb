/*
 * Shows the rankings window as it opens, with no other board chosen.
 */
#include "support/Screens.h"
#include "ui/sortboard/SortBoardUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("rankings", [] { ui::SortBoardUI::inst().show(); });
}

const test::Screens::Family registered("sortboard", &visit);

}  // namespace
