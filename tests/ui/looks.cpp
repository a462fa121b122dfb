/*
 * Visits the screens at four stage sizes and reports each flaw found in sight under the name of
 * the screen that shows it.
 */
#include <gtest/gtest.h>

#include "support/Looks.h"
#include "support/Screens.h"

namespace {
struct Looks : testing::TestWithParam<std::pair<int, int>> {};
}  // namespace

// A case is named by its width alone, so a further size needs a width of its own.
INSTANTIATE_TEST_SUITE_P(All, Looks,
                         testing::Values(std::pair(480, 320), std::pair(1280, 720), std::pair(800, 600),
                                         std::pair(1080, 720)),
                         [](const auto& info) { return std::to_string(info.param.first); });

// Pictures of them all are made by ./play --gallery screens-480x320 and the like.
TEST_P(Looks, NoScreenCutsItsTextsOrCoversItsControls) {
    test::Screens player(GetParam().first, GetParam().second);
    int seen = 0;
    player.visit([&seen](const std::string& screen) {
        ++seen;
        for (const std::string& flaw : test::flawsInSight()) ADD_FAILURE() << screen << ": " << flaw;
    });
    // A visit that reached hardly any screens would otherwise pass for want of flaws.
    EXPECT_GT(seen, 40);
}
