/*
 * Turns values and bytes into short text that tests can compare, and written bytes back into real
 * ones. Lists and records are described recursively, with a comma once the text is longer than its
 * opening bracket, as in {a:1,b:"x"}.
 */
#include "support/describe.h"

#include <cstdio>

#include "game/utils/Cell.h"

namespace test {

using namespace stage;

std::string describe(const Value& value) {
    if (const List* list = value.list()) {
        std::string text = "[";
        for (const Value& item : *list) text += (text.size() > 1 ? "," : "") + describe(item);
        return text + "]";
    }
    if (const Record* record = value.record()) {
        std::string text = "{";
        for (const auto& entry : *record)
            text += (text.size() > 1 ? "," : "") + std::string(entry.key.view()) + ":" + describe(entry.value);
        return text + "}";
    }
    if (const auto* path = value.as<game::CellPath>()) {
        std::string text;
        for (game::Cell cell : path->cells) text += "(" + std::to_string(cell.x) + "," + std::to_string(cell.y) + ")";
        return text;
    }
    return value.isText() ? "\"" + value.str() + "\"" : value.str("-");
}

// Takes pairs of hex digits and quoted characters: 0A 'hi' FF gives 0A 68 69 FF. A quote that is
// not closed makes at() throw instead of reading past the end.
Bytes bytes(std::string_view written) {
    Bytes result;
    for (size_t i = 0; i < written.size();) {
        if (written[i] == ' ') {
            ++i;
        } else if (written[i] == '\'') {
            for (++i; written.at(i) != '\''; ++i) result.push_back(static_cast<uint8_t>(written[i]));
            ++i;
        } else {
            result.push_back(static_cast<uint8_t>(std::stoi(std::string(written.substr(i, 2)), nullptr, 16)));
            i += 2;
        }
    }
    return result;
}

std::string hex(ByteView bytes) {
    std::string text;
    // Two digits, a space and the closing zero. The space after the last byte is taken off below,
    // if there was one.
    char digits[4];
    for (uint8_t byte : bytes) {
        std::snprintf(digits, sizeof digits, "%02X ", byte);
        text += digits;
    }
    if (!text.empty()) text.pop_back();
    return text;
}

}  // namespace test
