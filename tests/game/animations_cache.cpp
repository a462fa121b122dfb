/*
 * Runs the animation cache, batches, bitmaps and sprites against real files, with a temporary
 * folder in place of the resource server. A path leads to one shared AniDef, which starts out
 * empty, is loading while its file and libraries arrive and ends up loaded or ready for another
 * try. Nothing is finished when a load call returns, so the cases step the test stage until a flag
 * changes. What bitmaps and sprites use is counted in the AniDef, and the collector frees what has
 * gone unused for the set interval.
 */
#include <gtest/gtest.h>

#include "game/Timers.h"
#include "game/world/AnimationManager.h"
#include "game/world/DownloadManager.h"
#include "game/world/JtSprite.h"
#include "jta/AnimationWriter.h"
#include "stage/files/Files.h"
#include "support/TemporaryFolder.h"
#include "support/TestStage.h"

using namespace game;

namespace {

// Makes real PNG pictures, so that they can be decoded and drawn. Frame i reaches from x = -i to
// 10, so frames differ in size and share their right edge; three of them have bounds starting at
// -2,-20. Without a library number the pictures stay in the animation file.
jta::Action action(int index, int frames, int library = -1) {
    std::vector<jta::Frame> all;
    for (int i = 0; i < frames; ++i)
        all.push_back({-i, -20, 10 + i, 20, make<Image>(10 + i, 20, 0xFF102030)->encodePng()});
    return {.index = index, .speed = 2, .frameDelays = {3}, .directions = {{.frames = all}}, .frameLibrary = library};
}

// The resource server is a folder.
struct TheCache : testing::Test {
    // The folder already exists here, as members are set up before the constructor body. Of the
    // two animations, r4 carries its own pictures and large takes those of action 0 from library 0
    // and those of action 4 from library 1.
    TheCache() {
        DownloadManager::inst().resLocation()->setBaseURL(files::addressOf(folder.path));
        write("npc/r4", {action(0, 3), action(3, 2)});
        write("npc/large", {action(0, 1, 0), action(4, 2, 1)});
    }
    // Libraries lie beside the animation under its name and their number, such as npc/large-0.jtd,
    // which is where the loader looks for them.
    void write(const std::string& id, const std::vector<jta::Action>& actions) {
        jta::Files made = jta::write({actions});
        files::write(folder / (id + ".jta"), made.animation);
        for (size_t i = 0; i < made.libraries.size(); ++i)
            files::write(folder / (id + "-" + std::to_string(i) + ".jtd"), made.libraries[i]);
    }
    // Gives the shared object for a path without starting a download.
    Ref<AniDef> get(const std::string& path) { return cache.getAnimation(path); }

    test::TestStage test;
    test::TemporaryFolder folder;
    AnimationManager& cache = AnimationManager::inst();
    DownloadManager& downloads = DownloadManager::inst();
    std::string failed;
    int completed = 0;
    Ref<Blob> self = make<Blob>();

    std::vector<double> progress;

    // Starts what addBatch() has collected and records the callbacks in the fixture. Failed ids
    // are joined with a space behind each, so their order and repetitions can be seen.
    void startBatch() {
        downloads.startBatch({self.get(), "complete", [this] { ++completed; }},
                             {self.get(), "error", [this](LoadingItem& item) { failed += item.id() + " "; }},
                             {self.get(), "progress", [this] { progress.push_back(downloads.batchTotalProgress()); }});
    }
};

}  // namespace

TEST_F(TheCache, LoadsAnAnimationOnceForAll) {
    EXPECT_EQ(get("npc/r4.jta"), get("npc/r4"));
    EXPECT_EQ(get("npc/r4.JTA"), get("npc/r4"));
    int read = 0;
    cache.setContentHandler({self.get(), "read", [&](AniDef& animation) {
                                 ++read;
                                 // The handler is given directions that are already completed, not
                                 // the bare content of the file.
                                 EXPECT_FALSE(animation.getAction(0)->dirList[1].empty());
                             }});
    Ref<AniDef> animation = cache.loadAnimation("npc/r4.jta");
    EXPECT_TRUE(animation->loading && !animation->loaded);
    // While the first request runs, a second one answers true and joins it. Once loaded the answer
    // is false, as there is nothing to wait for.
    EXPECT_TRUE(downloads.load("npc/r4.jta"));
    ASSERT_TRUE(test.until([&] { return animation->loaded; }));
    EXPECT_FALSE(animation->loading);
    EXPECT_FALSE(downloads.load("npc/r4.jta"));
    // Some more frames, so that a second reading would have time to show up in the count.
    test.frames(5);
    EXPECT_EQ(read, 1);

    // The file has no action for walking, so loading puts the standing one in its place, as the
    // same object and not a copy.
    EXPECT_EQ(animation->getAction(AniDef::WALK), animation->getAction(AniDef::STAND));
    EXPECT_EQ(animation->getAction(AniDef::STAND)->frameDelays, (std::vector{3, 0, 0}));
    // The file says 3 and 0 for this action; loading replaces both with 6, while the standing
    // action keeps its delays.
    EXPECT_EQ(animation->getAction(AniDef::ATTACKED)->frameDelays, (std::vector{6, 6}));
}

TEST_F(TheCache, FetchesFrameLibrariesOneAfterAnother) {
    for (bool missing : {false, true}) {
        // In the second round library 0 is gone. The animation still becomes loaded, and library 1
        // is fetched in spite of the failure before it.
        if (missing) files::remove(folder / "npc/large-0.jtd");
        Ref<AniDef> animation = cache.loadAnimation("npc/large");
        ASSERT_TRUE(test.until([&] { return animation->loaded; }));
        EXPECT_EQ(animation->getAction(0)->getFrame(5, 0)->raw.empty(), missing);
        EXPECT_FALSE(animation->getAction(4)->getFrame(5, 1)->raw.empty());
        // Zero in both rounds: a frame whose library is missing is given up, or the action would
        // wait for it forever.
        EXPECT_EQ(animation->getAction(0)->frameToLoad, 0);
        cache.freeAnimation(animation);
        // After freeing, the path leads to a new object, which lets the next round load from the
        // start.
        EXPECT_NE(get("npc/large"), animation);
    }
}

TEST_F(TheCache, CanLoadAgainWhatFailed) {
    const Bytes good = files::read(folder / "npc/r4.jta");
    // An empty file, one that stops within its header and one that lacks its last byte. Each must
    // end the loading state and leave no actions behind, so that the next call can try again.
    for (const Bytes& bad : {Bytes(), Bytes{0, 5, 'o'}, Bytes(good.begin(), good.end() - 1)}) {
        files::write(folder / "npc/r4.jta", bad);
        Ref<AniDef> animation = cache.loadAnimation("npc/r4");
        ASSERT_TRUE(test.until([&] { return !animation->loading; }));
        EXPECT_FALSE(animation->loaded);
        EXPECT_TRUE(animation->actionList.empty());
    }
    files::remove(folder / "npc/r4.jta");
    Ref<AniDef> animation = cache.loadAnimation("npc/r4");
    ASSERT_TRUE(test.until([&] { return !animation->loading; }));
    EXPECT_FALSE(animation->loaded);

    files::write(folder / "npc/r4.jta", good);
    // An error thrown by the handler counts as a failed load too. The result of loadAnimation()
    // can be ignored here because a failed object stays in the cache and is used again.
    cache.setContentHandler({self.get(), "fail", [](AniDef&) { throw Error("no"); }});
    cache.loadAnimation("npc/r4");
    ASSERT_TRUE(test.until([&] { return !animation->loading; }));
    EXPECT_FALSE(animation->loaded);
    cache.setContentHandler({});
    cache.loadAnimation("npc/r4");
    EXPECT_TRUE(test.until([&] { return animation->loaded; }));
}

TEST_F(TheCache, ShowsAProgressThatOnlyRises) {
    downloads.addBatch("npc/large.jta");
    startBatch();
    ASSERT_TRUE(test.until([&] { return completed > 0; }));
    EXPECT_EQ(progress.size(), 4u);  // the animation, its two libraries, the end
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    // The animation file has arrived by now but not both libraries, so the batch may not claim to
    // be finished.
    EXPECT_LT(progress[1], 1);
}

TEST_F(TheCache, IsFilledByBatches) {
    downloads.addBatch("npc/large.jta");
    downloads.addBatch("npc/r4.jta");
    startBatch();
    // Libraries belong to their animation and are not counted as items.
    EXPECT_EQ(downloads.batchTotalCount(), 2);
    ASSERT_TRUE(test.until([&] { return completed > 0; }));
    EXPECT_TRUE(get("npc/large")->loaded && get("npc/r4")->loaded);
    EXPECT_EQ(get("npc/large")->getAction(4)->frameToLoad, 0);

    write("npc/torn", {action(0, 1, 0), action(4, 2, 1)});
    files::remove(folder / "npc/torn-0.jtd");
    files::write(folder / "npc/bad.jta", bytesOf("no animation"));
    downloads.addBatch("npc/torn.jta");
    downloads.addBatch("npc/bad.jta");
    startBatch();
    // In a batch a missing library makes its animation fail, unlike in a single load, where it is
    // tolerated.
    ASSERT_TRUE(test.until([&] { return !get("npc/torn")->loading && !get("npc/bad")->loading; }));
    test.frames(5);
    EXPECT_TRUE(failed == "npc/torn.jta npc/bad.jta " || failed == "npc/bad.jta npc/torn.jta ") << failed;
    // Still the 1 of the first batch: a batch with failures reports errors but no completion.
    EXPECT_EQ(completed, 1);
    EXPECT_FALSE(get("npc/torn")->loaded);
}

TEST_F(TheCache, FreesWhatNobodyShows) {
    cache.setGcInterval(180);
    // The later interval has to replace the earlier one. If 180 were still in force, nothing would
    // be freed within the frames that run below.
    cache.setGcInterval(60);
    auto shown = make<JtBitmap>(), left = make<JtBitmap>(), taken = make<JtBitmap>();
    for (auto& bitmap : {shown, left, taken}) bitmap->load();  // without a source
    write("npc/kept", {action(0, 1)});
    write("npc/taken", {action(0, 1)});
    shown->setSource("npc/kept.jta");
    // The second argument asks for early decoding and shows up as frameDecodePriority.
    left->setSource("npc/r4.jta", true);
    taken->setSource("npc/taken.jta");
    for (auto& bitmap : {shown, left, taken}) bitmap->load();
    ASSERT_TRUE(test.until([&] { return shown->def()->loaded && left->def()->loaded && taken->def()->loaded; }));
    // These Refs keep the objects alive for inspection but do not count as use, so the collector
    // may still empty them.
    Ref<AniDef> freed = left->def();
    Ref<ActionData> action = freed->getAction(0);
    EXPECT_EQ(freed->frameDecodePriority, 1);
    left->draw();
    ASSERT_TRUE(test.until([&] { return action->ready; }));
    Ref<Image> picture = action->getFrame(5, 0)->img;

    left->unload();
    taken->unload();
    // Taken up again before the collector runs, and by a path without its ending. It must count as
    // the same animation in use and survive.
    taken->setSource("npc/taken");
    // 61 seconds at 24 frames each, just past the interval of 60.
    test.frames(61 * 24);
    EXPECT_TRUE(picture->released());
    EXPECT_FALSE(freed->loaded);
    EXPECT_NE(get("npc/r4"), freed);
    EXPECT_TRUE(get("npc/kept")->loaded && get("npc/taken")->loaded);
}

TEST_F(TheCache, FreesNothingThatIsBeingTransferred) {
    // Five run at a time, the sixth waits.
    std::vector<Ref<AniDef>> all;
    for (int i = 0; i < 6; ++i) {
        write("npc/n" + std::to_string(i), {action(0, 1)});
        all.push_back(cache.loadAnimation("npc/n" + std::to_string(i)));
    }
    // Freeing spares the fifth, which is in transfer and finishes normally, but takes the sixth
    // out of the queue. Its path then leads to a new object that stays unloaded, as its download
    // no longer runs.
    for (auto& animation : all) cache.freeAnimation(animation);
    EXPECT_TRUE(all[4]->loading);
    EXPECT_EQ(get("npc/n4"), all[4]);
    EXPECT_FALSE(all[5]->loading);
    EXPECT_NE(get("npc/n5"), all[5]);
    EXPECT_TRUE(test.until([&] { return all[4]->loaded; }));
    test.frames(10);
    EXPECT_FALSE(get("npc/n5")->loaded);
}

TEST_F(TheCache, ServesSpritesThatPlayByThemselves) {
    auto sprite = make<JtSprite>();
    test.stage.add(sprite);
    sprite->setPlaying(true);  // there is nothing to play
    EXPECT_FALSE(sprite->playing());
    sprite->create("npc/r4.jta");
    EXPECT_TRUE(sprite->direction() >= 1 && sprite->direction() <= 8);
    sprite->setRandom(false);
    sprite->setTopLeftOrigin(true);
    int passes = 0;
    sprite->setPlayEndingCallback({self.get(), "pass", [&](JtSprite& ended) {
                                       // The sprite is back at its first frame before the callback
                                       // is called. The second call disposes of the sprite from
                                       // within its own callback, which the player has to survive.
                                       EXPECT_EQ(ended.iPlaySettings->curFrame, 0);
                                       if (++passes == 2) ended.dispose();
                                   }});
    sprite->setPlaying(true);
    Ref<AniDef> animation = sprite->iBitmap->def();
    ASSERT_TRUE(test.until([&] { return sprite->iBitmap->image() != nullptr; }));
    // The bounds of the three frames begin at (-2, -20).
    EXPECT_EQ(sprite->boundsIn(&test.stage), (Rect{2, 0, 10, 20}));
    // A pass takes 9 frames: three pictures of 2 each and the extra delay of 3 on the first. One
    // has gone by when the picture appears, so the first pass ends after 8 more and the second
    // after another 9.
    test.frames(7);
    EXPECT_EQ(passes, 0);
    test.frames(1);
    EXPECT_EQ(passes, 1);
    test.frames(9);
    EXPECT_EQ(passes, 2);
    EXPECT_FALSE(sprite->playing());
    // Disposing gives up the use of the animation, so the collector could free it, and no further
    // pass is reported.
    EXPECT_EQ(animation->ref, 0);
    test.frames(20);
    EXPECT_EQ(passes, 2);

    // A disposed sprite can be set up again. The animation is still cached, so its picture is
    // there within two frames.
    sprite->create("npc/r4");
    sprite->setPlaying(true);
    test.frames(2);
    EXPECT_TRUE(sprite->iBitmap->image());
    // Setting up a playing sprite anew stops it, even with the same animation.
    sprite->create("npc/r4");
    EXPECT_FALSE(sprite->playing());
}
