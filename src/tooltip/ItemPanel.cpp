/*
 * Puts together the tip of one item: its texts in a scrolling pane with the corner over them, and
 * either a column of buttons at the left or the form to buy it below. The parts are made once and
 * filled anew by each render(). Whether the buttons or the form have a parent tells fit() and
 * onTap() which of them is in use.
 */
#include "tooltip/ItemPanel.h"

#include <algorithm>

#include "coe/ScrollPane.h"
#include "core/EventConfig.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "tooltip/ItemButtons.h"
#include "tooltip/ItemDetails.h"
#include "tooltip/TooltipManager.h"

namespace tooltip {

namespace {
constexpr double margin = 5;
}

// Halves the quality and keeps it within PZ_COLOR: 0 and 1 give 0, 5 gives 2, and 12 gives 4, the
// last one.
int ItemPanel::qualityTier(const Value& quality) {
    return std::clamp(quality.integer() / 2, 0, static_cast<int>(PZ_COLOR.size()) - 1);
}

ItemPanel::ItemPanel() = default;
ItemPanel::~ItemPanel() = default;

void ItemPanel::onMade() {
    Sprite::onMade();
    background_ = core::SwfLib::createObject("浮动框背景", "ui_common");
    add(background_);
    content_ = make<Sprite>();
    pane_ = make<coe::ScrollPane>(content_);
    pane_->setY(margin);
    pane_->setWidth(itemPanelWidth());
    pane_->setPaddings({.left = 0, .right = 0, .top = 0, .bottom = margin});
    add(pane_);
    equipDetails_ = make<EquipDetails>();
    thingDetails_ = make<ThingDetails>();
    corner_ = make<ItemCorner>();
    buttons_ = make<ItemButtons>();
    buyForm_ = make<BuyForm>();
    listen(core::EventConfig::CLICK, {this, &ItemPanel::onTap});
}

void ItemPanel::render(const Value& item, const Value& def, const Value& detail, int openType) {
    const ItemFacts facts(item, def, detail);
    Ref<ItemDetails> details = thingDetails_;
    if (facts.isEquipment()) details = equipDetails_;
    details->fill(facts);
    corner_->fill(facts);
    // top() depends on the layout that fill() has just done, so this can't come earlier.
    corner_->setY(details->top());
    content_->removeAll();
    content_->add(details);
    content_->add(corner_);

    // Both go first, since the panel may have shown another kind of item before and a leftover
    // parent would mislead fit().
    buttons_->removeFromParent();
    buyForm_->removeFromParent();
    if (openType == FOR_SALE) {
        buyForm_->fill(facts);
        add(buyForm_);
    } else if (buttons_->fill(facts, openType)) {
        add(buttons_);
    }
    fit(details->formHeight());
}

// The details take what the screen leaves them, and scroll.
void ItemPanel::fit(double detailHeight) {
    // Details of 300 and a buy form of 60 make 365 with the margin. On a screen 320 high that is
    // cut to 300: the form keeps its 60 at the bottom and the details scroll in 240.
    const double left = buttons_->parent() ? buttons_->formWidth() : 0;
    const double bottom = buyForm_->parent() ? buyForm_->formHeight() : 0;
    const double width = std::max<double>(itemPanelWidth(), bottom ? buyForm_->formWidth() : 0);
    const double buttonsHeight = left ? buttons_->formHeight() : 0;
    const double height =
        std::min(std::max(detailHeight + bottom, buttonsHeight) + margin, core::GamePort::inst().screenHeight() - 20.0);
    pane_->setX(left);
    pane_->setHeight(height - bottom);
    pane_->scrollTop();
    pane_->refresh();
    buyForm_->setPosition((width - buyForm_->formWidth()) / 2, height - bottom);
    background_->setWidth(width + left);
    background_->setHeight(height);
}

// A tap on the details is as good as one outside.
void ItemPanel::onTap(PointerEvent& event) {
    const Point at = event.local();
    if (buyForm_->parent() && at.y >= buyForm_->y()) return;
    // The buttons fill the panel's left side up to formWidth(), where the pane begins; a tap there
    // leaves the tip open.
    if (buttons_->parent() && (at.x <= buttons_->formWidth() || buttons_->staysOpen(event))) return;
    TooltipManager::inst().hide();
}

}  // namespace tooltip
