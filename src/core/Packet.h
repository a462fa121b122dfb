#pragma once
#include <string>

#include "stage/base/Bytes.h"
#include "stage/base/Value.h"

namespace core {

using namespace stage;

// The body of one frame, big-endian, with the field codecs of the protocol. Reading beyond the end is
// an Error.
class Packet {
public:
    // The text of a JSON field may not be longer, compressed or not.
    static constexpr size_t jsonLimit = 16 << 20;

    void clear();
    // Takes a whole body in one block and puts the read position at its start.
    void assign(ByteView body);
    ByteView bytes() const { return bytes_; }
    size_t bytesAvailable() const { return bytes_.size() - position_; }

    int32_t readByte() { return static_cast<int8_t>(read(1)); }
    int32_t readUnsignedByte() { return static_cast<int32_t>(read(1)); }
    int32_t readShort() { return static_cast<int16_t>(read(2)); }
    int32_t readUnsignedShort() { return static_cast<int32_t>(read(2)); }
    int32_t readInt() { return static_cast<int32_t>(read(4)); }
    uint32_t readUnsignedInt() { return read(4); }
    double readLong();
    // Texts are cleaned of broken characters.
    std::string readString() { return readText(read(1)); }
    std::string readLongString();
    // The rest of the body; the key map renames keys at every depth.
    Value readJSON(const Record* keyMap = nullptr);

    void writeByte(int32_t value) { write(static_cast<uint32_t>(value), 1); }
    void writeShort(int32_t value) { write(static_cast<uint32_t>(value), 2); }
    void writeInt(int32_t value) { write(static_cast<uint32_t>(value), 4); }
    void writeLong(double value);
    // At most 255 bytes: a longer text is cut behind its last whole character.
    void writeString(std::string_view text);
    void writeJSON(const Value& value);

private:
    uint32_t read(int size);
    void write(uint32_t value, int size);
    ByteView take(size_t size);
    std::string readText(size_t size);

    Bytes bytes_;
    size_t position_ = 0;
};

}  // namespace core
