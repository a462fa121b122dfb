/*
 * Brings offers, news and money to a role through the session he has open. Without one an offer
 * returns false and a line of chat is dropped, while money is still booked to the role.
 */
#include "practice/server/Company.h"

#include "core/CsKeys.h"
#include "practice/server/Bag.h"
#include "practice/server/Messages.h"
#include "practice/server/Purse.h"
#include "stage/base/Numbers.h"

namespace practice {

using core::CsKeys;

bool propose(World& world, const std::string& role, const std::string& words, const std::string& touch,
             const std::string& argument) {
    const Ref<Session> session = world.sessionOf(role);
    if (!session) return false;
    const Value command = makeRecord({{"type", 1}, {"cmd_code", touch}, {"arg", argument}});
    session->result(CsKeys::QCMD_TOUCH, 0, words + "（点“使用”就答应）", makeRecord({{"do_cmd", command}}));
    return true;
}

void hand(World& world, const Role& to, double money, const std::string& news) {
    const Ref<Session> session = world.sessionOf(to.id);
    if (!session) return earn(to, Currency::money, money);
    receiveMoney(*session, to, money);
    notify(*session, news);
}

void notify(Session& session, const std::string& words) {
    session.send(CsKeys::ACMD_ALERT, alertMessage(Alert::chat, words));
}

void notify(World& world, const std::string& role, const std::string& words) {
    if (const Ref<Session> session = world.sessionOf(role)) notify(*session, words);
}

bool isAround(World& world, const Role& role) {
    if (world.isPlayed(role)) return role.online;
    // The number in the id decides, so the answer doesn't flicker between calls: 7 leaves 1 and is
    // around, 9 leaves 0 and rests, unless he stands in a scene.
    return world.land->figureOf(role.id) || leadingWhole(role.id.substr(1)) % 3 != 0;
}

}  // namespace practice
