/*
 * Lets the player put up to four cards on a god and spend them on his stars. Opening the panel and
 * every change of the choice end in one request, whose answer brings the cost, the odds and the
 * cards to offer; the raise itself is the same request in another mode. The chosen cards live in
 * cards_, the offered ones in usable_.
 */
#include "ui/god/TianShenChongXing.h"

#include <algorithm>
#include <utility>

#include "core/CsKeys.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "stage/loop/Clock.h"
#include "stage/text/TextField.h"
#include "tooltip/TooltipManager.h"
#include "ui/god/GodRows.h"
#include "ui/helpLines.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

namespace {
constexpr size_t mostCards = 4;
}

void TianShenChongXing::onMade() {
    PanelScreen::onMade();
    hearAnswer(CsKeys::ACMD_GOD_STAR, CsKeys::QCMD_GOD_STAR, {this, &TianShenChongXing::onFigures}, true);
}

// An answer still on its way belongs to the god before. late_ has to take over asked_ before
// reopen(), since the next request sets asked_ again.
void TianShenChongXing::setData(const Value& god) {
    god_ = god;
    late_ = asked_;
    reopen();
}

void TianShenChongXing::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    list_ = placeList<GodCardsListItem>(*panel_, "select_panel", coe::ListView::LVS_MULTI_COLUMN);
    list_->setColumnMargin(0);
    list_->scrollPane()->setStep(godListStep);
    list_->listen(coe::ItemEvent::CLICK, {this, &TianShenChongXing::addCard});
    picture_ = placeIcon(*panel_, "god");
    for (size_t i = 0; i < mostCards; ++i) {
        const std::string slot = numbered("card", static_cast<int>(i) + 1);
        slots_.push_back(placeIcon(*panel_, slot, 2));
        slots_.back()->setTakesPointer(false);
        // The slots' names count from 1, the captured i from 0 as cards_ does.
        onTap(*panel_, slot, {this, Name(slot), [this, i](Event&) { removeCard(i); }});
    }
    deposit_ = make<coe::MobileCheckBoxCtrl>(panel_->need<Clip>("cb"));
    onTap(*panel_, "auto_select", {this, &TianShenChongXing::autoSelect});
    onTap(*panel_, "chong_xing", {this, "raise", [this](Event&) { chongXing(raise); }});
    if (auto* help = panel_->find<DisplayObject>("btnHelp"))
        tooltip::TooltipManager::inst().mountHelp(help, helpLines("tian_shen_help_chong_xing"));
}

// cards_ is emptied before the request, as chongXing() sends whatever it holds.
void TianShenChongXing::refresh() {
    cards_.clear();
    showCards();
    offer({});
    picture_->setIconSrc(godKind(god_));
    showStars(*panel_, "cheng_zhang", god_["star"]);
    panel_->need<TextField>("name_txt")->setMarkup(plainNameMarkup(god_));
    fill(*panel_, {{"progress_txt", ""}, {"bao_xian_jin", ""}, {"cheng_gong_lv", ""}});
    chongXing(figures);
}

// The cids follow three fixed arguments: a look with two cards and no deposit sends 0, 0, rid,
// cid, cid.
void TianShenChongXing::chongXing(Mode mode) {
    std::vector<Value> arguments{int(mode), deposit_->checked() ? 1 : 0, god_["rid"].str()};
    for (const Value& card : cards_) arguments.push_back(card["cid"].str());
    asked_ = true;
    askList(CsKeys::QCMD_GOD_STAR, {}, arguments);
}

void TianShenChongXing::onFigures(const Value& figures) {
    asked_ = false;
    // late_ is used up here, so one answer is dropped and the figures are asked anew for god_.
    if (std::exchange(late_, false)) return chongXing(Mode::figures);
    if (figures["flag"].integer() == 1 && figures["sec"].integer() == 0) {
        cards_.clear();
        showCards();
    }
    showStars(*panel_, "cheng_zhang", figures["star"]);
    fill(*panel_, {{"bao_xian_jin", figures["xianbi"].str("0") + core::Texts::text("xian_bi")},
                   {"cheng_gong_lv", std::to_string(figures["ratio"].integer()) + "%"},
                   {"progress_txt", outOf(figures["score"], figures["max_score"])}});
    offer(figures["can_cids"]);
}

void TianShenChongXing::offer(const Value& cards) {
    usable_ = cards;
    fillRows(*list_, usable_);
}

// A card fits as often as its count says: with a count of 2, a second is taken and a third
// refused.
void TianShenChongXing::addCard() {
    const Value& card = usable_[static_cast<size_t>(list_->selectedIndex())];
    const auto same = std::ranges::count_if(cards_, [&](const Value& one) { return one["cid"] == card["cid"]; });
    if (!card.record() || cards_.size() >= mostCards || same >= card["count"].integer()) return;
    cards_.push_back(card);
    showCards();
    chongXing(figures);
}

// Later cards move up: without the first of A, B, C the slots show B, C. A tap on an empty slot
// does nothing.
void TianShenChongXing::removeCard(size_t index) {
    if (index >= cards_.size()) return;
    cards_.erase(cards_.begin() + static_cast<std::ptrdiff_t>(index));
    showCards();
    chongXing(figures);
}

// Replaces the earlier choice and takes a row once at most, whatever its count. Up to four rows
// are all taken in list order. Of seven, place 0 swaps with one of 0 to 6, and place 3 with one of
// 3 to 6, so a drawn place isn't disturbed again.
void TianShenChongXing::autoSelect() {
    cards_.clear();
    if (const List* all = usable_.list()) cards_.assign(all->begin(), all->end());
    if (cards_.size() > mostCards) {
        // Which four, and in which order, is left to chance.
        for (size_t i = 0; i < mostCards; ++i)
            std::swap(cards_[i], cards_[static_cast<size_t>(Chance::between(int(i), int(cards_.size()) - 1))]);
        cards_.resize(mostCards);
    }
    showCards();
    chongXing(figures);
}

void TianShenChongXing::showCards() {
    for (size_t i = 0; i < slots_.size(); ++i)
        slots_[i]->setIconSrc(i < cards_.size() ? game::UtilsStr::getIdFromRid(cards_[i]["cid"].str()) : "");
}

}  // namespace ui
