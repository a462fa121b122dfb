#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Purse.h"
#include "stage/loop/Clock.h"

// The forge: whatever is done costs money, and much of it can fail, which brings luck.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::Utils;

namespace {

constexpr int refused = 1, highestStars = 30, highestQuality = 8;
constexpr const char* ore = "i54";  // is used up when equipment is refined

// The item of the request when the role has it and can pay; else the refusal is sent.
Record* take(int command, double price, Session& session, Role& role, const std::string& rid) {
    Record* item = findOwned(role, rid);
    if (!item) session.result(command, refused, "没有这件装备");
    if (!item || !pay(session, role, command, Currency::money, price)) return nullptr;
    tellBalance(session, role, Currency::money);
    return item;
}

std::string kindOf(const std::string& rid) {
    return Utils::getItemSubType(Defs::getString("item", Utils::getIdFromRid(rid), "type"));
}

// A try; luck makes up for those that failed.
bool succeeds(Record& details, const char* luck, int chance) {
    const int had = details.integer(luck);
    const bool good = Chance::between(1, 100) <= chance + had;
    details.set(luck, good ? 0 : std::min(had + 5, mostLuck));
    return good;
}

void raiseStars(int command, Session& session, Role& role, Packet& request) {
    Record* item = take(command, 100, session, role, request.readString());
    if (!item) return;
    const int stars = item->integer("xj");
    if (stars >= highestStars) return session.result(command, refused, "已经是最高星级");
    const bool good = succeeds(detailsOf(*item), "xj_luck", 110 - 7 * stars);
    item->set("xj", stars + good);
    temper(*item);
    session.result(command, 0, good ? "冲星成功" : "冲星失败，幸运值提高了",
                   makeRecord({{"xj", stars + good}, {"luck", detailsOf(*item).get("xj_luck")}}));
}

void changeQuality(int command, Session& session, Role& role, Packet& request) {
    Record* item = take(command, 200, session, role, request.readString());
    if (!item) return;
    const int quality = item->integer("pz");
    if (quality >= highestQuality) return session.result(command, refused, "已经是最高品质");
    const bool good = succeeds(detailsOf(*item), "pz_luck", 60 - 5 * quality);
    item->set("pz", quality + (good ? 2 : 0));
    temper(*item);
    session.result(command, 0, good ? "品质提升了" : "品质没有变化，幸运值提高了",
                   makeRecord({{"pz", item->get("pz")}, {"luck", detailsOf(*item).get("pz_luck")}}));
}

void wash(int command, Session& session, Role& role, Packet& request) {
    constexpr int most = 20;
    Record* item = take(command, 100, session, role, request.readString());
    if (!item) return;
    Record& details = detailsOf(*item);
    for (const std::string key : {"fj_ll", "fj_fh", "fj_hp"}) {
        if (details.flag(key + "_lk")) continue;
        details.set(key, Chance::between(1, most));
        details.set(key + "_m", most);
    }
    session.result(command, 0, "洗练成功");
}

void lock(int command, Session& session, Role& role, Packet& request) {
    Record* item = take(command, 50, session, role, request.readString());
    if (!item) return;
    Record& details = detailsOf(*item);
    details.set(request.readString() + "_lk", true);
    auto attributes = make<Record>();
    for (const Record::Entry& field : details)
        if (field.key.view().starts_with("fj_")) attributes->set(field.key, field.value);
    session.result(command, 0, "已锁定", makeRecord({{"fjs", attributes}}));
}

// What stars and quality are drawn out into and melted in from. Their record says from what `kind` of equipment.
constexpr struct { const char *field, *material; } essences[] = {{"xj", "i55"}, {"pz", "i56"}};

void refine(int command, Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    const Record* piece = findOwned(role, rid);
    if (piece && !piece->integer("xj") && !piece->integer("pz"))
        return session.result(command, refused, "这件装备没有可以提炼的属性");
    if (!findItem(role, ore)) return session.result(command, refused, "提炼需要一块寒铁矿");
    Record* item = take(command, 200, session, role, rid);
    if (!item) return;
    takeItems(role, ore, 1);
    for (auto [field, material] : essences) {
        const int value = item->integer(field);
        if (!value) continue;
        const int number = role.state->integer("refined", 100) + 1;
        role.state->set("refined", number);
        itemsOf(role).add(makeRecord({{"rid", std::string(material) + "@" + std::to_string(number)},
                                      {"count", 1},
                                      {field, value},
                                      {"kind", kindOf(rid)}}));
        item->set(field, 0);
    }
    temper(*item);
    session.result(command, 0, "提炼成功");
}

// The higher value stays.
void smelt(int command, Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString(), material = request.readString();
    const Record* essence = findItem(role, material);
    if (!essence || !essence->has("kind")) return session.result(command, refused, "请先放入熔炼材料");
    if (essence->str("kind") != kindOf(rid)) return session.result(command, refused, "它不是从这种装备里提炼出来的");
    Record* item = take(command, 200, session, role, rid);
    if (!item) return;
    for (const auto& one : essences)
        item->set(one.field, std::max(item->integer(one.field), essence->integer(one.field)));
    temper(*item);
    takeItems(role, material, 1);
    session.result(command, 0, "熔炼成功");
}

// ---- holes and gems

// Holes and links come one after another.
void addOne(int command, const char* key, int most, const char* done, Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    Record* piece = findOwned(role, rid);
    if (piece && detailsOf(*piece).integer(key) >= most) return session.result(command, refused, "已经全部完成");
    Record* item = take(command, 100, session, role, rid);
    if (!item) return;
    detailsOf(*item).set(key, detailsOf(*item).integer(key) + 1);
    session.result(command, 0, done);
}

void changeGem(World& world, int command, Session& session, Role& role, Packet& request) {
    constexpr size_t holes = 4;
    Record* item = findOwned(role, request.readString());
    const std::string gem = request.readString();
    if (!item) return session.result(command, refused, "没有这件装备");
    Record& details = detailsOf(*item);
    if (!details.list("ems")) details.set("ems", makeList({}));
    std::vector<Value>& gems = details.list("ems")->items;
    gems.resize(holes, "");
    const bool in = command == CsKeys::QCMD_EMBED_ON;
    if (in && Utils::getItemMainType(Defs::getString("item", gem, "type")) != "baoshi")
        return session.result(command, refused, "只能镶嵌宝石");
    const auto place = std::find(gems.begin(), gems.end(), Value(in ? "" : gem));
    if (place - gems.begin() >= (in ? details.integer("embc") : static_cast<int>(holes)))
        return session.result(command, refused, in ? "没有空的镶孔，请先打孔" : "没有这颗宝石");
    if (in && takeItems(role, gem, 1) < 0) return session.result(command, refused, "没有这颗宝石");
    if (!in) giveItems(role, gem, 1);
    *place = in ? gem : "";
    updateHealth(world, role);
    session.result(command, 0, in ? "镶嵌成功" : "已取下");
}

void makeGem(int command, Session& session, Role& role, Packet& request) {
    constexpr int needed = 3;
    constexpr double prices[] = {20000, 50000, 150000, 300000, 500000, 1000000, 2000000};
    const std::string gem = request.readString();
    const int kind = Defs::getInt("item", gem, "btype"), level = Defs::getInt("item", gem, "blvl");
    std::string next;
    for (const Record::Entry& item : *Defs::all->record("item"))
        if (item.value["btype"].integer() == kind && item.value["blvl"].integer() == level + 1) next = item.key.view();
    const Record* gems = findItem(role, gem);
    if (next.empty() || !gems || gems->integer("count") < needed) return session.result(command, refused, "宝石不足");
    if (!pay(session, role, command, Currency::money, prices[level - 1])) return;
    takeItems(role, gem, needed);
    giveItems(role, next, 1);
    session.result(command, 0, "合成成功");
}

void countItems(Session& session, Role& role, Packet& request) {
    Packet answer;
    while (request.bytesAvailable() > 0) {
        const std::string id = request.readString();
        const Record* item = findItem(role, id);
        answer.writeString(id);
        answer.writeInt(item ? item->integer("count") : 0);
    }
    session.send(CsKeys::ACMD_QUERY_ITEM_COUNT, answer);
}

}  // namespace

static Answers forge([](World& world) {
    const auto gems = [&world](int command, Session& session, Role& role, Packet& request) {
        changeGem(world, command, session, role, request);
    };
    world.on(CsKeys::QCMD_EQUIP_XJ, raiseStars);
    world.on(CsKeys::QCMD_EQUIP_PZ, changeQuality);
    world.on(CsKeys::QCMD_EQUIP_WASH, wash);
    world.on(CsKeys::QCMD_EQUIP_LOCK_ATTR, lock);
    world.on(CsKeys::QCMD_TILIAN_EQUIP, refine);
    world.on(CsKeys::QCMD_RONGLIAN_EQUIP, smelt);
    world.on(CsKeys::QCMD_MAKE_EMBC, [](int command, auto&... all) { addOne(command, "embc", 4, "打孔成功", all...); });
    world.on(CsKeys::QCMD_JOIN_EMBC, [](int command, auto&... all) { addOne(command, "ltc", 3, "连通成功", all...); });
    for (int command : {CsKeys::QCMD_EMBED_ON, CsKeys::QCMD_EMBED_OFF}) world.on(command, gems);
    world.on(CsKeys::QCMD_MAKE_EMB, makeGem);
    world.on(CsKeys::QCMD_QUERY_ITEM_COUNT, countItems);
});

}  // namespace practice
