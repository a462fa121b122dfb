#pragma once
#include <string>

#include "stage/base/Value.h"

namespace drawing {

// The icons of items and skills, as listed in practice/content/icons.yaml, into the folder "icon".
void drawIcons(const stage::Record& list, const std::string& folder);

// Others of that kind for layouts: FOLDER/NAME.svg.
void drawIconSkins(const stage::Record& list, const std::string& folder);

}  // namespace drawing
