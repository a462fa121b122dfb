/*
 * Feeds pointer, key and text input to a stage and checks which events, focus changes, selections
 * and typed texts come out, and in what order. The pointer tests put three nested boxes on the
 * stage and write down each event that reaches its target in one string, which a test compares and
 * empties step by step. The typing tests share two text fields and compare their texts and
 * selections. Time passes only where a test asks for it, so pauses between taps are exact numbers.
 * The last tests check the helper stage itself: its timers and frames, its pictures and its
 * refusal to tap what can't be reached.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "stage/base/Utf.h"
#include "stage/draw/MemoryScreen.h"
#include "stage/input/Keyboard.h"
#include "stage/loop/Frames.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"
#include "stage/text/TextField.h"
#include "support/Folders.h"
#include "support/TestStage.h"

using namespace stage;

namespace {

// The rectangle is filled in the sprite's own coordinates, so it starts at the given position in
// the parent. It gives the pointer something to hit, and the name is what the log prints.
Ref<Sprite> box(const char* name, double x, double y, double width, double height) {
    auto sprite = make<Sprite>();
    sprite->setName(name);
    sprite->setPosition(x, y);
    sprite->graphics().fill(0x336699).rect(0, 0, width, height);
    return sprite;
}

// Writes down what reaches objects as their target: "button press, ...".
struct Log {
    std::string heard;

    // Listens on the object for each type. The listeners keep a pointer to this log, so it has to
    // stay where it is while events can still arrive.
    void follow(DisplayObject* object, std::vector<Name> types) {
        for (Name type : types)
            object->listen(type, {object, "log", [this, object](Event& event) {
                                      // Events of children pass through their parents too. Without
                                      // this a press of the button would be written down again for
                                      // the panel and the stage.
                                      if (event.target() != object) return;
                                      heard += (heard.empty() ? "" : ", ") + object->name() + " " + event.type().text();
                                  }});
    }
    void followAll(DisplayObject* object) {
        using P = PointerEvent;
        follow(object, {P::PRESS, P::MOVE, P::RELEASE, P::CLICK, P::DOUBLE_CLICK, P::RIGHT_CLICK, P::WHEEL,
                        P::ROLL_OVER, P::ROLL_OUT, P::LEAVE, TextEvent::LINK});
    }
    // Returns what was heard and empties it in one step, so that the next check sees only what
    // came after.
    std::string take() { return std::exchange(heard, ""); }
};

struct PointerTest : testing::Test {
    test::TestStage test{400, 300};
    // Positions are those in the parent: on the stage the button covers 20 to 70 both ways, the
    // other box 110 to 160 by 20 to 70, and the panel 10 to 210. The point (30, 30) therefore hits
    // the button and (120, 30) the other box.
    Ref<Sprite> panel = box("panel", 10, 10, 200, 200), button = box("button", 10, 10, 50, 50),
                other = box("other", 100, 10, 50, 50);
    Log log;

    void SetUp() override {
        test.stage.setName("stage");
        test.stage.add(panel);
        panel->add(button);
        panel->add(other);
        // The casts give the members of the list one common type, which the loop needs.
        for (DisplayObject* each : {(DisplayObject*)&test.stage, (DisplayObject*)panel.get(),
                                    (DisplayObject*)button.get(), (DisplayObject*)other.get()})
            log.followAll(each);
    }
};

}  // namespace

// The move is told before the changes of what lies under the pointer. Parents are entered before
// their children and left after them. From the button to the other box the panel is neither left
// nor entered, as the pointer stays within it.
TEST_F(PointerTest, AMouseEntersPressesTapsAndLeaves) {
    test.moveTo(30, 30);
    EXPECT_EQ(log.take(), "button move, panel rollOver, button rollOver");
    test.tap(30, 30);
    EXPECT_EQ(log.take(), "button press, button release, button click");
    test.moveTo(120, 30);
    EXPECT_EQ(log.take(), "other move, button rollOut, other rollOver");
    test.rightPress(120, 30);
    test.wheel(120, 30, -2);
    EXPECT_EQ(log.take(), "other rightClick, other wheel");
    test.stage.pointerInput().mouseLeave();
    EXPECT_EQ(log.take(), "other rollOut, panel rollOut, stage leave");
}

// A finger has no place before it touches. So one tap brings the move and the entering first, then
// the press, and the leaving right after the click.
TEST_F(PointerTest, AFingerMovesBeforeItPressesAndLeavesAfterItsTap) {
    test.byTouch = true;
    test.tap(30, 30);
    EXPECT_EQ(log.take(),
              "button move, panel rollOver, button rollOver, button press, button release, button click, "
              "button rollOut, panel rollOut");
    // Frames look again at what lies under a resting pointer, so a forgotten position would show
    // up here as another rollOver.
    test.frames(2);
    EXPECT_EQ(log.take(), "") << "no pointer rests where the finger was";
}

// Finger 1 has the pointer. What finger 2 does meanwhile is not heard, and finger 3 gets nothing
// as long as finger 2 is down, although finger 1 has gone. Only when the last one is lifted can a
// new touch press again.
TEST_F(PointerTest, OnlyTheFirstFingerCounts) {
    PointerInput& pointer = test.stage.pointerInput();
    pointer.touchPress(1, {30, 30});
    log.take();
    pointer.touchPress(2, {120, 30});
    pointer.touchMove(2, {130, 30});
    pointer.touchRelease(1, {30, 30});
    EXPECT_EQ(log.take(), "button release, button click, button rollOut, panel rollOut");
    pointer.touchPress(3, {30, 30});
    pointer.touchRelease(3, {30, 30});
    EXPECT_EQ(log.take(), "") << "not before all fingers are lifted";
    pointer.touchRelease(2, {120, 30});
    pointer.touchPress(1, {30, 30});
    log.take();
    // A cancelled touch still ends its press with a release, but there is no click.
    pointer.touchCancel(1);
    EXPECT_EQ(log.take(), "button release, button rollOut, panel rollOut");
}

// Each case changes something between press and release. The release then goes to whatever lies
// under the pointer at that time, and no click follows.
TEST_F(PointerTest, ATapNeedsOneObjectThatStays) {
    struct Case {
        const char* what;
        std::function<void()> between;
        const char* expected;
    } cases[] = {
        {"moved away", [&] { test.moveTo(120, 30); }, "other release"},
        {"hidden", [&] { button->setVisible(false); }, "panel release"},
        {"removed", [&] { button->removeFromParent(); }, "panel release"},
        {"all gone", [&] { panel->removeFromParent(); }, "stage release"},
    };
    // Two listeners share this count. The first hears releases on their way to other, panel and
    // panel, which makes 3. In the last case the stage itself is the target; the second listener
    // counts that one, and the first must not, or the sum would be 5.
    int releases = 0;
    test.stage.listen(PointerEvent::RELEASE, {&test.stage, "count", [&](Event&) { ++releases; }}, true);
    test.stage.listen(PointerEvent::RELEASE, {&test.stage, "own", [&](Event& event) {
                                                  if (event.target() == &test.stage) ++releases;
                                              }});
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        test.press(30, 30);
        each.between();
        // Drops the press and what the change brought about, so that the release stands first in
        // what is compared.
        log.take();
        test.release();
        std::string heard = log.take();
        // Only the text before the first comma counts, as roll events may follow. With no comma
        // the whole text is taken.
        EXPECT_EQ(heard.substr(0, heard.find(',')), each.expected);
        EXPECT_EQ(heard.find("click"), std::string::npos);
        // Puts everything back for the next case, the button below the other box as it was.
        test.stage.add(panel);
        panel->addAt(button, 0);
        button->setVisible(true);
    }
    EXPECT_EQ(releases, 4) << "every release passes the stage";
}

// A listener that throws must not keep the rest of the tap from being told; its text is collected
// instead of leaving the test. The second half takes the target away in the middle of its own
// press.
TEST_F(PointerTest, SurvivesListenersThatThrowOrRemoveTheTarget) {
    test.keepErrors = true;
    button->listen(PointerEvent::ROLL_OVER, {button.get(), "throw", [](Event&) { throw Error("broken"); }});
    test.tap(30, 30);
    EXPECT_EQ(test.errors, std::vector<std::string>{"broken"});
    EXPECT_NE(log.take().find("button click"), std::string::npos);

    panel->listen(PointerEvent::PRESS, {panel.get(), "clear", [&](Event&) {
                                            test.stage.removeAll();
                                            // Gives up the test's own references too, so that the
                                            // objects may go away while their event is still being
                                            // handled.
                                            button = other = nullptr;
                                        }});
    test.tap(30, 30);
    EXPECT_EQ(test.stage.count(), 0);
    EXPECT_EQ(log.take().find("click"), std::string::npos);
}

// Taps three times and turns the clicks into letters: c for a click, D for a double click.
TEST_F(PointerTest, ADoubleTapReplacesTheSecondTapWhereWanted) {
    button->setDoubleClicks(true);
    auto taps = [&](DisplayObject* object, double pause) {
        log.take();
        for (int i = 0; i < 3; ++i) {
            test.tap(object);
            test.advance(pause);
        }
        std::string kinds;
        // "lick" is in both click and doubleClick, and the letter before it, c or C, tells them
        // apart. Without a match npos + 1 is 0, which ends the loop. Otherwise the search goes on
        // behind the l.
        for (std::string heard = log.take(); size_t at = heard.find("lick") + 1; heard = heard.substr(at))
            kinds += heard[at - 2] == 'C' ? 'D' : 'c';
        return kinds;
    };
    // The second of two quick taps becomes a double click, and the third begins anew. With 600
    // between them, or on an object that wants no double clicks, all stay clicks.
    EXPECT_EQ(taps(button.get(), 100), "cDc");
    // Long enough that the last tap of one round is not paired with the first of the next.
    test.advance(1000);
    EXPECT_EQ(taps(button.get(), 600), "ccc");
    EXPECT_EQ(taps(other.get(), 100), "ccc");
}

// The first one closes a window, say; the second is not meant for what lay beneath.
TEST_F(PointerTest, TheSecondOfTwoQuickTapsGoesNowhereWhenTheFirstIsSettled) {
    PointerInput& pointer = test.stage.pointerInput();
    const char *onButton = "button press, button release, button click",
               *onPanel = "panel press, panel release, panel click";
    // The function runs after the first tap has ended, then the pause passes and the pointer moves
    // aside by the given distance. The cases set the limits: 200 is quick and 400 is not, 20 aside
    // is the same place and 30 is not. At 60 the pointer is still where the button was, so it is
    // the distance that decides.
    struct Case {
        const char* what;
        std::function<void()> first;
        double pause, away;
        const char* second;
    } cases[] = {
        {"gone", [&] { button->removeFromParent(); }, 200, 20, ""},
        {"hidden", [&] { button->setVisible(false); }, 200, 0, ""},
        {"on its way out", [&] { pointer.loseTapped(); }, 200, 0, ""},
        {"done by something else", [&] { pointer.settleTap(); }, 200, 0, onButton},
        {"still there", [] {}, 50, 20, onButton},
        {"slower", [&] { button->removeFromParent(); }, 400, 0, onPanel},
        {"elsewhere", [&] { button->removeFromParent(); }, 200, 30, onPanel},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        test.advance(1000);
        test.tap(30, 30);
        each.first();
        test.advance(each.pause);
        test.moveTo(30 + each.away, 30);
        // Drops the first tap and the move, so that only the second tap is compared.
        log.take();
        test.tap(30 + each.away, 30);
        EXPECT_EQ(log.take(), each.second);
        button->setVisible(true);
        panel->add(button);
    }
    // A finger still moves and enters as it touches, but there is no press, release or click.
    test.byTouch = true;
    test.tap(30, 30);
    button->removeFromParent();
    log.take();
    test.tap(30, 30);
    EXPECT_EQ(log.take(), "panel move, panel rollOver, panel rollOut");
}

// Each click settles its tap, so a quick second one is taken for a slip and dropped. Whoever goes
// on at that pace means it, and from the third tap on all count.
TEST_F(PointerTest, WhoGoesOnTappingWhatDealsMeansIt) {
    int deals = 0;
    button->listen(PointerEvent::CLICK, {button.get(), "deal", [&](Event&) {
                                             ++deals;
                                             test.stage.pointerInput().settleTap();
                                         }});
    // Taps in groups of the given size with 400 more before each group, and returns how many
    // clicks arrived.
    const auto taps = [&](int count, double held, double pause, int times = 1) {
        test.advance(1000);
        deals = 0;
        for (int i = 0; i < count * times; ++i) {
            if (i % count == 0) test.advance(400);
            test.press(30, 30);
            test.advance(held);
            test.release();
            test.advance(pause);
        }
        return deals;
    };
    EXPECT_EQ(taps(2, 0, 200), 1);
    EXPECT_EQ(taps(2, 0, 400), 2);
    // Six taps give five clicks: only the second is lost.
    for (auto [held, pause] : {std::pair(0, 100), {0, 200}, {80, 200}}) EXPECT_EQ(taps(6, held, pause), 5);
    // Two pairs, and each loses its second tap: the longer break between them starts the count
    // again.
    EXPECT_EQ(taps(2, 60, 120, 2), 2) << "who always taps twice";

    // Whoever looks at what each tap brings has no even pace.
    for (double held : {0, 100}) {
        test.advance(1000);
        deals = 0;
        for (int i = 0; i < 20; ++i) {
            test.press(30, 30);
            test.advance(held);
            test.release();
            // The time held is taken off the pause, so presses follow each other after 300 or 500
            // however long each is held. The 80 and 200 above make 280 and lose a tap; 300 loses
            // none.
            test.advance((i % 3 ? 300 : 500) - held);
        }
        EXPECT_EQ(deals, 20) << "held for " << held;
    }
}

// Taps come in pairs, 120 apart with 300 between the pairs. Settling the first double click must
// not use up the third tap, or the second pair would not be complete.
TEST_F(PointerTest, WhatADoubleTapUsesIsUsedAgainByTheNext) {
    int uses = 0;
    button->setDoubleClicks(true);
    button->listen(PointerEvent::DOUBLE_CLICK, {button.get(), "use", [&](Event&) {
                                                    ++uses;
                                                    test.stage.pointerInput().settleTap();
                                                }});
    for (int i = 0; i < 4; ++i) {
        test.press(30, 30);
        test.release();
        test.advance(i % 2 ? 300 : 120);
    }
    EXPECT_EQ(uses, 2);
}

// Whoever takes the press for a drag says whether a click may still follow. The release is told
// either way.
TEST_F(PointerTest, WhatIsDraggedIsNotTapped) {
    for (bool mayTap : {false, true}) {
        test.press(30, 30);
        test.stage.pointerInput().takePress(mayTap);
        log.take();
        test.release();
        EXPECT_EQ(log.take(), mayTap ? "button release, button click" : "button release");
    }
}

// No pointer input comes after the first move here. The frame alone finds out that the button or
// the panel is no longer under the pointer.
TEST_F(PointerTest, NoticesWhatMovesUnderARestingPointer) {
    test.moveTo(30, 30);
    log.take();
    button->setX(300);
    test.frames();
    EXPECT_EQ(log.take(), "button rollOut");
    panel->removeFromParent();
    test.frames();
    EXPECT_EQ(log.take(), "panel rollOut");
}

// The panel is scaled by 2, so 20 and 10 on the stage are 10 and 5 for the button, which goes from
// (10, 10) to (20, 15). The limits, too, are in the panel's coordinates and hold for the button's
// position.
TEST_F(PointerTest, DragsWithinLimitsOfTheParent) {
    panel->setScaleX(2);
    panel->setScaleY(2);
    button->listen(PointerEvent::PRESS, {button.get(), "drag", [&](Event&) {
                                             button->startDrag(false, Rect{0, 0, 95, 40});
                                         }});
    test.press(40, 40);
    test.moveTo(60, 50);
    EXPECT_EQ(button->x(), 20);
    EXPECT_EQ(button->y(), 15);
    // Without limits the button would go to (110, 185); it is stopped at (95, 40). What lies under
    // the pointer is still found where the pointer really is.
    test.moveTo(240, 390);
    EXPECT_EQ(button->x(), 95);
    EXPECT_EQ(button->y(), 40);
    EXPECT_EQ(button->dropTarget(), panel.get());
    test.moveTo(240, 50);
    EXPECT_EQ(button->dropTarget(), other.get());
    // Letting go does not end the drag. Only stopDrag does, and after it the button stays and the
    // last drop target can still be asked for.
    test.release();
    EXPECT_TRUE(button->dragged());
    button->stopDrag();
    test.moveTo(50, 50);
    EXPECT_EQ(button->x(), 95);
    EXPECT_EQ(button->dropTarget(), other.get());
}

// Without a focus the stage is the target of a key. With one the key goes to the focused object
// and passes its parents on the way up, so the panel hears it before the stage.
TEST(Keys, GoToTheFocusAndPassTheStage) {
    test::TestStage test;
    auto panel = box("panel", 0, 0, 100, 100), button = box("button", 0, 0, 50, 50);
    panel->add(button);
    test.stage.add(panel);
    std::string heard;
    auto listen = [&](DisplayObject* object, Name type, const char* text) {
        object->listen(type, {object, "keys", [&heard, text](Event& event) {
                                  heard += text + std::to_string(dynamic_cast<KeyEvent&>(event).code) + " ";
                              }});
    };
    listen(panel.get(), KeyEvent::DOWN, "panel ");
    listen(&test.stage, KeyEvent::DOWN, "stage ");
    listen(&test.stage, KeyEvent::UP, "up ");
    test.key('A');
    EXPECT_EQ(std::exchange(heard, ""), "stage 65 up 65 ");
    test.stage.setFocus(button.get());
    test.key(key::escape);
    EXPECT_EQ(std::exchange(heard, ""), "panel 27 stage 27 up 27 ");

    EXPECT_TRUE(test.stage.keyboard().press(key::back, 0));
    // This listener comes before the others and stops the event, so neither panel nor stage hears
    // it. The press returns false because the event was prevented.
    test.stage.listen(KeyEvent::DOWN,
                      {&test.stage, "back",
                       [](Event& event) {
                           event.prevent();
                           event.stopNow();
                       }},
                      true, 1);
    heard = "";
    EXPECT_FALSE(test.stage.keyboard().press(key::back, 0));
    EXPECT_EQ(heard, "");
}

namespace {

struct TypingTest : testing::Test {
    test::TestStage test{400, 300};
    // These call field(), which adds to the stage, so the stage has to be declared before them.
    Ref<TextField> first = field("first", 20), second = field("second", 60);

    Ref<TextField> field(const char* name, double y, double x = 20) {
        auto made = make<TextField>();
        made->setName(name);
        made->setPosition(x, y);
        made->setWidth(200);
        made->setHeight(24);
        made->setEditable(true);
        test.stage.add(made);
        return made;
    }
};

}  // namespace

TEST_F(TypingTest, GoesToTheFieldThatWasPressed) {
    // Lies from -300 to -100 and can't be seen. The tab key has to pass it over and go from the
    // second field to the first.
    field("of a panel that has slid away", 100, -300);
    test.tap(first.get());
    test.type("中文");
    test.tap(second.get());
    test.type("b");
    test.key(key::tab);
    test.type("龙");
    EXPECT_EQ(test.stage.focus(), first.get());
    EXPECT_EQ(first->text(), "龙") << "going there by key selects what is there";
    EXPECT_EQ(second->text(), "b");
    // A tap beside all fields takes the focus away, and what is typed then goes nowhere.
    test.tap(300, 200);
    EXPECT_EQ(test.stage.focus(), nullptr);
    test.type("x");
    EXPECT_EQ(first->text() + second->text(), "龙b");
}

// The text comes between the press and the release of its key. If the press was prevented, the
// text that follows it is dropped: a is greater than 9 and is left out, 5 gets in.
TEST_F(TypingTest, IsLeftOutWhenItsKeyWasPrevented) {
    test.tap(first.get());
    first->listen(KeyEvent::DOWN, {first.get(), "digits", [](Event& event) {
                                       if (dynamic_cast<KeyEvent&>(event).character > '9') event.prevent();
                                   }});
    for (char32_t character : {'a', '5'}) {
        test.stage.keyboard().press(static_cast<int>(character), character);
        test.type(std::string(1, static_cast<char>(character)));
        test.stage.keyboard().release(static_cast<int>(character), character);
    }
    EXPECT_EQ(first->text(), "5");
}

// While a word is being composed, enter belongs to the input method and the field hears no key.
// The finished text ends that, so the next enter counts as the first.
TEST_F(TypingTest, AnInputMethodHasTheKeysWhileItComposes) {
    test.tap(first.get());
    int keys = 0;
    first->listen(KeyEvent::DOWN, {first.get(), "count", [&](Event&) { ++keys; }});
    test.stage.keyboard().compose("zhong", 5);
    test.key(key::enter);
    test.type("中");
    EXPECT_EQ(keys, 0);
    EXPECT_EQ(first->text(), "中");
    test.key(key::enter);
    test.stage.keyboard().compose("wen", 3);
    // Going to another field drops the unfinished word, and the enter after it goes to the second
    // field. The count stays at 1.
    test.tap(second.get());
    test.key(key::enter);
    EXPECT_EQ(keys, 1);
    EXPECT_EQ(first->text(), "中") << "what was not finished is dropped";
}

TEST_F(TypingTest, ReplacesWhatThePointerSelected) {
    first->setText("abcdef");
    Rect b = *first->boxOf(1), e = *first->boxOf(4);
    // One pixel right of a letter's left edge is nearest to the place before it. From b to e this
    // selects 1 to 4, "bcd", which the typed text replaces.
    Point from = first->toStage({b.x + 1, b.y + 5}), to = first->toStage({e.x + 1, e.y + 5});
    test.drag(from, to);
    EXPECT_EQ(first->selectionStart(), 1);
    EXPECT_EQ(first->selectionEnd(), 4);
    test.type("中");
    EXPECT_EQ(first->text(), "a中ef");
}

// The first tap only sets the caret. The second press at the same place selects: a word, a mark by
// itself, or Chinese characters up to the next mark. In a masked field it is the whole text.
TEST_F(TypingTest, ASecondPressSelectsTheWord) {
    struct Case {
        const char* text;
        int pressed;
        const char* selected;
        bool masked = false;
    };
    for (const Case& each : {Case{"one two, three", 5, "two"}, Case{"one two, three", 7, ","},
                             Case{"去洛阳，好", 1, "去洛阳"}, Case{"one two", 1, "one two", true}}) {
        first->setText(each.text);
        first->setMasked(each.masked);
        const Rect box = *first->boxOf(each.pressed);
        const Point at = first->toStage({box.x + 1, box.y + 5});
        test.tap(at.x, at.y);
        EXPECT_EQ(first->selectionStart(), first->selectionEnd());
        test.press(at.x, at.y);
        // A tiny move with the pointer down must not turn the selected word into a dragged
        // selection.
        test.moveTo(at.x + 1, at.y);
        test.release();
        EXPECT_EQ(utf::slice(first->text(), first->selectionStart(), first->selectionEnd()), each.selected);
        // Keeps the taps of the next case from following on these.
        test.advance(1000);
    }
    first->setMasked(false);
    first->setText("one two");
    const Point one = first->toStage({4, 10}), two = first->toStage({first->boxOf(5)->x + 1, 10});
    test.tap(one.x, one.y);
    test.tap(two.x, two.y);
    EXPECT_EQ(first->selectionStart(), first->selectionEnd()) << "two quick taps in different places";
}

// In the second round the field still has the focus, but its number was set anew. A tap on it
// still lets the typed text replace all of it.
TEST_F(TypingTest, ANumberThatWasTappedIsTypedAnew) {
    first->setAllowed("0-9");
    for (const char* typed : {"100", "5"}) {
        first->setText("1");
        test.tap(first->x() + 3, first->y() + 10);
        test.type(typed);
        EXPECT_EQ(first->text(), typed);
        test.advance(1000);
    }
}

// The opposite of the test before: a tap into a number that was just typed sets the caret.
// Backspace takes the 3 away and 9 goes in its place. After a visit to the other field, typing
// replaces the whole number again.
TEST_F(TypingTest, ANumberIsCorrectedWhileItIsTyped) {
    first->setAllowed("0-9");
    test.tap(first.get());
    test.type("12345");
    test.advance(1000);
    const Rect three = *first->boxOf(2);
    const Point behind = first->toStage({three.right(), three.y + 5});
    test.tap(behind.x, behind.y);
    test.key(key::backspace);
    test.type("9");
    EXPECT_EQ(first->text(), "12945");
    test.tap(second.get());
    test.tap(first.get());
    test.type("7");
    EXPECT_EQ(first->text(), "7") << "who comes back types another one";
}

TEST_F(TypingTest, AWordThatIsBeingComposedStaysOutOfTheNextField) {
    // It keeps what it composes until it is told to stop.
    struct InputMethod : MemoryScreen {
        InputMethod() : MemoryScreen(400, 300) {}
        void startTyping(const Rect&) override { on = true; }
        void stopTyping() override {
            on = false;
            word = "";
        }
        bool on = false;
        std::string word;
    };
    auto screen = make<InputMethod>();
    test.stage.open(screen);
    test.tap(first.get());
    test.frames();
    // Stands for what the input method holds itself. Only stopTyping empties it, so the field must
    // stop it and then start it again for the next one: on has to be true and the word empty.
    screen->word = "中文";
    test.stage.keyboard().compose("zhongwen", 8);
    test.tap(second.get());
    test.frames(2);
    EXPECT_TRUE(screen->on);
    EXPECT_EQ(screen->word, "");
}

TEST_F(TypingTest, TheInputMethodIsShownWhereTheCaretIsSeen) {
    struct Watched : MemoryScreen {
        Watched() : MemoryScreen(400, 300) {}
        void startTyping(const Rect& at) override { place = at; }
        Rect place;
    };
    auto screen = make<Watched>();
    test.stage.open(screen);
    first->setHeight(60);
    first->setMultiline(true);
    first->setText("1\n2\n3\n4\n5\n6\n7\n8");
    test.stage.setFocus(first.get());
    // The caret goes behind the last of eight lines, more than the field has room for, so the
    // field scrolls. The place told to the screen must take that into account and lie within the
    // field.
    first->select(first->length(), first->length());
    test.frames();
    EXPECT_GT(first->firstVisibleLine(), 0);
    EXPECT_GE(screen->place.y, first->y());
    EXPECT_LE(screen->place.bottom(), first->y() + first->height() + 1);

    const double x = screen->place.x;
    test.stage.keyboard().compose("zhong", 5);
    test.frames();
    EXPECT_GT(screen->place.x, x + 10) << "it follows what is composed";
}

// A frame takes about 42 ms, yet 17 ms after typing or dragging nothing is left to draw. Input is
// shown without waiting for the next frame.
TEST_F(TypingTest, IsSeenBeforeTheNextFrame) {
    test.tap(first.get());
    test.frames();
    test.type("中");
    test.advance(17);
    EXPECT_FALSE(test.stage.draw()) << "drawn already";
    EXPECT_EQ(first->text(), "中");

    auto handle = box("handle", 300, 100, 20, 20);
    test.stage.add(handle);
    handle->listen(PointerEvent::PRESS, {handle.get(), "drag", [&](Event&) { handle->startDrag(); }});
    test.press(handle.get());
    test.frames();
    test.moveTo(320, 150);
    test.advance(17);
    EXPECT_FALSE(test.stage.draw()) << "drawn already";
    EXPECT_GT(handle->y(), 100);
}

TEST_F(TypingTest, SmallTurnsOfTheWheelAddUp) {
    first->setHeight(60);
    first->setMultiline(true);
    first->setText("1\n2\n3\n4\n5\n6\n7\n8");
    // Eight quarters make two whole lines. If each turn were rounded by itself, the field would
    // not move.
    for (int i = 0; i < 8; ++i) test.wheel(30, 30, -0.25);
    EXPECT_EQ(first->firstVisibleLine(), 2);
    test.wheel(30, 30, 1);
    EXPECT_EQ(first->firstVisibleLine(), 1);
}

TEST_F(TypingTest, ATappedLinkComesBeforeTheTap) {
    Log log;
    first->setEditable(false);
    first->setMarkup("<a href=\"event:open\">打开</a> 文字");
    log.followAll(first.get());
    // Character 0 belongs to the link; 4 is the last one of the plain text behind it.
    Rect link = *first->boxOf(0), plain = *first->boxOf(4);
    Point at = first->toStage({link.x + link.width / 2, link.y + link.height / 2});
    test.moveTo(at.x, at.y);
    log.take();
    test.tap(at.x, at.y);
    EXPECT_EQ(log.take(), "first press, first release, first link, first click");
    at = first->toStage({plain.x + plain.width / 2, plain.y + plain.height / 2});
    test.moveTo(at.x, at.y);
    log.take();
    test.tap(at.x, at.y);
    EXPECT_EQ(log.take(), "first press, first release, first click");
}

TEST(TheTestStage, LetsTimersAndFramesComeInOrder) {
    test::TestStage test;
    std::string order;
    auto owner = make<EventDispatcher>();
    auto timer = make<SystemTimer>(30, Delegate<void()>(owner.get(), "timer", [&] {
                                       order += "t";
                                       // Work put off by a timer has to run before the next frame,
                                       // so each t is followed by its l.
                                       Loop::inst().later([&] { order += "l"; });
                                   }));
    timer->start();
    Frames::each().add({owner.get(), "frame", [&] { order += "f"; }});
    test.advance(100);  // timers at 30, 60 and 90, frames at 41.7 and 83.3
    EXPECT_EQ(order, "tlftlftl");
    order = "";
    timer->stop();
    test.frames(240);
    EXPECT_EQ(order, std::string(240, 'f'));
    // Two frames passed in the first 100 ms and 240 after it, and the clock stands exactly at the
    // last of them.
    EXPECT_NEAR(Clock::running(), 242 * 1000.0 / 24, 1e-6);

    Loop::Ticket work = Loop::inst().work([] {}, [&] { order = "done"; });
    EXPECT_TRUE(test.until([&] { return order == "done"; }));
    EXPECT_FALSE(test.until([] { return false; }, 50));
    // Errors are not collected here as in the test with keepErrors, so this one comes out of
    // advance.
    Loop::inst().later([] { throw Error("nobody caught this"); });
    EXPECT_THROW(test.advance(1), Error);
}

TEST(TheTestStage, ShowsWhatAPlayerSees) {
    test::TestStage test(100, 80);
    auto button = box("button", 10, 10, 20, 20);
    test.stage.add(button);
    EXPECT_EQ(test.picture()->pixel(15, 15), 0xFF336699);
    button->setX(50);
    EXPECT_EQ(test.picture()->pixel(15, 15), 0xFF000000);
    std::filesystem::path file = test::source() + "/build/screens/test-stage.png";
    // A picture left by an earlier run would let the check below pass.
    std::filesystem::remove(file);
    test.save("test-stage");
    EXPECT_TRUE(std::filesystem::exists(file));
}

// Tapping an object fails with an error if it is not on the stage, lies under another one or is
// out of sight. A cover that takes no pointer is no hindrance. At -60 the button, 50 wide, ends at
// -10.
TEST(TheTestStage, TapsOnlyWhatAPlayerCouldTap) {
    test::TestStage test;
    auto button = box("button", 0, 0, 50, 50), cover = box("cover", 0, 0, 100, 100);
    EXPECT_THROW(test.tap(button.get()), Error);
    test.stage.add(button);
    test.tap(button.get());
    test.stage.add(cover);
    EXPECT_THROW(test.tap(button.get()), Error);
    cover->setTakesPointer(false);
    test.tap(button.get());
    button->setX(-60);
    EXPECT_THROW(test.tap(button.get()), Error);
}
