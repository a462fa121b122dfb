/*
 * Writes small animations, reads them back and queues their actions, then ticks until the decoder
 * has turned stored pictures into images. Frames go from stored through decoding to decoded, and
 * the tests watch these states and the action's ready flag. The decoder starts work on every
 * second tick. Its round size is shared state that decUsage() lowers and a started DecodeTask
 * raises, so tests that need the smaller round call decUsage() first.
 */
#include <gtest/gtest.h>

#include "game/jta/DecodeSupport.h"
#include "game/jta/DecodeTask.h"
#include "jta/AnimationWriter.h"
#include "stage/loop/Clock.h"
#include "stage/loop/Frames.h"
#include "support/TestStage.h"
#include "support/describe.h"

using namespace game;

namespace {

Bytes picture(uint32_t color, int width = 2, int height = 2) { return make<Image>(width, height, color)->encodePng(); }

// The frames go into direction 5 alone, the one count() looks at.
jta::Action action(int index, const std::vector<jta::Frame>& frames, int library = -1) {
    return {.index = index, .directions = {{.index = 5, .frames = frames}}, .frameLibrary = library};
}

jta::Action plain(int index, int frames) {
    return action(index, std::vector<jta::Frame>(frames, {0, 0, 2, 2, picture(0xFF102030)}));
}

struct Decoding : testing::Test {
    test::TestStage test;

    // The written files stay in the fixture for tests that append libraries later, and the next
    // call overwrites them. Gaps between action indices can be null in the list, hence the check.
    Ref<AniDef> animation(const std::vector<jta::Action>& actions) {
        files = jta::write({actions});
        auto made = make<AniDef>("a");
        made->read(make<Blob>(files.animation));
        for (const auto& action : made->actionList)
            if (action) action->completeDir();
        // With libraries outstanding the loading stays open until the test calls finishLoading().
        if (files.libraries.empty()) made->finishLoading();
        return made;
    }
    // A run of the decoder whose results have not come yet.
    static void run() {
        // Two ticks, since only the second starts work.
        for (int i = 0; i < 2; ++i) {
            Clock::advance(42);
            Frames::beat();
        }
    }
    jta::Files files;
};

int count(const ActionData& action, FrameData::State state) {
    int found = 0;
    for (const auto& frame : action.dirList[5].frameList) found += frame->state == state;
    return found;
}

struct Waiter : Object {
    int calls = 0;
    void hear() { ++calls; }
};

}  // namespace

TEST_F(Decoding, StartsABoundedNumberOnEverySecondTick) {
    auto first = animation({plain(0, 60), plain(1, 1)});
    ActionData &large = *first->getAction(0), &later = *first->getAction(1);
    DecodeSupport::putQueue(&large);
    auto waiting = [&] { return count(large, FrameData::State::stored); };
    test.frames(1);
    EXPECT_EQ(waiting(), 60);
    test.frames(1);
    // One round started 50 of the 60 frames. The third tick starts none; the fourth takes the last
    // 10 and the one frame of the other action.
    EXPECT_EQ(waiting(), 10);
    DecodeSupport::putQueue(&later, 1);
    test.frames(1);
    EXPECT_EQ(waiting(), 10);
    EXPECT_FALSE(large.ready);
    test.frames(1);
    EXPECT_EQ(waiting(), 0);
    ASSERT_TRUE(test.until([&] { return large.ready && later.ready; }));
    EXPECT_EQ(count(large, FrameData::State::decoded), 60);
    EXPECT_EQ(large.getFrame(2, 59)->img->pixel(1, 1), 0xFF102030);

    DecodeSupport::decUsage();
    auto second = animation({plain(0, 60)});
    DecodeSupport::putQueue(second->getAction(0));
    test.frames(2);
    // 60 - 25: the lowered usage halves the round.
    EXPECT_EQ(count(*second->getAction(0), FrameData::State::stored), 35);
}

TEST_F(Decoding, TakesTheNewestOfThePlayerAndTheOldestOfTheOthers) {
    DecodeSupport::decUsage();
    std::vector<Ref<AniDef>> all;
    for (int i = 0; i < 4; ++i) {
        // Each action fills exactly one round, so two ticks empty one and leave the rest whole:
        // first the flagged 3 and 2, newest first, then 0 and 1 in the order of queueing.
        all.push_back(animation({plain(0, DecodeSupport::NORMAL_USAGE)}));
        all[i]->frameDecodePriority = i >= 2;
        DecodeSupport::putQueue(all[i]->getAction(0));
    }
    for (int next : {3, 2, 0, 1}) {
        EXPECT_EQ(count(*all[next]->getAction(0), FrameData::State::stored), DecodeSupport::NORMAL_USAGE);
        test.frames(2);
        EXPECT_EQ(count(*all[next]->getAction(0), FrameData::State::stored), 0) << next;
    }
}

TEST_F(Decoding, TakesAFigureForwardThatBecomesThePlayers) {
    DecodeSupport::decUsage();
    auto other = animation({plain(0, DecodeSupport::NORMAL_USAGE)});
    auto hero = animation({plain(0, DecodeSupport::NORMAL_USAGE)});
    for (const auto& each : {other, hero}) DecodeSupport::putQueue(each->getAction(0));
    // Queued last and without the flag, it would come after the other.
    hero->decodeFirst();
    test.frames(2);
    EXPECT_EQ(count(*hero->getAction(0), FrameData::State::stored), 0);
    EXPECT_NE(count(*other->getAction(0), FrameData::State::stored), 0);
}

TEST_F(Decoding, GivesAPictureTheTransparencyOfAnother) {
    auto twofold = animation({action(0, {{0, 0, 2, 2, picture(0xFF102030), picture(0x80FFFFFF, 3, 2)}})});
    ActionData& played = *twofold->getAction(0);
    DecodeSupport::putQueue(&played);
    ASSERT_TRUE(test.until([&] { return played.ready; }));
    const Image& shown = *played.getFrame(5, 0)->img;
    // Where both pictures overlap, the colour comes from the first and the alpha 0x80 from the
    // second. Column 2 lies outside the first, 2 wide, and shows the second's own pixel.
    EXPECT_EQ(shown.pixel(1, 1), 0x80102030);
    EXPECT_EQ(shown.pixel(2, 1), 0x80FFFFFF);
}

// Each with a sound frame beside it, and alone.
TEST_F(Decoding, MakesReadyWhatHasNoPictureToShow) {
    const jta::Frame sound{0, 0, 2, 2, picture(0xFF102030)};
    // No picture, unreadable bytes, transparency alone, and a good picture with unreadable
    // transparency: each must count as done, or its action would never get ready.
    for (const jta::Frame& missing : {jta::Frame{},
                                      {0, 0, 2, 2, {'b', 'a', 'd'}},
                                      {0, 0, 2, 2, {}, picture(0x80FFFFFF)},
                                      {0, 0, 2, 2, picture(0xFF102030), {'b', 'a', 'd'}}}) {
        auto broken = animation({action(0, {missing, sound}), action(1, {missing}), action(2, {sound, missing})});
        for (const auto& each : broken->actionList) DecodeSupport::putQueue(each);
        ASSERT_TRUE(test.until([&] {
            return std::all_of(broken->actionList.begin(), broken->actionList.end(),
                               [](auto& each) { return each->ready; });
        }));
        for (const auto& each : broken->actionList) EXPECT_EQ(each->frameToDecode, 0);
        // Even the good picture is given up when its transparency fails.
        const Image& blank = *broken->getAction(1)->getFrame(5, 0)->img;
        EXPECT_EQ(blank.width(), 1);
        EXPECT_EQ(blank.pixel(0, 0), 0u);
    }
    auto empty = animation({plain(0, 0)});
    DecodeSupport::putQueue(empty->getAction(0));
    test.frames(2);
    EXPECT_TRUE(empty->getAction(0)->ready);
}

TEST_F(Decoding, TakesABoundedNumberOfPixels) {
    // A red point on a canvas of 4000 × 4000.
    const jta::Frame huge{0, 0, 2, 2,
                          test::bytes("'GIF89a' A00FA00F 800000 FF0000000000 2C 0000000001000100 00 02 02 4401 00 3B")};
    auto animation = this->animation({action(0, {huge, huge, huge, huge})});
    ActionData& action = *animation->getAction(0);
    DecodeSupport::putQueue(&action);
    ASSERT_TRUE(test.until([&] { return action.ready; }));
    // A canvas has 16 million pixels: two are accepted, the rest become blanks 1 pixel wide, and
    // the action still gets ready.
    const int widths[] = {4000, 4000, 1, 1};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(action.getFrame(5, i)->img->width(), widths[i]) << i;
}

TEST_F(Decoding, ForgetsWhatIsFreedOrRemovedMeanwhile) {
    auto freed = animation({plain(0, 60)});
    // These references keep action and frame alive past reset(), so that a late result would show
    // in them.
    Ref<ActionData> old = freed->getAction(0);
    Ref<FrameData> frame = old->getFrame(5, 0);
    DecodeSupport::putQueue(old);
    run();
    freed->reset();
    auto thinned = animation({plain(0, 2)});
    ActionData& left = *thinned->getAction(0);
    DecodeSupport::putQueue(&left);
    run();
    // Both must still be under way, or the removal would not hit a running decode.
    ASSERT_EQ(count(left, FrameData::State::decoding), 2);
    left.removeFrame(1);
    ASSERT_TRUE(test.until([&] { return left.ready; }));
    test.frames(20);
    EXPECT_FALSE(frame->img);
    EXPECT_EQ(count(*old, FrameData::State::decoded), 0);
}

TEST_F(Decoding, WaitsForFrameLibraries) {
    auto late = animation(
        {action(0, {{0, 0, 2, 2, picture(0xFF102030)}}, 0), action(1, {{0, 0, 2, 2, picture(0xFF102030)}}, 1)});
    ActionData &filled = *late->getAction(0), &missing = *late->getAction(1);
    DecodeSupport::putQueue(&filled);
    DecodeSupport::putQueue(&missing);
    test.frames(2);
    // A round that meets frames without their library marks the actions instead of making them
    // ready. appendLib() then gets the first decoded without queueing it again.
    EXPECT_TRUE(filled.renderFailed && missing.renderFailed);
    late->appendLib(make<Blob>(files.libraries.at(0)));
    ASSERT_TRUE(test.until([&] { return filled.ready; }));
    EXPECT_EQ(filled.getFrame(5, 0)->img->pixel(0, 0), 0xFF102030);
    EXPECT_FALSE(missing.ready);
    // The other library could not be had.
    late->finishLoading();
    // finishLoading() ends the wait, and the frame gets the blank picture.
    ASSERT_TRUE(test.until([&] { return missing.ready; }));
    EXPECT_EQ(missing.getFrame(5, 0)->img->width(), 1);
}

TEST_F(Decoding, TellsATaskWhenAllIsReady) {
    auto task = make<DecodeTask>();
    auto listener = make<Waiter>();
    auto first = animation({plain(0, 3), plain(4, 3)}), second = animation({plain(0, 2)});
    DecodeSupport::decUsage();
    task->add(first);
    task->add(second);
    task->add(make<AniDef>("failed"));
    task->start({listener.get(), &Waiter::hear});
    // Nothing was queued here: the task does that itself, and keeps the round size raised until it
    // is done.
    EXPECT_EQ(DecodeSupport::framesToLoadOneRound(), DecodeSupport::HIGH_USAGE);
    ASSERT_TRUE(test.until([&] { return listener->calls > 0; }));
    EXPECT_TRUE(first->getAction(0)->ready && first->getAction(4)->ready && second->getAction(0)->ready);
    EXPECT_EQ(DecodeSupport::framesToLoadOneRound(), DecodeSupport::NORMAL_USAGE);

    // Ready already: on its second tick.
    task->add(first);
    // A finished task can be filled and started again. The call comes from a later tick, not from
    // inside start(), and comes once.
    task->start({listener.get(), &Waiter::hear});
    test.frames(1);
    EXPECT_EQ(listener->calls, 1);
    test.frames(1);
    EXPECT_EQ(listener->calls, 2);
    test.frames(50);
    EXPECT_EQ(listener->calls, 2);
}

TEST_F(Decoding, LetsATaskWaitForWhatIsLoadingUpToItsLimit) {
    auto loading = make<AniDef>("a");
    loading->loading = true;
    auto limited = make<DecodeTask>(), patient = make<DecodeTask>(), stopped = make<DecodeTask>();
    auto first = make<Waiter>(), second = make<Waiter>(), third = make<Waiter>();
    for (auto& task : {limited, patient, stopped}) task->add(loading);
    limited->start({first.get(), &Waiter::hear}, 1);
    patient->start({second.get(), &Waiter::hear});
    stopped->start({third.get(), &Waiter::hear});
    stopped->reset();
    // At 42 ms a tick, as in run(), 23 ticks make 966 ms and 24 make 1008, just past a second.
    test.frames(23);
    EXPECT_EQ(first->calls, 0);
    test.frames(1);
    EXPECT_EQ(first->calls, 1);
    test.frames(100);
    EXPECT_EQ(second->calls, 0);
    loading->reset();  // the download failed
    test.frames(2);
    EXPECT_EQ(second->calls, 1);
    EXPECT_EQ(third->calls, 0);
}

TEST_F(Decoding, LetsATaskLookAgainWhenItsAnimationWasFreed) {
    auto task = make<DecodeTask>();
    auto listener = make<Waiter>();
    auto freed = animation({plain(0, 3)});
    task->add(freed);
    task->start({listener.get(), &Waiter::hear});
    test.frames(1);
    // The actions it waited for are gone; the task must notice and still report, once.
    freed->reset();
    test.frames(3);
    EXPECT_EQ(listener->calls, 1);
}
