/*
 * Offers the actions that suit an item in the place its tip was opened from, and a form to buy
 * some of it. One table drives the buttons: onMade makes a button for every row, and fill stores
 * the item and shows the rows that apply. A tap runs the row's method, which passes the stored
 * item to ItemActionsPort or sends a command with askUncovered, so fill has to come before any
 * tap.
 */
#include "tooltip/ItemButtons.h"

#include "coe/TypedNumber.h"
#include "core/CsKeys.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/ItemPanel.h"
#include "tooltip/TooltipManager.h"
#include "tooltip/ports/ItemActionsPort.h"

namespace tooltip {

using core::CsKeys;
using core::EventConfig;
using core::GamePort;
using core::Texts;

namespace {

void hideTip() { TooltipManager::inst().hide(); }
ItemActionsPort& screens() { return ItemActionsPort::inst(); }

// Packs places into a bit set: places 2 and 5 give 4 + 32 = 36, and fill finds place 5 again with
// 36 >> 5 & 1.
constexpr int when(std::initializer_list<OpenType> places) {
    int all = 0;
    for (OpenType place : places) all |= 1 << place;
    return all;
}

}  // namespace

// From top to bottom. In the backpack, some are only for items of one kind.
struct ItemButtons::Action {
    enum Kind { any, equipment, gems };
    const char *name, *caption;
    void (ItemButtons::*run)();
    int places;
    Kind kind = any;
};

const std::vector<ItemButtons::Action>& ItemButtons::actions() {
    using I = ItemButtons;
    // Made on the first call and never deleted, so no destructor runs for it at exit.
    static const auto& all = *new std::vector<Action>{
        {"select", "choose_item", &I::choose, when({TO_CHOOSE})},
        {"use", "shi_yong", &I::use, when({IN_BACKPACK})},
        {"use2", "use_again", &I::useAgain, when({IN_BACKPACK, TO_CHOOSE})},
        {"take_out", "take_out", &I::takeGemOut, when({IN_SOCKET})},
        {"take_off", "take_off", &I::takeOff, when({WORN})},
        {"take_out_lingfu", "embed_text2", &I::takeTalismanOut, when({IN_SKILL})},
        {"gua_shou", "gua_shou", &I::hangOn, when({IN_BACKPACK, ON_MY_STALL})},
        {"xia_jia", "xia_jia", &I::hangOff, when({ON_MY_STALL})},
        {"repair", "repair", &I::repair, when({IN_BACKPACK, WORN}), Action::equipment},
        {"build", "build", &I::upgrade, when({IN_BACKPACK, WORN}), Action::equipment},
        {"embed", "embed", &I::embed, when({WORN})},
        {"he_cheng", "he_cheng", &I::makeGems, when({IN_BACKPACK}), Action::gems},
        {"kuai_mai", "kuai_mai", &I::sell, when({IN_BACKPACK})},
    };
    return all;
}

void ItemButtons::onMade() {
    Form::onMade();
    makePlain(*this);
    setLineMargin(coe::CoeConfig::SMALL_FONT_SIZE / 2);
    for (const Action& action : actions()) {
        // Compares addresses, not letters, which is enough as both come from the same table: every
        // row but the first starts a new line.
        if (action.name != actions().front().name) newLine();
        coe::AutoFitButton* button = addButton(action.name, Texts::text(action.caption));
        if (action.run == &ItemButtons::choose || action.run == &ItemButtons::use)
            button->setKind(coe::AutoFitButton::Kind::main);
        button->listen(EventConfig::CLICK, {this, action.run});
    }
}

// Changes only what is visible, so the same buttons serve one item after another. The result is
// false when no action is left to show. `openType` is used as a shift count and must not be
// negative.
bool ItemButtons::fill(const ItemFacts& item, int openType) {
    item_ = item;
    openType_ = openType;
    bool some = false;
    for (const Action& action : actions()) {
        // The kind matters in the backpack alone: there a gem gets he_cheng but not repair or
        // build, while for a worn item the place decides by itself.
        const bool suits = openType != IN_BACKPACK || action.kind == Action::any ||
                           (action.kind == Action::gems ? item.mainType() == "baoshi" : item.isEquipment());
        const bool shown = suits && (action.places >> openType & 1);
        setLineVisible(action.name, shown);
        some = some || shown;
    }
    // On my stall the item already hangs, so the same button gets another caption; set before the
    // layout is made.
    setText("gua_shou", Texts::text(openType == ON_MY_STALL ? "gai_jia" : "gua_shou"));
    updateLayout();
    return some;
}

// Goes with useAgain, which leaves the tip open so that the button can be tapped again.
bool ItemButtons::staysOpen(const Event& tap) const {
    return tap.targetAs<DisplayObject>()->isInside(getItemDisplayObject("use2"));
}

void ItemButtons::choose() {
    hideTip();
    screens().choose(item_.item["rid"].str(), false);
}

void ItemButtons::use() {
    hideTip();
    screens().use(item_.item["rid"].str());
}

// The place decides the call: when choosing, the true tells this from the plain choose, which
// passes false.
void ItemButtons::useAgain() {
    if (openType_ == TO_CHOOSE)
        screens().choose(item_.item["rid"].str(), true);
    else
        screens().use(item_.item["rid"].str());
}

// The record must name the equipment in equipRid besides the gem's own rid.
void ItemButtons::takeGemOut() {
    hideTip();
    askUncovered(CsKeys::QCMD_EMBED_OFF, {}, item_.item["equipRid"].str(), item_.item["rid"].str());
}

void ItemButtons::takeOff() {
    hideTip();
    askUncovered(CsKeys::QCMD_TAKE_OFF, {}, item_.item["ownerType"].integer(), item_.item["petId"].str(),
                 item_.item["rid"].str());
}

void ItemButtons::takeTalismanOut() {
    hideTip();
    screens().takeTalisman(item_.item);
}

void ItemButtons::hangOn() {
    // Read before the tip is hidden, while the parent still has its place on the stage.
    const Point corner = parent()->toStage({});
    hideTip();
    screens().hangOn(item_.item, openType_, corner);
}

void ItemButtons::hangOff() { askUncovered(CsKeys::QCMD_HANG_OFF_ITEM, {}, item_.item["rid"].str()); }

void ItemButtons::repair() {
    hideTip();
    askUncovered(CsKeys::QCMD_REPAIR_EQUIP, {}, item_.item["rid"].str());
}

void ItemButtons::upgrade() {
    hideTip();
    screens().upgrade(item_.item);
}

void ItemButtons::embed() {
    hideTip();
    screens().embed(item_.item);
}

void ItemButtons::makeGems() {
    hideTip();
    // The definition counts btype from one higher than makeGems is given: 1 becomes 0.
    screens().makeGems(item_.def->integer("btype") - 1);
}

// All of them. What is of value is not sold by a slip of the finger.
void ItemButtons::sell() {
    hideTip();
    const Value& item = item_.item;
    // May run long after this method, when a question is answered. It holds its own Ref and item,
    // as item_ may have been filled with another by then, and asks for the count only when it
    // runs.
    auto sell = [tip = Ref<ItemButtons>(this), item] {
        tip->askUncovered(CsKeys::QCMD_DROP_ITEM, {}, item["rid"].str(), screens().countOf(item));
    };
    const std::string name = item_.def->str("name"), type = item_.def->str("type");
    const Value &quality = item["pz"], &stars = item["xj"];
    // Quality or stars bring the question that names them: an xj of 3 without pz asks with 3 stars
    // and an empty quality name. Two types get a shorter question, and the rest is sold at once.
    if (quality.truthy() || stars.truthy())
        GamePort::inst().confirm(
            Texts::text("sell_item_confirm", name, stars.str(),
                        quality.isNothing() ? "" : ItemFacts::qualityName(ItemPanel::qualityTier(quality))),
            sell);
    else if (type == "mall" || type == "xiaohao.danyao")
        GamePort::inst().confirm(Texts::text("sell_item_confirm1", name), sell);
    else
        sell();
}

void BuyForm::onMade() {
    Form::onMade();
    setLineBackground({});
    setLineMargin(0);
    addCapAligned(Texts::text("shu_liang"))->addNumberInput("count", "1");
    newLine();
    // These buttons replace the number in the field and do not add to it. The captured pointers
    // stay valid because they point to string literals.
    for (const char* count : {"5", "10", "20", "50"}) {
        if (coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 && count == std::string("20")) continue;  // no room
        addButton(count, count)->listen(EventConfig::CLICK, {this, count, [this, count](Event&) {
                                                                 setText("count", count);
                                                             }});
    }
    addActionButton("buy", Texts::text("gou_mai"))->listen(EventConfig::CLICK, {this, &BuyForm::buy});
    addActionButton("cancel", Texts::text("cancel"))->listen(EventConfig::CLICK, {this, "cancel", [](Event&) {
                                                                                      hideTip();
                                                                                  }});
    updateLayout();
}

void BuyForm::fill(const ItemFacts& item) {
    item_ = item;
    // Starts again at 1, so that a number typed for the last item is not carried over to this one.
    setText("count", "1");
}

void BuyForm::buy() {
    hideTip();
    // The field is read at this moment, so a typed number and one set by a button are treated
    // alike.
    screens().buy(item_.item, item_.def, coe::typedNumber(getText("count")));
}

}  // namespace tooltip
