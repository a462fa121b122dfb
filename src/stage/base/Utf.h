#pragma once
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// Text is UTF-8 everywhere. Where a rule of the system counts characters it counts UTF-16 units,
// and these helpers do the counting.
namespace stage::utf {

// The number of UTF-16 units.
size_t length(std::string_view text);
// The byte position at which a UTF-16 position lies; within a pair, that of the pair's start.
size_t byteAt(std::string_view text, size_t unit);
// The UTF-16 position of a byte position.
size_t unitAt(std::string_view text, size_t byte);
// A part by UTF-16 positions; positions beyond the end are the end.
std::string slice(std::string_view text, size_t from, size_t to = SIZE_MAX);

// Reads the character at a byte position and moves the position behind it; U+FFFD for broken bytes.
char32_t next(std::string_view text, size_t& byte);
void append(std::string& text, char32_t character);
// The text with U+FFFD in place of every broken byte.
std::string clean(std::string_view text);
// The same as it must be before it is shown: without NULs, which would end it for those who draw or parse it.
std::string shown(std::string_view text);
// With the letters A to Z in small.
std::string lower(std::string_view text);
// The longest start of whole characters within so many bytes.
std::string_view fit(std::string_view text, size_t bytes);

}  // namespace stage::utf
