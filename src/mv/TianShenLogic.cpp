/*
 * Has the attached god attack its owner's enemy from a timer, with at least 1000 of the running
 * clock between two attacks. attach() links god and logic both ways; dettach() stops the timer
 * before it nulls the pointers, which attackTimer() relies on.
 */
#include "mv/TianShenLogic.h"

#include "core/GameLine.h"
#include "game/Timers.h"
#include "game/world/Env.h"
#include "mv/Attack.h"
#include "mv/thing/Critter.h"
#include "mv/thing/TianShen.h"
#include "stage/loop/Clock.h"

namespace mv {

using game::Timers;

void TianShenLogic::attach(TianShen* god) {
    // The same god again changes nothing, so a running pause is kept.
    if (god == iTianShen) return;
    dettach();
    iTianShen = god;
    iOwner = god->owner();
    iTianShen->iTianShenLogic = this;
    iAttackPaused = 0;
    Timers::inst().add(1, 0, {this, &TianShenLogic::attackTimer});
}

void TianShenLogic::dettach() {
    Timers::inst().remove({this, &TianShenLogic::attackTimer});
    if (!iTianShen) return;
    iTianShen->iTianShenLogic = nullptr;
    iTianShen = nullptr;
    iOwner = nullptr;
}

void TianShenLogic::attackTimer() {
    constexpr int attackInterval = 1000, reach = 18, pause = 3;
    if (iAttackPaused > 0) {
        --iAttackPaused;
        return;
    }
    const double now = Clock::running();
    if (now - iLastAttack < attackInterval) return;
    game::CritterBase* enemy = iOwner->getEnemy();
    if (!enemy) return;
    if (!iOwner->env()->pathInfo()->isSkillReachable(iOwner->serverPosition(), iOwner->placeOf(*enemy, true), reach)) {
        // The next three ticks are skipped, and the fourth looks at the enemy again.
        iAttackPaused = pause;
        return;
    }
    iLastAttack = now;
    core::GameLine::inst().client().sendAttack(BY_GOD, iTianShen->iTypedIndex, enemy->iType, enemy->iTypedIndex,
                                               enemy->name(), "");
}

}  // namespace mv
