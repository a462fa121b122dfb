#pragma once
#include <vector>

#include "stage/base/Value.h"

namespace core {

using namespace stage;

// A request that changes what belongs to the player, or what follows from it: items, money, equipment, skills,
// companions, his strength.
struct Deal {
    enum Kind {
        USUAL,
        LUCK,   // what it costs is gone also when it fails
        OFFER,  // so it is here, but with 0 as its first argument it only asks what it would be like
        LOOT,   // there is more of it, and the player taps for each piece
    };
    int request;
    Kind kind;

    static const std::vector<Deal>& all();
    // Null for a request that doesn't deal.
    static const Deal* find(int request, const std::vector<Value>& arguments);
};

}  // namespace core
