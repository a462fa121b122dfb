// The start of the game, alone and inside an installed app.
#include <gtest/gtest.h>

#include <set>

#include "app/Cloudmere.h"
#include "coe/ports/IconPort.h"
#include "coe/ports/TooltipPort.h"
#include "core/GameConfig.h"
#include "core/ThemeSong.h"
#include "core/ports/ChatPort.h"
#include "core/ports/EntryPort.h"
#include "core/ports/MainHandlerPort.h"
#include "core/ports/PlayerPort.h"
#include "core/ports/WorldPort.h"
#include "game/world/DownloadManager.h"
#include "mv/ports/DownloadPort.h"
#include "mv/ports/GuidePort.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/MapPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/ports/NpcPort.h"
#include "mv/ports/PlayPort.h"
#include "mv/ports/SnsPort.h"
#include "partner/Partner.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/Play.h"
#include "tooltip/ports/ItemActionsPort.h"

using namespace stage;

namespace {

// Points the file folders at the built resources and a temporary folder of the test's own. A test
// has to write its config before it makes the game, which reads it from there.
struct Start : testing::Test {
    test::TemporaryFolder documents;
    void SetUp() override { files::setFolders(test::built(), documents.path); }
    void write(const std::string& file, std::string_view text) {
        files::write(documents.path + "/" + file, bytesOf(text));
    }
};

// An installed app, as far as the game asks it.
struct Shell : ModuleRoot {
    // A name it does not know gets an empty value, while the proxy throws, so the game has to get
    // through both kinds of answer.
    Value get(const std::string& name) override {
        if (name == "core") return self_;
        if (name == "useTestDataDir") return true;
        if (name == "shellVersion") return 171;
        if (name == "partnerId") return "uc";
        if (name == "partnerProxy") throw Error("no proxy");
        return {};
    }
    // Asked for "core" the shell hands out itself, so the questions put to the core are answered
    // by get() as well.
    Value self_ = Value(static_cast<ModuleRoot*>(this));
};

}  // namespace

TEST_F(Start, AloneItAnswersItselfAndTakesAnUprightScreenAsWide) {
    test::TestStage test(480, 800);
    write("velmor/config.txt", R"({"RES_URL": "http://127.0.0.1:9/res"})");
    auto game = make<app::Cloudmere>();
    test.stage.add(game);
    // The stage is now 481 wide and 800 high, and the game takes the longer side as its width: 800
    // by 481.
    test.stage.resize(481, 800);
    EXPECT_EQ(game->screenWidth(), 800);
    EXPECT_EQ(game->screenHeight(), 481);
    EXPECT_EQ(core::GameConfig::SHELL_VERSION, 0);
    EXPECT_EQ(partner::Partner::ID, "oramo");
    // The address gains a slash at its end, which the config does not have.
    EXPECT_EQ(game::DownloadManager::inst().resLocation()->baseURL(), "http://127.0.0.1:9/res/");
    EXPECT_TRUE(core::GamePort::inst().mapIsOK("s88"));
}

TEST_F(Start, InsideAnAppItReadsWhatItCan) {
    test::TestStage test;
    // The folder is velmor_test because the shell says true to useTestDataDir. The text is no
    // valid JSON, and the start has to go on without it, leaving the resource address empty.
    write("velmor_test/config.txt", "{broken");
    // The shell goes onto the stage before the game is made, so that it is there to be asked.
    test.stage.add(make<Shell>());
    auto game = make<app::Cloudmere>();
    test.stage.add(game);
    test.stage.resize(960, 640);
    EXPECT_EQ(game->screenWidth(), 0) << "the app starts it";
    game->call("init");
    EXPECT_EQ(core::GameConfig::SHELL_VERSION, 171);
    EXPECT_EQ(core::GameConfig::VELMOR_DIR, "velmor_test");
    EXPECT_EQ(partner::Partner::ID, "vovodez");
    EXPECT_EQ(game::DownloadManager::inst().resLocation()->baseURL(), "");
    // s88 passed in the test above, where a resource address was configured. Without one it is
    // refused, while s1 and the way back to the last scene are still allowed.
    EXPECT_FALSE(core::GamePort::inst().mapIsOK("s88"));
    EXPECT_TRUE(core::GamePort::inst().mapIsOK("s1"));
    EXPECT_TRUE(core::GamePort::inst().mapIsOK("RETURN_LAST_SCENE"));
}

TEST(Ports, AreAllServed) {
    test::Play play;
    // PORT pairs the text of a name with what its served() says, so a failure names the port. They
    // are asked after Play has set up the game. A new port has to be entered here by hand.
    const std::pair<const char*, bool> ports[] = {
#define PORT(name) {#name, name::served()}
        PORT(core::ChatPort),           PORT(core::EntryPort), PORT(core::GamePort), PORT(core::MainHandlerPort),
        PORT(core::PlayerPort),         PORT(core::WorldPort), PORT(coe::IconPort),  PORT(coe::TooltipPort),
        PORT(mv::DownloadPort),         PORT(mv::GuidePort),   PORT(mv::MainPort),   PORT(mv::MapPort),
        PORT(mv::NoticePort),           PORT(mv::NpcPort),     PORT(mv::PlayPort),   PORT(mv::SnsPort),
        PORT(tooltip::ItemActionsPort),
#undef PORT
    };
    for (auto [name, served] : ports) EXPECT_TRUE(served) << name;
}

TEST(WideScreen, BarsSlideInAndTurnBack) {
    test::Play play;
    // Reads the last two children of the game, so it is of use only while the bars are there and
    // on top.
    auto bars = [&] {
        std::vector<double> ys;
        for (int i = play.game->count() - 2; i < play.game->count(); ++i) ys.push_back(play.game->at(i)->y());
        return ys;
    };
    const int children = play.game->count();
    play.game->setWideScreen(true);
    // A second call must not add a second pair of bars.
    play.game->setWideScreen(true);
    ASSERT_EQ(play.game->count(), children + 2);
    play.frames(3);
    // The bars move 15 a frame, from -80 and from 720. Three frames in they stand at -80 + 45 =
    // -35 and 720 - 45 = 675.
    EXPECT_EQ(bars(), (std::vector<double>{-35, 675}));
    play.game->setWideScreen(false);
    play.frames(2);
    // They turn back from where they are, not from the end: -35 - 30 = -65 and 675 + 30 = 705. One
    // more frame puts them outside, and they are removed.
    EXPECT_EQ(bars(), (std::vector<double>{-65, 705}));
    play.frames(1);
    EXPECT_EQ(play.game->count(), children);
    play.game->setWideScreen(true);
    play.frames(8);
    // Eight frames of 15 would be 120, but they stop when they are 80 in.
    EXPECT_EQ(bars(), (std::vector<double>{0, 640}));
}

TEST_F(Start, TheThemeSongRemembersItsSwitch) {
    test::TestStage test;
    auto button = make<Clip>(2);
    button->graphics().fill(0).rect(0, 0, 50, 50);
    test.stage.add(button);
    core::ThemeSong& song = core::ThemeSong::inst();
    song.attachSwitch(button);
    // Frame 1 shows the sound as on and frame 2 as off.
    EXPECT_EQ(button->currentFrame(), 1);
    test.tap(button.get());
    EXPECT_EQ(button->currentFrame(), 2);
    EXPECT_FALSE(song.soundOn());
    // Read through another store object of the same name, so the choice is not kept in the song
    // alone.
    EXPECT_EQ(make<SharedStore>("mistvale2")->data().get("play_theme_song"), Value(0));
    // The song is one object for the whole process; this tap also leaves it switched on for
    // whatever runs next.
    test.tap(button.get());
    EXPECT_TRUE(song.soundOn());
}
