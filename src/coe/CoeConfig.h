#pragma once
#include <cstdint>
#include <string>

#include "core/SwfLib.h"
#include "game/utils/Constants.h"
#include "stage/display/Look.h"

namespace coe {

using namespace stage;

// The classes of screens, each named as the art symbols end that are made for it.
inline constexpr const char *SCREEN_480x320 = "_480x320", *SCREEN_800x480 = "_800x480", *SCREEN_960x540 = "_960x540",
                            *SCREEN_960x640 = "_960x640", *SCREEN_1080x720 = "_1080x720",
                            *SCREEN_1280x720 = "_1280x720";

// The sizes, fonts and colours of every control. Some depend on the screen class, which is chosen once
// at start from the two sides of the screen: the values here stand until then. Pixels and 0xRRGGBB.
class CoeConfig {
public:
    // Chooses the screen class. Called once, before anything of the toolkit is made.
    static void init();

    // The screen class. Screens that lack a layout for SCREEN_1080x720, the narrow kind of SCREEN_1280x720, make
    // their art for SCREEN_960x640: see NarrowScreenArt.
    static inline std::string& RES_SUFFIX = core::SwfLib::RES_SUFFIX;
    static std::string RES_SUFFIX2;

    // The screen for which fixed positions are given.
    static int INIT_SCREEN_WIDTH, INIT_SCREEN_HEIGHT;

    static constexpr const char* DEFAULT_FONT = game::Constants::DEFAULT_FONT;
    static int SMALL_FONT_SIZE, LARGE_FONT_SIZE, LINK_FONT_SIZE;
    static constexpr const ColorMatrix& GRAY_FILTER = game::Constants::GRAY_FILTER;

    // Windows
    static constexpr const char* WINDOW_TITLE_FONT =
        "黑体,Chinese-Hei,DroidSerif,DroidSansFallback,monospace,Arial,Helvetica";
    static constexpr uint32_t WINDOW_TITLE_TEXT_COLOR = 0xFFFFCC;
    static constexpr int WINDOW_TITLEBAR_HEIGHT = 30;
    static int WINDOW_BORDER_WIDTH;
    static int WINDOW_DEFAULT_BIG_WIDTH, WINDOW_DEFAULT_BIG_HEIGHT;
    static int WINDOW_DEFAULT_LEFT_X, WINDOW_DEFAULT_LEFT_Y;
    static int WINDOW_DEFAULT_RIGHT_X, WINDOW_DEFAULT_RIGHT_Y;
    static int WINDOW_DEFAULT_CENTER_X, WINDOW_DEFAULT_CENTER_Y;

    // How far a press travels before it scrolls
    static int TOUCH_SCROLL_HOLD_AREA;

    // Lists
    static int LIST_ITEM_HEIGHT, LIST_TEXT_SIZE, LIST_LINE_MARGIN;
    static constexpr int LIST_COLUMN_MARGIN = 6;
    static constexpr uint32_t LIST_TEXT_COLOR = 0xFFF1DD, LIST_HOVER_TEXT_COLOR = 0xFFF1DD,
                              LIST_SELECTED_TEXT_COLOR = 0xFFF1DD, LIST_EMPTY_TEXT_COLOR = 0xFFFFFF;

    // Menus
    static int POPUP_MENU_FONT_SIZE;
    static constexpr uint32_t MENU_TEXT_COLOR = 0xCCFFFF, MENU_HOVER_TEXT_COLOR = 0x000000;

    // Tables
    static int GRID_ITEM_HEIGHT, GRID_HEADER_HEIGHT, GRID_HEADER_TEXT_SIZE;
    static constexpr int GRID_LINE_MARGIN = 0;
    static constexpr uint32_t GRID_TEXT_COLOR = 0xFFF1DD, GRID_HEADER_TEXT_COLOR = 0xC4FFFF;

    // Forms
    static int FORM_TEXTFIELD_HEIGHT, FORM_LINE_PADDING_V, FORM_PADDING_V;
    static constexpr int FORM_LINE_MARGIN = 5, FORM_LINE_PADDING_H = 5, FORM_ITEM_SPACE = 2, FORM_PADDING_H = 8;
    static constexpr uint32_t FORM_CAPTION_COLOR = 0x9AFEFD, FORM_TEXT_COLOR = 0xFFFFFF, FORM_INPUT_BG_COLOR = 0x1D707E,
                              FORM_INPUT_TEXT_COLOR = 0xFFFFFF;

    // Buttons, check boxes, drop-downs, tabs
    static constexpr uint32_t BUTTON_TEXT_COLOR = 0xE8FFD2, BUTTON_GRAY_TEXT_COLOR = 0xEEEEEE,
                              CHECKBOX_TEXT_COLOR = 0xFFFFFF, COMBOBOX_TEXT_COLOR = 0xFFCC00,
                              COMBOBOX_GRAY_TEXT_COLOR = 0xFF9999, TAB_TEXT_COLOR = 0x35BAFF;
    static constexpr int TAB_TEXT_GAP = 15;  // how much wider than its label a tab is

    // Cells of items and skills, and what an image view shows while it has no picture
    static int CELL_SPRITE_WIDTH, CELL_SPRITE_IMAGE_WIDTH;
    static constexpr int LOADING_SIGN_WIDTH = 64, LOADING_SIGN_HEIGHT = 64;
    static constexpr int LOADE_FAILED_SIGN_WIDTH = 32, LOADE_FAILED_SIGN_HEIGHT = 32;

    // Effects on texts and controls; empty ones change nothing
    static inline const Filters GRID_HEADER_TEXT_FILTERS, FORM_TEXT_FILTERS, BUTTON_TEXT_FILTERS, HOVER_FILTERS_BLUE,
        TAB_TEXT_FILTERS, TAB_BUTTON_FILTERS, WINDOW_TITLE_TEXT_FILTERS;

    // The keys of a list's options
    static constexpr const char *OPT_TEXT_COLOR = "textColorOption", *OPT_HOVER_TEXT_COLOR = "hoverTextColorOption",
                                *OPT_SELECTED_TEXT_COLOR = "selectedTextColorOption",
                                *OPT_TEXT_FILTERS = "textFiltersOption", *OPT_HAS_CHECK_BOX = "hasCheckBoxOption",
                                *OPT_FONT_SIZE = "fontSizeOption", *OPT_FONT_BOLD = "fontBoldOption";
};

// For as long as it lives, art is made in the layout of SCREEN_960x640 on a SCREEN_1080x720. Screens
// whose art has no layout for that one hold it while they make their art.
class NarrowScreenArt {
public:
    NarrowScreenArt();
    ~NarrowScreenArt();
    NarrowScreenArt(const NarrowScreenArt&) = delete;
    NarrowScreenArt& operator=(const NarrowScreenArt&) = delete;

private:
    const std::string suffix_;
};

}  // namespace coe
