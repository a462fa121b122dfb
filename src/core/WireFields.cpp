/*
 * Decodes binary messages from tables of fields: readRecords() repeats readFields() over the body,
 * and that calls readField() for each entry. The packet's read position is the shared state, so
 * the table must match the order and kinds on the wire.
 */
#include "core/WireFields.h"

namespace core {

Value readField(Packet& packet, WireField::Kind kind) {
    switch (kind) {
        case WireField::uint8:
            return packet.readUnsignedByte();
        case WireField::int8:
            return packet.readByte();
        case WireField::uint16:
            return packet.readUnsignedShort();
        case WireField::int32:
            return packet.readInt();
        case WireField::uint32:
            return packet.readUnsignedInt();
        case WireField::str:
            return packet.readString();
        case WireField::lstr:
            return packet.readLongString();
        case WireField::long64:
            return packet.readLong();
    }
    // Reached only by a value outside the enum; nothing is read for it.
    return {};
}

void readFields(Packet& packet, Record& record, std::span<const WireField> fields) {
    for (const WireField& field : fields) record.set(field.key, readField(packet, field.kind));
}

Ref<List> readRecords(Packet& packet, std::span<const WireField> fields) {
    auto records = make<List>();
    // The table needs at least one field, as only reading brings the loop to its end. A single
    // int32 field turns 12 bytes into three records.
    while (packet.bytesAvailable() > 0) {
        auto record = make<Record>();
        readFields(packet, *record, fields);
        records->add(record);
    }
    return records;
}

}  // namespace core
