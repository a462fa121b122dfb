#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Company.h"
#include "practice/server/Start.h"

// The lists that players keep of others: `state["friends"]`, a list of ids under the number that each list has.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;
enum Kind { FRIENDS, BLACKLIST, ENEMIES, RECENT, GAME_MASTERS = 5 };
constexpr const char* gameMaster = "u100";

// Who has been around for a while knows people.
const Start lists("friends", [](const Role& role) {
    const bool known = role.level >= 10 && !role.account.empty();
    const auto some = [&](std::initializer_list<const char*> ids) {
        auto list = make<List>();
        for (const char* id : ids)
            if (known && id != role.id) list->add(id);
        return list;
    };
    return makeRecord({{"0", some({"u1", "u2", "u102", "u103", "u105", "u109"})},
                       {"1", some({"u111"})},
                       {"2", some({"u107", "u108"})},
                       {"3", some({"u104", "u106"})},
                       {"5", makeList({gameMaster})}});
});

List& listOf(const Role& role, int kind) {
    Record& all = lists.record(role);
    const std::string key = std::to_string(kind);
    if (!all.list(key)) all.set(key, make<List>());
    return *all.list(key);
}

bool has(const Role& role, int kind, const std::string& id) {
    return std::ranges::any_of(listOf(role, kind), [&](const Value& one) { return one.view() == id; });
}

void remove(const Role& role, int kind, const std::string& id) {
    std::erase_if(listOf(role, kind).items, [&](const Value& one) { return id == "*" || one.view() == id; });
}

void add(const Role& role, int kind, const std::string& id) {
    if (!has(role, kind, id)) listOf(role, kind).add(id);
}

void befriend(const Role& one, const Role& other) {
    for (const auto& [who, whom] : {std::pair(&one, &other), std::pair(&other, &one)}) {
        remove(*who, BLACKLIST, whom->id);
        add(*who, FRIENDS, whom->id);
    }
}

Value entryOf(World& world, const Role& role) {
    const Figure* figure = world.land->figureOf(role.id);
    const bool around = isAround(world, role);
    const std::string place = figure ? core::Defs::getString("scene", figure->scene, "name") : around ? "闭关" : "离线";
    return makeRecord({{"i", role.id},
                       {"n", role.name},
                       {"m", around},
                       {"p", role.vip},
                       {"d", std::to_string(role.level) + "级  " + place},
                       {"f", role.faction},
                       {"g", role.sex}});
}

void show(World& world, Session& session, const Role& role, Packet& request) {
    auto entries = make<List>();
    for (const Value& id : listOf(role, request.readUnsignedByte()))
        if (const Role* other = world.find(id.str())) entries->add(entryOf(world, *other));
    session.sendJson(CsKeys::ACMD_FRIENDS, makeRecord({{"es", entries}}));
}

void addToList(World& world, Session& session, const Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_ADD_FRIEND;
    const int kind = request.readUnsignedByte();
    const Role* other = world.find(request.readString());
    if (!other) return session.result(command, refused, "没有这个人");
    if (other->id == role.id) return session.result(command, refused, "不能添加自己");
    if (has(role, kind, other->id)) return session.result(command, refused, other->name + "已经在名单里了");
    if (kind != FRIENDS) {
        remove(role, FRIENDS, other->id);
        add(role, kind, other->id);
        return session.result(command, 0, other->name + "已加入黑名单");
    }
    if (world.isPlayed(*other)) {
        if (!propose(world, other->id, role.name + "想和你做朋友", "befriend", role.id))
            return session.result(command, refused, other->name + "不在线，等他上线再试试");
        return session.result(command, 0, "已告诉" + other->name + "，等他答复");
    }
    world.soon(role.id, [other](Session& session, Role& role) {
        if (!isFriendly(*other)) return session.result(command, refused, other->name + "还不认识你，先一起组队试试");
        befriend(role, *other);
        session.result(command, 0, other->name + "成了你的好友");
    });
}

void find(World& world, Session& session, Packet& request) {
    constexpr size_t most = 20;
    const std::string name = request.readString();
    auto found = make<List>();
    for (std::deque<Role>* all : {&world.roles, &world.people})
        for (const Role& one : *all)
            if (one.name.find(name) != std::string::npos && found->size() < most)
                found->add(makeRecord({{"i", one.id},
                                       {"n", one.name},
                                       {"f", one.faction},
                                       {"g", one.sex},
                                       {"l", one.level},
                                       {"v", one.level}}));
    if (found->size() == 0)
        session.result(CsKeys::QCMD_FIND_USER, refused, "没有找到这个玩家，换个名字试试");
    else
        session.sendJson(CsKeys::ACMD_FIND_USERS, makeRecord({{"es", found}}));
}

}  // namespace

void meet(const Role& one, const Role& other) {
    constexpr size_t most = 20;
    for (const auto& [who, whom] : {std::pair(&one, &other), std::pair(&other, &one)}) {
        remove(*who, RECENT, whom->id);
        std::vector<Value>& recent = listOf(*who, RECENT).items;
        recent.insert(recent.begin(), whom->id);
        if (recent.size() > most) recent.resize(most);
    }
}

static Answers friends([](World& world) {
    world.people.push_back({.id = gameMaster, .name = "[GM]小岚", .sex = 2, .level = 99, .account = ""});
    world.on(CsKeys::QCMD_FRIENDS, show);
    world.on(CsKeys::QCMD_ADD_FRIEND, addToList);
    world.on(CsKeys::QCMD_REMOVE_FRIEND, [](Session& session, Role& role, Packet& request) {
        const int kind = request.readUnsignedByte();
        remove(role, kind, request.readString());
        session.result(CsKeys::QCMD_REMOVE_FRIEND, 0, "已从名单中删除");
    });
    world.on(CsKeys::QCMD_FIND_USER,
             [&world](Session& session, Role&, Packet& request) { find(world, session, request); });
    world.touches["befriend"] = [&world](Session& session, Role& role, const Words& words) {
        const Role* other = world.find(words.back());
        if (!other || !world.isPlayed(*other)) return;
        befriend(role, *other);
        session.result(CsKeys::QCMD_ADD_FRIEND, 0, other->name + "成了你的好友");
        if (const Ref<Session> asked = world.sessionOf(other->id))
            asked->result(CsKeys::QCMD_ADD_FRIEND, 0, role.name + "成了你的好友");
    };
});

}  // namespace practice
