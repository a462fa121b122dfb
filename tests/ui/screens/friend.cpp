/*
 * Shows the friends and teams pages, the player search, a team's details and a private chat. The
 * two pages share one window and are switched by calls, without closing in between.
 */
#include "support/Screens.h"
#include "ui/friend/SearchUsersUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/main/PrivateChatUI.h"
#include "ui/team/TeamDetailUI.h"

using namespace stage;
using coe::Window;

namespace {

void talk(test::Screens& player) {
    // Made for this picture and not a shared instance, so the reference keeps it alive while it is
    // shown. One message has from_id and the other to_id, which gives one from each side.
    const Ref<ui::PrivateChatUI> chat = make<ui::PrivateChatUI>();
    chat->open("u2", "剑影流年踏雪无痕不负春光");
    chat->addMsg(makeRecord({{"from_id", "u2"}, {"from_name", "剑影流年踏雪无痕不负春光"}, {"msg", "云竹海见？/xin"}}));
    chat->addMsg(makeRecord({{"to_id", "u2"}, {"msg", "好，我带几颗回春丹。"}}));
    player.showing("private-chat");
    player.closeAll();
}

void visit(test::Screens& player) {
    ui::SnsUI& window = ui::SnsUI::inst();
    window.openFriend();
    player.showing("friends");
    window.openTeam();
    player.showing("teams");
    player.closeAll();
    player.show("find-players", [&player] {
        ui::SearchUsersUI::inst().show(Window::RIGHT);
        player.settle();
        // The press puts the input into the field before typing.
        player.press("search_txt");
        player.type("云");
        player.press("search_btn");
    });
    player.show("team", [&player] { ui::TeamDetailUI::inst().open(player.servers->people[8].id); });
    talk(player);
}

const test::Screens::Family registered("friend", &visit);

}  // namespace
