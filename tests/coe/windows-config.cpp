/*
 * Checks the settings that depend on the size of the screen, along with two small pieces of the
 * toolkit, the box of a UISprite and the copying of an ItemEvent. The settings are statics that
 * CoeConfig::init fills from the screen registered as the game's port. A test therefore makes a
 * GameScreen first, calls init, reads the statics, and clears the port when it is done. The values
 * stay behind for whatever runs next in the same process.
 */
#include <gtest/gtest.h>

#include "coe/CoeAssets.h"
#include "coe/ItemEvent.h"
#include "coe/UISprite.h"
#include "core/GameConfig.h"
#include "support/Toolkit.h"

using namespace coe;

namespace {

struct GameScreen : core::GamePort {
    // Registers itself as the port on construction, so making one is enough for init to see it.
    // The tests keep it in a local variable and set the port to null at the end, because the
    // pointer must not be used once the object is gone.
    GameScreen(int width, int height) : width(width), height(height) { set(this); }
    int screenWidth() override { return width; }
    int screenHeight() override { return height; }
    int width, height;
};

}  // namespace

// Holds only while init has not yet run in this process. The defaults are a mix and not one class
// of the table below: the suffix is that of 800 x 480, but the reference width is 960.
TEST(CoeConfig, valuesBeforeTheStart) {
    EXPECT_EQ(CoeConfig::RES_SUFFIX, "_800x480");
    EXPECT_EQ(CoeConfig::RES_SUFFIX2, "");
    EXPECT_EQ(CoeConfig::INIT_SCREEN_WIDTH, 960);
    EXPECT_EQ(CoeConfig::GRID_HEADER_HEIGHT, 34);
    EXPECT_EQ(CoeConfig::WINDOW_DEFAULT_BIG_HEIGHT, 390);
}

// Neighbouring cases differ by a pixel to pin down the limits. A height of 639 still gets the art
// of 960 x 540 and 640 that of 960 x 640; a width of 1249 needs the narrow second suffix and 1250
// does not. 640 x 960 is classed like 960 x 640.
TEST(CoeConfig, screenClassFollowsBothSides) {
    struct Case {
        int width, height;
        const char *suffix, *suffix2;
        // The width the class is designed for, not that of the screen: 1280 also for a screen 1080
        // wide that uses the narrow suffix.
        int referenceWidth;
    } cases[] = {
        {479, 320, "_480x320", "", 480},
        {800, 479, "_480x320", "", 480},
        {480, 480, "_800x480", "", 800},
        {854, 539, "_800x480", "", 800},
        {960, 540, "_960x540", "", 960},
        {960, 639, "_960x540", "", 960},
        {640, 960, "_960x640", "", 960},
        {1136, 719, "_960x640", "", 960},
        {1249, 720, "_1280x720", "_1080x720", 1280},
        {1250, 720, "_1280x720", "", 1280},
        {1024, 768, "_960x640", "", 960},
        {1280, 799, "_960x640", "", 960},
        {1280, 800, "_1280x720", "", 1280},
        {1500, 999, "_1280x720", "", 1280},
        {1500, 1000, "_960x640", "", 960},
        {1920, 1001, "_1280x720", "", 1280},
        {1366, 768, "_960x640", "", 960},
        {1920, 1080, "_1280x720", "", 1280},
        {2340, 1080, "_1280x720", "", 1280},
        // As high as a class, but not as wide.
        {800, 600, "_800x480", "", 800},
        {959, 720, "_800x480", "", 800},
        {1024, 736, "_960x640", "", 960},
        {1079, 900, "_960x640", "", 960},
        {1080, 900, "_1280x720", "_1080x720", 1280},
        {1200, 800, "_1280x720", "_1080x720", 1280},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(std::to_string(c.width) + " x " + std::to_string(c.height));
        // Has to exist before init, which takes the sizes from it. The screen of the round before
        // is replaced as the port.
        GameScreen screen(c.width, c.height);
        CoeConfig::init();
        EXPECT_EQ(CoeConfig::RES_SUFFIX, c.suffix);
        EXPECT_EQ(CoeConfig::RES_SUFFIX2, c.suffix2);
        EXPECT_EQ(CoeConfig::INIT_SCREEN_WIDTH, c.referenceWidth);
    }
    core::GamePort::set(nullptr);
}

// The table is compared by position, so a new setting has to go into the same place in every row
// and in the list of values below.
TEST(CoeConfig, valuesOfTheScreenClasses) {
    // One row a class: fonts, list, table, form, window, cells, hold distance.
    struct Case {
        int width, height;
        std::vector<int> values;
    } cases[] = {
        {480, 320, {14, 16, 24, 14, 24, 14, 0, 22, 22, 14, 20, 3, 6, 6, 430, 265, 10, 5, 240, 5, 25, 10, 29, 29, 2}},
        {800, 480, {20, 20, 24, 20, 32, 20, 2, 32, 32, 16, 26, 3, 6, 2, 720, 380, 0, 0, 400, 0, 40, 20, 54, 48, 5}},
        {960, 540, {20, 20, 24, 20, 32, 20, 2, 32, 32, 16, 26, 3, 6, 2, 860, 450, 0, 0, 480, 0, 40, 20, 54, 48, 5}},
        {960, 640, {22, 24, 28, 24, 32, 20, 0, 44, 44, 22, 28, 3, 6, 6, 860, 530, 0, 0, 480, 0, 50, 20, 58, 58, 20}},
        {1280, 720, {24, 26,   30,  24, 54, 20,  3, 54, 54, 24, 32, 10, 12,
                     6,  1150, 570, 0,  0,  640, 0, 50, 20, 80, 64, 15}},
        {1080, 720, {24, 26, 30, 24, 54, 20, 3, 54, 54, 24, 32, 10, 12, 6, 1050, 570, 0, 0, 540, 0, 0, 0, 80, 64, 15}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.width);
        GameScreen screen(c.width, c.height);
        // Set again in each round because init halves it for the smallest class, 0.14 to 0.07.
        // Without this the later rows would start from 0.07 and fail.
        core::GameConfig::NORMAL_SPEED_VALUE = 0.14;
        using C = CoeConfig;
        C::init();
        // Collected into one vector so that a mismatch prints the whole row, and the place of the
        // wrong number tells which setting it is.
        std::vector<int> values = {C::SMALL_FONT_SIZE,          C::LARGE_FONT_SIZE,
                                   C::LINK_FONT_SIZE,           C::POPUP_MENU_FONT_SIZE,
                                   C::LIST_ITEM_HEIGHT,         C::LIST_TEXT_SIZE,
                                   C::LIST_LINE_MARGIN,         C::GRID_ITEM_HEIGHT,
                                   C::GRID_HEADER_HEIGHT,       C::GRID_HEADER_TEXT_SIZE,
                                   C::FORM_TEXTFIELD_HEIGHT,    C::FORM_LINE_PADDING_V,
                                   C::FORM_PADDING_V,           C::WINDOW_BORDER_WIDTH,
                                   C::WINDOW_DEFAULT_BIG_WIDTH, C::WINDOW_DEFAULT_BIG_HEIGHT,
                                   C::WINDOW_DEFAULT_LEFT_X,    C::WINDOW_DEFAULT_LEFT_Y,
                                   C::WINDOW_DEFAULT_RIGHT_X,   C::WINDOW_DEFAULT_RIGHT_Y,
                                   C::WINDOW_DEFAULT_CENTER_X,  C::WINDOW_DEFAULT_CENTER_Y,
                                   C::CELL_SPRITE_WIDTH,        C::CELL_SPRITE_IMAGE_WIDTH,
                                   C::TOUCH_SCROLL_HOLD_AREA};
        EXPECT_EQ(values, c.values);
        EXPECT_DOUBLE_EQ(core::GameConfig::NORMAL_SPEED_VALUE, c.width == 480 ? 0.07 : 0.14);
    }
    core::GamePort::set(nullptr);
}

TEST(CoeConfig, narrowScreensBorrowArt) {
    // Set by hand, so this test needs neither a screen nor init.
    CoeConfig::RES_SUFFIX = "_1280x720";
    CoeConfig::RES_SUFFIX2 = "_1080x720";
    {
        // Swaps the suffix for as long as it lives and puts the old one back at the end of its
        // scope, so the block around it is what ends the borrowing.
        NarrowScreenArt borrowed;
        EXPECT_EQ(CoeConfig::RES_SUFFIX, "_960x640");
    }
    EXPECT_EQ(CoeConfig::RES_SUFFIX, "_1280x720");
}

TEST(UISprite, sizeIsItsBox) {
    test::TestStage test;
    auto sprite = make<UISprite>();
    // The size before one is set.
    EXPECT_EQ(sprite->width(), 10);
    auto child = make<Sprite>();
    child->graphics().fill(0xFFFFFF).rect(0, 0, 300, 200);
    sprite->add(child);
    // Sets the box only: the child stays 300 wide, neither scaled nor counted in the sprite's
    // size.
    sprite->setWidth(80);
    sprite->setHeight(40);
    EXPECT_EQ(sprite->width(), 80);
    EXPECT_EQ(sprite->height(), 40);
    EXPECT_EQ(child->width(), 300);
    // Its empty parts can be pressed.
    sprite->remove(child.get());
    test.stage.add(sprite);
    EXPECT_EQ(test.stage.objectAt({79, 39}), sprite.get());
    EXPECT_EQ(test.stage.objectAt({81, 39}), nullptr);
}

TEST(ItemEvent, copiesCarryTheChoice) {
    auto event = make<ItemEvent>(ItemEvent::CLICK, ItemEvent::Item{3, "label", {.shift = true}, {7, 8}});
    Ref<Event> copy = event->copy();
    // The cast succeeds only if copy makes an ItemEvent again; a plain Event would lose the index,
    // text and keys.
    auto* item = dynamic_cast<ItemEvent*>(copy.get());
    EXPECT_EQ(item->type().text(), "___itemClick");
    EXPECT_EQ(item->index, 3);
    EXPECT_EQ(item->text, "label");
    EXPECT_TRUE(item->keys.shift);
    EXPECT_FALSE(item->bubbles());
    // Without an item the text is absent, which is not the same as an empty label.
    EXPECT_FALSE(make<ItemEvent>(ItemEvent::DOUBLE_CLICK)->text.has_value());
}
