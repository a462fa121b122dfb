#pragma once
#include <vector>

#include "game/utils/Cell.h"
#include "stage/base/Value.h"

namespace mv {

using namespace stage;

class Critter;
class Pet;

// What the player's pet does by itself: it fights his enemy, follows him, strolls while he stands, and comes back to
// him when it has been left behind.
class PetLogic : public Object {
public:
    static constexpr int STATUS_PEACE = 1, STATUS_FIGHT = 2;

    void attach(Pet* pet);
    void dettach();
    // The server's answer to an attack of the pet.
    void handleAttackResult(const Value& result);
    void cm_onSendPathRequest(const std::vector<game::Cell>& cells);

    // During auto-play it only fights.
    bool hanging() const { return iHanging; }
    void setHanging(bool hanging) { iHanging = hanging; }

private:
    void onOwnerMoved() { iOwnerMoved = true; }
    void attackTimer();
    void idleTimer();
    void catchUp();
    // Goes to a cell so far from its owner on each axis, unless something is in between.
    bool walkNearOwner(int nearest, int spread, double speedRatio);

    Pet* iPet = nullptr;
    Critter* iOwner = nullptr;
    double iLastAttack = 0;
    bool iAttackTooFar = false, iHanging = false, iOwnerMoved = false;
    int iIdleCounter = 0;
};

}  // namespace mv
