/*
 * Converts between text and its percent-encoded form byte by byte, so a UTF-8 character outside of
 * ASCII becomes several escapes.
 */
#include "stage/files/Percent.h"

namespace stage {

namespace {
constexpr std::string_view plain = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_.~";
constexpr std::string_view digits = "0123456789ABCDEF";

// The value of a hexadecimal digit in either case, or -1 for any other character.
int digit(char c) {
    if (c >= 'a' && c <= 'f') c = static_cast<char>(c - 'a' + 'A');
    size_t value = digits.find(c);
    return value == digits.npos ? -1 : static_cast<int>(value);
}
}  // namespace

std::string percentEncode(std::string_view text, std::string_view kept) {
    std::string encoded;
    for (char c : text) {
        if (plain.find(c) != plain.npos || kept.find(c) != kept.npos)
            encoded += c;
        else {
            // Unsigned, as a negative char would give a negative index: byte 0xC3 splits into 12
            // and 3 and becomes "%C3".
            auto byte = static_cast<unsigned char>(c);
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
        }
    }
    return encoded;
}

std::string percentDecode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        int high = -1, low = -1;
        // Both digits must lie within the text, so "a%4" stays. "%41" gives 4 << 4 | 1 = 65, an
        // "A". Decoded characters are not looked at again: "%2541" becomes "%41".
        if (text[i] == '%' && i + 2 < text.size()) high = digit(text[i + 1]), low = digit(text[i + 2]);
        if (high < 0 || low < 0)
            decoded += text[i];
        else {
            decoded += static_cast<char>(high << 4 | low);
            i += 2;
        }
    }
    return decoded;
}

}  // namespace stage
