#include "core/CsKeys.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"

// Money changes hands, and is counted.
namespace practice {

using core::CsKeys;

static Answers gifts([](World& world) {
    for (int command : {CsKeys::QCMD_GIVE_MONEY, CsKeys::QCMD_GIVE_MONEY_TO_NPC})
        world.on(command, [&world, command](Session& session, Role& role, Packet& request) {
            const Role* to = world.find(request.readString());
            const int amount = request.readInt();
            if (amount <= 0) return session.result(command, 1, "请输入数量");
            if (command == CsKeys::QCMD_GIVE_MONEY && !to) return session.result(command, 1, "没有这个人");
            if (!pay(session, role, command, Currency::money, amount)) return;
            if (to) hand(world, *to, amount, role.name + "送给你" + std::to_string(amount) + "两银子");
            session.result(command, 0, "赠送成功");
        });
    world.on(CsKeys::QCMD_QUERY_ATTR, [](Session& session, Role& role, Packet& request) {
        const int kind = request.readByte();
        if (kind >= 0 && kind <= static_cast<int>(Currency::lijin)) tellBalance(session, role, Currency(kind));
    });
});

}  // namespace practice
