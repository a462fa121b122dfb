#pragma once
#include "practice/server/World.h"

// All that one can pay with. The first three have the numbers under which the client asks for them.
namespace practice {

enum class Currency { money, xianbi, lijin, energy, contribution };

double balanceOf(const Role& role, Currency currency);
void earn(const Role& role, Currency currency, double amount);
// When the role has less, nothing is taken and the request is refused in words that name the currency.
bool pay(Session& session, const Role& role, int request, Currency currency, double price);
// The client hears what is left; only of those that it can ask for.
void tellBalance(Session& session, const Role& role, Currency currency);

}  // namespace practice
