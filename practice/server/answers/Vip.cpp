/*
 * Answers the requests for VIP privileges, the daily VIP pack, the recharge steps and the prize
 * board. The handlers are registered at the end; each receives the session to reply to, the role
 * and the packet. Whatever is limited by day or counted across draws sits in the role's `signs`
 * record, while the recharge step sits in the role's own state. Refusals come before any change,
 * so a refused request leaves nothing behind.
 */
#include "practice/server/Vip.h"

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "game/utils/UtilsStr.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"
#include "practice/server/Start.h"

// Gifts for VIPs, prizes for those who recharge, and the board on which everybody draws one a day.
namespace practice {

using core::CsKeys;
using game::UtilsStr;

namespace {

constexpr int refused = 1;

// On which day something was last done, and how often.
const Start signs("sign", [](const Role&) { return makeRecord({}); });

// The pack grows with the level: level 3 brings 15 of i31 and 3 of i34. The day is stored before
// the items are given, and only compared for equality, so no daily reset is needed.
void giveVipPack(Session& session, Role& role) {
    constexpr int command = CsKeys::QCMD_FETCH_VIP_LIBAO;
    const int level = vipOf(role).level;
    if (level == 0) return session.result(command, refused, "充值成为VIP，每天都有礼包");
    if (signs.record(role).integer("pack") == Land::today())
        return session.result(command, refused, "今天的礼包已经领过，明天再来吧");
    signs.record(role).set("pack", Land::today());
    receive(session, role, "i31", 5 * level);
    receive(session, role, "i34", level);
    session.result(command, 0, "VIP礼包已放入背包");
}

// The steps of the table "czyls": each opens when so much has been recharged.
void rebate(Session& session, Role& role, Packet& request) {
    // Steps 1 to 10 can be claimed; 11 is what the counter shows after the tenth.
    constexpr int command = CsKeys::QCMD_CHONGZHI_YOULI, allTaken = 11;
    int step = std::max(role.state->integer("rebate"), 1);
    // Holds `step` by reference, so the last answer reports the step already moved on.
    const auto answer = [&](int code, const std::string& message) {
        session.result(command, code, message, makeRecord({{"step", step}}));
    };
    // A leading 0 only asks where the role stands; another value claims the step.
    if (request.readByte() == 0) return answer(0, "");
    if (step == allTaken) return answer(refused, "所有礼遇都已领取");
    const Value prize = core::Defs::globals()->get("czyls")[std::to_string(step)];
    // With 500 needed and 320 paid, 180 is missing; zero or less opens the step.
    const int64_t missing = prize["need"].integer64() - static_cast<int64_t>(vipOf(role).paid);
    if (missing > 0) return answer(refused, "再充值" + std::to_string(missing) + "仙币，就能领取");
    // The list reads "id:count,id:count"; a piece without exactly two parts is passed over.
    for (const std::string& pair : UtilsStr::split(prize["items"].str(), ',')) {
        const std::vector<std::string> item = UtilsStr::split(pair, ':');
        if (item.size() == 2) receive(session, role, item[0], Value(item[1]).integer());
    }
    // One request claims one step, even if enough was paid for several.
    role.state->set("rebate", ++step);
    answer(0, "奖励已放入背包");
}

constexpr const char* board[] = {"i31", "i52", "i41", "i33", "i34", "i62", "i54", "i43", "i32",
                                 "i71", "i35", "i51", "i42", "i36", "i33", "i44", "i17", "i59"};

void sendBoard(Session& session, int chosen) {
    Packet body;
    for (int byte : {chosen, 0, 0}) body.writeByte(byte);
    for (const char* item : board) body.writeString(item);
    session.send(CsKeys::ACMD_SIGN_PRIZE, body);
}

void draw(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_SIGN_PRIZE, price = 20;
    // A byte other than these two asks for a paid draw.
    enum { look, free };
    const int kind = request.readByte();
    if (kind == look) return sendBoard(session, 0);
    Record& sign = signs.record(role);
    if (kind == free) {
        // VIPs have some more.
        const int draws = 1 + privilegesOf(vipOf(role).level)["tq30"].integer();
        // The number used belongs to the stored day; on another day it counts as 0.
        const int used = sign.integer("day") == Land::today() ? sign.integer("used") : 0;
        if (used >= draws) return session.result(command, refused, "今天的免费次数用完了，明天再来吧");
        sign.set("day", Land::today());
        sign.set("used", used + 1);
    } else if (!pay(session, role, command, Currency::xianbi, price)) {
        return;
    }
    // Every prize has its turn.
    constexpr int stride = 7;
    // Free and paid draws share this count, which runs on across days. As 7 and the board's 18
    // places have no common divisor, 18 draws in a row hit each place once: counts 1, 2, 3 give
    // places 7, 14, 3. Changing the board's length can break this.
    const int count = sign.integer("count") + 1;
    sign.set("count", count);
    const int chosen = count * stride % static_cast<int>(std::size(board));
    giveItems(role, board[chosen], 1);
    session.result(command, 0, "奖品已放入背包");
    sendBoard(session, chosen);
}

}  // namespace

static Answers vips([](World& world) {
    world.on(CsKeys::QCMD_VIP_TQS,
             [](Session& session, Role& role, Packet&) { session.sendJson(CsKeys::ACMD_VIP_TQS, vipMessage(role)); });
    // Tells of the level named in the packet, not of the role's own.
    world.on(CsKeys::QCMD_QUERY_VIP_TQS, [](Session& session, Role&, Packet& request) {
        session.sendJson(CsKeys::ACMD_QUERY_VIP_TQS, makeRecord({{"tqs", privilegesOf(request.readByte())}}));
    });
    world.on(CsKeys::QCMD_FETCH_VIP_LIBAO, [](Session& session, Role& role, Packet&) { giveVipPack(session, role); });
    world.on(CsKeys::QCMD_CHONGZHI_YOULI, rebate);
    world.on(CsKeys::QCMD_SIGN_PRIZE, draw);
});

}  // namespace practice
