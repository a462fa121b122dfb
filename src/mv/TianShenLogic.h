#pragma once
#include "stage/base/Object.h"

namespace mv {

using namespace stage;

class Critter;
class TianShen;

// The player's god fights his enemy, from where the player stands.
class TianShenLogic : public Object {
public:
    void attach(TianShen* god);
    void dettach();

private:
    void attackTimer();

    TianShen* iTianShen = nullptr;
    Critter* iOwner = nullptr;
    double iLastAttack = -1e9;
    int iAttackPaused = 0;  // ticks
};

}  // namespace mv
