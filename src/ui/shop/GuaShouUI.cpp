/*
 * Asks for an item's price in a small popup and sends it to the server. setItem chooses the item
 * and the suggested price, hangOn sends what was typed, and the window closes when the answer
 * comes.
 */
#include "ui/shop/GuaShouUI.h"

#include "coe/TypedNumber.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "tooltip/ItemPanel.h"

namespace ui {

using core::CsKeys;
using core::EventConfig;
using core::Texts;

void GuaShouUI::onMade() {
    PopupWindow::onMade();
    background_ = core::SwfLib::createObject("浮动框背景", "ui_common");
    contentPane()->add(background_);
    iForm = make<coe::Form>();
    iForm->setLineBackground({});
    iForm->addCap(Texts::text("dan_jia"))->addNumberInput("count");
    iForm->addText({}, 30, Texts::text("money_unit"));
    iForm->addActionButton("gua_shou", Texts::text("gai_jia"))->listen(EventConfig::CLICK, {this, &GuaShouUI::hangOn});
    closeWith(iForm->addActionButton("cancel", Texts::text("cancel")), true);
    iForm->updateLayout();
    contentPane()->add(iForm);
    setSize(iForm->formWidth(), iForm->formHeight());
    // The background is added first to lie beneath the form, but gets its size last, once the
    // layout has settled the form's.
    background_->setWidth(getWidth());
    background_->setHeight(getHeight());
}

// The open type changes only the button's caption; hangOn sends the same request either way.
void GuaShouUI::setItem(const std::string& rid, std::optional<double> price, int openType) {
    rid_ = rid;
    iForm->setText("count", Value(price.value_or(1)).str());
    iForm->setText("gua_shou", Texts::text(openType == tooltip::IN_BACKPACK ? "gua_shou" : "gai_jia"));
}

void GuaShouUI::hangOn() {
    // The item's id is copied when asking: if setItem has moved on from item A to B, the answer
    // for A leaves the window open.
    const auto hungOn = [this, rid = rid_](const Value&) {
        // It may ask for another item's price by now.
        if (rid == rid_) hide();
    };
    ask(CsKeys::QCMD_HANG_ON_ITEM, {this, "hungOn", hungOn}, rid_, coe::typedNumber(iForm->getText("count")));
}

}  // namespace ui
