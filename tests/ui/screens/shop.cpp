/*
 * Shows a shop of three items, then another player's stall together with the player's own.
 */
#include "support/Screens.h"
#include "ui/shop/MyShopUI.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/shop/UserShopUI.h"

using namespace stage;
using coe::Window;

namespace {

void visit(test::Screens& player) {
    player.show("npc-shop", [] { ui::NPCShopUI::inst().open("r6@1", makeList({"i31", "i32", "i33"})); });
    player.show("stalls", [&player] {
        ui::UserShopUI::inst().open("u2", "剑影流年踏雪无痕不负春光");
        player.settle();
        // Opened after the first stall has settled and without closing it, so that both are seen.
        ui::MyShopUI::inst().show(Window::RIGHT);
    });
}

const test::Screens::Family registered("shop", &visit);

}  // namespace
