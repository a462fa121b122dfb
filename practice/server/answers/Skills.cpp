/*
 * Handlers that show, teach and raise skills, for the player and, where a request names one, for a
 * pet. Most follow one path: find the list of skills, refuse what can't be done, take the price,
 * change the skill, then report the result. After something new is learnt, the client is also told
 * of the tricks that are now possible, and the player's own go on the hotkey bar. Energy pays for
 * levels and comes from victories, while masters take money.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"

// Skills are learnt and improved, of masters or by oneself; sects are chosen.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

// Energy is the price of a level, money that of a master's lesson; the fee is both shown in his
// list and charged.
constexpr int refused = 1, ofPet = 1, costOfLevel = 100, highest = 200, fee = 20;

// Of the player, or of a pet; null after a refusal.
List* skillsFor(Session& session, const Role& role, int command, int kind, const std::string& companion) {
    // Each kind but ofPet means the player himself, and then the companion's name is ignored. The
    // refusal is sent from here under the caller's command, so callers just return on null.
    if (kind != ofPet) return &skillsOf(role);
    const Record* pet = findOwned(role, pets, companion);
    if (!pet) session.result(command, refused, "它不在你身边");
    return pet ? pet->list("skills") : nullptr;
}

void list(Session& session, Role& role, Packet& request) {
    const int kind = request.readByte();
    const std::string companion = request.readString();
    List* skills = skillsFor(session, role, CsKeys::QCMD_MY_SKILLS, kind, companion);
    if (!skills) return;
    auto sects = make<List>();
    // His own sect comes first and the others of his faction follow. Without a sect the list stays
    // empty.
    if (const int own = sectOf(role)) {
        sects->add(own);
        for (int sect : sectsOf(role.faction))
            if (sect != own) sects->add(sect);
    }
    session.sendJson(CsKeys::ACMD_MY_SKILLS, makeRecord({{"tp", kind},
                                                         {"tgr", companion},
                                                         {"xq", balanceOf(role, Currency::energy)},
                                                         {"fmys", sects},
                                                         {"sks", skills}}));
}

// Tells what the role can do by now.
void tellTricks(Session& session, const Role& role) {
    session.sendJson(CsKeys::ACMD_AUTO_SPEC_TRICKS, makeRecord({{"kts", tricksOf(role)}}));
}

// What is learnt lies on the bar at once, if there is room.
void layOnBar(Session& session, const Role& role, const std::string& skill) {
    // Slots are settings named hotkey.0 to hotkey.11, and an empty text means a free one. Changes
    // go both into the settings and into one message, so that client and server agree.
    constexpr int slots = 12;
    Record& settings = settingsOf(role);
    const auto keyOf = [](int slot) { return "hotkey." + std::to_string(slot); };
    const auto isOn = [&](const Value& trick) {
        for (int slot = 0; slot < slots; ++slot)
            if (settings.get(keyOf(slot)) == trick) return true;
        return false;
    };
    Packet changes;
    changes.writeByte(0);  // some of the settings
    const Ref<List> tricks = tricksOf(role);
    for (const Value& one : *tricks) {
        const Value& trick = one["kid"];
        // A trick belongs to the skill named before its first dot: with "k178", an id such as
        // "k178.1" fits and "k179.1" doesn't. One that is on the bar already is left where it is.
        if (trick.view().substr(0, trick.view().find('.')) != skill || isOn(trick)) continue;
        int slot = 0;
        while (slot < slots && !settings.str(keyOf(slot)).empty()) ++slot;
        // With no slot free, the remaining tricks wouldn't fit either. Those placed before are
        // still sent.
        if (slot == slots) break;
        settings.set(keyOf(slot), trick);
        changes.writeString(keyOf(slot));
        changes.writeString(trick.str());
    }
    // The leading byte is there from the start, so only more than one byte means that something
    // was placed.
    if (changes.bytes().size() > 1) session.send(CsKeys::ACMD_UPDATE_PSN, changes);
}

// Levels as long as there is energy, or one.
void improve(int command, Session& session, Role& role, Packet& request) {
    const std::string id = request.readString();
    const bool learns = command == CsKeys::QCMD_LEARN_SKILL;  // such a request has nothing but texts
    const int all = learns ? Value(request.readString()).integer() : request.readByte();
    const int kind = learns ? Value(request.readString()).integer() : request.readByte();
    List* skills = skillsFor(session, role, command, kind, request.readString());
    if (!skills) return;
    const Record* known = findSkill(*skills, id);
    if (known && learns) return session.result(command, refused, "已经学会了");
    if (!known && !learns) return session.result(command, refused, "还没有学会");
    if (known && known->integer("lvl") >= highest) return session.result(command, refused, "已经到了最高一级");
    // The first level is paid here, and a failure ends the request before the skill is touched.
    // Only what is left then counts for further levels: of 350 energy 100 goes here, 250 buys 2
    // more, and the skill is improved by 3 in one go.
    if (!pay(session, role, command, Currency::energy, costOfLevel)) return;
    const int affordable = static_cast<int>(balanceOf(role, Currency::energy)) / costOfLevel;
    const int more = all ? std::min(affordable, highest - 1) : 0;
    earn(role, Currency::energy, -more * costOfLevel);
    const Record& skill = improveSkill(*skills, id, 1 + more);
    session.result(command, 0, known ? "升级成功" : "学会了新的技能",
                   makeRecord({{"kid", id},
                               {"lvl", skill.get("lvl")},
                               {"hurt", skill.get("hurt")},
                               {"xq", balanceOf(role, Currency::energy)},
                               {"ctype", kind}}));
    tellTricks(session, role);
    // The bar lies in the player's settings, so a pet's new skill isn't put there.
    if (learns && kind != ofPet) layOnBar(session, role, id);
}

// Sets a talisman into a skill or takes it out again. It moves between the bag and the skill's
// list, and each check comes before the change it guards, so a refusal leaves both as they were.
void changeTalisman(int command, Session& session, Role& role, Packet& request) {
    const int kind = request.readByte();
    const List* skills = skillsFor(session, role, command, kind, request.readString());
    if (!skills) return;
    Record* skill = findSkill(*skills, request.readString());
    const std::string rid = request.readString();
    if (!skill) return session.result(command, refused, "没有这个技能");
    // One place for each full hundred of mlvl: 250 gives 2, and below 100 there is none.
    const size_t slots = skill->integer("mlvl") / 100;
    std::vector<Value>& talismans = skill->list("lfs")->items;
    // Used only for taking out. Adding to the list could make this position invalid, so it mustn't
    // be used after push_back. Of several equal talismans the first is taken.
    const auto place = std::ranges::find(talismans, Value(rid));
    if (command == CsKeys::QCMD_SIGN_ON) {
        if (talismans.size() == slots) return session.result(command, refused, "没有空的符位");
        if (takeItems(role, rid, 1) < 0) return session.result(command, refused, "没有这件物品");
        talismans.push_back(rid);
    } else {
        if (place == talismans.end()) return session.result(command, refused, "没有这张灵符");
        talismans.erase(place);
        giveItems(role, rid, 1);
    }
    // The count is stored beside the list and has to be renewed whenever the list changes.
    skill->set("lf_ct", talismans.size());
    session.result(command, 0, command == CsKeys::QCMD_SIGN_ON ? "灵符已镶入" : "灵符已取下",
                   makeRecord({{"kid", skill->get("id")}, {"xq", balanceOf(role, Currency::energy)}}));
}

// A master teaches the beginnings of the role's faction.
void listOfMaster(Session& session, Role& role, Packet&) {
    static constexpr const char* taught[][2] = {{"k178", "k179"}, {"k218", "k219"}, {"k198", "k199"}};
    auto skills = make<List>();
    // Each row belongs to a faction, counted from 1. The clamp keeps the index within the table,
    // so a faction of 0 gets the first row. What he knows already is left out.
    for (const char* id : taught[std::clamp(role.faction, 1, 3) - 1])
        if (!findSkill(role, id))
            skills->add(makeRecord(
                {{"id", id}, {"lvl", 1}, {"lvs", "[color=#FFE08A]" + std::to_string(fee) + "两银子[/color]"}}));
    session.sendJson(CsKeys::ACMD_MASTER_SKILLS, makeRecord({{"sks", skills}}));
}

void learnFromMaster(Session& session, Role& role, Packet& request) {
    // Not used, but it has to be read to get to the skill's id behind it.
    request.readString();
    const std::string id = request.readString();
    if (findSkill(role, id)) return session.result(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, refused, "已经学会了");
    // Paid only once it is clear that the skill is new, so asking again for a known one costs
    // nothing.
    if (!pay(session, role, CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, Currency::money, fee)) return;
    improveSkill(role, id, 1);
    session.result(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, 0, "学会了新的技能");
    tellTricks(session, role);
    layOnBar(session, role, id);
}

// Joining is for those without a sect; the choice is stored under fmy. It brings the sect's first
// skill for free, and the answer goes out under the command for touching a person, since the
// choice is made in his menu.
void joinSect(Session& session, Role& role, int sect) {
    if (sectOf(role)) return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "你已经有门派了");
    role.state->set("fmy", sect);
    // In the order of the sects' numbers, which start at 1: sect 6 is the sixth name. A new sect
    // needs its name here too, or the index runs past the end.
    static constexpr const char* names[] = {"青云剑宗", "流霞剑宗", "寒山剑宗", "惊鸿剑宗", "天岚剑宗",
                                            "狂沙刀门", "断岳刀门", "孤烟刀门", "血河刀门", "铁衣刀门",
                                            "离火道",   "玄冰道",   "御雷道",   "回春道",   "紫微道"};
    const std::string skill = beginningOf(sect);
    improveSkill(role, skill, 1);
    session.result(CsKeys::QCMD_TOUCH_NPC, 0,
                   std::string("你已加入") + names[sect - 1] + "，学会了" + Defs::getString("skill", skill, "name"));
    tellTricks(session, role);
    layOnBar(session, role, skill);
}

// Switches among the sects of his faction and teaches nothing. The number comes as text, and one
// from elsewhere leaves the state alone.
void chooseScheme(Session& session, Role& role, Packet& request) {
    const int sect = Value(request.readString()).integer();
    const bool own = std::ranges::count(sectsOf(role.faction), sect);
    if (own) role.state->set("fmy", sect);
    session.result(CsKeys::QCMD_SELECT_ENABLE_SCHEME, own ? 0 : refused, own ? "已启用" : "这不是你的门派");
}

}  // namespace

static Answers skills([](World& world) {
    for (World::For whom : {World::For::player, World::For::pet}) world.on(CsKeys::QCMD_MY_SKILLS, whom, list);
    world.on(CsKeys::QCMD_MASTER_SKILLS, listOfMaster);
    world.on(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, learnFromMaster);
    world.on(CsKeys::QCMD_SELECT_ENABLE_SCHEME, chooseScheme);
    // These handlers are passed the command, which is how one function tells the two requests of a
    // pair apart.
    for (int command : {CsKeys::QCMD_XQ_UP_SKILL, CsKeys::QCMD_LEARN_SKILL}) world.on(command, improve);
    for (int command : {CsKeys::QCMD_SIGN_ON, CsKeys::QCMD_SIGN_OFF}) world.on(command, changeTalisman);
    // One operation for each sect, named by its number, such as sel_fmy_6. The number is captured
    // by value, as the loop variable is gone by the time somebody chooses.
    for (int faction = 1; faction <= 3; ++faction)
        for (int sect : sectsOf(faction))
            world.operations["sel_fmy_" + std::to_string(sect)] = [sect](Session& session, Role& role, const Words&) {
                joinSect(session, role, sect);
            };
    // Masters lead to a sect.
    world.offers.push_back([](Role& role, Record& person) {
        // The link is only there until he has a sect, which matches the refusal in joinSect.
        if (person.flag("is_mst") && !sectOf(role)) person.set("xqn", "[url=event:touch r33 sel_fmy]加入门派[/url]");
    });
    // Victories give energy.
    world.witnesses.push_back([](Session&, Role& role, World::Deed deed, const std::string&) {
        // Five victories pay for one level.
        if (deed == World::Deed::kills) earn(role, Currency::energy, 20);
    });
});

}  // namespace practice
