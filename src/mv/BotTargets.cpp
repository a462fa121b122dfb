/*
 * Chooses what the bot fights next, from the creatures at hand and the places where kinds appear.
 * wants() is the filter for creatures: prey, of a wanted kind, and not marked as failed lately.
 * findInSight() takes the nearest in the player's own surroundings, while findAnywhere() searches
 * the known creatures and then the spawn places. A kind is passed around as its index in iTargets,
 * which also finds its kill count.
 */
#include <algorithm>
#include <cmath>

#include "game/Timers.h"
#include "mv/Bot.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Critter.h"
#include "stage/base/Numbers.h"

namespace mv {

using game::Cell;
using game::Timers;

namespace {

// Creatures of the scene that may be attacked, trial monsters excepted.
bool isPrey(const Critter& critter) {
    return critter.iType == NPC && critter.data()->flag("kill") && !critter.data()->flag("ts_lvl");
}

bool failedLately(const Critter& monster) {
    constexpr double forgotten = 60000;
    const Record& record = *monster.data();
    // A mark made at 10000 still holds at 69999; at 70000 the monster is wanted again.
    return record.has("lastFailedTime") && Timers::time() - record.num("lastFailedTime") < forgotten;
}

}  // namespace

std::vector<std::string> Bot::kindsAround() const {
    constexpr int around = 500;
    std::vector<std::string> kinds;
    World::inst().forEachCritter([&](Critter& critter) {
        if (isPrey(critter) && critter.iDistToPlayer < around &&
            std::find(kinds.begin(), kinds.end(), critter.iDefId) == kinds.end())
            kinds.push_back(critter.iDefId);
    });
    return kinds;
}

std::optional<size_t> Bot::indexOf(const std::string& definition) {
    auto found = std::find(iTargets.begin(), iTargets.end(), definition);
    // For a new kind this is the old size, which is the index it gets below: with 3 kinds, 3.
    const auto index = static_cast<size_t>(found - iTargets.begin());
    if (found != iTargets.end()) return index;
    if (!iAutoFb) return {};
    iTargets.push_back(definition);
    iKillCount.resize(iTargets.size());
    return index;
}

std::optional<size_t> Bot::wants(const Critter& monster) {
    if (!isPrey(monster)) return {};
    // Asked before the failure mark, so an instance also learns the kind of a monster that is
    // passed over for now.
    auto index = indexOf(monster.iDefId);
    return index && !failedLately(monster) ? index : std::nullopt;
}

Critter* Bot::findInSight() {
    Critter* nearest = nullptr;
    int64_t shortest = INT64_MAX;
    const Cell here = Player::inst().user()->pathPosition();
    game::Env& env = *Player::inst().user()->env();
    for (int i = 0; i < env.count(); ++i) {
        auto* monster = dynamic_cast<Critter*>(env.at(i));
        if (!monster || !wants(*monster)) continue;
        const int64_t dx = monster->pathPosition().x - here.x, dy = monster->pathPosition().y - here.y;
        // Squares order as the distances do, so no root is needed; at a tie the first one stays.
        if (dx * dx + dy * dy >= shortest) continue;
        shortest = dx * dx + dy * dy;
        nearest = monster;
    }
    return nearest;
}

// Balanced, it prefers the kinds that were fought least.
Bot::Target Bot::findAnywhere(bool balanced) {
    constexpr int64_t pickWeight = 1000000;
    Target nearest;
    int64_t shortest = INT64_MAX;
    auto offer = [&](const Target& target, size_t kind, int64_t distance) {
        // Outweighs the distance: picked twice and 10 away scores 2000010, picked once and 900
        // away 1000900, so the latter wins.
        if (balanced) distance += iKillCount[kind] * pickWeight;
        if (distance >= shortest) return;
        shortest = distance;
        nearest = target;
    };
    World::inst().forEachCritter([&](Critter& critter) {
        if (auto kind = wants(critter)) offer(&critter, *kind, critter.iDistToPlayer);
    });
    if (nearest.index() != 0) return nearest;

    // Where those live who are too far away to be known.
    const Cell here = Player::inst().user()->pathPosition();
    for (const Record::Entry& spawn : *World::inst().getNPCList(true)) {
        const Cell cell = game::cellOf(spawn.value);
        // A spawn place has no creature to test, so only the kind counts here.
        if (auto kind = indexOf(std::string(spawn.key.view())))
            offer(cell, *kind, whole(std::hypot(cell.x - here.x, cell.y - here.y)));
    }
    // He already stands on the spot, so there is nowhere to walk; returning nothing lets the bot
    // wait for monsters.
    return nearest == Target(here) ? Target() : nearest;
}

void Bot::forgetFailures() {
    World::inst().forEachCritter([](Critter& critter) { critter.data()->remove("lastFailedTime"); });
}

}  // namespace mv
