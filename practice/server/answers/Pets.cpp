/*
 * Describes a role's pets to the client and carries out their care: feeding, dressing, raising
 * mana and aptitudes, refining and reviving. A handler gets the pet through companionIn(), which
 * takes it from the request, and stops when that gives null. Paid care changes the stored record
 * after pay() has succeeded, and a limit that is tested here is tested before paying, so a refusal
 * costs nothing. describe() derives the shown values afresh from that record. Handlers registered
 * with World::For::pet first skip one byte of the request, while the others begin with the pet
 * itself.
 */
#include <algorithm>
#include <set>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Companions.h"
#include "practice/server/Purse.h"
#include "stage/loop/Clock.h"

// What pets are and wear, and what one does for them.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::Utils;

namespace {

constexpr int refused = 1, ofPet = 1, bestQuality = 4;

// The steps to the next quality.
int steps(const Record& pet) { return 100 * (pet.integer("pz") + 1); }

// back is a moment on the wall clock. Once it has passed, or after revive() has set it to 0, the
// result is 0 and the pet counts as present.
double untilItComesBack(const Record& pet) { return std::max(0., pet.num("back") - Clock::wall()); }

// As its window shows it.
Value describe(const Role& role, const Record& pet) {
    // The derived values go into a copy, so they aren't stored. The parameter itself must be the
    // role's own record, though: sta compares its address with that of the companion who is out,
    // and a copy would give 0.
    Ref<Record> answer = pet.copy();
    answer->remove("skills");
    const int level = pet.integer("lvl"), armor = wornBy(pet, "re"), claws = wornBy(pet, "at");
    int aptitude = 0;
    for (const std::string key : aptitudes) aptitude += pet.integer(key + "_zz");
    int attribute = 0;
    // Six attributes, 4 apart in this order: at level 10 they are 42, 46, 50, 54, 58 and 62.
    for (const std::string key : {"ll", "ds", "wx", "tz", "fh", "bj"})
        answer->set(key, 12 + level * 3 + 4 * attribute++);
    // Without worn pieces these two fields are left out instead of being 0. A quarter of the
    // armor, rounded down, goes into fh2, so 30 gives 7.
    if (claws) answer->set("ll2", claws);
    if (armor) answer->set("fh2", armor / 4);
    // Kept in the role's state under the pet's rid, and null as long as there is no such record;
    // dh is then 0.
    const Record* cultivation = role.state->record("cultivation" + pet.str("rid"));
    // Divisions here are between integers and round down: level 10 with re_zz 50 and armor 8 has
    // re 6 + 10 + 2 + 8 = 26. wh goes through 1 to 5 and starts again as the level rises.
    for (auto [key, value] : {std::pair<const char*, Value>("sta", companionOut(role, pets) == &pet ? 1 : 0),
                              {"drt", untilItComesBack(pet)},
                              {"m_pz_exp", steps(pet)},
                              {"max", 10},
                              {"jm_sh", 3 + pet.integer("pz")},
                              {"zz", aptitude},
                              {"uexp", experienceFor(level)},
                              {"mhp", healthOf(pet)},
                              {"mmp", 60 + 5 * level + pet.integer("mana")},
                              {"at", attackOf(pet)},
                              {"re", 6 + level + pet.integer("re_zz") / 20 + armor},
                              {"dh", cultivation ? cultivation->integer("dh") : 0},
                              {"wh", 1 + level % 5},
                              {"atsd", 1.2},
                              {"mz_m", level / 4},
                              {"sb_m", level / 5},
                              {"at_m", level / 3},
                              {"re_m", level / 6},
                              {"sd_m", level / 8}})
        answer->set(key, value);
    auto worn = make<List>();  // the client writes into what it gets
    for (const Value& item : *pet.list("eqs")) worn->add(item.record()->copy());
    answer->set("eqs", worn);
    return answer;
}

void useItem(World& world, Session& session, Role& role, Packet& request) {
    request.readByte();
    Record* pet = companionIn(session, role, pets, CsKeys::QCMD_USE_ITEM, request);
    // Read after companionIn(), which takes its own part of the request first; the other way round
    // both would get the wrong data.
    const std::string item = request.readString();
    if (!pet) return;
    constexpr int nourishment = 200;
    // Tested before something is taken, or the bag would lose an item that the pet refuses.
    if (!isForPets(item)) return session.result(CsKeys::QCMD_USE_ITEM, refused, "它闻了闻，不感兴趣");
    // What is left in the bag after eating, 0 after a piece was put on, or a negative number when
    // either failed. One test below therefore covers both ways.
    const int left = !isWearable(item) ? takeItems(role, item, 1) : wear(role, *pet->list("eqs"), item) ? 0 : -1;
    if (left < 0) return session.result(CsKeys::QCMD_USE_ITEM, refused, "没有这件物品");
    // Food teaches the same 200 whatever it is; putting on a piece teaches nothing.
    if (!isWearable(item)) teach(world, role, pets, *pet, nourishment);
    tellUsed(session, ofPet, pet->str("rid"), item, left);
    world.tell(role.id, World::Deed::uses, Utils::getIdFromRid(item));
}

void undress(Session& session, Role& role, Packet& request) {
    request.readByte();
    const Record* pet = companionIn(session, role, pets, CsKeys::QCMD_TAKE_OFF, request);
    if (!pet) return;
    // The rid is looked for among what this pet wears. Success is answered without a text, failure
    // with a refusal.
    const bool done = takeOff(role, *pet->list("eqs"), request.readString());
    session.result(CsKeys::QCMD_TAKE_OFF, done ? 0 : refused, done ? "" : "它没有穿着这件装备");
}

// Of all in the bag that pets wear the best for each place.
void dress(Session& session, Role& role, Packet& request) {
    request.readByte();
    const Record* pet = companionIn(session, role, pets, CsKeys::QCMD_AUTO_EQUIP, request);
    if (!pet) return;
    struct Piece {
        std::string type, rid;
        int quality;
    };
    // The type comes from the definition and the quality from the piece itself, so two pieces of
    // one definition can differ.
    const auto piece = [](const Value& item) {
        const std::string rid = item["rid"].str();
        return Piece{Defs::getString("item", Utils::getIdFromRid(rid), "type"), rid, item["pz"].integer()};
    };
    int changed = 0;
    // Goes through a copy of the list, because wear() may change the bag while the loop runs.
    for (const Value& item : std::vector<Value>(itemsOf(role).items)) {
        const Piece found = piece(item);
        if (!isForPets(found.rid) || !isWearable(found.rid)) continue;
        // A free place takes the first piece that fits, and a tie leaves the worn one on. With
        // qualities 1, 3 and 2 of one type in the bag, 1 is put on, 3 replaces it and 2 is passed
        // over.
        const bool better = std::ranges::none_of(*pet->list("eqs"), [&](const Value& worn) {
            const Piece one = piece(worn);
            return one.type == found.type && one.quality >= found.quality;
        });
        if (better) changed += wear(role, *pet->list("eqs"), found.rid);
    }
    session.result(CsKeys::QCMD_AUTO_EQUIP, 0, changed ? "换装成功" : "已经穿着最好的装备");
}

void raiseMana(Session& session, Role& role, Packet& request) {
    constexpr int cost = 5, gain = 10;
    request.readByte();
    Record* pet = companionIn(session, role, pets, CsKeys::QCMD_XQ_UP_MP, request);
    // The test for null stands first, so without a pet nothing is paid.
    if (!pet || !pay(session, role, CsKeys::QCMD_XQ_UP_MP, Currency::energy, cost)) return;
    pet->set("mana", pet->integer("mana") + gain);
    session.result(CsKeys::QCMD_XQ_UP_MP, 0);
}

// All aptitudes a little, for energy.
void raiseAll(Session& session, Role& role, Packet& request) {
    constexpr int cost = 20, gain = 10;
    Record* pet = companionIn(session, role, pets, CsKeys::QCMD_ADD_PET_ZZ, request);
    if (!pet) return;
    // The raise is tried on a copy first. One aptitude with room is enough to go on; if there is
    // none, the role is refused before he pays. raiseAptitude() gets places counted from 1, not
    // from 0.
    const Ref<Record> tried = pet->copy();
    bool room = false;
    for (int i = 1; i <= static_cast<int>(std::size(aptitudes)); ++i) room |= raiseAptitude(pets, *tried, i, gain);
    if (!room) return session.result(CsKeys::QCMD_ADD_PET_ZZ, refused, "资质已满，进化后可继续提升");
    if (!pay(session, role, CsKeys::QCMD_ADD_PET_ZZ, Currency::energy, cost)) return;
    // Repeats on the real pet what the trial showed to be possible. An aptitude that has no room
    // returns false, which doesn't matter here.
    for (int i = 1; i <= static_cast<int>(std::size(aptitudes)); ++i) raiseAptitude(pets, *pet, i, gain);
    session.result(CsKeys::QCMD_ADD_PET_ZZ, 0, "资质提升了");
}

void bless(Session& session, Role& role, Packet& request) {
    constexpr int price = 100, gain = 50;
    Record* pet = companionIn(session, role, pets, CsKeys::QCMD_ADD_PET_BLESSING_ZZ, request);
    if (!pet) return;
    const int which = request.readByte();
    // The same trial for the one aptitude that was chosen. The copy is temporary and ends with
    // this condition, so the pet is unchanged until the payment.
    if (!raiseAptitude(pets, *pet->copy(), which, gain))
        return session.result(CsKeys::QCMD_ADD_PET_BLESSING_ZZ, refused, "这项资质已满，进化后可继续提升");
    if (!pay(session, role, CsKeys::QCMD_ADD_PET_BLESSING_ZZ, Currency::money, price)) return;
    raiseAptitude(pets, *pet, which, gain);
    session.result(CsKeys::QCMD_ADD_PET_BLESSING_ZZ, 0, "祝福成功");
}

void refine(Session& session, Role& role, Packet& request) {
    constexpr int price = 200, gain = 60, command = CsKeys::QCMD_TILIAN_PET_JINGPO;
    Record* pet = companionIn(session, role, pets, command, request);
    if (!pet) return;
    if (pet->integer("pz") >= bestQuality) return session.result(command, refused, "它的品质已是最好");
    if (!pay(session, role, command, Currency::money, price)) return;
    // needed is fixed before pz rises, because steps() depends on it. From quality 0, 60 + 60 =
    // 120 passes 100: quality 1 with 20 left over. Then 80, 140 and 200 reach the next 200 with
    // nothing left. As 60 is below the smallest need of 100, one refining raises the quality by
    // one at most.
    const int progress = pet->integer("pz_exp") + gain, needed = steps(*pet);
    pet->set("pz_exp", progress % needed);
    if (progress >= needed) pet->set("pz", pet->integer("pz") + 1);
    session.result(command, 0, progress >= needed ? "它的品质提升了" : "提炼成功");
}

void revive(Session& session, Role& role, Packet& request) {
    constexpr int price = 5;
    request.readByte();
    Record* pet = companionIn(session, role, pets, CsKeys::QCMD_RELIVE_RETINUE, request);
    if (!pet) return;
    // A pet that is present is refused before the payment, as there would be nothing to buy.
    if (untilItComesBack(*pet) == 0) return session.result(CsKeys::QCMD_RELIVE_RETINUE, refused, "它好好的");
    if (!pay(session, role, CsKeys::QCMD_RELIVE_RETINUE, Currency::xianbi, price)) return;
    pet->set("back", 0);
    session.result(CsKeys::QCMD_RELIVE_RETINUE, 0, "它睁开了眼睛");
}

}  // namespace

static Answers petAnswers([](World& world) {
    constexpr World::For pet = World::For::pet;
    answerCare(world, pets, pet);
    world.on(CsKeys::QCMD_VIEW_PET, [](Session& session, Role& role, Packet& request) {
        if (const Record* one = companionIn(session, role, pets, CsKeys::QCMD_VIEW_PET, request))
            session.sendJson(CsKeys::ACMD_VIEW_PET, describe(role, *one));
    });
    world.on(CsKeys::QCMD_USE_ITEM, pet,
             [&world](Session& session, Role& role, Packet& request) { useItem(world, session, role, request); });
    world.on(CsKeys::QCMD_TAKE_OFF, pet, undress);
    world.on(CsKeys::QCMD_AUTO_EQUIP, pet, dress);
    world.on(CsKeys::QCMD_XQ_UP_MP, pet, raiseMana);
    world.on(CsKeys::QCMD_ADD_PET_ZZ, raiseAll);
    world.on(CsKeys::QCMD_ADD_PET_BLESSING_ZZ, bless);
    world.on(CsKeys::QCMD_TILIAN_PET_JINGPO, refine);
    world.on(CsKeys::QCMD_RELIVE_RETINUE, pet, revive);
    // It learns in the fights of its master.
    world.witnesses.emplace_back([&world](Session&, Role& role, World::Deed deed, const std::string& what) {
        // The pet that is out learns, and with none out nothing happens. A robot of level 5 gives
        // 10 + 20 = 30; one without a level counts as level 1 and gives 14.
        if (Record* out = deed == World::Deed::kills ? companionOut(role, pets) : nullptr)
            teach(world, role, pets, *out, 10 + 4 * Defs::getInt("robot", what, "lvl", 1));
    });
});

}  // namespace practice
