/*
 * Builds the help window once and refills it for each text: show sets title and content, lays the
 * form out, sizes background and pane from its height and then places the window. A click hides
 * it.
 */
#include "tooltip/HelpWin.h"

#include <algorithm>

#include "coe/ScrollPane.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/TooltipManager.h"

namespace tooltip {

void HelpWin::onMade() {
    TipWindow::onMade();
    background_ = core::SwfLib::createObject("浮动框背景", "ui_common");
    add(background_);
    form_ = make<coe::Form>();
    makePlain(*form_);
    form_->addText("name", tipWidth(), {}, 0x00FF00);
    form_->newLine();
    form_->addObject({}, tipWidth(), core::SwfLib::createObject("分割线", "ui_common"));
    form_->newLine();
    form_->addText("content", tipWidth() - 10, {}, {}, Align::left, coe::Form::MULTILINE_TEXT | coe::Form::HTML_TEXT);
    auto content = make<Sprite>();
    content->add(form_);
    pane_ = make<coe::ScrollPane>(content);
    pane_->setY(5);
    pane_->setWidth(tipWidth());
    add(pane_);
    listen(core::EventConfig::CLICK, {&TooltipManager::inst(), &TooltipManager::hide});
}

void HelpWin::show(const Value& help, Point at, int) {
    form_->setText("name", help["title"].str());
    form_->setText("content", help["desc"].str(), true);
    form_->updateLayout();
    // Needs the layout just made. On a screen 600 high a form of 700 is cut to 580, with a
    // background of 585 and a pane of 570 that scrolls the rest.
    const double height = std::min(form_->formHeight(), core::GamePort::inst().screenHeight() - 20);
    background_->setWidth(tipWidth() + 10);
    background_->setHeight(height + 5);
    pane_->setHeight(height - 10);
    pane_->scrollTop();
    pane_->refresh();
    TooltipManager::setTipWinPosition(this, at);
}

}  // namespace tooltip
