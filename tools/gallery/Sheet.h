#pragma once
#include "Page.h"

namespace gallery {

// All symbols of a library side by side, with all their frames; as many sheets as that takes.
int countSheets(const std::string& library);
Ref<Sprite> showSheet(const std::string& library, int sheet);
// One symbol in its own size, as wide as its class of screens.
Ref<Sprite> showSymbol(const std::string& library, const std::string& symbol);

}  // namespace gallery
