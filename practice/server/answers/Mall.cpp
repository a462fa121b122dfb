/*
 * Lists the goods of a mall tab, sells them, and unpacks the boxes among them. The list and buy
 * commands both read the table of tabs, so an item has to stand there to be sold. Unpacking hangs
 * on the deed of using an item, not on the purchase, so a box opens the same way wherever it came
 * from.
 */
#include <algorithm>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "practice/server/Bag.h"
#include "practice/server/Purse.h"

// The mall sells for 仙币, and in its last tab for lijin.
namespace practice {

using core::CsKeys;
using core::Defs;

namespace {

constexpr int refused = 1;

const std::vector<std::vector<std::string>> tabs = {
    {"i71", "i707", "i706", "i36", "i701", "i702", "i704", "i708", "i709", "i61", "i55", "i56"},
    {"i701", "i702", "i703", "i704", "i36", "i72"},
    {"i503", "i513", "i523", "i504", "i514", "i524", "i54", "i705", "i55", "i56", "i62"},
    {"i708", "i709", "i34", "i35", "i61"},
    {"i711", "i712", "i713", "i714", "i715"}};

// What lies in the boxes that it sells, one thing after the other.
const std::map<std::string, std::vector<std::string>> boxes = {{"i706", {"i41", "i43", "i44", "i62"}},
                                                               {"i707", {"i504", "i61", "i514", "i524"}},
                                                               {"i715", {"i33", "i31", "i34", "i35"}}};

// Runs for each item used, so an id without an entry in boxes is passed over quietly. A counter
// for each kind of box in the role's state picks the content in turn: i706 gives i41, i43, i44,
// i62, then i41 again.
void open(Session& session, Role& role, const std::string& box) {
    const auto found = boxes.find(box);
    if (found == boxes.end()) return;
    const std::string key = "opened " + box;
    const int opened = role.state->integer(key);
    role.state->set(key, opened + 1);
    receive(session, role, found->second[opened % found->second.size()]);
}

void list(Session& session, Packet& request) {
    const size_t tab = request.readUnsignedByte();
    // Tabs count from 1 in the request and from 0 in the table, so 0 must be refused before tab -
    // 1 is used as an index.
    if (tab < 1 || tab > tabs.size())
        return session.result(CsKeys::QCMD_GET_MALL_ITEMS, refused, "商城里没有这一类物品");
    Packet answer;
    answer.writeByte(static_cast<int>(tab));
    for (const std::string& id : tabs[tab - 1]) answer.writeString(id);
    session.send(CsKeys::ACMD_GET_MALL_ITEMS, answer);
}

void buy(Session& session, Role& role, Packet& request) {
    constexpr int command = CsKeys::QCMD_BUY_ITEM_FROM_MALL;
    const std::string id = request.readString();
    const int count = request.readInt();
    // The request names no tab, so the item may stand in any of them; i36, for one, is in two.
    const bool sold = std::ranges::any_of(
        tabs, [&](const std::vector<std::string>& goods) { return std::ranges::find(goods, id) != goods.end(); });
    if (!sold) return session.result(command, refused, "商城里没有这件物品");
    // Without this a negative count would make the cost below negative.
    if (count <= 0) return session.result(command, refused, "请输入数量");
    const double lijin = Defs::getNumber("item", id, "lj"), price = Defs::getNumber("item", id, "cash");
    // With one of the two prices at zero, the sum is simply the other one. It is worked out as a
    // double, so a huge count does not overflow an int. Goods are handed over after pay has
    // succeeded.
    if (!pay(session, role, command, lijin > 0 ? Currency::lijin : Currency::xianbi, (lijin + price) * count)) return;
    receive(session, role, id, count);
    session.result(command, 0, "购买成功");
}

}  // namespace

static Answers mall([](World& world) {
    world.on(CsKeys::QCMD_GET_MALL_ITEMS, [](Session& session, Role&, Packet& request) { list(session, request); });
    world.on(CsKeys::QCMD_BUY_ITEM_FROM_MALL, buy);
    world.witnesses.emplace_back([](Session& session, Role& role, World::Deed deed, const std::string& what) {
        if (deed == World::Deed::uses) open(session, role, what);
    });
});

}  // namespace practice
