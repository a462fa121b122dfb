#pragma once
#include <cstdint>
#include <vector>

namespace core {

// How an argument of a request is written. A JSON object runs to the end of the body, so it comes last.
enum FieldType : uint8_t { T_BYTE = 1, T_SHORT = 2, T_INT = 3, T_LONG = 4, T_STRING = 5, T_OBJECT = 6 };

using RequestLayout = std::vector<FieldType>;

// The fields that the servers expect of a request; null for one whose arguments are all strings.
const RequestLayout* requestLayout(int command);

}  // namespace core
