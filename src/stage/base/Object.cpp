/*
 * Counts the living objects, hands out serials on first request and ends objects that nobody holds
 * any more, leaving the Life record to whichever of object and watchers lets go last.
 */
#include "stage/base/Object.h"

namespace stage {

namespace {
uint64_t lastSerial = 0;
size_t livingObjects = 0;
}  // namespace

void throwEmptyRef() { throw Error("an object that does not exist was used"); }

Object::Object() { ++livingObjects; }

Object::~Object() {
    --livingObjects;
    if (!life_) return;
    life_->object = nullptr;
    if (--life_->watchers == 0) delete life_;
}

uint64_t Object::serial() const {
    if (!serial_) serial_ = ++lastSerial;
    return serial_;
}

size_t Object::living() { return livingObjects; }

void Object::destroy() const {
    // A destructor may still make and drop references to its own object.
    count_ = 1u << 30;
    // Done before the destructors run, so a Weak already reads null while the object is being
    // taken apart.
    if (life_) life_->object = nullptr;
    delete this;
}

detail::Life* Object::life() const {
    if (!life_) life_ = new detail::Life{const_cast<Object*>(this), 1};
    return life_;
}

}  // namespace stage
