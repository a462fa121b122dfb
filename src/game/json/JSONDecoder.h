#pragma once
#include <array>

#include "game/json/JSONTokenizer.h"
#include "stage/base/Value.h"

namespace game {

// Reads one JSON value from a text, see JSONrev.
class JSONDecoder {
public:
    explicit JSONDecoder(std::string_view text, const stage::Record* keyMap = nullptr)
        : tokenizer_(text), keyMap_(keyMap) {}

    stage::Value decode();

private:
    // Equal keys of a text share one copy: records come in long lists of the same kind.
    struct KnownKey {
        std::string_view written;
        stage::SharedText key;
    };

    stage::Value parseValue();
    stage::Value parseArray();
    stage::Value parseObject();
    stage::SharedText takeKey();
    stage::SharedText mapped(std::string_view written) const;
    JSONTokenType next();
    [[noreturn]] void failWith(const std::string& expected) const;

    JSONTokenizer tokenizer_;
    const stage::Record* keyMap_;
    std::array<KnownKey, 256> knownKeys_;
    int depth_ = 0, values_ = 0;
};

}  // namespace game
