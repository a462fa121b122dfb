#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "stage/base/Object.h"

namespace stage {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

inline ByteView bytesOf(std::string_view text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
inline std::string_view textOf(ByteView bytes) { return {reinterpret_cast<const char*>(bytes.data()), bytes.size()}; }

// Bytes as a shared object, so that a Value can hold them.
class Blob : public Object {
public:
    Blob() = default;
    explicit Blob(Bytes bytes) : bytes(std::move(bytes)) {}
    Bytes bytes;
};

}  // namespace stage
