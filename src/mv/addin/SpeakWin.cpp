#include "mv/addin/SpeakWin.h"

namespace mv {

void SpeakWin::speak(Critter&, const std::string&, int) {}

}  // namespace mv
