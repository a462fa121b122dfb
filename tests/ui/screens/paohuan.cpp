/*
 * Shows the ring quests window as it opens, with nothing in it pressed.
 */
#include "support/Screens.h"
#include "ui/paohuan/PaoHuanUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("ring-quests", [] { ui::PaoHuanUI::inst().show(); });
}

const test::Screens::Family registered("paohuan", &visit);

}  // namespace
