/*
 * Measures roles against the achievement definitions in Defs and pays each prize at the moment of
 * reaching. Witnesses raise counters as deeds happen; a beat then compares every role that has
 * both a session and a place on the land, marks what is newly reached, pays for it and sends a
 * notice. The window's list and the titles read those marks and not the progress itself. Whoever
 * needs the marks has to go through achievedBy, which creates them on first use.
 */
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "practice/server/Character.h"
#include "practice/server/Land.h"
#include "practice/server/Messages.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Start.h"
#include "practice/server/Strength.h"

// Achievements, which are reached by playing: each says `of` what it takes how much (`from`). `state["done"]` counts
// what the role has done, `state["achieved"]` has those that it has reached.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;

const Start deeds("done", [](const Role&) { return make<Record>(); });

// Joins seven lists in the order given here, which is also the order of the window and of the
// notices. A list that is absent from the definitions is passed over.
std::vector<Ref<Record>> allAchievements() {
    std::vector<Ref<Record>> all;
    for (const char* list : {"sjcj", "sgcj", "jncj", "dhcj", "xxlc", "tscj", "zlcj"})
        if (const List* definitions = core::Defs::globals()->get("cjs")[list].list())
            for (const Value& one : *definitions) all.emplace_back(one.record());
    return all;
}

// A role without skills gets 0 and so misses any goal of 1 or more.
int highestSkill(const Role& role) {
    int highest = 0;
    for (const Value& skill : skillsOf(role)) highest = std::max(highest, skill["lvl"].integer());
    return highest;
}

int cultivationOf(const Role& role) {
    int sum = 0;
    if (const Record* own = role.state->record("cultivation"))
        for (const char* track : {"tlxm_exp", "dlxm_exp", "rlxm_exp", "mlxm_exp"}) sum += own->integer(track);
    return sum;
}

// The words tested here are worked out from the role's present condition. Any other word is a key
// of the deeds' counters and has to be spelt as the witness below writes it, such as "kills" or
// "kills r18". "god" yields 1 or 0.
int progressOf(Role& role, const std::string& of) {
    if (of == "level") return role.level;
    if (of == "power") return powerOf(role);
    if (of == "realm") return characterOf(role).integer("jj_lvl");
    if (of == "skills") return static_cast<int>(skillsOf(role).size());
    if (of == "skill level") return highestSkill(role);
    if (of == "cultivation") return cultivationOf(role);
    if (of == "god") return !companionsOf(role).str("god").empty();
    return deeds.record(role).integer(of);
}

// Without `from` a progress of 1 is enough, so a definition with only "of": "god" is reached with
// the first god.
bool isReached(Role& role, const Record& achievement) {
    return progressOf(role, achievement.str("of")) >= achievement.integer("from", 1);
}

// Whoever comes with some behind him has them from the beginning.
Record& achievedBy(Role& role) {
    // The presence of the record says that this first pass has been made. What is reached already
    // gets its mark without prize or notice; if the record were removed later, everything reached
    // by then would be marked unpaid.
    if (!role.state->record("achieved")) {
        role.state->set("achieved", make<Record>());
        for (const Ref<Record>& one : allAchievements())
            if (isReached(role, *one)) role.state->record("achieved")->set(one->str("id"), 1);
    }
    return *role.state->record("achieved");
}

// From "lj:50,cj_hp:100" the kind "cj_hp" gives 100. The colon belongs to the comparison, so a
// kind that merely begins another one's name does not match. The first match counts, and a kind
// that is not there gives 0.
int prizeOf(const Record& achievement, const std::string& kind) {
    for (const std::string& prize : game::UtilsStr::split(achievement.str("prize"), ','))
        if (prize.starts_with(kind + ":")) return Value(prize.substr(kind.size() + 1)).integer();
    return 0;
}

// Adds without asking whether it has done so before; lookFor's mark is what keeps a prize from
// being paid twice. Three of the strengths add up in the role's state, while cj_mp raises "mmp" of
// the character.
void reward(Role& role, const Record& achievement) {
    earn(role, Currency::lijin, prizeOf(achievement, "lj"));
    for (const char* strength : {"cj_hp", "cj_at", "cj_re"})
        role.state->set(strength, role.state->integer(strength) + prizeOf(achievement, strength));
    Record& character = characterOf(role);
    character.set("mmp", character.integer("mmp") + prizeOf(achievement, "cj_mp"));
}

void lookFor(Session& session, Role& role) {
    Record& achieved = achievedBy(role);
    for (const Ref<Record>& one : allAchievements()) {
        const std::string id = one->str("id");
        // A mark stays even if the progress falls again. As progress is read inside the loop,
        // whatever a prize changes counts at once for later entries, and for earlier ones at the
        // next beat.
        if (achieved.has(id) || !isReached(role, *one)) continue;
        achieved.set(id, 1);
        reward(role, *one);
        Packet notice;
        notice.writeString(id);
        session.send(CsKeys::ACMD_CJ_NOTIFY, notice);
    }
}

// Sums the prizes twice, over everything and over what is reached: with prizes of 100 and 200
// health and only the first one reached, "hp" is 100 and "t_hp" 300.
void list(Session& session, Role& role) {
    const Record& achieved = achievedBy(role);
    auto states = make<List>();
    int health = 0, allHealth = 0, lijin = 0, allLijin = 0;
    for (const Ref<Record>& one : allAchievements()) {
        const int reached = achieved.integer(one->str("id"));
        states->add(makeRecord({{"id", one->get("id")}, {"ft", reached}}));
        const int ownHealth = prizeOf(*one, "cj_hp"), ownLijin = prizeOf(*one, "lj");
        allHealth += ownHealth;
        allLijin += ownLijin;
        if (reached) health += ownHealth, lijin += ownLijin;
    }
    session.sendJson(
        CsKeys::ACMD_CJ_INFO,
        makeRecord({{"hp", health}, {"t_hp", allHealth}, {"lj", lijin}, {"t_lj", allLijin}, {"cjs", states}}));
}

// An unknown id, an achievement without a title and one not yet reached all end in the same
// refusal.
void useTitle(World& world, Session& session, Role& role, Packet& request) {
    const std::string id = request.readString();
    for (const Ref<Record>& one : allAchievements()) {
        const std::string title = one->str("title");
        if (one->str("id") != id || title.empty() || !achievedBy(role).has(id)) continue;
        characterOf(role).set("ttl", title);
        // The title is kept on the character in any case; only showing it to others needs a place
        // on the land.
        if (const Visitor* visitor = world.land->visitor(role.id))
            world.land->changeText(*visitor, mv::TEXT_ATTR_TITLE, title);
        return session.result(CsKeys::QCMD_CJ_USE_TITLE, 0, "已换上称号“" + title + "”");
    }
    session.result(CsKeys::QCMD_CJ_USE_TITLE, refused, "还没有获得这个称号");
}

}  // namespace

static Answers achievements([](World& world) {
    world.on(CsKeys::QCMD_CJ_INFO, [](Session& session, Role& role, Packet&) { list(session, role); });
    world.on(CsKeys::QCMD_CJ_USE_TITLE, useTitle);
    // lookFor pays at once, so there is nothing left to fetch and the answer is a refusal.
    world.on(CsKeys::QCMD_CJ_GET_PRIZE, [](Session& session, Role&, Packet&) {
        session.result(CsKeys::QCMD_CJ_GET_PRIZE, refused, "奖励在达成时已经发放");
    });
    world.witnesses.emplace_back([](Session&, Role& role, World::Deed deed, const std::string& what) {
        static const std::map<World::Deed, std::string> names = {
            {World::Deed::kills, "kills"}, {World::Deed::arrives, "arrives"}, {World::Deed::uses, "uses"}};
        // Deeds outside the table are not counted.
        const auto name = names.find(deed);
        if (name == names.end()) return;
        Record& done = deeds.record(role);
        // Each deed raises two counters: killing r18 adds 1 to "kills" and 1 to "kills r18", so a
        // definition can ask for either.
        for (const std::string& key : {name->second, name->second + " " + what}) done.set(key, done.integer(key) + 1);
    });
    world.beats.emplace_back([&world] {
        for (Role& role : world.roles)
            if (const Ref<Session> session = world.sessionOf(role.id); session && world.land->visitor(role.id))
                lookFor(*session, role);
    });
});

}  // namespace practice
