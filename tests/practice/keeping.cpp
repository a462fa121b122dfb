// Accounts and roles outlive the servers.
#include <gtest/gtest.h>

#include <filesystem>

#include "practice/server/Keeping.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"

using namespace stage;
using practice::World;

// Two worlds use the same file one after the other. The inner block ends the first world and its
// keeper before the second reads, so whatever is found there can only come from the file.
TEST(Keeping, RolesComeBackAsTheyWere) {
    test::TemporaryFolder folder;
    // Nobody has made the folder "play" yet; saving has to create it, which is why its permissions
    // can be checked below.
    const std::string file = folder.path + "/play/roles.json";
    {
        const Ref<World> servers = make<World>();
        const auto keeper = practice::keepRoles(*servers, file);
        EXPECT_TRUE(servers->roles.empty());
        servers->accounts["阿青"] = "secret";
        servers->roles.push_back({.id = "u1000",
                                  .name = "阿\"青\"",
                                  .faction = 3,
                                  .level = 7,
                                  .team = "t1",
                                  .account = "阿青",
                                  .area = "11"});
        servers->roles[0].state->set("money", 12.5);
        servers->roles[0].state->set("items", makeList({makeRecord({{"rid", "i31"}, {"count", 5}})}));
        keeper->save();
        // The second save has to replace the first: level 8 must come back, not 7.
        servers->roles[0].level = 8;
        keeper->save();
    }
    EXPECT_EQ(std::filesystem::status(folder.path + "/play").permissions(), std::filesystem::perms::owner_all)
        << "passwords are nobody else's business";
    const Ref<World> servers = make<World>();
    practice::keepRoles(*servers, file);
    EXPECT_EQ(servers->accounts["阿青"], "secret");
    // This account was never entered above, so it is one that a world has by itself, and reading
    // the file must not drop it.
    EXPECT_EQ(servers->accounts["player2"], World::password);
    ASSERT_EQ(servers->roles.size(), 1u);
    const practice::Role& role = servers->roles[0];
    // Nothing follows the area 11, so the team "t1" is not kept. The quotes in the name have to
    // survive the file's own quoting.
    EXPECT_EQ(role.name + " " + role.account + " " + role.area + role.team, "阿\"青\" 阿青 11");
    // Faction 3 and level 8 in one number: 3 * 100 + 8 = 308.
    EXPECT_EQ(role.faction * 100 + role.level, 308);
    EXPECT_EQ(role.state->num("money"), 12.5);
    EXPECT_EQ(role.state->get("items")[0]["count"].integer(), 5);
}

// Four kinds of damage: nothing at all, text that breaks off, a list instead of a record, and a
// role that is a number. Each must leave a world without roles and the old content, unchanged,
// under ".damaged".
TEST(Keeping, ADamagedFileIsPutAside) {
    for (const char* damaged : {"", "{\"accounts\":{},\"roles\":[{\"id\"", "[]", "{\"accounts\":{},\"roles\":[7]}"}) {
        SCOPED_TRACE(damaged);
        test::TemporaryFolder folder;
        const std::string file = folder.path + "/roles.json";
        files::write(file, bytesOf(damaged));
        const Ref<World> servers = make<World>();
        const auto keeper = practice::keepRoles(*servers, file);
        EXPECT_TRUE(servers->roles.empty());
        EXPECT_EQ(textOf(files::read(file + ".damaged")), damaged);
        servers->roles.push_back({.id = "u1000", .name = "云儿"});
        keeper->save();
        // Emptied so that the one role counted below must have been read from the new file.
        servers->roles.clear();
        practice::keepRoles(*servers, file);
        EXPECT_EQ(servers->roles.size(), 1u);
    }
}
