#pragma once
#include "stage/text/TextField.h"

namespace vl_loader {

// The installed version and the core's in the corner: "星岚 1.7.2 (C381)".
stage::Ref<stage::TextField> makeVersionText(const std::string& between);

}  // namespace vl_loader
