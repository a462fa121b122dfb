#pragma once
#include <memory>
#include <string>
#include <vector>

#include "stage/files/FolderLock.h"

namespace practice {

// Where somebody on this machine sits down to play: with an account, and a folder for what his client keeps. It is his
// until his program ends.
struct Seat {
    std::string account, home;
    std::unique_ptr<stage::files::FolderLock> lock;
};

constexpr int seatCount = 4;

// Takes so many of the seats that are free, the first of them first.
std::vector<Seat> takeSeats(const std::string& folder, int most = seatCount);

}  // namespace practice
