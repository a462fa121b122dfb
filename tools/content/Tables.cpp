/*
 * Turns YAML text into values and values into compressed AMF3. readYaml() walks the parsed nodes
 * and decides for each bare scalar whether it is a truth value, a number or text; writeTables()
 * sends a record through Amf3Writer and deflated(). The writer numbers texts in the order of
 * writing, so each output needs a writer of its own.
 */
#include "content/Tables.h"

#include <yaml-cpp/yaml.h>
#include <zlib.h>

#include <bit>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>

#include "content/Output.h"

namespace content {

using namespace stage;

Bytes deflated(ByteView bytes) {
    // With this much room the result fits, so what can still fail is memory.
    uLongf size = compressBound(bytes.size());
    Bytes packed(size);
    if (compress2(packed.data(), &size, bytes.data(), bytes.size(), Z_BEST_COMPRESSION) != Z_OK)
        throw Error("out of memory");
    packed.resize(size);
    return packed;
}

namespace {

// "007" is text: an id, most likely.
std::optional<double> numberIn(std::string_view text) {
    std::string_view digits = text.substr(text.starts_with('-') ? 1 : 0);
    // from_chars() also takes "inf", "nan" and ".5"; asking for a digit first leaves these as
    // text.
    bool startsWell = !digits.empty() && digits[0] >= '0' && digits[0] <= '9';
    bool padded = digits.size() > 1 && digits[0] == '0' && digits[1] != '.';
    double number = 0;
    auto [end, failure] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be used up: "12px" stays text, and so does a number too large for a
    // double.
    if (!startsWell || padded || failure != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

Value scalar(const YAML::Node& node) {
    const std::string& text = node.Scalar();
    if (node.Tag() == "!") return text;  // in quotation marks
    if (text == "true" || text == "false") return text == "true";
    if (std::optional<double> number = numberIn(text)) return *number;
    return text;
}

Value convert(const YAML::Node& node) {
    if (node.IsNull()) return {};
    if (node.IsScalar()) return scalar(node);
    if (node.IsSequence()) {
        Ref<List> list = make<List>();
        for (const YAML::Node& item : node) list->add(convert(item));
        return list;
    }
    Ref<Record> record = make<Record>();
    for (const auto& entry : node) {
        const std::string& key = entry.first.Scalar();
        // In AMF3 an empty name ends a record, so the fields after it would be lost.
        if (key.empty()) throw YAML::Exception(entry.first.Mark(), "a name is empty");
        if (record->has(key)) throw YAML::Exception(entry.first.Mark(), key + " is there twice");
        record->set(key, convert(entry.second));
    }
    return record;
}

class Amf3Writer {
public:
    void value(const Value& value) {
        switch (value.type()) {
            case Value::Type::nothing:
                return out_.number(0x01, 1);
            case Value::Type::boolean:
                return out_.number(value.truthy() ? 0x03 : 0x02, 1);
            case Value::Type::number:
                return number(value.num());
            case Value::Type::text:
                out_.number(0x06, 1);
                return text(value.view());
            case Value::Type::list:
                return list(*value.list());
            case Value::Type::record:
                return record(*value.record());
            case Value::Type::object:
                throw Error("tables hold texts, numbers, lists and records only");
        }
    }
    Bytes take() { return std::move(out_.bytes); }

private:
    // Each byte holds seven bits, the highest first, and 0x80 says that more follow: 300 becomes
    // 0x82 0x2C. A fourth byte holds eight bits, which makes 29.
    void number29(uint32_t number) {
        if (number >= 1u << 29) throw Error("the tables are too large");
        if (number >= 1 << 21) {
            out_.number(0x80 | number >> 22, 1);
            out_.number(0x80 | (number >> 15 & 0x7F), 1);
            out_.number(0x80 | (number >> 8 & 0x7F), 1);
            return out_.number(number & 0xFF, 1);
        }
        for (int shift : {14, 7})
            if (number >> shift) out_.number(0x80 | (number >> shift & 0x7F), 1);
        out_.number(number & 0x7F, 1);
    }

    void number(double number) {
        // Whole numbers from -2^28 to 2^28 - 1 fit into 29 bits with their sign. Negative zero
        // would lose its sign there, so it goes out as a double, as do NaN and infinity.
        constexpr double limit = 1 << 28;
        if (number == std::trunc(number) && number >= -limit && number < limit &&
            !(number == 0 && std::signbit(number))) {
            out_.number(0x04, 1);
            // The mask keeps the lower 29 bits of the two's complement: -1 becomes 0x1FFFFFFF.
            return number29(static_cast<uint32_t>(static_cast<int32_t>(number)) & 0x1FFFFFFF);
        }
        out_.number(0x05, 1);
        out_.number(std::bit_cast<uint64_t>(number), 8);
    }

    // Texts that were written before are referred to.
    void text(std::string_view text) {
        // The empty text must not take a place in texts_, or later references would be off by one.
        if (text.empty()) return number29(1);
        auto [known, isNew] = texts_.emplace(text, static_cast<uint32_t>(texts_.size()));
        // The lowest bit tells a length from a reference: "map" as the first text gives 3 << 1 | 1
        // = 7 and its letters, the second time 0 << 1 = 0.
        if (!isNew) return number29(known->second << 1);
        number29(static_cast<uint32_t>(text.size()) << 1 | 1);
        out_.append(text);
    }

    void list(const List& list) {
        out_.number(0x09, 1);
        number29(static_cast<uint32_t>(list.size()) << 1 | 1);
        text("");
        for (const Value& item : list) value(item);
    }

    void record(const Record& record) {
        out_.number(0x0A, 1);
        if (classWritten_) {
            number29(0x01);
        } else {
            number29(0x0B);
            text("");
        }
        // Set before the entries, because a record within the first one already has to refer to
        // the class.
        classWritten_ = true;
        for (const Record::Entry& entry : record) {
            text(entry.key.view());
            value(entry.value);
        }
        text("");
    }

    Output out_;
    std::map<std::string, uint32_t, std::less<>> texts_;
    bool classWritten_ = false;  // all records are of the one class without fields of its own
};

}  // namespace

Value readYaml(const std::string& text) {
    try {
        return convert(YAML::Load(text));
    } catch (const YAML::Exception& error) {
        throw Error(error.what());
    }
}

Bytes writeAmf3(const Value& value) {
    Amf3Writer writer;
    writer.value(value);
    return writer.take();
}

Bytes writeTables(const Value& tables) {
    if (!tables.record()) throw Error("the tables have no names");
    return deflated(writeAmf3(tables));
}

}  // namespace content
