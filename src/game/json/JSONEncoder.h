#pragma once
#include <string>
#include <string_view>

#include "stage/base/Value.h"

namespace game {

// Writes JSON in the system's own layout, down to its line ends: servers and stored files depend on
// its length. Objects other than lists and records have no JSON form: a record leaves them out, a
// list holds null in their place.
class JSONEncoder {
public:
    std::string encode(const stage::Value& value);

private:
    void write(const stage::Value& value);
    void writeText(std::string_view text);
    void writeList(const stage::List& list);
    void writeRecord(const stage::Record& record);

    std::string text_;
    int depth_ = 0;
};

}  // namespace game
