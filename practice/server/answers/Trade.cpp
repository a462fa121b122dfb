/*
 * Moves items and money between bags, stalls and the village's traders, and handles using and
 * repairing. Each handler reads its request in the fixed order of the fields, makes all checks
 * that can refuse, and only then changes anything; where something is paid, `pay` is the last
 * check. `reasonToKeep` decides whether items may go, and `handOver` is the one way from one role
 * to another. Goods on a stall are the very records that lay in the bag, with a `price` added, and
 * are no longer in the bag.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"
#include "practice/server/Start.h"

// Items are used, bought, sold, given away, and offered on stalls: `state["stall"]`, records with `rid`, `count` and
// `price`.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::Utils;

namespace {

constexpr int refused = 1;

// The price for one piece: traders sell at it, and buy at a quarter of it.
double valueOf(const std::string& rid) { return Defs::getNumber("item", Utils::getIdFromRid(rid), "value"); }

// The first function makes an empty stall, the second one with three goods. The `@9` marks a
// numbered single piece, so its count is 1.
const Start stall(
    "stall", [](const Role&) { return make<List>(); },
    [](const Role&) {
        auto goods = make<List>();
        for (auto [rid, count, price] : {std::tuple("i31", 20, 12), {"i41", 3, 150}, {"i12@9", 1, 900}})
            goods->add(makeRecord({{"rid", rid}, {"count", count}, {"price", price}}));
        return goods;
    });
List& stallOf(Role& role) { return stall.list(role); }

// What cannot be used by itself, and what to do with it.
const char* otherUseOf(const std::string& rid) {
    // Null means that the item can be used directly. The type is matched partly by its beginning,
    // so `baoshi` and `etc` cover whole families.
    const std::string type = Defs::getString("item", Utils::getIdFromRid(rid), "type");
    if (isForPets(rid)) return "这是给宠物的，请在宠物窗口里使用";
    if (type == "mount") return "这是给坐骑的，请在坐骑窗口里使用";
    if (type == "shen") return "这是给天神的，请在天神窗口里使用";
    if (type.starts_with("baoshi")) return "打开人物窗口，点一件装备，再点“镶嵌”";
    if (type.starts_with("etc") || type == "renwu" || type == "ronglian") return "它不能直接使用，先留着吧";
    return nullptr;
}

void use(World& world, Session& session, Role& role, Packet& request) {
    const int kind = request.readByte();
    const std::string target = request.readString(), rid = request.readString();
    if (const char* advice = otherUseOf(rid)) return session.result(CsKeys::QCMD_USE_ITEM, refused, advice);
    // Only wearable things are held to the level; for others `use_lvl` is read but does not
    // matter.
    if (const int level = Defs::getInt("item", Utils::getIdFromRid(rid), "use_lvl");
        isWearable(rid) && level > role.level)
        return session.result(CsKeys::QCMD_USE_ITEM, refused, "达到" + std::to_string(level) + "级才能穿戴它");
    // What is left after the use: for a consumable the rest that `takeItems` reports, for a worn
    // piece 0, and -1 if it could not be put on. Anything below 0 means that he does not have it.
    const int left = !isWearable(rid) ? takeItems(role, rid, 1) : wear(role, rid) ? 0 : -1;
    if (left < 0) return session.result(CsKeys::QCMD_USE_ITEM, refused, "没有这件物品");
    tellUsed(session, kind, target, rid, left);
    if (isWearable(rid)) changeClothes(world, role, rid, true);
    drink(world, role, rid);
    // Witnesses get the plain item id, without the number of the piece.
    world.tell(role.id, World::Deed::uses, Utils::getIdFromRid(rid));
}

constexpr const char* full = "背包满了，先腾出些地方吧";

void buy(Session& session, Role& role, Packet& request) {
    // The first string is not needed, but must be read to reach the id behind it.
    request.readString();
    const std::string id = request.readString();
    const int count = request.readInt();
    if (count <= 0) return session.result(CsKeys::QCMD_BUY_ITEM_FROM_NPC, refused, "请输入数量");
    if (!hasRoomFor(role, id, count)) return session.result(CsKeys::QCMD_BUY_ITEM_FROM_NPC, refused, full);
    // Room was checked before, so nobody pays for what he cannot carry. The product is a `double`
    // and cannot overflow as an `int` would.
    if (!pay(session, role, CsKeys::QCMD_BUY_ITEM_FROM_NPC, Currency::money, valueOf(id) * count)) return;
    giveItems(role, id, count);
    session.result(CsKeys::QCMD_BUY_ITEM_FROM_NPC, 0, "购买成功");
}

// The smith forges for the role's faction.
void showArms(Role& role, Record& person) {
    // One row per faction, the weapon first. Faction 2 reads the row that begins with i3; numbers
    // outside 1 to 3 are clamped to the nearest row.
    constexpr const char *smith = "r3", *arms[][4] = {{"i1", "i211", "i212", "i213"},
                                                      {"i3", "i221", "i222", "i223"},
                                                      {"i5", "i231", "i232", "i233"}};
    // Called with other persons, too; they stay as they are.
    if (Utils::getIdFromRid(person.str("rid")) != smith) return;
    auto wares = make<List>();
    for (const char* weapon : arms[std::clamp(role.faction, 1, 3) - 1]) wares->add(weapon);
    for (const char* armor : {"i241", "i242", "i243"}) wares->add(armor);
    person.set("sis", wares);
}

// Why so many of an item have to stay with him; null when he can part with them.
const char* reasonToKeep(Role& role, const std::string& rid, int count, bool toOthers) {
    const Record* item = findItem(role, rid);
    const std::string id = Utils::getIdFromRid(rid);
    if (!item || count <= 0 || item->integer("count") < count) return "数量不足";
    // With 5 in the bag and 3 needed for a quest, 2 may go; a third would leave only 2 and is
    // refused.
    if (item->integer("count") - count < neededOf(role, id)) return "任务要用到它，先留着吧";
    // Bound items stay out of other people's hands, but may be sold to a trader.
    return toOthers && Defs::getInt("item", id, "bd") ? "它不可交易和赠送，留着自己用吧" : nullptr;
}

// Out of one's bag or off his stall into somebody's bag. A single piece stays what it is, but gets another number: the
// bag may hold one with the same.
void handOver(Role& from, const Ref<Record>& goods, int count, Role& to) {
    // The caller must have checked the count and the room. `goods` is a `Ref`, so the record lives
    // on after it is erased from its list.
    const std::string rid = goods->str("rid");
    const int left = goods->integer("count") - count;
    // The record lies in one of the two lists, and the caller does not say which. It is compared
    // by identity, so another with equal contents stays.
    for (List* place : {&itemsOf(from), &stallOf(from)})
        if (left == 0) std::erase_if(place->items, [&](const Value& item) { return item.record() == goods; });
    // Stacks are not moved as records: the count goes down here and is added in the other bag.
    // Only single pieces travel as they are, with their details.
    if (!isSingle(rid)) {
        goods->set("count", left);
        return giveItems(to, rid, count);
    }
    // One's own piece, coming back from the stall, keeps its number.
    if (&from != &to) goods->set("rid", nameForPiece(to, Utils::getIdFromRid(rid)));
    // The price belongs to the stall and must not follow the piece into a bag.
    goods->remove("price");
    itemsOf(to).add(goods);
}

std::string inWords(const std::string& rid, int count) {
    return nameOf(Utils::getIdFromRid(rid)) + "×" + std::to_string(count);
}

void give(World& world, Role& role, const Ref<Record>& item, int count, Role& to) {
    // Copied first, because `handOver` may give the record another number.
    const std::string rid = item->str("rid");
    handOver(role, item, count, to);
    const Ref<Session> there = world.sessionOf(to.id);
    if (!there) return;  // he finds it when he comes back
    showGain(*there, Utils::getIdFromRid(rid), count);
    notify(*there, role.name + "送给你" + inWords(rid, count));
}

// Away with so many of an item, for money or as a gift.
void part(World& world, int command, Session& session, Role& role, Packet& request) {
    // Dropping counts as selling and is paid for in the same way. Giving to a person of the
    // village falls under neither branch: the items go and no money comes.
    const bool sold = command == CsKeys::QCMD_SALE_ITEM_TO_NPC || command == CsKeys::QCMD_DROP_ITEM;
    // A drop request has no recipient in front; reading one would shift all fields behind it.
    const std::string whom = command == CsKeys::QCMD_DROP_ITEM ? "" : request.readString();
    const std::string rid = request.readString();
    const int count = request.readInt();
    if (const char* reason = reasonToKeep(role, rid, count, !sold)) return session.result(command, refused, reason);
    // Held by a `Ref`, and the rest worked out beforehand, since both ways below may take the
    // record out of the bag.
    const Ref<Record> item(findItem(role, rid));
    const int left = item->integer("count") - count;
    if (command == CsKeys::QCMD_GIVE_ITEM) {
        Role* to = world.find(whom);
        if (!to) return session.result(command, refused, "没有这个人");
        if (!hasRoomFor(*to, rid, count)) return session.result(command, refused, "对方的背包满了，改天再送吧");
        give(world, role, item, count, *to);
    } else {
        takeItems(role, rid, count);
    }
    // Rounded down for each piece, not for the sum: three pieces of value 10 bring 2 each, so 6
    // and not 7.
    if (sold) earn(role, Currency::money, std::floor(valueOf(rid) / 4) * count);
    session.result(command, 0, sold ? "出售成功" : "赠送成功",
                   makeRecord({{"rid", rid}, {"count", left}, {"money", balanceOf(role, Currency::money)}}));
}

void repair(Session& session, Role& role, Packet& request) {
    constexpr int price = 50, asNew = 100;
    const std::string rid = request.readString();
    // Looked up before paying, so a wrong name costs nothing. The price is the same for any item
    // and any wear.
    Record* item = findOwned(role, rid);
    if (!item) return session.result(CsKeys::QCMD_REPAIR_EQUIP, refused, "没有这件物品");
    if (!pay(session, role, CsKeys::QCMD_REPAIR_EQUIP, Currency::money, price)) return;
    detailsOf(*item).set("nj", asNew);
    session.result(CsKeys::QCMD_REPAIR_EQUIP, 0, "修理好了");
}

void listStall(World& world, Session& session, Packet& request) {
    const std::string owner = request.readString(), type = request.readString(), subType = request.readString();
    const int start = request.readShort(), most = request.readUnsignedByte();
    Role* seller = world.find(owner);
    if (!seller) return session.result(CsKeys::QCMD_LIST_USER_ITEMS, refused, "对方没有摆摊");
    // Filtered by type before the page is cut out. An empty type takes everything; `subType` is
    // only sent back.
    std::vector<const Record*> goods;
    for (const Value& item : stallOf(*seller)) {
        const std::string kind = Defs::getString("item", Utils::getIdFromRid(item["rid"].str()), "type");
        if (type.empty() || Utils::getItemMainType(kind) == type) goods.push_back(item.record());
    }
    Packet answer;
    for (const std::string& text : {owner, type, subType}) answer.writeString(text);
    // The number of all matching goods, not of those on this page: with 14 goods, start 10 and
    // most 10, it says 14 and four follow.
    answer.writeShort(static_cast<int>(goods.size()));
    for (int i = start; i < std::min<int>(start + most, static_cast<int>(goods.size())); ++i) {
        answer.writeString(goods[i]->str("rid"));
        answer.writeInt(numberOf(*goods[i]));
        answer.writeInt(goods[i]->integer("price"));
    }
    session.send(CsKeys::ACMD_LIST_USER_ITEMS, answer);
}

// Needs the full name with the number of the piece. The stall owns the record; null if it is not
// there.
Record* findGoods(Role& seller, const std::string& rid) {
    for (const Value& item : stallOf(seller))
        if (item["rid"].view() == rid) return item.record();
    return nullptr;
}

void buyFromStall(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_BUY_ITEM_FROM_USER;
    Role* seller = world.find(request.readString());
    const std::string rid = request.readString();
    const int count = request.readInt(), price = request.readInt();
    Record* goods = seller ? findGoods(*seller, rid) : nullptr;
    // The buyer sends the price he saw. If the seller has changed it since, the purchase is
    // refused rather than made at another price.
    if (!goods || count <= 0 || goods->integer("count") < count || goods->integer("price") != price)
        return session.result(command, refused, "物品已经不在了");
    if (!hasRoomFor(role, rid, count)) return session.result(command, refused, full);
    if (!pay(session, role, command, Currency::money, double(price) * count)) return;
    handOver(*seller, goods, count, role);
    // The seller gets the full amount. `rid` is still the name that was asked for, even if the
    // piece has a new number by now.
    hand(world, *seller, double(price) * count, role.name + "买走了" + inWords(rid, count));
    session.result(command, 0, "购买成功");
}

void hangOn(Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    const int price = request.readInt();
    if (price <= 0) return session.result(CsKeys::QCMD_HANG_ON_ITEM, refused, "请输入价格");
    // What already hangs there only gets a new price.
    if (Record* goods = findGoods(role, rid)) {
        goods->set("price", price);
    } else {
        const Ref<Record> item(findItem(role, rid));
        if (!item) return session.result(CsKeys::QCMD_HANG_ON_ITEM, refused, "没有这件物品");
        // The whole stack goes onto the stall, so a single piece of it needed for a quest holds
        // back all.
        if (const char* reason = reasonToKeep(role, rid, item->integer("count"), true))
            return session.result(CsKeys::QCMD_HANG_ON_ITEM, refused, reason);
        // The same record moves over, and the `Ref` keeps it alive between the lists. It must
        // leave the bag, or it could be sold twice.
        item->set("price", price);
        stallOf(role).add(item);
        std::erase_if(itemsOf(role).items, [&](const Value& one) { return one.record() == item; });
    }
    session.result(CsKeys::QCMD_HANG_ON_ITEM, 0, "挂售成功");
}

void hangOff(Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    Record* goods = findGoods(role, rid);
    if (!goods) return session.result(CsKeys::QCMD_HANG_OFF_ITEM, refused, "没有这件物品");
    if (!hasRoomFor(role, rid, 1)) return session.result(CsKeys::QCMD_HANG_OFF_ITEM, refused, full);
    // All that is left comes back, from the role to himself, so a single piece keeps its number.
    handOver(role, goods, goods->integer("count"), role);
    session.result(CsKeys::QCMD_HANG_OFF_ITEM, 0, "已下架");
}

}  // namespace

static Answers trade([](World& world) {
    world.on(CsKeys::QCMD_USE_ITEM, World::For::player,
             [&world](Session& session, Role& role, Packet& request) { use(world, session, role, request); });
    world.on(CsKeys::QCMD_BUY_ITEM_FROM_NPC, buy);
    world.offers.emplace_back(showArms);
    // Four commands share one handler, which tells them apart by the captured number.
    for (int command :
         {CsKeys::QCMD_SALE_ITEM_TO_NPC, CsKeys::QCMD_DROP_ITEM, CsKeys::QCMD_GIVE_ITEM, CsKeys::QCMD_GIVE_ITEM_TO_NPC})
        world.on(command, [&world, command](Session& session, Role& role, Packet& request) {
            part(world, command, session, role, request);
        });
    world.on(CsKeys::QCMD_LIST_USER_ITEMS,
             [&world](Session& session, Role&, Packet& request) { listStall(world, session, request); });
    world.on(CsKeys::QCMD_BUY_ITEM_FROM_USER, buyFromStall);
    world.on(CsKeys::QCMD_HANG_ON_ITEM, hangOn);
    world.on(CsKeys::QCMD_HANG_OFF_ITEM, hangOff);
    world.on(CsKeys::QCMD_REPAIR_EQUIP, repair);
});

}  // namespace practice
