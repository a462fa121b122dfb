#pragma once
#include <string>

#include "stage/base/Value.h"

namespace practice {

using namespace stage;

struct Role {
    std::string id, name;
    int faction = 1, sex = 1, level = 1;
    std::string nation = {};
    bool online = false;
    std::string password = {};  // asked for at each login, unless it is empty
    int64_t lastLogin = 0;      // in seconds since 1970
    // What else the role has and did: a key for each file of answers, such as "bag" or "quests".
    Ref<Record> state = makeRecord({{"money", 5000}, {"xianbi", 200}});
};

// What it takes to rise from this level; `state["exp"]` is what the role has.
constexpr int experienceFor(int level) { return 60 + 40 * level; }

// Who has been around for a while; whom one plays when one tries the game.
inline Role wanderer() {
    return {.id = "u1",
            .name = "云小溪",
            .faction = 1,
            .sex = 2,
            .level = 12,
            .state = makeRecord({{"money", 80000}, {"xianbi", 200}})};
}

}  // namespace practice
