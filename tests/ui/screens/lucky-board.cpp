/*
 * Brings up the lucky board through a deed told by the practice server, not by opening a window.
 */
#include "support/Screens.h"
#include "ui/bag/MyItemsUI.h"

namespace {

const test::Screens::Family registered("lucky-board", [](test::Screens& player) {
    // Makes sure the bag exists before the deed; the result is not needed.
    ui::MyItemsUI::inst();
    player.show("lucky-board", [&player] {
        player.servers->tell("u1", practice::World::Deed::uses, "i71");
        player.settle();
    });
});

}  // namespace
