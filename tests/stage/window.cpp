/*
 * Checks how a window turns SDL's events into those of the stage, and how the stage follows its
 * window. Before each test a stage of 400 by 300 is opened, with listeners that add what they hear
 * to one text. A test pushes events, lets one turn pass and compares the text gathered since the
 * turn before. Hiding, showing and resizing are done by calling SDL on the window itself.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "stage/display/Stage.h"
#include "stage/draw/WindowScreen.h"
#include "stage/input/Keyboard.h"
#include "stage/input/PointerInput.h"
#include "stage/text/TextField.h"

using namespace stage;

namespace {

// A window of SDL's driver without a display, given the events that a system would send.
struct WindowTest : testing::Test {
    std::string heard;

    void SetUp() override {
        // Comes before the stage opens, so that its timers run on a clock that moves only when a
        // test says so.
        Clock::makeVirtual();
        Stage::inst().open(make<WindowScreen>("游戏", 400, 300));
        for (Name type : {PointerEvent::PRESS, PointerEvent::RELEASE, PointerEvent::CLICK, PointerEvent::WHEEL})
            Stage::inst().listen(type, {&Stage::inst(), "pointer", [this](Event& sent) {
                                            auto& event = dynamic_cast<PointerEvent&>(sent);
                                            heard += event.type().text() + (event.touch ? " by touch " : " ") +
                                                     std::to_string(int(event.onStage.x)) + "," +
                                                     std::to_string(int(event.onStage.y)) + "; ";
                                        }});
        Stage::inst().listen(KeyEvent::DOWN, {&Stage::inst(), "keys", [this](Event& event) {
                                                  heard += "key " +
                                                           std::to_string(dynamic_cast<KeyEvent&>(event).code) + "; ";
                                              }});
    }

    std::string give(std::vector<SDL_Event> events) {
        // Events are queued first and handled when the due timers fire. Taking the text empties
        // it, so each call returns only its own news. With no events it still handles what SDL
        // queued itself, such as a new size.
        for (SDL_Event& event : events) SDL_PushEvent(&event);
        Clock::advance(10);
        SystemTimer::fireDue();
        return std::exchange(heard, "");
    }
    static SDL_Event button(uint32_t type, int x, int y, uint32_t which = 0) {
        SDL_Event event = {};
        event.button = {type, 0, 0, which, SDL_BUTTON_LEFT, type == SDL_MOUSEBUTTONDOWN, 1, 0, x, y};
        return event;
    }
    static SDL_Event finger(uint32_t type, float x, float y) {
        SDL_Event event = {};
        // SDL gives a finger's place as a part of the window: 0.5 and 0.5 on 400 by 300 is
        // 200,150.
        event.tfinger = {type, 0, 7, 1, x, y, 0, 0, 1, 0};
        return event;
    }
    static SDL_Event key(SDL_Keycode code, bool repeated = false) {
        SDL_Event event = {};
        event.type = SDL_KEYDOWN;
        event.key.repeat = repeated;
        event.key.keysym.sym = code;
        return event;
    }
    static Ref<TextField> editedField() {
        auto field = make<TextField>();
        field->setEditable(true);
        Stage::inst().add(field);
        Stage::inst().setFocus(field.get());
        // The refresh lets the text input follow the focus; setting the focus comes first.
        Stage::inst().keyboard().refresh();
        return field;
    }
};

}  // namespace

TEST_F(WindowTest, GetsNoSmallerThanItsLeast) {
    Stage::inst().screen()->setMinimumSize(320, 240);
    // Only the width is below its least: 100 becomes 320, while 280 stays, being over 240.
    SDL_SetWindowSize(SDL_GetWindowFromID(1), 100, 280);
    give({});
    EXPECT_EQ(Stage::inst().stageWidth(), 320);
    EXPECT_EQ(Stage::inst().stageHeight(), 280);
}

TEST_F(WindowTest, TellsATouchOnceAndNotAgainAsAMouse) {
    EXPECT_EQ(give({button(SDL_MOUSEBUTTONDOWN, 10, 20), button(SDL_MOUSEBUTTONUP, 10, 20)}),
              "press 10,20; release 10,20; click 10,20; ");
    // A system may send a touch a second time as a mouse with this special id. Both name the same
    // place, so a duplicate would show as a second press in the text.
    EXPECT_EQ(give({finger(SDL_FINGERDOWN, 0.5, 0.5), button(SDL_MOUSEBUTTONDOWN, 200, 150, SDL_TOUCH_MOUSEID),
                    finger(SDL_FINGERUP, 0.5, 0.5), button(SDL_MOUSEBUTTONUP, 200, 150, SDL_TOUCH_MOUSEID)}),
              "press by touch 200,150; release by touch 200,150; click by touch 200,150; ");
    // The hints keep SDL from making one kind out of the other. Pushed events pass them by, so the
    // check above covers the window's own filter.
    EXPECT_STREQ(SDL_GetHint(SDL_HINT_TOUCH_MOUSE_EVENTS), "0");
    EXPECT_STREQ(SDL_GetHint(SDL_HINT_MOUSE_TOUCH_EVENTS), "0");
}

TEST_F(WindowTest, TranslatesKeys) {
    // SDL's code for the A key is that of the small letter, 97, but listeners get the capital's,
    // 65. Enter on the keypad arrives as 13.
    EXPECT_EQ(give({key(SDLK_a), key(SDLK_7), key(SDLK_F5), key(SDLK_KP_ENTER), key(SDLK_AC_BACK), key(SDLK_MENU)}),
              "key 65; key 55; key 116; key 13; key 16777238; key 16777234; ");
}

TEST_F(WindowTest, RepeatsAHeldKeyForTextsAndSteeringOnly) {
    EXPECT_EQ(give({key(SDLK_b), key(SDLK_b, true), key(SDLK_LEFT), key(SDLK_LEFT, true)}), "key 66; key 37; key 37; ");
    auto field = editedField();
    field->setText("abc");
    field->select(3, 3);
    // Listeners hear the held key once, yet the field acts on both: from the caret behind "abc" it
    // leaves "ab", then "a".
    EXPECT_EQ(give({key(SDLK_BACKSPACE), key(SDLK_BACKSPACE, true)}), "key 8; ");
    EXPECT_EQ(field->text(), "a");
}

TEST_F(WindowTest, BringsBackAKeyboardThatWasPutAway) {
    auto field = editedField();
    SDL_StopTextInput();  // as the system does then
    // The focus alone does not bring the keyboard back; it takes the tap below, followed by
    // another refresh.
    Stage::inst().keyboard().refresh();
    EXPECT_FALSE(SDL_IsTextInputActive());
    give({finger(SDL_FINGERDOWN, 0.1, 0.1), finger(SDL_FINGERUP, 0.1, 0.1)});
    Stage::inst().keyboard().refresh();
    EXPECT_TRUE(SDL_IsTextInputActive());
}

TEST_F(WindowTest, LetsGoOfTheMouseWhenItIsHidden) {
    SDL_Window* window = SDL_GetWindowFromID(1);
    give({button(SDL_MOUSEBUTTONDOWN, 10, 20)});
    SDL_HideWindow(window);
    // The held button is let go at its last place, without a click. The real release, coming
    // later, must then tell nothing.
    EXPECT_EQ(give({}), "release 10,20; ");
    SDL_ShowWindow(window);
    EXPECT_EQ(give({button(SDL_MOUSEBUTTONUP, 10, 20)}), "");
}

TEST_F(WindowTest, TypesIntoTheFieldWithTheFocusOnly) {
    EXPECT_FALSE(SDL_IsTextInputActive());
    auto field = editedField();
    EXPECT_TRUE(SDL_IsTextInputActive());
    SDL_Event text = {};
    text.type = SDL_TEXTINPUT;
    // SDL hands over typed text as UTF-8 in a small fixed array; these two characters take six
    // bytes and the closing zero.
    std::strcpy(text.text.text, "中文");
    give({text});
    EXPECT_EQ(field->text(), "中文");
    field->removeFromParent();
    Stage::inst().keyboard().refresh();
    EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST_F(WindowTest, IsDrawnOnlyWhileItIsSeen) {
    Stage& stage = Stage::inst();
    SDL_Window* window = SDL_GetWindowFromID(1);
    ASSERT_TRUE(window);
    give({});
    // Uses up the first picture, so that the later results depend on the new color and on being
    // seen.
    stage.draw();
    SDL_HideWindow(window);
    give({});
    stage.setColor(stage.color() + 1);
    EXPECT_FALSE(stage.draw());
    SDL_ShowWindow(window);
    give({});
    EXPECT_TRUE(stage.draw());
    // What it showed may be lost, though nothing has changed.
    SDL_HideWindow(window);
    // Both happen before the next turn, so even a window hidden only in between has to be painted
    // anew.
    SDL_ShowWindow(window);
    give({});
    EXPECT_TRUE(stage.draw());
}

TEST_F(WindowTest, NeedsADisplay) {
    EXPECT_TRUE(WindowScreen::hasDisplay());
    // SDL chooses its driver when video starts, so it has to be closed and started again for the
    // missing variables to count.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    for (const char* name : {"SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"}) unsetenv(name);
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::string(driver) != "offscreen") GTEST_SKIP() << "there is a real one";
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    EXPECT_FALSE(WindowScreen::hasDisplay());
}

TEST_F(WindowTest, GivesTheStageItsSizeAndTitle) {
    EXPECT_EQ(Stage::inst().stageWidth(), 400);
    SDL_Window* window = SDL_GetWindowFromID(1);
    ASSERT_TRUE(window);
    SDL_SetWindowSize(window, 500, 350);
    give({});
    EXPECT_EQ(Stage::inst().stageWidth(), 500);
    EXPECT_EQ(Stage::inst().stageHeight(), 350);
    Stage::inst().screen()->setTitle("游戏 - 小龙");
    EXPECT_STREQ(SDL_GetWindowTitle(window), "游戏 - 小龙");
    // The first call may still paint the new size; if it does, the second has to find nothing to
    // do.
    EXPECT_FALSE(Stage::inst().draw() && Stage::inst().draw()) << "nothing changed in between";
}
