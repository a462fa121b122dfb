/*
 * Runs the player's pet while one is attached. Two timers share the work: attackTimer() attacks
 * the owner's enemy or walks up to it, idleTimer() keeps the pet near its owner and lets it
 * stroll. The server's answers arrive in handleAttackResult(), which sets the time and the reach
 * for the next attack. Both timers use iPet and iOwner unchecked, so they may run only between
 * attach() and dettach().
 */
#include "mv/PetLogic.h"

#include "core/GameLine.h"
#include "game/Timers.h"
#include "game/mappath/UtilsDir.h"
#include "game/world/Env.h"
#include "mv/Attack.h"
#include "mv/Player.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Pet.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"

namespace mv {

using core::GameLine;
using game::ActionType;
using game::Cell;
using game::StatusType;
using game::Timers;

namespace {

constexpr int attackInterval = 1000;
constexpr int IDLE_TIMER_INTERVAL = 12, IDLE_TIME = 6;  // ticks, seconds
// Whole-number division: 30 ticks a second would give 2, not 2.5, and strolling would need more
// than 12 idle checks.
constexpr int checksPerSecond = Frames::rate / IDLE_TIMER_INTERVAL;
constexpr int nearOwner = 20;                   // cells
constexpr int usualReach = 18, shortReach = 4;  // of its attacks, in cells

}  // namespace

void PetLogic::attach(Pet* pet) {
    // Attaching the same pet again must not reset its attack time and counters.
    if (pet == iPet) return;
    dettach();
    iPet = pet;
    iOwner = pet->owner();
    iOwner->addStatusListener(StatusType::PATH_POS_CHANGED, {this, &PetLogic::onOwnerMoved});
    iPet->setClickable(false);
    iPet->setSkillRange(shortReach);
    iPet->iPetLogic = this;
    // Lets the first attack go without a wait.
    iLastAttack = -attackInterval;
    iIdleCounter = 0;
    iAttackTooFar = iOwnerMoved = false;
    iHanging = Player::inst().isGuaJiRunning();
    MainPort::inst().showPetPanel(true);
    Timers::inst().add(1, 0, {this, &PetLogic::attackTimer});
    Timers::inst().add(IDLE_TIMER_INTERVAL, 0, {this, &PetLogic::idleTimer});
}

void PetLogic::dettach() {
    if (!iPet) return;
    MainPort::inst().showPetPanel(false);
    iOwner->removeStatusListener(StatusType::PATH_POS_CHANGED, {this, &PetLogic::onOwnerMoved});
    iPet->iPetLogic = nullptr;
    iPet = nullptr;
    iOwner = nullptr;
    Timers::inst().remove({this, &PetLogic::attackTimer});
    Timers::inst().remove({this, &PetLogic::idleTimer});
}

void PetLogic::handleAttackResult(const Value& result) {
    switch (result["code"].integer()) {
        case ATTACK_DONE:
            iAttackTooFar = false;
            // The next attack may go 950 ms after this answer: 1000 less the allowance of 50.
            iLastAttack = Clock::running() - ATTACK_ALLOWANCE;
            break;
        case ATTACK_AGAIN:
            iLastAttack = Clock::running() - attackInterval;
            break;
        case ATTACK_TOO_FAR:
        case ATTACK_BLOCKED:
            // Makes attackTimer() ask for a reach of 4 cells instead of 18, until an attack
            // succeeds.
            iAttackTooFar = true;
            break;
        default:
            break;
    }
}

void PetLogic::cm_onSendPathRequest(const std::vector<Cell>& cells) {
    GameLine::inst().client().sendMove(core::SocketClient::Mover::pet, cells);
}

void PetLogic::attackTimer() {
    if (iPet->movingTarget() || iPet->data()->integer("status") != STATUS_FIGHT) return;
    const double now = Clock::running();
    if (now - iLastAttack < attackInterval) return;
    game::CritterBase* enemy = iOwner->getEnemy();
    if (!enemy) return;

    const Cell here = iPet->serverPosition(), there = iPet->placeOf(*enemy, true);
    if (!iPet->env()->pathInfo()->isSkillReachable(here, there, iAttackTooFar ? shortReach : usualReach)) {
        iPet->setDirection(game::UtilsDir::getDirectionOfTwoCells(here, there));
        iPet->setWalkSpeedRatio(1);
        iPet->moveToObject(enemy, ActionType::KILL);
        return;
    }
    // Holds back further attacks while the answer is under way; handleAttackResult() may then
    // correct it.
    iLastAttack = now;
    iIdleCounter = 0;
    GameLine::inst().client().sendAttack(BY_PET, iPet->iTypedIndex, enemy->iType, enemy->iTypedIndex, enemy->name(),
                                         "");
}

void PetLogic::idleTimer() {
    constexpr int followAfter = 2, strollAfter = IDLE_TIME * checksPerSecond, tryAgainFrom = 6;
    if (iHanging || iPet->fastMoving()) return;
    const game::PathInfo& grid = *iPet->env()->pathInfo();
    const Cell here = iPet->pathPosition(), there = iOwner->pathPosition();
    if (!iPet->inView() || iPet->env() != iOwner->env() || !grid.isSameArea(here, there)) return catchUp();
    const bool approaching = iPet->movingTarget().critter();
    // More than 20 cells from its owner it first gives up the chase; a later check that finds it
    // without a target brings it back.
    if (game::PathInfo::getPathDistance(here, there) > nearOwner)
        return approaching ? iPet->cancelWalking(true) : catchUp();
    if (approaching) return;

    ++iIdleCounter;
    if (iOwnerMoved) {
        if (iIdleCounter <= followAfter) return;
        walkNearOwner(4, 3, 1.5);
        iOwnerMoved = false;
        iIdleCounter = 0;
    } else if (iIdleCounter > strollAfter) {
        // When the way is barred it counts on from 6 rather than 0, and so tries again six checks
        // sooner.
        iIdleCounter = walkNearOwner(4, 6, 0.6) ? 0 : tryAgainFrom;
    }
}

bool PetLogic::walkNearOwner(int nearest, int spread, double speedRatio) {
    // Each axis gets its own distance and side: a nearest of 4 and a spread of 3 ask for 4 to 6
    // cells.
    auto aside = [&] { return (Chance::next() > 0.5 ? -1 : 1) * Chance::between(nearest, nearest + spread - 1); };
    const Cell owner = iOwner->pathPosition(), goal{owner.x + aside(), owner.y + aside()};
    if (!iPet->env()->pathInfo()->isSkillThroughLine(iPet->pathPosition(), goal)) return false;
    iPet->setWalkSpeedRatio(speedRatio);
    iPet->moveTo(goal);
    return true;
}

void PetLogic::catchUp() {
    iPet->cancelWalking();
    const Cell cell = iPet->placeOf(*iOwner);
    if (iPet->env()->pathInfo()->isBlock(cell)) return;
    // The pet is set down there without walking, so the server is sent that one cell as its path.
    iPet->setPathPosition(cell);
    cm_onSendPathRequest({cell});
}

}  // namespace mv
