/*
 * Answers touches on places, and lets a ship sail when somebody has boarded it. touch() picks a
 * handler from world.touches by the beginning of the first word, and the handlers act through
 * world.land. Much of it happens later through after(), so those callbacks hold ids and copies
 * instead of pointers to a visitor. For fishing, the number in visitor.fishing ties the timers of
 * fish() to the cast that pull() ends.
 */
#include "core/CsKeys.h"
#include "game/utils/LineGenerator.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Bag.h"
#include "practice/server/Land.h"
#include "practice/server/Later.h"
#include "practice/server/Messages.h"
#include "practice/server/World.h"

// What one can do at places: fish, blow up a door, call a bridge of fish, and fly with a ship.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1;
constexpr const char* carp = "i59";

// Fishing. The numbers are those of the client's prompts.
enum Water { QUIET = 1, RIPPLES = 2, BITES = 5, PULL = 7, TOO_EARLY = 11, TOO_LATE = 12, CAUGHT = 13 };

// BITES goes out as diaoyu5, so the values of the enum are part of what the client receives.
void say(Session& session, int what) {
    session.send(CsKeys::ACMD_ALERT, alertMessage(Alert::fishing, "diaoyu" + std::to_string(what)));
}

void endFishing(World& world, Visitor& visitor) {
    // The exchange makes a second call harmless: the change is told just when there was a cast to
    // end.
    if (std::exchange(visitor.fishing, 0)) world.land->change(visitor, {{mv::ATTR_DIAO_YU, 0}});
}

void fish(World& world, Session& session, const Role& role) {
    // Shared by the casts of all visitors and raised before use, so the first is 1 and 0 can mean
    // that nobody is fishing.
    static int casts = 0;
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || visitor->fishing) return;
    const int cast = visitor->fishing = ++casts;
    world.land->change(*visitor, {{mv::ATTR_DIAO_YU, 1}});
    // Holds the session until the last timer is done, as this call is long over by then.
    Ref<Session> line(&session);
    auto then = [&world, line, id = role.id, cast](double at, int what) {
        after(at, [&world, line, id, cast, what] {
            Visitor* fisher = world.land->visitor(id);
            // The visitor may have left, pulled or cast again. If cast 7 has ended and 8 has
            // begun, the timers of 7 find 8 here and stop, so they can't disturb the new one.
            if (!fisher || fisher->fishing != cast) return;
            say(*line, what);
            if (what == TOO_LATE) endFishing(world, *fisher);
            // The flag rises with PULL, not already with BITES. Pulling between 9000 and 12000
            // therefore catches; TOO_LATE lowers it again and has ended the cast.
            fisher->bites = what == PULL;
        });
    };
    then(800, QUIET);
    then(4000, RIPPLES);
    then(7000, BITES);
    then(9000, PULL);
    then(12000, TOO_LATE);
}

void pull(World& world, Session& session, Role& role) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor || !visitor->fishing) return session.result(CsKeys::QCMD_DIAOYU_LIFT, refused, "你没有在钓鱼");
    // Read and cleared in one step, so that a bite gives one fish and isn't left over for the next
    // cast.
    const bool caught = std::exchange(visitor->bites, false);
    say(session, caught ? CAUGHT : TOO_EARLY);
    if (caught) {
        receive(session, role, carp);
        // Names roast, the key under which the handler for roasting is registered below.
        const Value offer = makeRecord({{"type", 1}, {"cmd_code", "roast"}, {"arg", carp}});
        session.result(CsKeys::QCMD_DIAOYU_LIFT, 0, "钓到一条红鲤！烤来吃，能恢复生命。",
                       makeRecord({{"do_cmd", offer}}));
    } else {
        session.result(CsKeys::QCMD_DIAOYU_LIFT, 0);
    }
    // Pulling too early ends the cast as well, so he has to start again.
    endFishing(world, *visitor);
}

void roast(World& world, Session& session, Role& role) {
    constexpr int health = 80;
    Visitor* visitor = world.land->visitor(role.id);
    // The carp is taken last, so a dead visitor doesn't lose one. A negative result means that
    // there was none.
    if (!visitor || !visitor->alive() || takeItems(role, carp, 1) < 0)
        return session.result(CsKeys::QCMD_TOUCH, refused, "没有鱼可以烤");
    world.land->change(*visitor, Vital::hp, health, true);
    session.result(CsKeys::QCMD_TOUCH, 0, "烤鱼真香");
}

// The powder opens the valley, and wakes what lives behind the door.
void blowUp(World& world, const std::string& scene) {
    // The door goes at 2500 and the scene wakes at 4000. The scene's name is copied, since the
    // caller's string belongs to a visitor who may be gone by then.
    after(2500, [&world, scene] {
        Packet door;
        door.writeShort(1);
        world.land->tell(scene, CsKeys::ACMD_REMOVE_SCENE, door);
    });
    after(4000, [&world, scene] { world.land->wake(scene); });
}

void touch(World& world, Session& session, Role& role, Packet& request) {
    const Words words = wordsIn(request);
    // The first beginning that fits is used, so a new key shouldn't be the beginning of another
    // one. The deed carries the whole first word, not the key. Without a match nothing is
    // answered.
    for (const auto& [beginning, answer] : world.touches)
        if (!words.empty() && words[0].starts_with(beginning)) {
            answer(session, role, words);
            if (!session.refused) world.tell(role.id, World::Deed::does, words[0]);
            return;
        }
}

// The ship of a scene: once somebody is aboard it rises, flies to its goal and comes back.
void sail(World& world, const std::string& scene, const Value& ship) {
    constexpr double rest = 3000, journey = 24000;
    constexpr int walks = 0;
    std::vector<Cell> way;
    game::LineGenerator line;
    // Needs a list in to, which onShifted tests before it calls.
    const Cell goal{ship["to"][0].integer(), ship["to"][1].integer()};
    line.start({ship["x"].num(), ship["y"].num()}, {double(goal.x), double(goal.y)});
    for (Point next; line.hasNext();) {
        line.next(next);
        way.push_back({int(next.x), int(next.y)});
    }
    Figure figure{.kind = mv::SCENE, .index = ship["ind"].integer(), .name = ship["rid"].str(), .scene = scene};
    auto fly = [&world, figure, walks](const std::vector<Cell>& cells) {
        Packet body;
        body.writeByte(walks);
        body.writeShort(figure.index);
        writePath(body, cells);
        world.land->tell(figure.scene, CsKeys::ACMD_MOVE_SCENE, body);
    };
    // These times make it rise at 3000, leave at 6000, return from 30000 on over the same cells in
    // reverse, and settle at 54000. The callbacks hold copies of the figure and the way, as this
    // function has ended by then.
    after(rest, [&world, figure] { world.land->change(figure, {{mv::ATTR_AIR, 1}}); });
    after(2 * rest, [fly, way] { fly(way); });
    after(2 * rest + journey, [fly, way] { fly({way.rbegin(), way.rend()}); });
    after(2 * rest + 2 * journey, [&world, figure] { world.land->change(figure, {{mv::ATTR_AIR, 0}}); });
}

}  // namespace

static Answers places([](World& world) {
    world.on(CsKeys::QCMD_TOUCH, touch);
    world.touches["diaoyu"] = [&world](Session& session, Role& role, const Words&) { fish(world, session, role); };
    world.touches["roast"] = [&world](Session& session, Role& role, const Words&) { roast(world, session, role); };
    world.touches["hshy"] = [&world](Session&, Role& role, const Words&) {
        if (const Visitor* visitor = world.land->visitor(role.id)) blowUp(world, visitor->scene);
    };
    world.touches["yu_qiao"] = [&world](Session&, Role& role, const Words&) {
        if (const Visitor* visitor = world.land->visitor(role.id))
            world.land->change(*visitor, {{mv::ATTR_FISH_BRIDGE, 1}});
    };
    world.on(CsKeys::QCMD_DIAOYU_LIFT, [&world](Session& session, Role& role, Packet&) { pull(world, session, role); });
    // Somebody is aboard when his env equals the ind of a ship in his scene. A ship without a list
    // in to has no goal and stays where it is.
    world.land->onShifted = [&world](const Visitor& visitor) {
        if (const List* ships = world.land->places(visitor.scene)["ss"].list())
            for (const Value& ship : *ships)
                if (ship["ind"].integer() == visitor.env && ship["to"].list()) sail(world, visitor.scene, ship);
    };
});

}  // namespace practice
