#include <cmath>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Messages.h"
#include "practice/server/Quests.h"
#include "practice/server/Start.h"
#include "stage/loop/Clock.h"

// What a player decides gets about: `state["choices"]` has it by quests, and people whom he passes speak of it.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

const Start choices("choices", [](const Role&) { return make<Record>(); });

// What somebody has to say about the role, the latest first.
std::string remarkOf(const Role& role, const std::string& person) {
    std::string remark;
    for (const Record::Entry& choice : choicesOf(role)) {
        const Value& quest = Defs::all->get("quest")[choice.key.view()];
        if (const Value& words = quest["choices"][choice.value.str()]["echo"][person]; !words.isNothing())
            remark = words.str();
    }
    return remark;
}

// As a bubble over whoever says it, which only the player himself sees: others have decided otherwise.
void speak(Session& session, const std::string& person, const std::string& words) {
    const std::string name = Defs::getString("robot", game::UtilsStr::getIdFromRid(person), "name");
    session.send(CsKeys::ACMD_CHAT_MSG, speechMessage(person, name, words));
}

// Who has spoken is silent for a while.
struct Gossip {
    static constexpr double pause = 5000, rest = 120000;
    std::map<std::string, double> silentUntil;  // by role, and by role and person

    void speakTo(World& world, const Role& role) {
        constexpr double near = 16;
        const double now = Clock::running();
        const Visitor* visitor = world.land->visitor(role.id);
        const Ref<Session> session = world.sessionOf(role.id);
        const List* people = visitor && session ? world.land->places(visitor->scene)["ns"].list() : nullptr;
        if (!people || choicesOf(role).size() == 0 || silentUntil[role.id] > now) return;
        for (const Value& one : *people) {
            const game::Cell cell = game::cellOf(one);
            const std::string rid = one["rid"].str();
            double& silent = silentUntil[role.id + rid];
            if (silent > now || std::hypot(cell.x - visitor->cell.x, cell.y - visitor->cell.y) > near) continue;
            const std::string remark = remarkOf(role, game::UtilsStr::getIdFromRid(rid));
            if (remark.empty()) continue;
            silent = now + rest;
            silentUntil[role.id] = now + pause;
            return speak(*session, rid, remark);
        }
    }
};

}  // namespace

Record& choicesOf(const Role& role) { return choices.record(role); }

static Answers echoes([](World& world) {
    world.beats.emplace_back([&world, gossip = Gossip()]() mutable {
        for (const Role& role : world.roles) gossip.speakTo(world, role);
    });
});

}  // namespace practice
