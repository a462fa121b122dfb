/*
 * Keeps the balance of each currency in the state of a role. Earning and paying both start from
 * balanceOf, so what one starts with is part of the first sum. Paying takes the whole price or
 * nothing, and leaves it to the caller to tell the new balance.
 */
#include "practice/server/Purse.h"

#include "core/CsKeys.h"
#include "practice/server/Start.h"

namespace practice {

using core::CsKeys;

namespace {

// Some people save and some spend, whatever they have earned on their way.
double savingsOf(const Role& person, double seasoned) {
    constexpr double usual = 50;
    // Only without an account does the level matter, and its last digit scatters the sums: of
    // 5000, level 20 has 5000 * 20 * 1 / 50 = 2000, level 21 has 5000 * 21 * 8 / 50 = 16800.
    return person.account.empty() ? seasoned * person.level * (1 + person.level * 7 % 10) / usual : seasoned;
}

struct Kind {
    const char* key;           // in the state of a role
    double atFirst, seasoned;  // how much one starts with
    const char* refusal;
    Start start{key, [amount = atFirst](const Role&) { return amount; },
                [amount = seasoned](const Role& role) { return savingsOf(role, amount); }};
};
// In the order of Currency, whose value is the index here.
const Kind kinds[] = {{"money", 100, 5000, "银两不足"},
                      {"xianbi", 20, 200, "仙币不足"},
                      {"lijin", 10, 100, "礼金不足"},
                      {"xq", 0, 620, "仙气不足，击败怪物可获得仙气"},
                      {"gx", 0, 0, "帮贡不足"}};

const Kind& kindOf(Currency currency) { return kinds[static_cast<int>(currency)]; }

}  // namespace

double balanceOf(const Role& role, Currency currency) { return kindOf(currency).start.of(role).num(); }

// The amount may be negative; pay tests the balance before it does that.
void earn(const Role& role, Currency currency, double amount) {
    role.state->set(kindOf(currency).key, balanceOf(role, currency) + amount);
}

bool pay(Session& session, const Role& role, int request, Currency currency, double price) {
    const bool enough = price <= balanceOf(role, currency);
    if (enough)
        earn(role, currency, -price);
    else
        session.result(request, 1, kindOf(currency).refusal);
    return enough;
}

void tellBalance(Session& session, const Role& role, Currency currency) {
    Packet answer;
    answer.writeByte(static_cast<int>(currency));
    answer.writeLong(balanceOf(role, currency));
    session.send(CsKeys::ACMD_QUERY_ATTR, answer);
}

}  // namespace practice
