/*
 * Holds who and what stands in each scene and tells the players there what changes. enter() builds
 * the figure of a role, announces it and returns a record of all that he finds; leave() takes him
 * out again. News goes through tell(), which picks the sessions whose visitor stands in the scene,
 * on whichever server they are. While there are visitors a timer calls tick(), which lets monsters
 * act, passers-by wander, long talks end and health return. Places and grids are loaded on first
 * use and kept, and open() and close() alter the kept places, so that later arrivals find them
 * altered.
 */
#include "practice/server/Land.h"

#include <algorithm>
#include <cmath>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/json/JSONrev.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "mv/ThingType.h"
#include "practice/server/Character.h"
#include "practice/server/Companions.h"
#include "practice/server/Messages.h"
#include "practice/server/Serving.h"
#include "practice/server/Strength.h"
#include "practice/server/World.h"
#include "stage/base/Numbers.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"

namespace practice {

using core::CsKeys;
using core::Defs;
using game::PathInfo;
using game::UtilsStr;

namespace {

constexpr double beat = 500;  // milliseconds in which monsters make a step
constexpr double recovery = 3000;
constexpr int dungeon = 1, dungeonOfOne = 2;

}  // namespace

const Value& Land::places(const std::string& scene) {
    // A scene without a file is remembered as well, as an empty record, so the disk is asked once
    // for each scene.
    auto [found, isNew] = places_.try_emplace(scene);
    if (!isNew) return found->second;
    const std::string file = folder_ + "/practice/" + scene + ".json";
    const bool known = !folder_.empty() && files::exists(file);
    found->second = known ? game::JSONrev::decode(textOf(files::read(file))) : Value(make<Record>());
    return found->second;
}

PathInfo& Land::grid(const std::string& scene) {
    Ref<PathInfo>& grid = grids_[scene];
    if (!grid) {
        grid = make<PathInfo>();
        const std::string file = folder_ + "/res/maps/" + scene + ".dat";
        if (!folder_.empty() && files::exists(file)) grid->decode(files::read(file));
    }
    return *grid;
}

void Land::invitePassersBy(const std::string& scene) {
    // Eight at most, and only people who stand nowhere yet, neither played nor passing by. One
    // passer-by in the scene is enough for it to count as filled.
    int room = 8;
    for (const Inhabitant& one : passersBy_)
        if (one.scene == scene) return;
    for (const Role& person : world_.people)
        if (room > 0 && !figureOf(person.id)) {
            --room;
            bring(person, scene);
        }
}

void Land::bring(const Role& person, const std::string& scene) {
    constexpr int around = 26, firstIndex = 1000;
    // A person stands in one place at a time, so bringing him here takes him away from where he
    // was.
    std::erase_if(passersBy_, [&](const Inhabitant& one) { return one.name == person.id; });
    // Names over heads want room, as far as there is any.
    double apart = 9;
    const List* people = places(scene)["ns"].list();
    auto isTaken = [&](Cell cell) {
        const auto isNear = [&](Cell other) { return std::hypot(other.x - cell.x, other.y - cell.y) < apart; };
        return std::ranges::any_of(
                   passersBy_, [&](const Inhabitant& other) { return other.scene == scene && isNear(other.home); }) ||
               (people && std::ranges::any_of(*people, [&](const Value& one) { return isNear(game::cellOf(one)); }));
    };
    const Cell centre{places(scene)["arrive"][0].integer(), places(scene)["arrive"][1].integer()};
    Inhabitant one;
    one.kind = mv::USER;
    // Numbers from 1000 on keep passers-by apart from players, who are counted from 1: the id
    // number 12 becomes 1012.
    one.index = firstIndex + static_cast<int>(leadingWhole(person.id.substr(1)));
    one.name = person.id;
    one.scene = scene;
    one.level = person.level;
    one.hp = one.maxHp = 300;
    // Each try asks for one percent less room, so a crowded scene still gets its people: after 100
    // tries 9 cells have shrunk to about 3.3. The ground rules don't loosen: there must be an open
    // cell near the centre that can be reached from it.
    do {
        apart *= .99;
        one.home = {centre.x + Chance::between(-around, around), centre.y + Chance::between(-around, around)};
    } while (grid(scene).isBlock(one.home) || !grid(scene).isSameArea(centre, one.home) || isTaken(one.home));
    one.cell = one.home;
    passersBy_.push_back(one);
}

// Entering and leaving.

Cell Land::arrival(const std::string& scene, const std::string& from) {
    constexpr size_t steps = 8;
    const Value& here = places(scene);
    const Cell usual{here["arrive"][0].integer(40), here["arrive"][1].integer(40)};
    const List* exits = here["es"].list();
    // Who comes from a neighbouring scene appears a few steps inside the exit that leads back
    // there, on the way to the usual place: at way[8], the ninth cell. A way of 8 cells or fewer
    // doesn't count, and without a fitting exit he gets the usual place.
    for (size_t i = 0; exits && i < exits->size(); ++i) {
        std::vector<Cell> way;
        if (exits->get(i)["ted"].str() == from && grid(scene).findPath(game::cellOf(exits->get(i)), usual, way) &&
            way.size() > steps)
            return way[steps];
    }
    return usual;
}

// Players who come to one place don't hide each other.
Cell Land::besideOthers(const Role& role, const std::string& scene, Cell cell) {
    constexpr int apart = 6;
    const auto isTaken = [&](Cell place) {
        return std::ranges::any_of(visitors_, [&](const auto& other) {
            return other.first != role.id && other.second.scene == scene && other.second.cell == place;
        });
    };
    // Tries the cell itself, then 6, 12, 18 and so on to the right, until one is free. At the
    // first blocked cell it gives up, and he shares the original one.
    for (Cell free = cell; !grid(scene).isBlock(free); free.x += apart)
        if (!isTaken(free)) return free;
    return cell;
}

static constexpr int hourLength = 3600, day = 24 * hourLength, clientAhead = 8;

int64_t Land::time() {
    constexpr int faster = 24, noon = 12 - clientAhead;
    // Seconds of a day that passes in one real hour. The clock starts at 4 * 3600 = 14400, which
    // hour() turns into 4 + 8 = 12, noon; after 30 real minutes it is 57600, and hour() gives 16 +
    // 8, which wraps to 0.
    return (noon * hourLength + int64_t(Clock::running()) * faster / 1000) % day;
}
int Land::hour() { return static_cast<int>(time() / hourLength + clientAhead) % 24; }
// Days of the wall clock, not the fast ones of time().
int Land::today() { return static_cast<int>(int64_t(Clock::wall() / 1000) / day); }

int Land::weatherIn(const std::string& scene) const {
    return Defs::getDef("scene", scene)->flag("weather") ? weather : 0;
}

// In full health, or as he was before.
Visitor Land::arrive(const Role& role, const std::string& scene, bool staysInPlace) {
    // Reads the earlier figure, so it has to run before leave() erases that.
    const Visitor* before = visitor(role.id);
    Visitor arrived;
    arrived.kind = mv::USER;
    // A role keeps its number for as long as the land lives: try_emplace gives a new one size + 1
    // and finds the old one again for who returns.
    arrived.index = numbers_.try_emplace(role.id, static_cast<int>(numbers_.size()) + 1).first->second;
    arrived.name = role.id;
    arrived.scene = scene;
    arrived.cell =
        before && staysInPlace ? before->cell : besideOthers(role, scene, arrival(scene, before ? before->scene : ""));
    if (before && staysInPlace) {
        arrived.env = before->env;
        arrived.flies = before->flies;
    }
    arrived.level = role.level;
    const int mana = characterOf(role).integer("mmp");
    arrived.hp = arrived.maxHp = strengthOf(role).health;
    arrived.mp = {mana, mana};
    arrived.petHp = arrived.petMp = gaugeOfPet(role);
    // Who was dead arrives with full health. A living one keeps what he had, cut to the present
    // maximum: 120 of 300 stays 120, but becomes 100 if the maximum is now 100.
    if (before && before->alive()) {
        arrived.hp = std::min(before->hp, arrived.maxHp);
        arrived.mp.now = std::min(before->mp.now, mana);
    }
    return arrived;
}

Value Land::enter(const Role& role, const std::string& scene, bool staysInPlace) {
    monsters_.populate(scene);
    const Visitor arrived = arrive(role, scene, staysInPlace);
    leave(role);
    if (lively) invitePassersBy(scene);
    // He isn't among the visitors at this moment, so tell() reaches the others and not him; his
    // own view is what thingsFor() returns. Were he entered first, he would be announced to
    // himself.
    tell(scene, CsKeys::ACMD_ADD_USER, addUserMessage(role, arrived));
    for (const CompanionKind& kind : companionKinds)
        if (!companionsOf(role).str(kind.name).empty()) join(role, kind, arrived);
    visitors_[role.id] = arrived;
    // leave() stops the timer with the last visitor, so it may exist already and only need
    // starting.
    if (!timer_) timer_ = make<SystemTimer>(beat, Delegate<void()>(this, &Land::tick));
    if (!timer_->running()) timer_->start();
    return thingsFor(role, scene);
}

Value Land::thingsFor(const Role& role, const std::string& scene) {
    // He himself comes first, with the fuller record; the loop below skips him among the users but
    // still adds his companions.
    auto users = makeList({userRecord(role, visitors_[role.id])}), pets = make<List>();
    auto mounts = make<List>(), gods = make<List>();
    for (const auto& [id, other] : visitors_) {
        const Role* player = world_.find(id);
        if (!player || other.scene != scene) continue;
        if (id != role.id) users->add(visitorRecord(*player, other));
        addCompanions(*player, other, petPlace(other), *pets, *mounts, *gods);
    }
    for (const Inhabitant& one : passersBy_)
        if (const Role* person = one.scene == scene ? world_.find(one.name) : nullptr)
            users->add(otherUserRecord(*person, one, {one.hp, one.maxHp}));  // nobody sees them use their mana
    auto peaceful = make<Record>(), hostile = make<Record>();
    const Ref<List> people = peopleIn(scene, *peaceful, *hostile);

    auto things = makeRecord(
        {{"eid", scene}, {"first", 1}, {"us", users}, {"ns", people}, {"ps", pets}, {"ms", mounts}, {"gs", gods}});
    auto loot = make<List>();
    for (const Item& item : items_)
        if (item.scene == scene) loot->add(item.record->copy());
    things->set("is", loot);
    things->set("npcs", peaceful);
    things->set("rbs", hostile);
    things->set("gt", time());
    things->set("wea", weatherIn(scene));
    constexpr int dawn = 6, dusk = 19;
    const bool dark = hour() < dawn || hour() >= dusk;
    if (lively && dark && places(scene)["night"].truthy()) things->set("src", places(scene)["night"]);
    if (Defs::globals()->get("maps")[Defs::getString("scene", scene, "map")]["type"].integer() == dungeon) {
        things->set("etp", dungeonOfOne);
        things->set("ft", 1800);  // seconds in which it is to be done
    }
    // A type given by the scene itself comes last and replaces the one set for a dungeon.
    if (const int kind = Defs::getInt("scene", scene, "etp")) things->set("etp", kind);
    things->set("nat", role.state->get("camp"));
    for (const char* kind : {"es", "os", "ss"})
        if (places(scene)[kind].list()) things->set(kind, places(scene)[kind]);
    return things;
}

// Also writes down where each kind stands. A guest is there while he lives.
Ref<List> Land::peopleIn(const std::string& scene, Record& peaceful, Record& hostile) {
    auto people = make<List>();
    for (const bool guests : {false, true}) {
        const List* all = places(scene)[guests ? "later" : "ns"].list();
        for (size_t i = 0; all && i < all->size(); ++i) {
            const Value& place = all->get(i);
            const Monster* monster = this->monster(place["rid"].str());
            // Someone without a monster is peaceful and stands there, unless he is on the list of
            // guests: those count only while their monster lives. A dead monster is left out of
            // either list.
            if (monster ? !monster->alive() : guests) continue;
            // A copy, because the place of a monster is written into it and the kept original must
            // not change.
            Ref<Record> record = Ref<Record>(place.record())->copy();
            if (monster) {
                record->set("x", monster->cell.x);
                record->set("y", monster->cell.y);
                record->set("stm", makeList({int(mv::ATTR_MAX_HP), monster->maxHp, int(mv::ATTR_HP), monster->hp}));
            }
            people->add(record);
            (monster ? hostile : peaceful)
                .set(UtilsStr::getIdFromRid(record->str("rid")), record->str("x") + "," + record->str("y"));
        }
    }
    return people;
}

void Land::standUp(Visitor& visitor) {
    // The exchange makes a second call silent: the scene hears of it only when he really was
    // meditating.
    if (std::exchange(visitor.meditates, false)) change(visitor, {{mv::ATTR_DA_ZUO, 0}});
}

void Land::leave(const Role& role) {
    auto found = visitors_.find(role.id);
    if (found == visitors_.end()) return;
    const Visitor gone = found->second;
    // Erased before anything is told, so that the news of his going doesn't reach himself. The
    // copy above still knows his scene and number.
    visitors_.erase(found);
    if (visitors_.empty() && timer_) timer_->stop();
    Packet body;
    body.writeShort(gone.index);
    for (const CompanionKind& kind : companionKinds)
        if (!companionsOf(role).str(kind.name).empty()) tell(gone.scene, kind.remove, body);
    tell(gone.scene, CsKeys::ACMD_REMOVE_USER, body);
}

void Land::accompany(const Role& role, const CompanionKind& kind, const std::string& definition) {
    Record& out = companionsOf(role);
    const bool replaces = !out.str(kind.name).empty();
    out.set(kind.name, definition);
    Visitor* owner = visitor(role.id);
    // The choice is kept in the role's state even when he is in no scene; enter() shows the
    // companion later.
    if (!owner) return;
    if (kind.type == mv::MOUNT) owner->flies = false;
    if (kind.type == mv::PET) owner->petHp = owner->petMp = gaugeOfPet(role);
    Packet before;
    before.writeShort(owner->index);
    if (replaces) tell(owner->scene, kind.remove, before);
    // One that still waited for the end of a talk must not appear after being sent away, nor twice
    // after being exchanged.
    std::erase(owner->joining, &kind);
    if (definition.empty()) return;
    if (owner->listensUntil > Clock::running())
        owner->joining.push_back(&kind);
    else
        join(role, kind, *owner);
}

void Land::join(const Role& role, const CompanionKind& kind, Visitor owner) {
    // The owner is passed by value: only this copy moves to the place of the pet.
    if (kind.type == mv::PET) owner.cell = petPlace(owner);
    const std::string definition = companionsOf(role).str(kind.name);
    tell(owner.scene, kind.add, addCompanionMessage(kind.type, definition, role, owner));
}

// To the left or right of its owner, so that one sees him.
Cell Land::petPlace(const Visitor& owner) {
    constexpr int apart = 4;
    // For an owner at 20,20 these are 16,24 and then 24,16. If both are blocked or cut off, or he
    // is on a floating scene, the pet stands on his own cell.
    for (const int step : {-apart, apart})
        if (const Cell cell{owner.cell.x + step, owner.cell.y - step};
            owner.env == 0 && !grid(owner.scene).isBlock(cell) && grid(owner.scene).isSameArea(owner.cell, cell))
            return cell;
    return owner.cell;
}

void Land::beginTalk(Visitor& visitor) {
    constexpr double most = 60000;
    // A limit for a client that never reports the end: tick() ends the talk after a minute, so
    // companions don't wait for ever.
    visitor.listensUntil = Clock::running() + most;
}

void Land::endTalk(Visitor& visitor) {
    visitor.listensUntil = 0;
    // The list is emptied before anybody joins, so a second call brings nobody twice.
    if (const Role* role = world_.find(visitor.name))
        for (const CompanionKind* kind : std::exchange(visitor.joining, {})) join(*role, *kind, visitor);
}

Visitor* Land::visitor(const std::string& role) {
    auto found = visitors_.find(role);
    return found == visitors_.end() ? nullptr : &found->second;
}

const Figure* Land::figureOf(const std::string& role) {
    if (const Figure* player = visitor(role)) return player;
    const auto found = std::ranges::find(passersBy_, role, &Inhabitant::name);
    return found == passersBy_.end() ? nullptr : &*found;
}

std::optional<Item> Land::clear(const std::string& name) {
    const auto found = std::ranges::find(items_, name, &Item::name);
    if (found == items_.end()) return {};
    // Copied before the erasure, for the message and the caller. A second call for the same name
    // finds nothing, so a thing can be picked up once.
    const Item item = *found;
    items_.erase(found);
    Packet removal;
    removal.writeInt(item.index);
    tell(item.scene, CsKeys::ACMD_REMOVE_ITEM, removal);
    return item;
}

// Telling.

void Land::tell(const std::string& scene, int command, const Packet& body) {
    for (const Ref<GameServer>& line : world_.lines)
        for (const Ref<Session>& session : std::vector<Ref<Session>>(line->sessions()))
            if (Visitor* one = session->entered ? visitor(session->role) : nullptr; one && one->scene == scene)
                session->send(command, body);
}

void Land::move(const Figure& figure, int kind, const std::vector<Cell>& cells) {
    Packet body;
    body.writeByte(kind);
    body.writeShort(figure.index);
    writePath(body, cells);
    tell(figure.scene,
         figure.kind == mv::NPC   ? CsKeys::ACMD_MOVE_NPC
         : figure.kind == mv::PET ? CsKeys::ACMD_MOVE_PET
                                  : CsKeys::ACMD_MOVE_USER,
         body);
}

void Land::change(const Figure& figure, std::initializer_list<std::pair<int, int>> attributes) {
    Packet body;
    body.writeByte(figure.kind);
    body.writeShort(figure.index);
    // Pairs of a byte and an int follow each other without a count.
    for (auto [code, value] : attributes) {
        body.writeByte(code);
        body.writeInt(value);
    }
    tell(figure.scene, CsKeys::ACMD_CHANGE_ATTRS, body);
}

void Land::changeText(const Figure& figure, int attribute, const std::string& text) {
    Packet body;
    body.writeByte(figure.kind);
    body.writeShort(figure.index);
    body.writeByte(attribute);
    body.writeString(text);
    tell(figure.scene, CsKeys::ACMD_CHANGE_ATTRS2, body);
}

void Land::shift(const Figure& figure) {
    Packet body;
    body.writeByte(0);
    for (int value : {figure.index, figure.env, figure.cell.x, figure.cell.y}) body.writeShort(value);
    if (figure.kind == mv::NPC) return tell(figure.scene, CsKeys::ACMD_SHIFT_NPC, body);
    // Mount and pet carry the number of their owner, so the same body serves all three commands.
    for (int command : {CsKeys::ACMD_SHIFT_USER, CsKeys::ACMD_SHIFT_MOUNT, CsKeys::ACMD_SHIFT_PET})
        tell(figure.scene, command, body);
}

void Land::open(const std::string& scene, const char* kind, const Ref<Record>& place) {
    const Value& here = places(scene);
    if (!here[kind].list()) here.record()->set(kind, make<List>());
    here[kind].list()->add(place);
    // The scene's name belongs to the message only; the copy keeps it out of the stored place.
    Ref<Record> message = place->copy();
    message->set("eid", scene);
    Packet body;
    body.writeJSON(message);
    tell(scene, kind == std::string("es") ? CsKeys::ACMD_ADD_EXIT : CsKeys::ACMD_ADD_OP, body);
}

void Land::close(const std::string& scene, const char* kind, const std::string& id) {
    if (List* all = places(scene)[kind].list())
        std::erase_if(all->items, [&](const Value& place) { return place["id"].view() == id; });
    Packet body;
    body.writeString(id);
    tell(scene, kind == std::string("es") ? CsKeys::ACMD_REMOVE_EXIT : CsKeys::ACMD_REMOVE_OP, body);
}

// Fights.

void Land::strike(Figure& attacker, Figure& target, const std::string& skill, int damage) {
    target.hp = std::max(0, target.hp - damage);
    // The change tells the full blow, even beyond what was left: 50 damage to 30 health gives -50
    // and a health of 0.
    std::vector<std::pair<int, int>> changes{{mv::ATTR_HP_CHANGE, -damage}, {mv::ATTR_HP, target.hp}};
    if (!target.alive()) changes.emplace_back(mv::ATTR_DEATH, 1);
    auto* fallen = target.kind == mv::NPC && !target.alive() ? monster(target.name) : nullptr;
    if (fallen) monsters_.fall(*fallen, attacker);
    tell(target.scene, CsKeys::ACMD_ATTACK, attackMessage(attacker, target, skill, changes));
    if (target.kind == mv::USER && !target.alive()) world_.tell(target.name, World::Deed::dies, target.scene);
}

void Land::throwBack(Figure& figure, Cell from) {
    constexpr int far = 6;
    if (figure.env) return;  // nobody falls off a cloud
    double x = figure.cell.x - from.x, y = figure.cell.y - from.y;
    // Without a direction, when both share a cell, he flies to the right.
    if (x == 0 && y == 0) x = 1;
    const double length = std::hypot(x, y);
    Cell landing = figure.cell;
    // Goes cell by cell, so that a wall stops him before it and he can't be thrown through. Thrown
    // from 7,6, a figure at 10,10 has the direction 3,4 of length 5 and lands at 14,15 after 6
    // steps.
    for (int i = 1; i <= far; ++i) {
        const Cell next{figure.cell.x + int(std::lround(i * x / length)),
                        figure.cell.y + int(std::lround(i * y / length))};
        if (grid(figure.scene).isBlock(next)) break;
        landing = next;
    }
    if (landing == figure.cell) return;
    figure.cell = landing;
    constexpr int knockBack = 3;
    move(figure, knockBack, {landing});
}

void Land::say(const Figure& speaker, const std::string& name, const std::string& words) {
    tell(speaker.scene, CsKeys::ACMD_CHAT_MSG, speechMessage(speaker.name, name, words));
}

void Land::heal(Visitor& visitor, const std::string& skill, int health) {
    // Health stops at the maximum, but the message names the whole amount given, unlike change(),
    // which tells the real difference.
    visitor.hp = std::min(visitor.maxHp, visitor.hp + health);
    tell(visitor.scene, CsKeys::ACMD_ATTACK,
         attackMessage(visitor, visitor, skill, {{mv::ATTR_HP_CHANGE, health}, {mv::ATTR_HP, visitor.hp}}));
}

Gauge Land::gaugeOf(const Visitor& visitor, Vital what) {
    switch (what) {
        case Vital::hp:
            return {visitor.hp, visitor.maxHp};
        case Vital::mp:
            return visitor.mp;
        case Vital::petHp:
            return visitor.petHp;
        default:
            return visitor.petMp;
    }
}

void Land::change(Visitor& visitor, Vital what, int by, bool seen) {
    const auto [before, most] = gaugeOf(visitor, what);
    const int now = std::clamp(before + by, 0, most);
    // Nothing is sent when nothing changes. That also covers a missing pet, whose gauge is 0 of 0.
    if (now == before) return;
    // This relies on the order of Vital: both values of the pet come after mp.
    const bool isHealth = what == Vital::hp || what == Vital::petHp, isPets = what > Vital::mp;
    (what == Vital::hp   ? visitor.hp
     : what == Vital::mp ? visitor.mp.now
     : isHealth          ? visitor.petHp.now
                         : visitor.petMp.now) = now;
    const Figure figure = isPets ? petOf(visitor) : visitor;
    if (seen) change(figure, {{isHealth ? mv::ATTR_HP_CHANGE : mv::ATTR_MP_CHANGE, now - before}});
    change(figure, {{isHealth ? mv::ATTR_HP : mv::ATTR_MP, now}});
}

// What happens by itself.

void Land::tick() {
    const Serving serving;
    const double now = Clock::running();
    monsters_.act(now);
    for (Inhabitant& one : passersBy_) wander(one, now);
    for (auto& [id, visitor] : visitors_)
        if (visitor.listensUntil > 0 && now >= visitor.listensUntil) endTalk(visitor);
    if (now >= nextRecovery_) recover(now);
    for (const auto& beat : world_.beats) beat();
}

void Land::wander(Inhabitant& one, double now) {
    constexpr int around = 7;
    if (now < one.nextAct) return;
    // Set before the goal is tried, so a blocked or unreachable one also costs him his turn, and
    // he waits 4 to 12 seconds again.
    one.nextAct = now + Chance::between(4000, 12000);
    // Measured from his home and not from where he stands; otherwise he would drift away over
    // time.
    const Cell goal{one.home.x + Chance::between(-around, around), one.home.y + Chance::between(-around, around)};
    std::vector<Cell> way;
    if (grid(one.scene).isBlock(goal) || !grid(one.scene).findPath(one.cell, goal, way) || way.empty()) return;
    // Here he is at the end of the way at once, while the clients get the whole way to walk.
    one.cell = way.back();
    move(one, 0, way);
}

void Land::recover(double now) {
    nextRecovery_ = now + recovery;
    for (auto& [id, visitor] : visitors_) {
        if (!visitor.alive()) continue;
        // Whole numbers: of 300 he regains 7 each time, or 30 while he meditates. A maximum below
        // 40 gives 0 without meditation. The pet of a dead owner gets nothing either.
        for (Vital what : {Vital::hp, Vital::mp, Vital::petHp, Vital::petMp})
            change(visitor, what, gaugeOf(visitor, what).most / (visitor.meditates ? 10 : 40));
    }
}

}  // namespace practice
