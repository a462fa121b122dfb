/*
 * Checks the tables built into the program, the way of the account into the secret store and back,
 * and the settings derived from device and shell. These subjects keep their state in static
 * members, so a case sets the fields or the device it depends on before it loads or initialises.
 * The account cases first point the file folders at a temporary one. Saving finishes in the
 * background, so they either poll with load() or let the loop run to its end before they look.
 */
#include <gtest/gtest.h>

#include <thread>

#include "core/AccountInfo.h"
#include "core/CsKeys.h"
#include "core/GameConfig.h"
#include "core/Texts.h"
#include "game/utils/Utils.h"
#include "stage/device/Device.h"
#include "stage/files/Files.h"
#include "stage/files/SecretStore.h"
#include "support/TemporaryFolder.h"
#include "support/Wait.h"

using namespace core;
using namespace stage;

TEST(CommandNames, AreThoseOfTheTwoNumberSpaces) {
    // Has to stand before build(), as it shows that these names are there without it.
    EXPECT_EQ(CsKeys::ACMD_NAMES.size(), 134u) << "before anybody asks for them";
    CsKeys::build();
    EXPECT_EQ(CsKeys::QCMD_NAMES.size(), 217u);
    EXPECT_EQ(CsKeys::ACMD_NAMES.size(), 134u);
    EXPECT_EQ(CsKeys::QCMD_NAMES[15].text(), "QCMD_MOUNTS_MOVE");
    EXPECT_EQ(CsKeys::ACMD_NAMES[15].text(), "ACMD_THINGS");
    EXPECT_EQ(CsKeys::ACMD_MAPIING["ACMD_VIEW_KING_WAR"], 302);
    // Numbers without a command, negative ones included, give an empty name instead of an error.
    for (int number : {-1, 95, 111, 65535}) EXPECT_TRUE(CsKeys::ACMD_NAMES[number].empty());
}

TEST(TheTextTable, IsBuiltIn) {
    Texts::init();
    EXPECT_EQ(Texts::g["retry"].str(), "重试");
    EXPECT_EQ(Texts::g["channel_types"].list()->size(), 8u);
    EXPECT_EQ(Texts::g["attr_names"]["hp"].str(), "生命");
    // A full 60 seconds still counts as seconds and does not turn into one minute.
    EXPECT_EQ(game::Utils::getTimeName(60), "60秒");
}

TEST(TheAccount, IsRememberedEncryptedAndNowhereElse) {
    test::TemporaryFolder folder;
    files::setFolders(folder.path, folder.path);
    AccountInfo::clientID = "c1";
    AccountInfo::load();
    EXPECT_EQ(AccountInfo::account, "");
    // With nothing stored, load() leaves the client id that was set before it.
    EXPECT_EQ(AccountInfo::clientID, "c1");

    AccountInfo::account = "小龙";
    AccountInfo::password = "geheim-4711";
    AccountInfo::key = "login key";
    // Twice at once: the latest is what stays.
    AccountInfo::save();
    AccountInfo::areaID = "7";
    AccountInfo::save();
    // Clearing the fields right after save() proves two things: the values found below come from
    // the store, and save() took its copy before it returned.
    AccountInfo::password = AccountInfo::clientID = "";
    ASSERT_TRUE(test::waitFor([] {
        AccountInfo::load();
        return AccountInfo::areaID == "7";
    }));
    EXPECT_EQ(AccountInfo::account, "小龙");
    EXPECT_EQ(AccountInfo::password, "geheim-4711");
    EXPECT_EQ(AccountInfo::clientID, "c1");
    EXPECT_EQ(AccountInfo::key, "login key");

    SecretStore::set("accountInfo", bytesOf("{\"uid\":\"7\",\"account\":\"\"}"));
    AccountInfo::load();
    EXPECT_EQ(AccountInfo::uid, "7");
    EXPECT_EQ(AccountInfo::account, "");
    // Text that is no JSON raises nothing out of load(), but it empties uid, which held 7 until
    // then.
    SecretStore::set("accountInfo", bytesOf("no json"));
    AccountInfo::load();
    EXPECT_EQ(AccountInfo::uid, "");
}

TEST(TheAccount, IsSavedBeforeTheProgramEnds) {
    test::TemporaryFolder folder;
    files::setFolders(folder.path, folder.path);
    // All workers are busy, as with a slow disk.
    std::vector<Loop::Ticket> others;
    for (int i = 0; i < 8; ++i)
        others.push_back(Loop::inst().work([] { std::this_thread::sleep_for(std::chrono::milliseconds(100)); }, [] {}));
    for (const char* area : {"6", "7"}) {
        AccountInfo::areaID = area;
        AccountInfo::save();
    }
    // The loop is told to quit while both saves still queue behind the sleeping jobs. The load()
    // after run() does not poll, so run() may return only when the later save is stored, and the
    // two must not change places.
    Loop::inst().later([] { Loop::inst().quit(); });
    Loop::inst().run();
    AccountInfo::load();
    EXPECT_EQ(AccountInfo::areaID, "7");
}

namespace {
struct Phone : Device {
    std::string system, app;
    Phone(std::string system, std::string app) : system(std::move(system)), app(std::move(app)) {}
    std::string systemName() override { return system; }
    std::string appId() override { return app; }
};
// A shell module backed by a map. A name that was not set is inserted by operator[] as a default
// Value, so asking for it does not throw.
struct Member : ModuleRoot {
    std::map<std::string, Value> members;
    Value get(const std::string& name) override { return members[name]; }
};
}  // namespace

TEST(TheConfiguration, FollowsTheDeviceAndTheShell) {
    // The device must be in place before init(), which derives the flags from it. Calling this
    // repeatedly also shows that init() works its results out anew, as PC has to go back to false.
    auto configure = [](const char* system, const char* app, ModuleRoot* shell) {
        Device::use(make<Phone>(system, app));
        GameConfig::init(shell);
    };
    configure("iPhone OS 9", "com.oramo.velmor", nullptr);
    EXPECT_TRUE(GameConfig::IOS && !GameConfig::PC && !GameConfig::TEST_VERSION);
    EXPECT_EQ(GameConfig::SHELL_VERSION, 0);
    EXPECT_EQ(GameConfig::VELMOR_DIR, "velmor");

    auto shell = make<Member>(), loader = make<Member>();
    shell->members["core"] = Value(loader);
    // The version is found in two steps, from the shell to its "core" and from there to
    // "shellVersion". The shell refers to the loader itself, so what is set in the loader later is
    // seen as well.
    loader->members["shellVersion"] = 315;
    configure("WINDOWS 7", "com.oramo.velmor.test.nd", shell.get());
    EXPECT_TRUE(GameConfig::PC && GameConfig::TEST_VERSION);
    EXPECT_EQ(GameConfig::SHELL_VERSION, 315);
    EXPECT_EQ(GameConfig::VELMOR_DIR, "velmor_test");

    // This member alone makes a test version, though the app id below has no test part.
    loader->members["useTestDataDir"] = true;
    configure("Linux", "com.oramo.velmor", shell.get());
    EXPECT_TRUE(GameConfig::TEST_VERSION && !GameConfig::PC);

    // An error in the lookup must not leave init(), and the version returns to 0 instead of
    // staying at 315. The temporary Ref lives until the whole call has ended, so the bare pointer
    // is valid during init().
    struct Broken : ModuleRoot {
        Value get(const std::string&) override { throw Error("no longer there"); }
    };
    configure("Linux", "com.oramo.velmor", make<Broken>().get());
    EXPECT_EQ(GameConfig::SHELL_VERSION, 0);
}
