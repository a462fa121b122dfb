/*
 * Keeps what a role owns: the bag, the equipment worn, and the details of single pieces. Items are
 * records in lists; a stack goes by its plain id with a count, while a single piece has an "@" in
 * its rid and an entry to itself. Wearing and taking off move an entry between the bag and a body,
 * which may be the role's or another list handed in. The functions that take a Session also tell
 * the client, the others change or read the state alone.
 */
#include "practice/server/Bag.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/json/JSONrev.h"
#include "game/utils/Utils.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Start.h"
#include "stage/base/Numbers.h"

namespace practice {

namespace {

// Of the seasoned: equipment of each quality, and something of every kind.
constexpr const char* firstBag = R"([
    {"rid": "i1@1", "count": 1, "pz": 0, "xj": 0}, {"rid": "i12@2", "count": 1, "pz": 2, "xj": 1},
    {"rid": "i4@3", "count": 1, "pz": 4, "xj": 5}, {"rid": "i6@4", "count": 1, "pz": 6, "xj": 10},
    {"rid": "i2@5", "count": 1, "pz": 8, "xj": 15}, {"rid": "i81@6", "count": 1, "pz": 4, "xj": 0},
    {"rid": "i31", "count": 27}, {"rid": "i32", "count": 12}, {"rid": "i33", "count": 3}, {"rid": "i34", "count": 5},
    {"rid": "i35", "count": 5}, {"rid": "i41", "count": 9}, {"rid": "i42", "count": 2}, {"rid": "i43", "count": 4},
    {"rid": "i44", "count": 1}, {"rid": "i53", "count": 1}, {"rid": "i54", "count": 40},
    {"rid": "i55@7", "count": 1, "xj": 6, "kind": "jian"}, {"rid": "i61", "count": 1},
    {"rid": "i62", "count": 2}, {"rid": "i71", "count": 1},
    {"rid": "i601", "count": 3}, {"rid": "i602", "count": 2}, {"rid": "i603", "count": 2}, {"rid": "i604", "count": 4},
    {"rid": "i605", "count": 1}, {"rid": "i606", "count": 4}, {"rid": "i607", "count": 1},
    {"rid": "i1048", "count": 1}, {"rid": "i982", "count": 10}])";

constexpr const char* firstEquipment = R"([
    {"rid": "i2@21", "count": 1, "pz": 6, "xj": 10}, {"rid": "i12@22", "count": 1, "pz": 4, "xj": 5},
    {"rid": "i13@23", "count": 1, "pz": 2, "xj": 1}, {"rid": "i14@24", "count": 1, "pz": 4, "xj": 3},
    {"rid": "i15@25", "count": 1, "pz": 2, "xj": 0}, {"rid": "i17@26", "count": 1, "pz": 0, "xj": 0}])";

constexpr const char* beginnersBag = R"([{"rid": "i31", "count": 5}, {"rid": "i33", "count": 2}])";

// A weapon for each faction, and simple clothes.
Value beginnersEquipment(const Role& role) {
    // Faction 1 gets "i25" and 3 gets "i27"; the clamp sends anything outside to the nearest of
    // the three.
    static constexpr const char* weapons[] = {"i25", "i26", "i27"};
    auto worn = make<List>();
    // The role's id serves as the piece's number, so role "u1" holds "i124@u1".
    for (const std::string id : {weapons[std::clamp(role.faction, 1, 3) - 1], "i124"})
        worn->add(makeRecord({{"rid", id + "@" + role.id}, {"count", 1}, {"pz", 0}, {"xj", 0}}));
    return worn;
}

// The first function gives the list of a beginner, the second that of a seasoned role.
const Start bag(
    "items", [](const Role&) { return game::JSONrev::decode(beginnersBag); },
    [](const Role&) { return game::JSONrev::decode(firstBag); });
const Start worn("worn", beginnersEquipment, [](const Role&) { return game::JSONrev::decode(firstEquipment); });

// What there is to know of single pieces, by their definitions.
constexpr const char* knownDetails = R"({
    "i1": {"nj": 100, "at": 12, "atsd": 1.2},
    "i2": {"nj": 18, "at": 64, "p_at": 22, "x_at": 40, "atsd": 1.6, "mz": 12, "sb": 8, "x_mz": 6,
           "fj_ll": 14, "fj_ll_m": 20, "fj_bj": 9, "fj_bj_m": 9, "embc": 3, "ems": ["i41", "", "i44"], "ltc": 1,
           "tz": [{"na": "流云", "at": 20, "at_f": 60, "hp": 100, "hp_f": 300, "tr": 1}]},
    "i4": {"nj": 74, "at": 70, "p_at": 12, "x_at": 15, "atsd": 1, "bj": 6, "embc": 2},
    "i6": {"nj": 100, "at": 60, "p_at": 16, "x_at": 30, "atsd": 1.4, "fj_wx": 11, "fj_wx_m": 18},
    "i12": {"nj": 55, "re": 46, "p_re": 5, "x_re": 3, "hp": 120, "embc": 4,
            "ems": ["i43", "i43", "i43", "i44"], "ltc": 3,
            "tz": [{"na": "锦云", "re": 12, "re_f": 30, "tr": 1, "cj_tz": 1}]},
    "i61": {"gid": "g1"},
    "i81": {"nj": 100, "re": 18, "p_re": 4, "hp": 60}})";

// All weapons are for one hand.
std::string partOf(const std::string& rid) {
    // Clothes go by their subtype and weapons share one part, so a new weapon takes the place of
    // any other. An empty result means that the item cannot be worn.
    const std::string type = core::Defs::getString("item", game::Utils::getIdFromRid(rid), "type");
    const std::string main = game::Utils::getItemMainType(type);
    return main == "fangju" ? game::Utils::getItemSubType(type) : main == "bingqi" ? main : "";
}

bool move(List& from, List& to, const std::string& rid) {
    const auto item = std::ranges::find_if(from.items, [&](const Value& one) { return one["rid"].view() == rid; });
    if (item == from.items.end()) return false;
    // Added before it is erased, since item points into from. The lists must be two different
    // ones. The piece lands at the end, and a missing rid changes nothing.
    to.add(*item);
    from.items.erase(item);
    return true;
}

}  // namespace

List& itemsOf(Role& role) { return bag.list(role); }

Record* findItem(Role& role, const std::string& rid) {
    for (const Value& item : itemsOf(role))
        if (item["rid"].view() == rid) return item.record();
    return nullptr;
}

int takeItems(Role& role, const std::string& rid, int count) {
    Record* item = findItem(role, rid);
    // -1 is a refusal and leaves the bag as it was, while 0 is a success that used up the stack.
    // Of 5, taking 2 returns 3, and taking 6 returns -1.
    if (!item || count <= 0 || item->integer("count") < count) return -1;
    const int left = item->integer("count") - count;
    item->set("count", left);
    // Finds the entry by its record, not by its rid, so exactly this one goes.
    if (left == 0) std::erase_if(itemsOf(role).items, [&](const Value& one) { return one.record() == item; });
    return left;
}

bool isSingle(const std::string& rid) { return rid.find('@') != std::string::npos; }

std::string nameForPiece(const Role& role, const std::string& id) {
    // The counter lives in the role's state and grows with each piece, so numbers do not repeat
    // within a role. The first is 1001, above those of the starting lists.
    const int number = role.state->integer("pieces", 1000) + 1;
    role.state->set("pieces", number);
    return id + "@" + std::to_string(number);
}

bool hasRoomFor(Role& role, const std::string& rid, int count) {
    const bool single = isSingle(rid) || isWearable(rid);
    // Three swords need three places, more of a stack already in the bag needs none, and a new
    // stack needs one.
    const int places = single ? count : findItem(role, rid) ? 0 : 1;
    // The size is cast so that the subtraction stays signed: an overfull bag gives a negative
    // number and refuses, instead of wrapping round to a huge one.
    return places <= bagSize - static_cast<int>(itemsOf(role).size());
}

void giveItems(Role& role, const std::string& rid, int count) {
    // Each piece of equipment is one of its own.
    if (isWearable(rid) && !isSingle(rid)) {
        // Each gets its own number and starts without quality or stars. Room is not tested here;
        // hasRoomFor answers that.
        for (int i = 0; i < count; ++i)
            itemsOf(role).add(makeRecord({{"rid", nameForPiece(role, rid)}, {"count", 1}, {"pz", 0}, {"xj", 0}}));
        return;
    }
    // A rid already in the bag only raises its count.
    if (Record* item = findItem(role, rid)) return item->set("count", item->integer("count") + count);
    itemsOf(role).add(makeRecord({{"rid", rid}, {"count", count}}));
}

void showGain(Session& session, const std::string& id, int count) {
    // Announces the gain and leaves the bag alone. The client reads the id first, then the count.
    Packet gain;
    gain.writeString(id);
    gain.writeInt(count);
    session.send(core::CsKeys::ACMD_OBTAIN_ITEM, gain);
}

void receive(Session& session, Role& role, const std::string& id, int count) {
    giveItems(role, id, count);
    showGain(session, id, count);
}

void receiveMoney(Session& session, const Role& role, double amount) {
    constexpr const char* silver = "i90";  // how it looks
    // Nothing is booked or shown for zero or less.
    if (amount <= 0) return;
    earn(role, Currency::money, amount);
    showGain(session, silver, whole(amount));
    // Told after earn, so that the client gets the new balance.
    tellBalance(session, role, Currency::money);
}

bool pickUp(World& world, Session& session, Role& role, const std::string& name) {
    // Clearing comes first and yields the item, so one that is no longer there gives nothing.
    const std::optional<Item> item = world.land->clear(name);
    if (!item) return false;
    // The number is dropped, so a wearable piece gets a new one from giveItems.
    const std::string id = game::Utils::getIdFromRid(item->name);
    receive(session, role, id);
    world.tell(role.id, World::Deed::picks, id);
    return true;
}

List& wornBy(const Role& role) { return worn.list(role); }

static std::vector<Value> allOwnedBy(Role& role) {
    // Bag, body, stall and the pets' equipment, in this order; a list that does not exist is
    // skipped. These are copies of the values, and findOwned returns a record out of them, so it
    // counts on copies sharing their record.
    std::vector<Value> all = itemsOf(role).items;
    const auto add = [&all](const List* more) {
        if (more) all.insert(all.end(), more->begin(), more->end());
    };
    add(&wornBy(role));
    add(role.state->list("stall"));
    if (const List* pets = role.state->list("pets"))
        for (const Value& pet : *pets) add(pet["eqs"].list());
    return all;
}

Record* findOwned(Role& role, const std::string& rid) {
    for (const Value& item : allOwnedBy(role))
        if (item["rid"].view() == rid) return item.record();
    return nullptr;
}

bool isSet(Role& role, const std::string& rid) {
    // A missing list holds nothing.
    const auto holds = [&rid](const List* places) { return places && std::ranges::count(*places, Value(rid)); };
    for (const Value& skill : skillsOf(role))
        if (holds(skill["lfs"].list())) return true;
    for (const Value& item : allOwnedBy(role))
        if (isWearable(item["rid"].str()) && holds(detailsOf(*item.record()).list("ems"))) return true;
    return false;
}

int numberOf(const Record& item) {
    // For a single piece both grades are packed into one number, pz in the low 8 bits: pz 6 and xj
    // 10 give 6 + 2560 = 2566. That needs a pz below 256.
    return isSingle(item.str("rid")) ? item.integer("pz") | item.integer("xj") << 8 : item.integer("count");
}

Record& detailsOf(Record& item) {
    // Worked out once and then kept in the item, so later changes such as those of temper last.
    if (Record* details = item.record("details")) return *details;
    const std::string id = game::Utils::getIdFromRid(item.str("rid"));
    // Decoded anew for each item, so that no two pieces share one record of details.
    const Ref<Record> all = game::JSONrev::decode(knownDetails).record();
    // New pieces have nothing to them yet.
    const Record* known = all->record(id);
    // Items without grades count as new as well, hence the test for wearables below: "i61" keeps
    // its "gid", while an ungraded "i12" starts empty.
    const bool isNew = item.integer("pz") == 0 && item.integer("xj") == 0;
    item.set("details", !known || (isNew && isWearable(id)) ? new Record : all->record(id));
    return *item.record("details");
}

void temper(Record& item) {
    Record& details = detailsOf(item);
    const std::string id = game::Utils::getIdFromRid(item.str("rid"));
    for (const std::string field : {"at", "re"}) {
        // Reckoned from the plain value of the tables, so tempering twice does not add up. Each pz
        // is worth 5% and each xj 4%: a plain 40 with pz 6 and xj 10 gives 12 and 16. Dividing
        // last loses less to rounding; a plain 7 with pz 1 still gives 0.
        const int plain = core::Defs::getInt("item", id, field);
        details.set("p_" + field, plain * item.integer("pz") * 5 / 100);
        details.set("x_" + field, plain * item.integer("xj") * 4 / 100);
    }
}

bool isWearable(const std::string& rid) { return !partOf(rid).empty(); }

// The short forms are for the role's own body; the longer ones below take any list of equipment.
bool wear(Role& role, const std::string& rid) { return wear(role, wornBy(role), rid); }
bool takeOff(Role& role, const std::string& rid) { return takeOff(role, wornBy(role), rid); }

Record* wornInPlaceOf(const List& body, const std::string& rid) {
    // Compares parts, not rids, so it finds whatever occupies the place that rid would take. Null
    // if the place is free.
    const auto item = std::ranges::find(body, partOf(rid), [](const Value& one) { return partOf(one["rid"].str()); });
    return item == body.end() ? nullptr : item->record();
}

bool wear(Role& role, List& body, const std::string& rid) {
    // Looked up before the move, as afterwards the new piece would match the same part.
    const Record* worn = wornInPlaceOf(body, rid);
    const std::string before = worn ? worn->str("rid") : "";
    // If the new piece is not in the bag, the old one stays on.
    if (!move(itemsOf(role), body, rid)) return false;
    // With nothing worn there before, this finds no piece and changes nothing.
    takeOff(role, body, before);
    return true;
}

bool takeOff(Role& role, List& body, const std::string& rid) { return move(body, itemsOf(role), rid); }

bool isForPets(const std::string& rid) {
    constexpr int pets = 11;
    const Ref<Record> definition = core::Defs::getDef("item", game::Utils::getIdFromRid(rid));
    // Either mark is enough: the use or the type.
    return definition->integer("use_fct") == pets || definition->str("type") == "pet";
}

void drink(World& world, const Role& role, const std::string& id, bool byPet) {
    const std::string attribute = core::Defs::getString("item", id, "use_attr");
    Visitor* visitor = world.land->visitor(role.id);
    // Works only on a living visitor of the land and only for the two attributes. The item itself
    // is not taken here; that is the work of takeItems.
    if (!visitor || !visitor->alive() || (attribute != "hp" && attribute != "mp")) return;
    const bool isHealth = attribute == "hp";
    // byPet chooses whose vital it is, isHealth which of the two: "mp" drunk by a pet changes
    // petMp.
    const Vital what = byPet ? isHealth ? Vital::petHp : Vital::petMp : isHealth ? Vital::hp : Vital::mp;
    world.land->change(*visitor, what, core::Defs::getInt("item", id, "use_value"), true);
}

void tellUsed(Session& session, int kind, const std::string& target, const std::string& rid, int left) {
    Packet used;
    // The order of the fields is the order in which the client reads them. The result 0 follows in
    // a message of its own.
    used.writeByte(kind);
    used.writeString(target);
    used.writeString(rid);
    used.writeInt(left);
    session.send(core::CsKeys::ACMD_USE_ITEM, used);
    session.result(core::CsKeys::QCMD_USE_ITEM, 0);
}

}  // namespace practice
