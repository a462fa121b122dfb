#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

namespace stage {

// Hashes texts for tables, with secrets that are new in each run: who writes the texts could otherwise choose thousands
// that all fall on one place, and filling a table would take minutes.
struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const;
};

// Tables by text. Their order is another one in each run.
template <class T, class Text = std::string>
using TextMap = std::unordered_map<Text, T, TextHash, std::equal_to<>>;
using TextSet = std::unordered_set<std::string, TextHash, std::equal_to<>>;

}  // namespace stage
