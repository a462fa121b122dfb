// Updates that are not as usual, without the loader's screens.
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>
#include <map>

#include "game/update/ServerAddressInfo.h"
#include "game/update/UpdatePlan.h"
#include "practice/server/UpdateServer.h"
#include "stage/files/Files.h"
#include "support/Folders.h"
#include "support/TestStage.h"
#include "vl_loader/ResourceUpdater.h"
#include "vl_loader/Update.h"

using namespace stage;

namespace {

// Runs whole updates against a practice server. offer() packs files and announces them there,
// update() goes through a start of the app, and installed() and recorded() read what is then in
// the data folder. Each test has its own folders, while the calls of update() in one test share
// them, as starts one after another do. The members are made before the body of the constructor,
// which needs the folder and the server.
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
        // -0 stores without compression, so a pack is at least as large as its contents, which the
        // tests with `kept` count on. zip adds to an archive that is already there: whoever offers
        // a version again and wants nothing of the old pack removes it first.
        ASSERT_EQ(std::system(("cd '" + from + "' && zip -qr0 '" + pack + "' .").c_str()), 0);
        // def1.zip and def2.zip are both served as def.zip, so only the version and the contents
        // tell them apart.
        Ref<Record> offered = server->offer(pack, "", type + ".zip");
        offered->set("ver", version);
        server->versions->set(type, type == "lib" ? makeRecord({{"ver", version}, {"full", offered}}) : offered);
    }
    // As a start of the app does it; gives the error.
    std::string update() {
        std::string error;
        bool ended = false;
        auto updater = make<vl_loader::ResourceUpdater>(data, vl_loader::ResourceUpdater::Versions{172, 381}, "");
        // If download() gives false, the wait ends here; otherwise the complete or the error event
        // ends it.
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
        // The listeners refer to variables of this function, so the updater is cancelled before
        // these go.
        updater->cancel();
        return error;
    }
    // No larger file can be written, as on a full disk.
    std::string updateWithFilesUpTo(rlim_t size) {
        // Unless the signal is ignored, the first write beyond the limit ends the whole test
        // program instead of failing.
        std::signal(SIGXFSZ, SIG_IGN);
        rlimit before;
        getrlimit(RLIMIT_FSIZE, &before);
        // Only the soft limit goes down. The hard one stays, or the old limit could not be put
        // back without special rights. It holds for each file by itself, so small ones such as the
        // records can still be written.
        const rlimit full{size, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
        std::string error = update();
        setrlimit(RLIMIT_FSIZE, &before);
        return error;
    }
    std::string installed(const std::string& path) const {
        return std::string(textOf(files::read(data + "/res/" + path)));
    }
    // Reads the record from the disk anew, not from an updater; the tests expect 0 where no
    // version counts as installed.
    int recorded(const char* kind) const { return game::PackInstaller::readVersions(data)->integer(kind); }
    // What the maker's signer gives for a module of the tests.
    Contents program(const std::string& module) {
        // Each call writes over the same file and signs it again. What is returned holds its own
        // copies, so an earlier program stays as it was.
        const std::string code = folder / "code";
        files::write(code, files::read(test::built() + "/modules/" + module + ".so"));
        test::sign(code);
        return {{"lib/Cloudmere", std::string(textOf(files::read(code)))},
                {"lib/Cloudmere.sig", std::string(textOf(files::read(code + ".sig")))},
                {"lib/login.art", module}};
    }

    test::TestStage test;
    test::TemporaryFolder folder;
    // Built from `folder`, so it must be declared after it.
    const std::string data = folder / "documents/velmor";
    Ref<practice::UpdateServer> server = make<practice::UpdateServer>(make<practice::WebServer>());
};

constexpr size_t kept = 5'500'000;  // packs of this size stay in the data folder

}  // namespace

TEST_F(Updating, ANewPackMayHaveTheOldName) {
    offer("def", 1, {{"data/defs.o", "old"}, {"data/much", std::string(kept, 'a')}});
    EXPECT_EQ(update(), "");
    EXPECT_TRUE(files::exists(data + "/def.zip"));
    // The pack of version 1 is still there as def.zip, so the name alone must not make the updater
    // take it for the new one.
    offer("def", 2, {{"data/defs.o", "new"}, {"data/much", std::string(kept, 'b')}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("data/defs.o"), "new");
    EXPECT_EQ(recorded("def_ver"), 2);

    // What has arrived of one version is no beginning of the next.
    offer("def", 3, {{"data/defs.o", "newer"}, {"data/much", std::string(kept, 'c')}});
    // Slowed down so that the wait below can catch the pack while only a part of it has arrived.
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
    // A single 'c' in here would show that the part of version 3 was continued with version 4.
    EXPECT_EQ(installed("data/much"), std::string(kept, 'd'));
}

TEST_F(Updating, FilesAndFoldersMayChangePlaces) {
    offer("def", 1, {{"data/defs.o", "1"}, {"data/a", "file"}, {"data/b/c/d", "below"}});
    EXPECT_EQ(update(), "");
    // The file `a` has to give way to a folder, and the folder `b`, with all that lies below it,
    // to a file.
    offer("def", 2, {{"data/defs.o", "2"}, {"data/a/e", "below"}, {"data/b", "file"}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("data/a/e"), "below");
    EXPECT_EQ(installed("data/b"), "file");
    EXPECT_EQ(recorded("def_ver"), 2);
    // The whole list is compared, so a pack or a .tmp file left behind fails the test too.
    EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));
}

// Its checksums are right, but nobody can unpack it; until its maker mends it, in the same place.
TEST_F(Updating, AWronglyMadePackIsLetGo) {
    const std::string pack = folder / "def1.zip";
    files::write(folder / "outside", bytesOf("x"));
    files::write(folder / "more/data/defs.o/file", bytesOf("x"));
    // Each command runs in def1 and spoils the pack in its own way: a path that leads out of the
    // folder, data/defs.o as a file and as a folder at once, and a name of 300 digits, longer than
    // the 255 bytes that usual file systems allow.
    for (const std::string& wrong : {"zip -q '" + pack + "' ../outside", "cd ../more && zip -qr '" + pack + "' data",
                                     "printf '@ data/defs.o\n@=data/%0300d\n' 0 | zipnote -w '" + pack + "'"}) {
        SCOPED_TRACE(wrong);
        // Every round starts like a first installation; otherwise version 1 would already be
        // recorded after the first.
        files::remove(data);
        files::remove(pack);
        offer("def", 1, {{"data/defs.o", "good"}});
        ASSERT_EQ(std::system(("cd '" + (folder / "def1") + "' && " + wrong).c_str()), 0);
        EXPECT_NE(update(), "");
        EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));
        EXPECT_EQ(recorded("def_ver"), 0);

        // zip would keep the wrong entries and only add the good file to them.
        files::remove(pack);
        offer("def", 1, {{"data/defs.o", "good"}});
        EXPECT_EQ(update(), "");
        EXPECT_EQ(installed("data/defs.o"), "good");
    }
}

TEST_F(Updating, AFullDiskKeepsThePack) {
    // A tenth as large in the pack, and too large for memory.
    std::string much;
    // The product wraps at 32 bits, 2654435761 being followed by 1013904226, so the digits hardly
    // repeat within a part. Of its five copies four shrink to almost nothing and the first to less
    // than half, which makes about a tenth in all.
    for (uint32_t i = 0; much.size() < 135'000'000;) {
        std::string part;
        while (part.size() < 3000) part += std::to_string(++i * 2654435761u);
        for (int times = 0; times < 5; ++times) much += part;
    }
    offer("def", 1, {{"data/defs.o", much}});
    // Replaces the stored entry by a compressed one. Stored, the pack itself would be over the
    // limit, and the test would never come to the unpacking.
    ASSERT_EQ(std::system(("cd '" + (folder / "def1") + "' && zip -qr1 ../def1.zip .").c_str()), 0);
    // The limit lies between the two: the pack of some 13 MB can be written, the file of 135 MB
    // cannot.
    EXPECT_NE(updateWithFilesUpTo(40'000'000), "");
    // With the server refusing the pack, the update can only succeed from the one kept on the
    // disk.
    server->web().faults["/packs/def.zip"] = practice::Fault::refuse;
    EXPECT_EQ(update(), "");
    EXPECT_EQ(recorded("def_ver"), 1);
}

// It would wait for room for ever, and the player with it.
TEST_F(Updating, APackThatFillsAnyDiskIsLetGo) {
    const std::string pack = folder / "def1.zip";
    offer("def", 1, {{"data/defs.o", std::string(51'000'000, 'a')}});
    ASSERT_EQ(std::system(("cd '" + (folder / "def1") + "' && zip -qr9 ../def1.zip .").c_str()), 0);
    Bytes bytes = files::read(pack);
    // The last entry of the central directory is the file, as its folder comes before it. The four
    // bytes at offset 24 hold the unpacked size.
    const size_t size = textOf(bytes).rfind("PK\1\2") + 24;
    std::fill_n(&bytes[size], 4, 0);  // its directory says that the file becomes nothing
    files::write(pack, bytes);
    // 51 MB of one letter pack into about 50 kB, which fits under the limit, while the unpacked
    // file does not.
    EXPECT_NE(updateWithFilesUpTo(100'000), "");
    EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));

    files::remove(pack);
    offer("def", 1, {{"data/defs.o", "mended"}});
    EXPECT_EQ(update(), "");
    EXPECT_EQ(files::size(data + "/res/data/defs.o"), 6);
}

TEST_F(Updating, AGameOfOthersReplacesNothing) {
    const Contents good = program("game1");
    offer("lib", 1, good);
    EXPECT_EQ(update(), "");

    Contents swapped = program("game2");
    // A genuine signature, but of another program.
    swapped["lib/Cloudmere.sig"] = good.at("lib/Cloudmere.sig");
    offer("lib", 2, swapped);
    EXPECT_NE(update().find("not signed"), std::string::npos);
    EXPECT_EQ(installed("lib/Cloudmere"), good.at("lib/Cloudmere"));
    // login.art has no signature of its own, yet it stays as well: a pack is taken whole or not at
    // all.
    EXPECT_EQ(installed("lib/login.art"), "game1");
    EXPECT_EQ(recorded("lib_ver"), 1);
    EXPECT_EQ(files::list(data), (std::vector<std::string>{"packs.db", "res", "resver.db"}));

    // The refused version was not recorded, so the same number still counts as new.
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
    // The record said 1, but a file was missing, so the library no longer counts as installed.
    // That makes the next start fetch it, though the server still offers version 1.
    EXPECT_EQ(recorded("lib_ver"), 0);
    server->web().faults.clear();
    EXPECT_EQ(update(), "");
    EXPECT_EQ(installed("lib/login.art"), "game1");
    EXPECT_EQ(recorded("lib_ver"), 1);
}

// It is whole by its name and size, and only the game can tell.
TEST_F(Updating, WhatTheGameFindsDamagedIsFetchedAnew) {
    Contents library = program("game1");
    // Makes the pack large enough to be kept, so that there is an old one which must not be used
    // again.
    library["lib/much"] = std::string(kept, 'a');
    offer("lib", 1, library);
    offer("def", 1, {{"data/defs.o", "good"}});
    EXPECT_EQ(update(), "");
    ASSERT_TRUE(files::exists(data + "/lib.zip"));
    files::write(data + "/res/lib/login.art", bytesOf("ga"));

    auto game = make<game::ResourceUpdater>(data);
    game->init();
    EXPECT_TRUE(game->forget("lib/login.art", game::LIB_VER));
    EXPECT_TRUE(game->forget("lib/main.art", game::LIB_VER)) << "all that is damaged goes";
    EXPECT_EQ(recorded("lib_ver"), 0);
    EXPECT_EQ(recorded("def_ver"), 1);
    // Its maker may have mended the pack itself.
    library["lib/login.art"] = "mended";
    files::remove(folder / "lib1.zip");
    offer("lib", 1, library);
    EXPECT_EQ(update(), "");
    // "game1" would mean that the kept pack had been unpacked again.
    EXPECT_EQ(installed("lib/login.art"), "mended");
    EXPECT_EQ(recorded("lib_ver"), 1);
}

// Its first library lies in the app, and later ones bring what has changed.
TEST_F(Updating, AnAppThatCarriesItsLibraryFetchesOnlyWhatIsNew) {
    files::write(folder / "app/resver.db", bytesOf(R"({"lib_ver":1})"));
    files::write(folder / "app/res/lib/login.art", bytesOf("of the app"));
    Contents changed = program("game2");
    // This file is now only in the app, not in the data folder.
    changed.erase("lib/login.art");
    offer("lib", 2, changed);
    EXPECT_EQ(update(), "");
    EXPECT_EQ(recorded("lib_ver"), 2);
    // Success without the server shows that the file in the app counts as present and the library
    // is not taken for lost.
    server->web().faults["/packs/lib.zip"] = practice::Fault::refuse;
    EXPECT_EQ(update(), "");
    EXPECT_EQ(recorded("lib_ver"), 2);
}

TEST_F(Updating, AnAppComesAlsoWhereNothingCanBeRecorded) {
    // A folder with something in it stands where the record belongs, so no file can be written
    // there or renamed to it.
    files::makeFolder(data + "/resver.db/taken");
    offer("app", 200, {{"app", "new"}});
    EXPECT_EQ(update(), "");
    // Even a small pack of the app stays, unlike those of the definitions, which go once they are
    // unpacked.
    EXPECT_TRUE(files::exists(data + "/app.zip"));
}
