/*
 * Follows an animation from its bytes to frames that can be shown: reading each file version,
 * filling frames from separate libraries, completing the eight directions and thinning out frames.
 * Files are spelled as hex with quoted text, and results are compared as text or error messages.
 * The usual order is read(), completeDir() for an action, then appendLib(), which finds frames by
 * action, direction and stored frame number. Two counters go along, frameToLoad for frames that
 * wait for a library and frameToDecode for pictures not yet decoded. Broken input has to raise an
 * Error and leave earlier results as they were.
 */
#include <gtest/gtest.h>

#include <sstream>

#include "game/jta/AniDef.h"
#include "game/utils/Utils3d.h"
#include "jta/AnimationWriter.h"
#include "support/describe.h"

using namespace game;

namespace {

// Turns the hex notation with quoted text into the Blob that read() and appendLib() take.
Ref<Blob> blob(const std::string& written) { return make<Blob>(test::bytes(written)); }

// Gives the message of an Error, or an empty text if the call succeeds. Other exceptions pass
// through and fail the test, so a crash in the parser is not mistaken for a refusal.
std::string errorOf(const std::function<void()>& call) {
    try {
        call();
    } catch (const Error& error) {
        return error.what();
    }
    return "";
}

std::string describe(const Rect& rect) {
    std::ostringstream text;
    text << rect.x << ',' << rect.y << ' ' << rect.width << 'x' << rect.height;
    return text.str();
}

// Action 1 with one frame, drawn in direction 5.
std::string describe(const AniDef& animation) {
    // at() throws if the action or frame is missing, which shows a failed read at once instead of
    // printing rubbish.
    const ActionData& action = *animation.actionList.at(1);
    const DirData& dir = action.dirList[5];
    const FrameData& frame = *dir.frameList.at(0);
    std::ostringstream text;
    text << "libraries " << animation.libCount << ", speed " << action.speed << ", fire " << action.fireFrame
         << ", repeat " << action.repeatDelay << ", swing " << action.swing << ", effect " << action.effectPosition
         << ", delay " << action.frameDelays.at(0) << ", riding " << dir.ridingPoint.x << ',' << dir.ridingPoint.y
         << " | " << describe(action.boundsRect) << " | " << describe(dir.boundsRect) << " | " << dir.firePoint.x << ','
         << dir.firePoint.y << " | " << describe(frame.rect) << ' ' << textOf(frame.raw);
    return text.str();
}

// Two actions: 0 has frames in a library, 3 has none there.
const std::string withLibrary =
    "0005 'oramo' 0000000B 02 000000 02"
    "00 0000004A  03 0000000000000000 04 00 00 00 000000 00000000 01"
    "  03 0000000000000000 00000000 00000000"
    "  0000000000000000 00000001  0000000000000000 00000000  0000000000000000 00000001"
    "03 00000012  00 0000000000000000 04 00 00 00 00000000 00";

}  // namespace

TEST(AnAnimationFile, IsReadInEveryVersion) {
    const std::string places = " | -2,-9 4x9 | -1,-8 2x8 | 3,-4 | -1,-7 2x7 abc";
    // Places and sizes are signed two-byte numbers: FFFE FFF7 0004 0009 is a box at -2,-9 of 4x9.
    const std::string bounds = "FFFE FFF7 0004 0009", dir = "05 FFFF FFF8 0002 0008 0003 FFFC",
                      frame = "FFFF FFF9 0002 0007 00000003 'abc'";
    // The same action in growing layouts, where fields that a version lacks must read as 0. The
    // four bytes before the frame count give the length of the action: in version 0 that is 12 for
    // its head, 13 for the direction and 15 for the frame, so 40 or 28 in hex. From version 6 one
    // byte holds two fields, swing in the lowest bit and the effect position above it: 07 gives 1
    // and 3, FE gives 0 and -1.
    struct {
        std::string file, read;
    } cases[] = {
        {"00000000 01 00000028 01" + bounds + "04 02 06" + dir + frame,
         "libraries 0, speed 4, fire 2, repeat 6, swing 0, effect 0, delay 0, riding 0,0"},
        {"00000003 01 00000029 01" + bounds + "04 02 06 FF" + dir + frame,
         "libraries 0, speed 4, fire 2, repeat 6, swing 0, effect 0, delay 0, riding 0,0"},
        {"00000005 01 0000002B 01" + bounds + "04 02 FFFFFF 06" + dir + frame,
         "libraries 0, speed 4, fire 2, repeat 6, swing 0, effect 0, delay 0, riding 0,0"},
        {"00000006 01 0000002C 01" + bounds + "04 02 FFFFFF 06 07" + dir + frame,
         "libraries 0, speed 4, fire 2, repeat 6, swing 1, effect 3, delay 0, riding 0,0"},
        {"00000008 FFFFFFFF 01 01 00000033 01" + bounds + "04 02 06 FE 09 FFFFFFFF 01" + dir + "0005 FFFA" + frame,
         "libraries 0, speed 4, fire 2, repeat 6, swing 0, effect -1, delay 9, riding 5,-6"},
        {"0000000B 03 FFFFFF 05 01 00000033 01" + bounds + "04 02 06 07 09 FFFFFFFF 01" + dir + "0005 FFFA" + frame,
         "libraries 3, speed 4, fire 2, repeat 6, swing 1, effect 3, delay 9, riding 5,-6"},
    };
    for (const auto& [file, read] : cases) {
        auto animation = make<AniDef>("a");
        animation->read(blob("0005 'oramo'" + file));
        EXPECT_EQ(describe(*animation), read + places) << file;
        EXPECT_EQ(animation->getAction(1)->originDirCount, 1);
        // One frame with one picture, counted before completeDir() has spread it over other
        // directions.
        EXPECT_EQ(animation->getAction(1)->frameToDecode, 1);
    }
}

TEST(AnAnimationFile, IsWhatTheWriterMakes) {
    // The second frame has no main picture, just an alpha picture. The box around both runs from x
    // -1 to 2, which gives the width 3 in the bounds below.
    jta::Frame first{-1, -7, 2, 7, {'a', 'b', 'c'}}, second{0, -7, 2, 7, {}, {'x', 'y', 'z', '!'}};
    jta::Animation animation{{{.index = 2,
                               .speed = 4,
                               .fireFrame = 1,
                               .repeatDelay = 6,
                               .swing = true,
                               .effectPosition = 3,
                               .frameDelays = {9},
                               .directions = {{3, {first, second}, {}, {3, -4}, {5, -6}}}}}};
    // One delay is given for two frames, so the writer adds a 0 after the 09. The 07 joins the
    // effect position 3 and swing: 3 * 2 + 1.
    const std::string header = "0005 'oramo' 0000000B 00 000000 01", bounds = "FFFF FFF9 0003 0007",
                      block = "02" + bounds + "04 01 06 07 09 00 00000000 01 03" + bounds + "0003 FFFC 0005 FFFA";
    // The number after a frame's box has several meanings: 0 is no picture, 1 a picture kept in a
    // library, 2 a pair of picture and alpha with a length each, and more than that the length of
    // a single picture. The second frame therefore has 2, then length 0, then length 4.
    EXPECT_EQ(test::hex(jta::write(animation).animation),
              test::hex(test::bytes(header + "02 0000004C" + block + "FFFF FFF9 0002 0007 00000003 'abc'" +
                                    "0000 FFF9 0002 0007 00000002 00000000 00000004 'xyz!'")));

    // With a library the action keeps 12 bytes per frame, a box and the mark 1. Its length drops
    // from 76 (4C) to 37 + 2 * 12 = 61 (3D), while the part called block stays the same.
    animation.actions[0].frameLibrary = 0;
    jta::Files files = jta::write(animation);
    EXPECT_EQ(test::hex(files.animation),
              test::hex(test::bytes("0005 'oramo' 0000000B 02 000000 01 02 0000003D" + block +
                                    "FFFF FFF9 0002 0007 00000001 0000 FFF9 0002 0007 00000001")));
    ASSERT_EQ(files.libraries.size(), 1u);
    // A library repeats action, direction and frame number before each picture, as its entries are
    // found by these and not by position.
    EXPECT_EQ(test::hex(files.libraries[0]),
              test::hex(test::bytes("0005 'oramo' 00000000 00000002 02 03 00 00000003 'abc'"
                                    "02 03 01 00000002 00000000 00000004 'xyz!'")));
    // Speed is stored in one signed byte, which ends at 127. The writer must refuse 128 rather
    // than let it come back as -128.
    animation.actions[0].speed = 128;
    EXPECT_NE(errorOf([&] { jta::write(animation); }), "");
}

TEST(AnAnimationFile, ThatIsBrokenChangesNothing) {
    auto animation = make<AniDef>("a");
    const Bytes whole = test::bytes(withLibrary);
    animation->read(make<Blob>(whole));
    // Kept to prove that a failed read() leaves the very same action object in place, not merely
    // an equal one.
    Ref<ActionData> kept = animation->getAction(0);
    // Cuts the file after each possible byte. Two cuts fall between records and are valid: after
    // the header, 7 + 4 + 1 + 3 + 1 = 16 bytes, and after the first action, which adds an index, a
    // four-byte length and 4A (74) bytes, so 95.
    for (size_t size = 0; size < whole.size(); ++size) {
        // Fewer actions than announced are none too few.
        bool complete = size == 16 || size == 16 + 5 + 0x4A;
        if (complete) continue;
        EXPECT_NE(errorOf([&] { animation->read(make<Blob>(Bytes(whole.begin(), whole.begin() + ptrdiff_t(size)))); }),
                  "")
            << size;
        ASSERT_EQ(animation->getAction(0), kept) << size;
    }
    // The block is 18 bytes long, 12 in hex. The lengths written in front of it below must match
    // what follows: 13 adds a direction count, 14 also a direction number, 30 a whole direction
    // with one frame but no picture. A wrong length would raise a different error from the one
    // under test.
    const std::string header = "0005 'oramo' 0000000B 00 000000 ",
                      block = "01 0000000000000000 04 00 00 00 00 00000000 ";
    const std::string dir = "05 0000000000000000 00000000 00000000 0000000000000000 ";
    struct {
        std::string file, error;
    } cases[] = {
        {"0005 'orama' 0000000B", "wrong jta format"},
        {"0005 'oramo' 0000000C 00 000000 00", "unknown jta version 12"},
        {"0005 'oramo' 0000000B FF 000000 00", "the animation data has a count of -1"},
        {header + "FF", "the animation data has a count of -1"},
        {header + "01 FF 00000000", "the animation data has a count of -1"},
        {header + "01 00 80000000 00", "the animation data has a count of -2147483648"},
        {header + "01 00 7FFFFFFF 00", "an action is longer than the animation file"},
        {header + "01 00 00000013" + block + "FF", "the animation data has a count of -1"},
        {header + "01 00 00000014" + block + "01 00", "an animation has no direction 0"},
        {header + "01 00 00000014" + block + "01 09", "an animation has no direction 9"},
        {header + "01 00 00000030" + block + "01" + dir + "FFFFFFFF", "the animation data has a count of -1"},
        {header + "01 00 00000030" + block + "01" + dir + "7FFFFFFF", "the animation data ends too early"},
        {header + "01 00 00000034" + block + "01" + dir + "00000002 7FFFFFFF", "the animation data ends too early"},
    };
    for (const auto& [file, error] : cases) {
        // Counts are signed, so FF reads as -1 and is refused by its sign, while a huge positive
        // one is refused because the data ends first.
        EXPECT_EQ(errorOf([&] { animation->read(blob(file)); }), error) << file;
        EXPECT_EQ(animation->getAction(0), kept);
    }
}

TEST(AnAnimationFile, WithAnyBitTurnedIsReadOrRefused) {
    Bytes file = test::bytes(withLibrary);
    const Ref<Blob> library = blob("0005 'oramo' 00000000 00000001 00 03 00 00000003 'abc'");
    int refused = 0;
    // Turns one bit at a time and turns it back at the end of the pass, so each pass differs from
    // the good file in a single bit.
    for (size_t bit = 0; bit < file.size() * 8; ++bit) {
        file[bit / 8] ^= 1 << bit % 8;
        auto animation = make<AniDef>("a");
        // Runs the whole way from reading to finishLoading(), as a turned bit can get through
        // read() and do its harm later. Success and Error are both fine here; another exception
        // would escape errorOf().
        refused += errorOf([&] {
                       animation->read(make<Blob>(file));
                       // The list can have gaps, since actions are placed by their index: the file
                       // has 0 and 3 but not 1 and 2.
                       for (const auto& action : animation->actionList)
                           if (action) action->completeDir();
                       animation->appendLib(library);
                       animation->finishLoading();
                   }) != "";
        file[bit / 8] ^= 1 << bit % 8;
    }
    // Guards against a reader that accepts nearly everything, which the loop alone would not
    // notice.
    EXPECT_GT(refused, 100);
}

TEST(AnAction, ReplacesWhatIsStoredTwiceAndStillCountsRight) {
    const std::string dir = "03 0000000000000000 00000000 00000000 0000000000000000 ";
    auto animation = make<AniDef>("a");
    // Direction 3 is stored twice, first with a frame that waits for a library (mark 1), then with
    // its own picture. The second one replaces the first, and the counters must give up the
    // replaced frame, or the action would wait for a picture that nobody needs.
    animation->read(
        blob("0005 'oramo' 0000000B 00 000000 01 00 00000050 01 0000000000000000 04 00 00 00 00 00000000 02" + dir +
             "00000001" + dir + "00000003 'abc'"));
    const ActionData& action = *animation->getAction(0);
    EXPECT_EQ(action.frameToLoad, 0);
    EXPECT_EQ(action.frameToDecode, 1);
    EXPECT_EQ(textOf(action.getFrame(3, 0)->raw), "abc");
}

TEST(AnAction, LetsItsEmptyDirectionsMirrorOrCopyOthers) {
    struct {
        std::vector<int> stored;
        std::string shown;  // for each direction whose frames it shows, "-" for mirrored
        int suggested;
    } cases[] = {
        {{2, 3, 5}, "3 2 3 3 5 -2 -3 -2", 5},       {{5}, "5 5 5 5 5 5 5 5", 5},     {{1}, "1 1 1 1 1 1 1 1", 1},
        {{6, 7}, "-6 -6 -7 -6 7 6 7 7", 6},         {{7}, "-7 -7 -7 -7 7 7 7 7", 7}, {{4, 6}, "4 4 4 4 6 6 6 6", 4},
        {{1, 2, 3, 4, 5}, "1 2 3 4 5 -4 -3 -2", 4}, {{}, "0 0 0 0 0 0 0 0", 1},
    };
    // Where the counterpart is stored, 8 mirrors 2, 7 mirrors 3 and 6 mirrors 4, pairs that add up
    // to ten. The remaining gaps take frames from some other stored direction, mirrored or not, as
    // with 5 alone, which serves all eight. With nothing stored the directions stay empty.
    for (const auto& [stored, shown, suggested] : cases) {
        auto action = make<ActionData>(nullptr, 0);
        for (int direction : stored) {
            DirData& dir = action->dirList[direction];
            dir.frameList.push_back(make<FrameData>(&dir, 0));
            dir.boundsRect = {-10, -20, 50, 60};
            dir.firePoint = {7, 8};
            dir.ridingPoint = {1, 2};
        }
        action->completeDir();
        std::string found;
        for (int direction = 1; direction <= 8; ++direction) {
            const DirData& dir = action->dirList[direction];
            // Filled directions share the frame objects of their source, so the owner of the first
            // frame tells where it came from.
            int source = dir.empty() ? 0 : dir.frameList[0]->owner->index;
            found += (direction > 1 ? " " : "") + std::to_string(dir.flip ? -source : source);
            if (dir.empty()) continue;
            // Mirrored directions count as copies too; flip comes on top of copy.
            EXPECT_EQ(dir.copy, source != direction);
            // Mirroring turns the box around x = 0, so the old right edge becomes the new left
            // one: -(-10 + 50) = -40. Points just change the sign of x, and heights stay.
            EXPECT_EQ(dir.boundsRect, dir.flip ? (Rect{-40, -20, 50, 60}) : (Rect{-10, -20, 50, 60}));
            EXPECT_EQ(dir.firePoint, (Point{dir.flip ? -7.0 : 7.0, 8}));
            EXPECT_EQ(dir.ridingPoint, (Point{dir.flip ? -1.0 : 1.0, 2}));
        }
        EXPECT_EQ(found, shown);
        // Among the stored directions 4 goes before 5 and 6, 5 before 2 and 3, and 6 before 7.
        // Without frames the answer is 1, still a valid direction.
        EXPECT_EQ(action->getSuggestedDir(), suggested) << shown;
    }
}

TEST(AFrameLibrary, FillsTheFramesThatItNames) {
    auto animation = make<AniDef>("a");
    animation->read(blob(withLibrary));
    ActionData& action = *animation->getAction(0);
    action.completeDir();
    // Frames 0 and 2 are marked as waiting and frame 1 has no picture. The directions filled by
    // completeDir() share these frames and must not raise the count.
    EXPECT_EQ(action.frameToLoad, 2);
    // An action that is not there, then a frame with two pictures, then one that never waited.
    animation->appendLib(
        blob("0005 'oramo' FFFFFFFF 00000003"
             "09 63 63 00000002 00000001 'a' 00000001 'b'"
             "00 03 02 00000002 00000003 'abc' 00000002 'de'"
             "00 03 01 00000001 'x'"));
    // The library names direction 3, yet the picture appears in direction 7 as well, because the
    // mirrored direction holds the same frame object.
    EXPECT_EQ(textOf(action.getFrame(7, 2)->raw), "abc");
    EXPECT_EQ(textOf(action.getFrame(7, 2)->rawAlpha), "de");
    EXPECT_EQ(action.frameToLoad, 1);
    // A waiting frame already counts as one picture to decode. Frame 0 still waits and gives 1,
    // frame 2 got two pictures and gives 2; frame 1 had not been waiting and adds nothing.
    EXPECT_EQ(action.frameToDecode, 3);
}

TEST(AFrameLibrary, ThatIsBrokenFillsNothing) {
    auto animation = make<AniDef>("a");
    animation->read(blob(withLibrary));
    animation->getAction(0)->completeDir();
    // Announces two entries and holds one good one, so that the cases below can break the second.
    const std::string good = "0005 'oramo' 00000000 00000002 00 03 00 00000003 'abc'";
    // The first element spells out the pair type, which the plain braces after it need in order to
    // convert.
    for (const auto& [library, error] : {
             std::pair<std::string, std::string>{"0005 'Oramo'", "wrong jtd format"},
             {"0005 'oramo' 00000000 FFFFFFFF", "the animation data has a count of -1"},
             {"0005 'oramo' 00000000 7FFFFFFF", "the animation data ends too early"},
             {good + "00 03 02 FFFFFFFF", "the animation data has a count of -1"},
             {good + "00 03 02 00000002 00000001 'a' 7FFFFFFF", "the animation data ends too early"},
             {good + "00 03 03 00000000",
              "a frame library has a picture for frame 3 of direction 3, which action 0 does not have"},
             {good + "00 07 00 00000000",
              "a frame library has a picture for frame 0 of direction 7, which action 0 does not have"},
             {good + "00 FF 00 00000000",
              "a frame library has a picture for frame 0 of direction -1, which action 0 does not have"},
         }) {
        EXPECT_EQ(errorOf([&] { animation->appendLib(blob(library)); }), error) << library;
        // The good first entry must not have been filled in either: the whole library is checked
        // before a frame is touched. Direction 7 is refused although it shows frames by now, since
        // it was not stored in the file.
        EXPECT_EQ(animation->getAction(0)->frameToLoad, 2);
        EXPECT_TRUE(animation->getAction(0)->getFrame(3, 0)->raw.empty());
    }
}

TEST(AFrameLibrary, FindsItsFramesInAThinnedAnimation) {
    auto animation = make<AniDef>("a");
    animation->read(blob(withLibrary));
    ActionData& action = *animation->getAction(0);
    action.completeDir();
    // The action has frames 0 to 2, so 3 is past the end and changes nothing.
    action.removeFrame(3);
    EXPECT_EQ(action.frameCount, 3);
    // Takes the frame out of the eight directions and its delay out of the list. Frame 0 was
    // waiting, so both counters drop from 2 to 1.
    action.removeFrame(0);
    EXPECT_EQ(action.frameCount, 2);
    EXPECT_EQ(action.frameDelays.size(), 2u);
    for (int direction = 1; direction <= 8; ++direction) EXPECT_EQ(action.dirList[direction].frameList.size(), 2u);
    EXPECT_EQ(action.frameToLoad, 1);
    EXPECT_EQ(action.frameToDecode, 1);
    // Libraries go on using the numbers from the file. Entry 0 belongs to the removed frame and is
    // skipped, and entry 2 lands at position 1, where that frame has moved.
    animation->appendLib(blob("0005 'oramo' 00000000 00000002 00 03 00 00000003 'abc' 00 03 02 00000003 'def'"));
    EXPECT_EQ(textOf(action.getFrame(3, 1)->raw), "def");
    EXPECT_EQ(action.frameToLoad, 0);
    EXPECT_EQ(action.frameToDecode, 1);
}

TEST(AnOffsetInSpace, LiesSomewhereElseInEachDirection) {
    // The points are for directions 1 to 8. The directions 8, 7 and 6 give the points of 2, 3 and
    // 4 with x negated, as for 30,60,90: -9,-3 becomes 9,-3. A height alone moves the point
    // straight up, 100 by 9 pixels, whatever the direction.
    struct {
        Vector3D offset;
        std::vector<Point> screen;
    } cases[] = {
        {{0, 0, 0}, {{0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}}},
        {{100, 0, 0}, {{-11, 0}, {-8, -4}, {0, -6}, {8, -4}, {11, 0}, {-8, -4}, {0, -6}, {8, -4}}},
        {{0, 100, 0}, {{0, -9}, {0, -9}, {0, -9}, {0, -9}, {0, -9}, {0, -9}, {0, -9}, {0, -9}}},
        {{30, 60, 90}, {{-3, -1}, {-9, -3}, {-10, -7}, {-5, -11}, {3, -11}, {5, -11}, {10, -7}, {9, -3}}},
        {{-50, 200, 40}, {{5, -16}, {1, -15}, {-4, -16}, {-7, -18}, {-5, -21}, {7, -18}, {4, -16}, {-1, -15}}},
    };
    for (const auto& [offset, screen] : cases) {
        for (int direction = 1; direction <= 8; ++direction) {
            Point found;
            Utils3d::calculateScreenOffset(offset, direction, found);
            EXPECT_EQ(found, screen[direction - 1]) << offset.x << ' ' << direction;
        }
    }
}
