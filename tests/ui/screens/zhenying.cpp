/*
 * Shows the camp window, its king war pages, the king's tools and the decree, both in writing and
 * in reading. The pictures that start at the camp window share one opener, and the others go
 * straight to their own windows with data given on the spot.
 */
#include "support/Screens.h"
#include "ui/zhenying/JinYanUI.h"
#include "ui/zhenying/NationManageUI.h"
#include "ui/zhenying/QiuJinUI.h"
#include "ui/zhenying/ShenZhiNationUI.h"
#include "ui/zhenying/ZhenYingUI.h"

using namespace stage;

namespace {

void visit(test::Screens& player) {
    const auto open = [] { ui::ZhenYingUI::inst().show(); };
    player.show("camp", open);
    for (const char* page : {"tab0", "tab1"})
        player.show(std::string("king-war-") + page, [&] {
            open();
            player.settle();
            player.press("btnKing");
            // Settles a second time, since the pages belong to what btnKing opens and are not
            // there before it.
            player.settle();
            player.press(page);
        });
    player.show("king-tools", [] { ui::NationManageUI::inst().show(); });
    player.show("king-mutes", [] { ui::JinYanUI::inst().setData(1, 1, 3); });
    player.show("king-captives", [] {
        ui::QiuJinUI::inst().setData(
            makeList({makeRecord({{"na", "林青禾听雪看花又逢一年春"}, {"lv", 142}, {"fct", 1}}),
                      makeRecord({{"na", "江晚舟听雪看花又逢一年春"}, {"lv", 108}, {"fct", 3}})}));
    });
    player.show("decree-writing", [] { ui::ShenZhiNationUI::inst().writeShenZhi(100); });
    player.show("decree", [&player] {
        ui::ShenZhiNationUI::inst().readShenZhi("明日辰时，众仙齐聚石桥，共赏花灯。");
        player.settle();
        player.press("点开圣旨");
        // The press unfolds the decree, and settling lets that finish before the opener returns.
        player.settle();
    });
}

const test::Screens::Family registered("zhenying", &visit);

}  // namespace
