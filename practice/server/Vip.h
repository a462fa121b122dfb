#pragma once
#include "practice/server/World.h"

// What players have of recharging.
namespace practice {

struct VipLevel {
    int level;
    double paid, needed;  // in 仙币: all that he has recharged, and what the next level takes
};
VipLevel vipOf(const Role& role);
// The message ACMD_VIP_TQS, and the privileges of a level by their ids.
Value vipMessage(const Role& role);
Value privilegesOf(int level);

// The player pays for so many 仙币. He sees at once what he has now.
void recharge(World& world, Role& role, double xianbi);

}  // namespace practice
