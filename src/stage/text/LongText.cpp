/*
 * Finds where long text can be divided, and replaces the characters that make a line slow to lay
 * out. Paragraph sets the borders of its attributes by pieceEnd(), and has untangle() work on its
 * copy of the text when isTangled() says so. Sizes and positions are in bytes.
 */
#include "stage/text/LongText.h"

#include <algorithm>
#include <utility>

#include <glib.h>

#include "stage/base/Utf.h"

namespace stage::longtext {

namespace {

constexpr size_t longestPiece = 512, mostAccents = 60;  // bytes
constexpr size_t mostTurns = 1000;

// Hebrew, Arabic and their kin, and the signs that turn what they embed.
bool isLeftward(char32_t character) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {{0x590, 0x8FF},     {0x200F, 0x200F},  {0x202A, 0x202E},
                                                        {0x2066, 0x2069},   {0xFB1D, 0xFDFF},  {0xFE70, 0xFEFC},
                                                        {0x10800, 0x10FFF}, {0x1E800, 0x1EFFF}};
    return character >= 0x590 && std::ranges::any_of(ranges, [character](auto range) {
               return character >= range.first && character <= range.second;
           });
}

}  // namespace

size_t pieceEnd(std::string_view text, size_t from) {
    size_t end = from + longestPiece;
    if (end >= text.size()) return text.size();
    // The last blank within reach wins: with one at byte 500 the piece from 0 ends at 501. Without
    // a blank it ends near 512, moved on to the next character's start.
    if (const size_t blank = text.substr(from, longestPiece).rfind(' '); blank != text.npos) return from + blank + 1;
    while (end < text.size() && (text[end] & 0xC0) == 0x80) ++end;
    for (const size_t last = end + mostAccents; end < last && end < text.size();) {
        size_t next = end;
        const char32_t character = utf::next(text, next);
        if (!g_unichar_ismark(character) && !g_unichar_iszerowidth(character)) break;
        end = next;
    }
    return end;
}

bool isTangled(std::string_view text) {
    if (text.size() <= mostTurns) return false;
    size_t turns = 0;
    bool leftward = false;
    for (size_t byte = 0; byte < text.size();) {
        const char32_t character = utf::next(text, byte);
        const bool before = std::exchange(leftward, isLeftward(character));
        // A tab counts once even if it also changes the direction. One Hebrew word between Latin
        // ones makes two turns, in and out.
        turns += character == '\t' || leftward != before;
    }
    return turns > mostTurns;
}

void untangle(std::string& text) {
    static constexpr std::string_view blanks[] = {"", " ", "\u00A0", "\u3000", "\U000E0020"};
    for (size_t byte = 0, start; byte < text.size();) {
        start = byte;
        const char32_t character = utf::next(text, byte);
        // The index is the character's length in UTF-8: a tab becomes the blank of one byte, a
        // Hebrew letter that of two.
        if (character == '\t' || isLeftward(character)) text.replace(start, byte - start, blanks[byte - start]);
    }
}

}  // namespace stage::longtext
