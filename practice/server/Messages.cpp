/*
 * Puts players, monsters and companions into the forms a client reads: records with named keys,
 * and packets whose fields are known only by their order. The records of players grow from one
 * common base, to which others' view and the player's own view add different things. The packets
 * for figures that appear share a head and mostly end in a list of states, each a code with its
 * value. Paths are packed two steps to a byte and can be read back here too. Nothing is sent from
 * here; callers get the finished record or packet.
 */
#include "practice/server/Messages.h"

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Start.h"

namespace practice {

using core::Defs;

namespace {

// fighting and borrowedFlag are both 2 but never meet: fighting fills a field of its own, while
// airFlag and borrowedFlag are bits of one flag byte.
constexpr int monsterFlag = 4, fighting = 2, airFlag = 1, borrowedFlag = 2;

// Of the pet that is out.
int petLevel(const Role& role) {
    const Record* pet = companionOut(role, pets);
    return pet ? pet->integer("lvl") : 1;
}

// Whether the mount that is out has its other form.
int formOfMount(const Role& role) {
    const Record* mount = companionOut(role, mounts);
    return mount ? mount->integer("bs") : 0;
}

// What somebody does who was there before.
std::vector<std::pair<int, int>> deedsOf(const Visitor& visitor) {
    // Only what is going on gets listed, so an idle visitor yields an empty list.
    std::vector<std::pair<int, int>> deeds;
    if (visitor.fishing) deeds.emplace_back(mv::ATTR_DIAO_YU, 1);
    if (visitor.meditates) deeds.emplace_back(mv::ATTR_DA_ZUO, 1);
    return deeds;
}

// What others see of his clothes.
Ref<List> equipsOf(const Role& role) {
    auto worn = make<List>();
    for (const Value& item : wornBy(role)) worn->add(makeRecord({{"rid", item["rid"]}}));
    return worn;
}

}  // namespace

// States lie flat in "stm", code and value in turn: who fishes and meditates has four entries
// there, not two.
Ref<Record> visitorRecord(const Role& role, const Visitor& visitor) {
    Ref<Record> user = otherUserRecord(role, visitor, visitor.mp);
    user->set("flag", visitor.flies ? airFlag : 0);
    auto states = make<List>();
    for (auto [code, value] : deedsOf(visitor)) {
        states->add(code);
        states->add(value);
    }
    user->set("stm", states);
    return user;
}

// Mana comes separately, so a plain Figure is enough and nobody needs to be a Visitor to be
// described.
Ref<Record> otherUserRecord(const Role& role, const Figure& figure, Gauge mana) {
    return makeRecord({{"id", role.id},
                       {"ind", figure.index},
                       {"x", figure.cell.x},
                       {"y", figure.cell.y},
                       {"env", figure.env},
                       {"na", role.name},
                       {"fc", role.faction},
                       {"sex", role.sex},
                       {"lv", role.level},
                       {"nat", role.nation},
                       {"nduty", role.duty},
                       {"tid", role.team},
                       {"cid", role.clan},
                       {"hp", figure.hp},
                       {"mhp", figure.maxHp},
                       {"mp", mana.now},
                       {"mmp", mana.most},
                       {"eqs", equipsOf(role)}});
}

// Starts from what others see and adds experience, money, tricks and settings. Unlike
// visitorRecord it sets no "flag", and its "stm" holds just the one pair, without the deeds.
Ref<Record> userRecord(const Role& role, const Visitor& visitor) {
    Ref<Record> user = otherUserRecord(role, visitor, visitor.mp);
    for (auto [key, value] :
         {std::pair("sf", 1), {"ex", role.state->integer("exp")}, {"uex", experienceFor(role.level)}})
        user->set(key, value);
    if (const Record* character = role.state->record("character")) user->set("ttl", character->get("ttl"));
    user->set("mny", balanceOf(role, Currency::money));
    user->set("kts", tricksOf(role));
    user->set("psn", &settingsOf(role));
    user->set("stm", makeList({int(mv::ATTR_ZDZ_STATUE), role.state->integer("zdz", 1)}));
    return user;
}

// The static Start is built at the first call and then serves all roles. An empty string means
// that none of this kind is out, and addCompanions skips it.
Record& companionsOf(const Role& role) {
    static const Start out(
        "out",
        [](const Role&) {
            return makeRecord({{"pet", ""}, {"mount", ""}, {"god", ""}});
        },
        [](const Role&) {
            return makeRecord({{"pet", "p1"}, {"mount", "m1"}, {"god", "g1"}});
        });
    return out.record(role);
}

// Appends to the lists. The parameters pets and mounts hide the outer names which petLevel and
// formOfMount hand to companionOut. Kinds are told apart by the address of their list, so the
// three lists must be different objects.
void addCompanions(const Role& role, const Visitor& owner, Cell petPlace, List& pets, List& mounts, List& gods) {
    const Record& out = companionsOf(role);
    for (auto [kind, list] : {std::pair("pet", &pets), {"mount", &mounts}, {"god", &gods}}) {
        const std::string id = out.str(kind);
        if (id.empty()) continue;
        const Cell cell = list == &pets ? petPlace : owner.cell;
        // The role's id after the "@" keeps apart the companions of two players who have the same
        // one out, such as p1. The index is the owner's own.
        Ref<Record> companion = makeRecord({{"rid", id + "@" + role.id},
                                            {"ind", owner.index},
                                            {"x", cell.x},
                                            {"y", cell.y},
                                            {"env", owner.env},
                                            {"own", owner.index},
                                            {"sta", fighting}});
        if (list == &pets) {
            companion->set("lv", petLevel(role));
            for (auto [key, value] : {std::pair("hp", owner.petHp.now),
                                      {"mhp", owner.petHp.most},
                                      {"mp", owner.petMp.now},
                                      {"mmp", owner.petMp.most}})
                companion->set(key, value);
        }
        if (list == &mounts) {
            companion->set("flag", owner.flies ? airFlag : 0);
            // Written even when the form is 0, whereas addCompanionMessage then leaves the state
            // out.
            companion->set("stm", makeList({int(mv::ATTR_BIAN_SHEN), formOfMount(role)}));
        }
        list->add(companion);
    }
}

Packet alertMessage(Alert kind, const std::string& text) {
    Packet body;
    body.writeByte(static_cast<int>(kind));
    body.writeString(text);
    return body;
}

// Writes the first cell in full, then four bits a step: x in the lower two, y in the upper two,
// with 1 for up, 2 for down and 0 for no change. Needs at least one cell, and neighbours at most
// one apart, since only the direction is kept. From (5,5) to (6,5) to (6,4) the steps are 1 and 8,
// packed as 1 | 8 << 4 = 129.
void writePath(Packet& body, const std::vector<Cell>& cells) {
    constexpr int end = 3;
    auto code = [](int32_t from, int32_t to) { return to > from ? 1 : to < from ? 2 : 0; };
    body.writeShort(cells[0].x);
    body.writeShort(cells[0].y);
    for (size_t i = 1; i < cells.size(); i += 2) {
        auto step = [&](size_t to) {
            return code(cells[to - 1].x, cells[to].x) | code(cells[to - 1].y, cells[to].y) << 2;
        };
        // With an odd number of steps the upper half holds the end mark: a single step of 1 gives
        // 1 | 3 << 4 = 49. An even number has no mark, so there the path must be the last thing in
        // the packet.
        body.writeByte(step(i) | (i + 1 < cells.size() ? step(i + 1) : end) << 4);
    }
}

// Undoes writePath, and stops at the end mark or when the packet runs out. The result holds at
// least the first cell.
std::vector<Cell> readPath(Packet& body) {
    constexpr int end = 3;
    auto change = [](int code) { return code == 2 ? -1 : code; };
    Cell cell{body.readUnsignedShort(), 0};
    cell.y = body.readUnsignedShort();
    std::vector<Cell> cells{cell};
    while (body.bytesAvailable() > 0) {
        int steps = body.readUnsignedByte();
        for (int i = 0; i < 2; ++i, steps >>= 4) {
            // The lower two bits are enough to know the end, as writePath never gives x the code
            // 3. For 129 the first round reads 1 and moves x up; the shift leaves 8, which moves y
            // down.
            if ((steps & 3) == end) return cells;
            cell = {cell.x + change(steps & 3), cell.y + change(steps >> 2 & 3)};
            cells.push_back(cell);
        }
    }
    return cells;
}

namespace {

// The name identifies the figure, while shownName is for display and may be empty, as it is for
// companions.
void writeHead(Packet& body, const Figure& figure, const std::string& shownName) {
    body.writeString(figure.scene);
    body.writeString(figure.name);
    body.writeShort(figure.index);
    body.writeShort(figure.cell.x);
    body.writeShort(figure.cell.y);
    body.writeShort(figure.env);
    body.writeString(shownName);
}

// The count goes ahead in a single byte, so no more than 255 states fit.
void writeStates(Packet& body, std::vector<std::pair<int, int>> states) {
    body.writeByte(int(states.size()));
    for (auto [code, value] : states) {
        body.writeByte(code);
        body.writeInt(value);
    }
}

std::vector<std::pair<int, int>> healthOf(const Figure& figure) {
    return {{mv::ATTR_MAX_HP, figure.maxHp}, {mv::ATTR_HP, figure.hp}};
}

}  // namespace

// Fields have no keys here, so even those without content must be written, or all later ones would
// shift. Five states are always sent; fishing makes it six.
Packet addUserMessage(const Role& role, const Visitor& visitor) {
    Packet body;
    writeHead(body, visitor, role.name);
    body.writeString("");  // title
    body.writeByte(role.faction);
    body.writeByte(role.sex);
    body.writeString(role.nation);
    body.writeByte(0);  // fights other players
    body.writeString(role.team);
    body.writeByte(visitor.flies ? airFlag : 0);
    Ref<List> equips = equipsOf(role);
    body.writeByte(int(equips->size()));
    for (const Value& item : *equips) body.writeString(item["rid"].str());
    std::vector<std::pair<int, int>> states = healthOf(visitor);
    states.insert(
        states.end(),
        {{mv::ATTR_MAX_MP, visitor.mp.most}, {mv::ATTR_MP, visitor.mp.now}, {mv::ATTR_NATION_DUTY, role.duty}});
    for (auto deed : deedsOf(visitor)) states.push_back(deed);
    writeStates(body, states);
    return body;
}

Packet addMonsterMessage(const Monster& monster) {
    Packet body;
    // The shown name is looked up among the definitions, by the id contained in the monster's own
    // name.
    writeHead(body, monster, Defs::getString("robot", game::UtilsStr::getIdFromRid(monster.name), "name"));
    body.writeString("");  // another figure
    body.writeByte(0);     // task
    body.writeShort(0);    // traits
    body.writeByte(0);     // trial
    body.writeByte(monsterFlag);
    writeStates(body, healthOf(monster));
    return body;
}

// The kind decides the layout: a pet has an extra byte after the head, and a god ends after the
// owner's index, with neither flags nor states.
Packet addCompanionMessage(int kind, const std::string& definition, const Role& role, const Visitor& owner,
                           bool borrowed) {
    Packet body;
    // Copies just the Figure part of the owner, so the companion appears on his cell. To have a
    // pet stand elsewhere, pass an owner whose cell is already changed.
    Figure companion = owner;
    companion.name = definition + "@" + role.id;
    writeHead(body, companion, "");
    if (kind == mv::PET) body.writeByte(fighting);
    body.writeShort(owner.index);
    if (kind == mv::GOD) return body;
    // A borrowed mount in flight gives 1 | 2 = 3. A pet never gets the air flag, even when its
    // owner flies.
    body.writeByte((kind == mv::MOUNT && owner.flies ? airFlag : 0) | (borrowed ? borrowedFlag : 0));
    std::vector<std::pair<int, int>> states;
    if (kind == mv::PET)
        states = {{mv::ATTR_MAX_HP, owner.petHp.most},
                  {mv::ATTR_HP, owner.petHp.now},
                  {mv::ATTR_MAX_MP, owner.petMp.most},
                  {mv::ATTR_MP, owner.petMp.now},
                  {mv::ATTR_LVL, petLevel(role)}};
    else if (formOfMount(role))
        states = {{mv::ATTR_BIAN_SHEN, 1}};
    writeStates(body, states);
    return body;
}

// The first change must be that of the health, negative for a loss, because it alone decides
// whether the blow shakes. With 100 at most, -20 does (20 * 5 = 100) and -19 does not (95).
Packet attackMessage(const Figure& attacker, const Figure& target, const std::string& skill,
                     const std::vector<std::pair<int, int>>& changes) {
    constexpr int shakes = 1, strongHit = 5;  // the latter part of all his health
    Packet body;
    body.writeString(skill);
    body.writeByte(attacker.kind);
    body.writeShort(attacker.index);
    body.writeByte(target.kind);
    body.writeShort(target.index);
    body.writeShort(target.cell.x);
    body.writeShort(target.cell.y);
    body.writeShort(!changes.empty() && -changes.front().second * strongHit >= target.maxHp ? shakes : 0);
    // Tells whether changes follow. Without them the message ends here.
    body.writeByte(!changes.empty());
    if (changes.empty()) return body;
    body.writeByte(target.kind);
    body.writeShort(target.index);
    body.writeByte(int(changes.size()));
    for (auto [code, value] : changes) {
        body.writeByte(code);
        body.writeInt(value);
    }
    return body;
}

// The loop goes over pointers, so that the list doesn't copy the three strings.
Packet speechMessage(const std::string& id, const std::string& name, const std::string& words) {
    constexpr int aloud = 6;
    Packet line;
    line.writeByte(aloud);
    for (const std::string* text : {&id, &name, &words}) line.writeString(*text);
    return line;
}

}  // namespace practice
