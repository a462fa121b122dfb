/*
 * Fills the window of daily lists and carries out what stands in them. A request names a type and
 * gets the matching list, built from the tables here, the places of the land and Defs. A reported
 * kill goes to finishDungeon, which books a try and stamina in the day's record and pays the
 * reward. Swaps are offered by people and upgrades are asked for by id, and both end in exchange.
 * The tables tie this together: a boss's id is also the key of its tries, and an exchange's id
 * ends the name of its operation.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Character.h"
#include "practice/server/Company.h"
#include "practice/server/Purse.h"
#include "stage/loop/Clock.h"

// The daily lists: bosses that return, dungeons with so many tries, monsters, and what people give for other things.
namespace practice {

using core::CsKeys;
using core::Defs;
using game::UtilsStr;

namespace {

constexpr int refused = 1;
// The order matters: lists follow it, and a monster that lives in several scenes is shown with the
// first one.
constexpr const char* scenes[] = {"s1", "s2", "s17", "s16", "s4", "s98"};

std::string cellText(const Value& place) { return place["x"].str() + "," + place["y"].str(); }

// `level` is both what a role needs and what the reward grows with. `boss` names the kill that
// counts and the key under which effortsOf keeps the tries.
struct Dungeon {
    const char *name, *guide, *scene, *boss;
    int level, stamina, energy, times;
};
// All tries together would cost 5×10 + 3×20 + 1×30 = 140 stamina, more than the 120 that effortsOf
// gives for a day, so a role has to choose.
constexpr Dungeon dungeons[] = {{"竹海伏虎", "r4", "s2", "r18", 1, 10, 100, 5},
                                {"锁龙谷试炼", "r36", "s16", "r208", 10, 20, 200, 3},
                                {"夜光溪斗蛟", "r2", "s98", "r19", 15, 30, 400, 1}};

Value bosses(World& world) {
    auto all = make<List>();
    for (const char* scene : scenes)
        if (const List* people = world.land->places(scene)["ns"].list())
            for (const Value& place : *people) {
                const std::string rid = place["rid"].str(), id = UtilsStr::getIdFromRid(rid);
                // Only bosses of the dungeons table are listed, and only where a place in `scenes`
                // has them.
                if (std::ranges::none_of(dungeons, [&](const Dungeon& one) { return id == one.boss; })) continue;
                const Monster* monster = world.land->monster(rid);
                // A place without a monster counts as not fallen and gets an "rt" of 0.
                const bool fallen = monster && !monster->alive();
                // `left` is in seconds. Adding `fallen` as 1 before cutting off the fraction makes
                // 12.3 into 13 and an overdue 0 into 1, so that 0 is left for a boss that has not
                // fallen.
                const double left = fallen ? std::max(monster->revivesAt - Clock::running(), 0.0) / 1000 : 0;
                all->add(makeRecord(
                    {{"id", id}, {"sid", scene}, {"rt", static_cast<int>(left + fallen)}, {"pos", cellText(place)}}));
            }
    return all;
}

// Of this day: the stamina that is left, and how often each dungeon's boss has fallen.
Record& effortsOf(Role& role) {
    constexpr int rested = 120;
    Value efforts = role.state->get("efforts");
    // The first look on another day replaces the whole record, which gives back the stamina and
    // drops all tries at once. No timer is needed, but the record has to be reached through here.
    if (efforts["day"].integer() != Land::today()) {
        efforts = makeRecord({{"day", Land::today()}, {"tl", rested}});
        role.state->set("efforts", efforts);
    }
    return *efforts.record();
}

// "open" looks at the level only: a role of level 10 has the first two dungeons open and the third
// closed, however many tries or how much stamina are left.
Value dungeonsFor(Role& role) {
    auto all = make<List>();
    for (const Dungeon& one : dungeons)
        all->add(makeRecord({{"na", one.name},
                             {"tl", one.stamina},
                             {"xw", one.energy},
                             {"nid", one.guide},
                             {"open", role.level >= one.level},
                             {"pc", effortsOf(role).integer(one.boss)},
                             {"mc", one.times},
                             {"sid", one.scene}}));
    return all;
}

void finishDungeon(World& world, Session& session, Role& role, const std::string& boss) {
    const Visitor* visitor = world.land->visitor(role.id);
    Record& efforts = effortsOf(role);
    for (const Dungeon& one : dungeons) {
        // There is no entering a dungeon: it is passed when its boss falls while the role is in
        // the right scene and has the level.
        if (boss != one.boss || !visitor || visitor->scene != one.scene || role.level < one.level) continue;
        const int done = efforts.integer(boss), stamina = efforts.integer("tl");
        // With the tries used up or too little stamina the kill brings nothing here, and no
        // message says so.
        if (done >= one.times || stamina < one.stamina) continue;
        efforts.set(boss, done + 1);
        efforts.set("tl", stamina - one.stamina);
        // For the dungeon of level 10 this is 20×10 = 200 experience, 100 + 20×10 = 300 money and
        // 200 energy, against 20 stamina.
        const Reward gain{.experience = 20 * one.level, .money = 100 + 20 * one.level, .energy = one.energy};
        notify(session, "通过副本“" + std::string(one.name) + "”，" + reward(world, session, role, gain));
    }
}

// The two that one meets most.
std::string dropsOf(const Value& monster) {
    std::string text;
    const List* items = monster["drops"].list();
    // The order of "drops" decides which two are named. A monster without the list gives an empty
    // text.
    for (size_t i = 0; items && i < std::min<size_t>(items->size(), 2); ++i) {
        const std::string name = Defs::getString("item", items->get(i).str(), "name");
        // Two items of the same name are named once.
        if (text != name) text += (i ? "、" : "") + name;
    }
    return text;
}

Value monsters(World& world) {
    auto all = make<List>();
    std::vector<std::string> seen;
    for (const char* scene : scenes) {
        const List* people = world.land->places(scene)["ns"].list();
        for (size_t i = 0; people && i < people->size(); ++i) {
            const Value& place = people->get(i);
            const std::string id = UtilsStr::getIdFromRid(place["rid"].str());
            // Tests one bit of the flags. A place that is not wild is left before its id is noted,
            // so it does not hide a wild one of the same id further on.
            if (!(place["flag"].integer() & Land::wild) || std::ranges::count(seen, id)) continue;
            seen.push_back(id);
            const Value monster = Defs::getDef("robot", id);
            all->add(
                makeRecord({{"nid", id},
                            {"sid", scene},
                            {"cnd", Defs::getString("scene", scene, "name") + "，" + monster["lvl"].str("1") + "级"},
                            {"iid", dropsOf(monster)},
                            {"pos", cellText(place)}}));
        }
    }
    return all;
}

// ---- exchanges

struct Price {
    const char* item;
    int count;
};
// `id` is the item that is handed over, and "swap_" with it makes the operation: "swap_i34" costs
// three i52, the item that gathering a herb gives in Events.cpp.
struct Exchange {
    const char *id, *person, *scene;
    int level;
    Price price;
};
constexpr Exchange exchanges[] = {{"i34", "r8", "s1", 1, {"i52", 3}},
                                  {"i35", "r5", "s1", 3, {"i51", 3}},
                                  {"i17", "r10", "s1", 8, {"i59", 5}},
                                  {"i18", "r9", "s1", 30, {"i54", 20}}};
struct Upgrade {
    const char *id, *item;
    Price price;
};
// Here `id` is only what the window sends: "up1" takes four i41 and gives one i42.
constexpr Upgrade upgrades[] = {{"up1", "i42", {"i41", 4}}, {"up2", "i512", {"i43", 4}}, {"up3", "i522", {"i44", 4}}};

std::string nameOfItem(const char* id) { return Defs::getString("item", id, "name"); }

// Takes what it costs, or says what is missing.
bool exchange(Session& session, Role& role, int command, const Price& price, const char* item) {
    // A negative return means that there was not enough. The price is taken before the item is
    // given, and the answer goes out under the caller's command, so swaps and upgrades share this.
    if (takeItems(role, price.item, price.count) < 0) {
        session.result(command, refused, nameOfItem(price.item) + "不足，需要" + std::to_string(price.count) + "个");
        return false;
    }
    receive(session, role, item);
    session.result(command, 0, "换得" + nameOfItem(item));
    return true;
}

// Exchanges above the role's level are listed too, closed and with the level they need;
// offerExchanges leaves them out of the talk.
Value exchangesFor(const Role& role) {
    auto all = make<List>();
    for (const Exchange& one : exchanges)
        all->add(makeRecord({{"id", one.id},
                             {"nid", one.person},
                             {"sid", one.scene},
                             {"dsc", "村里人"},
                             {"open", role.level >= one.level},
                             {"open_dsc", std::to_string(one.level) + "级开启"}}));
    return all;
}

// "stuffs" is the price as text, such as "i41×4".
Value upgradesFor() {
    auto all = make<List>();
    for (const Upgrade& one : upgrades)
        all->add(makeRecord({{"did", one.item},
                             {"id", one.id},
                             {"stuffs", std::string(one.price.item) + "×" + std::to_string(one.price.count)}}));
    return all;
}

void offer(Record& person, const std::string& id, const std::string& name) {
    // Several offers may add to one person, so an existing list is kept.
    if (!person.list("ops")) person.set("ops", make<List>());
    person.list("ops")->add(makeRecord({{"id", id}, {"name", name}}));
}

void offerExchanges(Role& role, Record& person) {
    const std::string id = UtilsStr::getIdFromRid(person.str("rid"));
    for (const Exchange& one : exchanges) {
        if (id != one.person || role.level < one.level) continue;
        offer(person, "swap_" + std::string(one.id),
              "用" + std::to_string(one.price.count) + "个" + nameOfItem(one.price.item) + "换" + nameOfItem(one.id));
    }
    // r9 has this line at every level, beside the swap that he offers from level 30.
    if (id == "r9") offer(person, "today", "问问今天有什么事可做");
}

void list(World& world, Session& session, Role& role, Packet& request) {
    // There is no type 4, because the upgrades travel as "ls4" with the exchanges of type 3. An
    // unlisted type gets just its number and the stamina.
    enum { ofBosses = 1, ofDungeons, ofExchanges, ofMonsters = 5 };
    const int type = request.readByte();
    auto message = makeRecord({{"type", type}, {"tl", effortsOf(role).integer("tl")}});
    if (type == ofBosses) message->set("ls1", bosses(world));
    if (type == ofDungeons) message->set("ls2", dungeonsFor(role));
    if (type == ofMonsters) message->set("ls5", monsters(world));
    if (type == ofExchanges) {
        message->set("ls3", exchangesFor(role));
        message->set("ls4", upgradesFor());
    }
    session.sendJson(CsKeys::ACMD_LIST_DAILY_GUIDE, message);
}

}  // namespace

static Answers dailyLists([](World& world) {
    world.on(CsKeys::QCMD_LIST_DAILY_GUIDE, list);
    world.on(CsKeys::QCMD_DAILY_UPGRADE_ITEM, [](Session& session, Role& role, Packet& request) {
        constexpr int command = CsKeys::QCMD_DAILY_UPGRADE_ITEM;
        const std::string id = request.readString();
        const auto* found = std::ranges::find_if(upgrades, [&](const Upgrade& one) { return id == one.id; });
        // An unknown id is turned away before anything is taken.
        if (found == std::end(upgrades)) return session.result(command, refused, "没有这种升级");
        exchange(session, role, command, found->price, found->item);
    });
    world.offers.emplace_back(offerExchanges);
    // The operations keep a reference to their row, which holds because the table lives as long as
    // the program.
    for (const Exchange& one : exchanges)
        world.operations["swap_" + std::string(one.id)] = [&one](Session& session, Role& role, const Words&) {
            exchange(session, role, CsKeys::QCMD_TOUCH_NPC, one.price, one.id);
        };
    world.operations["today"] = [](Session& session, Role&, const Words&) {
        constexpr int activitiesWindow = 1;
        Packet window;
        window.writeByte(activitiesWindow);
        session.send(CsKeys::ACMD_SHOW_WINDOW, window);
    };
    world.witnesses.emplace_back([&world](Session& session, Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::kills) finishDungeon(world, session, role, what);
    });
});

}  // namespace practice
