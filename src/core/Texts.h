#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "stage/base/Value.h"

namespace core {

// The text table: every message, caption and name list that the screens show, by key. Each room and each
// family of screens has a texts.json of its own; the build joins them and puts them into the program.
class Texts {
public:
    static stage::Value g;

    // A table that is no JSON is an error, which stops the start-up.
    static void init();

    // The text of a key; a missing one is logged and shows nothing. The parts stand in the places of "{0}",
    // "{1}", ...: text("level_n", 12) is "12级".
    template <class... A>
    static std::string text(std::string_view key, const A&... parts) {
        return fill(find(key), {stage::Value(parts)...});
    }

private:
    static std::string find(std::string_view key);
    static std::string fill(const std::string& format, const std::vector<stage::Value>& parts);
};

}  // namespace core
