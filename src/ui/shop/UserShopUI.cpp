/*
 * Shows another player's stall and buys from it, while the player's own id leads to MyShopUI.
 * open() sets the owner and name before reopening, because the request and the heading read them.
 */
#include "ui/shop/UserShopUI.h"

#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "stage/base/Numbers.h"
#include "ui/shop/MyShopUI.h"

namespace ui {

using core::CsKeys;

void UserShopUI::open(const std::string& userId, const std::string& name) {
    if (userId == mv::Player::inst().id()) return MyShopUI::inst().show(RIGHT);
    ownerId_ = userId;
    ownerName_ = name;
    // A window used before goes back to the first kind and page; before the first build there are
    // no tabs to set.
    if (built()) {
        types_->select(0);
        choosePage(0);
    }
    reopen(LEFT);
}

void UserShopUI::addHeading(coe::Form& form) {
    constexpr double ends = .25;  // of the ribbon, without room for words
    const Ref<DisplayObject> ribbon = core::SwfLib::createObject("t摊位Mobile", "ui_common");
    form.addObject("title", {}, ribbon, Align::center, coe::Form::AS_BACKGROUND);
    form.addText("txtOwner", (1 - ends) * ribbon->width(), "", {}, Align::center);
    form.newLine();
}

void UserShopUI::onList(const Value& list) {
    iForm->setText("txtOwner", ownerName_ + core::Texts::text("shang_dian"));
    StallUI::onList(list);
}

void UserShopUI::onTypeChosen() {
    // The page goes first, since update() would otherwise ask for the new kind at the old page's
    // offset.
    choosePage(0);
    update();
}

void UserShopUI::onBuy(const std::string& rid, int64_t count, double price) {
    const auto total = whole64(static_cast<double>(count) * price);
    const auto bought = [this, total](const Value& result) {
        if (result["code"].integer() != 0) return;
        update();
        payMoney(total);
    };
    ask(CsKeys::QCMD_BUY_ITEM_FROM_USER, {this, "bought", bought}, ownerId_, rid, count, price);
}

}  // namespace ui
