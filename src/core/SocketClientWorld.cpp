/*
 * Decodes what appears, moves, fights, changes and disappears in the scene, and hands it to
 * MainHandlerPort as a WorldUpdate with arguments. Users, pets, mounts, NPCs and gods start with
 * the common block of readThing and then read fields of their own; removals, moves, shifts and
 * attribute changes have shared readers that take the kind of update. The arguments are
 * positional, so their order in a queue call is part of the agreement with the receiver. Trace
 * text is set along the way and logged by notifyData after the decoder returns.
 */
#include "core/SocketClient.h"
#include "core/WireFields.h"
#include "game/Logger.h"

// The stream of small binary messages that describes the scene around the player. Every decoder reads
// the whole body before it queues anything, so a message that is cut short leaves no trace.
namespace core {

using game::Cell;
using game::CellPath;
using game::Logger;
using W = WireField;

namespace {

// Keys of flag bytes hold the masked value itself.
struct Flag {
    SharedText key;
    // A mask such as 1, 2, 4 or 8, not the position of a bit.
    int bit;

    Flag(std::string_view name, int bit) : key(name), bit(bit) {}
};
template <size_t n>
void readFlags(Packet& packet, Record& thing, const Flag (&flags)[n]) {
    // Uses up one byte however many flags the table names. With air 1 and dead 2, a byte of 2 sets
    // air to 0 and dead to 2, so readers should test for non-zero rather than for 1.
    int byte = packet.readUnsignedByte();
    for (const Flag& flag : flags) thing.set(flag.key, byte & flag.bit);
}

Ref<Record> readCell(Packet& packet) {
    auto cell = make<Record>();
    static const SharedText x("x"), y("y");
    // Separate statements keep x ahead of y, as on the wire.
    cell->set(x, packet.readUnsignedShort());
    cell->set(y, packet.readUnsignedShort());
    return cell;
}

// A start cell, then two steps a byte; an x code of 3 ends the path.
Ref<CellPath> parsePoints(Packet& packet) {
    constexpr int end = 3;
    auto path = make<CellPath>();
    Cell cell;
    cell.x = packet.readUnsignedShort();
    cell.y = packet.readUnsignedShort();
    // A byte holds at most two steps, so this is the largest number of cells the path can reach,
    // and the list never has to grow.
    path->cells.reserve(1 + packet.bytesAvailable() * 2);
    path->cells.push_back(cell);
    // Codes 0 and 1 are the change itself; 2 stands for one cell back.
    auto change = [](int code) { return code == 2 ? -1 : code; };
    while (packet.bytesAvailable() > 0) {
        int steps = packet.readUnsignedByte();
        // The lower half byte is the earlier step, with x in its low two bits and y in the next
        // two. From 10,20 the byte 0x61 first gives x code 1 and y code 0, so 11,20; its upper
        // half gives x code 2 and y code 1, so 10,21.
        for (int i = 0; i < 2; ++i, steps >>= 4) {
            // An odd number of steps leaves half a byte over, which would count as a step without
            // this mark. An even number can simply end with the packet. Whatever follows the mark
            // stays unread.
            if ((steps & 3) == end) return path;
            cell.x += change(steps & 3);
            cell.y += change(steps >> 2 & 3);
            path->cells.push_back(cell);
        }
    }
    return path;
}

// Appends code and value as two neighbouring slots, so repeated calls can extend one list. The
// callers take count from an unsigned byte, 0 to 255; a negative count would become a huge size in
// the reserve.
void readPairs(Packet& packet, List& pairs, int count) {
    pairs.items.reserve(pairs.size() + static_cast<size_t>(count) * 2);
    while (count-- > 0) {
        pairs.add(packet.readUnsignedByte());
        pairs.add(packet.readInt());
    }
}

}  // namespace

// The scene updates decoded here pass through this call, apart from TaskMove, which is queued as
// an idle job.
void SocketClient::queue(WorldUpdate update, MainHandlerPort::Arguments arguments) {
    MainHandlerPort::inst().queueUpdate(update, std::move(arguments));
}

// The second text is stored as id for users and as rid for pets, mounts, NPCs and gods, so the
// common fields are split into two tables around it. Callers read their own fields only
// afterwards, since this block opens the body.
Ref<Record> SocketClient::readThing(const char* idKey) {
    static const W head[] = {{"eid", W::str}}, place[] = {{"ind", W::uint16},
                                                          {"pos_x", W::uint16},
                                                          {"pos_y", W::uint16},
                                                          {"env", W::uint16},
                                                          {"name", W::str}};
    auto thing = make<Record>();
    readFields(*response, *thing, head);
    thing->set(idKey, response->readString());
    readFields(*response, *thing, place);
    return thing;
}

void SocketClient::readStatus(Record& thing) {
    auto status = make<List>();
    // The count byte is read while the arguments are evaluated, so before the first pair. A count
    // of 0 still sets stm, to an empty list.
    readPairs(*response, *status, response->readUnsignedByte());
    static const SharedText key("stm");
    thing.set(key, status);
}

void SocketClient::f_ACMD_ADD_USER() {
    static const W fields[] = {{"title", W::str}, {"faction", W::uint8}, {"sex", W::uint8},
                               {"nat", W::str},   {"pk", W::uint8},      {"team_id", W::str}};
    static const Flag flags[] = {{"air", 1}, {"dead", 2}};
    // The calls follow the wire: common block, own fields, flag byte, equipment, status. Moving
    // one of them would shift all that comes after it.
    Ref<Record> user = readThing("id");
    readFields(*response, *user, fields);
    readFlags(*response, *user, flags);
    // A count of 0 leaves an empty list under equips, not a missing key.
    auto equips = make<List>();
    for (int count = response->readUnsignedByte(); count > 0; --count)
        equips->add(makeRecord({{"rid", response->readString()}}));
    user->set("equips", equips);
    readStatus(*user);
    if (Logger::active()) traceMsg = user->str("id");
    queue(WorldUpdate::AddUser, {user});
}

void SocketClient::f_ACMD_ADD_PET() {
    static const W fields[] = {{"status", W::uint8}, {"owner", W::uint16}};
    static const Flag flags[] = {{"air", 1}, {"dead", 2}};
    Ref<Record> pet = readThing("rid");
    readFields(*response, *pet, fields);
    readFlags(*response, *pet, flags);
    readStatus(*pet);
    if (Logger::active()) traceMsg = pet->str("rid") + " of " + pet->str("owner");
    queue(WorldUpdate::AddPet, {pet});
}

void SocketClient::f_ACMD_ADD_MOUNT() {
    static const W fields[] = {{"owner", W::uint16}};
    // The second bit is tmp here, where users, pets and NPCs have dead.
    static const Flag flags[] = {{"air", 1}, {"tmp", 2}};
    Ref<Record> mount = readThing("rid");
    readFields(*response, *mount, fields);
    readFlags(*response, *mount, flags);
    readStatus(*mount);
    if (Logger::active()) traceMsg = mount->str("rid") + " of " + mount->str("owner");
    queue(WorldUpdate::AddMount, {mount});
}

void SocketClient::f_ACMD_ADD_NPC() {
    static const W fields[] = {{"src", W::str}, {"task", W::uint8}, {"sxs", W::uint16}, {"ts_lvl", W::uint8}};
    // Stored as masked values, so kill is 0 or 4 and tianshen is 0 or 8.
    static const Flag flags[] = {{"air", 1}, {"dead", 2}, {"kill", 4}, {"tianshen", 8}};
    Ref<Record> npc = readThing("rid");
    readFields(*response, *npc, fields);
    readFlags(*response, *npc, flags);
    readStatus(*npc);
    if (Logger::active()) traceMsg = npc->str("ind");
    queue(WorldUpdate::AddNPC, {npc});
}

void SocketClient::f_ACMD_ADD_GOD() {
    // Only the owner follows the common block; this message has no flag byte and no status list.
    Ref<Record> god = readThing("rid");
    god->set("owner", response->readUnsignedShort());
    queue(WorldUpdate::AddGod, {god});
}

void SocketClient::f_ACMD_ADD_ITEM() {
    // ind is an int32 here, while readThing takes a uint16. That is why f_ACMD_REMOVE_ITEM asks
    // readRemoval for the wide form.
    static const W fields[] = {{"eid", W::str},      {"rid", W::str},    {"ind", W::int32}, {"pos_x", W::uint16},
                               {"pos_y", W::uint16}, {"env", W::uint16}, {"name", W::str}};
    static const W corpse[] = {{"corpse_type", W::uint8}, {"org_rid", W::str}, {"killer", W::str}, {"sex", W::uint8},
                               {"faction", W::uint8},     {"bq", W::str},      {"yf", W::str}};
    constexpr int fromNpc = 4, isCorpse = 8;
    auto item = make<Record>();
    readFields(*response, *item, fields);
    int flags = response->readUnsignedByte();
    item->set("air", flags & 1);
    item->set("viw", flags & 2);
    // Two bits announce optional parts, and ln comes first when both are present. Flags of 12
    // bring ln and then the corpse block, 8 brings the block alone, and with 3 the body ends at
    // the flag byte.
    if (flags & fromNpc) item->set("ln", response->readUnsignedShort());
    if (flags & isCorpse) readFields(*response, *item, corpse);
    if (Logger::active()) traceMsg = item->str("rid") + "," + item->str("ind") + "," + item->str("org_rid");
    queue(WorldUpdate::AddItem, {item});
}

void SocketClient::f_ACMD_ADD_SCENE() {
    // air is a whole byte of its own here, not one bit of a flag byte, and stands before the name.
    static const W fields[] = {{"eid", W::str},      {"rid", W::str},   {"ind", W::uint16}, {"pos_x", W::uint16},
                               {"pos_y", W::uint16}, {"air", W::uint8}, {"name", W::str},   {"maptype", W::uint8}};
    auto scene = make<Record>();
    readFields(*response, *scene, fields);
    queue(WorldUpdate::AddScene, {scene});
}

void SocketClient::f_ACMD_TANBAO_ADD() {
    static const W fields[] = {{"eid", W::str}, {"id", W::str},  {"pos_x", W::uint16}, {"pos_y", W::uint16},
                               {"uid", W::str}, {"una", W::str}, {"time", W::int32}};
    auto marker = make<Record>();
    readFields(*response, *marker, fields);
    queue(WorldUpdate::AddTanBao, {marker});
}

// Exits and ops arrive as JSON, so their keys come from the shared key map instead of a field
// table.
void SocketClient::f_ACMD_ADD_EXIT() { readJsonThing(WorldUpdate::AddExit); }
void SocketClient::f_ACMD_ADD_OP() { readJsonThing(WorldUpdate::AddOp); }

// wide has to match the width the message uses for its index: four bytes when set, two otherwise.
// For RemoveGod the trace stays empty, so its log line shows only the message name.
void SocketClient::readRemoval(WorldUpdate update, bool wide) {
    int index = wide ? response->readInt() : response->readUnsignedShort();
    if (Logger::active() && update != WorldUpdate::RemoveGod) traceMsg = std::to_string(index);
    queue(update, {index});
}

// For things removed by a text id instead of an index. RemoveTanBao leaves the trace empty, so the
// log shows its name without the id.
void SocketClient::readRemovalById(WorldUpdate update) {
    std::string id = response->readString();
    if (update != WorldUpdate::RemoveTanBao) traceMsg = id;
    queue(update, {id});
}

void SocketClient::f_ACMD_REMOVE_USER() { readRemoval(WorldUpdate::RemoveUser); }
void SocketClient::f_ACMD_REMOVE_PET() { readRemoval(WorldUpdate::RemovePet); }
void SocketClient::f_ACMD_REMOVE_MOUNT() { readRemoval(WorldUpdate::RemoveMount); }
void SocketClient::f_ACMD_REMOVE_NPC() { readRemoval(WorldUpdate::RemoveNPC); }
void SocketClient::f_ACMD_REMOVE_SCENE() { readRemoval(WorldUpdate::RemoveScene); }
void SocketClient::f_ACMD_REMOVE_GOD() { readRemoval(WorldUpdate::RemoveGod); }
void SocketClient::f_ACMD_REMOVE_ITEM() { readRemoval(WorldUpdate::RemoveItem, true); }
void SocketClient::f_ACMD_REMOVE_EXIT() { readRemovalById(WorldUpdate::RemoveExit); }
void SocketClient::f_ACMD_REMOVE_OP() { readRemovalById(WorldUpdate::RemoveOp); }
void SocketClient::f_ACMD_TANBAO_REMOVE() { readRemovalById(WorldUpdate::RemoveTanBao); }

void SocketClient::readMove(WorldUpdate update, bool quiet) {
    constexpr int firstLogged = 2;  // plain walks are too many for the log
    int kind = response->readUnsignedByte();
    int index = response->readUnsignedShort();
    Ref<CellPath> path = parsePoints(*response);
    // Resetting the trace drops the log line as a whole. Mounts, NPCs and scenes are quiet for
    // every kind; users and pets are logged from kind 2 on.
    if (quiet || kind < firstLogged) {
        traceMsg.reset();
    } else if (Logger::active()) {
        // Index 7, kind 2 and the cells 10,20 and 11,20 are traced as 7,2,10:20,11:20.
        traceMsg = std::to_string(index) + "," + std::to_string(kind);
        for (Cell cell : path->cells) *traceMsg += "," + std::to_string(cell.x) + ":" + std::to_string(cell.y);
    }
    queue(update, {kind, index, path});
}

void SocketClient::f_ACMD_MOVE_USER() { readMove(WorldUpdate::MoveUser, false); }
void SocketClient::f_ACMD_MOVE_PET() { readMove(WorldUpdate::MovePet, false); }
void SocketClient::f_ACMD_MOVE_MOUNT() { readMove(WorldUpdate::MoveMount, true); }
void SocketClient::f_ACMD_MOVE_NPC() { readMove(WorldUpdate::MoveNPC, true); }
void SocketClient::f_ACMD_MOVE_SCENE() { readMove(WorldUpdate::MoveScene, true); }

void SocketClient::readShift(WorldUpdate update) {
    int lead = response->readUnsignedByte();
    int index = response->readUnsignedShort();
    int env = response->readUnsignedShort();
    // The cell closes the body, so the three numbers are read before it in statements of their
    // own.
    queue(update, {lead, index, env, readCell(*response)});
}

void SocketClient::f_ACMD_SHIFT_USER() { readShift(WorldUpdate::ShiftUser); }
void SocketClient::f_ACMD_SHIFT_PET() { readShift(WorldUpdate::ShiftPet); }
void SocketClient::f_ACMD_SHIFT_MOUNT() { readShift(WorldUpdate::ShiftMount); }
void SocketClient::f_ACMD_SHIFT_NPC() { readShift(WorldUpdate::ShiftNPC); }

void SocketClient::f_ACMD_ATTACK() {
    static const W source[] = {{"kid", W::str}, {"srcType", W::uint8}, {"src", W::uint16}, {"dstType", W::uint8}};
    static const SharedText type("type"), ind("ind"), attrs("attrs");
    constexpr int ground = 5;
    auto attack = make<Record>();
    readFields(*response, *attack, source);
    bool onGround = attack->integer("dstType") == ground;
    // A target index stands before the cell, so dstType has to be known by now. For ground no
    // index is sent, and dst is set from the same cell as pos.
    if (!onGround) attack->set("dst", response->readUnsignedShort());
    Ref<Record> cell = readCell(*response);
    attack->set("pos", cell);
    if (onGround) attack->set("dst", cell);
    attack->set("xg", response->readUnsignedShort());

    // Hits of one target come as one group, also when they were sent in several entries.
    auto groups = make<List>();
    // -1 can match neither a byte nor an unsigned short, so the first entry opens a group.
    int lastKind = -1, lastIndex = -1;
    List* pairs = nullptr;
    for (int count = response->readUnsignedByte(); count > 0; --count) {
        int kind = response->readUnsignedByte();
        int index = response->readUnsignedShort();
        // Only neighbouring entries are merged: targets A, A, B, A give three groups, the first
        // with the pairs of two entries.
        if (!pairs || kind != lastKind || index != lastIndex) {
            auto group = make<Record>();
            auto list = make<List>();
            group->set(type, kind);
            group->set(ind, index);
            group->set(attrs, list);
            groups->add(group);
            // A plain pointer is enough, because the list is held by its group, and the group by
            // groups.
            pairs = list.get();
        }
        readPairs(*response, *pairs, response->readUnsignedByte());
        lastKind = kind;
        lastIndex = index;
    }
    attack->set("hs", groups);
    // Source 3, kid k1 and target index 9 are traced as 3+k1->9; on the ground the end is the
    // cell, such as 10,20.
    if (Logger::active())
        traceMsg = attack->str("src") + "+" + attack->str("kid") + "->" +
                   (onGround ? cell->str("x") + "," + cell->str("y") : attack->str("dst"));
    queue(WorldUpdate::Attack, {attack});
}

// No count is sent, so the pairs run to the end of the packet. texts changes only how the value of
// each pair is read; the code before it is a byte in both forms.
void SocketClient::readChanges(WorldUpdate update, bool texts) {
    static const W target[] = {{"type", W::uint8}, {"trg", W::uint16}};
    auto change = make<Record>();
    readFields(*response, *change, target);
    auto pairs = make<List>();
    while (response->bytesAvailable() > 0) {
        pairs->add(response->readUnsignedByte());
        pairs->add(readField(*response, texts ? W::str : W::int32));
    }
    static const SharedText attrs("attrs");
    change->set(attrs, pairs);
    queue(update, {change});
}

void SocketClient::f_ACMD_CHANGE_ATTRS() {
    readChanges(WorldUpdate::ChangeAttrs, false);
    // Without a trace this message stays out of the log, while f_ACMD_CHANGE_ATTRS2 keeps its
    // line.
    traceMsg.reset();
}

void SocketClient::f_ACMD_CHANGE_ATTRS2() { readChanges(WorldUpdate::ChangeAttrs2, true); }

void SocketClient::f_ACMD_VIEW_FIGHTER() {
    static const W fields[] = {{"type", W::uint8},    {"rid", W::str},   {"lvl", W::uint16},    {"max_hp", W::uint32},
                               {"eff_hp", W::uint32}, {"hp", W::uint32}, {"max_mp", W::uint32}, {"mp", W::uint32}};
    auto fighter = make<Record>();
    readFields(*response, *fighter, fields);
    queue(WorldUpdate::UpdateCritterInfo, {fighter});
}

void SocketClient::f_ACMD_ADD_ROBOT_TYPE() {
    std::string definition = response->readString();
    Ref<Record> cell = readCell(*response);
    // Arguments are evaluated before the call, so the last byte is read before anything is queued.
    // A non-zero byte counts as true.
    queue(WorldUpdate::AddRobotType, {definition, cell, response->readUnsignedByte() != 0});
}

void SocketClient::f_ACMD_REMOVE_ROBOT_TYPE() {
    std::string definition = response->readString();
    queue(WorldUpdate::RemoveRobotType, {definition, response->readUnsignedByte() != 0});
}

void SocketClient::f_ACMD_ADD_LINGQI() {
    std::string text = response->readString();
    queue(WorldUpdate::AddLingQi, {text, response->readInt()});
}

void SocketClient::f_ACMD_TASK_MOVE() {
    // Declarators are initialised from left to right, so the scene is read before the target.
    std::string scene = response->readString(), target = response->readString();
    MainHandlerPort::inst().queueIdleJob(WorldUpdate::TaskMove, {scene, target, readCell(*response)});
}

}  // namespace core
