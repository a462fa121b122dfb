#pragma once
#include <string>
#include <vector>

#include "stage/base/Bytes.h"
#include "stage/base/Value.h"

namespace core {

using namespace stage;

// Reads a value in AMF3 encoding, the form of the definition tables. Objects of any class and
// dictionaries become records; arrays become lists, or records when some of their elements have names;
// dates are milliseconds since 1970, markup is text, byte arrays are Blobs.
//
// Whatever the bytes are, reading ends in a value or one Error: references lead only to what is complete,
// so that nothing contains itself, and nesting is bounded, counted through references too.
class Amf3Reader {
public:
    static constexpr int deepest = 64;
    static constexpr size_t mostValues = 8'000'000;

    static Value read(ByteView bytes);

private:
    struct Traits {
        bool dynamic = false;
        std::vector<SharedText> names;
    };
    // What a reference can lead to; the height is 0 until it is complete.
    struct Shared {
        Value value;
        int height = 0;
    };

    explicit Amf3Reader(ByteView bytes) : bytes_(bytes) {}

    ByteView take(size_t size);
    uint8_t byte() { return take(1)[0]; }
    uint32_t number29();
    double number(int size, bool isSigned);
    double real();
    // A count of things of which each takes at least so many bytes.
    size_t count(uint32_t number, size_t size) const;

    Value value();
    SharedText text();
    Value shared(uint8_t marker);
    Value referred(size_t index);
    Value contents(uint8_t marker, uint32_t header);
    Value array(uint32_t size);
    Value object(uint32_t header);
    Value dictionary(uint32_t size);
    Value numbers(uint32_t size, uint8_t marker);
    void items(List& list, size_t size);
    void members(Record& record);
    const Traits& traits(uint32_t header);

    ByteView bytes_;
    size_t position_ = 0, values_ = 0;
    int depth_ = 0, tallest_ = 0;  // how deep the reader is, and the highest of what it has read there
    std::vector<SharedText> texts_;
    std::vector<Shared> shared_;
    std::vector<Traits> traits_;
};

}  // namespace core
