/*
 * Brings pets and mounts to a role's side or sends them off, on request of a window or in talk
 * with their keepers. Both ways end in the land's accompany, where an empty id means sending off.
 * What is out is read back from companionsOf, which decides whether a keeper offers to hand over
 * or to take back. A further request lets a mount rise or come down.
 */
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Land.h"
#include "practice/server/Messages.h"
#include "practice/server/World.h"

// Pets and mounts come and go: as their windows ask for it, and by the people who look after them. Some mounts fly.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;

// Bound by position, so the order of companionKinds matters: swapping its first two entries would
// turn pets into mounts.
constexpr const CompanionKind &pets = companionKinds[0], &mounts = companionKinds[1];

// "m1" is a mount; every id without a leading m counts as a pet, the empty one too.
const CompanionKind& kindOf(const std::string& definition) { return definition.starts_with('m') ? mounts : pets; }

// False for what nobody knows.
bool callOut(World& world, const Role& role, const std::string& definition) {
    // The definition is looked up before accompany is called, so an unknown id leaves the present
    // companion where it is.
    const CompanionKind& kind = kindOf(definition);
    const Record* known = Defs::all->record(kind.name);
    if (!known || !known->record(definition)) return false;
    world.land->accompany(role, kind, definition);
    return true;
}

void rise(World& world, Session& session, const Role& role, bool up) {
    Visitor* rider = world.land->visitor(role.id);
    const std::string mount = companionsOf(role).str("mount");
    if (!rider || mount.empty()) return session.result(CsKeys::QCMD_UP_DOWN, refused, "没有坐骑");
    // Only the way up asks for a "loc" other than 0; coming down is open to each mount.
    if (up && !Defs::getInt("mount", mount, "loc"))
        return session.result(CsKeys::QCMD_UP_DOWN, refused, Defs::getString("mount", mount, "name") + "不会飞");
    rider->flies = up;
    // A copy, so that the change is told of the mount while the rider keeps his own kind.
    Figure ridden = *rider;
    ridden.kind = mv::MOUNT;
    world.land->change(ridden, {{mv::ATTR_AIR, up}});
    session.result(CsKeys::QCMD_UP_DOWN, 0);
}

struct Keeper {
    const char *person, *companion, *call, *back;
};
// A person may have several rows: r5 keeps two mounts and offers a line for each.
constexpr Keeper keepers[] = {{"r2", "p1", "叫竹宝过来", "让竹宝歇一会儿"},
                              {"r5", "m1", "骑上灵角白鹿", "把白鹿拴在这里"},
                              {"r5", "m2", "借骑丹顶仙鹤", "还回丹顶仙鹤"}};

// With m1 out, r5 offers to take m1 back and to lend m2. The id "companion" has to match the
// operation registered below, which takes the companion from the last of its words.
void offer(Role& role, Record& person) {
    const std::string id = game::UtilsStr::getIdFromRid(person.str("rid"));
    for (const Keeper& keeper : keepers) {
        if (id != keeper.person) continue;
        // Created only if missing, so that lines from other offers stay.
        if (!person.list("ops")) person.set("ops", make<List>());
        const bool out = companionsOf(role).str(kindOf(keeper.companion).name) == keeper.companion;
        person.list("ops")->add(
            makeRecord({{"id", "companion"}, {"name", out ? keeper.back : keeper.call}, {"arg", keeper.companion}}));
    }
}

}  // namespace

static Answers companions([](World& world) {
    world.on(CsKeys::QCMD_CALL_OUT, [&world](Session& session, Role& role, Packet& request) {
        // Read only to get to the id behind it, since kindOf finds the kind from the id.
        request.readShort();  // the kind, and a 2
        const bool known = callOut(world, role, game::UtilsStr::getIdFromRid(request.readString()));
        session.result(CsKeys::QCMD_CALL_OUT, known ? 0 : refused, known ? "" : "它不在这里");
    });
    world.on(CsKeys::QCMD_CALL_BACK, [&world](Session& session, Role& role, Packet& request) {
        constexpr int pet = 1;
        // Byte 1 means the pet, any other value the mount.
        world.land->accompany(role, request.readByte() == pet ? pets : mounts, "");
        session.result(CsKeys::QCMD_CALL_BACK, 0);
    });
    world.on(CsKeys::QCMD_UP_DOWN, [&world](Session& session, Role& role, Packet& request) {
        rise(world, session, role, request.readByte() != 0);
    });
    world.offers.emplace_back(offer);
    world.operations["companion"] = [&world](Session& session, Role& role, const Words& words) {
        const std::string id = words.empty() ? "" : words.back();
        const CompanionKind& kind = kindOf(id);
        // Decides from what is out now and not from the line that was chosen: the same operation
        // takes back what is out and calls what is not.
        if (companionsOf(role).str(kind.name) == id)
            world.land->accompany(role, kind, "");
        else if (!callOut(world, role, id))
            return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "它不在这里");
        session.result(CsKeys::QCMD_TOUCH_NPC, 0, "路上小心");
    };
});

}  // namespace practice
