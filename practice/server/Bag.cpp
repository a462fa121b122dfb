#include "practice/server/Bag.h"

#include "game/json/JSONrev.h"

namespace practice {

namespace {

// Equipment of each quality, and something of every kind.
constexpr const char* firstBag = R"([
    {"rid": "i1@1", "count": 1, "pz": 0, "xj": 0}, {"rid": "i12@2", "count": 1, "pz": 2, "xj": 1},
    {"rid": "i4@3", "count": 1, "pz": 4, "xj": 5}, {"rid": "i6@4", "count": 1, "pz": 6, "xj": 10},
    {"rid": "i2@5", "count": 1, "pz": 8, "xj": 15}, {"rid": "i81@6", "count": 1, "pz": 4, "xj": 0},
    {"rid": "i31", "count": 27}, {"rid": "i32", "count": 12}, {"rid": "i33", "count": 3}, {"rid": "i34", "count": 5},
    {"rid": "i35", "count": 5}, {"rid": "i41", "count": 9}, {"rid": "i42", "count": 2}, {"rid": "i43", "count": 4},
    {"rid": "i44", "count": 1}, {"rid": "i53", "count": 1}, {"rid": "i54", "count": 40}, {"rid": "i61", "count": 1},
    {"rid": "i62", "count": 2}, {"rid": "i71", "count": 1}])";

}  // namespace

List& itemsOf(Role& role) {
    if (!role.state->list("items")) role.state->set("items", game::JSONrev::decode(firstBag));
    return *role.state->list("items");
}

Record* findItem(Role& role, const std::string& rid) {
    for (const Value& item : itemsOf(role))
        if (item["rid"].view() == rid) return item.record();
    return nullptr;
}

int takeItems(Role& role, const std::string& rid, int count) {
    Record* item = findItem(role, rid);
    if (!item || count <= 0 || item->integer("count") < count) return -1;
    const int left = item->integer("count") - count;
    item->set("count", left);
    if (left == 0) std::erase_if(itemsOf(role).items, [&](const Value& one) { return one.record() == item; });
    return left;
}

void giveItems(Role& role, const std::string& rid, int count) {
    if (Record* item = findItem(role, rid)) return item->set("count", item->integer("count") + count);
    itemsOf(role).add(makeRecord({{"rid", rid}, {"count", count}}));
}

bool pay(Role& role, double price) {
    const double money = role.state->num("money");
    if (price > money) return false;
    role.state->set("money", money - price);
    return true;
}

}  // namespace practice
