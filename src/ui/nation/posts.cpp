/*
 * Reads posts and seats out of a nation's record. seatOf goes from a seat number to its holder,
 * postOf from a user id to a post, and both rely on the same fields for king, ministers and
 * generals.
 */
#include "ui/nation/posts.h"

#include "core/Texts.h"
#include "mv/Player.h"

namespace ui::nation {

namespace {

bool serves(const Value& army, const std::string& userId) {
    // Where there is no list of soldiers, nobody serves.
    if (const List* soldiers = army.list())
        for (const Value& soldier : *soldiers)
            if (soldier["id"].str() == userId) return true;
    return false;
}

}  // namespace

std::string textOf(Post post) {
    if (post == Post::commoner) return core::Texts::text("nation_ping_ming_txt");
    // The table of texts starts with the soldier at 0; a commoner would give -1 and is therefore
    // handled above.
    return core::Texts::g["nation_rz_txt"][static_cast<int>(post) - 1].str();
}

Seat seatOf(const Value& nation, int number) {
    if (number == 0)
        return {Post::king,     nation["kid"].str(), nation["kna"].str(), nation["klv"],
                nation["kfct"], nation["ksex"],      nation["sols"]};
    const bool minister = number <= ministerSeats;
    // Seats 1 and 2 are ministers 0 and 1, and seats 3 to 10 are generals 0 to 7. Seat 4, for
    // example, is gens[4 - 1 - 2], the second general.
    const Value& holder = minister ? nation["prms"][number - 1] : nation["gens"][number - 1 - ministerSeats];
    return {minister ? Post::minister : Post::general,
            holder["id"].str(),
            holder["na"].str(),
            holder["lv"],
            holder["fct"],
            holder["sex"],
            holder["sols"]};
}

// The king's soldiers come before all officers, and each officer before his soldiers.
Post postOf(const Value& nation, const std::string& userId) {
    // An empty id would otherwise equal that of a vacant seat and make its owner king or officer.
    if (userId.empty()) return Post::commoner;
    if (nation["kid"].str() == userId) return Post::king;
    if (serves(nation["sols"], userId)) return Post::soldier;
    for (const auto& [key, post] : {std::pair("prms", Post::minister), {"gens", Post::general}})
        if (const List* officers = nation[key].list())
            for (const Value& officer : *officers) {
                if (officer["id"].str() == userId) return post;
                if (serves(officer["sols"], userId)) return Post::soldier;
            }
    return Post::commoner;
}

Post myPost(const Value& nation) { return postOf(nation, mv::Player::inst().id()); }

}  // namespace ui::nation
