// Updates that are not as usual, without the loader's screens.
#include <gtest/gtest.h>

#include <map>

#include "game/update/ServerAddressInfo.h"
#include "practice/server/UpdateServer.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/TestStage.h"
#include "vl_loader/ResourceUpdater.h"
#include "vl_loader/Update.h"

using namespace stage;

namespace {

struct Updating : testing::Test {
    using Contents = std::map<std::string, std::string>;

    Updating() {
        files::setFolders(folder / "app", folder / "documents");
        files::makeFolder(folder / "app");
        game::ServerAddressInfo::current() = {.verCheck = server->web().address("/mVer.do"),
                                              .verCheck2 = server->web().address("/mVer.do")};
    }
    // A version of the definitions or the library; its pack always has the same name.
    void offer(const std::string& type, int version, const Contents& contents) {
        const std::string from = folder / (type + std::to_string(version)), pack = from + ".zip";
        for (const auto& [path, text] : contents) files::write(from + "/" + path, bytesOf(text));
        ASSERT_EQ(std::system(("cd '" + from + "' && zip -qr0 '" + pack + "' .").c_str()), 0);
        Ref<Record> offered = server->offer(pack, "", type + ".zip");
        offered->set("ver", version);
        server->versions->set(type, type == "lib" ? makeRecord({{"ver", version}, {"full", offered}}) : offered);
    }
    // As a start of the app does it; gives the error.
    std::string update() {
        std::string error;
        bool ended = false;
        auto updater = make<vl_loader::ResourceUpdater>(data, vl_loader::ResourceUpdater::Versions{172, 381}, "");
        updater->listen(vl_loader::ResourceUpdater::VERSION_CHECK_COMPLETE,
                        {updater.get(), "checked", [&](Event&) { ended = !updater->download(); }});
        updater->listen(vl_loader::ResourceUpdater::UPDATE_COMPLETE,
                        {updater.get(), "complete", [&](Event&) { ended = true; }});
        updater->listen(Event::ERROR, {updater.get(), "error", [&](Event& event) {
                                           error = static_cast<ErrorEvent&>(event).text;
                                           ended = true;
                                       }});
        updater->init();
        EXPECT_FALSE(updater->interrupted());
        updater->checkVersion();
        EXPECT_TRUE(test.until([&] { return ended; }, 60000));
        updater->cancel();
        return error;
    }
    std::string installed(const std::string& path) const {
        return std::string(textOf(files::read(data + "/res/" + path)));
    }
    int recorded(const char* kind) const { return game::PackInstaller::readVersions(data)->integer(kind); }
    // What the maker's signer gives for a module of the tests.
    Contents program(const std::string& module) {
        const std::string code = folder / "code";
        files::write(code, files::read(test::built() + "/modules/" + module + ".so"));
        test::sign(code);
        return {{"lib/Cloudmere", std::string(textOf(files::read(code)))},
                {"lib/Cloudmere.sig", std::string(textOf(files::read(code + ".sig")))},
                {"lib/login.art", module}};
    }

    test::TestStage test;
    test::TemporaryFolder folder;
    const std::string data = folder / "documents/velmor";
    Ref<practice::UpdateServer> server = make<practice::UpdateServer>(make<practice::WebServer>());
};

constexpr size_t kept = 5'500'000;  // packs of this size stay in the data folder

}  // namespace

TEST_F(Updating, ANewPackMayHaveTheOldName) {
    offer("def", 1, {{"data/defs.o", "old"}, {"data/much", std::string(kept, 'a')}});
    EXPECT_EQ(update(), "");
    EXPECT_TRUE(files::exists(data + "/def.zip"));
    offer("def", 2, {{"data/defs.o", "new"}, {"data/much", std::string(kept, 'b')}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("data/defs.o"), "new");
    EXPECT_EQ(recorded("def_ver"), 2);

    // What has arrived of one version is no beginning of the next.
    offer("def", 3, {{"data/defs.o", "newer"}, {"data/much", std::string(kept, 'c')}});
    server->web().fileRate = 2e6;
    auto begun = make<vl_loader::ResourceUpdater>(data, vl_loader::ResourceUpdater::Versions{172, 381}, "");
    begun->listen(vl_loader::ResourceUpdater::VERSION_CHECK_COMPLETE,
                  {begun.get(), "checked", [&](Event&) { begun->download(); }});
    begun->init();
    begun->checkVersion();
    ASSERT_TRUE(test.until([&] { return files::size(data + "/def.zip.tmp") > 0; }, 60000));
    begun->cancel();
    server->web().fileRate = 0;
    offer("def", 4, {{"data/defs.o", "newest"}, {"data/much", std::string(kept, 'd')}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("data/defs.o"), "newest");
    EXPECT_EQ(installed("data/much"), std::string(kept, 'd'));
}

TEST_F(Updating, FilesAndFoldersMayChangePlaces) {
    offer("def", 1, {{"data/defs.o", "1"}, {"data/a", "file"}, {"data/b/c/d", "below"}});
    EXPECT_EQ(update(), "");
    offer("def", 2, {{"data/defs.o", "2"}, {"data/a/e", "below"}, {"data/b", "file"}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("data/a/e"), "below");
    EXPECT_EQ(installed("data/b"), "file");
    EXPECT_EQ(recorded("def_ver"), 2);
    EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));
}

TEST_F(Updating, AGameOfOthersReplacesNothing) {
    const Contents good = program("game1");
    offer("lib", 1, good);
    EXPECT_EQ(update(), "");

    Contents swapped = program("game2");
    swapped["lib/Cloudmere.sig"] = good.at("lib/Cloudmere.sig");
    offer("lib", 2, swapped);
    EXPECT_NE(update().find("not signed"), std::string::npos);
    EXPECT_EQ(installed("lib/Cloudmere"), good.at("lib/Cloudmere"));
    EXPECT_EQ(installed("lib/login.art"), "game1");
    EXPECT_EQ(recorded("lib_ver"), 1);
    EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));

    offer("lib", 2, program("game2"));
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("lib/login.art"), "game2");
}

TEST_F(Updating, ALostLibraryComesBack) {
    offer("lib", 1, program("game1"));
    EXPECT_EQ(update(), "");
    files::remove(data + "/res/lib/login.art");
    server->web().faults["/packs/lib.zip"] = practice::Fault::refuse;
    EXPECT_NE(update(), "");
    EXPECT_EQ(recorded("lib_ver"), 0);
    server->web().faults.clear();
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("lib/login.art"), "game1");
    EXPECT_EQ(recorded("lib_ver"), 1);
}

// Its first library lies in the app, and later ones bring what has changed.
TEST_F(Updating, AnAppThatCarriesItsLibraryFetchesOnlyWhatIsNew) {
    files::write(folder / "app/resver.db", bytesOf(R"({"lib_ver":1})"));
    files::write(folder / "app/res/lib/login.art", bytesOf("of the app"));
    Contents changed = program("game2");
    changed.erase("lib/login.art");
    offer("lib", 2, changed);
    EXPECT_EQ(update(), "");
    EXPECT_EQ(recorded("lib_ver"), 2);
    server->web().faults["/packs/lib.zip"] = practice::Fault::refuse;
    EXPECT_EQ(update(), "");
    EXPECT_EQ(recorded("lib_ver"), 2);
}

TEST_F(Updating, AnAppComesAlsoWhereNothingCanBeRecorded) {
    files::makeFolder(data + "/resver.db/taken");
    offer("app", 200, {{"app", "new"}});
    EXPECT_EQ(update(), "");
    EXPECT_TRUE(files::exists(data + "/app.zip"));
}
