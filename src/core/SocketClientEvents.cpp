/*
 * Turns packet bodies into records, lists or single values and publishes them under the current
 * message name. Where a layout is fixed, a static table lists keys and wire types and read fills a
 * record from it; repeated entries go through readRecords with a second table. Bodies with
 * optional or open-ended parts are read by hand. Such layouts carry no field names, so the order
 * of table rows and read calls is the format itself. Chat takes another way out: it goes to
 * ChatPort instead of being published.
 */
#include "core/SocketClient.h"
#include "core/WireFields.h"
#include "core/ports/ChatPort.h"

// The binary messages about entry, chat, the bag, quests and activities. Each becomes an event, sent once
// the whole body was read.
namespace core {

using W = WireField;

namespace {

// The array size is deduced, so a table can gain a row without a count to keep in step. Rows must
// stand in wire order, as each read moves the packet forward.
template <size_t n>
Ref<Record> read(Packet& packet, const W (&fields)[n]) {
    auto record = make<Record>();
    readFields(packet, *record, fields);
    return record;
}

// A count of zero or below gives an empty list.
Ref<List> readTexts(Packet& packet, int count) {
    auto texts = make<List>();
    while (count-- > 0) texts->add(packet.readString());
    return texts;
}

// Takes all that is left, so it has to be the last read of a body.
Ref<List> readRemainingTexts(Packet& packet) {
    auto texts = make<List>();
    while (packet.bytesAvailable() > 0) texts->add(packet.readString());
    return texts;
}

// Keys count from 1: three texts become iid1, iid2 and iid3. It runs to the end of the packet, so
// fixed fields must be read before it.
void readNumberedItems(Packet& packet, Record& record) {
    for (int number = 1; packet.bytesAvailable() > 0; ++number)
        record.set("iid" + std::to_string(number), packet.readString());
}

// The id of a piece of equipment holds "@"; its count carries quality and star level instead.
void splitEquipment(const List& items) {
    // Entries are changed in place, so this has to run before the list is published. Each item
    // must be a record, as those from readRecords are.
    for (const Value& item : items) {
        Record& entry = *item.record();
        // Ordinary items keep the count they were sent with.
        if (entry.get("rid").view().find('@') == std::string_view::npos) continue;
        // A count of 1283 is 0x503: the low byte gives pz 3, the next byte gives xj 5, and count
        // becomes 1. Higher bits are dropped.
        int32_t packed = entry.integer("count");
        entry.set("pz", packed & 0xFF);
        entry.set("xj", packed >> 8 & 0xFF);
        entry.set("count", 1);
    }
}

}  // namespace

void SocketClient::f_ACMD_ENTER_QUEUE_INFO() {
    static const W fields[] = {{"no", W::int32}, {"time", W::int32}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_GET_RANDOM_NAME() {
    auto names = make<Record>();
    // 0 brings both names, the boy's first; 1 brings only the boy's and 2 only the girl's. Any
    // other value publishes an empty record.
    int which = response->readByte();
    if (which == 0 || which == 1) names->set("boy", response->readString());
    if (which == 0 || which == 2) names->set("girl", response->readString());
    publish(names);
}

void SocketClient::f_ACMD_CHAT_MSG() {
    static const W from[] = {{"type", W::uint8}, {"from_id", W::str}, {"from_name", W::str}};
    static const W to[] = {{"to_id", W::str}, {"to_name", W::str}};
    constexpr int privateLine = 0;
    auto message = read(*response, from);
    // Only type 0 carries a recipient, and it stands before the text. Reading it for other types
    // would take the message text for to_id.
    if (message->integer("type") == privateLine) readFields(*response, *message, to);
    message->set("msg", response->readString());
    // Without a trace, notifyData writes no log line for chat.
    traceMsg.reset();
    handOn(curCmdName, [&] { ChatPort::inst().addChatMsg(message); });
}

void SocketClient::f_ACMD_ALERT() {
    constexpr int longAlert = 2;
    auto alert = make<Record>();
    // The type decides which string form follows, so it has to be read before the text.
    int type = response->readUnsignedByte();
    alert->set("type", type);
    alert->set("msg", type == longAlert ? response->readLongString() : response->readString());
    publish(alert);
}

void SocketClient::f_ACMD_TIMER_ALERT() {
    static const W fields[] = {{"cap", W::str}, {"rt", W::int32}, {"clear", W::uint8}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_SYS_STATUS() {
    static const W fields[] = {{"type", W::int8}, {"value", W::int32}};
    publish(read(*response, fields));
}

// Listeners get the bare signed number, not a record.
void SocketClient::f_ACMD_SHOW_WINDOW() { publish(response->readByte()); }

void SocketClient::f_ACMD_SHOW_EFFECT() {
    static const W fields[] = {{"type", W::int8}, {"ttp", W::int8}, {"target", W::str}, {"exv", W::long64}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_CJ_NOTIFY() {
    static const W fields[] = {{"id", W::str}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_NOTIFY_INVITE_CLAN() {
    static const W fields[] = {{"cid", W::str}, {"msg", W::str}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_MY_ITEMS() {
    static const W page[] = {{"money", W::long64}, {"max_bur", W::uint16}, {"bur", W::uint16},
                             {"type", W::str},     {"sub_type", W::str},   {"total", W::uint16}};
    static const W entry[] = {{"rid", W::str}, {"count", W::int32}, {"icon", W::str}};
    auto bag = read(*response, page);
    Ref<List> items = readRecords(*response, entry);
    splitEquipment(*items);
    bag->set("items", items);
    publish(bag);
}

void SocketClient::f_ACMD_LIST_USER_ITEMS() {
    static const W page[] = {{"uid", W::str}, {"type", W::str}, {"sub_type", W::str}, {"total", W::uint16}};
    static const W entry[] = {{"rid", W::str}, {"count", W::int32}, {"price", W::int32}};
    auto stall = read(*response, page);
    Ref<List> items = readRecords(*response, entry);
    splitEquipment(*items);
    stall->set("items", items);
    publish(stall);
}

void SocketClient::f_ACMD_USE_ITEM() {
    static const W fields[] = {{"type", W::uint8}, {"target", W::str}, {"rid", W::str}, {"count", W::int32}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_OBTAIN_ITEM() {
    static const W fields[] = {{"iid", W::str}, {"count", W::int32}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_CHANGE_EQUIPS() {
    static const W fields[] = {{"target", W::uint16}, {"op", W::int8}, {"rid", W::str}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_NOTIFY_BETTER_EQUIP() { publish(response->readString()); }

void SocketClient::f_ACMD_QUERY_ITEM_COUNT() {
    // A flat list with two slots for each entry, text then number: counted from 0, entry k starts
    // at index 2k.
    auto counts = make<List>();
    while (response->bytesAvailable() > 0) {
        counts->add(response->readString());
        counts->add(response->readInt());
    }
    publish(counts);
}

void SocketClient::f_ACMD_GET_MALL_ITEMS() {
    static const W fields[] = {{"type", W::uint8}};
    auto tab = read(*response, fields);
    tab->set("items", readRemainingTexts(*response));
    publish(tab);
}

void SocketClient::f_ACMD_QUERY_ATTR() {
    static const W fields[] = {{"type", W::int8}, {"amount", W::long64}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_TASK_STATUS() {
    static const W entry[] = {{"rid", W::str}, {"task", W::uint8}};
    // The list itself is the event's value, with no record around it.
    publish(readRecords(*response, entry));
}

void SocketClient::f_ACMD_FINISH_TASK() {
    // cmt is read as lstr here but as str in f_ACMD_FB_QUERY; the two wire types are not
    // interchangeable.
    static const W fields[] = {{"type", W::int8}, {"tid", W::str}, {"name", W::str}, {"cmt", W::lstr}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_UPGRADE() { publish(response->readJSON()); }

void SocketClient::f_ACMD_SKILL_UPGRADE() {
    static const W fields[] = {{"kid", W::str}, {"lvl", W::int32}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_UPDATE_PSN() {
    auto settings = make<Record>();
    settings->set("type", response->readByte());
    while (response->bytesAvailable() > 0) {
        // Read in a statement of its own, because the order in which one call evaluates its
        // arguments is not fixed and the value could be read before the key.
        std::string key = response->readString();
        settings->set(key, response->readString());
    }
    publish(settings);
}

void SocketClient::f_ACMD_FB_QUERY() {
    static const W fields[] = {{"name", W::str}, {"cmt", W::str}, {"uid", W::str}, {"una", W::str}};
    static const W member[] = {{"uid", W::str}, {"una", W::str}};
    auto query = read(*response, fields);
    // The entries use uid and una like the outer record, but sit one level down, so the keys do
    // not collide.
    query->set("mbs", readRecords(*response, member));
    publish(query);
}

void SocketClient::f_ACMD_FB_CONFIRM() {
    static const W fields[] = {{"uid", W::str}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_XYLP_INFO() {
    static const W fields[] = {{"rst", W::int8}};
    auto board = read(*response, fields);
    readNumberedItems(*response, *board);
    publish(board);
}

void SocketClient::f_ACMD_XYLP_TURN() {
    static const W fields[] = {{"ind", W::int8}, {"rst", W::int8}};
    publish(read(*response, fields));
}

void SocketClient::f_ACMD_SIGN_PRIZE() {
    static const W fields[] = {{"ind", W::int8}, {"rst1", W::int8}, {"rst2", W::int8}};
    auto board = read(*response, fields);
    readNumberedItems(*response, *board);
    publish(board);
}

void SocketClient::f_ACMD_LQC_OVER() {
    auto result = make<Record>();
    // Each list has its own count byte in front, read before readTexts starts. Separate statements
    // keep ks ahead of fs on the wire.
    result->set("ks", readTexts(*response, response->readByte()));
    result->set("fs", readTexts(*response, response->readByte()));
    publish(result);
}

void SocketClient::f_ACMD_DJMS_INFO() {
    static const W fields[] = {{"rt", W::int32}, {"eid", W::str}, {"nid", W::str}};
    // count is a single signed byte here, while bag entries send an int32.
    static const W entry[] = {{"id", W::str}, {"count", W::int8}};
    auto info = read(*response, fields);
    info->set("rbs", readRecords(*response, entry));
    publish(info);
}

void SocketClient::f_ACMD_MAKE_SIGN_PROCS() {
    static const W entry[] = {{"pid", W::int32}, {"rt", W::int32}, {"iid", W::str}};
    auto info = make<Record>();
    // Wrapped in a record under ps, unlike f_ACMD_TASK_STATUS, which publishes its list directly.
    info->set("ps", readRecords(*response, entry));
    publish(info);
}

// No body is read; the arrival is the whole message, and listeners get an empty record.
void SocketClient::f_ACMD_ENTER_ARENA_CONFIRM() { publish(make<Record>()); }

void SocketClient::f_ACMD_91_JIJIN_SHOUYU() {
    static const W fields[] = {{"ruleId", W::int32}, {"operate", W::str}};
    publish(read(*response, fields));
}

}  // namespace core
