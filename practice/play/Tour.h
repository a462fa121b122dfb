#pragma once

namespace practice {

// Plays the game by itself, from its login to a fight, and leaves pictures of it in build/screens/.
void tour();

}  // namespace practice
