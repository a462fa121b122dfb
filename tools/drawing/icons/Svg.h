/*
 * Builds SVG elements as text: svg() fills the slots of a pattern, the inSvg() overloads decide
 * how a value is written, and the helpers for strokes, fills and discs are patterns on top of
 * these.
 */
#pragma once
#include <cstdio>
#include <string>
#include <string_view>

#include "Vec.h"

namespace drawing {

// Two decimals, so .8208 becomes "0.82"; finer differences are lost.
inline std::string inSvg(float number) {
    char text[24];
    std::snprintf(text, sizeof text, "%.2f", double(number));
    return text;
}
inline std::string inSvg(int number) { return std::to_string(number); }
inline std::string inSvg(const std::string& text) { return text; }
inline std::string inSvg(const char* text) { return text; }
inline std::string inSvg(const Vec& color) {
    // Clamps before converting, so a part has two hex digits and the colour fits its 8 characters
    // with the closing zero: .5 gives 128, "80".
    auto byte = [](float part) { return unsigned(part < 0 ? 0 : part > 1 ? 255 : part * 255 + .5f); };
    char text[8];
    std::snprintf(text, sizeof text, "#%02x%02x%02x", byte(color.x), byte(color.y), byte(color.z));
    return text;
}

// The pattern with its '%' replaced in turn by numbers, colours and texts.
template <typename... Parts>
std::string svg(std::string_view pattern, const Parts&... parts) {
    std::string text;
    size_t at = 0;
    auto put = [&](const std::string& part) {
        // Only the pattern is searched, never the text put in. It needs a '%' for each part.
        size_t next = pattern.find('%', at);
        text += pattern.substr(at, next - at);
        text += part;
        at = next + 1;
    };
    (put(inSvg(parts)), ...);
    text += pattern.substr(at);
    return text;
}

// A line of that width with round ends, as an element.
template <typename Width>
std::string stroke(const std::string& path, Width width, const Vec& color = {}) {
    return svg(
        R"(<path d="%" fill="none" stroke="%" stroke-width="%" stroke-linecap="round" stroke-linejoin="round"/>)", path,
        color, width);
}
inline std::string filled(const std::string& path, const Vec& color) {
    return svg(R"(<path d="%" fill="%"/>)", path, color);
}
inline std::string disc(float x, float y, float radius, const Vec& color = {}) {
    return svg(R"(<circle cx="%" cy="%" r="%" fill="%"/>)", x, y, radius, color);
}

}  // namespace drawing
