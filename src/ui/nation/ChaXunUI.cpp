/*
 * Shows a log one page at a time. The pager holds the current page: askPage requests the entries
 * from its first one on, isMyAnswer compares the answer with it, and onPage writes the text and
 * gives the pager the new total.
 */
#include "ui/nation/ChaXunUI.h"

#include "ui/panels.h"

namespace ui::nation {

using core::CsKeys;

namespace {
constexpr int pageSize = 20;
// Page 13 begins 240 entries in, which a byte holds; a page 14 would begin at 260.
constexpr int mostPages = 13;  // a request has one byte for the first entry
}  // namespace

void ChaXunUI::build() {
    PanelScreen::build();
    text_ = make<coe::RichTextArea>();
    text_->textField()->setDefaultTextFormat({.font = coe::CoeConfig::DEFAULT_FONT,
                                              .size = coe::CoeConfig::SMALL_FONT_SIZE,
                                              .color = 0xFFF1DD,
                                              .leading = 4});
    place(*panel_, "content_txt", text_);
    pager_ = make<Pager>(*panel_, pageSize, Delegate<void()>{this, &ChaXunUI::askPage},
                         PagerControls{.page = "current_txt", .pages = "total_txt", .jump = "tiaoZhuan_btn"});
    hearAnswer(CsKeys::ACMD_NATION_LOGS, CsKeys::QCMD_NATION_LOGS, {this, &ChaXunUI::onPage});
}

void ChaXunUI::reflush() {
    // Before build there is no pager to reset.
    if (!built()) return;
    // Set before the request, which reads its start from the pager.
    pager_->setPage(1);
    askPage();
}

void ChaXunUI::askPage() { ask(CsKeys::QCMD_NATION_LOGS, {}, pager_->first(), pageSize); }

// After quick paging, answers for pages already left are dropped here.
bool ChaXunUI::isMyAnswer(int, const Value& page) { return page["from"].integer() == pager_->first(); }

void ChaXunUI::onPage(const Value& page) {
    std::string lines;
    if (const List* entries = page["logs"].list())
        for (const Value& entry : *entries) lines += (lines.empty() ? "" : "\r") + entry.str();
    text_->setText(lines);
    text_->scrollTop();
    const int total = page["total"].integer();
    pager_->setCount(total, mostPages);
    // After setCount, so that the 0 is what stays in the field for an empty log.
    if (total <= 0) fill(*panel_, {{"total_txt", 0}});
}

}  // namespace ui::nation
