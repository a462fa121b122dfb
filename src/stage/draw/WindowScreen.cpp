/*
 * Opens a system window through SDL, carries the system's events to the stage and shows the
 * stage's frames. onMade() starts the video, makes window, renderer and painter in that order, and
 * then starts a timer that calls poll(). poll() empties SDL's queue into handle(), which sorts
 * events between the handlers for keys, window and pointer. Drawing goes the other way: begin()
 * hands out the painter, scaled by the density that measure() last found, and end() shows the
 * frame. Sizes and positions are in window points; pixels matter only for the density.
 */
#include "stage/draw/WindowScreen.h"

#include <SDL.h>

#include <string_view>

#include "stage/base/Error.h"
#include "stage/device/Device.h"
#include "stage/display/Stage.h"
#include "stage/draw/ScreenPainter.h"
#include "stage/input/Keyboard.h"
#include "stage/input/PointerInput.h"
#include "stage/loop/Loop.h"

namespace stage {

namespace {
// Milliseconds between two looks at the system's events: often while a person is busy, else seldom,
// since each wakes the processor.
constexpr double busyPeriod = 8, quietPeriod = 40, busyTime = 2000;

// Sets the hints before the video starts, so that they hold from the beginning. On failure the
// video is not left running and SDL_GetError() has the reason, which onMade() puts into its error.
// The offscreen driver counts as a failure unless SDL_VIDEODRIVER is set, so whoever asks for it
// still gets it.
bool startVideo() {
    // A finger is a finger and a mouse a mouse: by default each would come a second time as the other.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // The back button then arrives as the key SDLK_AC_BACK instead of leaving the program at once;
    // handleKey() decides whether the system still gets it.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // Where it finds no display, SDL takes a driver by itself that shows nothing to anybody.
    if (!SDL_getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        // Set after quitting, so that this is the text SDL_GetError() finds last.
        SDL_SetError("there is no screen to show a window on");
        return false;
    }
    // SDL holds the screen saver off by default while its video runs.
    SDL_EnableScreenSaver();
    // Letters are keys until a text field has the focus.
    SDL_StopTextInput();
    return true;
}

// Reads the keys as they are at the moment of the call. The GUI key (Command on a Mac) counts as
// control, just as in codeOf().
Modifiers modifiers() {
    SDL_Keymod state = SDL_GetModState();
    return {(state & KMOD_SHIFT) != 0, (state & (KMOD_CTRL | KMOD_GUI)) != 0, (state & KMOD_ALT) != 0};
}

// Turns SDL's key symbols into the codes the keyboard is told; 0 means that there is none. SDL
// names a letter key by its small letter, so 'a' (97) becomes 65 whether or not shift is held.
// Left and right keys of a pair share one code.
int codeOf(SDL_Keycode key) {
    if (key >= 'a' && key <= 'z') return key - 32;
    if ((key >= '0' && key <= '9') || key == SDLK_SPACE) return key;
    // SDL numbers these keys in a row, so the distance from the first is enough: F3 gives 114 and
    // keypad 4 gives 100.
    if (key >= SDLK_F1 && key <= SDLK_F12) return 112 + (key - SDLK_F1);
    if (key >= SDLK_KP_1 && key <= SDLK_KP_9) return 97 + (key - SDLK_KP_1);
    switch (key) {
        case SDLK_BACKSPACE:
            return key::backspace;
        case SDLK_TAB:
            return key::tab;
        case SDLK_RETURN:
        case SDLK_RETURN2:
        case SDLK_KP_ENTER:
            return key::enter;
        case SDLK_LSHIFT:
        case SDLK_RSHIFT:
            return key::shift;
        case SDLK_LCTRL:
        case SDLK_RCTRL:
        case SDLK_LGUI:
        case SDLK_RGUI:
            return key::control;
        case SDLK_LALT:
        case SDLK_RALT:
            return key::alternate;
        case SDLK_ESCAPE:
            return key::escape;
        case SDLK_PAGEUP:
            return key::pageUp;
        case SDLK_PAGEDOWN:
            return key::pageDown;
        case SDLK_END:
            return key::end;
        case SDLK_HOME:
            return key::home;
        case SDLK_LEFT:
            return key::left;
        case SDLK_UP:
            return key::up;
        case SDLK_RIGHT:
            return key::right;
        case SDLK_DOWN:
            return key::down;
        case SDLK_INSERT:
            return key::insert;
        case SDLK_DELETE:
            return key::remove;
        case SDLK_AC_BACK:
            return key::back;
        case SDLK_MENU:
            return key::menu;
        // In SDL's order keypad 0 comes after keypad 9, so it does not fit the range above.
        case SDLK_KP_0:
            return 96;
        case SDLK_KP_MULTIPLY:
            return 106;
        case SDLK_KP_PLUS:
            return 107;
        case SDLK_KP_MINUS:
            return 109;
        case SDLK_KP_PERIOD:
            return 110;
        case SDLK_KP_DIVIDE:
            return 111;
        case SDLK_SEMICOLON:
            return 186;
        case SDLK_EQUALS:
            return 187;
        case SDLK_COMMA:
            return 188;
        case SDLK_MINUS:
            return 189;
        case SDLK_PERIOD:
            return 190;
        case SDLK_SLASH:
            return 191;
        case SDLK_BACKQUOTE:
            return 192;
        case SDLK_LEFTBRACKET:
            return 219;
        case SDLK_BACKSLASH:
            return 220;
        case SDLK_RIGHTBRACKET:
            return 221;
        case SDLK_QUOTE:
            return 222;
        default:
            return 0;
    }
}

// Gives the character for a key event, or 0 for control characters and for keys that SDL names by
// their scancode, such as arrows and the keypad. Shift changes letters alone: '1' stays '1'. Typed
// text does not come from here but from SDL_TEXTINPUT, which follows the keyboard layout.
char32_t characterOf(const SDL_Keysym& key) {
    if (key.sym < SDLK_SPACE || key.sym == SDLK_DELETE || (key.sym & SDLK_SCANCODE_MASK)) return 0;
    // Shift and caps lock cancel each other out: 'a' gives 65 with one of them, and 97 with both
    // or neither.
    bool capital = ((key.mod & KMOD_SHIFT) != 0) != ((key.mod & KMOD_CAPS) != 0);
    return capital && key.sym >= 'a' && key.sym <= 'z' ? key.sym - 32 : key.sym;
}
}  // namespace

// There is no window yet, so the title goes to the base class alone; this class's setTitle() would
// hand SDL a null window. onMade() reads the title back when it creates the window.
WindowScreen::WindowScreen(const std::string& title, int width, int height) : width_(width), height_(height) {
    Screen::setTitle(title);
}

// The painter goes before the renderer it draws with, and the renderer before its window. Either
// pointer may be null, since onMade() can throw before it is set.
WindowScreen::~WindowScreen() {
    for (auto& [kind, cursor] : cursors_) SDL_FreeCursor(cursor);
    painter_.reset();
    if (renderer_) SDL_DestroyRenderer(renderer_);
    if (window_) SDL_DestroyWindow(window_);
}

// The size given to the constructor is a wish. It is cut to the usable area of the first display,
// so 1200 by 900 on an area of 1366 by 728 becomes 1200 by 728; if that area is unknown, the wish
// stands. measure() then replaces it with what the window really got.
void WindowScreen::onMade() {
    if (!startVideo()) throw Error(std::string("no display: ") + SDL_GetError());
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(0, &room) == 0) {
        width_ = std::min(width_, room.w);
        height_ = std::min(height_, room.h);
    }
    window_ = SDL_CreateWindow(title().c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width_, height_,
                               SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window_) throw Error(std::string("no window: ") + SDL_GetError());
    renderer_ = SDL_CreateRenderer(window_, -1, 0);
    if (!renderer_) throw Error(std::string("nothing to draw with: ") + SDL_GetError());
    painter_ = std::make_unique<ScreenPainter>(renderer_);
    // Needs both window and renderer, as it compares their sizes.
    measure();
    polling_ = make<SystemTimer>(busyPeriod, Delegate<void()>(this, &WindowScreen::poll));
    polling_->start();
}

// Tries a real start and takes it back. SDL counts the starts of a subsystem, so a video that was
// already running goes on.
bool WindowScreen::hasDisplay() {
    if (!startVideo()) return false;
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return true;
}

// A window that is merely covered by others still counts as seen.
bool WindowScreen::seen() const {
    return (SDL_GetWindowFlags(window_) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED)) == 0;
}

// Compares points and pixels across the width: 800 points on 1600 pixels give a density of 2, used
// for both directions. With a width of 0, or when the renderer cannot tell its size and `pixels`
// stays 0, the density is 1, which avoids dividing by zero or scaling everything to nothing.
void WindowScreen::measure() {
    int pixels = 0;
    SDL_GetWindowSize(window_, &width_, &height_);
    SDL_GetRendererOutputSize(renderer_, &pixels, nullptr);
    density_ = width_ > 0 && pixels > 0 ? double(pixels) / width_ : 1;
}

Painter& WindowScreen::begin(uint32_t color) {
    painter_->begin(color);
    // Set for each frame, so a changed density holds from the next one on. At density 2 the point
    // (10, 20) lands on pixel (20, 40).
    painter_->state.matrix = {density_, 0, 0, density_, 0, 0};
    return *painter_;
}

void WindowScreen::end() { painter_->end(); }

// The window's own pixels cannot be read back after they were shown, so the picture is drawn anew.
Ref<Image> WindowScreen::picture() {
    auto picture = make<Image>(width_, height_, 0xFF000000 | Stage::inst().color());
    picture->draw(Stage::inst());
    return picture;
}

void WindowScreen::setTitle(const std::string& title) {
    Screen::setTitle(title);
    SDL_SetWindowTitle(window_, title.c_str());
}

void WindowScreen::setMinimumSize(int width, int height) { SDL_SetWindowMinimumSize(window_, width, height); }

void WindowScreen::setCursor(Cursor cursor) {
    SDL_ShowCursor(cursor == Cursor::hidden ? SDL_DISABLE : SDL_ENABLE);
    if (cursor == Cursor::hidden) return;
    // A reference into the map: a cursor made below stays there for the next time, until the
    // destructor frees it. If making it failed, the entry stays null and the next call tries
    // again.
    SDL_Cursor*& known = cursors_[cursor];
    if (!known)
        known = SDL_CreateSystemCursor(cursor == Cursor::hand   ? SDL_SYSTEM_CURSOR_HAND
                                       : cursor == Cursor::text ? SDL_SYSTEM_CURSOR_IBEAM
                                                                : SDL_SYSTEM_CURSOR_ARROW);
    SDL_SetCursor(known);
}

// Can be called again during typing to move the place, which tells the system where to put its
// input aids; input is started only if it is off.
void WindowScreen::startTyping(const Rect& at) {
    SDL_Rect place = {int(at.x), int(at.y), int(at.width), int(at.height)};
    SDL_SetTextInputRect(&place);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

void WindowScreen::stopTyping() { SDL_StopTextInput(); }

std::string WindowScreen::clipboard() {
    // SDL hands over memory that the caller has to free, hence the copy first.
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void WindowScreen::setClipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

// Takes everything that waits, then chooses the next period by the age of the latest event: 1500
// ms ago keeps it at 8 ms, 2500 ms ago makes it 40. The first event after a rest may thus wait
// about 40 ms.
void WindowScreen::poll() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        lastEvent_ = Clock::running();
        handle(event);
    }
    polling_->setPeriod(Clock::running() - lastEvent_ < busyTime ? busyPeriod : quietPeriod);
}

void WindowScreen::handle(const SDL_Event& event) {
    Keyboard& keyboard = Stage::inst().keyboard();
    switch (event.type) {
        case SDL_QUIT:
            Loop::inst().quit();
            break;
        case SDL_WINDOWEVENT:
            handleWindow(event);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            handleKey(event);
            break;
        case SDL_TEXTINPUT:
            keyboard.type(event.text.text);
            break;
        case SDL_TEXTEDITING:
            keyboard.compose(event.edit.text, event.edit.start);
            break;
        case SDL_RENDER_TARGETS_RESET:
        case SDL_RENDER_DEVICE_RESET:
            // What the textures held may be lost, so they are dropped before the stage is drawn
            // again.
            painter_->forgetTextures();
            Stage::inst().redrawAll();
            break;
        default:
            handlePointer(event);
    }
}

void WindowScreen::handlePointer(const SDL_Event& event) {
    PointerInput& pointer = Stage::inst().pointerInput();
    // SDL gives fingers as fractions of the window: 0.5 in a window 800 points wide is 400. Mouse
    // positions come in points already. Use this for finger events only, since it reads that
    // member of the union.
    auto place = [&] { return Point{event.tfinger.x * double(width_), event.tfinger.y * double(height_)}; };
    switch (event.type) {
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            pointer.mouseMove({double(event.motion.x), double(event.motion.y)}, modifiers());
            break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID) break;
            Point at = {double(event.button.x), double(event.button.y)};
            bool pressed = event.type == SDL_MOUSEBUTTONDOWN;
            // The left button reports press and release, the right one its press alone; other
            // buttons are ignored.
            if (event.button.button == SDL_BUTTON_LEFT)
                pressed ? pointer.mousePress(at, modifiers()) : pointer.mouseRelease(at, modifiers());
            else if (event.button.button == SDL_BUTTON_RIGHT && pressed)
                pointer.rightPress(at, modifiers());
            break;
        }
        case SDL_MOUSEWHEEL:
            // A purely sideways turn has a preciseY of 0 and is left out.
            if (event.wheel.which == SDL_TOUCH_MOUSEID || event.wheel.preciseY == 0) break;
            pointer.wheel({double(event.wheel.mouseX), double(event.wheel.mouseY)}, event.wheel.preciseY, modifiers());
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            // A touchpad moves the mouse already.
            SDL_TouchDeviceType device = SDL_GetTouchDeviceType(event.tfinger.touchId);
            if (event.tfinger.touchId == SDL_MOUSE_TOUCHID || device == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE ||
                device == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE)
                break;
            if (event.type == SDL_FINGERDOWN)
                pointer.touchPress(event.tfinger.fingerId, place());
            else if (event.type == SDL_FINGERMOTION)
                pointer.touchMove(event.tfinger.fingerId, place());
            else
                pointer.touchRelease(event.tfinger.fingerId, place());
            // Who has put a phone's keyboard away and taps the text again wants it back.
            if (event.type == SDL_FINGERUP) Stage::inst().keyboard().reopen();
            break;
        }
        default:
            break;
    }
}

// Key events carry a code and a character, and either may be 0. A held key comes as further
// presses, marked by `repeat`.
void WindowScreen::handleKey(const SDL_Event& event) {
    int code = codeOf(event.key.keysym.sym);
    char32_t character = characterOf(event.key.keysym);
    Keyboard& keyboard = Stage::inst().keyboard();
    if (event.type == SDL_KEYUP) {
        keyboard.release(code, character, modifiers());
        return;
    }
    [[maybe_unused]] bool allowed = keyboard.press(code, character, modifiers(), event.key.repeat);
#ifdef __ANDROID__
    // Since startVideo() trapped the back button, the system's own action has to be called for
    // here, and only if press() allowed it.
    if (allowed && code == key::back) SDL_AndroidBackButton();
#endif
}

void WindowScreen::handleWindow(const SDL_Event& event) {
    Stage& stage = Stage::inst();
    switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            // Comes first, so that the stage gets the new size and the redraw the new density.
            measure();
            stage.resize(width_, height_);
            stage.redrawAll();
            break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_EXPOSED:
            stage.redrawAll();
            break;
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED:
            // Nobody will tell when the button is let go.
            stage.pointerInput().takePress();
            // A window event has no pointer position, so the last known one serves.
            stage.pointerInput().mouseRelease(stage.pointerInput().position());
            break;
        case SDL_WINDOWEVENT_LEAVE:
            stage.pointerInput().mouseLeave();
            break;
        default:
            break;
    }
}

}  // namespace stage
