/*
 * Shows the windows about gods, most of them from one small record with star 0 and level 5. The
 * record is made once and shared, so a change that one window makes to it would be seen by the
 * next.
 */
#include "support/Screens.h"
#include "ui/god/MyTianShenUI.h"
#include "ui/god/TianShenChongXing.h"
#include "ui/god/TianShenDetailUI.h"
#include "ui/god/TianShenGuiWei.h"
#include "ui/god/TianShenTeach.h"

using namespace stage;

namespace {

void visit(test::Screens& player) {
    const Value god = makeRecord({{"rid", "g2@2"}, {"star", 0}, {"lvl", 5}});
    player.show("gods", [] { ui::TianShenDetailUI::inst().toggle(); });
    // Here the whole tab name goes into the picture's name, as in "god-tabProps".
    for (const char* tab : {"tabProps", "tabSkills"})
        player.show(std::string("god-") + tab, [&] {
            ui::MyTianShenUI::inst().setSelectGod(god);
            player.settle();
            player.press(tab);
        });
    player.show("god-homes", [] { ui::TianShenGuiWei::inst().show(); });
    player.show("god-home", [&] {
        ui::TianShenGuiWei::inst().show();
        player.settle();
        // The button belongs to the window opened above, so it is pressed after settling.
        player.press("gui_wei_btn");
    });
    player.show("god-stars", [&] { ui::TianShenChongXing::inst().setData(god); });
    player.show("god-sparring", [&] { ui::TianShenTeach::inst().setData(god, "k42"); });
}

const test::Screens::Family registered("god", &visit);

}  // namespace
