#pragma once
#include "stage/base/Bytes.h"

namespace game {

using namespace stage;

// The fields of animation files and frame libraries: big-endian and signed. Reading beyond the end is
// an Error.
class JtaReader {
public:
    explicit JtaReader(const Ref<Blob>& file) : file_(file), bytes_(file->bytes) {}

    int int8() { return static_cast<int8_t>(number(1)); }
    int int16() { return static_cast<int16_t>(number(2)); }
    int int32() { return static_cast<int32_t>(number(4)); }
    // Numbers of things and sizes, which cannot be negative.
    int count8() { return counted(int8()); }
    int count32() { return counted(int32()); }
    // The bytes stay those of the file.
    ByteView take(int size);
    void skip(int size) { take(size); }
    bool startsWithMark();

    const Ref<Blob>& file() const { return file_; }
    size_t position() const { return position_; }
    size_t left() const { return bytes_.size() - position_; }

private:
    uint32_t number(int size) {
        uint32_t value = 0;
        for (uint8_t byte : take(size)) value = value << 8 | byte;
        return value;
    }
    static int counted(int count);

    Ref<Blob> file_;
    ByteView bytes_;
    size_t position_ = 0;
};

}  // namespace game
