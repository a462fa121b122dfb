/*
 * Answers what a player does with a mount: viewing it, feeding it, raising its aptitudes, changing
 * its form, taking off and landing, and buying a first one from a pedlar. Most handlers find the
 * mount named in the request through companionIn and stop if there is none. Lasting changes go
 * into the mount's record; form and flight are also told to the land through change, so that they
 * show on the mount being ridden.
 */
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "mv/AttrCode.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Purse.h"

// What mounts are, and what one does for them. Some fly, and some have a second form.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::Utils;

namespace {

constexpr int refused = 1, ofMount = 2;

std::string definitionOf(const Record& mount) { return Utils::getIdFromRid(mount.str("rid")); }

void view(Session& session, Role& role, Packet& request) {
    const Record* mount = companionIn(session, role, mounts, CsKeys::QCMD_VIEW_MOUNT, request);
    if (!mount) return;
    // The fields set below are meant for this answer, so they go into a copy and the owned record
    // stays as it is.
    Ref<Record> answer = mount->copy();
    // Compares the owned record by address, which the copy in answer would not match.
    answer->set("sta", companionOut(role, mounts) == mount ? 1 : 0);
    answer->set("uexp", experienceFor(mount->integer("lvl")));
    answer->set("max", 10);
    session.sendJson(CsKeys::ACMD_VIEW_MOUNT, answer);
}

void useItem(World& world, Session& session, Role& role, Packet& request) {
    constexpr int nourishment = 200;
    // The request holds a byte that is not needed here, then the mount, then the item. All reads
    // must keep this order, or the later ones start at the wrong place.
    request.readByte();
    Record* mount = companionIn(session, role, mounts, CsKeys::QCMD_USE_ITEM, request);
    const std::string item = request.readString();
    if (!mount) return;
    // Asked before takeItems, so an item that mounts do not eat is refused without being used up.
    if (Defs::getString("item", Utils::getIdFromRid(item), "type") != mounts.name)
        return session.result(CsKeys::QCMD_USE_ITEM, refused, "它闻了闻，不感兴趣");
    // takeItems gives the number left, so 0 means that the last one was eaten and is a success; a
    // negative number means there was none to take.
    const int left = takeItems(role, item, 1);
    if (left < 0) return session.result(CsKeys::QCMD_USE_ITEM, refused, "没有这件物品");
    teach(world, role, mounts, *mount, nourishment);
    tellUsed(session, ofMount, mount->str("rid"), item, left);
    world.tell(role.id, World::Deed::uses, item);
}

void raise(Session& session, Role& role, Packet& request) {
    constexpr int price = 100, gain = 20, command = CsKeys::QCMD_ADD_MOUNT_ZZ;
    Record* mount = companionIn(session, role, mounts, command, request);
    if (!mount) return;
    const int which = request.readByte();
    // Tries the raise on a copy first, so nobody pays for an aptitude that is already full. The
    // real record is raised once the money is paid.
    if (!raiseAptitude(mounts, *mount->copy(), which, gain))
        return session.result(command, refused, "这项资质已满，进化后可继续提升");
    if (!pay(session, role, command, Currency::money, price)) return;
    raiseAptitude(mounts, *mount, which, gain);
    session.result(command, 0, "资质提升了");
}

// Of the mount that somebody rides.
void change(World& world, const Role& role, int attribute, int value) {
    // Works on a copy of the rider's figure, so turning its kind into a mount leaves the rider
    // alone. The role must be on the land, since the visitor is used unchecked; transform and rise
    // both test that first.
    Figure ridden = *world.land->visitor(role.id);
    ridden.kind = mv::MOUNT;
    world.land->change(ridden, {{attribute, value}});
}

void transform(World& world, Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_MOUNT_BIANSHEN;
    Record* mount = companionIn(session, role, mounts, command, request);
    if (!mount) return;
    // An empty bs_id in the definition marks a mount with a single form.
    if (Defs::getString(mounts.name, definitionOf(*mount), "bs_id").empty())
        return session.result(command, refused, "它没有别的样子");
    mount->set("bs", mount->integer("bs") ? 0 : 1);
    // A mount that is not out, or whose owner is not on the land, has nobody to show its new form
    // to; the record alone keeps it.
    if (companionOut(role, mounts) == mount && world.land->visitor(role.id))
        change(world, role, mv::ATTR_BIAN_SHEN, mount->integer("bs"));
    session.result(command, 0, mount->integer("bs") ? "变身成功" : "它恢复了原来的样子");
}

void rise(World& world, Session& session, const Role& role, bool up) {
    Visitor* rider = world.land->visitor(role.id);
    const std::string mount = companionsOf(role).str(mounts.name);
    if (!rider || mount.empty()) return session.result(CsKeys::QCMD_UP_DOWN, refused, "没有骑着坐骑");
    // Asked just for taking off, so landing is open to any rider.
    if (up && !Defs::getInt(mounts.name, mount, "loc"))
        return session.result(CsKeys::QCMD_UP_DOWN, refused, Defs::getString(mounts.name, mount, "name") + "不会飞");
    // Set on the visitor itself, since change touches a copy and would not keep it.
    rider->flies = up;
    change(world, role, mv::ATTR_AIR, up);
    session.result(CsKeys::QCMD_UP_DOWN, 0);
}

// The pedlar has a deer for those who have none.
constexpr const char *pedlar = "r5@", *deer = "m1", *price = "500";

// Adds the purchase to the pedlar's operations, unless the role owns the deer. The owned id is the
// definition, "@" and the role's id, such as m1@7 for role 7. The inner brackets make a string
// first, as two plain literals cannot be added.
void offer(Role& role, Record& person) {
    if (!person.str("rid").starts_with(pedlar) || findOwned(role, mounts, deer + ("@" + role.id))) return;
    // Creates the list if there is none, and otherwise keeps the operations that are already in
    // it.
    if (!person.list("ops")) person.set("ops", make<List>());
    person.list("ops")->add(makeRecord({{"id", "buy_mount"},
                                        {"name", "买下灵角白鹿"},
                                        {"cf", "花" + std::string(price) + "两银子，买下灵角白鹿吗？"},
                                        {"arg", deer}}));
}

// Checks ownership again, because the offer may have been shown before an earlier purchase.
void buy(World& world, Session& session, Role& role) {
    if (findOwned(role, mounts, deer + ("@" + role.id)))
        return session.result(CsKeys::QCMD_TOUCH_NPC, refused, "你已经有一头白鹿了");
    // Takes the number from the same text that the offer shows, so the price asked and the price
    // paid cannot drift apart.
    if (!pay(session, role, CsKeys::QCMD_TOUCH_NPC, Currency::money, Value(price).num())) return;
    adopt(role, mounts, deer);
    world.land->accompany(role, mounts, deer);
    session.result(CsKeys::QCMD_TOUCH_NPC, 0, "白鹿低下头，让你骑上去");
}

}  // namespace

static Answers mountAnswers([](World& world) {
    answerCare(world, mounts, World::For::mount);
    world.on(CsKeys::QCMD_VIEW_MOUNT, view);
    world.on(CsKeys::QCMD_USE_ITEM, World::For::mount,
             [&world](Session& session, Role& role, Packet& request) { useItem(world, session, role, request); });
    world.on(CsKeys::QCMD_ADD_MOUNT_ZZ, raise);
    world.on(CsKeys::QCMD_MOUNT_BIANSHEN, transform);
    world.on(CsKeys::QCMD_UP_DOWN, [](World& all, Session& session, Role& role, Packet& request) {
        rise(all, session, role, request.readByte() != 0);
    });
    world.offers.emplace_back(offer);
    // This key must match the "id" that offer puts into the operation, or the purchase finds no
    // handler.
    world.operations["buy_mount"] = [&world](Session& session, Role& role, const Words&) { buy(world, session, role); };
});

}  // namespace practice
