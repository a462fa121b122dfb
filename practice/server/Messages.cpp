#include "practice/server/Messages.h"

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "practice/server/World.h"

namespace practice {

using core::Defs;

namespace {

constexpr int monsterFlag = 4, fighting = 2;

Ref<List> equipsOf(const Role& role) {
    static const char* const weapons[] = {"i1", "i3", "i5"};
    const Value worn = role.state->get("equips");
    if (worn.list()) return worn.list();
    return makeList({makeRecord({{"rid", std::string(weapons[(role.faction + 2) % 3]) + "@" + role.id}}),
                     makeRecord({{"rid", "i11@" + role.id}})});
}

// What the role has learnt: every trick that a player can use by himself.
Ref<List> skillsOf(const Role& role) {
    if (List* learnt = role.state->list("skills")) return learnt;
    auto skills = make<List>();
    for (const char* id : {"k10.1", "k10.2", "k20.1"})
        skills->add(makeRecord({{"kid", id},
                                {"ct", Defs::getNumber("trick", id, "cool_time")},
                                {"dep", 5},
                                {"range", Defs::getInt("trick", id, "range")}}));
    return skills;
}

}  // namespace

Ref<Record> otherUserRecord(const Role& role, const Figure& figure) {
    return makeRecord({{"id", role.id},
                       {"ind", figure.index},
                       {"x", figure.cell.x},
                       {"y", figure.cell.y},
                       {"env", figure.env},
                       {"na", role.name},
                       {"fc", role.faction},
                       {"sex", role.sex},
                       {"lv", role.level},
                       {"hp", figure.hp},
                       {"mhp", figure.maxHp},
                       {"eqs", equipsOf(role)}});
}

Ref<Record> userRecord(const Role& role, const Visitor& visitor) {
    constexpr int mana = 200;
    Ref<Record> user = otherUserRecord(role, visitor);
    for (auto [key, value] : {std::pair("sf", 1), {"mp", mana}, {"mmp", mana}, {"ex", 0}, {"uex", 1000}})
        user->set(key, value);
    user->set("mny", role.state->get("money").integer64(0));
    user->set("kts", skillsOf(role));
    const Value settings = role.state->get("settings");
    user->set("psn", settings.record() ? settings : makeRecord({{"hideOtherPlayers", "0"}, {"hideOtherEffects", "0"}}));
    return user;
}

void addCompanions(const Role& role, const Visitor& owner, List& pets, List& mounts, List& gods) {
    static const Value usual = makeRecord({{"pet", "p1"}, {"mount", "m1"}, {"god", "g1"}});
    const Value chosen = role.state->get("out"), &out = chosen.record() ? chosen : usual;
    for (auto [kind, list] : {std::pair("pet", &pets), {"mount", &mounts}, {"god", &gods}}) {
        const std::string id = out[kind].str();
        if (!id.empty())
            list->add(makeRecord({{"rid", id + "@" + role.id},
                                  {"ind", owner.index},
                                  {"x", owner.cell.x},
                                  {"y", owner.cell.y},
                                  {"own", owner.index},
                                  {"sta", fighting}}));
    }
}

void writePath(Packet& body, const std::vector<Cell>& cells) {
    constexpr int end = 3;
    auto code = [](int32_t from, int32_t to) { return to > from ? 1 : to < from ? 2 : 0; };
    body.writeShort(cells[0].x);
    body.writeShort(cells[0].y);
    for (size_t i = 1; i < cells.size(); i += 2) {
        auto step = [&](size_t to) {
            return code(cells[to - 1].x, cells[to].x) | code(cells[to - 1].y, cells[to].y) << 2;
        };
        body.writeByte(step(i) | (i + 1 < cells.size() ? step(i + 1) : end) << 4);
    }
}

std::vector<Cell> readPath(Packet& body) {
    constexpr int end = 3;
    auto change = [](int code) { return code == 2 ? -1 : code; };
    Cell cell{body.readUnsignedShort(), 0};
    cell.y = body.readUnsignedShort();
    std::vector<Cell> cells{cell};
    while (body.bytesAvailable() > 0) {
        int steps = body.readUnsignedByte();
        for (int i = 0; i < 2; ++i, steps >>= 4) {
            if ((steps & 3) == end) return cells;
            cell = {cell.x + change(steps & 3), cell.y + change(steps >> 2 & 3)};
            cells.push_back(cell);
        }
    }
    return cells;
}

namespace {

void writeHead(Packet& body, const Figure& figure, const std::string& shownName) {
    body.writeString(figure.scene);
    body.writeString(figure.name);
    body.writeShort(figure.index);
    body.writeShort(figure.cell.x);
    body.writeShort(figure.cell.y);
    body.writeShort(figure.env);
    body.writeString(shownName);
}

void writeHealth(Packet& body, const Figure& figure) {
    body.writeByte(2);
    body.writeByte(mv::ATTR_MAX_HP);
    body.writeInt(figure.maxHp);
    body.writeByte(mv::ATTR_HP);
    body.writeInt(figure.hp);
}

}  // namespace

Packet addUserMessage(const Role& role, const Visitor& visitor) {
    Packet body;
    writeHead(body, visitor, role.name);
    body.writeString("");  // title
    body.writeByte(role.faction);
    body.writeByte(role.sex);
    body.writeString(role.nation);
    body.writeByte(0);     // fights other players
    body.writeString("");  // team
    body.writeByte(0);     // flags
    Ref<List> equips = equipsOf(role);
    body.writeByte(int(equips->size()));
    for (const Value& item : *equips) body.writeString(item["rid"].str());
    writeHealth(body, visitor);
    return body;
}

Packet addMonsterMessage(const Monster& monster) {
    Packet body;
    writeHead(body, monster, Defs::getString("robot", game::UtilsStr::getIdFromRid(monster.name), "name"));
    body.writeString("");  // another figure
    body.writeByte(0);     // task
    body.writeShort(0);    // traits
    body.writeByte(0);     // trial
    body.writeByte(monsterFlag);
    writeHealth(body, monster);
    return body;
}

Packet attackMessage(const Figure& attacker, const Figure& target, const std::string& skill,
                     const std::vector<std::pair<int, int>>& changes) {
    constexpr int shakes = 1, strongHit = 25;
    Packet body;
    body.writeString(skill);
    body.writeByte(attacker.kind);
    body.writeShort(attacker.index);
    body.writeByte(target.kind);
    body.writeShort(target.index);
    body.writeShort(target.cell.x);
    body.writeShort(target.cell.y);
    body.writeShort(changes.front().second <= -strongHit ? shakes : 0);
    body.writeByte(1);
    body.writeByte(target.kind);
    body.writeShort(target.index);
    body.writeByte(int(changes.size()));
    for (auto [code, value] : changes) {
        body.writeByte(code);
        body.writeInt(value);
    }
    return body;
}

}  // namespace practice
