#pragma once
#include <stdexcept>
#include <string>

namespace stage {

// The one family of exceptions; the text is meant to be read in a log.
class Error : public std::runtime_error {
public:
    explicit Error(const std::string& text, int code = 0);
    ~Error() override;
    int code() const { return code_; }

private:
    int code_;
};

}  // namespace stage
