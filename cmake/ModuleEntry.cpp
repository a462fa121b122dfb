#include "stage/module/ModuleType.h"
#include "stage_fingerprint.h"

// Compiled into every module by add_module().
extern "C" {
extern const stage::ModuleEntry stageModule;
const stage::ModuleEntry stageModule = {STAGE_MODULE_MARK STAGE_FINGERPRINT, &stage::ModuleType::first};
}
