/*
 * Walks over the text with at_ and leaves what it finds in token_. next skips blanks and comments,
 * then picks a reader by the first character; each reader leaves at_ just behind its token, where
 * the following call starts. A string without backslashes is a view into the source, while one
 * with them is built in unescaped_, which the next such string overwrites. Failures throw with the
 * place converted from bytes to UTF-16 units.
 */
#include "game/json/JSONTokenizer.h"

#include <charconv>
#include <cmath>

#include "game/json/JSONParseError.h"
#include "stage/base/Numbers.h"
#include "stage/base/Utf.h"

namespace game {

namespace utf = stage::utf;

std::string JSONToken::shown() const {
    // readNumber does not set text, so a number has to be shown from its value.
    return type == JSONTokenType::NUMBER ? stage::numberText(number) : std::string(text);
}

void JSONTokenizer::failAt(const std::string& message, size_t byte, size_t unitsBehind) const {
    // For a two-byte character followed by a wrong one, byte 2 is unit 1, and one unit behind
    // gives location 2.
    size_t location = utf::unitAt(text_, byte) + unitsBehind;
    throw JSONParseError(message, static_cast<int>(std::min<size_t>(location, INT32_MAX)), std::string(text_));
}

// A line comment without a line end leaves at_ one behind the size, and substr would throw for
// that start.
std::string JSONTokenizer::currentText() const { return utf::slice(text_.substr(std::min(at_, text_.size())), 0, 1); }

const JSONToken& JSONTokenizer::next() {
    using enum JSONTokenType;
    skipIgnored();
    auto punctuation = [&](JSONTokenType type) {
        token_.type = type;
        token_.text = text_.substr(at_++, 1);
    };
    if (ended()) {
        token_.type = UNKNOWN;
        token_.text = {};
        return token_;
    }
    switch (text_[at_]) {
        case '{':
            punctuation(LEFT_BRACE);
            break;
        case '}':
            punctuation(RIGHT_BRACE);
            break;
        case '[':
            punctuation(LEFT_BRACKET);
            break;
        case ']':
            punctuation(RIGHT_BRACKET);
            break;
        case ',':
            punctuation(COMMA);
            break;
        case ':':
            punctuation(COLON);
            break;
        case '"':
            readText();
            break;
        case 't':
            readWord(TRUE, "true");
            break;
        case 'f':
            readWord(FALSE, "false");
            break;
        case 'n':
            readWord(NULL_, "null");
            break;
        default:
            if (!digit() && text_[at_] != '-') fail("Unexpected " + currentText() + " encountered");
            readNumber();
    }
    return token_;
}

void JSONTokenizer::skipIgnored() {
    for (; !ended(); ++at_) {
        char character = text_[at_];
        // skipComment stops on the comment's last character and the loop steps off it.
        if (character == '/')
            skipComment();
        else if (character != ' ' && character != '\t' && character != '\n' && character != '\r')
            return;
    }
}

// Leaves the position on the comment's last character.
void JSONTokenizer::skipComment() {
    ++at_;
    if (current() == '/') {
        at_ = std::min(text_.find_first_of("\r\n", at_), text_.size());
    } else if (current() == '*') {
        size_t end = text_.find("*/", at_ + 1);
        if (end == std::string_view::npos) failAt("Multi-line comment not closed", text_.size(), 1);
        at_ = end + 1;
    } else {
        fail("Unexpected " + currentText() + " encountered (expecting '/' or '*' )");
    }
}

void JSONTokenizer::readWord(JSONTokenType type, std::string_view word) {
    // Only the length of the word is compared: truex gives TRUE, and the x is left for the next
    // call. Near the end substr is shorter and so does not match.
    if (text_.substr(at_, word.size()) != word)
        failAt("Expecting '" + std::string(word) + "' but found " + utf::slice(text_.substr(at_), 0, word.size()), at_,
               word.size());
    token_.type = type;
    token_.text = word;
    at_ += word.size();
}

void JSONTokenizer::readText() {
    token_.type = JSONTokenType::STRING;
    // As long as no backslash turns up, the text needs no copy and ends as a view into the source.
    size_t start = ++at_;
    for (; !ended(); ++at_) {
        char character = text_[at_];
        if (character == '"') {
            token_.text = text_.substr(start, at_++ - start);
            return;
        }
        if (character == '\\') break;
    }
    // Takes over the plain part before the backslash; from here on the text is built piece by
    // piece.
    unescaped_.assign(text_, start, at_ - start);
    while (!ended()) {
        char character = text_[at_];
        if (character == '"') {
            ++at_;
            token_.text = unescaped_;
            return;
        }
        if (character == '\\') {
            readEscape();
        } else {
            unescaped_ += character;
            ++at_;
        }
    }
    fail("Unterminated string literal");
}

void JSONTokenizer::readEscape() {
    ++at_;
    // With nothing behind the backslash, readText ends its loop and reports the unterminated text.
    if (ended()) return;
    char character = text_[at_++];
    switch (character) {
        case '"':
        case '/':
        case '\\':
            unescaped_ += character;
            return;
        case 'b':
            unescaped_ += '\b';
            return;
        case 'f':
            unescaped_ += '\f';
            return;
        case 'n':
            unescaped_ += '\n';
            return;
        case 'r':
            unescaped_ += '\r';
            return;
        case 't':
            unescaped_ += '\t';
            return;
        case 'u':
            break;
        default:
            unescaped_ += {'\\', character};
            return;
    }
    char32_t unit = readUnit();
    // Two halves that follow each other are one character.
    if (unit >= 0xD800 && unit < 0xDC00 && text_.substr(at_, 2) == "\\u") {
        // D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600. If the second unit is no lower
        // half, the position goes back, so that it is read again as an escape of its own.
        size_t after = at_;
        at_ += 2;
        char32_t second = readUnit();
        if (second >= 0xDC00 && second < 0xE000)
            unit = 0x10000 + ((unit - 0xD800) << 10) + (second - 0xDC00);
        else
            at_ = after;
    }
    utf::append(unescaped_, unit);
}

char32_t JSONTokenizer::readUnit() {
    char32_t unit = 0;
    for (int i = 0; i < 4; ++i, ++at_) {
        // At the end of the text current gives a zero character, which is no hex digit, so a short
        // escape fails here.
        char character = current();
        int digit = character >= '0' && character <= '9'   ? character - '0'
                    : character >= 'a' && character <= 'f' ? character - 'a' + 10
                    : character >= 'A' && character <= 'F' ? character - 'A' + 10
                                                           : -1;
        if (digit < 0) fail(" Excepted a hex digit, but found: " + currentText());
        unit = unit * 16 + static_cast<char32_t>(digit);
    }
    return unit;
}

void JSONTokenizer::skipDigits(const char* missing) {
    if (!digit()) fail(missing);
    while (digit()) ++at_;
}

// Checks the grammar by hand first and converts afterwards, so the conversion sees only forms that
// JSON allows.
void JSONTokenizer::readNumber() {
    token_.type = JSONTokenType::NUMBER;
    size_t start = at_;
    bool negative = current() == '-';
    if (negative) ++at_;
    size_t firstDigit = at_;
    if (current() == '0') {
        ++at_;
        // Holds behind a minus as well: both 012 and -012 are refused.
        if (digit()) fail("A digit cannot immediately follow 0");
    } else {
        skipDigits("Expecting a digit");
    }
    bool fraction = current() == '.', exponent = false;
    if (fraction) {
        ++at_;
        skipDigits("Expecting a digit");
    }
    if (current() == 'e' || current() == 'E') {
        exponent = true;
        ++at_;
        if (current() == '+' || current() == '-') ++at_;
        skipDigits("Scientific notation number needs exponent value");
    }

    // Most numbers are short and whole.
    if (!fraction && !exponent && at_ - firstDigit <= 15) {
        // Up to 15 digits fit an int64_t and are exact in a double. The sign is applied after the
        // conversion, so -0 stays a negative zero.
        int64_t value = 0;
        for (size_t i = firstDigit; i < at_; ++i) value = value * 10 + (text_[i] - '0');
        token_.number = negative ? -static_cast<double>(value) : static_cast<double>(value);
        return;
    }
    std::string_view written = text_.substr(start, at_ - start);
    auto result = std::from_chars(written.data(), written.data() + written.size(), token_.number);
    // from_chars leaves the number untouched when the value is out of range, so textNumber has to
    // supply it; a result that is not finite is refused below.
    if (result.ec != std::errc()) token_.number = stage::textNumber(written);
    if (!std::isfinite(token_.number)) fail("Number " + stage::numberText(token_.number) + " is not valid!");
}

}  // namespace game
