#include "core/CsKeys.h"
#include "practice/server/Land.h"
#include "practice/server/Messages.h"
#include "practice/server/World.h"

// Gods come along: with their card, and by the people who look after them.
namespace practice {

using core::CsKeys;

namespace {

constexpr const CompanionKind& gods = companionKinds[2];

void offer(Role& role, Record& person) {
    if (!person.str("rid").starts_with("r4@")) return;
    if (!person.list("ops")) person.set("ops", make<List>());
    const bool out = companionsOf(role).str(gods.name) == "g1";
    person.list("ops")->add(
        makeRecord({{"id", "god"}, {"name", out ? "送仙子回荷塘" : "请荷花仙子相随"}, {"arg", "g1"}}));
}

}  // namespace

static Answers godAnswers([](World& world) {
    world.offers.emplace_back(offer);
    world.operations["god"] = [&world](Session& session, Role& role, const Words&) {
        world.land->accompany(role, gods, companionsOf(role).str(gods.name) == "g1" ? "" : "g1");
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, "路上小心");
    };
    world.witnesses.emplace_back([&world](Session&, Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::uses && what == "i61") world.land->accompany(role, gods, "g1");
    });
});

}  // namespace practice
