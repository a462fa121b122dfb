#include <gtest/gtest.h>

#include "game/update/ResourceUpdater.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"

using namespace stage;
using game::ResourceUpdater;

TEST(ResourceUpdater, KnowsWhatIsInstalled) {
    test::TemporaryFolder app, data;
    files::setFolders(app.path, data.path);
    const std::string folder = data / "velmor";
    auto write = [](const std::string& path, std::string_view text) { files::write(path, bytesOf(text)); };
    write(folder + "/resver.db", R"({"lib_ver":5,"def_ver":3,"plvl0":40,"plvl35":"?"})");
    write(app / "resver.db", R"({"lib_ver":7,"plvl0":20})");
    write(folder + "/res/lib/login.art", "x");  // the tables are gone
    write(folder + "/reslist.db", R"({"res_files":["a.zip","../a.zip","none.zip","empty.zip","..",3]})");
    write(folder + "/a.zip", "x");
    write(folder + "/empty.zip", "");

    auto updater = make<ResourceUpdater>(folder);
    updater->init();
    std::string versions;
    for (const auto& [kind, version] : updater->localVersion())
        versions += std::string(kind.view()) + version.str() + " ";
    EXPECT_EQ(versions, "app_ver0 game_ver0 lib_ver7 def_ver0 plvl040 plvl350 ");
    EXPECT_EQ(updater->resList(), std::vector{folder + "/a.zip"});

    write(data / "file", "x");
    EXPECT_THROW(make<ResourceUpdater>(data / "file")->init(), Error);
}
