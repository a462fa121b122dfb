#include "game/world/thing/LiveObject.h"

namespace game {

void LiveObject::create(const Ref<Record>& data) {
    static uint32_t lives = 0;
    disposed_ = false;
    version_ = static_cast<int32_t>(lives++);
    holders_ = 0;
    held_ = nullptr;
    data_ = data ? data : make<Record>();
    onCreate();
}

void LiveObject::dispose() {
    if (disposed_) return;
    disposed_ = true;
    version_ = 0;
    // Counts as a holder itself: what onDispose() calls must not meet this object in the pool already.
    Ref<LiveObject> alive(this);
    ++holders_;
    try {
        onDispose();
    } catch (...) {
        letGo();  // pointers to it must stay valid all the same
        throw;
    }
    letGo();
}

void LiveObject::addRef() {
    ++holders_;
    held_ = this;
}

void LiveObject::releaseRef() {
    if (holders_ > 0) letGo();
}

void LiveObject::letGo() {
    if (--holders_ > 0) return;
    Ref<LiveObject> alive = std::move(held_);
    if (disposed_) Pool::returns(this);
}

}  // namespace game
