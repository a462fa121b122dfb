#pragma once
#include "stage/display/Container.h"

namespace game {

using namespace stage;

class CritterBase;

// The health bar of a creature; the game draws one.
class HpBar : public Container {
public:
    CritterBase* iOwner = nullptr;

    virtual void update() {}

protected:
    void onMade() override;  // takes no pointer, then init()
    virtual void init() {}
};

}  // namespace game
