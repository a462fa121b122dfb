/*
 * Opens the forging and gem windows, three of the four times with one shared sword record.
 * completeItem runs first, because the openers pass the record on as it is.
 */
#include "support/Screens.h"
#include "ui/build/BaoShiMakeUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/items.h"

using namespace stage;

namespace {

void visit(test::Screens& player) {
    Ref<Record> sword = makeRecord({{"rid", "i12@2"}, {"pz", 2}});
    ui::completeItem(sword, "u1");
    player.show("forge", [&] { ui::EquipPromoteUI::inst().open(sword); });
    player.show("forge-washing", [&] {
        ui::EquipPromoteUI::inst().open(sword);
        player.settle();
        // The press needs the window's parts, so it comes after settling.
        player.press("xilian");
    });
    player.show("gem-holes", [&] { ui::EmbedUI::inst().open(sword, "u1"); });
    player.show("gems", [] { ui::BaoShiMakeUI::inst().open(0); });
}

const test::Screens::Family registered("build", &visit);

}  // namespace
