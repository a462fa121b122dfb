/*
 * Runs the monsters as a table by name: a place of a scene is settled once, and its entry stays
 * from then on. Each call of act first lets waiting guests appear, then offers every monster a
 * turn, in which it comes back, waits, follows, chases or strikes. nextAct paces these turns, and
 * the name in enemy says whom they are about. Blows, moves and messages go out through the Land. A
 * fallen monster keeps its entry, with the time of its return.
 */
#include "practice/server/Monsters.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Companions.h"
#include "practice/server/Messages.h"
#include "practice/server/Strength.h"
#include "practice/server/World.h"
#include "stage/loop/Clock.h"

namespace practice {

using core::CsKeys;
using core::Defs;
using game::PathInfo;
using game::UtilsStr;

namespace {

// The reach is measured from where the monster stands, the leash from its home. So an enemy
// without env who is 25 from that home is given up, even when he stands beside the monster.
constexpr int reach = 4, leash = 24;
constexpr double attackInterval = 1600, absence = 12000, absenceOfBosses = 45000;

// The last of his kind leaves a body.
constexpr const char* leavesCorpse = "r18";
constexpr const char* body = "i_body";  // as the client knows bodies from people

}  // namespace

// Only places with the wild flag become monsters. No message goes out here, unlike in summon.
void Monsters::populate(const std::string& scene) {
    if (const List* people = land_.places(scene)["ns"].list())
        for (const Value& place : *people)
            if (place["flag"].integer() & Land::wild) settle(scene, place);
}

// Can be called again for the same scene: settle gives null for a guest who is there already, so
// each is told only once.
void Monsters::summon(const std::string& scene) {
    const List* guests = land_.places(scene)["later"].list();
    for (size_t i = 0; guests && i < guests->size(); ++i)
        if (const Monster* guest = settle(scene, guests->get(i)))
            land_.tell(scene, CsKeys::ACMD_ADD_NPC, addMonsterMessage(*guest));
}

// Null for a monster that lives there already.
const Monster* Monsters::settle(const std::string& scene, const Value& place) {
    const std::string name = place["rid"].str();
    // A known name leaves its entry untouched, so settling a scene twice neither heals a monster
    // nor moves it. A std::map keeps its nodes in place, so the address given back stays good
    // while others are added.
    auto [found, isNew] = monsters_.try_emplace(name);
    if (!isNew) return nullptr;
    Monster& monster = found->second;
    monster.kind = mv::NPC;
    monster.index = place["ind"].integer();
    monster.name = name;
    monster.scene = scene;
    monster.cell = monster.home = game::cellOf(place);
    monster.level = Defs::getInt("robot", UtilsStr::getIdFromRid(name), "lvl", 1);
    monster.hp = monster.maxHp = strengthOfMonster(UtilsStr::getIdFromRid(name)).health;
    return &monster;
}

// Null for an unknown name. A fallen monster is still found, so whoever needs a living one has to
// ask alive().
Monster* Monsters::find(const std::string& name) {
    auto found = monsters_.find(name);
    return found == monsters_.end() ? nullptr : &found->second;
}

void Monsters::greet() {
    constexpr int near = 8;
    // The test itself summons. Its first match leaves both loops, so a second visitor nearby
    // doesn't call the guests again, and the scene is struck from the set.
    std::erase_if(awake_, [&](const std::string& scene) {
        const List* guests = land_.places(scene)["later"].list();
        for (const auto& [name, visitor] : land_.visitors())
            for (size_t i = 0; guests && visitor.scene == scene && i < guests->size(); ++i)
                if (PathInfo::getPathDistance(game::cellOf(guests->get(i)), visitor.cell) <= near) {
                    summon(scene);
                    return true;
                }
        // With nobody near, the scene stays in the set and is looked at again at the next act.
        return false;
    });
}

// Guests are summoned before the loop, so they are already among those who get a turn in this
// round.
void Monsters::act(double now) {
    greet();
    for (auto& [name, monster] : monsters_) act(monster, now);
}

void Monsters::act(Monster& monster, double now) {
    if (!monster.alive()) {
        if (now >= monster.revivesAt) comeBack(monster);
        return;
    }
    if (now < monster.nextAct) return;
    // The enemy is kept by name and looked up at each turn, as he may have left since; then this
    // is null and the monster calms down below.
    Visitor* enemy = monster.enemy.empty() ? nullptr : land_.visitor(monster.enemy);
    // What floats has cells of its own.
    if (enemy && enemy->alive() && enemy->scene == monster.scene &&
        (enemy->env || PathInfo::getPathDistance(monster.home, enemy->cell) <= leash)) {
        // One who listens is not attacked. A gathered burst is dropped, but he stays the enemy and
        // is looked at again after a whole interval.
        if (enemy->listensUntil > now) {
            monster.gathers = false;
            monster.nextAct = now + attackInterval;
            return;
        }
        // Both must share an env before a blow. This turn only brings the monster over; the next
        // one can fight.
        if (monster.env != enemy->env) return followOnto(monster, *enemy);
        return fight(monster, *enemy, now);
    }
    // Nobody is left to fight: he is gone, beaten, in another scene or beyond the leash. With
    // nextCry at 0, a boss starts its next fight with the first warning again.
    monster.enemy.clear();
    monster.gathers = false;
    monster.nextCry = 0;
    if (monster.env) {
        monster.env = 0;
        monster.cell = monster.home;
        land_.shift(monster);
    }
    if (land_.lively) land_.wander(monster, now);
}

void Monsters::fight(Monster& monster, Visitor& enemy, double now) {
    constexpr double toGather = 2800, beforeFirstCry = 4000, betweenCries = 12000;
    constexpr const char *fetchesWarning = "k4.prepare", *warning = "k4.warning";
    constexpr int forPets = 3;
    // The flag is cleared as it is read, so one cry gives one burst. This comes before the test of
    // reach: stepping away from the boss doesn't call it off.
    if (std::exchange(monster.gathers, false)) return burst(monster);
    if (PathInfo::getPathDistance(monster.cell, enemy.cell) > reach) return chase(monster, enemy);
    monster.nextAct = now + attackInterval;
    const std::string id = UtilsStr::getIdFromRid(monster.name);
    // A nextCry of 0 means that the fight has just begun. If that turn comes at 10000, the cry is
    // due from 14000; with turns at 11600, 13200 and 14800 the last one cries, gathers until
    // 17600, and may cry again from 26800. The first turn goes on to a common blow, the crying one
    // returns without.
    if (isBoss(id) && monster.nextCry == 0) {
        monster.nextCry = now + beforeFirstCry;
        notice(monster, fetchesWarning);
    } else if (isBoss(id) && now >= monster.nextCry) {
        monster.gathers = true;
        monster.nextAct = now + toGather;
        monster.nextCry = now + betweenCries;
        land_.say(monster, Defs::getString("robot", id, "name"), Defs::getString("robot", id, "cry"));
        return notice(monster, warning);
    }
    const Role* role = world_.find(enemy.name);
    // A visitor without a role defends with 0, and can't dodge below.
    const int blow = blowOf(strengthOfMonster(id).attack, role ? strengthOf(*role).defence : 0);
    const std::string skill = Defs::getString("robot", id, "kid", "k6");
    // A dodged blow returns before blows is counted, so it doesn't bring the next blow on the pet
    // any nearer.
    if (role && Chance::between(1, 100) <= dodgesOf(*role))
        return land_.tell(monster.scene, CsKeys::ACMD_ATTACK,
                          attackMessage(monster, enemy, skill, {{mv::ATTR_DODGED, 1}}));
    // Counted first, then tested: blows 3, 6 and 9 hit the pet, and the owner takes the same blow
    // as well.
    if (++monster.blows % forPets == 0) strikePet(monster, enemy, skill, blow);
    land_.strike(monster, enemy, skill, blow);
}

// Names and numbers can hide what a boss cries. So whoever is near sees it over himself, in large letters; the effects
// of monsters may be switched off.
void Monsters::notice(const Monster& monster, const std::string& skill) {
    constexpr int near = 16;
    for (const auto& [name, visitor] : land_.visitors())
        if (visitor.scene == monster.scene && PathInfo::getPathDistance(monster.cell, visitor.cell) <= near)
            land_.tell(monster.scene, CsKeys::ACMD_ATTACK, attackMessage(visitor, visitor, skill, {}));
}

// Some blows hit the pet, too, which is never beaten down.
void Monsters::strikePet(const Monster& monster, Visitor& owner, const std::string& skill, int damage) {
    // A blow that would take all is left out whole: with 50 left, one of 50 does nothing and one
    // of 49 leaves 1.
    if (owner.petHp.now <= damage) return;
    owner.petHp.now -= damage;
    land_.tell(
        owner.scene, CsKeys::ACMD_ATTACK,
        attackMessage(monster, petOf(owner), skill, {{mv::ATTR_HP_CHANGE, -damage}, {mv::ATTR_HP, owner.petHp.now}}));
}

// Whoever has heard the cry and still stands near.
void Monsters::burst(Monster& monster) {
    constexpr int near = 7, heavier = 3;
    monster.nextAct = Clock::running() + attackInterval;
    const std::string id = UtilsStr::getIdFromRid(monster.name);
    for (auto& [name, visitor] : land_.visitors()) {
        // The burst is for everybody around, not only for the enemy who brought it on. Those who
        // listen, are beaten or have another env are left out.
        if (visitor.scene != monster.scene || visitor.env != monster.env || !visitor.alive() ||
            visitor.listensUntil > Clock::running())
            continue;
        if (PathInfo::getPathDistance(monster.cell, visitor.cell) > near) continue;
        const Role* role = world_.find(name);
        if (!role) continue;
        land_.throwBack(visitor, monster.cell);
        // Three times the common blow against this defence: where fight would strike with 40, this
        // strikes with 120. No dodge is rolled.
        land_.strike(monster, visitor, Defs::getString("robot", id, "kid", "k6"),
                     heavier * blowOf(strengthOfMonster(id).attack, strengthOf(*role).defence));
    }
}

// Sets the monster right on the cell of the enemy, without a path, and makes it wait one interval
// before it acts there.
void Monsters::followOnto(Monster& monster, const Visitor& enemy) {
    monster.env = enemy.env;
    monster.cell = enemy.cell;
    monster.nextAct = Clock::running() + attackInterval;
    land_.shift(monster);
}

void Monsters::chase(Monster& monster, const Visitor& enemy) {
    constexpr size_t stride = 3;
    if (monster.env) return followOnto(monster, enemy);
    std::vector<Cell> way;
    // Without a way the monster stays where it is and keeps its enemy. The test for an empty way
    // also guards way.back() below.
    if (!land_.grid(monster.scene).findPath(monster.cell, enemy.cell, way) || way.empty()) return;
    // At most three cells in a turn; the next turn looks for a new way, to wherever the enemy is
    // by then.
    way.resize(std::min(way.size(), stride));
    monster.cell = way.back();
    land_.move(monster, 1, way);
}

// The loot is told before the blow that kills, so that the client can let it fly out of the body.
void Monsters::fall(Monster& monster, const Figure& killer) {
    const std::string id = UtilsStr::getIdFromRid(monster.name);
    monster.revivesAt = Clock::running() + (isBoss(id) ? absenceOfBosses : absence);
    monster.enemy.clear();
    if (const List* drops = Defs::getDef("robot", id)->list("drops"))
        for (const Value& item : *drops) drop(monster, item.str(), killer.name);
    if (id == leavesCorpse) drop(monster, body, killer.name);
    // The deed is told by the kind and not by the name, so one monster of a kind counts like
    // another.
    world_.tell(killer.name, World::Deed::kills, id);
}

void Monsters::drop(const Monster& monster, const std::string& item, const std::string& killer) {
    constexpr int viewable = 2, fromMonster = 4, isCorpse = 8, corpseOfMonster = 2;
    const bool corpse = item == body;
    ++lastItem_;
    // The running number keeps names apart even for equal items: the third drop of all scenes may
    // be i_body@drop3. A body also carries the name of its monster, by which comeBack finds it.
    Item dropped{item + "@drop" + std::to_string(lastItem_), monster.scene, lastItem_, corpse ? monster.name : ""};
    // Nine numbers in a row cover the nine spots around the monster, its own cell included. Number
    // 5 gives 1 and 0, so x grows by 3 and y stays; number 4 gives 0 and 0.
    const Cell around{lastItem_ % 3 - 1, lastItem_ / 3 % 3 - 1};
    constexpr int apart = 3;  // their names want room
    const Cell place{monster.cell.x + (corpse ? 0 : apart * around.x),
                     monster.cell.y + (corpse ? 0 : apart * around.y)};
    const std::string name = corpse ? Defs::getString("robot", UtilsStr::getIdFromRid(monster.name), "name")
                                    : Defs::getString("item", item, "name");
    // Name, number, cell and label stand in this record and in the packet below; a change to one
    // needs the same in the other.
    dropped.record =
        makeRecord({{"rid", dropped.name}, {"ind", dropped.index}, {"x", place.x}, {"y", place.y}, {"na", name}});
    Packet packet;
    packet.writeString(monster.scene);
    packet.writeString(dropped.name);
    packet.writeInt(dropped.index);
    packet.writeShort(place.x);
    packet.writeShort(place.y);
    packet.writeShort(0);
    packet.writeString(name);
    packet.writeByte(corpse ? viewable | isCorpse : fromMonster);
    if (corpse) {
        packet.writeByte(corpseOfMonster);
        packet.writeString(monster.name);
        packet.writeString(killer);
        for (int unused = 0; unused < 4; ++unused) packet.writeByte(0);  // sex, faction and clothes of players
        for (const auto& [key, value] : {std::pair<const char*, Value>("flag", viewable + 0),
                                         {"corpse_type", corpseOfMonster + 0},
                                         {"org_rid", monster.name}})
            dropped.record->set(key, value);
    } else {
        packet.writeShort(monster.index);
    }
    land_.items().push_back(dropped);
    land_.tell(monster.scene, CsKeys::ACMD_ADD_ITEM, packet);
}

void Monsters::comeBack(Monster& monster) {
    monster.hp = monster.maxHp;
    monster.cell = monster.home;
    monster.env = 0;
    monster.nextCry = 0;
    // The body goes before its monster is shown again; other drops carry no dead one and stay. The
    // name is copied, as a reference into the item wouldn't outlive its removal.
    if (const auto left = std::ranges::find(land_.items(), monster.name, &Item::dead); left != land_.items().end())
        land_.clear(std::string(left->name));
    land_.tell(monster.scene, CsKeys::ACMD_ADD_NPC, addMonsterMessage(monster));
}

}  // namespace practice
