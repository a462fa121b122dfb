/*
 * Answers the request for rankings, either with the list of boards or with one page of a board. A
 * request is matched to a row of the table `boards`, whose function gives each role's value; the
 * roles are sorted by it and the wanted stretch becomes rows. Nothing is kept between requests, so
 * each page is computed afresh.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "practice/server/Character.h"
#include "practice/server/Purse.h"
#include "practice/server/Strength.h"

// Rankings of everybody in the world, players and those whom nobody plays.
namespace practice {

using core::CsKeys;

namespace {

constexpr int refused = 1, ofPlayers = 1, ofDeeds = 2;

// `type` goes to the client as `tp` and also picks the shape of the rows in `rowOf`, so a new
// board must use one of the two known types.
struct Board {
    const char *id, *name;
    int type;
    double (*value)(Role&);
};
const Board boards[] = {
    {"lvl", "等级榜", ofPlayers, [](Role& role) -> double { return role.level; }},
    {"pow", "战力榜", ofPlayers, [](Role& role) -> double { return powerOf(role); }},
    {"mny", "财富榜", ofPlayers, [](Role& role) { return balanceOf(role, Currency::money); }},
    {"knc", "降妖榜", ofDeeds, [](Role& role) { return characterOf(role).num("knc"); }},
};

void list(Session& session) {
    auto all = make<List>();
    for (const Board& board : boards) all->add(makeRecord({{"id", board.id}, {"na", board.name}, {"tp", board.type}}));
    session.sendJson(CsKeys::ACMD_SORTBOARD_LIST, makeRecord({{"es", all}}));
}

// Of the people whom nobody plays, some rest.
bool isAround(const Role& role) { return role.online || (role.account.empty() && role.level % 4 != 0); }

// What the client reads stands at fixed places.
Value rowOf(const Board& board, Role& role) {
    const double value = board.value(role);
    if (board.type == ofPlayers) return makeList({role.id, role.name, "", "", "", value, isAround(role), role.vip});
    constexpr const char* callings[] = {"剑修", "刀客", "术士"};
    // The value moves to the ninth place here. A faction outside 1 to 3 is clamped: 0 reads the
    // first calling, 7 the third.
    return makeList({role.id, role.name, "", "", "", "", callings[std::clamp(role.faction, 1, 3) - 1], "",
                     std::to_string(static_cast<int>(value)) + "只"});
}

void page(World& world, Session& session, Packet& request) {
    const std::string id = request.readString();
    const size_t first = request.readUnsignedByte(), count = request.readUnsignedByte();
    if (id.empty()) return list(session);
    const auto* board = std::ranges::find(boards, id, &Board::id);
    if (board == std::end(boards)) return session.result(CsKeys::QCMD_VIEW_SORTBOARD, refused, "没有这个排行榜");

    std::vector<std::pair<double, Role*>> all;
    for (std::deque<Role>* some : {&world.roles, &world.people})
        for (Role& role : *some)
            if (!role.name.starts_with("[GM]")) all.emplace_back(board->value(role), &role);
    // Equal values keep their order: players before the people, each as they stand in the world.
    std::ranges::stable_sort(all, std::greater(), &std::pair<double, Role*>::first);
    auto rows = make<List>();
    // With 25 ranked, first 20 and count 10 give places 20 to 24; a start past the end gives no
    // rows.
    for (size_t i = first; i < std::min(first + count, all.size()); ++i) rows->add(rowOf(*board, *all[i].second));
    session.sendJson(CsKeys::ACMD_SORTBOARD_INFO, makeRecord({{"es", rows}, {"tl", all.size()}}));
}

}  // namespace

static Answers sortboard([](World& world) {
    world.on(CsKeys::QCMD_VIEW_SORTBOARD,
             [&world](Session& session, Role&, Packet& request) { page(world, session, request); });
});

}  // namespace practice
