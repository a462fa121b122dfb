#pragma once
#include <string>

#include "game/Port.h"
#include "stage/base/Value.h"

namespace mv {

// The windows of people, corpses and places in the scene.
struct NpcPort : game::Port<NpcPort> {
    // Both ask the server first and show its answer.
    virtual void openNpc(const std::string& /*name*/) {}
    virtual void openCorpse(const std::string& /*name*/) {}
    // Runs an operation that the server described, with its question or form.
    virtual void runOperation(const stage::Ref<stage::Record>& /*operation*/) {}

    // The dialogue: a record with the lines `ws`.
    virtual void talk(const stage::Value& /*content*/) {}
    virtual void showTalk(bool /*visible*/) {}
    // When the player last tapped it, in milliseconds since the start.
    virtual double lastTalkTap() { return -1e9; }
};

}  // namespace mv
