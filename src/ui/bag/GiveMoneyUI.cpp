/*
 * Asks for an amount of money and sends it to one receiver. open() notes the receiver and reopens
 * the screen, refresh() fills the form from those fields, and give() sends the request that fits
 * the kind of receiver.
 */
#include "ui/bag/GiveMoneyUI.h"

#include <cmath>

#include "coe/TypedNumber.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "ui/items.h"

namespace ui {

using core::CsKeys;
using core::EventConfig;
using core::Texts;

void GiveMoneyUI::open(const std::string& id, const std::string& name, int kind) {
    receiverId_ = id;
    receiverName_ = name;
    kind_ = kind;
    reopen();
}

void GiveMoneyUI::build() {
    const int wide = coe::CoeConfig::SMALL_FONT_SIZE * 10;
    iForm = make<coe::Form>();
    iForm->addCap(Texts::text("zeng_song_text5"))->addText("receiver", wide);
    iForm->newLine();
    iForm->addCap(Texts::text("zeng_song_text1"))->addNumberInput("count");
    iForm->newLine();
    iForm->addCap(Texts::text("suo_chi_yin_liang"))->addText("money", wide);
    iForm->addActionButton("give", Texts::text("zeng_song_text4"))
        ->listen(EventConfig::CLICK, {this, &GiveMoneyUI::give});
    iForm->addActionButton("close", Texts::text("close"))
        ->listen(EventConfig::CLICK, {this, &GiveMoneyUI::closeEventHandler});
    iForm->updateLayout();
    contentPane()->add(iForm);
    // The height is set before the form is placed, because the next line centres the form in it:
    // 300 high with a form of 220 puts it at 40.
    setSizeForContent(iForm->formWidth() + 80, iForm->formHeight() + 80);
    iForm->setPosition(40, std::trunc((getHeight() - iForm->formHeight()) / 2));
    setTitle(Texts::text("npc_btnGiveMoney"));
    setTitleVisible(true);
    setCenterPosition();
}

void GiveMoneyUI::refresh() {
    iForm->setText("receiver", receiverName_);
    iForm->setText("count", "1");
    renew();
    iForm->focus();
}

// Touches only the money, unlike refresh(), so that an amount being typed is kept.
void GiveMoneyUI::renew() { iForm->setText("money", moneyText()); }

void GiveMoneyUI::give() {
    const int request = kind_ == TO_NPC ? CsKeys::QCMD_GIVE_MONEY_TO_NPC : CsKeys::QCMD_GIVE_MONEY;
    // The receiver is copied into the answer's handler. If the window has been opened for somebody
    // else by then, the ids differ and it stays open.
    const auto given = [this, receiver = receiverId_](const Value&) {
        if (receiver == receiverId_) hide();
    };
    ask(request, {this, "given", given}, receiverId_, coe::typedNumber(iForm->getText("count")));
}

}  // namespace ui
