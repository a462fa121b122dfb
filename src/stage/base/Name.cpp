#include "stage/base/Name.h"

#include <unordered_set>

namespace stage {

namespace {
struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

const std::string* keep(std::string_view text) {
    static auto& names = *new std::unordered_set<std::string, Hash, std::equal_to<>>();
    auto found = names.find(text);
    if (found == names.end()) found = names.emplace(text).first;
    return &*found;
}
}  // namespace

Name::Name() {
    static const std::string* empty = keep({});
    text_ = empty;
}
Name::Name(const char* text) : text_(keep(text)) {}
Name::Name(std::string_view text) : text_(keep(text)) {}

}  // namespace stage
