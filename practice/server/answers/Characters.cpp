/*
 * Answers requests about a character: the figures of its window, its clothes, and what it gains
 * through energy, realms and cultivation. Most of this lives in the record that characterOf
 * returns, while cultivation has records of its own in role.state; the handlers change both in
 * place. Those that cost energy call pay before they change anything and stop when it returns
 * false. After a change of clothes or a new realm, updateHealth carries the new maximum over to
 * the visitor on the land. The static object characters registers all the handlers.
 */
#include <algorithm>
#include <map>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/json/JSONrev.h"
#include "game/utils/Utils.h"
#include "mv/AttrCode.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Start.h"
#include "practice/server/Strength.h"

// What a character is and wears, and what raises it: `state["character"]`, with the fields of the character window.
namespace practice {

using core::CsKeys;

namespace {

// Result code 0 means success. A realm has the stages 0 to lastStage; from the last one only a
// tribulation leads on, until highestRealm is reached.
constexpr int refused = 1, lastStage = 3, highestRealm = 60;
// A newcomer starts in realm 0 at stage 3, so his first step is a tribulation. xq_uexp is the
// divisor in raiseAura and must never be zero.
constexpr const char* newCharacter = R"({
    "mxq": 1000, "atsd": 1.2, "jj_lvl": 0, "jj_jd": 3,
    "jj_desc": "境界每升一重，[color=#ffe08a]六项属性[/color]都会提高。圆满之后须渡天劫，方能再上一重。",
    "tl": 100, "xq_lvl": 0, "xq_exp": 0, "xq_uexp": 400, "pk": 1})";

// What others have reached by now.
constexpr const char* reached = R"({
    "atsd": 1.6, "jj_lvl": 3, "jj_jd": 1, "dj_gj_lvl": 2, "tl": 86, "mst": "r4", "smc": 35, "kuc": 7, "ddc": 12, "wh": 3,
    "mz_m": 4, "sb_m": 3, "at_m": 6, "re_m": 5, "sd_m": 2, "ry": 340, "pk_zsxz": 2, "xq_lvl": 2, "xq_exp": 150,
    "ttl": "初出茅庐", "csc": 5, "xjc10": 8, "xjc15": 3})";

Ref<Record> startingCharacter(const Role& role) {
    Ref<Record> character = game::JSONrev::decode(newCharacter).record();
    // Derived from the level at the start: 200 at level 1, 290 at level 10. Later raiseMana adds
    // to the stored number.
    character->set("mmp", 190 + 10 * role.level);
    return character;
}

// The second function lays the fields of reached over a starting record. Fields that only the
// starting record has, such as mxq and xq_uexp, stay as they were.
const Start character("character", startingCharacter, [](const Role& role) {
    Ref<Record> character = startingCharacter(role);
    // Held in a variable so that the decoded record stays alive while the loop walks through it.
    const Value more = game::JSONrev::decode(reached);
    for (const Record::Entry& entry : *more.record()) character->set(entry.key, entry.value);
    character->set("knc", 105 * role.level);
    return character;
});

// From which level on the next realm is open.
int levelForRealm(const Role& role) { return 2 * (characterOf(role).integer("jj_lvl") + 1); }

// Otherwise he is told.
bool isRipe(Session& session, const Role& role, int request) {
    // Two levels for each realm: realm 0 asks for level 2, realm 3 for level 8. Reaching the level
    // exactly is enough. The refusal is sent from here, so callers just return.
    const int level = levelForRealm(role);
    if (role.level < level) session.result(request, refused, "时机未到，达到" + std::to_string(level) + "级再来");
    return role.level >= level;
}

// The six attributes and what follows from them: the first is his attack, the fifth his defence, and a point of the
// fourth is ten of health. Behind each is what he wears.
void describeStrength(const Role& role, Record& answer) {
    const Strength bare = bareStrength(role), worn = wornStrength(role), all = strengthOf(role);
    // The first entry fixes the pair type for the rest of the list. ds and wx follow from the
    // level alone, 20 and 15 at level 5, and a bare health of 250 gives 25 for tz.
    for (auto [key, value] : {std::pair("ll", bare.attack),
                              {"ll2", worn.attack},
                              {"ds", 10 + 2 * role.level},
                              {"wx", 10 + role.level},
                              {"tz", bare.health / 10},
                              {"tz2", worn.health / 10},
                              {"fh", bare.defence},
                              {"fh2", worn.defence},
                              {"bj", strongBlowsOf(role)},
                              {"mhp", all.health},
                              {"at", all.attack},
                              {"re", all.defence},
                              {"sb", dodgesOf(role)},
                              {"mz", 100}})
        answer.set(key, value);
    answer.set("pow", powerOf(role));
    // The same condition as in isRipe, but without a message; the stage and the highest realm are
    // not considered here.
    answer.set("jj_ts", role.level >= levelForRealm(role) ? 1 : 0);
}

// Looks up the role by the id in the packet, so a player can view others as well as himself.
void view(World& world, Session& session, Packet& request) {
    Role* role = world.find(request.readString());
    if (!role) return session.result(CsKeys::QCMD_VIEW_USER, refused, "找不到这个人");
    auto answer = makeRecord({{"id", role->id},
                              {"name", role->name},
                              {"lvl", role->level},
                              {"exp", role->state->integer("exp")},
                              {"uexp", experienceFor(role->level)}});
    describeStrength(*role, *answer);
    // Comes after the computed figures and before the balances: a stored field would replace a
    // computed one of the same key, but xq and mny always come from the purse.
    for (const Record::Entry& entry : characterOf(*role)) answer->set(entry.key, entry.value);
    answer->set("fct", role->faction);
    answer->set("sex", role->sex);
    answer->set("fmy", sectOf(*role));
    answer->set("xq", balanceOf(*role, Currency::energy));
    answer->set("mny", balanceOf(*role, Currency::money));
    auto worn = make<List>();  // the client writes into what it gets
    for (const Value& item : wornBy(*role)) worn->add(item.record()->copy());
    answer->set("eqs", worn);
    session.sendJson(CsKeys::ACMD_VIEW_USER, answer);
}

void takeOffItem(World& world, Session& session, Role& role, Packet& request) {
    // The first byte and string are skipped only to reach the rid.
    request.readByte();
    request.readString();
    const std::string rid = request.readString();
    const bool done = takeOff(role, rid);
    // The item must be off before the others are told, because changeClothes also works out the
    // health anew from what is worn.
    if (done) changeClothes(world, role, rid, false);
    session.result(CsKeys::QCMD_TAKE_OFF, done ? 0 : refused, done ? "" : "没有穿着这件装备");
}

// The best weapon, and for each part of the body the best that the bag has for it.
void equip(World& world, Session& session, Role& role) {
    struct Piece {
        std::string rid;
        int level;
    };
    std::map<std::string, Piece> best;
    // Worn items come first, and a later one must have a higher level to replace them. So on a tie
    // the worn piece stays the best and clothes are not swapped for equals.
    for (const List* items : {&wornBy(role), &itemsOf(role)})
        for (const Value& item : *items) {
            const std::string rid = item["rid"].str(), id = game::Utils::getIdFromRid(rid);
            const std::string type = core::Defs::getString("item", id, "type");
            const int level = core::Defs::getInt("item", id, "use_lvl");
            // Skipped before best is touched, so that such items do not create an entry.
            if (!isWearable(rid) || core::Defs::getInt("item", id, "use_fct") > 3) continue;  // what pets wear
            // All types that begin with bingqi share one entry, so a single weapon is chosen. A
            // new entry has an empty rid and keeps it if no item suits the level.
            Piece& one = best[type.starts_with("bingqi") ? "bingqi" : type];
            // The test for an empty rid lets in a first item of level 0, which would not be
            // greater than the initial 0. For a role of level 12 and items of 5, 10 and 15, the
            // one of 10 wins.
            if (level <= role.level && (one.rid.empty() || level > one.level)) one = {rid, level};
        }
    bool better = false;
    for (const auto& [part, piece] : best) {
        // Pieces that findItem does not find or wear does not accept are passed over. If that
        // happens to all of them, the answer is that the best is already worn.
        if (!findItem(role, piece.rid) || !wear(role, piece.rid)) continue;
        changeClothes(world, role, piece.rid, true);
        // Deeds are told by the item's id, not by the rid of this one piece.
        world.tell(role.id, World::Deed::uses, game::Utils::getIdFromRid(piece.rid));
        better = true;
    }
    session.result(CsKeys::QCMD_AUTO_EQUIP, 0, better ? "换装成功" : "已经穿着最好的装备");
}

void raiseMana(Session& session, Role& role) {
    constexpr int cost = 5, gain = 10;
    Record& character = characterOf(role);
    if (!pay(session, role, CsKeys::QCMD_XQ_UP_MP, Currency::energy, cost)) return;
    character.set("mmp", character.integer("mmp") + gain);
    session.result(CsKeys::QCMD_XQ_UP_MP, 0);
}

void raiseAura(Session& session, Role& role) {
    constexpr int cost = 100, gain = 50;
    Record& character = characterOf(role);
    if (!pay(session, role, CsKeys::QCMD_XQ_UP_XQHR, Currency::energy, cost)) return;
    // What exceeds the threshold is carried over: 380 and 50 make 430, which with a threshold of
    // 400 gives one level and leaves 30. From zero it takes eight payments, 800 energy, to gain a
    // level.
    const int progress = character.integer("xq_exp") + gain, most = character.integer("xq_uexp");
    character.set("xq_exp", progress % most);
    character.set("xq_lvl", character.integer("xq_lvl") + progress / most);
    session.result(CsKeys::QCMD_XQ_UP_XQHR, 0, "提升成功");
}

void raiseRealm(Session& session, Role& role) {
    Record& character = characterOf(role);
    const int stage = character.integer("jj_jd");
    if (!isRipe(session, role, CsKeys::QCMD_TISHENG_JINGJIE)) return;
    // Stages rise one by one and cost nothing here. After a tribulation has set the stage to 0,
    // three requests lead back to the last stage.
    if (stage == lastStage) return session.result(CsKeys::QCMD_TISHENG_JINGJIE, refused, "须先渡过天劫");
    character.set("jj_jd", stage + 1);
    session.result(CsKeys::QCMD_TISHENG_JINGJIE, 0, "境界提升了");
}

// Won as soon as it is begun.
void tribulation(World& world, Session& session, Role& role, Packet& request) {
    if (!isRipe(session, role, CsKeys::QCMD_DUJIE)) return;
    Record& character = characterOf(role);
    // Any byte but zero asks for the high tribulation, which has its own counter and leaves realm
    // and stage alone.
    const bool high = request.readByte();
    const int realm = character.integer("jj_lvl"), passed = character.integer("dj_gj_lvl");
    const bool ready = character.integer("jj_jd") == lastStage;
    // The ordinary one needs the last stage. The high one may catch up freely while its counter is
    // behind the realm, and needs the last stage once they are equal: in realm 3 at stage 1 with 2
    // passed, it can be done once, and then not again before stage 3. At the highest realm both
    // are refused.
    if (realm >= highestRealm || (high ? passed > realm || (passed == realm && !ready) : !ready))
        return session.result(CsKeys::QCMD_DUJIE, refused, "时机未到");
    if (high) {
        character.set("dj_gj_lvl", passed + 1);
    } else {
        // The new realm must be stored before updateHealth works out the strength. The stage
        // starts again from 0.
        character.set("jj_lvl", realm + 1);
        character.set("jj_jd", 0);
        updateHealth(world, role);
    }
    session.result(CsKeys::QCMD_DUJIE, 0, "渡劫成功");
}

// ---- cultivation: `state["cultivation"]`, of the player and of each pet

constexpr const char* tracks[] = {"tlxm_exp", "dlxm_exp", "rlxm_exp", "mlxm_exp"};
// dh_uexp is the limit that cultivate applies to each of the four tracks.
constexpr const char* newCultivation = R"({
    "tlxm_exp": 0, "dlxm_exp": 0, "rlxm_exp": 0, "mlxm_exp": 0, "dh_uexp": 100, "dh": 0, "fjs": [
    {"id": "k117", "lvl": 0, "mlvl": 10}, {"id": "k118", "lvl": 0, "mlvl": 10}, {"id": "k119", "lvl": 0, "mlvl": 10},
    {"id": "k120", "lvl": 0, "mlvl": 10}, {"id": "k121", "lvl": 0, "mlvl": 10}, {"id": "k122", "lvl": 0, "mlvl": 10}]})";
constexpr const char* longCultivation = R"({
    "tlxm_exp": 50, "dlxm_exp": 100, "rlxm_exp": 20, "mlxm_exp": 0, "dh_uexp": 100, "dh": 12,
    "fjat": "k117", "fjre": "k118", "fjs": [
    {"id": "k117", "lvl": 3, "mlvl": 10, "exp": 60, "uexp": 120}, {"id": "k118", "lvl": 2, "mlvl": 10, "exp": 10, "uexp": 80},
    {"id": "k119", "lvl": 1, "mlvl": 10, "exp": 5, "uexp": 40}, {"id": "k120", "lvl": 0, "mlvl": 10},
    {"id": "k121", "lvl": 1, "mlvl": 10, "exp": 0, "uexp": 40}, {"id": "k122", "lvl": 0, "mlvl": 10}]})";

// The packet must stand at the byte before the owner, so callers first read what precedes it. The
// owner's string becomes part of the key, which keeps the records of player and pets apart. A
// missing record is created on first use, with the longer template for a seasoned role.
Record& cultivationOf(Role& role, Packet& request) {
    request.readByte();
    const std::string owner = "cultivation" + request.readString();
    if (!role.state->record(owner))
        role.state->set(owner, game::JSONrev::decode(role.seasoned ? longCultivation : newCultivation));
    // A copy of the balance for the client, renewed at each call; payments are made from the
    // purse.
    role.state->record(owner)->set("xq", balanceOf(role, Currency::energy));
    return *role.state->record(owner);
}

void cultivate(Session& session, Role& role, Packet& request) {
    constexpr int cost = 20;
    // Read before cultivationOf, which goes on in the same packet. The client counts the tracks
    // from 1.
    const int track = request.readByte() - 1;
    Record& cultivation = cultivationOf(role, request);
    const int most = cultivation.integer("dh_uexp");
    // The range is tested first, so tracks is indexed only with 0 to 3. A full track is refused
    // before any energy is spent.
    if (track < 0 || track > 3 || cultivation.integer(tracks[track]) >= most)
        return session.result(CsKeys::QCMD_UP_DHXM, refused, "已经修满");
    if (!pay(session, role, CsKeys::QCMD_UP_DHXM, Currency::energy, cost)) return;
    // The last step is cut at the limit: 95 becomes 100. A track that starts at 0 takes ten steps,
    // 200 energy.
    cultivation.set(tracks[track], std::min(most, cultivation.integer(tracks[track]) + 10));
    session.result(CsKeys::QCMD_UP_DHXM, 0, "修炼成功");
}

void useFormula(Session& session, Role& role, Packet& request) {
    Record& cultivation = cultivationOf(role, request);
    const std::string id = request.readString();
    // There are two places, and the id decides which one is filled; a formula in the other place
    // stays in use.
    cultivation.set(id == "k118" || id == "k121" || id == "k122" ? "fjre" : "fjat", id);
    session.result(CsKeys::QCMD_USE_FAJUE, 0);
}

}  // namespace

// The role is const, but the record it leads to can be changed, and the handlers write through
// this reference.
Record& characterOf(const Role& role) { return character.record(role); }

// Needs the role's new state to be stored already. Without a visitor on the land there is nothing
// to do.
void updateHealth(World& world, const Role& role) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    visitor->maxHp = strengthOf(role).health;
    // A lower maximum cuts the present health, a higher one does not heal: with a maximum of 450,
    // 480 becomes 450 and 300 stays.
    visitor->hp = std::min(visitor->hp, visitor->maxHp);
    world.land->change(*visitor, {{mv::ATTR_MAX_HP, visitor->maxHp}, {mv::ATTR_HP, visitor->hp}});
}

// Call it after the item has been put on or taken off. Everyone in the visitor's scene is told by
// index, flag and rid, in this order.
void changeClothes(World& world, const Role& role, const std::string& rid, bool on) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    Packet change;
    change.writeShort(visitor->index);
    change.writeByte(on ? 1 : 0);
    change.writeString(rid);
    world.land->tell(visitor->scene, CsKeys::ACMD_CHANGE_EQUIPS, change);
    updateHealth(world, role);
}

static Answers characters([](World& world) {
    world.on(CsKeys::QCMD_VIEW_USER,
             [&world](Session& session, Role&, Packet& request) { view(world, session, request); });
    const World::For player = World::For::player;
    world.on(CsKeys::QCMD_TAKE_OFF, player,
             [&world](Session& session, Role& role, Packet& request) { takeOffItem(world, session, role, request); });
    world.on(CsKeys::QCMD_AUTO_EQUIP, player,
             [&world](Session& session, Role& role, Packet&) { equip(world, session, role); });
    world.on(CsKeys::QCMD_XQ_UP_MP, player, [](Session& session, Role& role, Packet&) { raiseMana(session, role); });
    world.on(CsKeys::QCMD_XQ_UP_XQHR, [](Session& session, Role& role, Packet&) { raiseAura(session, role); });
    world.on(CsKeys::QCMD_TISHENG_JINGJIE, [](Session& session, Role& role, Packet&) { raiseRealm(session, role); });
    world.on(CsKeys::QCMD_DUJIE, tribulation);
    // Looking at the cultivation also creates the record if it is missing, and the stored record
    // itself is handed to sendJson.
    world.on(CsKeys::QCMD_DH_INFO, [](Session& session, Role& role, Packet& request) {
        session.sendJson(CsKeys::ACMD_DH_INFO, &cultivationOf(role, request));
    });
    world.on(CsKeys::QCMD_UP_DHXM, cultivate);
    world.on(CsKeys::QCMD_USE_FAJUE, useFormula);
    world.on(CsKeys::QCMD_SET_PK, [&world](Session& session, Role& role, Packet& request) {
        const int mode = request.readByte();
        // The mode is kept even when the role has no visitor on the land; if there is one, its
        // attribute changes at once.
        characterOf(role).set("pk", mode);
        if (const Visitor* visitor = world.land->visitor(role.id))
            world.land->change(*visitor, {{mv::ATTR_KILL, mode}});
        session.result(CsKeys::QCMD_SET_PK, 0);
    });
});

}  // namespace practice
