/*
 * Shows the guide's activity pages and its VIP pages by number.
 */
#include "support/Screens.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

namespace {

void visit(test::Screens& player) {
    ui::ChangYongZhiYinUI& guide = ui::ChangYongZhiYinUI::inst();
    // The order of the names is the order of the page numbers: i = 3 opens page 3 as
    // "guide-dungeons". A page that is added or moved needs its name at the same index.
    const char* const activities[] = {"today", "usual", "bosses", "dungeons", "monsters", "exchanges", "seven-days"};
    for (int i = 0; i < int(std::size(activities)); ++i)
        player.show("guide-" + std::string(activities[i]), [&] { guide.showHuoDong(i); });
    const char* const forVips[] = {"vip", "privileges", "rebate", "sign-board"};
    for (int i = 0; i < int(std::size(forVips)); ++i)
        player.show("guide-" + std::string(forVips[i]), [&] { guide.showVip(i); });
}

const test::Screens::Family registered("zhiyin", &visit);

}  // namespace
