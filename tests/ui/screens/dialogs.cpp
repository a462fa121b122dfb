/*
 * Opens the common dialogs: a message with a link in it, a question, an item choice and the
 * revival dialog. The callbacks are empty because no answer is given here.
 */
#include "support/Screens.h"
#include "ui/ReliveDialog.h"
#include "ui/SelectItemDialog.h"

namespace {

void visit(test::Screens& player) {
    player.show("message", [&player] { player.game->alert("你的背包已满，请先整理[url=open 背包]背包[/url]。"); });
    player.show("question", [&player] { player.game->confirm("花费 20 元宝立刻完成修炼？", [] {}); });
    player.show("choose-item",
                [] { ui::SelectItemDialog::inst().open("选择要镶嵌的宝石", "baoshi", {}, [](const std::string&) {}); });
    player.show("revival", [] { ui::ReliveDialog::inst().open("青狼妖"); });
}

const test::Screens::Family registered("dialogs", &visit);

}  // namespace
