/*
 * Encodes and decodes the fields of one message body. Reads go through take, which checks the
 * bounds before it moves the position, so a field that is cut short throws; writes append to the
 * end. JSON goes out plain or as a zlib stream, behind a byte that tells which.
 */
#include "core/Packet.h"

#include <zlib.h>

#include <cmath>

#include "game/json/JSONrev.h"
#include "stage/base/Utf.h"

namespace core {

namespace {

constexpr size_t plainJsonLimit = 500;
constexpr double word = 4294967296.0;

// Shared by all packets: the protocol encodes and decodes one field at a time.
Bytes& scratch() {
    static Bytes bytes;
    return bytes;
}

std::string_view inflated(ByteView packed) {
    Bytes& text = scratch();
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw Error("no memory to unpack a JSON field");
    // Frees zlib's state on the throws below too.
    struct End {
        z_stream& stream;
        ~End() { inflateEnd(&stream); }
    } end{stream};
    stream.next_in = const_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    int result = Z_OK;
    while (result == Z_OK) {
        size_t used = stream.total_out;
        // total_out counts across the calls, so the text stays in one piece while the buffer
        // grows: 64 KiB at first, then doubled. The size is kept for the next field.
        if (used == text.size()) text.resize(std::max<size_t>(text.size() * 2, 64 << 10));
        stream.next_out = text.data() + used;
        stream.avail_out = static_cast<uInt>(text.size() - used);
        result = inflate(&stream, Z_NO_FLUSH);
        if (stream.total_out > Packet::jsonLimit) throw Error("a JSON field is too long");
    }
    // Input that ends early lands here too: inflate can't go on and returns an error instead of
    // Z_STREAM_END.
    if (result != Z_STREAM_END) throw Error("a packed JSON field is broken");
    return {reinterpret_cast<char*>(text.data()), stream.total_out};
}

}  // namespace

void Packet::clear() {
    bytes_.clear();
    position_ = 0;
}

void Packet::assign(ByteView body) {
    bytes_.assign(body.begin(), body.end());
    position_ = 0;
}

ByteView Packet::take(size_t size) {
    if (size > bytesAvailable()) throw Error("the message ends too early");
    position_ += size;
    return {bytes_.data() + position_ - size, size};
}

uint32_t Packet::read(int size) {
    uint32_t value = 0;
    for (uint8_t byte : take(static_cast<size_t>(size))) value = value << 8 | byte;
    return value;
}

// The size is lowered before the shift, so the highest wanted byte goes first: 0x1234 in two bytes
// is 0x12, then 0x34. Higher bits are dropped.
void Packet::write(uint32_t value, int size) {
    while (size-- > 0) bytes_.push_back(static_cast<uint8_t>(value >> 8 * size));
}

double Packet::readLong() {
    // The high word carries the sign: two words of FFFFFFFF give -1 * 2^32 + 4294967295 = -1. A
    // double is exact only up to 2^53.
    double high = readInt();
    return high * word + readUnsignedInt();
}

void Packet::writeLong(double value) {
    value = std::isfinite(value) ? std::trunc(value) : 0;
    // fmod keeps the sign, so a negative word is lifted by 2^32: -1 gives low 4294967295, then
    // high -1, which becomes 4294967295 too.
    double low = std::fmod(value, word);
    if (low < 0) low += word;
    double high = std::fmod((value - low) / word, word);
    if (high < 0) high += word;
    write(static_cast<uint32_t>(high), 4);
    write(static_cast<uint32_t>(low), 4);
}

std::string Packet::readText(size_t size) {
    std::string_view text = textOf(take(size));
    for (char character : text)
        if (character & 0x80) return utf::clean(text);
    return std::string(text);
}

std::string Packet::readLongString() {
    int32_t size = readShort();
    if (size < 0) throw Error("a text has a negative length");
    return readText(static_cast<size_t>(size));
}

void Packet::writeString(std::string_view text) {
    text = utf::fit(text, 255);
    writeByte(static_cast<int32_t>(text.size()));
    bytes_.insert(bytes_.end(), text.begin(), text.end());
}

Value Packet::readJSON(const Record* keyMap) {
    bool packed = readByte() == 1;
    ByteView rest = take(bytesAvailable());
    return game::JSONrev::decode(packed ? inflated(rest) : textOf(rest), keyMap);
}

void Packet::writeJSON(const Value& value) {
    std::string text = game::JSONrev::encode(value);
    if (text.size() <= plainJsonLimit) {
        writeByte(0);
        bytes_.insert(bytes_.end(), text.begin(), text.end());
        return;
    }
    writeByte(1);
    // This is the worst case, so compress has room; it sets size to the real length, and the last
    // resize cuts off the rest.
    uLongf size = compressBound(text.size());
    size_t start = bytes_.size();
    bytes_.resize(start + size);
    if (compress(bytes_.data() + start, &size, reinterpret_cast<const Bytef*>(text.data()), text.size()) != Z_OK)
        throw Error("no memory to pack a JSON field");
    bytes_.resize(start + size);
}

}  // namespace core
