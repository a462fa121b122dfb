#pragma once
#include "game/Port.h"
#include "stage/base/Value.h"

namespace core {

// The chat model: it takes every chat message at once, also while events are held.
struct ChatPort : game::Port<ChatPort> {
    virtual void addChatMsg(const stage::Ref<stage::Record>&) {}
};

}  // namespace core
