#pragma once
#include <string>
#include <vector>

#include "stage/display/Container.h"

namespace test {

// What a player would take for careless, a line each: texts that their fields cut off, controls that lie on each other
// or under what is of no use, and controls that stick out of the screen. What scrolls may be cut.
std::vector<std::string> flawsIn(stage::Container& screen);

// The same of what is in front: the windows, or else the chat, the main screen or the entrance. And windows that are
// out of place.
std::vector<std::string> flawsInSight();

}  // namespace test
