/*
 * The cast back to Thing needs no check, as both setters accept nothing but a Thing pointer.
 */
#include "game/world/thing/ThingRef.h"

#include "game/world/thing/Thing.h"

namespace game {

Thing* ThingRef::thing() const { return static_cast<Thing*>(read()); }

void ThingRef::setThing(Thing* thing) { store(thing); }

void ThingRef::setIfNullOrExpired(Thing* thing) { storeIfNullOrExpired(thing); }

}  // namespace game
