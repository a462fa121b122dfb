#pragma once

namespace mv {

// Who attacks, in a request.
enum AttackOrigin : int { BY_PLAYER = 1, BY_PET = 2, BY_GOD = 7 };

// Whom a skill is for, in its definition.
enum SkillTarget : int { FOR_ENEMY = 1, FOR_SELF = 2, FOR_CELL = 3 };

// What the server answers to an attack. All other codes end it.
enum AttackResult : int {
    ATTACK_DONE = 0,
    ATTACK_AGAIN = 3,     // it came too early
    ATTACK_COOLING = 53,  // the skill
    ATTACK_SKILL_REFUSED = 55,
    ATTACK_SKILL_REFUSED2 = 56,
    ATTACK_TOO_FAR = 59,
    ATTACK_BLOCKED = 60,
};

// How much earlier than a full interval after its result the next attack may go, in milliseconds.
constexpr int ATTACK_ALLOWANCE = 50;

}  // namespace mv
