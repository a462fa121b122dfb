#pragma once
#include <functional>

#include "practice/server/Role.h"

namespace practice {

// What a new role starts with, under a key of its `state`. Each family says so beside its answers:
//
//     static const Start pets("pets", [](const Role& role) { return makeList({...}); });
//     ...
//     pets.list(role).add(...);
//
// Roles that are `seasoned` start with more, if a family has a second function for them.
class Start {
public:
    using Make = std::function<Value(const Role&)>;
    Start(const char* key, Make make, Make seasoned = {});

    // What the role has by now.
    Value of(const Role& role) const;
    List& list(const Role& role) const { return *of(role).list(); }
    Record& record(const Role& role) const { return *of(role).record(); }

    // Gives the role everything that it does not have yet.
    static void complete(const Role& role);

private:
    static std::vector<const Start*>& all();

    const char* const key_;
    const Make make_, seasoned_;
};

}  // namespace practice
