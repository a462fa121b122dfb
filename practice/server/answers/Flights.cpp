#include "core/CsKeys.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Companions.h"
#include "practice/server/Land.h"
#include "practice/server/Later.h"
#include "practice/server/Messages.h"

// Flights that are worth seeing: the crane carries its guest up to the temple, and a dragon that has been set free
// passes over whoever has done it.
namespace practice {

using core::CsKeys;

namespace {

constexpr double second = 1000;

// Once he has sat down it rises, and soon it is out of sight. His own mount waits for him above.
void ride(World& world, Session& session, Role& role) {
    constexpr const char *crane = "m15", *temple = "s17";
    constexpr int leap = 4, away = 28;
    const Visitor* guest = world.land->visitor(role.id);
    if (!guest) return;
    session.result(CsKeys::QCMD_TOUCH_NPC, 0, "坐稳了，别往下看");
    const Visitor start = *guest;
    Packet number;
    number.writeShort(start.index);
    world.land->tell(start.scene, mounts.remove, number);
    world.land->tell(start.scene, mounts.add, addCompanionMessage(mounts.type, crane, role, start, true));
    const auto then = [&world, id = role.id, scene = start.scene](double at, std::function<void()> act) {
        after(at, [&world, id, scene, act] {
            const Visitor* rider = world.land->visitor(id);
            if (rider && rider->scene == scene) act();
        });
    };
    then(1.3 * second, [&world, start] {
        Figure ridden = start;
        ridden.kind = mv::MOUNT;
        world.land->change(ridden, {{mv::ATTR_AIR, 1}});
    });
    then(3.2 * second, [&world, start] { world.land->move(start, leap, {{start.cell.x, start.cell.y - away}}); });
    then(4.1 * second, [&world, start, number, id = role.id] {
        world.land->tell(start.scene, mounts.remove, number);
        world.sendJson(id, CsKeys::ACMD_THINGS, world.firstThings(*world.find(id), temple));
    });
}

// Only he sees it: others have decided otherwise.
void passOver(World& world, const Role& role) {
    constexpr const char* dragon = "s202@1";
    constexpr int number = 90, inTheAir = 1, walks = 0, before = 14, beyond = 24;
    const Visitor* below = world.land->visitor(role.id);
    if (!below) return;
    std::vector<Cell> way;
    for (int i = -before; i <= beyond; ++i) way.push_back({below->cell.x + i, below->cell.y - i});
    Packet arrival;
    for (const std::string& text : {below->scene, std::string(dragon)}) arrival.writeString(text);
    for (int value : {number, way[0].x, way[0].y}) arrival.writeShort(value);
    arrival.writeByte(inTheAir);
    arrival.writeString("");
    arrival.writeByte(0);
    world.send(role.id, CsKeys::ACMD_ADD_SCENE, arrival);
    const auto then = [&world, id = role.id, scene = below->scene](double at, int command, const Packet& body) {
        after(at, [&world, id, scene, command, body] {
            const Visitor* one = world.land->visitor(id);
            if (one && one->scene == scene) world.send(id, command, body);
        });
    };
    Packet flight, end;
    flight.writeByte(walks);
    flight.writeShort(number);
    writePath(flight, way);
    then(second, CsKeys::ACMD_MOVE_SCENE, flight);
    end.writeShort(number);
    then(40 * second, CsKeys::ACMD_REMOVE_SCENE, end);
}

}  // namespace

static Answers flights([](World& world) {
    world.operations["crane"] = [&world](Session& session, Role& role, const Words&) { ride(world, session, role); };
    world.witnesses.emplace_back([&world](Session&, const Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::does && what == "t59.free") passOver(world, role);
    });
});

}  // namespace practice
