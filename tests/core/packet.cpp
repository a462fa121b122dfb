/*
 * Pins down the byte layout of packets and its bounds, by comparing what is written with hex text
 * and by reading bytes prepared by hand. Numbers run from the high byte to the low, a string
 * follows its length, and JSON follows a flag that tells whether it is packed. Writing and reading
 * share one buffer, so a packet can read back what it has just written.
 */
#include <gtest/gtest.h>

#include "core/Packet.h"
#include "support/describe.h"

using namespace core;
using test::bytes;
using test::hex;

TEST(Packets, WriteTheFieldsOfTheProtocol) {
    auto written = [](auto write) {
        Packet packet;
        write(packet);
        return hex(packet.bytes());
    };
    EXPECT_EQ(written([](Packet& p) { p.writeLong(-1); }), "FF FF FF FF FF FF FF FF");
    EXPECT_EQ(written([](Packet& p) { p.writeLong(4294967296.0); }), "00 00 00 01 00 00 00 00");
    EXPECT_EQ(written([](Packet& p) { p.writeString(""); }), "00");
    EXPECT_EQ(written([](Packet& p) { p.writeString("中a"); }), "04 E4 B8 AD 61");
    EXPECT_EQ(written([](Packet& p) { p.writeJSON("a/b"); }), "00 22 61 2F 62 22");

    // 86 characters of three bytes do not fit 255 bytes; 85 do, none is torn.
    std::string text;
    for (int i = 0; i < 86; ++i) text += "中";
    Packet packet;
    packet.writeString(text);
    EXPECT_EQ(packet.readString(), text.substr(3));
}

TEST(Packets, PackJsonAboveFiveHundredBytes) {
    Packet plain, packed;
    // 498 characters and two marks make 500 bytes, kept plain behind the flag 0, so 501 in all.
    // One character more is packed.
    plain.writeJSON(std::string(498, 'x'));  // and two quotation marks
    packed.writeJSON(std::string(499, 'x'));
    EXPECT_EQ(plain.bytes()[0], 0);
    EXPECT_EQ(plain.bytes().size(), 501u);
    EXPECT_EQ(packed.bytes()[0], 1);
    EXPECT_LT(packed.bytes().size(), 100u);
    EXPECT_EQ(packed.readJSON().str(), std::string(499, 'x'));
}

TEST(Packets, ReadNothingBeyondTheirEnd) {
    Packet packet;
    packet.assign(bytes("FFFFFFFF FFFFFFFF 05 'ab'"));
    EXPECT_EQ(packet.readLong(), -1);
    // The length 5 promises more than the two bytes left, so reading must throw instead of
    // returning a shorter string.
    EXPECT_THROW(packet.readString(), Error);
    packet.assign(bytes("8001 'ab'"));
    EXPECT_THROW(packet.readLongString(), Error);
    packet.assign({});
    EXPECT_THROW(packet.readByte(), Error);
}

TEST(Packets, BoundWhatTheyUnpack) {
    // 64 MB of blanks, packed into some 64 KB.
    Packet packet;
    packet.writeJSON(std::string(Packet::jsonLimit * 4, ' '));
    EXPECT_LT(packet.bytes().size(), 200000u);
    // The limit counts unpacked bytes, so a small packet is no excuse; writing it raised nothing.
    EXPECT_THROW(packet.readJSON(), Error);
}
