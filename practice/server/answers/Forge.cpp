#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"

// The forge succeeds whenever it is paid. What it did to an item is in the item's `forged`.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;
constexpr double price = 20;

Record& forged(Record& item) {
    if (!item.record("forged")) item.set("forged", make<Record>());
    return *item.record("forged");
}

// The item of the request when the role has it and can pay; else the refusal is sent.
Record* take(int command, Session& session, Role& role, const std::string& rid) {
    Record* item = findItem(role, rid);
    if (!item)
        session.result(command, refused, "没有这件装备");
    else if (!pay(role, price))
        session.result(command, refused, "银两不足");
    else
        return item;
    return nullptr;
}

void raise(int command, const char* key, int by, int most, Session& session, Role& role, Packet& request) {
    Record* item = take(command, session, role, request.readString());
    if (!item) return;
    const int value = std::min(item->integer(key) + by, most);
    const int luck = forged(*item).integer(std::string(key) + "_luck") + 3;
    item->set(key, value);
    forged(*item).set(std::string(key) + "_luck", luck);
    session.result(command, 0, "炼制成功", makeRecord({{key, value}, {"luck", luck}}));
}

void wash(Session& session, Role& role, Packet& request) {
    Record* item = take(CsKeys::QCMD_EQUIP_WASH, session, role, request.readString());
    if (!item) return;
    Record& details = forged(*item);
    const int turn = details.integer("turn") + 1;
    details.set("turn", turn);
    for (const char* key : {"fj_ll", "fj_fh", "fj_hp"}) {
        if (details.flag(std::string(key) + "_lk")) continue;
        details.set(key, 5 + turn * 7 % 16);
        details.set(std::string(key) + "_m", 20);
    }
    session.result(CsKeys::QCMD_EQUIP_WASH, 0, "洗练成功");
}

void lock(Session& session, Role& role, Packet& request) {
    Record* item = findItem(role, request.readString());
    if (!item) return session.result(CsKeys::QCMD_EQUIP_LOCK_ATTR, refused, "没有这件装备");
    Record& details = forged(*item);
    details.set(request.readString() + "_lk", true);
    auto attributes = make<Record>();
    for (const Record::Entry& field : details)
        if (field.key.view().starts_with("fj_")) attributes->set(field.key, field.value);
    session.result(CsKeys::QCMD_EQUIP_LOCK_ATTR, 0, "已锁定", makeRecord({{"fjs", attributes}}));
}

// Holes and links come one after another.
void count(int command, const char* key, int most, Session& session, Role& role, Packet& request) {
    Record* item = take(command, session, role, request.readString());
    if (!item) return;
    forged(*item).set(key, std::min(forged(*item).integer(key) + 1, most));
    session.result(command, 0, "成功");
}

void changeGem(int command, Session& session, Role& role, Packet& request) {
    Record* item = findItem(role, request.readString());
    const std::string gem = request.readString();
    if (!item) return session.result(command, refused, "没有这件装备");
    Record& details = forged(*item);
    if (!details.list("ems")) details.set("ems", makeList({"", "", "", ""}));
    std::vector<Value>& gems = details.list("ems")->items;
    const bool in = command == CsKeys::QCMD_EMBED_ON;
    const auto place = std::find(gems.begin(), gems.end(), Value(in ? "" : gem));
    if (place - gems.begin() >= (in ? details.integer("embc") : 4))
        return session.result(command, refused, "没有空的镶孔");
    if (in && takeItems(role, gem, 1) < 0) return session.result(command, refused, "没有这颗宝石");
    if (!in) giveItems(role, gem, 1);
    *place = in ? gem : "";
    session.result(command, 0, in ? "镶嵌成功" : "已取下");
}

void makeGem(Session& session, Role& role, Packet& request) {
    constexpr int needed = 3;
    const std::string gem = request.readString();
    const int kind = Defs::getInt("item", gem, "btype"), level = Defs::getInt("item", gem, "blvl");
    std::string next;
    for (const Record::Entry& item : *Defs::all->record("item"))
        if (item.value["btype"].integer() == kind && item.value["blvl"].integer() == level + 1) next = item.key.view();
    if (next.empty() || takeItems(role, gem, needed) < 0)
        return session.result(CsKeys::QCMD_MAKE_EMB, refused, "宝石不足");
    giveItems(role, next, 1);
    session.result(CsKeys::QCMD_MAKE_EMB, 0, "合成成功");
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
    const auto on = [&world](int command, auto answer) {
        world.on(command, [command, answer](Session& session, Role& role, Packet& request) {
            answer(command, session, role, request);
        });
    };
    on(CsKeys::QCMD_EQUIP_XJ, [](int command, auto&... all) { raise(command, "xj", 1, 30, all...); });
    on(CsKeys::QCMD_EQUIP_PZ, [](int command, auto&... all) { raise(command, "pz", 2, 8, all...); });
    on(CsKeys::QCMD_MAKE_EMBC, [](int command, auto&... all) { count(command, "embc", 4, all...); });
    on(CsKeys::QCMD_JOIN_EMBC, [](int command, auto&... all) { count(command, "ltc", 3, all...); });
    for (int command : {CsKeys::QCMD_EMBED_ON, CsKeys::QCMD_EMBED_OFF}) on(command, changeGem);
    for (int command : {CsKeys::QCMD_TILIAN_EQUIP, CsKeys::QCMD_RONGLIAN_EQUIP})
        on(command, [](int asked, Session& session, Role&, Packet&) { session.result(asked, refused, "缺少材料"); });
    world.on(CsKeys::QCMD_EQUIP_WASH, wash);
    world.on(CsKeys::QCMD_EQUIP_LOCK_ATTR, lock);
    world.on(CsKeys::QCMD_MAKE_EMB, makeGem);
    world.on(CsKeys::QCMD_QUERY_ITEM_COUNT, countItems);
    world.on(CsKeys::QCMD_QUERY_ATTR, [](Session& session, Role& role, Packet& request) {
        constexpr int xianbi = 1;
        const int asked = request.readByte();
        Packet answer;
        answer.writeByte(asked);
        answer.writeLong(role.state->num(asked == xianbi ? "xianbi" : "money"));
        session.send(CsKeys::ACMD_QUERY_ATTR, answer);
    });
});

}  // namespace practice
