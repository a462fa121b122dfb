#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Bag.h"

// What a role has learnt: `state["skillbook"]`, records as the skill window shows them, and `state["xq"]`, which
// improvements cost.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1, costOfLevel = 100, highest = 200;

Ref<Record> newSkill(const std::string& id, int level) {
    return makeRecord({{"id", id},
                       {"lvl", level},
                       {"mlvl", highest},
                       {"exp", 0},
                       {"uexp", costOfLevel},
                       {"hurt", level * 2},
                       {"lfs", makeList({})}});
}

List& skillsOf(Role& role) {
    if (!role.state->list("skillbook")) {
        const char* root = role.faction == 1 ? "k6" : role.faction == 2 ? "k8" : "k7";
        const char* first = role.faction == 1 ? "k178" : role.faction == 2 ? "k218" : "k198";
        role.state->set("skillbook", makeList({newSkill(root, 1), newSkill("k1", 1), newSkill(first, 3),
                                               newSkill("k30", 2), newSkill("k261", 1)}));
        role.state->set("xq", 450);
    }
    return *role.state->list("skillbook");
}

Record* findSkill(Role& role, const std::string& id) {
    for (const Value& skill : skillsOf(role))
        if (skill["id"].view() == id) return skill.record();
    return nullptr;
}

void list(Session& session, Role& role, Packet& request) {
    const int kind = request.readByte();
    Value skills = &skillsOf(role);
    session.sendJson(CsKeys::ACMD_MY_SKILLS,
                     makeRecord({{"tp", kind}, {"xq", role.state->get("xq")}, {"sks", skills}}));
}

// Levels as long as there is energy, or one.
void improve(int command, Session& session, Role& role, Record* skill, bool all) {
    double energy = role.state->num("xq");
    if (!skill || energy < costOfLevel) return session.result(command, refused, "仙气不足");
    int level = skill->integer("lvl");
    do {
        energy -= costOfLevel;
        ++level;
    } while (all && energy >= costOfLevel && level < highest);
    role.state->set("xq", energy);
    skill->set("lvl", level);
    skill->set("hurt", level * 2);
    session.result(command, 0, "升级成功",
                   makeRecord({{"kid", skill->get("id")}, {"lvl", level}, {"hurt", level * 2}, {"xq", energy}}));
}

void learn(Session& session, Role& role, Packet& request) {
    const std::string id = request.readString();
    if (findSkill(role, id)) return session.result(CsKeys::QCMD_LEARN_SKILL, refused, "已经学会了");
    if (role.state->num("xq") < costOfLevel) return session.result(CsKeys::QCMD_LEARN_SKILL, refused, "仙气不足");
    Ref<Record> skill = newSkill(id, 0);
    skillsOf(role).add(skill);
    improve(CsKeys::QCMD_LEARN_SKILL, session, role, skill.get(), false);
}

void changeTalisman(int command, Session& session, Role& role, Packet& request) {
    request.readByte();
    request.readString();
    Record* skill = findSkill(role, request.readString());
    const std::string rid = request.readString();
    List* talismans = skill ? skill->list("lfs") : nullptr;
    if (!talismans) return session.result(command, refused, "没有这个技能");
    if (command == CsKeys::QCMD_SIGN_ON) {
        if (takeItems(role, rid, 1) < 0) return session.result(command, refused, "没有这件物品");
        talismans->add(rid);
    } else {
        const auto found = std::find(talismans->items.begin(), talismans->items.end(), Value(rid));
        if (found == talismans->items.end()) return session.result(command, refused, "没有这张灵符");
        talismans->items.erase(found);
        giveItems(role, rid, 1);
    }
    session.result(command, 0, "", makeRecord({{"kid", skill->get("id")}, {"xq", role.state->get("xq")}}));
}

// A master teaches the beginnings of the role's faction.
void listOfMaster(Session& session, Role& role, Packet&) {
    static constexpr const char* taught[][2] = {{"k178", "k179"}, {"k218", "k219"}, {"k198", "k199"}};
    auto skills = make<List>();
    for (const char* id : taught[std::clamp(role.faction, 1, 3) - 1])
        if (!findSkill(role, id))
            skills->add(makeRecord({{"id", id}, {"lvl", 1}, {"lvs", "[color=#FFE08A]可学[/color]"}}));
    session.sendJson(CsKeys::ACMD_MASTER_SKILLS, makeRecord({{"sks", skills}}));
}

void learnFromMaster(Session& session, Role& role, Packet& request) {
    request.readString();
    const std::string id = request.readString();
    if (findSkill(role, id)) return session.result(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, refused, "已经学会了");
    skillsOf(role).add(newSkill(id, 1));
    session.result(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, 0, "学会了新的技能");
}

}  // namespace

static Answers skills([](World& world) {
    world.on(CsKeys::QCMD_MY_SKILLS, list);
    world.on(CsKeys::QCMD_XQ_UP_SKILL, [](Session& session, Role& role, Packet& request) {
        Record* skill = findSkill(role, request.readString());
        improve(CsKeys::QCMD_XQ_UP_SKILL, session, role, skill, request.readByte() == 1);
    });
    world.on(CsKeys::QCMD_LEARN_SKILL, learn);
    world.on(CsKeys::QCMD_MASTER_SKILLS, listOfMaster);
    world.on(CsKeys::QCMD_LEARN_SKILL_FROM_MASTER, learnFromMaster);
    for (int command : {CsKeys::QCMD_SIGN_ON, CsKeys::QCMD_SIGN_OFF})
        world.on(command, [command](Session& session, Role& role, Packet& request) {
            changeTalisman(command, session, role, request);
        });
    world.on(CsKeys::QCMD_SELECT_ENABLE_SCHEME,
             [](Session& session, Role&, Packet&) { session.result(CsKeys::QCMD_SELECT_ENABLE_SCHEME, 0, "已启用"); });
});

}  // namespace practice
