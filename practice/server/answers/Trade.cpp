#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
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

double valueOf(const std::string& rid) { return Defs::getNumber("item", Utils::getIdFromRid(rid), "value"); }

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
    if (const int level = Defs::getInt("item", Utils::getIdFromRid(rid), "use_lvl");
        isWearable(rid) && level > role.level)
        return session.result(CsKeys::QCMD_USE_ITEM, refused, "达到" + std::to_string(level) + "级才能穿戴它");
    const int left = !isWearable(rid) ? takeItems(role, rid, 1) : wear(role, rid) ? 0 : -1;
    if (left < 0) return session.result(CsKeys::QCMD_USE_ITEM, refused, "没有这件物品");
    tellUsed(session, kind, target, rid, left);
    if (isWearable(rid)) changeClothes(world, role, rid, true);
    drink(world, role, rid);
    world.tell(role.id, World::Deed::uses, Utils::getIdFromRid(rid));
}

void buy(Session& session, Role& role, Packet& request) {
    request.readString();
    const std::string id = request.readString();
    const int count = request.readInt();
    if (count <= 0) return session.result(CsKeys::QCMD_BUY_ITEM_FROM_NPC, refused, "请输入数量");
    if (!pay(session, role, CsKeys::QCMD_BUY_ITEM_FROM_NPC, Currency::money, valueOf(id) * count)) return;
    giveItems(role, id, count);
    session.result(CsKeys::QCMD_BUY_ITEM_FROM_NPC, 0, "购买成功");
}

// The smith forges for the role's faction.
void showArms(Role& role, Record& person) {
    constexpr const char *smith = "r3", *arms[][4] = {{"i1", "i211", "i212", "i213"},
                                                      {"i3", "i221", "i222", "i223"},
                                                      {"i5", "i231", "i232", "i233"}};
    if (Utils::getIdFromRid(person.str("rid")) != smith) return;
    auto wares = make<List>();
    for (const char* weapon : arms[std::clamp(role.faction, 1, 3) - 1]) wares->add(weapon);
    for (const char* armor : {"i241", "i242", "i243"}) wares->add(armor);
    person.set("sis", wares);
}

// Away with so many of an item, for money or as a gift.
void part(int command, bool sold, Session& session, Role& role, Packet& request) {
    if (command != CsKeys::QCMD_DROP_ITEM) request.readString();  // to whom
    const std::string rid = request.readString();
    const int count = request.readInt();
    const Record* item = findItem(role, rid);
    if (item && item->integer("count") == count && isToBeUsed(role, Utils::getIdFromRid(rid)))
        return session.result(command, refused, "任务要用到它，先留着吧");
    const int left = takeItems(role, rid, count);
    if (left < 0) return session.result(command, refused, "数量不足");
    if (sold) earn(role, Currency::money, std::floor(valueOf(rid) / 4) * count);
    session.result(command, 0, sold ? "出售成功" : "赠送成功",
                   makeRecord({{"rid", rid}, {"count", left}, {"money", balanceOf(role, Currency::money)}}));
}

void repair(Session& session, Role& role, Packet& request) {
    constexpr int price = 50, asNew = 100;
    const std::string rid = request.readString();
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
    std::vector<const Record*> goods;
    for (const Value& item : stallOf(*seller)) {
        const std::string kind = Defs::getString("item", Utils::getIdFromRid(item["rid"].str()), "type");
        if (type.empty() || Utils::getItemMainType(kind) == type) goods.push_back(item.record());
    }
    Packet answer;
    for (const std::string& text : {owner, type, subType}) answer.writeString(text);
    answer.writeShort(static_cast<int>(goods.size()));
    for (int i = start; i < std::min<int>(start + most, static_cast<int>(goods.size())); ++i) {
        answer.writeString(goods[i]->str("rid"));
        answer.writeInt(numberOf(*goods[i]));
        answer.writeInt(goods[i]->integer("price"));
    }
    session.send(CsKeys::ACMD_LIST_USER_ITEMS, answer);
}

Record* findGoods(Role& seller, const std::string& rid) {
    for (const Value& item : stallOf(seller))
        if (item["rid"].view() == rid) return item.record();
    return nullptr;
}

// From the stall into somebody's bag. A single piece stays what it is.
void handOver(Role& seller, const Ref<Record>& goods, int count, Role& to) {
    const std::string rid = goods->str("rid");
    const int left = goods->integer("count") - count;
    if (left == 0) std::erase_if(stallOf(seller).items, [&](const Value& item) { return item.record() == goods; });
    goods->set("count", left);
    if (rid.find('@') == std::string::npos) return giveItems(to, rid, count);
    goods->set("count", 1);
    goods->remove("price");
    itemsOf(to).add(goods);
}

void buyFromStall(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_BUY_ITEM_FROM_USER;
    Role* seller = world.find(request.readString());
    const std::string rid = request.readString();
    const int count = request.readInt(), price = request.readInt();
    Record* goods = seller ? findGoods(*seller, rid) : nullptr;
    if (!goods || count <= 0 || goods->integer("count") < count || goods->integer("price") != price)
        return session.result(command, refused, "物品已经不在了");
    if (!pay(session, role, command, Currency::money, double(price) * count)) return;
    handOver(*seller, goods, count, role);
    session.result(command, 0, "购买成功");
}

void hangOn(Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    const int price = request.readInt();
    if (price <= 0) return session.result(CsKeys::QCMD_HANG_ON_ITEM, refused, "请输入价格");
    if (Record* goods = findGoods(role, rid)) {
        goods->set("price", price);
    } else {
        const Ref<Record> item(findItem(role, rid));
        if (!item) return session.result(CsKeys::QCMD_HANG_ON_ITEM, refused, "没有这件物品");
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
    handOver(role, goods, goods->integer("count"), role);
    session.result(CsKeys::QCMD_HANG_OFF_ITEM, 0, "已下架");
}

}  // namespace

static Answers trade([](World& world) {
    world.on(CsKeys::QCMD_USE_ITEM, World::For::player,
             [&world](Session& session, Role& role, Packet& request) { use(world, session, role, request); });
    world.on(CsKeys::QCMD_BUY_ITEM_FROM_NPC, buy);
    world.offers.emplace_back(showArms);
    for (auto [command, sold] : {std::pair(CsKeys::QCMD_SALE_ITEM_TO_NPC, true),
                                 {CsKeys::QCMD_GIVE_ITEM, false},
                                 {CsKeys::QCMD_GIVE_ITEM_TO_NPC, false}})
        world.on(command, [command = command, sold = sold](Session& session, Role& role, Packet& request) {
            part(command, sold, session, role, request);
        });
    world.on(CsKeys::QCMD_LIST_USER_ITEMS,
             [&world](Session& session, Role&, Packet& request) { listStall(world, session, request); });
    world.on(CsKeys::QCMD_BUY_ITEM_FROM_USER, buyFromStall);
    world.on(CsKeys::QCMD_HANG_ON_ITEM, hangOn);
    world.on(CsKeys::QCMD_HANG_OFF_ITEM, hangOff);
    world.on(CsKeys::QCMD_DROP_ITEM, [](Session& session, Role& role, Packet& request) {
        part(CsKeys::QCMD_DROP_ITEM, true, session, role, request);
    });
    world.on(CsKeys::QCMD_REPAIR_EQUIP, repair);
});

}  // namespace practice
