#pragma once
#include <string>
#include <string_view>

namespace game {

enum class JSONTokenType {
    UNKNOWN = -1,  // the end of the text
    COMMA = 0,
    LEFT_BRACE = 1,
    RIGHT_BRACE = 2,
    LEFT_BRACKET = 3,
    RIGHT_BRACKET = 4,
    COLON = 6,
    TRUE = 7,
    FALSE = 8,
    NULL_ = 9,
    STRING = 10,
    NUMBER = 11
};

struct JSONToken {
    JSONTokenType type = JSONTokenType::UNKNOWN;
    // The characters of a text, the word or the punctuation; good until the next token is taken.
    std::string_view text;
    double number = 0;

    // The token as error messages show it.
    std::string shown() const;
};

// Cuts a JSON text into tokens. Besides the standard it takes comments, raw control characters in
// texts, and a backslash before any letter, which then stays.
class JSONTokenizer {
public:
    explicit JSONTokenizer(std::string_view text) : text_(text) {}

    const JSONToken& next();
    const JSONToken& token() const { return token_; }
    // Whether the token's text lies in the source itself, and so stays good.
    bool lasting() const { return token_.text.data() != unescaped_.data(); }

    [[noreturn]] void fail(const std::string& message) const { failAt(message, at_, 1); }

private:
    [[noreturn]] void failAt(const std::string& message, size_t byte, size_t unitsBehind) const;
    bool ended() const { return at_ >= text_.size(); }
    char current() const { return ended() ? '\0' : text_[at_]; }
    bool digit() const { return !ended() && text_[at_] >= '0' && text_[at_] <= '9'; }
    std::string currentText() const;

    void skipIgnored();
    void skipComment();
    void readWord(JSONTokenType type, std::string_view word);
    void readText();
    void readEscape();
    char32_t readUnit();
    void readNumber();
    void skipDigits(const char* missing);

    std::string_view text_;
    size_t at_ = 0;
    JSONToken token_;
    std::string unescaped_;
};

}  // namespace game
