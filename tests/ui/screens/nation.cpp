/*
 * Shows the nation's window, army, log and dialogs one by one. Dialogs that depend on a post, a
 * number or a person get it as they open, through setData or getData, while the others are opened
 * with show or open. RenZhiUI and JuanZengUI are those of ui::nation here, brought in by the using
 * directive.
 */
#include "support/NationHost.h"
#include "support/Screens.h"
#include "ui/nation/ChaXunUI.h"
#include "ui/nation/FaFangUI.h"
#include "ui/nation/NationDialogs.h"
#include "ui/nation/RenZhiUI.h"
#include "ui/nation/SoldierView.h"

using namespace stage;
using namespace ui::nation;

namespace {

void visit(test::Screens& player) {
    // Derives two fields from the level: 142 gives fct 1 + 1 = 2 and sex 1, while 108 gives fct 1
    // and sex 1. id repeats the name.
    const auto person = [](const char* name, int level) {
        return makeRecord({{"id", name}, {"na", name}, {"lv", level}, {"fct", 1 + level % 3}, {"sex", 1 + level % 2}});
    };
    const Value nation = makeRecord(
        {{"kid", "u9"},
         {"sols", makeList({person("林青禾听雪看花又逢一年春", 142), person("江晚舟听雪看花又逢一年春", 108)})}});
    player.show("nation", [] { test::NationHost::inst().show(coe::Window::LEFT); });
    player.show("nation-army", [&] { SoldierView::inst().setData(nation, 0); });
    player.show("nation-log", [] { ChaXunUI::inst().show(); });
    player.show("nation-impeach", [] { TanHeUI::inst().setData(12); });
    player.show("nation-appoint", [] { RenZhiUI::inst().open(); });
    player.show("nation-dismiss", [] { BaMianUI::inst().setData(Post::general, "林青禾听雪看花又逢一年春", "u3"); });
    player.show("nation-rename", [] { XiuGaiUI::inst().show(); });
    player.show("nation-allot", [] { FaFangUI::inst().show(); });
    player.show("nation-fetch", [] { TishiUI::inst().setData({}); });
    player.show("nation-resign", [] { ChiGuanUI::inst().getData(Post::soldier); });
    player.show("nation-choose", [] { ChongXuanUI::inst().show(); });
    player.show("nation-donate", [] { JuanZengUI::inst().show(); });
}

const test::Screens::Family registered("nation", &visit);

}  // namespace
