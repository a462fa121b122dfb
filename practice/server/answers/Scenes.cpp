/*
 * Handlers for requests that change where a role is: walking, jumping, exits, flying and reviving,
 * with picking up and saved settings beside them. They look up the role's visitor in world.land.
 * Walking and jumping change that visitor directly and then have the land pass it on. Exits,
 * flights and revivals all end in travel, which sends the client what firstThings returns for the
 * destination. The function at the end ties each of them to its request.
 */
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Land.h"
#include "practice/server/Messages.h"
#include "practice/server/Purse.h"
#include "practice/server/Skillbook.h"

// Walking, travelling, picking up, reviving.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {
constexpr int refused = 1, leap = 4;

// The last cell of the path counts as his place at once, while the land is given the whole path.
// Setting out also ends a talk, a rest and fishing; the fishing attribute is only sent if he was
// in fact fishing, since exchange returns the old value while clearing it.
void walk(World& world, Role& role, Packet& request) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    const std::vector<Cell> way = readPath(request);
    world.land->endTalk(*visitor);
    visitor->cell = way.back();
    world.land->standUp(*visitor);
    if (std::exchange(visitor->fishing, 0)) world.land->change(*visitor, {{mv::ATTR_DIAO_YU, 0}});
    world.land->move(*visitor, 1, way);
}

// It goes its own ways, and others see them.
void walkPet(World& world, Session&, Role& role, Packet& request) {
    const Visitor* owner = world.land->visitor(role.id);
    if (owner && !companionsOf(role).str("pet").empty()) world.land->move(petOf(*owner), 1, readPath(request));
}

// An empty scene is what revive passes for staying on the spot. The handlers here change neither
// scene nor life themselves, so both rest with firstThings.
void travel(World& world, Session& session, const Role& role, const std::string& scene) {
    session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role, scene));
}

void go(World& world, Session& session, Role& role, Packet& request) {
    const std::string exit = request.readString();
    const Visitor* visitor = world.land->visitor(role.id);
    const List* exits = visitor ? world.land->places(visitor->scene)["es"].list() : nullptr;
    // RETURN_LAST_SCENE matches at the first step, so it takes the first exit of the list. Without
    // a visitor or exits the loop doesn't run and the refusal follows.
    for (size_t i = 0; exits && i < exits->size(); ++i)
        if (exit == "RETURN_LAST_SCENE" || exits->get(i)["id"].str() == exit)
            return travel(world, session, role, exits->get(i)["ted"].str());
    session.result(CsKeys::QCMD_GO, refused, "这条路走不通");
}

// On high ground without a path nobody would find his way back.
bool leadsAstray(World& world, const Visitor& visitor, Cell to) {
    // A cell without a path value counts as area 0. If he stands in area 2 and arrivals land in
    // area 1, he may jump to 1 or 2, but not to 3.
    const Value& arrival = world.land->places(visitor.scene)["arrive"];
    const auto areaOf = [&](Cell cell) {
        const game::PathValue* value = world.land->grid(visitor.scene).getPathValue(cell);
        return value ? value->realArea : 0;
    };
    const int area = areaOf(to);
    return area != areaOf(visitor.cell) && area != areaOf({arrival[0].integer(), arrival[1].integer()});
}

// Onto another layer one is shifted, on the same one moved.
void jump(World& world, Session& session, Role& role, Packet& request) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    const int x = request.readUnsignedShort(), y = request.readUnsignedShort();
    const std::string carrier = request.readString();
    // Only a jump from ground to ground is checked. This comes before anything is changed, so a
    // refused jump leaves his talk and his cell as they were.
    if (!visitor->env && carrier.empty() && leadsAstray(world, *visitor, {x, y}))
        return session.result(CsKeys::QCMD_JUMP, refused);
    world.land->endTalk(*visitor);
    visitor->cell = {x, y};
    // Stays 0, the ground, unless the carrier is found among the floating things of the scene.
    int env = 0;
    if (const List* floating = world.land->places(visitor->scene)["ss"].list())
        for (const Value& each : *floating)
            if (each["rid"].str() == carrier) env = each["ind"].integer();
    session.result(CsKeys::QCMD_JUMP, 0);
    // The new layer is stored either way, and the old one decides: from 0 to 0 he is moved, from 0
    // onto a carrier with index 3 he is shifted.
    if (env == std::exchange(visitor->env, env)) return world.land->move(*visitor, leap, {visitor->cell});
    world.land->shift(*visitor);
    if (world.land->onShifted) world.land->onShifted(*visitor);
}

// The second word goes out with the offer and is also the key in touches, so that the client's
// answer finds its handler.
constexpr const char *elixir = "i36", *reviveHere = "relive";

// On the spot it takes an elixir; who has none is offered one.
void revive(World& world, Session& session, Role& role, bool onTheSpot) {
    const Visitor* visitor = world.land->visitor(role.id);
    // He may have bought one as his time ended.
    if (visitor && visitor->alive()) return travel(world, session, role, "");
    if (!onTheSpot) return travel(world, session, role, visitor ? visitor->scene : "s1");
    // A negative result means he had none to take.
    if (takeItems(role, elixir, 1) >= 0) return travel(world, session, role, "");
    const Value offer = makeRecord(
        {{"cmd_code", reviveHere}, {"iid", elixir}, {"cnt", 1}, {"cash", balanceOf(role, Currency::xianbi)}});
    session.result(CsKeys::QCMD_RELIVE, refused, "身上没有还魂丹", makeRecord({{"do_cmd", offer}}));
}

void pick(World& world, Session& session, Role& role, Packet& request) {
    if (!pickUp(world, session, role, request.readString()))
        session.result(CsKeys::QCMD_PICK_ITEM, refused, "已经被别人捡走了");
}

}  // namespace

static Answers scenes([](World& world) {
    for (int command : {CsKeys::QCMD_MOVE, CsKeys::QCMD_MOUNTS_MOVE})
        world.on(command, [&world](Session&, Role& role, Packet& request) { walk(world, role, request); });
    world.on(CsKeys::QCMD_PET_MOVE, walkPet);
    world.on(CsKeys::QCMD_JUMP, jump);
    world.on(CsKeys::QCMD_GO, go);
    world.on(CsKeys::QCMD_FLY, [&world](Session& session, Role& role, Packet& request) {
        travel(world, session, role, Defs::globals()->get("maps")[request.readString()]["zid"].str("s1"));
    });
    world.on(CsKeys::QCMD_RELIVE, [&world](Session& session, Role& role, Packet& request) {
        revive(world, session, role, request.readByte());
    });
    // Accepting the offer pays the elixir's cash price and revives at once, without one passing
    // through the bag. Who is alive already isn't charged.
    world.touches[reviveHere] = [&world](Session& session, Role& role, const Words&) {
        const Visitor* visitor = world.land->visitor(role.id);
        if (!visitor || visitor->alive()) return;
        if (pay(session, role, CsKeys::QCMD_TOUCH, Currency::xianbi, Defs::getInt("item", elixir, "cash")))
            travel(world, session, role, "");
    };
    world.on(CsKeys::QCMD_PICK_ITEM, pick);
    world.on(CsKeys::QCMD_PERSONALITY, [](Session&, Role& role, Packet& request) {
        // Read in a statement of its own, because two reads within one call could happen in either
        // order.
        const std::string key = request.readString();
        settingsOf(role).set(key, request.readString());
    });
});

}  // namespace practice
