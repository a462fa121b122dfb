/*
 * Runs the ring quest board: it asks the server for the board, turns the answer into rows, rewards
 * and counters, and sends what the player chooses for a quest. The count in asked_ links refresh
 * with onSent, which must tell a board that was asked for from one the server sent unasked.
 * Choices go from a row through act to the server, and onDone updates the board when they were
 * granted.
 */
#include "ui/paohuan/PaoHuanUI.h"

#include <algorithm>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "ui/panels.h"
#include "ui/paohuan/PaoHuanItem.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using game::UtilsStr;

namespace {

// Pairs of an item and its number: "i31:10,i32:5".
std::vector<RewardSlots::Reward> rewardsIn(const Value& pairs) {
    // "i31:10,i32:5" gives i31 with 10 and i32 with 5. A part without a colon gets an empty
    // number, and an empty input gives no rewards.
    std::vector<RewardSlots::Reward> rewards;
    if (pairs.truthy())
        for (const std::string& pair : UtilsStr::split(pairs.view(), ',')) {
            const std::vector<std::string> parts = UtilsStr::split(pair, ':');
            rewards.push_back({parts[0], parts.size() > 1 ? Value(parts[1]) : Value()});
        }
    return rewards;
}

std::string counter(const char* label, const Value& count, int most) {
    return Texts::text(label) + "(" + outOf(count, most) + ")";
}

}  // namespace

void PaoHuanUI::onMade() {
    PanelScreen::onMade();
    hearAnswer(CsKeys::ACMD_MY_RTS, CsKeys::QCMD_MY_RTS, {this, &PaoHuanUI::onBoard}, true);
    // A second listener on the same message, because isMyAnswer turns the first one away while the
    // board is closed, and opening it is then up to onSent.
    core::GameLine::inst().client().addACmdListener(CsKeys::ACMD_MY_RTS, {this, &PaoHuanUI::onSent});
}

void PaoHuanUI::build() {
    PanelScreen::build();
    closeWith(panel_->need<DisplayObject>("btnClose"), true);
    list_ = placeList<PaoHuanItem>(*panel_, "mcbg");
    // Has to be in place before rows are built, since PaoHuanItem::build reads it once and its
    // buttons do nothing without it.
    list_->setUserData(PaoHuanItem::ACT, PaoHuanItem::Act([this](const std::string& quest, const std::string& label) {
                           act(quest, label);
                       }));
    list_->listen(coe::ItemEvent::CLICK, {this, &PaoHuanUI::onRow});
    daily_ = make<RewardSlots>(*panel_);
    forStars_ = make<RewardSlots>(*panel_, "x", "xj");
    fill(*panel_, {{"txtRiChang", ""}, {"txtXingJi", ""}});
    onTap(*panel_, "btnRefresh", {this, "new", [this](Event&) {
                                      ask(CsKeys::QCMD_REFRESH_RT, {this, &PaoHuanUI::onDone});
                                  }});
}

void PaoHuanUI::refresh() {
    ++asked_;
    askUncovered(CsKeys::QCMD_MY_RTS, {this, "refused", [this](const Value& result) {
                                           // A refused request brings no board, so its count is
                                           // taken back. The lower bound matters when onLineLost
                                           // has set the count to 0 in the meantime.
                                           if (result["code"].integer() != 0) asked_ = std::max(0, asked_ - 1);
                                       }});
}

// One that was asked for, and comes after the player has closed the board, does not open it again.
void PaoHuanUI::onSent() {
    // Asked once and then closed: asked_ goes from 1 to 0 and the board stays closed. The next
    // board finds 0 and opens it.
    if (asked_ > 0)
        --asked_;
    else if (!isShowing())
        show();
}

void PaoHuanUI::onBoard(const Value& board) {
    constexpr int ringsADay = 20, mostStars = 100;
    auto quests = make<List>();
    if (const List* all = board["tasks"].list())
        for (const Value& one : *all) {
            if (!one.record()) continue;
            // The label is added to a copy, so the record in the server's answer stays as it came.
            Ref<Record> quest = one.record()->copy();
            quest->set("text", Texts::text(quest->flag("flag") ? "pao_huan_text5" : "pao_huan_text4"));
            quests->add(quest);
        }
    fillRows(*list_, quests);
    daily_->show(rewardsIn(board["rtc10"]));
    forStars_->show(rewardsIn(board["rts100"]));
    fill(*panel_, {{"txtRiChang", counter("pao_huan_text2", board["rtc"], ringsADay)},
                   {"txtXingJi", counter("pao_huan_text3", board["rts"], mostStars)}});
}

void PaoHuanUI::act(const std::string& quest, const std::string& label) {
    // The label tells the state of the quest: pao_huan_text4 was given to those without the flag,
    // which can be accepted. Anything else finishes the quest, with 0 from btnOver and 1 from the
    // main button.
    if (label == Texts::text("pao_huan_text4"))
        ask(CsKeys::QCMD_ACCEPT_RT, {this, &PaoHuanUI::onDone}, quest);
    else
        ask(CsKeys::QCMD_FINISH_RT, {this, &PaoHuanUI::onDone}, quest, label == PaoHuanItem::OVER ? 0 : 1);
}

void PaoHuanUI::onDone(const Value& result) {
    if (result["code"].integer() == 0) update();
}

// A link in a quest leads into the world.
void PaoHuanUI::onRow(coe::ItemEvent& event) {
    // A click that carries no link text leaves the board open.
    if (event.text.value_or("").empty()) return;
    hide();
    core::GamePort::inst().handleCommand(*event.text);
}

}  // namespace ui
