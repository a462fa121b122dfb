#pragma once
#include "game/Pool.h"
#include "game/world/thing/FastMoving.h"
#include "stage/display/Geometry.h"

namespace game {

class CritterBase;

// A knock-back: waits for the hit that causes it, then slides the creature to its cell. When the hit does
// not come, the creature is put there after two seconds.
class HitBack : public Object, public Pooled, public FastMoving {
public:
    static constexpr int SPEED = 20;

    // Takes one from the pool, which becomes the fast move of the creature.
    static void prepare(CritterBase& critter, Cell target);
    // A further hit starts the slide again from where the creature is.
    void play();

    Cell finalPoint() const override { return target_; }
    void dispose() override;
    void onHit() override { play(); }

private:
    void begin(CritterBase& critter, Cell target);
    void frameScript();
    void release(CritterBase& critter);

    Ref<CritterBase> critter_;  // null once it has ended
    Cell target_;
    int waiting_ = 0;  // ticks left for the hit to come
    int iTime = 0;     // ticks that the slide takes, 0 before it
    int ticks_ = 0;
    Point start_, way_;
    bool loopsAttacked_ = false;  // it made the creature show ATTACKED
};

}  // namespace game
