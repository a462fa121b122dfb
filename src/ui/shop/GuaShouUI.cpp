#include "ui/shop/GuaShouUI.h"

#include "coe/TypedNumber.h"
#include "core/EventConfig.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "tooltip/ItemPanel.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/shop/MyShopUI.h"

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
    iForm->addActionButton("cancel", Texts::text("cancel"))
        ->listen(EventConfig::CLICK, {this, "cancel", [this](Event&) { hide(); }});
    iForm->updateLayout();
    contentPane()->add(iForm);
    setSize(iForm->formWidth(), iForm->formHeight());
    background_->setWidth(getWidth());
    background_->setHeight(getHeight());
    core::GameLine::inst().client().addARetListener(CsKeys::QCMD_HANG_ON_ITEM, {this, &GuaShouUI::onResult});
}

void GuaShouUI::setItem(const std::string& rid, std::optional<double> price, int openType) {
    rid_ = rid;
    iForm->setText("count", Value(price.value_or(1)).str());
    iForm->setText("gua_shou", Texts::text(openType == tooltip::IN_BACKPACK ? "gua_shou" : "gai_jia"));
}

void GuaShouUI::hangOn() {
    showModalWait(CsKeys::QCMD_HANG_ON_ITEM);
    core::GameLine::inst().client().sendRequest(CsKeys::QCMD_HANG_ON_ITEM, rid_,
                                                coe::typedNumber(iForm->getText("count")));
}

void GuaShouUI::onResult(core::XDataEvent& event) {
    core::GamePort::inst().promptResult(event.data);
    if (event.data["code"].integer() == 0) {
        MyItemsUI::inst().update();
        if (MyShopUI::exists()) MyShopUI::inst().update();
    }
    // It may ask for another item's price by now.
    if (closeModalWait(CsKeys::QCMD_HANG_ON_ITEM)) hide();
}

}  // namespace ui
