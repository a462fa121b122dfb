/*
 * Decodes and encodes UTF-8 and translates between byte positions and UTF-16 units. Counting,
 * cutting by units and cleaning all decode through next(), so they agree on broken input: one
 * U+FFFD, and one unit, for each byte given up. Characters from U+10000 up count as two units.
 * Positions are found by walking from the front, so a lookup costs time in proportion to the text
 * before it.
 */
#include "stage/base/Utf.h"

namespace stage::utf {

// The position must lie within the text. On a broken sequence it moves by one byte only, and the
// bytes behind are read again on their own: E2 82 at the end of a text gives U+FFFD twice.
char32_t next(std::string_view text, size_t& byte) {
    constexpr char32_t broken = 0xFFFD;
    auto at = [&](size_t position) { return static_cast<unsigned char>(text[position]); };
    unsigned char lead = at(byte++);
    if (lead < 0x80) return lead;
    int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4) return broken;
    // Keeps the lead's payload bits: 0x1F, 0x0F or 0x07 for one, two or three following bytes.
    char32_t character = lead & (0x3F >> more);
    size_t position = byte;
    for (int i = 0; i < more; ++i, ++position) {
        if (position >= text.size() || (at(position) & 0xC0) != 0x80) return broken;
        character = (character << 6) | (at(position) & 0x3F);
    }
    // Refuses spellings longer than needed: E0 80 80 decodes to 0, below the 0x800 where three
    // bytes begin.
    constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
    if (character < smallest[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
        return broken;
    byte = position;
    return character;
}

void append(std::string& text, char32_t character) {
    auto add = [&](char32_t bits) { text += static_cast<char>(bits); };
    if (character > 0x10FFFF || (character >= 0xD800 && character < 0xE000)) character = 0xFFFD;
    if (character < 0x80) return add(character);
    if (character < 0x800) {
        add(0xC0 | character >> 6);
    } else {
        if (character < 0x10000) {
            add(0xE0 | character >> 12);
        } else {
            add(0xF0 | character >> 18);
            add(0x80 | (character >> 12 & 0x3F));
        }
        add(0x80 | (character >> 6 & 0x3F));
    }
    add(0x80 | (character & 0x3F));
}

size_t length(std::string_view text) { return unitAt(text, text.size()); }

size_t byteAt(std::string_view text, size_t unit) {
    size_t byte = 0;
    for (size_t units = 0; byte < text.size() && units < unit;) {
        size_t start = byte;
        units += next(text, byte) >= 0x10000 ? 2 : 1;
        // For "a" and U+1F600, unit 2 falls inside the pair: the count jumps from 1 to 3, so the
        // answer is byte 1.
        if (units > unit) return start;
    }
    return byte;
}

size_t unitAt(std::string_view text, size_t byte) {
    size_t units = 0;
    for (size_t position = 0; position < text.size() && position < byte;)
        units += next(text, position) >= 0x10000 ? 2 : 1;
    return units;
}

std::string slice(std::string_view text, size_t from, size_t to) {
    if (to <= from) return {};
    size_t start = byteAt(text, from);
    return std::string(text.substr(start, byteAt(text.substr(start), to - from)));
}

std::string lower(std::string_view text) {
    std::string result(text);
    // Bytes of longer characters are 0x80 or above, so they stay as they are.
    for (char& character : result)
        if (character >= 'A' && character <= 'Z') character += 'a' - 'A';
    return result;
}

std::string clean(std::string_view text) {
    std::string result;
    result.reserve(text.size());
    for (size_t byte = 0; byte < text.size();) append(result, next(text, byte));
    return result;
}

std::string shown(std::string_view text) {
    std::string result = clean(text);
    std::erase(result, '\0');
    return result;
}

std::string_view fit(std::string_view text, size_t bytes) {
    // Beyond this check text[bytes] exists. It is the first byte cut off; as long as it continues
    // a character, the cut moves back.
    if (text.size() <= bytes) return text;
    while (bytes > 0 && (static_cast<unsigned char>(text[bytes]) & 0xC0) == 0x80) --bytes;
    return text.substr(0, bytes);
}

}  // namespace stage::utf
