/*
 * Plays along for those who have switched auto-play on, on two occasions. On each beat of the
 * world it looks after their roles: the living are healed, repaired for and given experience
 * cards, the dead revived. After a kill it waits a moment and then gathers what lies in the scene.
 * Both read the scheme from the role's state, and both ask the shared table of sessions whether
 * this very session has started auto-play.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/Utils.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

// Auto-play: the client fights, and by the scheme that the player has set up, `state["auto_play"]`, he and his pet
// are healed, he is revived and learns faster, his equipment is repaired, and what monsters drop comes into his bag.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr const char* elixir = "i36";

const Start schemes("auto_play", [](const Role&) {
    Ref<Record> scheme = makeRecord({{"relive", 1},
                                     {"repair_equip", 1},
                                     {"exp_card", 0},
                                     {"add_zhongcheng", 1},
                                     {"pick_equip_lvl", 1},
                                     {"pick_equip_xj", 0},
                                     {"pick_equip_pz", 0},
                                     {"robots", make<List>()}});
    // Each gauge yields three entries, for example hp=1, recover_hp=60 and hp_item="auto". heal
    // builds the same names from its keys, so the two must change together.
    for (const auto& [key, below] : {std::pair("hp", 60), {"mp", 30}, {"pet_hp", 50}, {"pet_mp", 30}}) {
        scheme->set(key, 1);
        scheme->set(std::string("recover_") + key, below);
        scheme->set(std::string(key) + "_item", "auto");
    }
    return scheme;
});

// Of what the role has for it: that very one, the weakest for "lower", else the strongest.
std::string medicineFor(Role& role, const std::string& attribute, const std::string& choice) {
    std::string best;
    double strength = 0;
    for (const Value& item : itemsOf(role)) {
        const std::string id = item["rid"].str();
        if (Defs::getString("item", id, "use_attr") != attribute) continue;
        if (id == choice) return id;
        const double helps = Defs::getNumber("item", id, "use_value");
        // With strengths 100, 300 and 200, "lower" ends with 100 and any other choice with 300. A
        // chosen medicine that has run out thus falls back to the strongest; of equals the first
        // stays. Nothing suitable gives an empty id.
        if (!best.empty() && (choice == "lower" ? helps >= strength : helps <= strength)) continue;
        best = id;
        strength = helps;
    }
    return best;
}

void heal(World& world, Role& role, const Visitor& visitor) {
    const Record& scheme = schemes.record(role);
    for (const auto& [what, key] : {std::pair(Vital::hp, std::string("hp")),
                                    {Vital::mp, "mp"},
                                    {Vital::petHp, "pet_hp"},
                                    {Vital::petMp, "pet_mp"}}) {
        const auto [now, most] = Land::gaugeOf(visitor, what);
        // Compares percentages without dividing: at a threshold of 60, 599 of 1000 is healed and
        // 600 is not.
        if (!scheme.flag(key) || now * 100 >= most * scheme.integer("recover_" + key)) continue;
        // The last two letters name the attribute, so "pet_hp" looks for "hp" medicine, while the
        // player's choice is still read from "pet_hp_item".
        const std::string medicine = medicineFor(role, key.substr(key.size() - 2), scheme.str(key + "_item"));
        // One medicine for each low gauge per beat, drunk only once it has been taken from the
        // bag.
        if (takeItems(role, medicine, 1) >= 0) drink(world, role, medicine, key.starts_with("pet"));
    }
}

void repair(World& world, Role& role) {
    constexpr int price = 50, worn = 20, asNew = 100;
    for (const Value& item : wornBy(role)) {
        Record& details = detailsOf(*item.record());
        // Equipment without an entry counts as new. Money is checked for each piece, as the one
        // before may have used it up: 120 pays for two repairs and leaves 20.
        if (details.integer("nj", asNew) >= worn || balanceOf(role, Currency::money) < price) continue;
        earn(role, Currency::money, -price);
        details.set("nj", asNew);
        const std::string id = item["rid"].str();
        notify(world, role.id, Defs::getString("item", game::Utils::getIdFromRid(id), "name") + "修理好了");
    }
}

void lookAfter(World& world, Session& session, Role& role) {
    Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    const Record& scheme = schemes.record(role);
    if (visitor->alive()) {
        heal(world, role, *visitor);
        if (scheme.flag("repair_equip")) repair(world, role);
        // takeItems stands last because it spends the card: it must not run while double learning
        // still lasts. The use is then reported to the witnesses.
        if (scheme.flag("exp_card") && !learnsDouble(role) && takeItems(role, experienceCard, 1) >= 0)
            world.tell(role.id, World::Deed::uses, experienceCard);
    } else if (scheme.flag("relive") && takeItems(role, elixir, 1) >= 0) {
        // Reviving means entering again: without a scene named, firstThings keeps the one where he
        // lies, and the client gets that scene's opening message anew.
        session.sendJson(CsKeys::ACMD_THINGS, world.firstThings(role));
    }
}

// What is dropped here has neither stars nor quality.
bool isWanted(const Record& scheme, const std::string& id) {
    // Things one can't wear are always wanted. Equipment must reach the minimum level, and a
    // filter above zero for stars or quality rules it out altogether.
    return !isWearable(id) || (Defs::getInt("item", id, "use_lvl") >= scheme.integer("pick_equip_lvl") &&
                               scheme.integer("pick_equip_xj") == 0 && scheme.integer("pick_equip_pz") == 0);
}

void gather(World& world, Session& session, Role& role) {
    const Visitor* visitor = world.land->visitor(role.id);
    // Looked up again because this runs a moment after the kill, when he may have died or left.
    if (!visitor || !visitor->alive()) return;
    // Goes through a copy, since picking up may change the land's own list during the loop.
    for (const Item& item : std::vector<Item>(world.land->items()))
        if (item.scene == visitor->scene && item.dead.empty() &&
            isWanted(schemes.record(role), game::Utils::getIdFromRid(item.name)))
            pickUp(world, session, role, item.name);
}

}  // namespace

static Answers autoPlay([](World& world) {
    // Who plays so, until his line ends.
    const auto players = std::make_shared<std::map<std::string, Weak<Session>>>();
    // Compares the session itself, not just the role: after a reconnect the old entry no longer
    // matches, and auto-play rests until it is started again.
    const auto plays = [players](const Session& session) {
        const auto found = players->find(session.role);
        return found != players->end() && found->second.get() == &session;
    };
    world.on(CsKeys::QCMD_HANGING_QUERY, [](Session& session, Role& role, Packet&) {
        session.sendJson(CsKeys::ACMD_HANGING_QUERY,
                         makeRecord({{"scheme", schemes.of(role)}, {"mp_items", makeList({"i32", "i702", "i712"})}}));
    });
    world.on(CsKeys::QCMD_HANGING_SETUP, [](Session& session, Role& role, Packet& request) {
        // A valid record replaces the whole scheme, without merging; anything else leaves the old
        // one in force.
        if (const Value scheme = request.readJSON(); scheme.record()) role.state->set("auto_play", scheme);
        session.result(CsKeys::QCMD_HANGING_SETUP, 0);
    });
    world.on(CsKeys::QCMD_HANGING_START, [players](Session& session, Role& role, Packet&) {
        (*players)[role.id] = &session;
        session.result(CsKeys::QCMD_HANGING_START, 0);
    });
    world.on(CsKeys::QCMD_HANGING_STOP, [players](Session& session, Role& role, Packet&) {
        players->erase(role.id);
        session.result(CsKeys::QCMD_HANGING_STOP, 0);
    });
    world.beats.emplace_back([&world, plays] {
        for (Role& role : world.roles)
            if (const Ref<Session> session = world.sessionOf(role.id); session && plays(*session))
                lookAfter(world, *session, role);
    });
    world.witnesses.emplace_back([&world, plays](Session& session, Role& role, World::Deed deed, const std::string&) {
        // Only the kill is checked against the table; the gathering later uses whichever session
        // the role has then.
        if (deed == World::Deed::kills && plays(session))
            world.soon(role.id, [&world](Session& line, Role& winner) { gather(world, line, winner); });
    });
});

}  // namespace practice
