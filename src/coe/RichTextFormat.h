#pragma once
#include "stage/text/TextFormat.h"

namespace coe {

using namespace stage;

// A character format that can also set a background, which rich text fields draw as bars behind the
// text. The background 0 is none.
struct RichTextFormat : TextFormat {
    std::optional<uint32_t> backgroundColor = {};
};

}  // namespace coe
