// What the phone has lost while the game runs.
#include <gtest/gtest.h>

#include "core/Texts.h"
#include "game/world/DownloadManager.h"
#include "mv/World.h"
#include "stage/files/Files.h"
#include "support/Play.h"
#include "ui/Screen.h"
#include "ui/login/EntryUI.h"

using namespace stage;

namespace {

// Marks three kinds as version 7, in the updater and in the resource folder, so that a test can
// damage one file and see which record falls to 0.
struct Damage : testing::Test {
    Damage() {
        play.keepErrors = true;
        for (const char* kind : {"lib_ver", "plvl0", "plvl35"}) updater.localVersion().set(kind, 7);
        game::PackInstaller::writeVersions(updater.resBasePath(), updater.localVersion());
    }
    void breakFile(const std::string& file) { files::write(pathOf(file), bytesOf("noise")); }
    std::string pathOf(const std::string& file) const { return updater.resBasePath() + "/res/" + file; }
    // Reads the versions back from the resource folder, not from localVersion(), so a change that
    // stays in memory does not count.
    int recorded(const char* kind) const {
        return game::PackInstaller::readVersions(updater.resBasePath())->integer(kind);
    }

    // Stands first because members are built in this order: the updater and the text below are
    // fetched when the game is already set up.
    test::Play play;
    game::ResourceUpdater& updater = ui::EntryUI::inst().resourceUpdater();
    const std::string told = core::Texts::text("files_damaged");
};

struct Window : ui::Screen {
    Window() : Screen("some_window") {}
    void build() override {}
    void refresh() override {}
};

}  // namespace

TEST_F(Damage, OfAWindowsArtIsMendedByTheNextStart) {
    // No art is to come from this address, so the first opening fails for want of a network, which
    // must not be reported as damage.
    game::DownloadManager::inst().resLocation()->setBaseURL("http://127.0.0.1:9/");
    auto window = make<Window>();
    play.open(*window);
    play.advance(5000);
    EXPECT_TRUE(play.said.empty()) << "it is the network's fault";
    breakFile("lib/some_window.art");
    play.open(*window);
    ASSERT_TRUE(play.until([&] { return !play.said.empty(); }));
    EXPECT_EQ(play.said.back(), told);
    EXPECT_FALSE(files::exists(pathOf("lib/some_window.art")));
    // The pack of the broken file is given up, its version falling from 7 to 0, while plvl0 keeps
    // its 7.
    EXPECT_EQ(recorded("lib_ver"), 0);
    EXPECT_EQ(recorded("plvl0"), 7);
}

// The village is where everybody is sent who has nowhere else to go.
TEST_F(Damage, OfTheVillageLocksNobodyOut) {
    // The order matters: the first round ends with the damaged map deleted, and the second needs
    // it to be missing.
    for (bool lost : {false, true}) {
        game::PackInstaller::writeVersions(updater.resBasePath(), updater.localVersion());
        play.said.clear();
        if (!lost) breakFile("maps/village.dat");
        mv::World::inst().enterScene2(makeRecord({{"eid", "s1"}, {"src", "village"}, {"first", 1}}));
        ASSERT_TRUE(play.until([&] { return !play.said.empty(); }));
        EXPECT_EQ(play.said.back(), told);
        EXPECT_FALSE(files::exists(pathOf("maps/village.dat")));
        EXPECT_EQ(recorded("plvl0"), 0);
        EXPECT_EQ(recorded("plvl35"), 7);
        EXPECT_EQ(recorded("lib_ver"), 7);
    }
}

TEST_F(Damage, IsNoWayForAServerToDeleteFiles) {
    using namespace std::string_literals;
    // A map's name comes from the server as src, and a damaged map is deleted. From res/maps,
    // ../../../wallet climbs out of the resource folder; a zero byte would cut off the added .dat
    // where a path ends at the first zero; folder.dat is a folder where a file is expected.
    const std::string documents = files::documentsFolder();
    const std::string kept[] = {documents + "/wallet.dat", documents + "/letters/one", pathOf("maps/folder.dat/one")};
    for (const std::string& file : kept) files::write(file, bytesOf("mine"));
    // Of the village, which everybody has, and of another scene.
    for (auto [scene, text] : {std::pair("s1", "map_failed_home"), {"s2", "map_failed"}})
        for (const std::string& name : {"../../../wallet"s, "../../../letters\0"s, "folder.dat\0"s, "folder"s}) {
            SCOPED_TRACE(scene + " "s + name);
            play.said.clear();
            mv::World::inst().enterScene2(makeRecord({{"eid", scene}, {"src", name}, {"first", 1}}));
            ASSERT_TRUE(play.until([&] { return !play.said.empty(); }));
            EXPECT_EQ(play.said.back(), core::Texts::text(text));
            for (const std::string& file : kept) EXPECT_TRUE(files::exists(file)) << file;
            // A refused name is no damage, so it does not cost the pack its version.
            EXPECT_EQ(recorded("plvl0"), 7);
            play.settle();
        }
}
