/*
 * Shows the mall as it opens, with no page or item pressed.
 */
#include "support/Screens.h"
#include "ui/mall/MallUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("mall", [] { ui::MallUI::inst().show(); });
}

const test::Screens::Family registered("mall", &visit);

}  // namespace
