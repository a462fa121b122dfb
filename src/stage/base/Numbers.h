#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace stage {

// Whole numbers from real ones: cut toward zero; not a number and infinities give 0; what lies
// beyond the range gives its end.
int32_t whole(double value);
int64_t whole64(double value);

// The number as the system writes it in texts: "3", "0.5", "-1e+21", "NaN".
std::string numberText(double value);

// Reads a whole text as a number, blanks around it allowed ("12", " 0.5", "1e3", "0x1F"); an empty
// text is 0, anything else not a number.
double textNumber(std::string_view text);

// Reads the digits at the start of a text, as typed by people: 0 without digits, saturated at 64 bits.
int64_t leadingWhole(std::string_view text, int base = 10);

}  // namespace stage
