#pragma once
#include <deque>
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
    static constexpr size_t mostValues = 1'000'000;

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
    uint32_t whole();
    double real();
    // To be asked before so many values are read that take at least so many bytes each.
    size_t count(size_t size, size_t bytesEach);
    SharedText text();

    Value value();
    Value referred(size_t index);
    // What can be referred to, by its marker and the rest of its header, which is the size for most.
    Value contents(uint8_t marker, uint32_t size);
    Value array(uint32_t size);
    Value object(uint32_t header);
    Value dictionary(uint32_t size);
    Value vector(uint8_t marker, uint32_t size);
    void fill(List& list, uint32_t size);
    // Names with their values, from this name up to an empty one.
    void readMembers(Record& record, SharedText name);
    const Traits& traitsOf(uint32_t header);

    ByteView bytes_;
    size_t position_ = 0, values_ = 0;
    int depth_ = 0, tallest_ = 0;  // how deep the reader is, and the highest of what it has read there
    std::vector<SharedText> texts_;
    std::vector<Shared> shared_;
    std::deque<Traits> traits_;
};

}  // namespace core
