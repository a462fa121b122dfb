/*
 * Appends a tree of values to one growing string by recursion. encode clears text_, write picks
 * the form by type, and writeList and writeRecord call write again for what they hold, while
 * depth_ counts the open levels. Nesting beyond the limit throws.
 */
#include "game/json/JSONEncoder.h"

#include <cmath>

#include "stage/base/Numbers.h"

namespace game {

using namespace stage;

namespace {
// A record that holds itself would be written forever.
constexpr int deepest = 512;
}  // namespace

std::string JSONEncoder::encode(const Value& value) {
    text_.clear();
    write(value);
    // A member is not moved by a plain return. What the move leaves in text_ is unspecified, hence
    // the clearing at the start.
    return std::move(text_);
}

void JSONEncoder::write(const Value& value) {
    switch (value.type()) {
        case Value::Type::text:
            return writeText(value.view());
        case Value::Type::number: {
            double number = value.num(NAN);
            // JSON has no form for NaN or the infinities.
            text_ += std::isfinite(number) ? numberText(number) : "null";
            return;
        }
        case Value::Type::boolean:
            text_ += value.truthy() ? "true" : "false";
            return;
        case Value::Type::list:
            return writeList(*value.list());
        case Value::Type::record:
            return writeRecord(*value.record());
        default:
            text_ += "null";
    }
}

void JSONEncoder::writeList(const List& list) {
    if (++depth_ > deepest) throw Error("a value nests too deeply to be written as JSON");
    text_ += '[';
    for (size_t i = 0; i < list.size(); ++i) {
        if (i > 0) text_ += ',';
        write(list.get(i));
    }
    text_ += ']';
    --depth_;
}

void JSONEncoder::writeRecord(const Record& record) {
    if (++depth_ > deepest) throw Error("a value nests too deeply to be written as JSON");
    text_ += "{\r\n";
    bool first = true;
    for (const auto& [key, value] : record) {
        // Skipped before first is touched, or a left-out leading field would put a comma in front
        // of the next one.
        if (value.type() == Value::Type::object) continue;
        if (!std::exchange(first, false)) text_ += ",\r\n";
        writeText(key.view());
        text_ += ':';
        write(value);
    }
    // The last line end is a single LF and also stands behind nested records, before a following
    // comma. An empty record still gets both CR LF pairs.
    text_ += "\r\n}\n";
    --depth_;
}

void JSONEncoder::writeText(std::string_view text) {
    text_ += '"';
    // Marks the start of what is not yet copied, so plain stretches are appended in one go. In a"b
    // the quote at 1 first flushes a, and b follows after the loop.
    size_t written = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        // Unsigned, so that bytes of UTF-8 sequences are not taken for control characters.
        auto character = static_cast<unsigned char>(text[i]);
        if (character >= 0x20 && character != '"' && character != '\\') continue;
        text_.append(text, written, i - written);
        written = i + 1;
        text_ += '\\';
        switch (character) {
            case '"':
            case '\\':
                text_ += text[i];
                break;
            case '\b':
                text_ += 'b';
                break;
            case '\f':
                text_ += 'f';
                break;
            case '\n':
                text_ += 'n';
                break;
            case '\r':
                text_ += 'r';
                break;
            case '\t':
                text_ += 't';
                break;
            default:
                text_ += "u00";
                // Only values below 0x20 come here, so the upper digit is 0 or 1: 0x1F ends in
                // 001f.
                text_ += character < 0x10 ? '0' : '1';
                text_ += "0123456789abcdef"[character & 15];
        }
    }
    text_.append(text, written);
    text_ += '"';
}

}  // namespace game
