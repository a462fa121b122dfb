/*
 * Checks the AMF3 reader with small pieces of data written out as bytes: that good data gives the
 * expected value, and that anything else ends in an Error. The cases are written as hex with
 * quoted text between, turned into bytes, read, and compared as a short description of the value.
 * Later tests build their bytes in code to reach the limits on list size and nesting, then damage
 * and shorten a good table.
 */
#include <gtest/gtest.h>

#include "core/Amf3Reader.h"
#include "support/describe.h"

using namespace core;
using namespace stage;
using test::bytes;

namespace {

// Going through a text lets one table hold values of all kinds, and a failed comparison shows both
// in readable form.
std::string read(const std::string& written) { return test::describe(Amf3Reader::read(bytes(written))); }

// Takes int so that worked out values such as i << 1 need no cast where it is called; each is cut
// to its low 8 bits.
void append(Bytes& bytes, std::initializer_list<int> more) {
    for (int byte : more) bytes.push_back(static_cast<uint8_t>(byte));
}

}  // namespace

// A count is written shifted left by one with the lowest bit set, so 05 stands for 2 elements;
// with that bit clear the number refers to something read before. Whole numbers carry 7 bits in a
// byte, so 81 00 is 128, but a fourth byte carries all 8: C0 80 80 00 is 64 << 22, which read with
// its sign is -268435456.
TEST(Amf3, ReadsEveryKindOfValue) {
    const std::pair<const char*, const char*> cases[] = {
        {"00", "-"},
        {"01", "-"},
        {"02", "false"},
        {"03", "true"},
        {"04 00", "0"},
        {"04 7F", "127"},
        {"04 81 00", "128"},
        {"04 FF 7F", "16383"},
        {"04 81 80 00", "16384"},
        {"04 FF FF 7F", "2097151"},
        {"04 80 C0 80 00", "2097152"},
        {"04 BF FF FF FF", "268435455"},
        {"04 C0 80 80 00", "-268435456"},
        {"04 FF FF FF FF", "-1"},
        {"05 3F F8 00 00 00 00 00 00", "1.5"},
        {"05 C1 F0 00 00 00 00 00 00", "-4294967296"},
        {"06 01", "\"\""},
        {"06 07 E5 89 91", "\"剑\""},
        {"06 05 41 FF", "\"A\xEF\xBF\xBD\""},
        {"07 09 '<a/>'", "\"<a/>\""},
        {"0B 09 '<b/>'", "\"<b/>\""},
        {"08 01 42 6D 1A 94 A2 00 00 00", "1000000000000"},
        // Arrays: plain, with names only, with both.
        {"09 05 01 04 01 06 03 'x'", "[1,\"x\"]"},
        {"09 01 03 'a' 04 01 01", "{a:1}"},
        {"09 05 03 'a' 04 01 01 04 02 04 03", "{a:1,0:2,1:3}"},
        // Objects: dynamic, typed with two fields of its class, and both.
        {"0A 0B 01 05 'id' 06 05 's1' 01", "{id:\"s1\"}"},
        {"0A 23 07 'Cat' 03 'x' 03 'y' 04 01 04 02", "{x:1,y:2}"},
        {"0A 1B 07 'Cat' 03 'x' 04 01 03 'y' 04 02 01", "{x:1,y:2}"},
        // Vectors and a dictionary with a text and a number for keys.
        {"0D 05 00 FF FF FF FE 00 00 00 07", "[-2,7]"},
        {"0E 03 00 FF FF FF FE", "[4294967294]"},
        {"0F 03 01 3F F8 00 00 00 00 00 00", "[1.5]"},
        {"10 05 00 01 03 06 03 'x'", "[true,\"x\"]"},
        {"11 05 00 06 03 'a' 03 04 05 02", "{a:true,5:false}"},
        // References: to texts (empty ones do not count), to a class, to objects, markup and dates.
        {"09 09 01 06 01 06 03 'x' 06 00 06 03 'y'", "[\"\",\"x\",\"x\",\"y\"]"},
        {"09 05 01 0A 13 01 03 'x' 04 01 0A 01 04 02", "[{x:1},{x:2}]"},
        {"09 07 01 09 03 01 04 07 0B 03 'm' 09 02", "[[7],\"m\",[7]]"},
        {"09 07 01 08 01 3F F0 00 00 00 00 00 00 08 02 0B 03 'm'", "[1,1,\"m\"]"},
    };
    for (const auto& [written, expected] : cases) EXPECT_EQ(read(written), expected) << written;
    EXPECT_EQ(Amf3Reader::read(bytes("0C 05 01 FF")).as<Blob>()->bytes, (Bytes{1, 255}));
    // What is referred to is the same thing.
    Value twice = Amf3Reader::read(bytes("09 05 01 0A 0B 01 01 0A 02"));
    // The second element is 0A 02, a reference to number 1. Number 0 is the list itself, which is
    // entered before its elements are read.
    EXPECT_TRUE(twice[0].record());
    EXPECT_EQ(twice[0], twice[1]);
}

TEST(Amf3, EndsInOneErrorOnAnythingElse) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "ends too early"},
        {"04 FF FF FF", "ends too early"},
        {"05 3F F8", "ends too early"},
        {"06 07 'ab'", "ends too early"},
        {"12", "no known kind"},
        {"06 00", "refers to a text"},
        {"09 02", "refers to an object"},
        {"0A 01", "refers to a class"},
        {"09 03 01 09 00", "contains itself"},
        {"0A 07 07 'Cat' 01 02 03", "the class Cat"},
        // Counts that the data cannot hold: elements, fields of a class, numbers, bytes.
        {"09 FF FF FF FF 01", "ends too early"},
        {"0A FF FF FF F3 01", "ends too early"},
        {"0D FF FF FF FF 00 00 00 00 01", "ends too early"},
        {"0C FF FF FF FF", "ends too early"},
        {"11 03 00 0A 0B 01 01 01", "a key that is no text"},
    };
    for (const auto& [written, expected] : cases) {
        try {
            // Reading must not come back with a value. Only Error is caught, so an exception of
            // another kind fails the test as well, and the message has to name the right cause.
            Amf3Reader::read(bytes(written));
            ADD_FAILURE() << written << " was read";
        } catch (const Error& error) {
            EXPECT_NE(std::string(error.what()).find(expected), std::string::npos) << written << ": " << error.what();
        }
    }
}

TEST(Amf3, BoundsWhatATableHolds) {
    auto nulls = [](int count) {
        // For 1000000 the header is 2000001, cut into 7 bits each: 122, 9 and 1, written FA 89 01.
        // Three bytes hold up to 2097151, enough for both counts used here.
        const int header = count << 1 | 1;
        Bytes made{0x09, uint8_t(0x80 | header >> 14), uint8_t(0x80 | (header >> 7 & 0x7F)), uint8_t(header & 0x7F),
                   0x01};
        // Every null is really there as a byte, so the longer list fails because of the limit and
        // not because the data ends early.
        made.resize(made.size() + static_cast<size_t>(count), 0x01);
        return made;
    };
    EXPECT_EQ(Amf3Reader::read(nulls(1'000'000)).list()->size(), 1'000'000u);
    EXPECT_THROW(Amf3Reader::read(nulls(1'000'001)), Error);
}

TEST(Amf3, BoundsNestingAlsoThroughReferences) {
    auto nested = [](int depth) {
        Bytes made;
        // Each round opens a list with one element, and the empty list at the end is the innermost
        // one, so the depth is exactly the number given.
        for (int i = 1; i < depth; ++i) append(made, {0x09, 0x03, 0x01});
        append(made, {0x09, 0x01, 0x01});
        return made;
    };
    EXPECT_TRUE(Amf3Reader::read(nested(Amf3Reader::deepest)).list());
    EXPECT_THROW(Amf3Reader::read(nested(Amf3Reader::deepest + 1)), Error);
    // Far beyond the limit it still has to be an Error; without the bound, reading so deep could
    // use up the stack.
    EXPECT_THROW(Amf3Reader::read(nested(1'000'000)), Error);

    // A flat list in which each element holds the one before.
    auto chained = [](int length) {
        Bytes made{0x09, static_cast<uint8_t>(length << 1 | 1), 0x01, 0x09, 0x01, 0x01};
        // Element i holds a reference to list i, the element before it, as the outer list is
        // number 0. The bytes themselves nest only a little, so the depth has to be counted
        // through the references. With the outer list, a length of deepest - 1 comes exactly to
        // the limit.
        for (int i = 1; i < length; ++i) append(made, {0x09, 0x03, 0x01, 0x09, i << 1});
        return made;
    };
    EXPECT_TRUE(Amf3Reader::read(chained(Amf3Reader::deepest - 1)).list());
    EXPECT_THROW(Amf3Reader::read(chained(Amf3Reader::deepest)), Error);
}

// Every value of every byte of a good table in turn: a value or an Error, never more.
TEST(Amf3, SurvivesDamage) {
    const Bytes good = bytes(
        "0A 0B 01 09 'item' 0A 0B 01 05 'k1' 0A 23 07 'Cat' 03 'x' 03 'y' 04 01 09 05 01 "
        "0C 05 01 FF 10 03 00 01 06 04 05 'k2' 0A 01 01 01 01");
    EXPECT_TRUE(Amf3Reader::read(good)["item"]["k2"].record());
    int errors = 0;
    for (size_t i = 0; i < good.size(); ++i)
        for (int value = 0; value < 256; ++value) {
            // A fresh copy each time, so that exactly one byte differs. The 47 bytes make 12032
            // reads.
            Bytes damaged = good;
            damaged[i] = static_cast<uint8_t>(value);
            try {
                Amf3Reader::read(damaged);
            } catch (const Error&) {
                ++errors;
            }
        }
    // Many changes still give a valid value, so only a lower bound is asked for. It shows that
    // damage is really noticed.
    EXPECT_GT(errors, 1000);
    // Every shorter beginning lacks at least the last end mark, so none of them may pass as a
    // whole value, the empty one included.
    for (size_t size = 0; size < good.size(); ++size)
        EXPECT_THROW(Amf3Reader::read(ByteView(good).first(size)), Error) << size;
}
