/*
 * Keeps the pets and mounts of a role and answers what their windows ask for: calling out and
 * back, sending away, evolving and listing. Both kinds share one code path, and their differences
 * hang on whether the kind is the object `pets` itself. A companion is a record in a list of its
 * owner, found by a rid made of its definition and the owner's id; which one is out is noted
 * apart, by definition only. answerCare ties the requests to the helpers, which find the companion
 * first and then change its record, the scene or both.
 */
#include "practice/server/Companions.h"

#include <algorithm>

#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "mv/AttrCode.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "practice/server/Quests.h"
#include "practice/server/Skillbook.h"
#include "practice/server/Start.h"
#include "stage/loop/Clock.h"

namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1, steps = 10;  // the latter on the way to another form

// The two kinds name the field differently: pets have "max_" before the aptitude, mounts do not. A
// definition without the field counts as 1000.
int highest(const CompanionKind& kind, const std::string& definition, const std::string& aptitude) {
    return Defs::getInt(kind.name, definition, (&kind == &pets ? "max_" : "") + aptitude + "_zz", 1000);
}

Ref<Record> young(const Role& role, const CompanionKind& kind, const std::string& definition, int level) {
    Ref<Record> one = makeRecord({{"rid", definition + "@" + role.id}, {"lvl", level}, {"exp", 0}, {"luck", 0}});
    // A young one starts with a quarter of what it can reach, so 1000 gives 250.
    for (const std::string key : aptitudes) one->set(key + "_zz", highest(kind, definition, key) / 4);
    if (&kind == &pets) {
        one->set("pz", 0);
        one->set("pz_exp", 0);
        one->set("eqs", make<List>());
        auto skills = make<List>();
        // Skills grow by one for four levels: a pet of level 8 has them at 3, one of level 16 at
        // 5.
        for (const char* id : {"k601", "k602", "k603", "k604", "k605"}) improveSkill(*skills, id, 1 + level / 4);
        // Its gift belongs to another skill.
        Record& gift = improveSkill(*skills, "k606", 1);
        gift.set("elv", 1 + level / 8);
        gift.set("enb", "k605");
        one->set("skills", skills);
    }
    return one;
}

Ref<List> petsOfWanderer(const Role& role) {
    auto all = make<List>();
    struct First {
        const char* definition;
        int level, quality, luck;
    };
    for (auto [definition, level, quality, luck] :
         {First{"p1", 8, 1, 6}, {"p7", 16, 3, 2}, {"p11", 12, 0, 0}, {"p16", 21, 2, 9}}) {
        const Ref<Record> pet = young(role, pets, definition, level);
        pet->set("pz", quality);
        pet->set("pz_exp", 40);
        pet->set("luck", luck);
        all->add(pet);
    }
    // One wears something at each place; one has fallen and comes back by itself.
    constexpr int worn[] = {80, 81, 82, 83, 84, 85, 86, 87, 88, 89};
    // The number also sets the quality: 80 to 84 give 0, 2, 4, 6 and 8, and 85 to 89 the same
    // again. The "p" at the end makes the rid differ from that of the same item without it.
    for (int item : worn)
        all->get(1)["eqs"].list()->add(makeRecord({{"rid", "i" + std::to_string(item) + "@" + role.id + "p"},
                                                   {"count", 1},
                                                   {"pz", item % 5 * 2},
                                                   {"xj", 1}}));
    constexpr double minute = 60000;
    // In milliseconds of the wall clock, which callOut compares with the present; until then the
    // pet can't be called out.
    all->get(2).record()->set("back", Clock::wall() + 5 * minute);
    return all;
}

Ref<List> mountsOfWanderer(const Role& role) {
    auto all = make<List>();
    for (auto [definition, level] : {std::pair("m1", 10), {"m2", 18}, {"m9", 25}})
        all->add(young(role, mounts, definition, level));
    return all;
}

const Start startingPets(
    "pets", [](const Role&) { return make<List>(); }, petsOfWanderer);
const Start startingMounts(
    "mounts", [](const Role&) { return make<List>(); }, mountsOfWanderer);

void showGrowth(World& world, const Role& role, const Record& pet) {
    Visitor* owner = world.land->visitor(role.id);
    // Only the pet that is out is seen by others; for the rest the new level in the record is
    // enough.
    if (!owner || companionOut(role, pets) != &pet) return;
    const int health = healthOf(pet);
    // Rising also heals: both gauges are filled to the new maximum, and the second one uses the
    // same number as health.
    owner->petHp = owner->petMp = {health, health};
    world.land->change(petOf(*owner), {{mv::ATTR_LVL, pet.integer("lvl")},
                                       {mv::ATTR_MAX_HP, health},
                                       {mv::ATTR_HP, health},
                                       {mv::ATTR_MAX_MP, health},
                                       {mv::ATTR_MP, health}});
    Packet news;
    news.writeJSON(makeRecord({{"tp", int(mv::PET)}, {"obj", owner->index}, {"lvl", pet.integer("lvl")}}));
    world.land->tell(owner->scene, CsKeys::ACMD_UPGRADE, news);
}

// ---- what both windows ask for

void callOut(World& world, const CompanionKind& kind, Session& session, const Role& role, Packet& request) {
    // The fields before the rid have to be read first, because companionIn takes the next string
    // of the request. Calling back and sending away have one byte there instead of two.
    request.readShort();  // the kind, and a 2
    const Record* one = companionIn(session, role, kind, CsKeys::QCMD_CALL_OUT, request);
    if (!one) return;
    if (one->num("back") > Clock::wall())
        return session.result(CsKeys::QCMD_CALL_OUT, refused, "它还没有醒来，可以先让它复活");
    world.land->accompany(role, kind, game::Utils::getIdFromRid(one->str("rid")));
    session.result(CsKeys::QCMD_CALL_OUT, 0);
}

void callBack(World& world, const CompanionKind& kind, Session& session, const Role& role, Packet& request) {
    request.readByte();
    if (!companionIn(session, role, kind, CsKeys::QCMD_CALL_BACK, request)) return;
    // An empty definition means that none of this kind is out.
    world.land->accompany(role, kind, "");
    session.result(CsKeys::QCMD_CALL_BACK, 0);
}

// Whether a quest waits for him to feed one of them.
bool isToBeFed(const Role& role, const CompanionKind& kind) {
    return std::ranges::any_of(openQuests(role), [&](const Quest& quest) {
        return quest.kind() == "use" && Defs::getString("item", quest.what(), "type") == kind.name;
    });
}

void dismiss(World& world, const CompanionKind& kind, Session& session, Role& role, Packet& request) {
    request.readByte();
    Record* one = companionIn(session, role, kind, CsKeys::QCMD_CHUCK, request);
    if (!one) return;
    // The last one can't go while an open quest needs it for feeding, as the quest could not be
    // finished without it.
    if (ownedBy(role, kind).size() == 1 && isToBeFed(role, kind))
        return session.result(CsKeys::QCMD_CHUCK, refused, "它还饿着，先喂喂它吧");
    // This has to come before the record is erased, because companionOut finds it through the list
    // of owned ones.
    if (companionOut(role, kind) == one) world.land->accompany(role, kind, "");
    // What it wears lies inside its record, so it is moved to the bag before the record goes.
    // Mounts are made without "eqs" and skip this.
    if (const List* worn = one->list("eqs"))
        for (const Value& item : *worn) itemsOf(role).add(item);
    std::erase_if(ownedBy(role, kind).items, [&](const Value& other) { return other.record() == one; });
    session.result(CsKeys::QCMD_CHUCK, 0, "它回头看了你一眼，走远了");
}

// A pill a step; without one it can be bought on the way.
bool payForStep(Session& session, Role& role, int request, bool buys) {
    constexpr const char* pill = "i37";
    // takeItems returns what is left, so 0 is a success with the last pill; only -1 means that
    // there was none.
    if (takeItems(role, pill, 1) >= 0) return true;
    if (buys) return pay(session, role, request, Currency::xianbi, Defs::getNumber("item", pill, "cash"));
    session.result(request, refused, "没有化形丹，货郎小满那里有卖");
    return false;
}

void evolve(World& world, const CompanionKind& kind, int command, Session& session, Role& role, Packet& request) {
    constexpr int newForm = 100;
    Record* one = companionIn(session, role, kind, command, request);
    if (!one) return;
    const std::string now = game::Utils::getIdFromRid(one->str("rid"));
    std::string next = Defs::getString(kind.name, now, "next");
    // A pet at the end of its line still has p52 ahead of it, and p52 itself is the end. A mount
    // without a next form is finished at once.
    if (next.empty() && &kind == &pets && now != "p52") next = "p52";
    if (next.empty()) return session.result(command, refused, "它已经是最强的形态");
    // Two of the same definition would share a rid and could not be told apart. This is checked
    // before paying, so that a step which can't lead anywhere costs nothing.
    if (findOwned(role, kind, next + "@" + role.id))
        return session.result(command, refused,
                              "你身边已有" + Defs::getString(kind.name, next, "name") + "，容不下第二只");
    // The byte after the rid says whether a missing pill may be bought. When this fails nothing
    // more is answered here.
    if (!payForStep(session, role, command, request.readByte() != 0)) return;
    one->set("luck", one->integer("luck") + 1);
    // The tenth step brings the new form: with a luck of 8 a step makes it 9 and only reports
    // progress, with 9 it goes on below.
    if (one->integer("luck") < steps) return session.result(command, 0, "进化进度提升了");
    // Asked before the rid changes, because companionOut still looks for the old definition and
    // would not find it afterwards.
    const bool out = companionOut(role, kind) == one;
    one->set("rid", next + "@" + role.id);
    one->set("luck", 0);
    if (out) world.land->accompany(role, kind, next);
    session.result(command, newForm, "进化成功，它化为" + Defs::getString(kind.name, next, "name"));
}

void list(const CompanionKind& kind, Session& session, const Role& role) {
    auto all = make<List>();
    for (const Value& one : ownedBy(role, kind))
        all->add(makeRecord({{"rid", one["rid"]},
                             {"lvl", one["lvl"]},
                             {"pz", one["pz"]},
                             {"sta", companionOut(role, kind) == one.record() ? 1 : 0}}));
    session.sendJson(&kind == &pets ? CsKeys::ACMD_MY_PETS : CsKeys::ACMD_MY_MOUNTS, makeRecord({{"ns", all}}));
}

}  // namespace

List& ownedBy(const Role& role, const CompanionKind& kind) {
    // The address decides, so a kind must be handed on by reference; a copy of `pets` would lead
    // to the mounts.
    return (&kind == &pets ? startingPets : startingMounts).list(role);
}

Record* findOwned(const Role& role, const CompanionKind& kind, const std::string& rid) {
    for (const Value& one : ownedBy(role, kind))
        if (one["rid"].view() == rid) return one.record();
    return nullptr;
}

Record* companionOut(const Role& role, const CompanionKind& kind) {
    // When none is out the name is empty and the search is for "@" and the owner's id, which no
    // rid made by young() matches.
    return findOwned(role, kind, companionsOf(role).str(kind.name) + "@" + role.id);
}

Record* adopt(const Role& role, const CompanionKind& kind, const std::string& definition, int level) {
    // One of each definition is the limit, since the rid is made from it; the caller gets null for
    // a second one.
    if (findOwned(role, kind, definition + "@" + role.id)) return nullptr;
    const Ref<Record> one = young(role, kind, definition, level);
    ownedBy(role, kind).add(one);
    return one.get();
}

// At level 8 with an hp_zz of 250 it is 100 + 80 + 50 = 230.
int healthOf(const Record& pet) { return 100 + 10 * pet.integer("lvl") + pet.integer("hp_zz") / 5; }

int wornBy(const Record& pet, const char* attribute) {
    int all = 0;
    // The record must have "eqs", which young() gives to pets only, so this is not to be called
    // for a mount.
    for (const Value& item : *pet.list("eqs"))
        all += Defs::getInt("item", game::Utils::getIdFromRid(item["rid"].str()), attribute);
    return all;
}

// It helps its master, and is no match for what he fights with.
int attackOf(const Record& pet) {
    // At level 8, with an at_zz of 250 and 5 from what it wears, it is 3 + 32 + 2 + 2 = 39; each
    // division drops its remainder.
    return 3 + 4 * pet.integer("lvl") + pet.integer("at_zz") / 100 + wornBy(pet, "at") / 2;
}

Gauge gaugeOfPet(const Role& role) {
    constexpr int unknown = 100;
    if (companionsOf(role).str("pet").empty()) return {};
    const Record* pet = companionOut(role, pets);
    // A pet may be noted as out without a record in the list; it then shows 100 of 100 instead of
    // an empty gauge.
    const int health = pet ? healthOf(*pet) : unknown;
    return {health, health};
}

Figure petOf(const Visitor& owner) {
    // The pet is shown as a copy of its owner's figure, and only the kind tells the two apart.
    Figure pet = owner;
    pet.kind = mv::PET;
    return pet;
}

void teach(World& world, const Role& role, const CompanionKind& kind, Record& companion, int experience) {
    const int before = companion.integer("lvl");
    int level = before, all = companion.integer("exp") + experience;
    // What is left over counts for the next level, and several can be gained at once: if levels 3
    // and 4 took 100 and 150, then 260 would lead from 3 to 5 with 10 left. experienceFor must
    // stay above zero, or the loop would not end.
    for (; all >= experienceFor(level); ++level) all -= experienceFor(level);
    companion.set("exp", all);
    companion.set("lvl", level);
    if (level > before && &kind == &pets) showGrowth(world, role, companion);
}

bool raiseAptitude(const CompanionKind& kind, Record& companion, int which, int by) {
    // Aptitudes are counted from 1 here, so 0 is refused like a number beyond the last.
    if (which < 1 || which > static_cast<int>(std::size(aptitudes))) return false;
    const std::string key = aptitudes[which - 1], field = key + "_zz";
    const int now = companion.integer(field);
    const int most = highest(kind, game::Utils::getIdFromRid(companion.str("rid")), key);
    // It neither falls nor passes the most, and one already above that keeps its value: with a
    // most of 1000, 980 + 50 becomes 1000. The result tells whether there was room before, so a
    // further try at 1000 returns false.
    companion.set(field, std::clamp(now + by, now, std::max(now, most)));
    return now < most;
}

Record* companionIn(Session& session, const Role& role, const CompanionKind& kind, int request, Packet& body) {
    Record* found = findOwned(role, kind, body.readString());
    // The refusal is sent here, so a caller who gets null just returns.
    if (!found) session.result(request, refused, "它不在你身边");
    return found;
}

void answerCare(World& world, const CompanionKind& kind, World::For whom) {
    // Calling out, calling back and sending away have the same command for both kinds, and `whom`
    // tells them apart. The handlers hold references, so the world and the kind must outlive them.
    world.on(CsKeys::QCMD_CALL_OUT, whom, [&world, &kind](Session& session, Role& role, Packet& request) {
        callOut(world, kind, session, role, request);
    });
    world.on(CsKeys::QCMD_CALL_BACK, whom, [&world, &kind](Session& session, Role& role, Packet& request) {
        callBack(world, kind, session, role, request);
    });
    world.on(CsKeys::QCMD_CHUCK, whom, [&world, &kind](Session& session, Role& role, Packet& request) {
        dismiss(world, kind, session, role, request);
    });
    world.on(&kind == &pets ? CsKeys::QCMD_MY_PETS : CsKeys::QCMD_MY_MOUNTS,
             [&world, &kind](Session& session, Role& role, Packet&) {
                 // Who looks for them has heard the story.
                 if (Visitor* visitor = world.land->visitor(role.id)) world.land->endTalk(*visitor);
                 list(kind, session, role);
             });
    // Listing and evolving have a command of their own for each kind and need no `whom`.
    const int command = &kind == &pets ? CsKeys::QCMD_MAKE_PET : CsKeys::QCMD_MAKE_MOUNT;
    world.on(command, [&world, &kind, command](Session& session, Role& role, Packet& request) {
        evolve(world, kind, command, session, role, request);
    });
}

}  // namespace practice
