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
        for (const char* name : {"云小溪", "林青禾", "苏长风", "白若兰"})
            members->add(makeRecord({{"uid", name}, {"una", name}}));
        ui::InstanceEnquireUI::inst().onServer_InstanceMember(
            makeRecord({{"name", "锁龙谷"},
                        {"cmt", "江晚舟想和大家一起进入锁龙谷，准备好了吗？"},
                        {"uid", "u2"},
                        {"una", "江晚舟"},
                        {"mbs", members}}));
    });
}

const test::Screens::Family registered("kuafupk", &visit);

}  // namespace
