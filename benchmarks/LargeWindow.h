/*
 * Builds a window of 200 mixed controls for benchmarks, where control() chooses the kind from the
 * index and largeWindow() sets the places.
 */
#pragma once
#include "coe/AutoFitButton.h"
#include "coe/CheckBox.h"
#include "coe/Window.h"

namespace bench {

using namespace stage;

constexpr int controls = 200, inARow = 8;

inline Ref<DisplayObject> control(int i) {
    // Of four neighbouring indices two give buttons, one a check box and one an input field: 100,
    // 50 and 50 in the whole window.
    if (i % 4 < 2) {
        auto button = make<coe::AutoFitButton>();
        button->setText("领取");
        return button;
    }
    if (i % 4 == 2) {
        auto box = make<coe::CheckBox>();
        box->setText("自动");
        return box;
    }
    auto input = make<TextField>();
    input->setDefaultFormat({.font = coe::CoeConfig::DEFAULT_FONT, .size = coe::CoeConfig::SMALL_FONT_SIZE});
    input->setEditable(true);
    input->setBackground(coe::CoeConfig::FORM_INPUT_BG_COLOR);
    input->setWidth(100);
    input->setHeight(coe::CoeConfig::FORM_TEXTFIELD_HEIGHT);
    input->setText("第" + std::to_string(i) + "项");
    return input;
}

// A window full of controls: what other windows are measured by.
inline Ref<coe::Window> largeWindow() {
    auto window = make<coe::Window>();
    window->setDefaultSize(1);
    for (int i = 0; i < controls; ++i) {
        Ref<DisplayObject> each = control(i);
        // Column times 140 and row times 21: index 9 is column 1 of row 1 and lands at 160, 51.
        each->setPosition(20 + i % inARow * 140, 30 + i / inARow * 21);
        window->contentPane()->add(each);
    }
    return window;
}

}  // namespace bench
