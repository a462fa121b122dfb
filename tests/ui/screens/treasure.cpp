/*
 * Shows the treasure window, first as it opens and then after its start button.
 */
#include "support/Screens.h"
#include "ui/play/TanBaoUI.h"

namespace {

void visit(test::Screens& player) {
    player.show("treasures", [&] { ui::TanBaoUI::inst().show(); });
    player.show("treasure-place", [&] {
        ui::TanBaoUI::inst().show();
        player.settle();
        player.press("btnStart");
    });
    // Ends the picking that btnStart began, so that it does not last into the next family.
    ui::TanBaoUI::inst().cancelPicking();
}

const test::Screens::Family registered("treasure", &visit);

}  // namespace
