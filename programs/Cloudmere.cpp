// The game as a module, which the installed app loads.
#include "app/Cloudmere.h"

#include "stage/module/ModuleType.h"

namespace app {
STAGE_MODULE_TYPE(Cloudmere, "Cloudmere");
}
