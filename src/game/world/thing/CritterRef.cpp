/*
 * Gives LiveRef a typed face: the cast holds because the setters here store nothing but
 * CritterBase pointers.
 */
#include "game/world/thing/CritterRef.h"

#include "game/world/thing/CritterBase.h"

namespace game {

CritterBase* CritterRef::critter() const { return static_cast<CritterBase*>(read()); }

void CritterRef::setCritter(CritterBase* critter) { store(critter); }

void CritterRef::setIfNullOrExpired(CritterBase* critter) { storeIfNullOrExpired(critter); }

}  // namespace game
