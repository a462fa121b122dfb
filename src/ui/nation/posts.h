#pragma once
#include <string>

#include "stage/base/Value.h"

// Who holds which post in a nation, as its record says: a king, ministers and generals, each with an army of soldiers.
namespace ui::nation {

using namespace stage;

// In the order in which the texts name them; the numbers are those by which the nation page appoints.
enum class Post { commoner, soldier, general, minister, king };

std::string textOf(Post post);

// The seats that the page shows: the king's, then those of ministers and generals.
constexpr int ministerSeats = 2, generalSeats = 8, seatCount = 1 + ministerSeats + generalSeats;

struct Seat {
    Post post = Post::commoner;
    std::string id, name;  // empty for none
    Value level, faction, sex;
    Value army;  // a list of soldiers
};
Seat seatOf(const Value& nation, int number);

Post postOf(const Value& nation, const std::string& userId);
// The player's own.
Post myPost(const Value& nation);

}  // namespace ui::nation
