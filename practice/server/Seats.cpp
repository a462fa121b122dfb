/*
 * Hands out numbered seats, each held by a lock on its folder, so that programs running side by
 * side get different ones.
 */
#include "practice/server/Seats.h"

#include "stage/files/Files.h"

namespace practice {

namespace files = stage::files;

std::vector<Seat> takeSeats(const std::string& folder, int most) {
    std::vector<Seat> taken;
    for (int number = 1; number <= seatCount && int(taken.size()) < most; ++number) {
        const std::string account = number == 1 ? "player" : "player" + std::to_string(number);
        const std::string home = folder + "/" + account;
        files::makeFolder(home);
        // A seat whose lock can't be had is passed over, and doesn't count towards `most`.
        if (auto lock = files::FolderLock::take(home)) taken.push_back({account, home, std::move(lock)});
    }
    return taken;
}

}  // namespace practice
