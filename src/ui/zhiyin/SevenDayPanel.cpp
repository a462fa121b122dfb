/*
 * Shows the targets of one of seven days and lets the player take the prize of one. Choosing a tab
 * or going to the next day leads to refresh(), which asks for that day; onTargets checks the day
 * of the answer, keeps the targets in targets_ and fills the rows. A tap on a row sets prizeId_
 * and shows its reward, and takePrize sends that id together with the day.
 */
#include "ui/zhiyin/SevenDayPanel.h"

#include "core/SwfLib.h"
#include "core/Texts.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"
#include "ui/rows.h"
#include "ui/zhiyin/names.h"

namespace ui {

using core::CsKeys;
using core::Texts;

namespace {

// refresh() goes back to this id. Its third character is 1, so it belongs to targets_[0], whose
// reward onTargets shows.
constexpr const char* firstPrize = "jl1";

// A target, and how far it is.
class HuoDongListItem : public ArtRow {
public:
    double getHeight() const override { return panel_->height() + 2; }

private:
    const char* symbol() const override { return "目标栏"; }
    const char* library() const override { return "huodong"; }
    void build(coe::ListView&) override {
        background_ = panel_->need<Clip>("mcbg");
        background_->setHandCursor(true);
    }
    void show(const Value& target) override {
        // A state other than 0 or 1 gets the third text. Only a reached target is green; the rest
        // are yellow.
        enum State { open, reached };
        const int state = target["st"].integer();
        const char* key = state == open ? "huo_dong_text1" : state == reached ? "huo_dong_text2" : "huo_dong_text3";
        auto* text = panel_->need<TextField>("txt");
        text->setText(target["na"].str() + Texts::text(key));
        text->setFormat({.color = state == reached ? 0x00FF00 : 0xFFFF00});
    }
};

}  // namespace

void SevenDayPanel::onMade() {
    Page::onMade();
    panel_ = core::SwfLib::createObject<Container>("七日目标New", "huodong");
    add(panel_);
    days_ = makeTabs(*panel_, numberedTabs("s", 7), {this, &SevenDayPanel::refresh});
    list_ = placeList<HuoDongListItem>(*panel_, "mcbg");
    list_->setColumnMargin(0);
    list_->listen(coe::ItemEvent::CLICK, {this, &SevenDayPanel::onTargetTapped});
    onTap(*panel_, "btnNext", {this, &SevenDayPanel::nextDay});
    onTap(*panel_, "btnGetPrize", {this, &SevenDayPanel::takePrize});
    hearAnswer(CsKeys::ACMD_DAILY_TARGET, CsKeys::QCMD_DAILY_TARGET, {this, &SevenDayPanel::onTargets}, true);
}

void SevenDayPanel::refresh() {
    list_->setSelectedIndex(0);
    prizeId_ = firstPrize;
    ask(CsKeys::QCMD_DAILY_TARGET, {}, day());
}

// Answers with day 0 belong to HuoDongPanel, which hears the same message.
bool SevenDayPanel::isMyAnswer(int, const Value& data) { return data["day"].integer() != 0; }

void SevenDayPanel::onTargets(const Value& message) {
    // An answer that comes late may be about another day.
    if (message["day"].integer() != day() || !message["ds"].list()) return;
    targets_ = message["ds"];
    fill(*panel_, message, {{"txtGoal", "dsc"}, {"txtInfo", "tip"}});
    fillRows(*list_, targets_);
    list_->setSelectedIndex(0);
    list_->refresh();
    showReward(targets_[0]);
}

// The third character of a prize's id is the place of its target.
void SevenDayPanel::onTargetTapped() {
    // There may be no row at the selected index; then the prize chosen before stays.
    const auto* row = list_->getItem<ArtRow>(list_->selectedIndex());
    if (!row) return;
    prizeId_ = row->data()["id"].str();
    // For "jl3" the character '3' less '0' is 3, so the target is targets_[2]. One digit is read,
    // which allows for places 1 to 9. An id shorter than three characters gives 0, and an empty
    // value then clears the reward.
    const int place = prizeId_.size() > 2 ? prizeId_[2] - '0' : 0;
    showReward(place > 0 ? targets_[static_cast<size_t>(place - 1)] : Value());
}

void SevenDayPanel::showReward(const Value& target) {
    const std::string reward = target["is"].str();
    const NamedItem item = itemIn(reward);
    // A reward of "i31:5" is shown as the item's name and "+5"; a target without one empties the
    // text.
    fill(*panel_, {{"txtJiangLi", reward.empty() ? "" : item.name + "+" + item.count}});
}

void SevenDayPanel::nextDay() {
    // day() counts from 1, so on the last of the seven tabs it equals the count and there is no
    // next one.
    if (day() == days_->count()) return;
    days_->setSelectedIndex(days_->selectedIndex() + 1);
    refresh();
}

void SevenDayPanel::takePrize() {
    const auto taken = [this](const Value& result) {
        // The panel may have left the stage before the answer comes, and then there is nothing to
        // refresh. Otherwise a prize that was granted reloads the day and selects the first target
        // again.
        if (result["code"].integer() == 0 && stage()) refresh();
    };
    ask(CsKeys::QCMD_FETCH_DAILY_TARGET_JIANLI, {this, "taken", taken}, day(), prizeId_);
}

}  // namespace ui
