#pragma once
#include <string>

#include "stage/base/Value.h"

namespace practice {

using namespace stage;

// Where newcomers are led.
inline constexpr const char* homeArea = "2";

// Who plays, or walks about as if somebody did. What a family keeps of him stands in `state` (see Start.h).
struct Role {
    std::string id, name;
    int faction = 1, sex = 1, level = 1;
    int vip = 0;
    std::string nation = {};  // 1 is one side, all else the other
    int duty = 0;             // the office in it: 1 is the king
    std::string team = {};    // their ids; empty for none
    std::string clan = {};
    std::string account = "player";
    std::string area = homeArea;  // in which it was made, and plays
    bool seasoned = false;        // has been around for a while, and starts with what such people have
    bool online = false;
    std::string password = {};  // asked for at each login, unless it is empty
    int64_t lastLogin = 0;      // in seconds since 1970
    Ref<Record> state = make<Record>();
};

// What it takes to rise from this level; `state["exp"]` is what the role has.
constexpr int experienceFor(int level) { return 60 + 40 * level; }

}  // namespace practice
