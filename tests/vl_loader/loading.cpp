// The installed app as a player has it, with the practice update server.
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>

#include "game/json/JSONrev.h"
#include "game/update/PackInstaller.h"
#include "game/update/ServerAddressInfo.h"
#include "practice/server/UpdateServer.h"
#include "stage/device/Device.h"
#include "stage/files/Files.h"
#include "stage/files/FolderLock.h"
#include "stage/text/TextField.h"
#include "support/Folders.h"
#include "support/TestStage.h"
#include "vl_loader/FlashScreen.h"
#include "vl_loader/MobileLoader.h"
#include "vl_loader/Update.h"

using namespace stage;

namespace {

// Stands in for the device: leaving the app is only counted and an intent only kept, so the test
// process goes on and can look at both. It is a desktop on wifi until a test sets phone or
// network, which is done before start.
struct Phone : Device {
    std::string systemName() override { return phone ? "Android 4" : "Linux 6"; }
    std::string runtimeType() override { return phone ? "Mobile" : "Desktop"; }
    std::string appId() override { return id; }
    std::vector<NetworkInterface> networkInterfaces() override { return {{network, true}}; }
    void exit(int) override { ++exits; }
    void keepAwake(bool) override {}
    void openIntent(const std::string& address) override { intent = address; }
    bool phone = false;
    std::string id = "com.oramo.velmor", network = "wifi", intent;
    int exits = 0;
};

// A text that the player sees, anywhere.
TextField* shown(const Container& parent, const std::string& part) {
    // Goes from the topmost child down, so of two matching texts the one in front is found. An
    // invisible child is skipped with everything inside it.
    for (int i = parent.count() - 1; i >= 0; --i) {
        DisplayObject* child = parent.at(i);
        if (!child->visible()) continue;
        auto* text = dynamic_cast<TextField*>(child);
        if (text && text->text().find(part) != std::string::npos) return text;
        auto* container = dynamic_cast<Container*>(child);
        if (TextField* found = container ? shown(*container, part) : nullptr) return found;
    }
    return nullptr;
}

// Finds a visible object by its name in the same order as shown; a container is compared itself
// before its children are.
DisplayObject* control(const Container& parent, const std::string& name) {
    for (int i = parent.count() - 1; i >= 0; --i) {
        DisplayObject* child = parent.at(i);
        if (child->visible() && child->name() == name) return child;
        auto* container = dynamic_cast<Container*>(child);
        if (DisplayObject* found = container && child->visible() ? control(*container, name) : nullptr) return found;
    }
    return nullptr;
}

struct Loading : testing::Test {
    explicit Loading(int width = 1280, int height = 720, const std::string& art = "ui_loader") : test(width, height) {
        // The device and the folders are set before any test makes a loader.
        Device::use(device);
        files::setFolders(update.folder / "app", update.folder / "documents");
        // Whichever art is chosen, it is stored under the one name ui_loader.art.
        files::write(update.folder / "app/res/lib/ui_loader.art", files::read(test::built() + "/lib/" + art + ".art"));
        files::write(update.folder / "app/icons/oramo.png", files::read(test::source() + "/art/icons/oramo.png"));
        // Offers no packs by itself; each test adds those it wants to this record.
        server->versions = makeRecord({{"code", 0}});
    }
    // Replaces the whole address record after the shell is on the stage. A test that needs other
    // servers has to change the record after this call, or its change is lost.
    void start() {
        shell = make<vl_loader::VelmorLoader>();
        test.stage.add(shell);
        // The core has chosen its servers, but not asked them yet.
        game::ServerAddressInfo::current() = {.verCheck = server->web().address("/mVer.do"),
                                              .verCheck2 = server->web().address("/mVer.do"),
                                              .verReg = server->web().address("/mReg.do")};
    }
    void goOffline() {
        server->web().on("/mVer.do", [](const auto&) { return practice::WebServer::Reply{"", 503}; });
    }
    // The splash covers everything at first.
    bool sees(const std::string& text) {
        // The text counts only once the topmost object on the stage is no longer the splash, even
        // if it is already there underneath.
        auto seen = [&] {
            auto* top = test.stage.at(test.stage.count() - 1);
            return !dynamic_cast<vl_loader::FlashScreen*>(top) && shown(test.stage, text);
        };
        return test.until(seen, 60000);
    }
    void press(const std::string& name) {
        DisplayObject* found = control(test.stage, name);
        // A failed ASSERT leaves only this function, so the test itself goes on after a missing
        // button.
        ASSERT_TRUE(found) << name;
        test.tap(found);
    }
    // The version of the game that runs; 0 without one.
    int playing() {
        // The shell is a module root too, so it must be told apart from the game. The version is
        // the one the running code reports, not the one in resver.db.
        auto* root = dynamic_cast<ModuleRoot*>(test.stage.at(test.stage.count() - 1));
        return root && root != shell.get() ? root->get("version").integer() : 0;
    }
    bool plays() {
        return test.until([this] { return playing() != 0; }, 60000);
    }
    // The version given here goes only into the offer; the files are those of version 2 whatever
    // the number. Tests use this to offer, say, lib as 13 or as 1 and still recognise the new
    // files.
    Ref<Record> pack(const std::string& name, int version) {
        Ref<Record> offered = server->offer(update.pack(name), "新的故事");
        offered->set("ver", version);
        return offered;
    }

    test::TestStage test;
    test::Update update;
    Ref<Phone> device = make<Phone>();
    Ref<practice::UpdateServer> server = make<practice::UpdateServer>(make<practice::WebServer>());
    Ref<vl_loader::VelmorLoader> shell;
};

}  // namespace

TEST_F(Loading, AFirstStartFetchesTheGame) {
    Ref<Record> level = pack("res0", 2);
    level->set("lvl", 0);
    server->versions->set("lib", makeRecord({{"ver", 2}, {"full", pack("lib", 2)}}));
    server->versions->set("def", pack("def", 2));
    server->versions->set("res", makeRecord({{"ver", 2}, {"full", makeList({level})}}));
    start();
    // The condition is never met, so this just lets the stage run for a while with the splash on
    // it.
    test.until([] { return false; }, 1000);
    test.save("loader-splash");
    ASSERT_TRUE(sees("更新内容("));
    EXPECT_TRUE(shown(test.stage, "新的故事"));
    test.save("loader-question");
    EXPECT_EQ(playing(), 0);
    // Slowed before the download begins, so that the progress can be caught. The text below
    // matches a 4 as well as 40 to 49.
    server->web().fileRate = 8e6;
    press("btnOK");
    ASSERT_TRUE(sees("KB, 进度:4"));
    test.save("loader-download");
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 2);
    EXPECT_EQ(update.installed("res0"), 2);

    // One start sends exactly one report.
    ASSERT_EQ(server->reports.size(), 1u);
    const Value report = game::JSONrev::decode(server->reports[0]);
    EXPECT_EQ(report["game_ver"].integer(), 381);
    EXPECT_EQ(report["client_id"].str().size(), 10u);
    EXPECT_TRUE(report["user_id"].isNothing());
    EXPECT_EQ(report["client"]["device"].str(), "Linux 6");

    // The entry screens let the shell go.
    shell->call("dispose");
    EXPECT_FALSE(shell->stage());
}

TEST_F(Loading, WithoutAServerPlaysWhatIsThere) {
    update.installOld();
    goOffline();
    start();
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 1);
}

// Killed while it unpacked the new version, and now in a tunnel.
TEST_F(Loading, FinishesWhatWasCutShort) {
    update.installOld();
    // The state after a kill in the middle of unpacking: the pack is still there, the program is
    // half written, and unpacking.db names the pack and the versions to record when it is done.
    // With the server offline, version 2 can only come from this pack.
    files::write(update.data() + "/lib_v2.zip", files::read(update.pack("lib")));
    files::write(update.data() + "/res/lib/Cloudmere", bytesOf("half a program"));
    files::write(update.data() + "/unpacking.db",
                 bytesOf(R"({"packs":["lib_v2.zip"],"versions":{"lib_ver":2,"def_ver":1,"plvl0":1,"plvl35":0}})"));
    goOffline();
    start();
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 2);
    // Both the note and the pack must be gone once the work is finished.
    EXPECT_EQ(files::list(update.data()), (std::vector<std::string>{"res", "resver.db"}));
}

TEST_F(Loading, ASilentServerIsAskedOverTcp) {
    update.installOld();
    server->versions->set("def", pack("def", 2));
    // The web server accepts the question but leaves it without an answer, so the offer of def can
    // only arrive over TCP.
    server->web().faults["/mVer.do"] = practice::Fault::stall;
    start();
    // Set after start, which replaces the whole address record.
    game::ServerAddressInfo::current().verCheckTcpHost = "127.0.0.1";
    game::ServerAddressInfo::current().verCheckTcpPort = server->tcpPort();
    ASSERT_TRUE(plays());
    EXPECT_EQ(update.installed("def"), 2);
}

TEST_F(Loading, WithoutServerAndGameItCanOnlyEnd) {
    goOffline();
    start();
    ASSERT_TRUE(sees("无法连接版本服务器，请检查网络连接，错误信息："));
    test.save("loader-offline");
    shell->call("dispose");
    EXPECT_TRUE(shell->stage());  // the box stays
    press("btnOK");
    EXPECT_EQ(device->exits, 1);
}

// Level 35 waits for the game to ask, and the question names only what is fetched now.
TEST_F(Loading, HighLevelsWait) {
    update.installOld();
    // The record claims higher numbers than the files have, which are still those of version 1. So
    // installed and playing tell what was really fetched.
    files::write(update.data() + "/resver.db", bytesOf(R"({"lib_ver":12,"def_ver":5,"plvl0":40,"plvl35":0})"));
    Ref<Record> library = pack("lib", 13), level = pack("res0", 2);
    // 716,800 bytes plus the 100,000 bytes of noise in def make just under 800 KB, hence the 7 in
    // the question. The res0 pack of over 6 MB would change the sum if level 35 were counted.
    library->set("size", 700 * 1024);
    level->set("lvl", 35);
    server->versions->set("lib", makeRecord({{"ver", 13}, {"full", library}}));
    server->versions->set("def", pack("def", 6));
    // The pack is for level 35, while the entry for level 0 brings no file. In the end plvl0 is 41
    // without a download, and plvl35 stays 0.
    server->versions->set(
        "res", makeRecord({{"ver", 41}, {"full", makeList({level})}, {"add", makeList({makeRecord({{"lvl", 0}})})}}));
    device->phone = true;
    device->network = "mobile";
    start();
    ASSERT_TRUE(sees("更新内容(7"));

    // The back key asks another question in between.
    test.key(key::back);
    EXPECT_TRUE(shown(test.stage, "确定退出游戏？"));
    press("btnCancel");
    ASSERT_TRUE(shown(test.stage, "更新内容(7"));
    // Although the network is mobile, no further question is answered here, unlike in
    // CancelKeepsTheOldGame with its much larger pack.
    press("btnOK");
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 2);
    EXPECT_EQ(update.installed("res0"), 1);
    const Value record = game::PackInstaller::readFile(update.data() + "/resver.db");
    EXPECT_EQ(record["lib_ver"].integer(), 13);
    EXPECT_EQ(record["plvl0"].integer(), 41);
    EXPECT_EQ(record["plvl35"].integer(), 0);
}

TEST_F(Loading, CancelKeepsTheOldGame) {
    update.installOld();
    Ref<Record> level = pack("res0", 2);
    level->set("lvl", 0);
    server->versions->set("res", makeRecord({{"ver", 2}, {"add", makeList({level})}}));
    device->phone = true;
    device->network = "mobile";
    start();
    ASSERT_TRUE(sees("更新内容("));
    // Agreeing to the update is not enough on a mobile network: a second question about the
    // traffic follows. Cancelling that one must start the installed game.
    press("btnOK");
    ASSERT_TRUE(shown(test.stage, "3G流量"));
    press("btnCancel");
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 1);
}

TEST_F(Loading, ABrokenGameIsFetchedAnew) {
    update.installOld();
    // Signed, but it does not start; and its pack still lies there.
    const std::string code = update.data() + "/res/lib/Cloudmere";
    // The module is signed anew, so the signature fits and the failure comes from starting it.
    files::write(code, files::read(test::built() + "/modules/game3.so"));
    test::sign(code);
    // These bytes are no zip, so the test passes only if the pack is fetched again rather than
    // reused.
    files::write(update.data() + "/lib_v2.zip", bytesOf("what was fetched then"));
    // The offered version equals the installed one, so the numbers alone give no reason to fetch.
    // The zip holds version 2, and playing shows that the code came from it.
    server->versions->set("lib", makeRecord({{"ver", 1}, {"full", pack("lib", 1)}}));
    start();
    ASSERT_TRUE(test.until([this] { return shown(test.stage, "正在载入游戏"); }, 60000));
    // Opens the question about leaving during the load, to see that the message about the failure
    // replaces it.
    test.key(key::back);
    ASSERT_TRUE(shown(test.stage, "确定退出游戏？"));
    ASSERT_TRUE(sees("载入游戏失败，游戏程序文件可能已经损坏"));
    EXPECT_FALSE(shown(test.stage, "确定退出游戏？"));
    EXPECT_EQ(playing(), 0);
    test.save("loader-failed");
    press("btnOK");
    // The loader may ask first or go straight on to the game, so OK is pressed only if there is no
    // game yet.
    if (test.until([&] { return shown(test.stage, "更新内容(") || playing(); }, 30000) && !playing()) press("btnOK");
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 2);
}

TEST_F(Loading, CodeOfOthersDoesNotRun) {
    update.installOld();
    const std::string code = update.data() + "/res/lib/Cloudmere";
    // Only the program is exchanged; the .sig beside it still belongs to version 1 and does not
    // fit the new bytes.
    files::write(code, files::read(test::built() + "/modules/game2.so"));  // with the signature of the first
    files::write(update.data() + "/lib_v2.zip", bytesOf("where it came from"));
    server->versions->set("lib", makeRecord({{"ver", 1}, {"full", pack("lib", 1)}}));
    start();
    auto& servers = game::ServerAddressInfo::current();
    // Nothing is offered at this address, so the program cannot be replaced. The loader has to
    // report the server and must not fall back on the code that is there.
    servers.verCheck = servers.verCheck2 = server->web().address("/nowhere");
    EXPECT_TRUE(sees("无法连接版本服务器"));
    EXPECT_EQ(playing(), 0);

    // The next start has a server, and fetches the pack although it is there.
    shell->get("core").as<ModuleRoot>()->dispose();
    // The old shell has to leave the stage before start puts a new one in its place; start also
    // sets the working addresses again.
    test.stage.remove(shell.get());
    start();
    if (test.until([&] { return shown(test.stage, "更新内容(") || playing(); }, 30000) && !playing()) press("btnOK");
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 2);
}

TEST_F(Loading, ASecondAppWaitsForTheFirst) {
    update.installOld();
    // A folder as another app would have it while unpacking. The second app must leave it alone as
    // long as the lock is held.
    const std::string unpacked = update.data() + "/.unpacked-1/file";
    files::write(unpacked, bytesOf("of the first"));
    auto first = files::FolderLock::take(update.data());
    start();
    ASSERT_TRUE(sees("另一个星岚正在更新"));
    test.save("loader-second");
    EXPECT_FALSE(test.until([this] { return playing() != 0; }, 5000));
    EXPECT_TRUE(files::exists(unpacked));
    // Dropping the last reference releases the lock, and the waiting loader has to go on without
    // any input.
    first = nullptr;
    ASSERT_TRUE(plays());
    EXPECT_TRUE(files::FolderLock::take(update.data()));  // while it plays others may update
}

TEST_F(Loading, AFullDiskIsNoFaultOfTheNetwork) {
    update.installOld();
    server->versions->set("def", pack("def", 2));
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error, which the loader can report.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Files may grow to 20,000 bytes, far less than the def pack with its 100,000 bytes of noise.
    // Only the soft limit is lowered, because a lowered hard limit could not be raised again
    // without privileges.
    const rlimit full{20'000, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    start();
    const bool told = sees("下载资源出错，请检查存储空间，错误信息：");
    // Restored before the result is checked, so that nothing after this point runs into the limit.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(told);
}

TEST_F(Loading, ANewCoreTakesOverOnce) {
    update.installOld();
    const std::string folder = update.folder / "core", core = folder + "/lib/VelmorLoader";
    files::write(core, files::read(test::built() + "/modules/VelmorLoader.so"));
    test::sign(core);
    ASSERT_EQ(std::system(("cd '" + folder + "' && zip -qr1 core.zip lib").c_str()), 0);
    Ref<Record> offered = server->offer(folder + "/core.zip");
    // The two numbers differ on purpose. If the loader went by the module's 381, the offered 382
    // would still look new after the change; fetchedCore keeps the number of the offer instead.
    offered->set("ver", 382);  // but the module says 381
    server->versions->set("game", offered);
    start();
    ASSERT_TRUE(test.until([&] { return files::exists(update.data() + "/res/lib/VelmorLoader"); }, 60000));
    const Value before = shell->get("core");
    // The module has servers of its own; it is told where they are by nobody, and so plays what is there.
    ASSERT_TRUE(plays());
    EXPECT_EQ(playing(), 1);
    EXPECT_FALSE(shell->get("core") == before);
    EXPECT_EQ(shell->get("fetchedCore").integer(), 382);
    // The old core must have been taken out of the shell when the new one came in.
    EXPECT_EQ(shell->count(), 1);
}

TEST_F(Loading, APhoneInstallsSignedAppsOnly) {
    update.installOld();
    device->phone = true;
    // The plus sign checks the escaping: it has to appear as %2B in the intent.
    const std::string package = update.folder / "velmor+2.apk";
    files::write(package, bytesOf("a new app"));
    test::sign(package);
    Ref<Record> offered = server->offer(package);
    // The signature is served as a file of its own beside the package.
    server->serve(package + ".sig");
    offered->set("ver", 200);
    // The query belongs to the address only; the file name in the intent has to end in .apk
    // without it.
    offered->set("url", offered->str("url") + "?key=7");
    server->versions->set("app", offered);
    start();
    ASSERT_TRUE(sees("安装完毕后请重新启动游戏"));
    ASSERT_TRUE(test.until([&] { return !device->intent.empty(); }));
    EXPECT_TRUE(device->intent.starts_with("intent:///")) << device->intent;
    EXPECT_NE(device->intent.find("/velmor/velmor%2B2.apk#Intent;scheme=file;"), std::string::npos) << device->intent;
}

TEST_F(Loading, AnUnsignedAppIsDeleted) {
    update.installOld();
    device->phone = true;
    const std::string package = update.folder / "velmor.apk";
    files::write(package, bytesOf("somebody else's app"));
    // Has the shape of a signature file but was not made by the signer for this package. The
    // package must be deleted and no intent opened.
    files::write(package + ".sig", bytesOf(std::string(64, 'x')));
    Ref<Record> offered = server->offer(package);
    server->serve(package + ".sig");
    offered->set("ver", 200);
    server->versions->set("app", offered);
    start();
    ASSERT_TRUE(sees("下载资源出错"));
    EXPECT_EQ(device->intent, "");
    EXPECT_FALSE(files::exists(update.data() + "/velmor.apk"));
}

TEST_F(Loading, UnpacksWhatCameWithTheApp) {
    const std::string app = update.folder / "app";
    // The numbers in the file names match those in the app's resver.db below: 12, 5 and 40. The
    // packs themselves hold the files of version 2.
    for (const auto& [name, file] : {std::pair("lib", "vl_lib_v12"), {"def", "vl_def_v5"}, {"res0", "vl_res_p0_v40"}})
        files::write(app + "/" + file + ".zip", files::read(update.pack(name)));
    files::write(app + "/resver.db", bytesOf(R"({"lib_ver":12,"def_ver":5,"plvl0":40,"plvl35":33})"));
    start();
    ASSERT_TRUE(sees("正在为第一次运行解压资源"));
    // During unpacking the player's own record must still say 0 for lib; 12 may appear only when
    // the files are in place.
    EXPECT_EQ(game::PackInstaller::readFile(update.data() + "/resver.db")["lib_ver"].integer(), 0);
    EXPECT_EQ(server->web().heard.back()["p"], "2");
    ASSERT_TRUE(plays());
    EXPECT_EQ(game::PackInstaller::readFile(update.data() + "/resver.db")["lib_ver"].integer(), 12);
    EXPECT_EQ(update.installed("res0"), 2);
}

namespace {
struct Class {
    int width, height;
    const char* art;
};
// Passes the size and the art on to Loading, so both are settled before the loader is made.
struct Screens : Loading, testing::WithParamInterface<Class> {
    Screens() : Loading(GetParam().width, GetParam().height, GetParam().art) {}
};
}  // namespace

// What a long download looks like, in each class of screens and with the older art.
TEST_P(Screens, TellStoriesInLongDownloads) {
    update.installOld();
    Ref<Record> library = pack("lib", 2);
    // The announced size is much larger than the real pack: 12,000,000 / 1,048,576 is 11.44, as in
    // the question.
    library->set("size", 12'000'000);
    server->versions->set("lib", makeRecord({{"ver", 2}, {"add", library}}));
    // So slow that the download is still going on after the 480 frames below.
    server->web().fileRate = 5000;
    start();
    ASSERT_TRUE(sees("更新内容(11.44M)"));
    const std::string name = std::string(GetParam().art) + "-" + std::to_string(GetParam().width);
    test.save(name + "-question");
    press("btnOK");
    test.frames(480);
    test.save(name + "-stories");
    // The small screen with the older art is the one combination without stories; the download
    // text has to be there in all of them.
    const bool small = GetParam().width == 480 && GetParam().art == std::string("ui_loader_v1");
    EXPECT_EQ(shown(test.stage, "星岚大陆") != nullptr, !small);
    EXPECT_TRUE(shown(test.stage, "下载资源更新"));
}

// The older art is tried only at the largest and the smallest size.
INSTANTIATE_TEST_SUITE_P(All, Screens,
                         testing::Values(Class{1280, 720, "ui_loader"}, Class{960, 640, "ui_loader"},
                                         Class{800, 480, "ui_loader"}, Class{480, 320, "ui_loader"},
                                         Class{1280, 720, "ui_loader_v1"}, Class{480, 320, "ui_loader_v1"}));
