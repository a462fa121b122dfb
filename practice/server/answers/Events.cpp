/*
 * Changes the land over time and in answer to what roles do. Beats let herbs grow and the weather
 * turn while the land is lively, and touching a herb gathers it. Witnesses watch for two decisions
 * of a quest, the guardian's fall and a role's death. Some of this acts only after a delay,
 * through `after`. Weather, herbs and the way home belong to the shared land, so that one role's
 * deed changes them for others too.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Bag.h"
#include "practice/server/Land.h"
#include "practice/server/Later.h"
#include "practice/server/Quests.h"
#include "stage/loop/Clock.h"

// What comes and passes: the weather, herbs in the bamboo, the end of a fight in the valley and the way out of it.
namespace practice {

using core::CsKeys;
using Deed = World::Deed;

namespace {

constexpr int refused = 1;
// The guardian and his valley are also a row of the dungeons table in DailyLists.cpp, so a change
// of either concerns both.
constexpr const char *bamboo = "s2", *valley = "s16", *guardian = "r208";

enum Status { WEATHER = 1, INSTANCE_ENDED = 2, BOT_ENDED = 4 };
enum Outcome { WON = 2, LOST = 3 };

Packet status(Status type, int value) {
    Packet body;
    body.writeByte(type);
    body.writeInt(value);
    return body;
}

constexpr int fine = 0, rain = 1, snow = 2;

void setWeather(World& world, int weather) {
    // Starting the count again gives a weather that a decision has brought its full time as well.
    world.land->beatsOfWeather = 0;
    world.land->weather = weather;
    // Each role is told the weather of his own scene; who is not on the land hears nothing.
    for (const Role& role : world.roles)
        if (const Visitor* visitor = world.land->visitor(role.id))
            world.send(role.id, CsKeys::ACMD_SYS_STATUS, status(WEATHER, world.land->weatherIn(visitor->scene)));
}

// One at a time, somewhere near where one arrives.
void growHerb(World& world, int number) {
    constexpr int around = 20;
    const Value& scene = world.land->places(bamboo);
    const List* places = scene["os"].list();
    // A herb that still stands keeps the next from growing.
    for (size_t i = 0; places && i < places->size(); ++i)
        if (places->get(i)["id"].str().starts_with("hq_xc")) return;
    const Cell centre{scene["arrive"][0].integer(), scene["arrive"][1].integer()};
    // Around an arrival at 50,40 the herb stands between 30 and 70 across and 20 and 60 down. If
    // that cell is blocked nothing grows this time, and the next try comes with the next turn of
    // the beat.
    const Cell cell{centre.x + Chance::between(-around, around), centre.y + Chance::between(-around, around)};
    if (world.land->grid(bamboo).isBlock(cell)) return;
    // The number of the beat sets this herb apart from earlier ones, as in "hq_xc@61".
    world.land->open(
        bamboo, "os",
        makeRecord({{"id", "hq_xc@" + std::to_string(number)}, {"name", "采仙草"}, {"x", cell.x}, {"y", cell.y}}));
}

void gather(World& world, Session& session, Role& role, const std::string& herb) {
    const Visitor* visitor = world.land->visitor(role.id);
    const List* places = visitor ? world.land->places(visitor->scene)["os"].list() : nullptr;
    bool there = false;
    // Compares the whole id with its number, so a late touch on a herb that is gone does not take
    // the one that grew after it.
    for (size_t i = 0; places && i < places->size(); ++i) there |= places->get(i)["id"].view() == herb;
    if (!there) return session.result(CsKeys::QCMD_TOUCH, refused, "仙草已经被采走了");
    // Closed before the item is given, so the next who touches it is refused.
    world.land->close(visitor->scene, "os", herb);
    receive(session, role, "i52");
    session.result(CsKeys::QCMD_TOUCH, 0, "采到一株狐尾草");
}

// The guardian has fallen: a way home stands open for a while.
void endTrial(World& world, const Visitor& winner) {
    constexpr double openFor = 60000;
    constexpr const char* way = "way_home";
    world.land->tell(valley, CsKeys::ACMD_SYS_STATUS, status(INSTANCE_ENDED, WON));
    // An exit left from an earlier victory goes first, so there is one way home, and it stands
    // four cells beside the latest winner.
    world.land->close(valley, "es", way);
    world.land->open(
        valley, "es",
        makeRecord({{"id", way}, {"ted", "s1"}, {"na", "清溪村"}, {"x", winner.cell.x + 4}, {"y", winner.cell.y}}));
    after(openFor, [&world] { world.land->close(valley, "es", way); });
}

// For him the story goes on in the valley: nobody shows him out.
bool isSentToGuardian(const Role& role) {
    return std::ranges::any_of(openQuests(role), [](const Quest& quest) { return quest.what() == guardian; });
}

void witness(World& world, Session& session, const Role& role, Deed deed, const std::string& what) {
    const Visitor* visitor = world.land->visitor(role.id);
    if (!visitor) return;
    // The dragon brings what he has missed for so long. Where he stays it grows cold.
    if (deed == Deed::does && what == "t59.free") after(12000, [&world] { setWeather(world, rain); });
    if (deed == Deed::does && what == "t59.chain") after(8000, [&world] { setWeather(world, snow); });
    // The fall counts only in the valley itself, and not for a role whose open quest is about the
    // guardian.
    if (deed == Deed::kills && what == guardian && visitor->scene == valley && !isSentToGuardian(role))
        endTrial(world, *visitor);
    if (deed != Deed::dies) return;
    session.send(CsKeys::ACMD_SYS_STATUS, status(BOT_ENDED, 0));
    // A defeat is told to the one who died, while endTrial tells a victory to the whole valley.
    if (visitor->scene == valley) session.send(CsKeys::ACMD_SYS_STATUS, status(INSTANCE_ENDED, LOST));
}

}  // namespace

static Answers events([](World& world) {
    world.beats.emplace_back([&world, beat = 0]() mutable {
        constexpr int herbs = 60, lasting = 300;
        // While the land is not lively neither count moves on.
        if (!world.land->lively) return;
        // True at beats 1, 61, 121, so the first herb is tried for at once.
        if (++beat % herbs == 1) growHerb(world, beat);
        // Both rain and snow give way to fine weather after 300 beats; snow comes only from the
        // witness above.
        if (++world.land->beatsOfWeather == lasting) setWeather(world, world.land->weather == fine ? rain : fine);
    });
    world.touches["hq_xc"] = [&world](Session& session, Role& role, const Words& words) {
        // The first word has to be the complete id, number included, since gather compares all of
        // it.
        gather(world, session, role, words[0]);
    };
    world.witnesses.emplace_back([&world](Session& session, Role& role, Deed deed, const std::string& what) {
        witness(world, session, role, deed, what);
    });
});

}  // namespace practice
