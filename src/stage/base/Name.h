#pragma once
#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace stage {

// A text that is compared and hashed by address: event types, keys of callbacks. Names are kept for
// the whole run, so text from outside must not become one.
class Name {
public:
    Name();
    Name(const char* text);
    explicit Name(std::string_view text);

    const std::string& text() const { return *text_; }
    bool empty() const { return text_->empty(); }
    const void* address() const { return text_; }
    friend bool operator==(Name a, Name b) { return a.text_ == b.text_; }

private:
    const std::string* text_;
};

}  // namespace stage

template <>
struct std::hash<stage::Name> {
    size_t operator()(stage::Name name) const { return std::hash<const void*>()(name.address()); }
};
