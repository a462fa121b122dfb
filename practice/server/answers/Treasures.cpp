/*
 * Keeps the treasures buried on the land and lets roles bury, list, take and give them up. All of
 * them lie in one `Ground`, in memory, while the tallies of finds and takings stand in the role's
 * state. Some are made on first need: `prepare` must run before a scene or a role's own list is
 * shown. Ripeness is never stored but follows from the time of burial whenever somebody asks.
 * Whoever is in the scene is told of each burial and removal.
 */
#include <algorithm>
#include <set>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"
#include "stage/loop/Clock.h"

// Treasures that people bury. After an hour in the ground they have become something, and the owner takes it; half an
// hour later everybody can. `state["treasures"]` counts what the role has `found`, and `taken` from others.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;
// In seconds of age: the owner may take it from 3600 on, everybody else from 5400.
constexpr int hour = 3600, ripe = hour, ownerless = hour + hour / 2;
constexpr const char* home = "s1";
// At most three in the ground at once, and five a day from others. The price is paid for burying
// and returned on giving up.
constexpr int mostBuried = 3, mostTakings = 5, price = 100;

const Start counts("treasures", [](const Role&) { return makeRecord({{"found", 0}, {"taken", 0}}); });

// What is taken from others counts for a day.
Record& countsOf(const Role& role) {
    Record& count = counts.record(role);
    if (count.integer("day") != Land::today()) count.set("taken", 0);
    count.set("day", Land::today());
    return count;
}

// The clock counts in milliseconds; everything here is in seconds.
int now() { return static_cast<int>(Clock::wall() / 1000); }

struct Treasure {
    std::string id, scene, owner;
    Cell cell;
    int buried;  // in seconds since 1970
    int age() const { return now() - buried; }
};

// Pointers and references to treasures point into `treasures_` and are good only until the next
// `add` or `remove`.
class Ground : public Object {
public:
    explicit Ground(World& world) : world_(world) {}

    void showAll(Session& session, const Role& role);
    void list(Session& session, const Role& role);
    void bury(Session& session, const Role& role, Packet& request);
    void take(Session& session, Role& role, Packet& request);
    void giveUp(Session& session, const Role& role, Packet& request);

private:
    void prepare(const Role& role, const std::string& scene);
    void hide(const std::string& scene, const std::string& owner, int age);
    Treasure& add(const std::string& scene, const std::string& owner, Cell cell, int age);
    Treasure* find(const std::string& id);
    void remove(const std::string& id);
    Packet markerOf(const Treasure& treasure);
    bool isFree(const std::string& scene, Cell cell);

    World& world_;
    std::vector<Treasure> treasures_;
    // Both kinds share one set, so a scene and a role must not have the same name.
    std::set<std::string> prepared_;  // scenes and roles
    int last_ = 0;
};

// What passers-by have buried here; and everybody has an old one at home.
void Ground::prepare(const Role& role, const std::string& scene) {
    // The ages cover all stages: five hours is free for all, an hour and 600 seconds only for its
    // owner, 600 seconds for nobody yet.
    constexpr struct {
        const char *scene, *owner;
        int age;
    } old[] = {{"s1", "u104", 5 * hour}, {"s1", "u110", hour + 600}, {"s2", "u106", 3 * hour},
               {"s2", "u113", 2 * hour}, {"s2", "u109", 600},        {"s98", "u108", 26 * hour}};
    // `insert` reports true only the first time, so what was dug up does not come back on the next
    // visit.
    if (prepared_.insert(scene).second)
        for (const auto& one : old)
            if (scene == one.scene) hide(scene, one.owner, one.age);
    // At 3900 seconds it is ripe for him at once, while others have to wait another 1500.
    if (prepared_.insert(role.id).second) hide(home, role.id, hour + 300);
}

// A little off where one arrives.
void Ground::hide(const std::string& scene, const std::string& owner, int age) {
    constexpr int tries = 40, near = 12, width = 17;
    const Value& here = world_.land->places(scene);
    const Cell centre{here["arrive"][0].integer(), here["arrive"][1].integer()};
    for (int i = 0; i < tries; ++i) {
        // Starts from the last number given, so treasures hidden one after another try different
        // cells first.
        const int step = last_ * 5 + i;
        // Each coordinate ends up 4 to 20 cells from the centre: 12 to either side, shifted by -8
        // to 8. Step 1 gives x 12 + 7 - 8 = 11 and y -12 + 3 - 8 = -17.
        const Cell cell{centre.x + (step % 2 ? near : -near) + step * 7 % width - width / 2,
                        centre.y + (step / 2 % 2 ? near : -near) + step * 3 % width - width / 2};
        // It must also lie in the same area as the arrival point, so not behind a wall. If all
        // forty tries fail, nothing is hidden.
        if (!isFree(scene, cell) || !world_.land->grid(scene).isSameArea(centre, cell)) continue;
        add(scene, owner, cell, age);
        return;
    }
}

bool Ground::isFree(const std::string& scene, Cell cell) {
    return !world_.land->grid(scene).isBlock(cell) && std::ranges::none_of(treasures_, [&](const Treasure& other) {
        return other.scene == scene && other.cell == cell;
    });
}

// The time of burial is set back by `age`, so an old treasure needs no special treatment later.
Treasure& Ground::add(const std::string& scene, const std::string& owner, Cell cell, int age) {
    return treasures_.emplace_back("treasure@" + std::to_string(++last_), scene, owner, cell, now() - age);
}

Treasure* Ground::find(const std::string& id) {
    const auto found = std::ranges::find(treasures_, id, &Treasure::id);
    return found == treasures_.end() ? nullptr : &*found;
}

// The id must exist, and must not be the string inside the treasure itself, which goes away here.
// The scene is copied first because it is still needed for the message.
void Ground::remove(const std::string& id) {
    const std::string scene = find(id)->scene;
    std::erase_if(treasures_, [&](const Treasure& one) { return one.id == id; });
    Packet removal;
    removal.writeString(id);
    world_.land->tell(scene, CsKeys::ACMD_TANBAO_REMOVE, removal);
}

// The client reads these fields in this order. An unknown owner gets an empty name.
Packet Ground::markerOf(const Treasure& treasure) {
    const Role* owner = world_.find(treasure.owner);
    Packet marker;
    marker.writeString(treasure.scene);
    marker.writeString(treasure.id);
    marker.writeShort(treasure.cell.x);
    marker.writeShort(treasure.cell.y);
    marker.writeString(treasure.owner);
    marker.writeString(owner ? owner->name : "");
    marker.writeInt(treasure.buried);
    return marker;
}

// Those of the scene where the role is.
void Ground::showAll(Session& session, const Role& role) {
    const Visitor* visitor = world_.land->visitor(role.id);
    // Whoever is not on the land sees nothing, and nothing is prepared for him.
    if (!visitor) return;
    prepare(role, visitor->scene);
    for (const Treasure& one : treasures_)
        if (one.scene == visitor->scene) session.send(CsKeys::ACMD_TANBAO_ADD, markerOf(one));
}

void Ground::list(Session& session, const Role& role) {
    // So his old one at home is listed even if he has not been there yet.
    prepare(role, home);
    auto own = make<List>();
    for (const Treasure& one : treasures_)
        if (one.owner == role.id)
            own->add(makeRecord({{"e", one.scene},
                                 {"p", std::to_string(one.cell.x) + "," + std::to_string(one.cell.y)},
                                 {"i", one.id},
                                 {"t", one.buried}}));
    session.sendJson(
        CsKeys::ACMD_TANBAO_LIST,
        makeRecord({{"max", mostBuried}, {"tq", countsOf(role).get("taken")}, {"tq_max", mostTakings}, {"bs", own}}));
}

void Ground::bury(Session& session, const Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_TANBAO_ADD;
    const int x = request.readUnsignedShort(), y = request.readUnsignedShort();
    const Visitor* visitor = world_.land->visitor(role.id);
    if (!visitor) return;
    // Counts those in all scenes, the old one at home included.
    if (std::ranges::count(treasures_, role.id, &Treasure::owner) >= mostBuried)
        return session.result(command, refused, "最多埋三处宝藏，先取出一处吧");
    if (!isFree(visitor->scene, {x, y})) return session.result(command, refused, "这里埋不下宝藏，换个地方试试");
    // Paid only when nothing else can refuse. The scene is the one where he stands; the request
    // brings only the cell.
    if (!pay(session, role, command, Currency::money, price)) return;
    const Treasure& one = add(visitor->scene, role.id, {x, y}, 0);
    world_.land->tell(one.scene, CsKeys::ACMD_TANBAO_ADD, markerOf(one));
    session.result(command, 0, "花去" + std::to_string(price) + "银两埋下宝藏，一小时后来取");
}

void Ground::take(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_TANBAO_GAIN;
    constexpr const char* finds[] = {"i706", "i41", "i62", "i43", "i504"};
    const std::string id = request.readString();
    const Treasure* treasure = find(id);
    if (!treasure) return session.result(command, refused, "宝藏已经被挖走了");
    // Remembered now, since `treasure` is no longer valid after `remove`.
    const bool own = treasure->owner == role.id;
    // At an age of 4000 seconds the owner gets it, and a stranger is still sent away.
    if (treasure->age() < (own ? ripe : ownerless))
        return session.result(command, refused, "宝藏还没有成熟，过一会儿再来");
    Record& count = countsOf(role);
    // The daily limit holds only for other people's treasures; one's own are free of it.
    if (!own && count.integer("taken") >= mostTakings)
        return session.result(command, refused, "今天挖走的宝藏够多了，明天再来");
    if (!own) count.set("taken", count.integer("taken") + 1);
    remove(id);
    // The finds come in turn, not by chance: after 7 earlier ones, 7 % 5 = 2 gives i62. Own and
    // taken treasures move the same counter on.
    const char* found = finds[static_cast<size_t>(count.integer("found")) % std::size(finds)];
    count.set("found", count.integer("found") + 1);
    receive(session, role, found);
    session.result(command, 0, "挖出了" + Defs::getString("item", found, "name"));
}

void Ground::giveUp(Session& session, const Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_TANBAO_CANCEL;
    const std::string id = request.readString();
    const Treasure* treasure = find(id);
    // Only the owner can, but at any age, and he gets no find for it.
    if (!treasure || treasure->owner != role.id) return session.result(command, refused, "这里没有你的宝藏");
    remove(id);
    earn(role, Currency::money, price);
    session.result(command, 0, "宝藏挖出来了，退还" + std::to_string(price) + "银两");
}

}  // namespace

static Answers treasures([](World& world) {
    const auto ground = make<Ground>(world);
    world.witnesses.emplace_back([&world, ground](Session&, Role& role, World::Deed deed, const std::string&) {
        // Put off with `soon` instead of being sent from within the arrival itself.
        if (deed == World::Deed::arrives)
            world.soon(role.id, [ground](Session& session, Role& role) { ground->showAll(session, role); });
    });
    world.on(CsKeys::QCMD_TANBAO_LIST,
             [ground](Session& session, Role& role, Packet&) { ground->list(session, role); });
    world.on(CsKeys::QCMD_TANBAO_ADD,
             [ground](Session& session, Role& role, Packet& request) { ground->bury(session, role, request); });
    world.on(CsKeys::QCMD_TANBAO_GAIN,
             [ground](Session& session, Role& role, Packet& request) { ground->take(session, role, request); });
    world.on(CsKeys::QCMD_TANBAO_CANCEL,
             [ground](Session& session, Role& role, Packet& request) { ground->giveUp(session, role, request); });
    // A blessing changes nothing on the ground; it only checks that the person exists and answers.
    world.on(CsKeys::QCMD_TANBAO_ZHUFU, [&world](Session& session, Role&, Packet& request) {
        const Role* blessed = world.find(request.readString());
        session.result(CsKeys::QCMD_TANBAO_ZHUFU, blessed ? 0 : refused,
                       blessed ? "你祝福了" + blessed->name + "，愿他满载而归" : "没有这个人");
    });
});

}  // namespace practice
