/*
 * Runs the installed side of updating against files in temporary folders: what is found at start,
 * which old packs are deleted, and how a broken-off installation is completed. The tests write the
 * JSON records and packs by hand, let the object under test work on the folder, then compare the
 * versions it reports or the files left on disk.
 */
#include <gtest/gtest.h>

#include "game/update/ResourceUpdater.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace stage;
using game::ResourceUpdater;

TEST(ResourceUpdater, KnowsWhatIsInstalled) {
    test::TemporaryFolder app, data;
    // The updater is given just the data folder, so the versions shipped with the application
    // reach it through this setting.
    files::setFolders(app.path, data.path);
    const std::string folder = data / "velmor";
    auto write = [](const std::string& path, std::string_view text) { files::write(path, bytesOf(text)); };
    write(folder + "/resver.db", R"({"lib_ver":5,"def_ver":3,"plvl0":40,"plvl35":"?"})");
    write(app / "resver.db", R"({"lib_ver":7,"plvl0":20})");
    write(folder + "/res/lib/login.art", "x");  // the tables are gone
    // One entry survives: the others lead out of the folder, name a missing or an empty file, or
    // are no string.
    write(folder + "/reslist.db", R"({"res_files":["a.zip","../a.zip","none.zip","empty.zip","..",3]})");
    write(folder + "/a.zip", "x");
    write(folder + "/empty.zip", "");

    auto updater = make<ResourceUpdater>(folder);
    updater->init();
    std::string versions;
    for (const auto& [kind, version] : updater->localVersion())
        versions += std::string(kind.view()) + version.str() + " ";
    // Where both records name a kind the higher number is reported: 7 of 5 and 7, 40 of 40 and 20.
    // "?" reads as 0, and def_ver drops from 3 to 0. Kind and version are joined without a gap, so
    // "plvl350" is plvl35 at 0.
    EXPECT_EQ(versions, "app_ver0 game_ver0 lib_ver7 def_ver0 plvl040 plvl350 ");
    EXPECT_EQ(updater->resList(), std::vector{folder + "/a.zip"});

    write(data / "file", "x");
    EXPECT_THROW(make<ResourceUpdater>(data / "file")->init(), Error);
}

TEST(PackNotes, DeleteOnlyPacksWhateverTheirRecordSays) {
    test::TemporaryFolder documents;
    const std::string folder = documents / "velmor";
    const game::PackNotes notes(folder);
    const auto newer = makeRecord({{"type", "lib"}, {"ver", 2}, {"url", "http://host/new.zip"}});
    // A pack recorded as "lib_ver 1" goes both when its kind is forgotten and when version 2 of
    // that kind is expected.
    for (bool forgets : {true, false}) {
        for (const char* file : {"/old.zip", "/res/map", "/../wallet"}) files::write(folder + file, bytesOf("x"));
        files::write(folder + "/packs.db", bytesOf(R"({"":"lib_ver 1","res":"lib_ver 1","../wallet":"lib_ver 1",
                                                       "old.zip":"lib_ver 1"})"));
        forgets ? notes.forget("lib_ver") : notes.expect(*newer);
        EXPECT_FALSE(files::exists(folder + "/old.zip"));
        EXPECT_TRUE(files::exists(folder + "/res/map"));
        EXPECT_TRUE(files::exists(documents / "wallet"));
    }
    // A refused name is none, and none would be the folder itself.
    const auto refused = makeRecord({{"type", "lib"}, {"ver", 2}, {"url", "http://host/.unpacked-1"}});
    EXPECT_THROW(notes.expect(*refused), Error);
    EXPECT_TRUE(files::exists(folder + "/res/map"));
}

// An installation of the tables has failed half-way, and the next one is of the library.
TEST(PackInstaller, TakesOverWhatWasLeftHalfDone) {
    test::TestStage test;
    for (bool lost : {false, true}) {
        SCOPED_TRACE(lost);
        test::TemporaryFolder data, contents;
        const auto pack = [&](const std::string& name) {
            for (const std::string& file : {name, std::string("both")}) files::write(contents / file, bytesOf(name));
            // The shell enters the folder first, so the zip holds bare names. Both packs carry a
            // file "both" with their own name in it, which shows who was unpacked last.
            const std::string zip = "cd '" + contents.path + "' && zip -q '" + data / name + ".zip' both " + name;
            ASSERT_EQ(std::system(zip.c_str()), 0);
        };
        if (!lost) pack("def");
        pack("lib");
        files::write(data / "resver.db", bytesOf(R"({"def_ver":1,"lib_ver":1,"plvl0":1})"));
        files::write(data / "unpacking.db",
                     bytesOf(R"({"packs":["def.zip"],"versions":{"def_ver":2,"lib_ver":1,"plvl0":1}})"));

        auto installer = make<game::PackInstaller>(data.path);
        // The versions given here still say def_ver 1; the 2 expected below comes from the
        // unfinished record, once def.zip has been unpacked.
        installer->install({"lib.zip"}, makeRecord({{"def_ver", 1}, {"lib_ver", 2}, {"plvl0", 1}}));
        ASSERT_TRUE(test.until([&] { return !installer->interrupted(); }, 60000));
        const Ref<Record> recorded = game::PackInstaller::readVersions(data.path);
        EXPECT_EQ(recorded->integer("def_ver"), lost ? 0 : 2) << "what can't be finished is fetched anew";
        EXPECT_EQ(recorded->integer("lib_ver"), 2);
        EXPECT_EQ(recorded->integer("plvl0"), 1);
        EXPECT_EQ(files::exists(data / "res/def"), !lost);
        EXPECT_EQ(textOf(files::read(data / "res/both")), "lib") << "the newer pack comes last";
    }
}
