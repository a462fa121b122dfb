/*
 * Decodes one value by recursive descent. value reads a marker byte, returns simple values
 * directly and passes the others to contents, whose helpers call value again for their elements.
 * Texts, objects and classes read in place go into three tables that later references index, so
 * entries must be added in the order of the encoding. take checks the bytes left, count checks
 * announced sizes, and depth_ with tallest_ bounds the nesting.
 */
#include "core/Amf3Reader.h"

#include <algorithm>
#include <bit>

#include "stage/base/Error.h"
#include "stage/base/Utf.h"

namespace core {

namespace {

// A name's position is its marker byte, from 0 to 17, and value rejects all above
// dictionaryMarker, so the order must stay.
enum Marker : uint8_t {
    undefinedMarker,
    nullMarker,
    falseMarker,
    trueMarker,
    integerMarker,
    doubleMarker,
    stringMarker,
    xmlDocumentMarker,
    dateMarker,
    arrayMarker,
    objectMarker,
    xmlMarker,
    byteArrayMarker,
    intVectorMarker,
    uintVectorMarker,
    doubleVectorMarker,
    objectVectorMarker,
    dictionaryMarker
};

}  // namespace

Value Amf3Reader::read(ByteView bytes) { return Amf3Reader(bytes).value(); }

ByteView Amf3Reader::take(size_t size) {
    // Compares with what is left, because position_ + size could overflow for a huge size.
    if (size > bytes_.size() - position_) throw Error("the AMF3 data ends too early");
    position_ += size;
    return bytes_.subspan(position_ - size, size);
}

// Seven bits a byte, as long as the highest bit says that more follow; the fourth byte has eight.
uint32_t Amf3Reader::number29() {
    uint32_t number = 0;
    for (int i = 0; i < 3; ++i) {
        uint8_t next = byte();
        number = number << 7 | (next & 0x7F);
        if (next < 0x80) return number;
    }
    return number << 8 | byte();
}

uint32_t Amf3Reader::whole() {
    uint32_t number = 0;
    for (uint8_t next : take(4)) number = number << 8 | next;
    return number;
}

double Amf3Reader::real() {
    // Needs its own statement, since C++ leaves open which of two calls in one expression runs
    // first.
    uint64_t high = whole();
    return std::bit_cast<double>(high << 32 | whole());
}

size_t Amf3Reader::count(size_t size, size_t bytesEach) {
    // Divides, as size * bytesEach might overflow. With 20 bytes left and 8 for each, 2 pass and 3
    // throw, before the caller reserves memory.
    if (size > (bytes_.size() - position_) / bytesEach) throw Error("the AMF3 data ends too early");
    values_ += size;
    if (values_ > mostValues) throw Error("the AMF3 data holds too much");
    return size;
}

SharedText Amf3Reader::text() {
    uint32_t header = number29();
    // The lowest bit tells a reference from a text in place: 6 means entry 3 of the table, 7 means
    // that three bytes follow.
    if (!(header & 1)) {
        if (header >> 1 >= texts_.size()) throw Error("the AMF3 data refers to a text that it lacks");
        return texts_[header >> 1];
    }
    // An empty text takes no place in the table; adding it would shift the index of later ones.
    if (header == 1) return SharedText(std::string_view());
    return texts_.emplace_back(utf::clean(textOf(take(header >> 1))));
}

Value Amf3Reader::value() {
    uint8_t marker = byte();
    switch (marker) {
        case undefinedMarker:
        case nullMarker:
            return {};
        case falseMarker:
            return false;
        case trueMarker:
            return true;
        case integerMarker:
            // Carries the sign from bit 28 to bit 31 and back: 0x1FFFFFFF becomes 0xFFFFFFF8 and
            // then -1.
            return static_cast<int32_t>(number29() << 3) >> 3;
        case doubleMarker:
            return real();
        case stringMarker:
            return text();
        default:
            break;
    }
    if (marker > dictionaryMarker) throw Error("the AMF3 data has a value of no known kind");

    uint32_t header = number29();
    if (!(header & 1)) return referred(header >> 1);
    if (++depth_ > deepest) throw Error("the AMF3 data nests too deeply");
    size_t index = shared_.size();
    // The place is taken before the contents are read, since objects inside get the later indexes.
    // Until then its height of 0 makes referred throw.
    shared_.emplace_back();
    // tallest_ starts again for the contents and is merged with the earlier height afterwards.
    // When an array holds one empty array, the inner gets height 1 and the outer 2.
    int besides = std::exchange(tallest_, 0);
    Value result = contents(marker, header >> 1);
    shared_[index] = {result, tallest_ + 1};
    tallest_ = std::max(besides, tallest_ + 1);
    --depth_;
    return result;
}

Value Amf3Reader::referred(size_t index) {
    if (index >= shared_.size()) throw Error("the AMF3 data refers to an object that it lacks");
    const Shared& shared = shared_[index];
    if (shared.height == 0) throw Error("the AMF3 data has an object that contains itself");
    // A reference counts as if the object stood here in full: at depth_ 60, a height of 4 passes
    // and 5 throws.
    if (depth_ + shared.height > deepest) throw Error("the AMF3 data nests too deeply");
    tallest_ = std::max(tallest_, shared.height);
    return shared.value;
}

Value Amf3Reader::contents(uint8_t marker, uint32_t size) {
    switch (marker) {
        case xmlDocumentMarker:
        case xmlMarker:
            return utf::clean(textOf(take(size)));
        case dateMarker:
            return real();
        case arrayMarker:
            return array(size);
        case objectMarker:
            return object(size);
        case byteArrayMarker: {
            ByteView bytes = take(size);
            return make<Blob>(Bytes(bytes.begin(), bytes.end()));
        }
        case dictionaryMarker:
            return dictionary(size);
        default:
            return vector(marker, size);
    }
}

// Named elements come first, up to an empty name.
Value Amf3Reader::array(uint32_t size) {
    SharedText name = text();
    if (name.view().empty()) {
        Ref<List> list = make<List>();
        fill(*list.get(), size);
        return list;
    }
    Ref<Record> record = make<Record>();
    readMembers(*record.get(), name);
    count(size, 1);
    for (uint32_t i = 0; i < size; ++i) record->set(std::to_string(i), value());
    return record;
}

void Amf3Reader::fill(List& list, uint32_t size) {
    list.items.reserve(count(size, 1));
    while (size-- > 0) list.add(value());
}

void Amf3Reader::readMembers(Record& record, SharedText name) {
    for (; !name.view().empty(); name = text()) {
        count(1, 1);
        record.set(name, value());
    }
}

Value Amf3Reader::object(uint32_t header) {
    // This reference stays valid while nested objects add classes, because a deque keeps its
    // elements in place when it grows at the end; a vector may move them.
    const Traits& traits = traitsOf(header);
    Ref<Record> record = make<Record>();
    count(traits.names.size(), 1);
    for (const SharedText& name : traits.names) record->set(name, value());
    if (traits.dynamic) readMembers(*record.get(), text());
    return record;
}

const Amf3Reader::Traits& Amf3Reader::traitsOf(uint32_t header) {
    // value has already shifted off the object's own reference bit. A header of 13, binary 1101,
    // then means a class in place, dynamic, with one name.
    if (!(header & 1)) {
        if (header >> 1 >= traits_.size()) throw Error("the AMF3 data refers to a class that it lacks");
        return traits_[header >> 1];
    }
    SharedText name = text();
    if (header & 2)
        throw Error("the AMF3 data has an object of the class " + std::string(name.view()) +
                    ", which only that class can read");
    Traits traits;
    traits.dynamic = header & 4;
    for (size_t left = count(header >> 3, 1); left > 0; --left) traits.names.push_back(text());
    return traits_.emplace_back(std::move(traits));
}

Value Amf3Reader::dictionary(uint32_t size) {
    byte();  // whether its keys are held weakly
    Ref<Record> record = make<Record>();
    // Two bytes for each entry, as a key and its value take at least a marker each.
    count(size, 2);
    while (size-- > 0) {
        Value key = value();
        if (!key.isText() && !key.isNumber()) throw Error("the AMF3 data has a key that is no text");
        record->set(key.str(), value());
    }
    return record;
}

Value Amf3Reader::vector(uint8_t marker, uint32_t size) {
    byte();  // whether its length is fixed
    Ref<List> list = make<List>();
    if (marker == objectVectorMarker) {
        text();  // the class of its elements
        fill(*list.get(), size);
        return list;
    }
    list->items.reserve(count(size, marker == doubleVectorMarker ? 8 : 4));
    while (size-- > 0) {
        if (marker == doubleVectorMarker)
            list->add(real());
        else if (marker == intVectorMarker)
            list->add(static_cast<int32_t>(whole()));
        else
            list->add(whole());
    }
    return list;
}

}  // namespace core
