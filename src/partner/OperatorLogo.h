#pragma once
#include "stage/display/Container.h"

namespace partner {

// The store channel's logo at the lower edge of the main screen, where the installed app has one. A tap opens the
// channel's pages.
class OperatorLogo {
public:
    // Between two buttons, and below all that slides over them. Higher up there is the thumb's stick.
    static void show(stage::Container& mainScreen, const stage::DisplayObject& left, const stage::DisplayObject& right);
};

}  // namespace partner
