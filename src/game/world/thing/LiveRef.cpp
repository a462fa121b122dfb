/*
 * Pairs a pointer with the version its object had when stored, so that a pooled object living
 * again no longer matches.
 */
#include "game/world/thing/LiveRef.h"

#include "stage/loop/Clock.h"

namespace game {

namespace {
constexpr double expiry = 3000;
}

LiveObject* LiveRef::read() const {
    LiveObject* object = object_.get();
    if (object && !object->disposed() && object->version() == version_) return object;
    object_ = nullptr;
    version_ = 0;
    return nullptr;
}

void LiveRef::store(LiveObject* object) {
    int32_t version = object ? object->version() : 0;
    // Leaving time_ alone means that repeated storing of one life does not put off its expiry.
    if (object == object_.get() && version == version_) return;
    object_ = object;
    version_ = version;
    time_ = Clock::running();
}

void LiveRef::storeIfNullOrExpired(LiveObject* object) {
    if (!object_ || Clock::running() - time_ > expiry) store(object);
}

}  // namespace game
