#pragma once

namespace app {

// Lets the rooms below call the screens and the root: every port that somebody serves is served from here on. The
// screens themselves are made by the first call.
void servePorts();

}  // namespace app
