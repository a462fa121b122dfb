/*
 * Registers a second answer to a command the servers already answer, and expects the making of a
 * World to throw an Error that names the command.
 */
#include <gtest/gtest.h>

#include "core/CsKeys.h"
#include "practice/server/World.h"
#include "support/Folders.h"

using namespace stage;

TEST(Answers, OfTwoFamiliesToOneCommandStopTheServers) {
    static const practice::Answers second(
        [](practice::World& world) { world.on(core::CsKeys::QCMD_MY_ITEMS, practice::World::Answer()); });
    try {
        make<practice::World>(test::built());
        FAIL();
    } catch (const Error& error) {
        EXPECT_NE(std::string(error.what()).find("QCMD_MY_ITEMS"), std::string::npos) << error.what();
    }
}
