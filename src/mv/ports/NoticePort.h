#pragma once
#include <string>

#include "game/Port.h"
#include "stage/display/DisplayObject.h"

namespace mv {

// Short notices over the scene.
struct NoticePort : game::Port<NoticePort> {
    // Rising text, with markup; red or white.
    virtual void rise(const std::string& /*text*/, bool /*red*/) {}
    // Animated prompts that play once. Of a group only one plays at a time; an unknown key only stops it.
    virtual void addFlash(const std::string& /*group*/, const std::string& /*key*/,
                          const stage::Ref<stage::DisplayObject>& /*clip*/, double /*x*/, double /*y*/) {}
    virtual void playFlash(const std::string& /*group*/, const std::string& /*key*/) {}
    // The dialog after the player's death; the killer's name may be empty.
    virtual void openRelive(const std::string& /*killer*/) {}
    virtual void hideRelive() {}
};

}  // namespace mv
