#pragma once
#include "game/world/thing/StatusDispatcher.h"
#include "stage/display/DisplayObject.h"

namespace game {

class Thing;

// Where an item goes on the figure that carries it: over it, behind it, or beneath it on the ground,
// where it does not rise with the body.
enum class EffectPlace { front, back, bottom };

// What an effect needs of the figure that holds it. The figure tells of its disposal before it goes, so a
// plain pointer to it with a listener to DISPOSED is safe.
class IEffectPartner {
public:
    virtual int direction() const = 0;
    virtual int bodyHeight() const = 0;
    // The thing that the figure is or belongs to; null for none.
    virtual Thing* masterThing() = 0;
    virtual void addEffect(const Ref<DisplayObject>& effect, EffectPlace place) = 0;
    virtual void addStatusListener(StatusType code, const StatusListener& listener) = 0;
    virtual void removeStatusListener(StatusType code, const DelegateId& listener) = 0;

protected:
    ~IEffectPartner() = default;
};

}  // namespace game
