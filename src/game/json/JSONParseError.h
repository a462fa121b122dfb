#pragma once
#include <string>

#include "stage/base/Error.h"

namespace game {

// What is wrong with a JSON text, and where: `location` counts UTF-16 units and lies just behind the
// character that was looked at.
class JSONParseError : public stage::Error {
public:
    JSONParseError(const std::string& message, int location, std::string text)
        : Error(message), location_(location), text_(std::move(text)) {}

    int location() const { return location_; }
    const std::string& text() const { return text_; }
    // Message, place and the text around it.
    std::string toString() const;

private:
    int location_;
    std::string text_;
};

}  // namespace game
