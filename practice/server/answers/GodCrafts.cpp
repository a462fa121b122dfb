#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Gods.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

// What gods become by each other: stars by the cards of others, skills by sparring, and groups by going home. Those who
// have gone home stand in `state["homes"]`.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1, mostStars = 20;

// What chance makes of it can be told before: half is enough. Every failure helps the next time.
constexpr int enough = 50, mostLuck = 100, luckOfFailure = 15;

bool succeeds(Record& god, int ratio) {
    const bool success = ratio >= enough;
    god.set("luck", success ? 0 : std::min(god.integer("luck") + luckOfFailure, mostLuck));
    return success;
}

// Cards of gods who are at least as rare.
Ref<List> cardsFor(Role& role, const Record& god) {
    auto cards = make<List>();
    for (const Value& item : itemsOf(role)) {
        const std::string shown = Defs::getString("item", item["rid"].str(), "gid");
        if (!shown.empty() && rarityOf(shown) >= rarityOf(definitionOf(god)))
            cards->add(makeRecord({{"cid", item["rid"]}, {"count", item["count"]}, {"gid", shown}}));
    }
    return cards;
}

void raiseStars(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_GOD_STAR;
    const bool raises = request.readByte() != 0, insured = request.readByte() != 0;
    Record* god = godIn(session, role, command, request.readString());
    if (!god) return;
    const Words cards = wordsIn(request);
    const auto stars = [&] { return god->integer("star"); };
    const auto ratio = [&](size_t count) {
        return count == 0 ? 0 : std::clamp(int(count) * 24 - stars() + god->integer("luck"), 1, 100);
    };
    const auto price = [&] { return 5 + 2 * stars(); };
    bool kept = false;
    if (raises) {
        if (cards.empty()) return session.result(command, refused, "请先选择天神卡");
        if (stars() >= mostStars) return session.result(command, refused, "已经满星，不必再冲了");
        for (const std::string& card : cards) {
            const Record* item = findItem(role, card);
            if (!item || item->integer("count") < std::ranges::count(cards, card))
                return session.result(command, refused, "天神卡不够，请重新选择");
        }
        if (insured && !pay(session, role, command, Currency::xianbi, price())) return;
        const bool success = succeeds(*god, ratio(cards.size()));
        kept = insured && !success;
        if (!kept)
            for (const std::string& card : cards) takeItems(role, card, 1);
        if (success) god->set("star", stars() + 1);
        session.result(command, success ? 0 : refused,
                       success ? nameOf(*god) + "升到了" + god->str("star") + "星" : "冲星失败，幸运值增加了");
    }
    session.sendJson(CsKeys::ACMD_GOD_STAR, makeRecord({{"can_cids", cardsFor(role, *god)},
                                                        {"flag", raises ? 1 : 0},
                                                        {"sec", kept ? 1 : 0},
                                                        {"star", stars()},
                                                        {"xianbi", price()},
                                                        {"ratio", ratio(raises && !kept ? 0 : cards.size())},
                                                        {"score", god->get("luck")},
                                                        {"max_score", mostLuck}}));
}

// ---- what they teach each other
Record* skillOf(const Record& god, const std::string& id) {
    for (const Value& skill : *god.list("sks"))
        if (skill["id"].view() == id) return skill.record();
    return nullptr;
}

// Why one cannot teach it to the other; empty when he can.
std::string obstacle(const Record& student, const Record& teacher, const std::string& id) {
    const Record *known = skillOf(student, id), *taught = skillOf(teacher, id);
    if (!taught) return nameOf(teacher) + "不会这个技能，请换一位传授者";
    const int level = known ? known->integer("lvl") : 0;
    if (taught->integer("lvl") != level + 1) return "传授者的这个技能要正好高一级，请换一位传授者";
    if (!known && student.list("sks")->size() >= size_t(mostSkillsOfGod)) return "已经学满十二个技能";
    return {};
}

void spar(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_GOD_QIECUO_SKILL;
    const bool spars = request.readByte() != 0, insured = request.readByte() != 0;
    Record* student = godIn(session, role, command, request.readString());
    Record* teacher = student ? godIn(session, role, command, request.readString()) : nullptr;
    if (!teacher) return;
    const std::string id = request.readString();
    if (const std::string why = obstacle(*student, *teacher, id); !why.empty())
        return spars ? session.result(command, refused, why) : session.result(command, 0);
    const int level = skillOf(*teacher, id)->integer("lvl"), price = 10 * level;
    const int ratio = std::min(80 - 20 * level + student->integer("luck"), 100);
    const auto figures = [&] {
        return makeRecord({{"ratio", ratio}, {"xianbi", price}, {"score", student->get("luck")}, {"max", mostLuck}});
    };
    if (!spars) return session.result(command, 0, "", figures());
    if (insured && !pay(session, role, command, Currency::xianbi, price)) return;
    const bool success = succeeds(*student, ratio);
    if (success) {
        if (Record* known = skillOf(*student, id))
            known->set("lvl", level);
        else
            student->list("sks")->add(makeRecord({{"id", id}, {"lvl", level}}));
    }
    if (success || !insured) dismissGod(world, role, *teacher);
    const std::string skill = Defs::getString("skill", id, "name");
    session.result(command, success ? 0 : refused,
                   success ? nameOf(*student) + "学会了" + skill : "切磋失败，幸运值增加了", figures());
}

// ---- going home

// By groups, records with the `id` and the `star` of each.
const Start homes("homes", [](const Role& role) {
    if (godsOf(role).size() == 0) return make<Record>();
    return makeRecord({{"p2", makeList({makeRecord({{"id", "g7"}, {"star", 10}, {"lvl", 11}}),
                                        makeRecord({{"id", "g8"}, {"star", 6}, {"lvl", 11}})})}});
});

void listHomes(Session& session, Role& role, Packet&) {
    auto all = make<List>(), complete = make<List>();
    int stars = 0;
    for (const Record::Entry& group : *Defs::globals()->record("god_guiweis")) {
        const List* home = homes.record(role).list(group.key.view());
        if (!home) continue;
        for (const Value& god : *home) all->add(god);
        if (home->size() < group.value["gods"].list()->size()) continue;
        complete->add(std::string(group.key.view()));
        for (const Value& god : *home) stars += 1 + god["star"].integer();
    }
    session.sendJson(CsKeys::ACMD_VIEW_GOD_GUIWEI, makeRecord({{"ls", all},
                                                               {"gws", complete},
                                                               {"mhp_p", stars * 40},
                                                               {"mmp_p", stars * 15},
                                                               {"at_p", stars * 6},
                                                               {"re_p", stars * 4}}));
}

void goHome(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_GOD_GUIWEI;
    const std::string group = request.readString(), rid = request.readString();
    if (rid.empty()) return session.result(command, refused, "还没有这位天神，使用他的天神卡可以请来");
    const Record* god = godIn(session, role, command, rid);
    if (!god) return;
    const std::string definition = definitionOf(*god);
    const List* places = Defs::globals()->get("god_guiweis")[group]["gods"].list();
    if (!places || !std::ranges::count(*places, Value(definition)))
        return session.result(command, refused, "他不属于这一组，请选择别的天神");
    Record& all = homes.record(role);
    if (!all.list(group)) all.set(group, make<List>());
    Ref<Record> home = makeRecord({{"id", definition}, {"star", god->get("star")}, {"lvl", god->get("lvl")}});
    for (Value& before : all.list(group)->items) {
        if (before["id"].view() != definition) continue;
        if (before["star"].integer() >= god->integer("star") && before["lvl"].integer() >= god->integer("lvl"))
            return session.result(command, refused, "归位的那位更强，请先提升这位的等级或星级");
        before = home;
        return session.result(command, 0, nameOf(*god) + "重新归位");
    }
    all.list(group)->add(home);
    session.result(command, 0, nameOf(*god) + "已归位");
}

}  // namespace

static Answers godCrafts([](World& world) {
    world.on(CsKeys::QCMD_GOD_STAR, raiseStars);
    world.on(CsKeys::QCMD_GOD_QIECUO_SKILL, spar);
    world.on(CsKeys::QCMD_VIEW_GOD_GUIWEI, listHomes);
    world.on(CsKeys::QCMD_GOD_GUIWEI, goHome);
});

}  // namespace practice
