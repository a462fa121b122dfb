#pragma once
#include <string>
#include <string_view>

namespace stage {

// Letters, digits, "-", "_", "." and "~" stay, as do the characters of `kept`; every other byte
// becomes "%" and two digits.
std::string percentEncode(std::string_view text, std::string_view kept = {});
// A "%" without two digits behind it stays as it is.
std::string percentDecode(std::string_view text);

}  // namespace stage
