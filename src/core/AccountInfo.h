#pragma once
#include <cstdint>
#include <string>

namespace core {

// The account and login fields that the entry screens, the store channels and the connection manager
// share. The first five are remembered between runs, in the encrypted store and nowhere else.
class AccountInfo {
public:
    static std::string clientID, account, password, uid, areaID;
    static std::string key;    // of this login, for the entry server
    static std::string token;  // of the store channel
    static int64_t time;       // of the account login's answer, with the next two
    static std::string dkey, ext;
    static std::string chargeURL;
    // Signs requests to the entry server; a setting of the build (-DENTRY_KEY=...).
    static std::string ENTRY_KEY;

    // A missing or broken record leaves the fields empty.
    static void load();
    // On a worker, since it waits for the disk. A failure is logged: the player then types the account again next time.
    static void save();
};

}  // namespace core
