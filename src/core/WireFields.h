#pragma once
#include <span>

#include "core/Packet.h"

namespace core {

// A field of a binary message and the key under which its value is kept.
struct WireField {
    enum Kind : uint8_t { uint8, int8, uint16, int32, uint32, str, lstr, long64 };
    SharedText key;
    Kind kind;

    WireField(std::string_view name, Kind kind) : key(name), kind(kind) {}
};

Value readField(Packet& packet, WireField::Kind kind);
// Reads the fields in their order into the record.
void readFields(Packet& packet, Record& record, std::span<const WireField> fields);
// Reads records of these fields to the end of the body.
Ref<List> readRecords(Packet& packet, std::span<const WireField> fields);

}  // namespace core
