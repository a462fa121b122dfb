/*
 * Shows a marked-up text in a frame that is fitted to it anew each time, then has the manager
 * place it by its final size.
 */
#include "tooltip/TooltipWin.h"

#include "coe/CoeConfig.h"
#include "tooltip/TooltipManager.h"

namespace tooltip {

using coe::CoeConfig;

namespace {
constexpr double widest = 400, margin = 8;
}

void TooltipWin::onMade() {
    TipWindow::onMade();
    setTakesPointer(false);
    setInsideTakesPointer(false);
    background_ = core::SwfLib::createObject("浮动框背景", "ui_common");
    add(background_);
    text_ = make<TextField>();
    text_->setDefaultFormat({.font = CoeConfig::DEFAULT_FONT,
                             .size = CoeConfig::SMALL_FONT_SIZE,
                             .color = 0xFFFFFF,
                             .bold = false,
                             .align = Align::left,
                             .leading = 5});
    text_->setMultiline(true);
    text_->setWraps(true);
    text_->setFitsText(true);
    text_->setPosition(margin, margin);
    add(text_);
}

void TooltipWin::show(const Value& content, Point at, int) {
    // The field still has the narrow width of the last text, in which a longer one would wrap too
    // early and be measured too small. So it is widened first, then cut to what the text takes:
    // 120 measured gives 128.
    text_->setWidth(widest);
    text_->setMarkup(content.str());
    text_->setWidth(text_->textWidth() + 8);
    background_->setWidth(text_->width() + 2 * margin);
    background_->setHeight(text_->height() + 2 * margin);
    TooltipManager::setTipWinPosition(this, at);
}

}  // namespace tooltip
