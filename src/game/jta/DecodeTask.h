#pragma once
#include <vector>

#include "game/jta/AniDef.h"
#include "stage/base/Delegate.h"

namespace game {

// Waits until animations are loaded and decoded, so that a show can begin complete. What cannot be
// loaded is not waited for.
class DecodeTask : public Object {
public:
    void add(const Ref<AniDef>& animation) { items_.push_back(animation); }
    // Calls back once, at the latest after that time; 0 seconds are without limit.
    void start(const Delegate<void()>& callback, double seconds = 0);
    // Forgets everything, without calling back.
    void reset();

private:
    void step();
    // False when there is nothing left to wait for.
    bool findWork();

    Delegate<void()> callback_;
    int ticksLeft_ = 0;
    std::vector<Ref<AniDef>> items_;
    Ref<ActionData> action_;
};

}  // namespace game
