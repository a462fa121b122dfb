/*
 * Builds a tree of values by recursive descent over the tokenizer's tokens. parseValue reads the
 * token that is current, so its caller must have advanced to it, and on return the value's last
 * token is current. depth_ and values_ count over the whole text, and a failure leaves as an
 * exception without a partial result.
 */
#include "game/json/JSONDecoder.h"

namespace game {

using namespace stage;
using enum JSONTokenType;

namespace {
// Each level is a nested call, so this bounds the stack. Arrays and objects count together: 512
// open levels pass, the next one fails.
constexpr int deepest = 512;
// A few packed bytes can become more than the memory holds.
constexpr int mostValues = 200'000;
}  // namespace

Value JSONDecoder::decode() {
    next();
    return parseValue();
}

// Turns the end of the text into a failure, so the parsing loops need no check for it.
JSONTokenType JSONDecoder::next() {
    JSONTokenType type = tokenizer_.next().type;
    if (type == UNKNOWN) tokenizer_.fail("Unexpected end of the text");
    return type;
}

void JSONDecoder::failWith(const std::string& expected) const {
    tokenizer_.fail(expected + tokenizer_.token().shown());
}

Value JSONDecoder::parseValue() {
    // Containers count like plain values, keys do not: [1,2] makes 3.
    if (++values_ > mostValues) tokenizer_.fail("The text holds too much");
    switch (tokenizer_.token().type) {
        case STRING:
            return tokenizer_.token().text;
        case NUMBER:
            return tokenizer_.token().number;
        case TRUE:
            return true;
        case FALSE:
            return false;
        case NULL_:
            return nullptr;
        case LEFT_BRACE:
            return parseObject();
        case LEFT_BRACKET:
            return parseArray();
        default:
            failWith("Unexpected ");
    }
}

Value JSONDecoder::parseArray() {
    if (++depth_ > deepest) tokenizer_.fail("The text nests too deeply");
    auto list = make<List>();
    if (next() != RIGHT_BRACKET) {
        while (true) {
            list->items.push_back(parseValue());
            JSONTokenType after = next();
            if (after == RIGHT_BRACKET) break;
            if (after != COMMA) failWith("Expecting ] or , but found ");
            // Moves on to the next value; in [1,] that is the closing bracket, which parseValue
            // refuses.
            next();
        }
    }
    --depth_;
    return list;
}

Value JSONDecoder::parseObject() {
    if (++depth_ > deepest) tokenizer_.fail("The text nests too deeply");
    auto record = make<Record>();
    if (next() != RIGHT_BRACE) {
        while (true) {
            if (tokenizer_.token().type != STRING) failWith("Expecting string but found ");
            // The key must be taken before the colon is read, which replaces the token.
            SharedText key = takeKey();
            if (next() != COLON) failWith("Expecting : but found ");
            next();
            record->set(key, parseValue());
            JSONTokenType after = next();
            if (after == RIGHT_BRACE) break;
            if (after != COMMA) failWith("Expecting } or , but found ");
            next();
        }
    }
    --depth_;
    return record;
}

SharedText JSONDecoder::takeKey() {
    std::string_view written = tokenizer_.token().text;
    // An unescaped text lies in a buffer that is overwritten, so the cache could not keep its
    // view; an empty one has no letters to read below.
    if (written.empty() || !tokenizer_.lasting()) return mapped(written);
    auto letter = [&](size_t i) { return static_cast<unsigned char>(written[i]); };
    // For "id" this is 62 + 735 + 300 + 100 = 1197, which is slot 173 of 256. Keys that share a
    // slot displace each other, which costs only another mapping.
    size_t place = written.size() * 31 + letter(0) * 7 + letter(written.size() / 2) * 3 + letter(written.size() - 1);
    KnownKey& known = knownKeys_[place % knownKeys_.size()];
    if (known.written != written) known = {written, mapped(written)};
    return known.key;
}

SharedText JSONDecoder::mapped(std::string_view written) const {
    if (keyMap_) {
        std::string_view replacement = keyMap_->get(written).view();
        if (!replacement.empty()) return replacement;
    }
    return written;
}

}  // namespace game
