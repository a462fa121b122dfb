/*
 * Answers what a client asks about the gods of a role, and ties gods to item use, kills and the
 * talk with one person. Handlers that concern a single god find it through godIn and simply return
 * when there is none; a success is sent as result 0 with a sentence for the player. Status and
 * experience change through setStatus and teach on the role's own records, which the view and the
 * list then read. The registration at the end binds the commands, two operations, an offer and a
 * witness to the world.
 */
#include "practice/server/Gods.h"

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"

// Gods come with their cards, fight, possess, learn and leave.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;

// The fighting values derive from one strength made of level, rarity and stars. Level 10, rarity 2
// and 3 stars give 10 * 6 + 36 = 96, hence mhp 2112 and at 288, and with whole division sb 20 + 24
// = 44 and bj_n 10 + 16 = 26.
void describe(Session& session, Role& role, Packet& request) {
    const std::string rid = request.readString();
    // With an empty rid the first god becomes the fallback and a fighting one replaces it, so a
    // role with gods gets an answer even if none fights. With a rid the loop picks nothing and
    // godIn looks it up below.
    Record* god = nullptr;
    // Who names nobody means the one who fights.
    for (const Value& one : godsOf(role))
        if (rid.empty() && (!god || one["status"].integer() == fighting)) god = one.record();
    if (godsOf(role).size() == 0)
        return session.result(CsKeys::QCMD_VIEW_GOD, refused, "你还没有天神，使用天神卡可以请来一位");
    if (!god) god = godIn(session, role, CsKeys::QCMD_VIEW_GOD, rid);
    if (!god) return;
    const int level = god->integer("lvl"), stars = god->integer("star"), rarity = rarityOf(definitionOf(*god));
    const int strength = level * (4 + rarity) + stars * 12;
    Ref<Record> answer = makeRecord({{"name", nameOf(*god)},
                                     {"jc_per", 10 + stars * 2},
                                     {"mhp", strength * 22},
                                     {"mmp", strength * 9},
                                     {"at", strength * 3},
                                     {"re", strength * 2},
                                     {"sb", 20 + strength / 4},
                                     {"bj_n", 10 + strength / 6},
                                     {"mz", 30 + strength / 4},
                                     {"pow", strength * 14},
                                     {"uexp", experienceFor(*god)}});
    // The four growth fields get consecutive values: rarity 2 starts at 16 and gives 16, 17, 18
    // and 19 in the order of the list.
    int growth = 10 + rarity * 3;
    for (const char* field : {"at_cz", "re_cz", "tp_cz", "mj_cz"}) answer->set(field, growth++);
    for (const char* field : {"rid", "lvl", "star", "status", "exp"}) answer->set(field, god->get(field));
    session.sendJson(CsKeys::ACMD_VIEW_GOD, answer);
}

void list(Session& session, Role& role, Packet&) {
    auto answer = make<Record>();
    // The three groups are set even if they stay empty. A definition without a type counts as 1;
    // other types have to be 2 or 3, as only these lists are made here.
    for (const char* group : {"ns1", "ns2", "ns3"}) answer->set(group, make<List>());
    for (const Value& god : godsOf(role)) {
        const std::string definition = definitionOf(*god.record());
        auto shown = makeRecord({{"name", nameOf(*god.record())}});
        for (const char* field : {"rid", "lvl", "star", "status"}) shown->set(field, god[field]);
        answer->list("ns" + std::to_string(Defs::getInt(gods.name, definition, "type", 1)))->add(shown);
    }
    session.sendJson(CsKeys::ACMD_MY_GODS, answer);
}

void possess(World& world, Session& session, Role& role, Packet& request) {
    Record* god = godIn(session, role, CsKeys::QCMD_FUTI, request.readString());
    if (!god) return;
    // This byte follows the rid in the packet, so it can be read only after the rid has been
    // consumed above.
    const bool fights = request.readByte() != 0;
    setStatus(world, role, *god, fights ? fighting : possessing);
    session.result(CsKeys::QCMD_FUTI, 0, nameOf(*god) + (fights ? "与你并肩作战" : "附在了你身上"));
}

void rest(World& world, Session& session, Role& role, Packet& request) {
    Record* god = godIn(session, role, CsKeys::QCMD_CANCEL_FUTI, request.readString());
    if (!god) return;
    setStatus(world, role, *god, 0);
    session.result(CsKeys::QCMD_CANCEL_FUTI, 0, nameOf(*god) + "去歇息了");
}

void dismiss(World& world, Session& session, Role& role, Packet& request) {
    // The byte isn't used but has to be read, or the rid would be read from the wrong place.
    request.readByte();
    Record* god = godIn(session, role, CsKeys::QCMD_CHUCK, request.readString());
    if (!god) return;
    // Copied before dismissGod, so that the farewell doesn't read from a god that has left.
    const std::string name = nameOf(*god);
    dismissGod(world, role, *god);
    session.result(CsKeys::QCMD_CHUCK, 0, name + "驾云离去");
}

void useItem(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_USE_ITEM;
    const int target = request.readByte();
    Record* god = godIn(session, role, command, request.readString());
    const std::string item = request.readString();
    if (!god) return;
    if (Defs::getString("item", game::UtilsStr::getIdFromRid(item), "type") != "shen")
        return session.result(command, refused, "天神用不上它，试试突飞丹");
    // Taken only after the god and the item's type are known to fit, so a refusal costs nothing. A
    // negative number means that there was none to take; otherwise it is what remains, and the
    // client is told.
    const int left = takeItems(role, item, 1);
    if (left < 0) return session.result(command, refused, "没有突飞丹了，土地公那里可以求到");
    // Grants just what the level still lacks: with 500 needed and 120 gathered that is 380. The
    // level in the message below is read afterwards.
    teach(*god, experienceFor(*god) - god->integer("exp"));
    Packet used;
    used.writeByte(target);
    used.writeString(god->str("rid"));
    used.writeString(item);
    used.writeInt(left);
    session.send(CsKeys::ACMD_USE_ITEM, used);
    session.result(command, 0, nameOf(*god) + "升到了" + god->str("lvl") + "级");
}

void listSkills(Session& session, Role& role, Packet& request) {
    const int target = request.readByte();
    const Record* god = godIn(session, role, CsKeys::QCMD_MY_SKILLS, request.readString());
    if (!god) return;
    session.sendJson(CsKeys::ACMD_MY_SKILLS,
                     makeRecord({{"tp", target}, {"tgr", god->get("rid")}, {"sks", god->get("sks")}}));
}

// ---- the earth god knows a fairy, and has pills for gods

constexpr const char *earthGod = "r4@", *fairy = "g1", *pill = "i982";

// Adds operations only to a person whose rid starts with the earth god's id, and keeps those that
// others have put into "ops" before. The first entry keeps the id "god" under either name, because
// the operation itself decides between calling and sending away.
void offer(Role& role, Record& person) {
    if (!person.str("rid").starts_with(earthGod)) return;
    if (!person.list("ops")) person.set("ops", make<List>());
    const bool out = companionsOf(role).str(gods.name) == fairy;
    person.list("ops")->add(
        makeRecord({{"id", "god"}, {"name", out ? "送仙子回荷塘" : "请荷花仙子相随"}, {"arg", fairy}}));
    person.list("ops")->add(makeRecord({{"id", "god_pill"}, {"name", "求一颗突飞丹"}}));
}

}  // namespace

static Answers godAnswers([](World& world) {
    world.on(CsKeys::QCMD_MY_GODS, list);
    world.on(CsKeys::QCMD_VIEW_GOD, describe);
    world.on(CsKeys::QCMD_FUTI, possess);
    world.on(CsKeys::QCMD_CANCEL_FUTI, rest);
    world.on(CsKeys::QCMD_CHUCK, World::For::god,
             [&world](Session& session, Role& role, Packet& request) { dismiss(world, session, role, request); });
    world.on(CsKeys::QCMD_USE_ITEM, World::For::god, useItem);
    world.on(CsKeys::QCMD_MY_SKILLS, World::For::god, listSkills);

    world.offers.emplace_back(offer);
    world.operations["god"] = [&world](Session& session, Role& role, const Words&) {
        // A switch with three cases: a fairy who isn't there yet is called, one who fights is set
        // to rest with status 0, and one in another status is set to fight.
        Record* god = findGod(role, fairy);
        if (god)
            setStatus(world, role, *god, god->integer("status") == fighting ? 0 : fighting);
        else
            callGod(world, role, fairy);
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, "路上小心");
    };
    world.operations["god_pill"] = [](Session& session, Role& role, const Words&) {
        // One pill at a time: while the role still holds one, no other is given.
        if (findItem(role, pill)) return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "先把手里的突飞丹用完再来");
        receive(session, role, pill);
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, "拿去，别让它放凉了");
    };
    world.witnesses.emplace_back([&world](Session&, Role& role, World::Deed deed, const std::string& what) {
        constexpr int experience = 20;
        // The meaning of `what` depends on the deed: here it is the id of the used item, and only
        // an item with a "gid" calls a god. A kill teaches 20 to each god that fights.
        if (deed == World::Deed::uses)
            if (const std::string god = Defs::getString("item", what, "gid"); !god.empty()) callGod(world, role, god);
        if (deed == World::Deed::kills)
            for (const Value& god : godsOf(role))
                if (god["status"].integer() == fighting) teach(*god.record(), experience);
    });
});

}  // namespace practice
