/*
 * Passes each action on to the single instance of the screen that carries it out, and keeps no
 * state of its own. Where an action needs more than the item's id, the fields are read from the
 * item's record here, so the screens get plain ids, prices and counts.
 */
#include "ui/ItemActions.h"

#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/build/BaoShiMakeUI.h"
#include "ui/build/EmbedUI.h"
#include "ui/build/EquipPromoteUI.h"
#include "ui/main/MainUI.h"
#include "ui/mall/MallUI.h"
#include "ui/shop/GuaShouUI.h"
#include "ui/shop/NPCShopUI.h"
#include "ui/shop/UserShopUI.h"
#include "ui/skill/SkillDetailUI.h"

namespace ui {

void ItemActions::use(const std::string& rid) { MyItemsUI::inst().useItem(rid); }
int64_t ItemActions::countOf(const Value& item) { return MyItemsUI::inst().countOf(item); }

void ItemActions::choose(const std::string& rid, bool stay) {
    if (stay)
        SelectItemDialog::inst().onSelected2(rid);
    else
        SelectItemDialog::inst().onSelected(rid);
}

void ItemActions::hangOn(const Value& item, int openType, Point at) {
    const Value& price = item["price"];
    GuaShouUI& prices = GuaShouUI::inst();
    // Without a numeric price the window gets nullopt, which stays distinct from a price of 0.
    prices.setItem(item["rid"].str(), price.isNumber() ? std::optional(price.num()) : std::nullopt, openType);
    prices.showAt(at.x, at.y);
}

void ItemActions::buy(const Value& item, const Value& definition, int64_t count) {
    const std::string rid = item["rid"].str();
    // The order decides: an item marked in_mall goes to the mall even if it also has a price. An
    // unmarked one with price 50 is bought from a player's shop at 50. With neither, the NPC shop
    // is asked, at the value in the definition.
    if (item["in_mall"].truthy())
        MallUI::inst().buy(rid, count);
    else if (item["price"].truthy())
        UserShopUI::inst().onBuy(rid, count, item["price"].num());
    else
        NPCShopUI::inst().onBuy(rid, count, definition["value"].num());
}

void ItemActions::upgrade(const Value& equipment) { EquipPromoteUI::inst().open(equipment); }
void ItemActions::embed(const Value& equipment) { EmbedUI::inst().open(equipment, equipment["owner"].str()); }
void ItemActions::makeGems(int kind) { BaoShiMakeUI::inst().open(kind); }
void ItemActions::takeTalisman(const Value& talisman) { SkillDetailUI::inst().setLingFuid(talisman); }
void ItemActions::setHotkey(int button, const std::string& skill) {
    MainUI::inst().hotkeyBar().setHotkeyByButtonIndex(button, skill);
}

}  // namespace ui
