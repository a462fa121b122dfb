#pragma once
#include <algorithm>
#include <cstdint>
#include <limits>
#include <string_view>

#include "stage/base/Numbers.h"

namespace coe {

// What a person typed as a number for a request: 0 without digits, and never more than the request's
// field can hold, however long the text is.
inline int64_t typedNumber(std::string_view text, int64_t most = std::numeric_limits<int32_t>::max()) {
    return std::clamp<int64_t>(stage::leadingWhole(text), 0, most);
}

}  // namespace coe
