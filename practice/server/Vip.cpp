/*
 * Derives a player's level from the sum he has recharged, which is kept in the role's state, and
 * tells the client his privileges at this level and the next. recharge() raises the sum, brings
 * `role.vip` into line with it and pays out the currency.
 */
#include "practice/server/Vip.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

namespace practice {

using core::CsKeys;

namespace {

// The index is the level, and vipOf() climbs step by step, so the sums must ascend.
constexpr double levels[] = {0, 100, 500, 1000, 2000, 5000, 10000, 20000, 40000, 70000, 100000};
constexpr int highest = std::size(levels) - 1;

// Those of the table "vip_tqs", in the order of their numbers: from which level on, with how much, and how much more
// each further level has.
constexpr struct {
    // The place in the table makes the id, so a row put in between would rename those after it.
    int from, first, more;
} privileges[] = {{1, 1, 0}, {1, 5, 5},  {1, 5, 5}, {1, 5, 5}, {1, 1, 1},   {2, 1, 1},  {2, 1, 0},  {2, 10, 10},
                  {1, 2, 2}, {1, 10, 5}, {3, 2, 1}, {3, 1, 1}, {3, 2, 1},   {2, 10, 5}, {2, 10, 5}, {1, 5, 3},
                  {2, 5, 5}, {2, 5, 5},  {2, 5, 5}, {4, 1, 1}, {4, 10, 10}, {1, 1, 0},  {2, 1, 0},  {1, 1, 0},
                  {3, 1, 0}, {4, 1, 0},  {5, 1, 0}, {1, 1, 0}, {6, 1, 0},   {2, 1, 1},  {7, 1, 0},  {9, 1, 0}};

// A role that begins with a level gets the sum which that level takes, such as 1000 for level 3,
// so vipOf() finds the same level again.
const Start recharged("recharged", [](const Role& role) { return levels[std::clamp(role.vip, 0, highest)]; });

}  // namespace

VipLevel vipOf(const Role& role) {
    const double paid = recharged.of(role).num();
    int level = 0;
    while (level < highest && paid >= levels[level + 1]) ++level;
    // With 600 paid the level is 2 and the next takes 1000. At the highest level the last sum
    // stays.
    return {level, paid, levels[std::min(level + 1, highest)]};
}

Value privilegesOf(int level) {
    auto all = make<Record>();
    int number = 0;
    for (const auto& [from, first, more] : privileges) {
        ++number;
        // The second row, {1, 5, 5}, gives 5 + 5 * 2 = 15 as "tq2" at level 3. Privileges that
        // begin later are left out.
        if (level >= from) all->set("tq" + std::to_string(number), first + more * (level - from));
    }
    return all;
}

Value vipMessage(const Role& role) {
    const VipLevel vip = vipOf(role);
    auto message = makeRecord({{"vlvl", vip.level}, {"cz", vip.paid}, {"ucz", vip.needed}});
    // Level 0 has no privileges to list, and the highest level has no next one.
    if (vip.level > 0) message->set("tqs", privilegesOf(vip.level));
    if (vip.level < highest) message->set("n_tqs", privilegesOf(vip.level + 1));
    return message;
}

void recharge(World& world, Role& role, double xianbi) {
    // Must come before vipOf(), which reads this sum.
    role.state->set("recharged", recharged.of(role).num() + xianbi);
    role.vip = vipOf(role).level;
    earn(role, Currency::xianbi, xianbi);
    const Ref<Session> session = world.sessionOf(role.id);
    // The role has its gain by now; without a session there is just nobody to tell.
    if (!session) return;
    tellBalance(*session, role, Currency::xianbi);
    session->sendJson(CsKeys::ACMD_VIP_TQS, vipMessage(role));
}

}  // namespace practice
