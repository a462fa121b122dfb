/*
 * Checks how animations advance and where they are drawn. The first tests drive PlaySettings
 * alone, reading the shown frame and then calling nextFrame() once a tick, and need no pictures.
 * The others put an AniBitmap on a test stage, where an action has to be decoded before draw() can
 * show it.
 */
#include <gtest/gtest.h>

#include "game/jta/AniBitmap.h"
#include "game/jta/DecodeSupport.h"
#include "jta/AnimationWriter.h"
#include "support/TestStage.h"

using namespace game;

namespace {

Ref<AniDef> animation(const std::vector<jta::Action>& actions) {
    auto made = make<AniDef>("a");
    made->read(make<Blob>(jta::write({actions}).animation));
    for (const auto& action : made->actionList)
        if (action) action->completeDir();
    made->finishLoading();
    return made;
}

struct Pass {
    // Speed is the ticks a frame lasts, where 0 still lasts one.
    int speed, frames;
    // Extra ticks by frame, not divided by the ratio: speed 4 at 1.5 rounds to 3 ticks, and a
    // delay of 2 makes the first frame last 5.
    std::vector<int> delays;
    // Extra ticks on the first frame of each pass but the first: 6 shows it 7 times.
    int repeatDelay;
    // Plays back and forth. The frame at the turn is not shown twice, so after 012 a pass has two
    // frames, 10 and then 12.
    bool swing;
    // Divides the speed; 0 holds the first frame, and no pass ends.
    double ratio;
    std::string shown;  // the frame on every tick; "!" where a pass has just ended
};

}  // namespace

TEST(APlayback, ShowsEachFrameForItsTime) {
    for (const Pass& pass : {
             Pass{1, 3, {}, 0, false, 1, "012!012!012!"},
             Pass{4, 2, {}, 0, false, 1.5, "000111!000111!000"},
             Pass{4, 2, {2}, 0, false, 1.5, "00000111!00000111!"},
             Pass{0, 2, {}, 0, false, 1, "01!01!0"},
             Pass{1, 3, {}, 6, false, 1, "012!000000012!0000000"},
             Pass{1, 3, {}, 0, true, 1, "012!10!12!10!12!"},
             Pass{1, 2, {}, 0, true, 1, "01!0!1!0!1!"},
             Pass{2, 1, {}, 0, true, 1, "00!00!00!"},
             Pass{1, 1, {}, 0, false, 1, "0!0!0!"},
             Pass{1, 2, {}, 0, false, 0, "0000000"},
         }) {
        auto played = animation({{.index = 2,
                                  .speed = pass.speed,
                                  .repeatDelay = pass.repeatDelay,
                                  .swing = pass.swing,
                                  .frameDelays = pass.delays,
                                  .directions = {{.frames = std::vector<jta::Frame>(pass.frames)}}}});
        auto settings = make<PlaySettings>();
        settings->action = 2;
        settings->speedRatio = pass.ratio;
        std::string shown;
        while (shown.size() < pass.shown.size()) {
            shown += std::to_string(settings->shownFrame(*played->getAction(2)));
            settings->nextFrame(played.get());
            if (settings->reachEnding) shown += '!';
        }
        EXPECT_EQ(shown, pass.shown);
    }
}

TEST(APlayback, EndsAtOnceWithoutTheActionAndKeepsItsPassesWhenRewound) {
    auto played = animation({{.index = 0, .directions = {{.frames = std::vector<jta::Frame>(2)}}}});
    auto settings = make<PlaySettings>();
    settings->setRedrawFlag();
    settings->action = 7;
    for (const AniDef* none : {played.get(), static_cast<AniDef*>(nullptr)}) {
        settings->nextFrame(none);
        EXPECT_TRUE(settings->reachEnding);
        EXPECT_EQ(settings->curFrameDelay, 0);
    }
    EXPECT_EQ(settings->redrawFlag, 0);
    settings->action = 0;
    // One tick a frame: 0, 1, 0, 1, with one pass ended. The two endings without an action were
    // not counted.
    for (int i = 0; i < 3; ++i) settings->nextFrame(played.get());
    EXPECT_EQ(settings->curFrame, 1);
    settings->rewind();
    EXPECT_EQ(settings->curFrame, 0);
    EXPECT_EQ(settings->repeatedCount, 1);
    // A shorter action takes over in the middle.
    settings->curFrame = 100;
    settings->nextFrame(played.get());
    EXPECT_EQ(settings->curFrame, 0);
    settings->reset();
    EXPECT_EQ(settings->repeatedCount, 0);
}

namespace {

// Stand and die in direction 3, two frames each; the second frame of dying has no picture.
struct ABitmap : testing::Test {
    test::TestStage test;
    Ref<AniDef> shown;
    Ref<AniBitmap> bitmap = make<AniBitmap>();
    // Bound to the settings of the bitmap, which must be declared first for that.
    PlaySettings& settings = *bitmap->settings();

    ABitmap() {
        // Each picture has its own width, 10, 11 or 12, by which the tests tell them apart. Its
        // bottom edge lies on the offset point.
        auto frame = [](int x, int width) {
            return jta::Frame{x, -20, width, 20, make<Image>(width, 20, 0xFF00FF00 + width)->encodePng()};
        };
        shown = animation({{.index = 0, .speed = 3, .directions = {{3, {frame(-5, 10), frame(-4, 11)}}}},
                           {.index = 4, .speed = 3, .directions = {{3, {frame(-3, 12), {}}}}}});
        bitmap->setDef(shown);
        settings.direction = 3;
        test.stage.add(bitmap);
        bitmap->setOffset(3, 100, 50);
        bitmap->setOffset(7, 200, 50);
    }
    void decode(int action) {
        DecodeSupport::putQueue(shown->getAction(action));
        ASSERT_TRUE(test.until([&] { return shown->getAction(action)->ready; }));
    }
    Rect box() { return bitmap->boundsIn(&test.stage); }
};

}  // namespace

TEST_F(ABitmap, IsPlacedAndMirrored) {
    bitmap->draw();
    EXPECT_FALSE(bitmap->image());
    EXPECT_TRUE(shown->getAction(0)->queued);
    ASSERT_TRUE(test.until([&] { return shown->getAction(0)->ready; }));
    settings.drawOffset = {1, 2};
    bitmap->draw();
    // 100 + 1 - 5 across and 50 + 2 - 20 down: offset, draw offset, frame position.
    EXPECT_EQ(box(), (Rect{96, 32, 10, 20}));

    // Nothing changes within a frame, unless the figure has turned.
    bitmap->nextFrame();
    settings.direction = 7;
    bitmap->draw();
    EXPECT_EQ(box().x, 96);
    settings.setRedrawFlag();
    bitmap->draw();
    // Direction 7 shows direction 3 mirrored about its own offset, 200 + 1: the frame's x of -5
    // turns into 5, less the width.
    EXPECT_EQ(box(), (Rect{201 + 5 - 10, 32, 10, 20}));
    EXPECT_EQ(bitmap->scaleX(), -1);
    bitmap->nextFrame();
    bitmap->nextFrame();
    // The third tick at speed 3 has brought the second frame, so this turn needs no redraw flag.
    settings.direction = 3;
    bitmap->draw();
    EXPECT_EQ(box(), (Rect{97, 32, 11, 20}));

    settings.direction = 99;
    settings.setRedrawFlag();
    bitmap->draw();
    EXPECT_FALSE(bitmap->image());
}

TEST_F(ABitmap, StandsWhereAnActionOrFrameIsMissing) {
    decode(0);
    struct {
        int action, drawn;
        bool allowEmpty;
        int width;  // of the picture; 0: none; the one shown before is 11 wide
    } cases[] = {
        {0, -1, true, 10},  {4, -1, true, 0}, {4, -1, false, 10}, {7, -1, true, 0}, {7, -1, false, 10},
        {0, 15, false, 11}, {0, 15, true, 0}, {0, 4, false, 11},  {4, 0, true, 10},
    };
    for (const auto& [action, drawn, allowEmpty, width] : cases) {
        // Each case starts with the 11 wide second frame on show, so 11 means the old picture
        // stayed and 10 that standing was drawn. Action 4 is not decoded here, so it counts as
        // missing just like action 7.
        settings.reset();
        bitmap->setAllowEmpty(true);
        settings.curFrame = 1;
        bitmap->draw();
        ASSERT_EQ(bitmap->image()->width(), 11);
        settings.curFrame = 0;
        settings.action = action;
        bitmap->setAllowEmpty(allowEmpty);
        bitmap->draw(drawn);
        EXPECT_EQ(bitmap->image() ? bitmap->image()->width() : 0, width) << action << ' ' << drawn << ' ' << allowEmpty;
    }
}

TEST_F(ABitmap, ShowsAPictureAsSoonAsItIsThere) {
    bitmap->draw();
    bitmap->nextFrame();
    // Still within the first frame, where draw() changes nothing otherwise; a missing picture has
    // to be looked for again.
    ASSERT_GT(settings.curFrameDelay, 0);
    decode(0);
    bitmap->draw();
    EXPECT_TRUE(bitmap->image());
}

TEST_F(ABitmap, HoldsAReferenceToWhatItShows) {
    decode(0);
    bitmap->draw();
    EXPECT_EQ(shown->ref, 1);
    auto second = make<AniBitmap>();
    second->setDef(shown);
    // Switching drops the old picture at once and gives the reference back. The last holder to
    // leave stamps releasedTime; a new one sets it to 0.
    bitmap->setDef(animation({}));
    EXPECT_FALSE(bitmap->image());
    EXPECT_EQ(shown->ref, 1);
    EXPECT_EQ(shown->releasedTime, 0);
    second = nullptr;
    EXPECT_EQ(shown->ref, 0);
    EXPECT_EQ(shown->releasedTime, 1700000000 + int(Clock::running() / 1000));
    bitmap->setDef(shown);
    EXPECT_EQ(shown->releasedTime, 0);
}
