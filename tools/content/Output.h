#pragma once
#include "stage/base/Bytes.h"

namespace content {

// Bytes in the making; numbers have their highest byte first unless a format wants it otherwise.
struct Output {
    stage::Bytes bytes;

    void number(uint64_t value, int size) {
        for (int shift = (size - 1) * 8; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(value >> shift));
    }
    void lowFirst(uint64_t value, int size) {
        for (int shift = 0; shift < size * 8; shift += 8) bytes.push_back(static_cast<uint8_t>(value >> shift));
    }
    void append(stage::ByteView more) { bytes.insert(bytes.end(), more.begin(), more.end()); }
    void append(std::string_view text) { append(stage::bytesOf(text)); }
};

// As a zlib stream.
stage::Bytes deflated(stage::ByteView bytes);

}  // namespace content
