// Two who play on this machine.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "mv/Player.h"
#include "practice/server/Seats.h"
#include "support/StartedGame.h"

TEST(Seats, AreTakenByOneEach) {
    test::TemporaryFolder folder;
    // Both are held at once, so the second call must pass over the seat of the first. The call
    // without a number then gets all the others, two fewer than there are.
    auto first = practice::takeSeats(folder.path, 1), second = practice::takeSeats(folder.path, 1);
    EXPECT_EQ(first.at(0).account + " " + second.at(0).account, "player player2");
    EXPECT_EQ(practice::takeSeats(folder.path).size(), practice::seatCount - 2u);
    // Letting go of the seats frees them. The first seat is given out again although the second is
    // still taken.
    first.clear();
    EXPECT_EQ(practice::takeSeats(folder.path, 1).at(0).account, "player");
}

TEST(Seats, PlayersMeetOnTheServersOfTheFirst) {
    int fromHost[2];
    ASSERT_EQ(pipe(fromHost), 0);
    // Forked before any game is started, so that each process builds its own.
    const pid_t guest = fork();  // a process holds one client
    if (guest == 0) {
        // The guest's own copy of the writing end would keep the pipe open, and the loop that
        // waits for its end below would never finish.
        close(fromHost[1]);
        char address[64] = {};
        test::StartedGame game;
        if (read(fromHost[0], address, sizeof address - 1) <= 0) _exit(1);
        practice::World::receiveClient(address);
        core::AccountInfo::account = "player2";
        const bool met = game.enter() && game.until([] { return mv::World::inst().findThing("u1"); }, 60000);
        // Stays in the game until the host closes the pipe, so that the host has time to see the
        // guest.
        while (read(fromHost[0], address, 1) > 0) {
        }
        _exit(met && mv::Player::inst().id() == "u2" ? 0 : 1);
    }
    close(fromHost[0]);
    test::StartedGame host;
    // Added before the guest hears the address, so that player2 finds the role u2 waiting.
    host.servers->roles.push_back({.id = "u2", .name = "江晚舟", .account = "player2"});
    ASSERT_TRUE(host.enter());
    const std::string address = host.servers->web->address();
    ASSERT_EQ(write(fromHost[1], address.data(), address.size()), ssize_t(address.size()));
    constexpr double minutes = 300000;  // of the game's time
    EXPECT_TRUE(host.until([] { return mv::World::inst().findThing("u2"); }, minutes));
    host.until([] { return false; }, 5000);  // the guest looks around, too
    close(fromHost[1]);
    int status = -1;
    // Asks without blocking, because the host's game has to run on while the guest finishes.
    EXPECT_TRUE(host.until([&] { return waitpid(guest, &status, WNOHANG) == guest; }, minutes));
    EXPECT_EQ(status, 0);
}
