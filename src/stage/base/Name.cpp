/*
 * Stores each distinct text once, so that equal names have equal addresses.
 */
#include "stage/base/Name.h"

#include "stage/base/TextHash.h"

namespace stage {

namespace {
const std::string* keep(std::string_view text) {
    // Never deleted, so names in static objects stay valid while the program exits.
    static auto& names = *new TextSet();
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
