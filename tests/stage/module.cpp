/*
 * Loads shared libraries as modules, from bytes or from a path, and creates objects in them by
 * class name. The checks reach those objects through call(), get() and events, so they also show
 * that errors and event types cross the border between module and stage. Bytes that are cut,
 * foreign or built for another stage have to end in an Error, whose text refusal() hands back.
 */
#include "stage/module/Module.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>

#include "stage/files/Files.h"
#include "support/Folders.h"

using namespace stage;

namespace {

Bytes moduleFile(int version) {
    return files::read(test::built() + "/modules/counter" + std::to_string(version) + ".so");
}

// An empty result means that the module loaded; exceptions of types other than Error pass through.
std::string refusal(ByteView bytes) {
    try {
        Module::load(bytes);
    } catch (const Error& error) {
        return error.what();
    }
    return "";
}

}  // namespace

TEST(Module, EachLoadHasStaticsOfItsOwn) {
    Bytes file = moduleFile(1);
    auto first = Module::load(file)->create("tests.Counter");
    // The same bytes a second time: a library shared between the loads would go on counting at 4
    // instead of 1.
    auto second = Module::load(file)->create("tests.Counter");
    auto third = Module::load(moduleFile(2))->create("tests.Counter");
    for (int count = 1; count <= 3; ++count) EXPECT_EQ(first->call("count").num(), count);
    EXPECT_EQ(second->call("count").num(), 1);
    EXPECT_EQ(third->call("count").num(), 1);
    EXPECT_EQ(first->call("count").num(), 4);
}

TEST(Module, AReplacedFileRunsItsNewCode) {
    std::string path = testing::TempDir() + "module." + std::to_string(getpid());
    // Going back to 1 on the same path shows that neither the path nor an earlier load decides
    // which code runs.
    for (int version : {1, 2, 1}) {
        files::write(path, moduleFile(version));
        EXPECT_EQ(Module::load(path)->create("tests.Counter")->get("version").num(), version);
    }
    files::remove(path);
}

TEST(Module, SharesTheClassesOfTheStage) {
    auto module = Module::load(moduleFile(1));
    auto counter = module->create("tests.Counter");
    try {
        counter->call("fail");
        ADD_FAILURE();
    } catch (const Error& error) {
        EXPECT_EQ(error.code(), 7);
    }

    // Static, because a lambda turned into a plain function pointer by + can't capture a local
    // variable.
    static double loaded = 0;
    counter->listen(ProgressEvent::PROGRESS,
                    Listener(+[](Event& event) { loaded = dynamic_cast<ProgressEvent&>(event).loaded; }));
    counter->call("send", {4});
    EXPECT_EQ(loaded, 4);

    EXPECT_TRUE(module->create("tests.Other")->get("version").isNothing());
    EXPECT_THROW(module->create("tests.Nobody"), Error);
}

TEST(Module, RefusesWhatItCannotRun) {
    Bytes whole = moduleFile(1);
    EXPECT_EQ(refusal(whole), "");

    // From an empty file to one that lacks only its last ten-thousandth, where the beginning is
    // still intact.
    for (double part : {0.0, 0.001, 0.3, 0.9, 0.9999}) {
        auto size = static_cast<size_t>(part * static_cast<double>(whole.size()));
        EXPECT_NE(refusal(ByteView(whole).first(size)), "") << part;
    }
    EXPECT_NE(refusal(Bytes(10000, 'x')), "");

    Bytes foreign = whole;
    std::string mark = Module::fingerprint();
    // Flips the first character of each fingerprint in place, so the file keeps its size and
    // layout. The changed spot no longer matches, which lets the search move on and the loop end.
    for (auto at = foreign.begin(); (at = std::search(at, foreign.end(), mark.begin(), mark.end())) != foreign.end();)
        *at = *at == '0' ? '1' : '0';
    EXPECT_EQ(refusal(foreign), "the code is no module for this stage");

    // dladdr names the file a function was loaded from. Both files are real libraries, so being
    // loadable isn't enough to be accepted.
    Dl_info library;
    ASSERT_TRUE(dladdr(reinterpret_cast<void*>(&compress), &library));
    EXPECT_EQ(refusal(files::read(library.dli_fname)), "the code is no module for this stage");
    ASSERT_TRUE(dladdr(reinterpret_cast<void*>(static_cast<std::string (*)()>(&Module::fingerprint)), &library));
    EXPECT_EQ(refusal(files::read(library.dli_fname)), "the code is no module for this stage");
}

// The temporary folder may forbid programs, or be full.
TEST(Module, NeedsNoFolder) {
    setenv("TMPDIR", "/nowhere", 1);
    EXPECT_EQ(Module::load(moduleFile(1))->create("tests.Counter")->get("version").num(), 1);
}
