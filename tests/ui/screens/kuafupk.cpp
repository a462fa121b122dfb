/*
 * Shows the arena's score and prize windows and the question asked before an instance is entered.
 * For the question, a record is handed straight to the function that takes the server's message,
 * so the practice server does not have to send one.
 */
#include "support/Screens.h"
#include "ui/kuafupk/ExchangePrizeUI.h"
#include "ui/kuafupk/InstanceEnquireUI.h"
#include "ui/kuafupk/JinFenExchangeUI.h"

using namespace stage;

namespace {

void visit(test::Screens& player) {
    player.show("arena-scores", [] { ui::JinFenExchangeUI::inst().show(); });
    player.show("arena-prizes", [] { ui::ExchangePrizeUI::inst().show(); });
    player.show("instance", [] {
        auto members = make<List>();
        // Four members with names of twelve characters each; uid just repeats the name.
        for (const char* name : {"云小溪听雪看花又逢一年春", "林青禾听雪看花又逢一年春", "苏长风听雪看花又逢一年春",
                                 "白若兰听雪看花又逢一年春"})
            members->add(makeRecord({{"uid", name}, {"una", name}}));
        ui::InstanceEnquireUI::inst().onServer_InstanceMember(
            makeRecord({{"name", "锁龙谷"},
                        {"cmt", "江晚舟听雪看花又逢一年春想和大家一起进入锁龙谷，准备好了吗？"},
                        {"uid", "u2"},
                        {"una", "江晚舟听雪看花又逢一年春"},
                        {"mbs", members}}));
    });
}

const test::Screens::Family registered("kuafupk", &visit);

}  // namespace
