#pragma once
#include <string>

namespace game {

// Where the servers are that the player meets before the game server: the update server, reached in three ways, the
// entry server and the list of areas. The hosts are settings of the build (CMakeLists.txt).
struct ServerAddressInfo {
    std::string verCheck, verCheck2;  // the same server by its name and by its number
    std::string verCheckTcpHost;      // empty without one
    int verCheckTcpPort;
    std::string verReg;
    std::string login, register_, areaList;

    // Chosen once, at start. Tests and the practice world put their own addresses into it.
    static ServerAddressInfo& current();
    static void setTest(bool test);
    // Those of players, with that entry server.
    static ServerAddressInfo publicSet(const std::string& entryHost);
};

}  // namespace game
