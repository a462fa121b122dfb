#pragma once
#include "stage/display/Container.h"

namespace partner {

// The store channel's logo in the lower left corner of the main screen, where the installed app has one. A tap
// opens the channel's pages.
class OperatorLogo {
public:
    // `iconsHeight` is that of the icons at the screen's bottom, above which it stands.
    static void show(stage::Container& mainScreen, double iconsHeight);
};

}  // namespace partner
