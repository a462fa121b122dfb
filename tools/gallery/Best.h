#pragma once

namespace gallery {

// Plays the game from its login to a fight and puts what it saw together in build/screens/best.png.
void saveBest();

}  // namespace gallery
