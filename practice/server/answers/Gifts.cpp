#include "core/CsKeys.h"
#include "practice/server/World.h"

// Money changes hands.
namespace practice {

using core::CsKeys;

static Answers gifts([](World& world) {
    for (int command : {CsKeys::QCMD_GIVE_MONEY, CsKeys::QCMD_GIVE_MONEY_TO_NPC})
        world.on(command, [command](Session& session, Role& role, Packet& request) {
            request.readString();
            const double amount = request.readInt(), money = role.state->num("money");
            if (amount <= 0 || amount > money) return session.result(command, 1, "银两不足");
            role.state->set("money", money - amount);
            session.result(command, 0, "赠送成功");
        });
});

}  // namespace practice
