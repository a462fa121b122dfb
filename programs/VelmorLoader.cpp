// The loader core as a module, which updates replace.
#include "stage/module/ModuleType.h"
#include "vl_loader/LoaderCore.h"

namespace vl_loader {
STAGE_MODULE_TYPE(LoaderCore, "vl_loader.LoaderCore");
}
