/*
 * Using the item i71 deals a board of prizes and sets three turns in the role's state, where the
 * turn command counts them down. No board is stored: deal and turn both work out a cell's prize
 * from its number with prizeOf, so they agree.
 */
#include "core/CsKeys.h"
#include "practice/server/Bag.h"

// The board of prizes in a 锦绣宝匣.
namespace practice {

using core::CsKeys;

namespace {

constexpr const char* box = "i71";
constexpr int turns = 3, cells = 36;
constexpr const char* prizes[] = {"i31", "i41", "i52", "i34", "i43", "i54", "i33", "i44", "i35", "i51", "i62", "i36"};

// 5 and 12 share no factor, so twelve cells in a row hold all twelve prizes: cells 0 to 3 give
// entries 0, 5, 10 and 3.
const char* prizeOf(int cell) { return prizes[cell * 5 % std::size(prizes)]; }

void deal(Session& session, Role& role) {
    role.state->set("turns", turns);
    Packet board;
    board.writeByte(turns);
    for (int i = 0; i < cells; ++i) board.writeString(prizeOf(i));
    session.send(CsKeys::ACMD_XYLP_INFO, board);
}

void turn(Session& session, Role& role, Packet&) {
    constexpr int noneLeft = 2, stride = 11;
    const int left = role.state->integer("turns") - 1;
    if (left < 0) return session.result(CsKeys::QCMD_XYLP_TURN, noneLeft, "次数用完了，再打开一个锦绣宝匣吧");
    role.state->set("turns", left);
    const int count = role.state->integer("turned") + 1;
    role.state->set("turned", count);
    // 11 and 36 share no factor, so all cells come up before one repeats: counts 1 to 4 land on
    // 11, 22, 33 and 8. A new box leaves "turned" as it is.
    const int chosen = count * stride % cells;
    giveItems(role, prizeOf(chosen), 1);
    session.result(CsKeys::QCMD_XYLP_TURN, 0);
    Packet outcome;
    outcome.writeByte(chosen);
    outcome.writeByte(left);
    session.send(CsKeys::ACMD_XYLP_TURN, outcome);
}

}  // namespace

static Answers luckyBoard([](World& world) {
    world.on(CsKeys::QCMD_XYLP_TURN, turn);
    world.witnesses.emplace_back([](Session& session, Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::uses && what == box) deal(session, role);
    });
});

}  // namespace practice
