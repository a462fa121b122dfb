#pragma once
#include "stage/text/TextField.h"

namespace coe {

// Writes a text that is too long for its field smaller, as far as it can be read. To be called after each change.
void fitText(stage::TextField& field);

}  // namespace coe
