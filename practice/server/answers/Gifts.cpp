#include "core/CsKeys.h"
#include "practice/server/Purse.h"

// Money changes hands, and is counted.
namespace practice {

using core::CsKeys;

static Answers gifts([](World& world) {
    for (int command : {CsKeys::QCMD_GIVE_MONEY, CsKeys::QCMD_GIVE_MONEY_TO_NPC})
        world.on(command, [command](Session& session, Role& role, Packet& request) {
            request.readString();
            const int amount = request.readInt();
            if (amount <= 0) return session.result(command, 1, "请输入数量");
            if (pay(session, role, command, Currency::money, amount)) session.result(command, 0, "赠送成功");
        });
    world.on(CsKeys::QCMD_QUERY_ATTR, [](Session& session, Role& role, Packet& request) {
        const int kind = request.readByte();
        if (kind >= 0 && kind <= static_cast<int>(Currency::lijin)) tellBalance(session, role, Currency(kind));
    });
});

}  // namespace practice
