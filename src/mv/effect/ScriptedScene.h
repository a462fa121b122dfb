#pragma once
#include <initializer_list>

#include "stage/base/Delegate.h"

namespace mv {

using namespace stage;

class Critter;

// A moment for which the game stops: it takes the screen, the input or the view, and gives everything back in the
// end. That comes by itself, or at once when the scene is left, the creature that plays in it goes, or what it
// needs does not arrive. Started again while it plays, it starts over.
class ScriptedScene : public Object {
public:
    // For a scene that is left, and when the player logs out.
    static void endAll();
    void end();

protected:
    // What it takes. The letterbox takes the input, too.
    struct Takes {
        bool wideScreen = false, input = false, view = false;
    };
    void begin(const Takes& takes, Critter* actor = nullptr);
    // Calls back when these are there to be shown.
    void prepare(std::initializer_list<const char*> animations, const Delegate<void()>& then);
    // Puts back what the scene itself has changed. The actor may be on its way out.
    virtual void onEnd() = 0;

    bool playing() const { return playing_; }
    // Null from the end on.
    Critter* actor() const { return actor_; }

private:
    void release();
    static void giveBack(const Takes& taken);

    Takes takes_;
    Critter* actor_ = nullptr;
    bool playing_ = false;
    Ref<Object> loading_;
};

}  // namespace mv
