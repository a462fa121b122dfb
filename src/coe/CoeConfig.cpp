/*
 * Picks one row of a table of layouts by the two sides of the screen and copies it into the static
 * sizes that the controls read. init() does this in one pass, then starts the window frames and
 * hands the font sizes to the game's constants. The art suffix is shared with the symbol library,
 * so choosing a class also steers which art is made. NarrowScreenArt changes that suffix for a
 * while and puts it back.
 */
#include "coe/CoeConfig.h"

#include <algorithm>

#include "coe/WinFrameFactory.h"
#include "core/GameConfig.h"
#include "core/ports/GamePort.h"
#include "stage/base/Utf.h"
#include "stage/device/Device.h"

namespace coe {

// Stays empty in each class but largeNarrow, where RES_SUFFIX is still that of SCREEN_1280x720.
// This second suffix is thus the sign of a narrow screen.
std::string CoeConfig::RES_SUFFIX2;
int CoeConfig::INIT_SCREEN_WIDTH = 960, CoeConfig::INIT_SCREEN_HEIGHT = 640;
int CoeConfig::SMALL_FONT_SIZE = 20, CoeConfig::LARGE_FONT_SIZE = 22, CoeConfig::LINK_FONT_SIZE = 24;
int CoeConfig::WINDOW_BORDER_WIDTH = 6;
int CoeConfig::WINDOW_DEFAULT_BIG_WIDTH = 720, CoeConfig::WINDOW_DEFAULT_BIG_HEIGHT = 390;
int CoeConfig::WINDOW_DEFAULT_LEFT_X = 0, CoeConfig::WINDOW_DEFAULT_LEFT_Y = 0;
int CoeConfig::WINDOW_DEFAULT_RIGHT_X = 480, CoeConfig::WINDOW_DEFAULT_RIGHT_Y = 0;
int CoeConfig::WINDOW_DEFAULT_CENTER_X = 40, CoeConfig::WINDOW_DEFAULT_CENTER_Y = 20;
int CoeConfig::TOUCH_SCROLL_HOLD_AREA = 0;
int CoeConfig::LIST_ITEM_HEIGHT = 32, CoeConfig::LIST_TEXT_SIZE = 20, CoeConfig::LIST_LINE_MARGIN = 0;
int CoeConfig::POPUP_MENU_FONT_SIZE = 20;
int CoeConfig::GRID_ITEM_HEIGHT = 32, CoeConfig::GRID_HEADER_HEIGHT = 34, CoeConfig::GRID_HEADER_TEXT_SIZE = 18;
int CoeConfig::FORM_TEXTFIELD_HEIGHT = 24, CoeConfig::FORM_LINE_PADDING_V = 3, CoeConfig::FORM_PADDING_V = 6;
int CoeConfig::CELL_SPRITE_WIDTH = 58, CoeConfig::CELL_SPRITE_IMAGE_WIDTH = 58;

namespace {

// The table below fills these fields by position. A field added or moved here needs the same
// change in each row, or the numbers after it slide into the wrong sizes without a compile error.
struct ScreenClass {
    const char *suffix, *suffix2;
    int screenWidth, screenHeight;
    int smallFont, largeFont, linkFont, menuFont;
    int listItem, listText, listMargin;
    int gridItem, gridHeader, gridHeaderText;
    int formText, formLinePadding, formPadding;
    int border, bigWidth, bigHeight;
    int leftX, leftY, rightX, rightY, centerX, centerY;
    int cell, cellImage, holdArea;
};

// clang-format off
constexpr ScreenClass
//                suffix           suffix2          screen      fonts           list       table       form        windows
//                                                                                                                  border big     left   right     centre   cells   hold
    small      {SCREEN_480x320,  "",              480, 320,  14, 16, 24, 14,  24, 14, 0,  22, 22, 14,  20,  3,  6,  6,  430, 265, 10, 5, 240, 5, 25, 10, 29, 29,  2},
    wvga       {SCREEN_800x480,  "",              800, 480,  20, 20, 24, 20,  32, 20, 2,  32, 32, 16,  26,  3,  6,  2,  720, 380,  0, 0, 400, 0, 40, 20, 54, 48,  5},
    qhd        {SCREEN_960x540,  "",              960, 540,  20, 20, 24, 20,  32, 20, 2,  32, 32, 16,  26,  3,  6,  2,  860, 450,  0, 0, 480, 0, 40, 20, 54, 48,  5},
    tall       {SCREEN_960x640,  "",              960, 640,  22, 24, 28, 24,  32, 20, 0,  44, 44, 22,  28,  3,  6,  6,  860, 530,  0, 0, 480, 0, 50, 20, 58, 58, 20},
    large      {SCREEN_1280x720, "",             1280, 720,  24, 26, 30, 24,  54, 20, 3,  54, 54, 24,  32, 10, 12,  6, 1150, 570,  0, 0, 640, 0, 50, 20, 80, 64, 15},
    largeNarrow{SCREEN_1280x720, SCREEN_1080x720, 1280, 720,  24, 26, 30, 24,  54, 20, 3,  54, 54, 24,  32, 10, 12,  6, 1050, 570,  0, 0, 540, 0,  0,  0, 80, 64, 15};
// clang-format on

// The height chooses, as long as the class is not wider than the screen.
const ScreenClass& classFor(int shorter, int longer) {
    if (shorter < 480) return small;
    // A short second side lowers the class: 800 by 600 comes here, while 960 by 600 goes on to
    // qhd.
    if (shorter < 540 || longer < 960) return wvga;
    if (shorter < 640) return qhd;
    if (shorter < 720 || longer < 1080) return tall;
    // These heights stay with tall however long the other side is: 1280 by 768 gives tall, 1280 by
    // 800 gives large.
    if ((shorter >= 768 && shorter < 800) || shorter == 1000) return tall;
    // Here the longer side is at least 1080, so largeNarrow covers 1080 to 1249, for example 1200
    // by 800.
    return longer < 1250 ? largeNarrow : large;
}

// On these phones the stage may still be upright at start.
bool knowsItsScreen() {
    const std::string system = utf::lower(Device::inst().systemName());
    return system.starts_with("iph") || system.starts_with("ios");
}

}  // namespace

void CoeConfig::init() {
    int width = core::GamePort::inst().screenWidth(), height = core::GamePort::inst().screenHeight();
    if (knowsItsScreen()) {
        width = Device::inst().screenWidth();
        height = Device::inst().screenHeight();
    }
    // Sorting the sides makes the choice independent of how the device is held: 640 by 1136 and
    // 1136 by 640 both give tall.
    int shorter = std::min(width, height), longer = std::max(width, height);
    // Keep this a reference. The class is recognised further down by its address, and a copy would
    // never equal small.
    const ScreenClass& c = classFor(shorter, longer);
    // RES_SUFFIX is a reference to the library's own string, so from here on symbols are looked up
    // for the new class.
    RES_SUFFIX = c.suffix, RES_SUFFIX2 = c.suffix2;
    INIT_SCREEN_WIDTH = c.screenWidth, INIT_SCREEN_HEIGHT = c.screenHeight;
    SMALL_FONT_SIZE = c.smallFont, LARGE_FONT_SIZE = c.largeFont;
    LINK_FONT_SIZE = c.linkFont, POPUP_MENU_FONT_SIZE = c.menuFont;
    LIST_ITEM_HEIGHT = c.listItem, LIST_TEXT_SIZE = c.listText, LIST_LINE_MARGIN = c.listMargin;
    GRID_ITEM_HEIGHT = c.gridItem, GRID_HEADER_HEIGHT = c.gridHeader, GRID_HEADER_TEXT_SIZE = c.gridHeaderText;
    FORM_TEXTFIELD_HEIGHT = c.formText, FORM_LINE_PADDING_V = c.formLinePadding, FORM_PADDING_V = c.formPadding;
    WINDOW_BORDER_WIDTH = c.border;
    WINDOW_DEFAULT_BIG_WIDTH = c.bigWidth, WINDOW_DEFAULT_BIG_HEIGHT = c.bigHeight;
    WINDOW_DEFAULT_LEFT_X = c.leftX, WINDOW_DEFAULT_LEFT_Y = c.leftY;
    WINDOW_DEFAULT_RIGHT_X = c.rightX, WINDOW_DEFAULT_RIGHT_Y = c.rightY;
    WINDOW_DEFAULT_CENTER_X = c.centerX, WINDOW_DEFAULT_CENTER_Y = c.centerY;
    CELL_SPRITE_WIDTH = c.cell, CELL_SPRITE_IMAGE_WIDTH = c.cellImage;
    TOUCH_SCROLL_HOLD_AREA = c.holdArea;

    // Small screens show less of the world, so the same pace would look hurried.
    if (&c == &small) core::GameConfig::NORMAL_SPEED_VALUE /= 2;
    // Comes after the sizes are assigned, so that it can meet only those of the chosen class.
    WinFrameFactory::init();
    // The game's constants hold copies, which do not follow a later change of the sizes here.
    game::Constants::SMALL_FONT_SIZE = SMALL_FONT_SIZE;
    game::Constants::LARGE_FONT_SIZE = LARGE_FONT_SIZE;
}

// The suffix is saved before the body changes it. Objects may nest: the inner one saves and
// restores the 960x640 suffix, the outer one the first.
NarrowScreenArt::NarrowScreenArt() : suffix_(CoeConfig::RES_SUFFIX) {
    if (CoeConfig::RES_SUFFIX2 == SCREEN_1080x720) CoeConfig::RES_SUFFIX = SCREEN_960x640;
}

// On other classes this writes back the suffix that was found.
NarrowScreenArt::~NarrowScreenArt() { CoeConfig::RES_SUFFIX = suffix_; }

}  // namespace coe
