/*
 * Takes a resource pack for high levels through its whole download against a practice update
 * server. The pack is zipped on the spot, offered for level 35, fetched while damaged, abandoned,
 * and fetched again once mended. The steps build on one another, so their order matters: the scene
 * has to stay missing until the good pack is installed.
 */
#include "ui/DelayDownloaderUI.h"

#include <gtest/gtest.h>

#include "game/update/ServerAddressInfo.h"
#include "practice/server/UpdateServer.h"
#include "stage/files/Files.h"
#include "support/Play.h"
#include "support/TemporaryFolder.h"
#include "ui/login/EntryUI.h"

using namespace stage;
using ui::DelayDownloaderUI;

TEST(DelayDownload, BringsTheScenesOfHighLevels) {
    test::TemporaryFolder folder;
    const std::string pack = folder / "r35.zip";
    files::write(folder / "in/maps/s88.dat", bytesOf("a far land"));
    // zip stores files named .zip without compressing them, so these zeros keep the pack larger
    // than the 512,000 bytes of the first range.
    files::write(folder / "in/maps/s88.zip", Bytes(600'000));
    ASSERT_EQ(std::system(("cd '" + folder.path + "/in' && zip -qr0 ../r35.zip .").c_str()), 0);

    test::Play play;
    files::setFolders(files::appFolder(), folder / "documents");
    auto updates = make<practice::UpdateServer>(play.servers->web);
    game::ServerAddressInfo::current().verCheck2 = updates->web().address("/mVer.do");
    Ref<Record> level = updates->offer(pack);
    level->set("lvl", 35);
    updates->versions->set("res", makeRecord({{"ver", 41}, {"full", makeList({level})}}));

    EXPECT_TRUE(DelayDownloaderUI::hasScene("s1"));
    EXPECT_FALSE(DelayDownloaderUI::hasScene("s88"));

    // A damaged pack is fetched again; closing the window ends that.
    files::write(pack + ".good", files::read(pack));
    Bytes damaged = files::read(pack);
    // So short a text is stored uncompressed, so it can be found in the raw pack. Flipping one bit
    // keeps the size but breaks the entry's checksum.
    damaged[textOf(damaged).find("a far land")] ^= 1;
    files::write(pack, damaged);
    auto times = [&] {
        return std::ranges::count_if(updates->web().heard,
                                     [](const auto& asked) { return asked.path == "/packs/r35.zip"; });
    };
    DelayDownloaderUI::open();
    play.yes();
    // A second question may follow the first, so it is answered only if one is there and the
    // window has not opened yet.
    if (play.yes && !DelayDownloaderUI::inst().isShowing()) play.yes();
    // A pack of a little over 600,000 bytes takes two pieces of 512,000, so a fourth request shows
    // that it is being fetched again.
    ASSERT_TRUE(play.until([&] { return times() > 3; }));
    play.save("delay-download");
    DelayDownloaderUI::inst().hide();
    EXPECT_TRUE(std::ranges::any_of(updates->web().heard, [](auto& asked) { return asked.range == "bytes=0-511999"; }));
    // The first 50 frames let requests under way run out. The count must then stand still for 50
    // more.
    play.frames(50);
    const auto asked = times();
    play.frames(50);
    EXPECT_EQ(times(), asked);
    EXPECT_FALSE(DelayDownloaderUI::hasScene("s88"));

    files::write(pack, files::read(pack + ".good"));
    DelayDownloaderUI::inst().show();
    ASSERT_TRUE(play.until([&] { return !play.said.empty() && !DelayDownloaderUI::inst().isShowing(); }));
    EXPECT_EQ(play.said.back(), "恭喜！下载资源成功。你可以继续探索更丰富的星岚世界了！");
    EXPECT_TRUE(DelayDownloaderUI::hasScene("s88"));
    const std::string data = ui::EntryUI::inst().resourceUpdater().resBasePath();
    EXPECT_EQ(textOf(files::read(data + "/res/maps/s88.dat")), "a far land");
    // The version offered above, 41, is recorded for level 35 once the pack is installed.
    EXPECT_EQ(game::PackInstaller::readFile(data + "/resver.db")["plvl35"].integer(), 41);
}
