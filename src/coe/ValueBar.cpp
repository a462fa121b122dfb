/*
 * Draws a value as a share of its maximum by stretching the child "bar" of the art along x, with a
 * label laid over it. The art and the label are made in onMade(), and the setters reach into both,
 * so they work only after that. onMade() ends by applying the type given to the constructor.
 */
#include "coe/ValueBar.h"

#include <cmath>

#include "core/SwfLib.h"
#include "game/utils/Constants.h"

namespace coe {

namespace {
constexpr double textX = 8;
}

void ValueBar::onMade() {
    bar_ = core::SwfLib::ui_common().createObject<Clip>("通用进度条");
    text_ = make<Label>(game::Constants::SMALL_FONT_SIZE, 0xFFFFFF, Align::center, false);
    text_->setWidth(10);
    text_->setX(textX);
    text_->centerIn(bar_->height());
    text_->show("0/0");
    add(bar_);
    add(text_);
    setType(type_);
}

// Only the bar itself is tinted, not the frame around it.
void ValueBar::setType(Type type) {
    auto* bar = bar_->need<DisplayObject>("bar");
    ColorMatrix colors;
    switch (type) {
        case HP:
            colors.hue(-180).brightness(-11).saturation(-35);
            break;
        case MP:  // the colours of the art
            return bar->setFilters({});
        case EXP:
            colors.hue(-75);
            break;
        default:
            return;
    }
    bar->setFilters({colors});
}

void ValueBar::setValue(double value, double maximum) {
    if (std::isnan(value)) value = 0;
    if (std::isnan(maximum)) maximum = 0;
    // 30 of 120 scales the bar to 0.25, 150 of 120 stays at 1, and a maximum of 0 empties it
    // instead of dividing by zero.
    bar_->need<DisplayObject>("bar")->setScaleX(maximum == 0 ? 0 : value < maximum ? value / maximum : 1);
    text_->show("");
}

void ValueBar::setWidth(double width) {
    bar_->setWidth(width);
    // The label is inset by 8 at both ends, so a bar of 200 leaves it 184.
    text_->setWidth(width - 2 * textX);
}

void ValueBar::setHeight(double height) { bar_->setHeight(height); }

void ValueBar::setBackground(bool visible) {
    bar_->setVisible(visible);
    text_->setX(visible ? textX : 0);
    text_->setDefaultFormat({.align = visible ? Align::center : Align::left});
}

}  // namespace coe
