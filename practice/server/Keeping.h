#pragma once
#include <string>

#include "practice/server/World.h"

namespace practice {

// Accounts and roles outlive the servers: those of the file are there from now on, and what changes is written back,
// for as long as the keeper lives. What roles share with others, such as teams and clans, begins anew. A file that
// can't be read is put aside, as FILE.damaged.
class Keeper : public Object {
public:
    Keeper(World& world, std::string file) : world_(world), file_(std::move(file)) {}

    void save();

protected:
    void onMade() override;

private:
    void read();

    World& world_;
    const std::string file_;
    std::string written_;
    Ref<SystemTimer> timer_;
};

Ref<Keeper> keepRoles(World& world, const std::string& file);

}  // namespace practice
