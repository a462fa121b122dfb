/*
 * Handles a creature's part in a fight: striking, being hit, remembering the enemy and standing
 * ready. attack() plays the attack action and names the creature in `enemy`; attacked() applies
 * the attribute changes of a hit and passes the attacker to setEnemy(), from which getEnemy()
 * later chooses.
 */
#include "game/mappath/UtilsDir.h"
#include "game/world/JtBitmap.h"
#include "game/world/WorldBase.h"
#include "game/world/thing/CritterBase.h"
#include "game/world/thing/FastMoving.h"
#include "stage/loop/Clock.h"

namespace game {

// A drawn point of (0, 0) counts as none. The shot then starts at half the body height, in whole
// numbers: 83 gives (0, -41).
Point CritterBase::firePoint() const {
    const ActionData* shown = iAnimation->getAction(iPlaySettings->action);
    const DirData* drawn = shown ? shown->getDir(direction()) : nullptr;
    if (drawn && drawn->firePoint != Point{}) return drawn->firePoint;
    return {0, -double(iBodyHeight / 2)};
}

bool CritterBase::attack(ISkillPartner* target, const Value&, const Value&, CritterRef& enemy) {
    if (!inView()) return false;
    iIdleTimer = 0;
    enterFightingMode();
    Point here{double(Thing::envX()), double(Thing::envY())};
    Point goal{double(target->envX()), double(target->envY())};
    // Two equal points have no direction between them, so the creature keeps the one it has.
    if (goal != here) setDirection(UtilsDir::getDirectionOfTwoPoints(here, goal));
    enemy.setCritter(this);
    playActionOnce(iAttackActionCode, true);
    return true;
}

void CritterBase::attacked(ISkillPartner* source, CritterBase* attacker, ISkillPartner* target, const Value&,
                           const Value&, const Value& attributes) {
    constexpr int speaksSoon = 120;
    if (iFastMoving) iFastMoving->onHit();
    if (isPlayer() || (attacker && attacker->isPlayer())) showHpBar(true);
    // Only ever shortens the wait: an interval of 500 is drawn anew below 120, one of 100 stays.
    if (iFighting == 0 && iSpeakInterval > speaksSoon) iSpeakInterval = Chance::between(0, speaksSoon - 1);

    // Cleared before the attributes are set and read after them, so only this hit decides whether
    // the creature counts as hurt.
    iHurted = false;
    const List* pairs = attributes.list();
    // The list is flat: attribute, value, attribute, value. A last entry without a partner is
    // skipped.
    for (size_t i = 0; pairs && i + 1 < pairs->size(); i += 2) {
        setAttrValue(pairs->get(i).integer(), pairs->get(i + 1).integer());
        if (disposed()) return;  // a creature that never was in view dies at once
        if (dying() && attacker) iKiller = attacker->name();
    }
    if (!iHurted) return;
    if (source && attacker) setEnemy(attacker, target != this);
    bool stands = iPlaySettings->action == AniDef::STAND || iPlaySettings->action == AniDef::PREPARE;
    // The flinch is shown only from a standing pose, so it does not break off an attack, a walk or
    // a looping action.
    if (iLoopingActionCode < 0 && stands) showAction(AniDef::ATTACKED);
}

void CritterBase::setEnemy(CritterBase* attacker, bool group) {
    constexpr int remembered = 72;
    // Who aimed at it counts for more than who hit it by the way.
    if (group && !iEnemyGroupAttacking && iEnemy.critter()) return;
    // An enemy remembered a short while ago stays, but the counter and the group flag are renewed
    // either way.
    iEnemy.setIfNullOrExpired(attacker);
    iAttackingMeCounter = remembered;
    iEnemyGroupAttacking = group;
}

void CritterBase::forgetEnemy() {
    iEnemy.setCritter(nullptr);
    iAttackingMeCounter = 0;
}

// Without `strict`, an attacker who hit by the way gives place to the creature this one is out to
// kill, and is returned only when there is no such prey.
CritterBase* CritterBase::getEnemy(bool strict) const {
    CritterBase* enemy = iEnemy.critter();
    if (enemy && (strict || !iEnemyGroupAttacking)) return enemy;
    CritterBase* prey = iActionType == ActionType::KILL ? iMovingTarget.critter() : nullptr;
    return prey ? prey : enemy;
}

void CritterBase::enterFightingMode() {
    iFighting = iFightingDuration;
    // What it plays now ends first.
    if (iLoopingActionCode < 0 && iStandActionCode == AniDef::STAND && iAnimation->getAction(AniDef::PREPARE))
        iStandActionCode = AniDef::PREPARE;
}

void CritterBase::leaveFightingMode() { iFighting = 1; }

}  // namespace game
