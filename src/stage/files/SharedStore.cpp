/*
 * Saves a record of values as one checksummed binary file and reads it back. When a store is made,
 * onMade takes the record that a living store of the same path already has, or else loads the
 * file. Changes stay in memory until flush, which has Writer lay out the whole record and replaces
 * the file. Reader takes the same layout apart, so the two have to change together.
 */
#include "stage/files/SharedStore.h"

#include <zlib.h>

#include <bit>
#include <cstring>
#include <map>

#include "stage/files/Files.h"
#include "stage/files/Percent.h"

namespace stage {

namespace {

// The file: "VST1", the CRC-32 of the rest, then one value. A value is its type as a byte and, for
// a boolean, a byte; a number, 8 bytes; a text, its length and bytes; a list, its size and values; a
// record, its size and pairs of text and value. Numbers and lengths (32 bits) are little-endian.
constexpr std::string_view mark = "VST1";
// Four bytes of mark and four of checksum.
constexpr size_t headSize = 8;
// Writer and Reader share this limit, so what could be stored can also be read. It also ends the
// recursion for a list that contains itself.
constexpr int deepest = 64;

// Appends to `bytes`. If a value cannot be stored it throws halfway, and flush then has not
// touched the file yet.
class Writer {
public:
    Bytes bytes;

    template <class T>
    void number(T value) {
        // Lowest byte first whatever the machine's own order: 258 as 32 bits becomes 2, 1, 0, 0.
        for (size_t i = 0; i < sizeof value; ++i) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
    }
    void text(std::string_view text) {
        number(static_cast<uint32_t>(text.size()));
        bytes.insert(bytes.end(), text.begin(), text.end());
    }
    void value(const Value& value, int depth = 0) {
        if (depth > deepest) throw Error("a value is nested too deep to be stored");
        // The enum's own number goes into the file, so giving the types of Value other numbers
        // would make existing files unreadable.
        bytes.push_back(static_cast<uint8_t>(value.type()));
        switch (value.type()) {
            case Value::Type::nothing:
                break;
            case Value::Type::boolean:
                bytes.push_back(value.truthy());
                break;
            case Value::Type::number:
                // The bits are stored as they are, so every double, NaN and -0 included, comes
                // back unchanged.
                number(std::bit_cast<uint64_t>(value.num()));
                break;
            case Value::Type::text:
                text(value.view());
                break;
            case Value::Type::list:
                number(static_cast<uint32_t>(value.list()->size()));
                for (const Value& item : *value.list()) this->value(item, depth + 1);
                break;
            case Value::Type::record:
                number(static_cast<uint32_t>(value.record()->size()));
                for (const auto& [key, item] : *value.record()) {
                    text(key.view());
                    this->value(item, depth + 1);
                }
                break;
            case Value::Type::object:
                throw Error("an object cannot be stored");
        }
    }
};

// Eats its input from the front, with take as the one place that checks the length. Texts are
// views into the input, which must live as long as they are used.
class Reader {
public:
    explicit Reader(ByteView bytes) : rest_(bytes) {}

    template <class T>
    T number() {
        T value = 0;
        ByteView part = take(sizeof value);
        // Widened to T before the shift, since a byte promoted to int could not be shifted by up
        // to 56 bits.
        for (size_t i = 0; i < sizeof value; ++i) value |= static_cast<T>(T(part[i]) << (8 * i));
        return value;
    }
    std::string_view text() { return textOf(take(number<uint32_t>())); }
    Value value(int depth = 0) {
        if (depth > deepest) throw Error("nested too deep");
        switch (static_cast<Value::Type>(number<uint8_t>())) {
            case Value::Type::nothing:
                return {};
            case Value::Type::boolean:
                return number<uint8_t>() != 0;
            case Value::Type::number:
                return std::bit_cast<double>(number<uint64_t>());
            case Value::Type::text:
                return text();
            case Value::Type::list: {
                auto list = make<List>();
                // Nothing is reserved for the stated size. Each value takes at least one byte, so
                // a size larger than the data ends in the "cut off" Error.
                for (auto left = number<uint32_t>(); left > 0; --left) list->add(value(depth + 1));
                return list;
            }
            case Value::Type::record: {
                auto record = make<Record>();
                for (auto left = number<uint32_t>(); left > 0; --left) {
                    // Read in a statement of its own: as two arguments of one call, key and value
                    // could be read in either order.
                    std::string_view key = text();
                    record->set(key, value(depth + 1));
                }
                return record;
            }
            default:
                throw Error("an unknown type");
        }
    }
    bool atEnd() const { return rest_.empty(); }

private:
    ByteView take(size_t size) {
        if (size > rest_.size()) throw Error("cut off");
        ByteView part = rest_.first(size);
        rest_ = rest_.subspan(size);
        return part;
    }
    ByteView rest_;
};

uint32_t checksum(ByteView bytes) { return static_cast<uint32_t>(crc32_z(0, bytes.data(), bytes.size())); }

// Gives an empty record for whatever cannot be read. Errors of the file and those thrown by Reader
// both end in the catch.
Ref<Record> load(const std::string& path) {
    try {
        Bytes bytes = files::read(path);
        Reader head(bytes);
        // The length comes first, so that both numbers are there. They are read from left to
        // right, mark then checksum, which leaves `head` at byte 8, where the value begins.
        if (bytes.size() < headSize || head.number<uint32_t>() != Reader(bytesOf(mark)).number<uint32_t>() ||
            head.number<uint32_t>() != checksum(ByteView(bytes).subspan(headSize)))
            return make<Record>();
        Value read = head.value();
        // The outermost value must be a record, and nothing may follow it.
        if (read.record() && head.atEnd()) return read.record();
    } catch (const Error&) {
    }
    return make<Record>();
}

// Weak references, so the map does not keep a record alive after its last store. The map itself is
// never destroyed and can still be used while the program ends.
std::map<std::string, Weak<Record>>& openStores() {
    static auto& stores = *new std::map<std::string, Weak<Record>>();
    return stores;
}

}  // namespace

std::string SharedStore::path() const {
    return files::documentsFolder() + "/stores/" + percentEncode(name_) + ".store";
}

// A record found alive is shared without a look at the file, so changes that were not flushed are
// seen too. `known` refers to the map's entry, and assigning to it lets later stores find the
// loaded record.
void SharedStore::onMade() {
    Weak<Record>& known = openStores()[path()];
    data_ = known.get();
    if (data_) return;
    data_ = load(path());
    known = data_;
}

void SharedStore::flush() {
    // The body is laid out first because its checksum stands before it. A record with just "a" set
    // to true takes 1 + 4 bytes for type and size, 4 + 1 for the key and 1 + 1 for the value: 12,
    // or 20 with the head.
    Writer body, file;
    body.value(data_);
    file.bytes.assign(mark.begin(), mark.end());
    file.number(checksum(body.bytes));
    file.bytes.insert(file.bytes.end(), body.bytes.begin(), body.bytes.end());
    files::writeStore(path(), file.bytes);
}

// Emptied in place, so that other stores sharing the record see it as well. The file goes at once,
// without a flush; a later flush makes it anew.
void SharedStore::clear() {
    data_->clear();
    files::remove(path());
}

}  // namespace stage
