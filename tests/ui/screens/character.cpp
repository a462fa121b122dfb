/*
 * Shows the player's own character window and its tabs, another player's window and the
 * cultivation window.
 */
#include "support/Screens.h"
#include "ui/character/DaoHengUI.h"
#include "ui/character/MyInfoUI.h"
#include "ui/character/UserInfoUI.h"

using coe::Window;

namespace {

void visit(test::Screens& player) {
    player.show("character", [] { ui::MyInfoUI::inst().show(Window::LEFT); });
    // tab + 3 skips "tab", so "tabProp" is named "character-Prop". The opener holds tab by
    // reference and has to run before the loop moves on.
    for (const char* tab : {"tabProp", "tabInfo", "tabPk"})
        player.show("character-" + std::string(tab + 3), [&] {
            ui::MyInfoUI::inst().show(Window::LEFT);
            player.settle();
            player.press(tab);
        });
    player.show("other-character", [] { ui::UserInfoUI::inst().open("u2"); });
    player.show("cultivation", [] { ui::DaoHengUI::inst().open(ui::DaoHengUI::Owner{}); });
}

const test::Screens::Family registered("character", &visit);

}  // namespace
