#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/json/JSONrev.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"

// What a role owns and what there is to know of it.
namespace practice {

using core::CsKeys;
using game::Utils;

namespace {

constexpr int bagSize = 200;

// What the servers know of single pieces, by their definitions.
constexpr const char* knownDetails = R"({
    "i1": {"pow": 36, "nj": 100, "at": 12, "atsd": 1.2},
    "i2": {"pow": 1480, "nj": 18, "at": 64, "p_at": 22, "x_at": 40, "atsd": 1.6, "mz": 12, "sb": 8, "x_mz": 6,
           "fj_ll": 14, "fj_ll_m": 20, "fj_bj": 9, "fj_bj_m": 9, "embc": 3, "ems": ["i41", "", "i44"], "ltc": 1,
           "tz": [{"na": "流云", "at": 20, "at_f": 60, "hp": 100, "hp_f": 300, "tr": 1}]},
    "i4": {"pow": 760, "nj": 74, "at": 70, "p_at": 12, "x_at": 15, "atsd": 1, "bj": 6, "embc": 2},
    "i6": {"pow": 1120, "nj": 100, "at": 60, "p_at": 16, "x_at": 30, "atsd": 1.4, "fj_wx": 11, "fj_wx_m": 18},
    "i12": {"pow": 420, "nj": 55, "re": 46, "p_re": 5, "x_re": 3, "hp": 120, "embc": 4,
            "ems": ["i43", "i43", "i43", "i44"], "ltc": 3,
            "tz": [{"na": "锦云", "re": 12, "re_f": 30, "tr": 1, "cj_tz": 1}]},
    "i61": {"gid": "g1"},
    "i81": {"pow": 150, "nj": 100, "re": 18, "p_re": 4, "hp": 60}})";

Ref<Record> detailsOf(const Record& item) {
    static const Value& known = *new Value(game::JSONrev::decode(knownDetails));
    const std::string rid = item.str("rid");
    const Value& details = known[Utils::getIdFromRid(rid)];
    Ref<Record> answer = details.record() ? details.record()->copy() : make<Record>();
    answer->set("rid", rid);
    for (const char* key : {"pz", "xj"}) answer->set(key, item.get(key));
    // What the forge did to it.
    if (const Record* forged = item.record("forged"))
        for (const Record::Entry& field : *forged) answer->set(field.key, field.value);
    return answer;
}

bool isOfType(const std::string& rid, const std::string& type, const std::string& subType) {
    if (type.empty()) return true;
    const std::string own = core::Defs::getString("item", Utils::getIdFromRid(rid), "type");
    return Utils::getItemMainType(own) == type && (subType.empty() || Utils::getItemSubType(own) == subType);
}

void listItems(Session& session, Role& role, Packet& request) {
    const std::string type = request.readString(), subType = request.readString();
    const int start = request.readShort(), most = request.readUnsignedByte();
    std::vector<const Record*> items;
    for (const Value& item : itemsOf(role))
        if (isOfType(item["rid"].str(), type, subType)) items.push_back(item.record());

    Packet answer;
    answer.writeLong(role.state->num("money"));
    answer.writeShort(bagSize);
    answer.writeShort(static_cast<int>(itemsOf(role).size()));
    answer.writeString(type);
    answer.writeString(subType);
    answer.writeShort(static_cast<int>(items.size()));
    for (int i = start; i < std::min<int>(start + most, static_cast<int>(items.size())); ++i) {
        const Record& item = *items[i];
        const std::string rid = item.str("rid");
        const bool single = rid.find('@') != std::string::npos;
        answer.writeString(rid);
        // A single piece has its quality and its stars in place of a number.
        answer.writeInt(single ? item.integer("pz") | item.integer("xj") << 8 : item.integer("count"));
        answer.writeString(item.str("icon"));
    }
    session.send(CsKeys::ACMD_MY_ITEMS, answer);
}

void viewItem(World& world, Session& session, Packet& request) {
    const std::string id = request.readString(), rid = request.readString();
    Role* owner = world.find(id.empty() ? session.role : id);
    const Record* item = owner ? findItem(*owner, rid) : nullptr;
    if (owner && !item)
        for (const Value& worn : wornBy(*owner))
            if (worn["rid"].view() == rid) item = worn.record();
    if (!item) return session.result(CsKeys::QCMD_VIEW_ITEM, 1, "物品已经不在了");
    Ref<Record> answer = detailsOf(*item);
    // Swords are compared with the first one.
    const bool compared = request.bytesAvailable() > 0 && request.readByte();
    if (compared && item->str("rid") != "i1@1" && isOfType(item->str("rid"), "bingqi", ""))
        answer->set("wearing", detailsOf(*makeRecord({{"rid", "i1@1"}, {"pz", 2}, {"xj", 3}})));
    session.sendJson(CsKeys::ACMD_VIEW_ITEM, answer);
}

}  // namespace

static Answers items([](World& world) {
    world.on(CsKeys::QCMD_MY_ITEMS, listItems);
    world.on(CsKeys::QCMD_VIEW_ITEM,
             [&world](Session& session, Role&, Packet& request) { viewItem(world, session, request); });
});

}  // namespace practice
