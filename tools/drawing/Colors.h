/*
 * Turns a value into a colour, with the caller's fallback for nothing and an Error for malformed
 * text.
 */
#pragma once
#include <charconv>

#include "Vec.h"
#include "stage/base/Error.h"
#include "stage/base/Value.h"

namespace drawing {

// '#rrggbb', as in all drawings.
inline Vec readColor(const stage::Value& value, const Vec& otherwise) {
    if (value.isNothing()) return otherwise;
    std::string text = value.str();
    uint32_t color = 0;
    const char* end = text.data() + text.size();
    // Parsing must reach the very end: '#12g456' stops at the g and is refused.
    if (text.size() != 7 || text[0] != '#' || std::from_chars(text.data() + 1, end, color, 16).ptr != end)
        throw stage::Error(text + " is no colour; one is written '#2e8b7a'");
    return rgb(color);
}

}  // namespace drawing
