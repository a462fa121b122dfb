/*
 * Tests file addresses, the basic file operations, jobs that tell by an event when they are done,
 * and two stores kept in files, one for plain values and one for secrets. Failed operations throw
 * an Error, which errorOf turns into text for the checks. Tests that touch the disk work in a
 * TemporaryFolder, and the store tests first name it in setFolders, since both stores keep their
 * files below it.
 */
#include "stage/files/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "stage/files/NewFile.h"
#include "stage/files/SecretStore.h"
#include "stage/files/SharedStore.h"
#include "support/TemporaryFolder.h"
#include "support/Wait.h"

using namespace stage;

namespace {

// The copy is made while the bytes that read returned still live.
std::string textAt(const std::string& path) { return std::string(textOf(files::read(path))); }

// An empty result means that no Error was thrown. Anything else that is thrown passes through and
// fails the test.
std::string errorOf(const std::function<void()>& action) {
    try {
        action();
    } catch (const Error& error) {
        return error.what();
    }
    return "";
}

class Stores : public testing::Test {
protected:
    // Each test gets a fixture of its own from gtest, and with it another folder, so the stores
    // must be pointed there before each one.
    void SetUp() override { files::setFolders("/app", folder.path); }
    test::TemporaryFolder folder;
};

}  // namespace

TEST(Files, HaveAddresses) {
    files::setFolders("/opt/game", "/home/documents");
    const std::pair<const char*, const char*> cases[] = {
        {"file:///a/b.png", "/a/b.png"},
        {"file:/a/b.png", "/a/b.png"},
        {"file://localhost/a", "/a"},
        {"file://elsewhere/a", ""},
        {"file:///%E5%9C%B0%E5%9B%BE/a%20b", "/地图/a b"},
        {"file:///地图/100%", "/地图/100%"},
        {"file:///a?nocache=5", "/a"},
        {"file:///a%00b", ""},
        {"app:/res/x.art", "/opt/game/res/x.art"},
        {"app:/res/%2e%2e/%2E%2E/etc/passwd", ""},
        {"http://host/a", ""},
        {"/a/b", ""},
        {"", ""},
    };
    // An empty path means refused: a foreign host, a NUL, another scheme or none. %2e%2e counts as
    // .. and must not lead out of the app folder. A query is cut off, and a % without two hex
    // digits stays as it is.
    for (const auto& [address, path] : cases) EXPECT_EQ(files::localPath(address), path) << address;
    EXPECT_EQ(files::addressOf("/云 山/a+b?.png"), "file:///%E4%BA%91%20%E5%B1%B1/a+b%3F.png");
    // The % has to be escaped too, or %41 in a name would come back as A; a bare ? would be taken
    // for the start of a query.
    for (const char* path : {"/云 山/a+b?#%41.png", "/\"'&<>\\|"})
        EXPECT_EQ(files::localPath(files::addressOf(path)), path);
}

TEST(Files, AreWrittenReadMovedAndDeleted) {
    test::TemporaryFolder folder;
    std::string path = folder / "深/er/a.txt", other = folder / "b.txt";
    // Writing makes missing folders and replaces what was there, while append makes the file if
    // needed. "two" and " three" are 9 bytes, and the 5 bytes from offset 4 are "three".
    files::write(path, bytesOf("one"));
    files::write(path, bytesOf("two"));
    files::append(path, bytesOf(" three"));
    files::append(other, bytesOf("older"));
    EXPECT_EQ(textAt(path), "two three");
    EXPECT_EQ(textOf(files::read(path, 4, 5)), "three");
    EXPECT_EQ(files::size(path), 9);
    EXPECT_EQ(files::list(folder / "深/er"), std::vector<std::string>{"a.txt"});

    // The target exists already, and its "older" must give way.
    files::move(path, other);
    EXPECT_EQ(textAt(other), "two three");
    EXPECT_FALSE(files::exists(path));
    EXPECT_EQ(files::size(path), 0);
    EXPECT_EQ(files::list(folder.path), (std::vector<std::string>{"b.txt", "深"}));
    files::remove(folder / "深");
    // Removing what is not there is no error.
    files::remove(folder / "深");
    EXPECT_FALSE(files::isFolder(folder / "深"));
}

// The system would read such a path only up to there.
TEST(Files, AreNotNamedByAPathWithANul) {
    test::TemporaryFolder folder;
    // The string goes on after the NUL, but a C call would stop there and reach the real box/file.
    const auto cut = [&](const char* name) { return folder / name + '\0' + ".dat"; };
    files::write(folder / "box/file", bytesOf("mine"));
    // Named like a draft, so that clearDrafts would have something to delete if it took the cut
    // path for box.
    files::write(folder / "box/.new-0-1", {});
    EXPECT_FALSE(files::exists(cut("box/file")));
    EXPECT_FALSE(files::isFolder(cut("box")));
    EXPECT_EQ(files::size(cut("box/file")), 0);
    // These two do nothing and stay silent, while the operations below must throw.
    files::remove(cut("box"));
    files::clearDrafts(cut("box"));
    const std::function<void()> refused[] = {[&] { files::read(cut("box/file")); },
                                             [&] { files::write(cut("box/file"), {}); },
                                             [&] { files::write(cut("new/file"), {}); },
                                             [&] { files::writeStore(cut("box/file"), {}); },
                                             [&] { files::append(cut("box/file"), bytesOf("more")); },
                                             [&] { files::NewFile(cut("box/file")).finish(); },
                                             [&] { files::makeFolder(cut("new")); },
                                             [&] { files::move(cut("box/file"), folder / "moved"); },
                                             [&] { files::move(folder / "box/file", cut("moved")); },
                                             [&] { files::list(cut("box")); },
                                             [&] { files::sync(cut("box")); }};
    for (const auto& operation : refused) EXPECT_NE(errorOf(operation), "") << &operation - refused;
    // No "new" or "moved" has appeared, and the box still holds both files, so nothing acted on
    // the shortened path.
    EXPECT_EQ(files::list(folder.path), std::vector<std::string>{"box"});
    EXPECT_EQ(files::list(folder / "box"), (std::vector<std::string>{".new-0-1", "file"}));
    EXPECT_EQ(textAt(folder / "box/file"), "mine");
}

TEST(Files, FailWithPathAndReason) {
    test::TemporaryFolder folder;
    std::string path = folder / "a";
    files::write(path, bytesOf("12345"));
    EXPECT_EQ(errorOf([&] { files::read(path + "b"); }), "cannot read " + path + "b: No such file or directory");
    EXPECT_EQ(errorOf([&] { files::read(folder.path); }), "cannot read " + folder.path + ": Is a directory");
    // The file has 5 bytes. The ranges are one byte too long, begin at the end, have a negative
    // offset or a negative size, or overflow when size and offset are added.
    for (auto [offset, size] : {std::pair<int64_t, int64_t>{0, 6}, {5, 1}, {-1, 2}, {2, -1}, {1, INT64_MAX}})
        EXPECT_NE(errorOf([&] { files::read(path, offset, size); }), "") << offset << " " << size;
    EXPECT_NE(errorOf([&] { files::write(path + "/b", bytesOf("x")); }), "");
    EXPECT_NE(errorOf([&] { files::write(folder.path, bytesOf("x")); }), "");
    EXPECT_NE(errorOf([&] { files::list(folder / "none"); }), "");
    EXPECT_EQ(files::list(folder.path), std::vector<std::string>{"a"});  // no half-written files either
}

TEST(FileJobs, EndOnceAndNeverInsideTheCall) {
    test::TemporaryFolder folder;
    std::string told;
    auto job = make<files::Job>();
    job->listen(Event::COMPLETE, {job.get(), "complete", [&](Event&) { told += "c"; }});
    job->listen(Event::ERROR, {job.get(), "error", [&](Event&) { told += "e"; }});
    // Called right after a job was started. As told is cleared only then, an event sent inside the
    // starting call would be lost and the wait would not succeed.
    auto run = [&] {
        EXPECT_TRUE(job->busy());
        told.clear();
        test::waitFor([&] { return !told.empty(); });
        EXPECT_FALSE(job->busy());
        return told;
    };
    job->write(folder / "a", {'a', 'b'});
    EXPECT_EQ(run(), "c");
    job->append(folder / "a", {'c'});
    // A job does one thing at a time: the second call is refused at once, and the first still ends
    // as usual.
    EXPECT_NE(errorOf([&] { job->append(folder / "a", {'d'}); }), "");
    EXPECT_EQ(run(), "c");
    job->read(folder / "a", 1, 2);
    EXPECT_EQ(run(), "c");
    EXPECT_EQ(textOf(job->bytes()), "bc");
    job->read(folder / "none");
    EXPECT_EQ(run(), "e");
    // A failed read must not leave the bytes of the one before.
    EXPECT_TRUE(job->bytes().empty());

    told.clear();
    job->read(folder / "a");
    // Closing gives up the read and frees the job for the next one at once. Had the closed read
    // still delivered, the bytes would be "abc" instead of "a".
    job->close();
    job->read(folder / "a", 0, 1);
    EXPECT_EQ(run(), "c");
    EXPECT_EQ(textOf(job->bytes()), "a");
}

TEST_F(Stores, KeepValues) {
    {
        auto store = make<SharedStore>("云/1");
        // Stores of the same name share their data while they are open, so the twin sees and saves
        // what was set through the other. Both are gone at the end of the block, and the next
        // store has to read the file.
        auto twin = make<SharedStore>("云/1");
        store->data().set("音乐", 0.5);
        store->data().set("list", makeList({true, "文", Value(), make<Record>()}));
        EXPECT_EQ(twin->data().num("音乐"), 0.5);
        twin->flush();
    }
    auto store = make<SharedStore>("云/1");
    EXPECT_EQ(store->data().num("音乐"), 0.5);
    List* list = store->data().list("list");
    ASSERT_TRUE(list && list->size() == 4);
    EXPECT_EQ(list->get(0), Value(true));
    EXPECT_EQ(list->get(1).view(), "文");
    EXPECT_TRUE(list->get(2).isNothing() && list->get(3).record());

    store->data().set("self", store);
    EXPECT_EQ(errorOf([&] { store->flush(); }), "an object cannot be stored");
    // A record that contains itself would have no end when written out, so flush must refuse it.
    store->data().set("self", &store->data());
    EXPECT_NE(errorOf([&] { store->flush(); }), "");
    store->clear();
    EXPECT_EQ(store->data().size(), 0u);
    EXPECT_TRUE(files::list(folder / "stores").empty());
}

TEST_F(Stores, ReadBrokenFilesAsEmpty) {
    std::string path = folder / "stores/a.store";
    // {"k": "v"}: a record of one entry, with the checksum of what follows it.
    const Bytes good = {'V', 'S', 'T', '1', 0x63, 0x05, 0xb4, 0x65, 5, 1, 0, 0, 0, 1, 0, 0, 0, 'k', 3, 1, 0, 0, 0, 'v'};
    // The store lives only for this one expression, so each call has to read the file just
    // written.
    auto reads = [&](const Bytes& bytes) {
        files::write(path, bytes);
        return make<SharedStore>("a")->data().str("k");
    };
    EXPECT_EQ(reads(good), "v");
    // Tries the file cut off at each length, from 0 to one byte short, and with each single byte
    // changed. Neither may throw; the value is just missing.
    for (size_t i = 0; i < good.size(); ++i) {
        EXPECT_EQ(reads(Bytes(good.begin(), good.begin() + static_cast<long>(i))), "");
        Bytes changed = good;
        changed[i] ^= 0x11;
        EXPECT_EQ(reads(changed), "");
    }
}

TEST_F(Stores, KeepSecrets) {
    std::string secret = "密码 123456", path = folder / "secrets/account.secret";
    EXPECT_FALSE(SecretStore::get("account"));
    SecretStore::set("account", bytesOf(secret));
    SecretStore::set("empty", {});
    ASSERT_TRUE(SecretStore::get("account"));
    EXPECT_EQ(textOf(*SecretStore::get("account")), secret);
    // An empty secret is still a secret: get gives empty bytes, not the nothing it gives for an
    // unknown name.
    EXPECT_EQ(SecretStore::get("empty"), Bytes());

    Bytes file = files::read(path);
    EXPECT_EQ(textOf(file).find("123456"), std::string::npos);
    SecretStore::set("account", bytesOf(secret));
    EXPECT_NE(files::read(path), file) << "each writing needs a nonce of its own";

    struct stat about;
    // Nobody but the owner gets access. The folder needs 0700 rather than 0600, because without
    // the execute bit it could not be entered.
    for (auto [name, mode] : {std::pair("secrets", 0700), {"secrets/key", 0600}, {"secrets/account.secret", 0600}}) {
        ASSERT_EQ(stat((folder / name).c_str(), &about), 0);
        EXPECT_EQ(about.st_mode & 0777, static_cast<mode_t>(mode)) << name;
    }

    // Flips the lowest bit of each byte in turn; get must give nothing rather than altered bytes.
    for (size_t i = 0; i < file.size(); ++i) {
        Bytes changed = file;
        changed[i] ^= 1;
        files::write(path, changed);
        EXPECT_FALSE(SecretStore::get("account")) << i;
    }
    files::write(folder / "secrets/other.secret", file);
    EXPECT_FALSE(SecretStore::get("other")) << "an entry belongs to its name";
    // The first writing, put back unchanged, opens again, so the refusals above came from the
    // changes and not from a lost key.
    files::write(path, file);
    EXPECT_TRUE(SecretStore::get("account"));
    // An entry opens only with the key it was written with, and a replaced key file counts from
    // the next get on.
    files::write(folder / "secrets/key", Bytes(32));
    EXPECT_FALSE(SecretStore::get("account"));
    // Removing works even though the entry can no longer be opened.
    SecretStore::remove("account");
    EXPECT_FALSE(files::exists(path));
}
