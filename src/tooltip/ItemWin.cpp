/*
 * Shows the panel of an item at a point, and beside it that of the piece the player wears, if the
 * server sends one. show() either displays what is known at once or asks the server and turns the
 * waiting circle until onDetails() or onRefused() ends it. Both ways to a display lead through
 * showPanels(), which renders, scales and only then places the window.
 */
#include "tooltip/ItemWin.h"

#include <algorithm>
#include <cmath>

#include "core/CsKeys.h"
#include "core/SwfLib.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "tooltip/TooltipManager.h"

namespace tooltip {

using core::CsKeys;

void ItemWin::onMade() {
    TipWindow::onMade();
    setTakesPointer(false);
    panel_ = make<ItemPanel>();
    comparison_ = make<ItemPanel>();
    panels_ = make<Sprite>();
    panels_->add(panel_);
    pane_ = make<coe::ScrollPane>(panels_);
    pane_->setOrientation(coe::ScrollPane::HORIZONTAL);
    add(pane_);
    wait_ = core::SwfLib::createObject<Clip>("进度圆圈", "qie_tu");
    wait_->stop();
    wait_->setTakesPointer(false);
    wait_->setInsideTakesPointer(false);
    // Closing the tip also stops the circle and gives up the waits.
    listen(Event::REMOVED_FROM_STAGE, {this, "gone", [this](Event&) {
                                           setWaiting(false);
                                           endWaits();
                                       }});
    hearAnswer(CsKeys::ACMD_VIEW_ITEM, CsKeys::QCMD_VIEW_ITEM, {this, &ItemWin::onDetails});
}

// Measures the pane and not its content, so what is scrolled out of view doesn't count.
double ItemWin::width() const { return scaleX() * pane_->width(); }
double ItemWin::height() const { return scaleY() * pane_->height(); }

void ItemWin::setWaiting(bool waiting) {
    pane_->setVisible(!waiting);  // it would take the taps on what lies beneath
    if (waiting) {
        add(wait_);
        wait_->play();
    } else {
        wait_->removeFromParent();
        wait_->stop();
    }
}

void ItemWin::show(const Value& item, Point at, int openType) {
    // Waits for the item shown before end here, before item_ changes.
    endWaits();
    item_ = item;
    // Who gives or sells it beside the backpack sees what it is. There is no room for more.
    openType_ = openType == IN_BACKPACK && TooltipManager::inst().keepsFree() ? NO_ACTIONS : openType;
    at_ = at;
    comparison_->removeFromParent();
    const Value& definition = item["def"].record() ? item["def"] : item;
    const std::string owner = item["owner"].str();
    // Without an owner there is nobody to ask about, and with fold the server isn't asked either;
    // the item then serves as its own detail.
    if (definition["fold"].truthy() || owner.empty()) return showPanels(item);

    setWaiting(true);
    setPosition(at.x, at.y);
    // The server compares it with what the player wears.
    const bool compared = openType_ == IN_BACKPACK || openType_ == FOR_SALE;
    const std::string rid = item["rid"].str();
    // Keeps its own copy of the rid, so onRefused() can tell whether the refusal still concerns
    // the item on display.
    const auto refused = [this, rid](const Value& result) { onRefused(rid, result); };
    askUncovered(CsKeys::QCMD_VIEW_ITEM, {this, "refused", refused}, owner, rid, compared ? 1 : 0);
}

void ItemWin::showPanels(const Value& detail) {
    setWaiting(false);
    panel_->render(item_, {}, detail, openType_);
    if (Record* worn = detail["wearing"].record()) {
        // Makes EquipDetails show the sign for worn items. The second panel gets no open type and
        // so has neither buttons nor a buy form.
        worn->set("puton", true);
        comparison_->render(makeRecord({{"rid", worn->get("rid")}}), {}, worn);
        comparison_->setX(std::trunc(panel_->width() + 1));
        panels_->add(comparison_);
    }
    fit();
    TooltipManager::setTipWinPosition(this, at_);
}

// The smallest screens have no room for two panels. No finger would find the buttons of such small ones, so the second
// one has to be drawn into view there.
void ItemWin::fit() {
    constexpr double smallest = 0.9;
    const TooltipManager& tips = TooltipManager::inst();
    const double room = tips.room().width() - (tips.keepsFree() ? 0 : 20), all = panels_->width();
    // Two panels of 400 with a gap of 1 need 801. In a room of 760 they shrink to about 0.95; in
    // 700 they would fall below 0.9, so they keep a scale of 1 and scroll.
    const bool scrolls = comparison_->parent() && room < all * smallest;
    const double scale = std::min(1.0, room / (scrolls ? panel_->width() : all));
    setScaleX(scale);
    setScaleY(scale);
    // The pane is scaled along with the window, so the room is divided by the scale to get its
    // width in the pane's own units.
    pane_->setWidth(std::min(all, room / scale));
    pane_->setHeight(panels_->height());
    pane_->setIsTouchScroll(scrolls);
    pane_->setXPerc(0);
    pane_->refresh();
}

bool ItemWin::isMyAnswer(int, const Value& detail) {
    const std::string mine = item_["rid"].str(), rid = detail["rid"].str();
    // An item may carry a bare id as its rid, so an answer whose full rid contains that id matches
    // too. Without a rid no answer does.
    return !mine.empty() && (rid == mine || game::UtilsStr::getIdFromRid(rid) == mine);
}

void ItemWin::onDetails(const Value& detail) {
    // showPanels() adds the comparison but never removes it, so each caller has to do that first.
    comparison_->removeFromParent();
    showPanels(detail);
}

void ItemWin::onRefused(const std::string& rid, const Value& result) {
    // A refusal that comes late, for another item or after the wait has ended, leaves the tip
    // alone.
    if (result["code"].integer() != 0 && stage() && waiting() && rid == item_["rid"].view())
        TooltipManager::inst().hide();
}

}  // namespace tooltip
