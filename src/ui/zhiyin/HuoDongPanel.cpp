/*
 * Shows a list of activities and, beside it, the time and text of the selected one. The tab chosen
 * in ChangYongZhiYinUI decides which request refresh() sends; the answer comes to onToday or
 * onUsual and goes on to showActivities only if that tab is still chosen. activities_ keeps the
 * list behind the rows, and showSelected finds its entry by the row's index, so both must stay in
 * the same order.
 */
#include "ui/zhiyin/HuoDongPanel.h"

#include "core/SwfLib.h"
#include "game/utils/UtilsStr.h"
#include "ui/rows.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"
#include "ui/zhiyin/names.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;
using game::UtilsStr;

void HuoDongPanel::onMade() {
    Page::onMade();
    panel_ = core::SwfLib::createObject<Container>("todayActivity", "cy_zhi_yin");
    add(panel_);
    names_ = addNames(*panel_, panel_->need<DisplayObject>("mcPlaceHolder"), true);
    names_->listen(coe::ItemEvent::CLICK, {this, &HuoDongPanel::showSelected});

    text_ = make<coe::RichTextArea>();
    text_->setBackground(false);
    place(*panel_, "txtDesc", text_);
    coe::RichTextField& field = *text_->textField();
    field.setDefaultTextFormat({.font = CoeConfig::DEFAULT_FONT,
                                .size = CoeConfig::SMALL_FONT_SIZE,
                                .color = 0xFFF1DD,
                                .bold = true,
                                .leading = 5});
    // The hover format is a copy of this one with another colour, so the link format has to be
    // complete before it is copied.
    field.ALinkFormat = {{.size = CoeConfig::SMALL_FONT_SIZE, .color = 0xFFFF00, .bold = true, .underline = true}};
    field.AHoverFormat = field.ALinkFormat;
    field.AHoverFormat.color = 0xFF0000;
    text_->listen(TextEvent::LINK, {this, "link", [](Event& event) {
                                        ChangYongZhiYinUI::inst().follow(static_cast<TextEvent&>(event).text);
                                    }});

    hearAnswer(CsKeys::ACMD_DAILY_TARGET, CsKeys::QCMD_DAILY_TARGET, {this, &HuoDongPanel::onToday}, true);
    hearAnswer(CsKeys::ACMD_DAILY_ACTIVITY, CsKeys::QCMD_DAILY_ACTIVITY, {this, &HuoDongPanel::onUsual}, true);
}

void HuoDongPanel::refresh() {
    // Day 0 asks for today's activities. SevenDayPanel sends the same request with days from 1,
    // and isMyAnswer tells the answers apart by that day.
    if (ChangYongZhiYinUI::inst().huoDongSelection() == 0)
        ask(CsKeys::QCMD_DAILY_TARGET, {}, 0);
    else
        ask(CsKeys::QCMD_DAILY_ACTIVITY, {});
}

// With a day it is about that one's targets.
bool HuoDongPanel::isMyAnswer(int, const Value& data) { return data["day"].integer() == 0; }

// An answer that comes late may be about the other tab.
void HuoDongPanel::onToday(const Value& message) {
    if (ChangYongZhiYinUI::inst().huoDongSelection() == 0) showActivities(message);
}

void HuoDongPanel::onUsual(const Value& message) {
    if (ChangYongZhiYinUI::inst().huoDongSelection() == 1) showActivities(message);
}

void HuoDongPanel::showActivities(const Value& message) {
    activities_ = message["hds"];
    fillRows(*names_, activities_, [](coe::GridItem& row, const Value& activity) {
        row.setHtmlText("iName", UtilsStr::markupOf(activity["na"].str()));
    });
    // showSelected reads the selected index, so the first row is selected before the call; an
    // index left from a longer list could point past the new one.
    names_->setSelectedIndex(0);
    names_->scrollPane()->scrollTop();
    showSelected();
}

void HuoDongPanel::showSelected() {
    // Without a selection the index may be -1, which would become a huge number as size_t; it
    // counts as 0 here.
    const Value& activity = activities_[static_cast<size_t>(std::max(names_->selectedIndex(), 0))];
    fill(*panel_, activity, {{"txtDate", "time"}});
    text_->setHtmlText(UtilsStr::markupOf(activity["dsc"].str()));
    text_->scrollTop();
}

}  // namespace ui
