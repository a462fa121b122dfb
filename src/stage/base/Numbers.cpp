/*
 * Converts doubles to whole numbers and to text, and text back to numbers. Unfit input gives a
 * defined value instead of an Error: cut() stops at the limits of the type, textNumber() answers
 * NaN, and leadingWhole() keeps the digits it has read so far.
 */
#include "stage/base/Numbers.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace stage {

namespace {
template <class T>
T cut(double value) {
    // Casting a double that the type can't hold is undefined, so all such values are dealt with
    // before the cast. For int32_t, 3e9 gives 2147483647 and -2.7 gives -2; infinities give 0, not
    // a limit.
    if (std::isnan(value) || std::isinf(value)) return 0;
    // 2^63 itself is no int64_t, so the upper end is tested with ">=".
    constexpr double end = -static_cast<double>(std::numeric_limits<T>::min());
    if (value >= end) return std::numeric_limits<T>::max();
    if (value <= -end) return std::numeric_limits<T>::min();
    return static_cast<T>(value);
}

std::string_view trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\r\n\f\v";
    size_t from = text.find_first_not_of(blanks);
    if (from == std::string_view::npos) return {};
    return text.substr(from, text.find_last_not_of(blanks) - from + 1);
}

int digitOf(char character) {
    if (character >= '0' && character <= '9') return character - '0';
    if (character >= 'a' && character <= 'z') return character - 'a' + 10;
    if (character >= 'A' && character <= 'Z') return character - 'A' + 10;
    // Above every real digit, so the callers' test against the base refuses it.
    return 99;
}
}  // namespace

int32_t whole(double value) { return cut<int32_t>(value); }
int64_t whole64(double value) { return cut<int64_t>(value); }

std::string numberText(double value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    // Catches -0 as well, which to_chars would write as "-0".
    if (value == 0) return "0";
    char buffer[400];
    double size = std::fabs(value);
    // Plain digits from 1e-6 up to just below 1e21, an exponent outside that range.
    auto format = size >= 1e21 || size < 1e-6 ? std::chars_format::scientific : std::chars_format::fixed;
    std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, value, format).ptr);
    // "1e-07" is written "1e-7".
    size_t exponent = text.find('e');
    if (exponent != std::string::npos && text.size() == exponent + 4 && text[exponent + 2] == '0')
        text.erase(exponent + 2, 1);
    return text;
}

double textNumber(std::string_view text) {
    text = trimmed(text);
    if (text.empty()) return 0;
    // "0x1F" gives 1 * 16 + 15 = 31. A bare "0x" is too short for this branch and ends as NaN
    // below, as x is not among the characters allowed there.
    if (text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
        double value = 0;
        for (char character : text.substr(2)) {
            int digit = digitOf(character);
            if (digit >= 16) return NAN;
            value = value * 16 + digit;
        }
        return value;
    }
    // from_chars accepts a minus sign but no leading plus.
    if (text[0] == '+') text.remove_prefix(1);
    // The library would also read "inf" and "nan".
    if (text.find_first_not_of("0123456789+-.eE") != std::string_view::npos) return NAN;
    double value = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be a number: "1.5e" stops before the e and gives NaN.
    if (result.ptr != text.data() + text.size()) return NAN;
    // from_chars leaves value untouched here, so the sign of the exponent tells too small from too
    // large: "1e-999" gives 0, "-1e999" gives -Infinity.
    if (result.ec == std::errc::result_out_of_range) {
        bool tiny = text.find("e-") != std::string_view::npos || text.find("E-") != std::string_view::npos;
        double sign = text[0] == '-' ? -1 : 1;
        return sign * (tiny ? 0.0 : std::numeric_limits<double>::infinity());
    }
    return result.ec == std::errc() ? value : NAN;
}

// Reads up to the first character that is no digit in this base: "12px" gives 12 in base 10, "px"
// gives 0.
int64_t leadingWhole(std::string_view text, int base) {
    text = trimmed(text);
    bool negative = !text.empty() && text[0] == '-';
    if (!text.empty() && (text[0] == '-' || text[0] == '+')) text.remove_prefix(1);
    int64_t value = 0;
    for (char character : text) {
        int digit = digitOf(character);
        if (digit >= base) break;
        // On overflow the result is the limit on the side of the sign, and the remaining digits
        // are not read.
        if (__builtin_mul_overflow(value, static_cast<int64_t>(base), &value) ||
            __builtin_add_overflow(value, static_cast<int64_t>(digit), &value))
            return negative ? std::numeric_limits<int64_t>::min() : std::numeric_limits<int64_t>::max();
    }
    return negative ? -value : value;
}

}  // namespace stage
