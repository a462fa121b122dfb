#pragma once

namespace practice {

// Plays through the practice world as a player would, on a clock of its own, and leaves pictures of it in
// build/screens/.
void tour();

}  // namespace practice
