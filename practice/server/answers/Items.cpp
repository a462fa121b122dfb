/*
 * Lists the bag in pages and describes single items, both without changing what a role owns. A
 * list request is filtered by type first and cut into a page afterwards, so the start refers to
 * the filtered items. A view may concern another role's item, and can add the piece that the asker
 * wears in the same place for comparison.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "practice/server/Strength.h"

// What a role owns and what there is to know of it.
namespace practice {

using core::CsKeys;
using game::Utils;

namespace {

Ref<Record> describe(Record& item) {
    // A copy, so that the fields added here go into this answer only. The three keys below are
    // then taken from the item itself and replace what the details say.
    Ref<Record> answer = detailsOf(item).copy();
    for (const char* key : {"rid", "pz", "xj"}) answer->set(key, item.get(key));
    if (isWearable(item.str("rid"))) {
        answer->set("pow", powerOf(strengthOfItem(item)));
        answer->set("max_pz_luck", mostLuck);
    }
    return answer;
}

// An empty type matches everything, and an empty subType matches each item of the main type. For
// "equip" the subType plays no part.
bool isOfType(const std::string& rid, const std::string& type, const std::string& subType) {
    if (type.empty()) return true;
    if (type == "equip") return isWearable(rid);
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
    answer.writeLong(balanceOf(role, Currency::money));
    answer.writeShort(bagSize);
    // This is the size of the whole bag; the number that fits the filter follows after the types.
    answer.writeShort(static_cast<int>(itemsOf(role).size()));
    answer.writeString(type);
    answer.writeString(subType);
    answer.writeShort(static_cast<int>(items.size()));
    // With start 40, most 20 and 47 matches, entries 40 to 46 are written. A start past the end
    // writes none.
    for (int i = start; i < std::min<int>(start + most, static_cast<int>(items.size())); ++i) {
        const Record& item = *items[i];
        answer.writeString(item.str("rid"));
        answer.writeInt(numberOf(item));
        answer.writeString(item.str("icon"));
    }
    session.send(CsKeys::ACMD_MY_ITEMS, answer);
}

void viewItem(World& world, Session& session, Packet& request) {
    const std::string id = request.readString(), rid = request.readString();
    // An empty id stands for the asker himself.
    Role* owner = world.find(id.empty() ? session.role : id);
    Ref<Record> item(owner ? findOwned(*owner, rid) : nullptr);
    // A set isn't found among the owned items, so a bare record with its rid takes the place of
    // one and is described in the same way.
    if (!item && owner && isSet(*owner, rid)) item = makeRecord({{"rid", rid}});
    if (!item) return session.result(CsKeys::QCMD_VIEW_ITEM, 1, "物品已经不在了");
    Ref<Record> answer = describe(*item);
    // The flag may be absent from the packet, and then nothing is compared.
    const bool compared = request.bytesAvailable() > 0 && request.readByte();
    if (compared && isWearable(rid))
        if (Record* worn = wornInPlaceOf(wornBy(*world.find(session.role)), rid); worn && worn != item)
            answer->set("wearing", describe(*worn));
    session.sendJson(CsKeys::ACMD_VIEW_ITEM, answer);
}

}  // namespace

static Answers items([](World& world) {
    world.on(CsKeys::QCMD_MY_ITEMS, listItems);
    world.on(CsKeys::QCMD_VIEW_ITEM,
             [&world](Session& session, Role&, Packet& request) { viewItem(world, session, request); });
});

}  // namespace practice
