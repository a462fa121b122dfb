/*
 * Steps through the clan's pages in the window that SnsUI shares with friends and teams, then
 * opens the separate clan dialogs. The pages change by pressing tabs in a window that stays open,
 * so closeAll comes before the first dialog.
 */
#include "support/Screens.h"
#include "ui/bangpai/BangPaiListUI.h"
#include "ui/bangpai/BuildClanUI.h"
#include "ui/bangpai/ChengYuanListUI.h"
#include "ui/bangpai/JuanZengUI.h"
#include "ui/bangpai/RenZhiUI.h"
#include "ui/bangpai/YaoQingUI.h"
#include "ui/friend/SnsUI.h"

using namespace stage;
using coe::Window;

namespace {

void visit(test::Screens& player) {
    ui::SnsUI::inst().openBangPai();
    player.showing("clan");
    // One entry has to spell out std::pair, since braces alone give the loop no type to deduce.
    for (const auto& [tab, name] : {std::pair("fuli", "clan-welfare"),
                                    {"rizhi", "clan-log"},
                                    {"huodong", "clan-activities"},
                                    {"shenhe", "clan-requests"}}) {
        player.press(tab);
        player.showing(name);
    }
    player.closeAll();
    player.show("clan-donation", [] { ui::JuanZengUI::inst().show(); });
    player.show("clan-posts", [] {
        ui::RenZhiUI::inst().setData(makeRecord({{"id", "u101"}, {"na", "林青禾听雪看花又逢一年春"}}), ui::CLAN_CHIEF);
    });
    player.show("clan-invitation", [&player] {
        ui::YaoQingUI::inst().show();
        player.settle();
        // No field is pressed before typing, so the text relies on the window taking the input by
        // itself once it has settled.
        player.type("云");
        player.press("btn");
    });
    player.show("clans", [] { ui::BangPaiListUI::inst().show(Window::RIGHT); });
    player.show("clan-members", [] { ui::ChengYuanListUI::inst().open("c1", 15); });
    player.show("clan-founding", [] { ui::BuildClanUI::inst().show(); });
}

const test::Screens::Family registered("bangpai", &visit);

}  // namespace
