#pragma once
#include <string>
#include <string_view>

#include "stage/event/EventDispatcher.h"

namespace stage {

// What a tap on a link does, in every kind of text. An address that begins with "event:" is for the game: the
// field sends TextEvent::LINK with what follows, bubbling. All others open outside of it, http and https only.
void followLink(EventDispatcher& field, std::string_view address);
// What an address says to the game; empty for all others.
std::string commandOf(std::string_view address);

}  // namespace stage
