/*
 * Shows the bag with tips on two of its items, its sell and give panels, and the money window. For
 * the tips the bag is opened by hand, since it has to stay on the screen while items are pressed.
 */
#include "support/Screens.h"
#include "tooltip/TooltipManager.h"
#include "ui/bag/GiveMoneyUI.h"
#include "ui/bag/MyItemsUI.h"

using coe::Window;

namespace {

void visit(test::Screens& player) {
    player.show("bag", [] { ui::MyItemsUI::inst().show(Window::LEFT); });
    ui::MyItemsUI::inst().show(Window::LEFT);
    player.settle();
    for (const char* item : {"1", "6"}) {
        player.press(item);
        player.showing("tip-" + std::string(item));
        // Hidden by hand, so that the first tip is gone before the second item is pressed.
        tooltip::TooltipManager::inst().hide();
    }
    player.closeAll();
    player.show("bag-sell", [] { ui::MyItemsUI::inst().showSellPanel("r6@1", "杂货商"); });
    player.show("bag-give", [] { ui::MyItemsUI::inst().showGivePanel("u2", "剑影流年踏雪无痕不负春光"); });
    player.show("give-money", [] { ui::GiveMoneyUI::inst().open("u2", "剑影流年踏雪无痕不负春光"); });
}

const test::Screens::Family registered("bag", &visit);

}  // namespace
