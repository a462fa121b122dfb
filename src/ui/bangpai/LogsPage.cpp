/*
 * Asks for 20 log lines from the start on each refresh and shows the answer as one scrolling text.
 */
#include "ui/bangpai/LogsPage.h"

#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void LogsPage::onMade() {
    ClanPage::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_CLAN_LOGS, CsKeys::QCMD_VIEW_CLAN_LOGS, {this, &LogsPage::onLogs}, true);
    text_ = panel_->need<TextField>("txt");
    pane_ = make<coe::ScrollPane>(text_);
    place(*panel_, "mcLog", pane_);
    text_->setPosition(0, 0);
    text_->setFitsText(true);
    text_->setDefaultFormat({.leading = coe::CoeConfig::SMALL_FONT_SIZE / 3});
}

void LogsPage::refresh() {
    constexpr int first = 0, lines = 20;
    ask(CsKeys::QCMD_VIEW_CLAN_LOGS, {}, first, lines);
}

void LogsPage::onLogs(const Value& answer) {
    std::string all;
    // The break goes between lines only: a and b give a\rb. An answer without a list empties the
    // text.
    if (const List* lines = answer["ls"].list())
        for (const Value& line : *lines) all += (all.empty() ? "" : "\r") + line.str();
    text_->setText(all);
    // After the text, whose height may have changed.
    pane_->refresh();
}

}  // namespace ui
