/*
 * Collects invitations to instances and shows them one at a time, the latest first. New ones go to
 * waiting_; refresh moves the last of them to current_ once for each showing, and onHide makes
 * room for the next. Confirmations are noted on the waiting ones too. When the host confirms, the
 * player enters at once, or as soon as that invitation is shown.
 */
#include "ui/kuafupk/InstanceEnquireUI.h"

#include <algorithm>
#include <utility>

#include "core/CsKeys.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "game/Timers.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::CsKeys;
using core::Texts;
using game::UtilsStr;

namespace {

// The invitation with the names of the host and of the instance in colours of their own.
std::string sentenceOf(const Value& query) {
    // Cuts the sentence at the names: "Bob invites you to Cave" becomes Bob, " invites you to "
    // and Cave, each coloured apart. The instance is looked for behind the host's name; a name not
    // found stays in the plain colour.
    std::string rest = query["cmt"].str(), markup;
    const auto add = [&](const std::string& text, const char* color) {
        // Encoded before it is coloured, so that signs like < in a name show as text.
        markup += UtilsStr::colored(UtilsStr::encodeHTML(text), color);
    };
    for (auto [field, color] : {std::pair("una", "#ff9933"), {"name", "#ffff00"}}) {
        const std::string name = query[field].str();
        const size_t at = name.empty() ? std::string::npos : rest.find(name);
        if (at == std::string::npos) continue;
        add(rest.substr(0, at), "#c0f6c3");
        add(name, color);
        rest.erase(0, at + name.size());
    }
    add(rest, "#c0f6c3");
    return markup;
}

}  // namespace

void InstanceEnquireUI::onMade() {
    Screen::onMade();
    setTitle(Texts::text("instance_enquire"));
    setTitleVisible(true);
    // Each counts, also while the art loads.
    core::GameLine::inst().client().addACmdListener(
        CsKeys::ACMD_FB_CONFIRM, {this, "confirmed", [this](Event& event) {
                                      onConfirmed(static_cast<core::XDataEvent&>(event).data["uid"].str());
                                  }});
}

void InstanceEnquireUI::build() {
    panel_ = art().createObject<Container>("内容背景3");
    contentPane()->add(panel_);
    panel_->setY(coe::CoeConfig::WINDOW_TITLEBAR_HEIGHT);
    setSizeForContent(panel_->width(), panel_->height());
    setCenterPosition();
    members_ = placeTable(*panel_, "mcPlaceHolder",
                          {{"name", Texts::text("instance_member"), 0.6}, {"status", Texts::text("instance_status")}});
    onTap(*panel_, "btn", {this, &InstanceEnquireUI::confirm});
}

void InstanceEnquireUI::onServer_InstanceMember(const Value& query) {
    // Who asks again means the last one.
    std::erase_if(waiting_, [&](const Invitation& one) { return one.query["uid"] == query["uid"]; });
    waiting_.push_back({query});
    show();
}

void InstanceEnquireUI::forget() {
    // Emptied before hiding, so that onHide finds no next one to show.
    waiting_.clear();
    current_ = {};
    hide();
}

void InstanceEnquireUI::refresh() {
    // taken_ lasts as long as the showing, so an invitation that comes while the window is open
    // waits and does not replace the one being read.
    if (!std::exchange(taken_, true) && !waiting_.empty()) {
        endWaits();  // for the one before
        current_ = std::move(waiting_.back());
        waiting_.pop_back();
    }
    panel_->need<TextField>("InstanceData")->setMarkup(sentenceOf(current_.query));
    showMembers();
    // Cleared as it is read, so a further refresh does not enter again.
    if (std::exchange(current_.goes, false)) enter();
}

void InstanceEnquireUI::showMembers() {
    fillRows(*members_, current_.query["mbs"], [this](coe::GridItem& row, const Value& member) {
        const bool ready = std::ranges::count(current_.ready, member["uid"].str());
        fill(row, {{"name", member["una"]}, {"status", Texts::text(ready ? "ok" : "instance_enquire_text1")}});
    });
}

void InstanceEnquireUI::onConfirmed(const std::string& user) {
    const auto isHost = [&](const Invitation& one) { return one.query["uid"].view() == user; };
    const bool goes = isHost(current_);
    // A confirmation names a user and no instance, so it is noted on every invitation. If it is
    // from the current host, it starts that instance and marks none of the waiting ones.
    for (Invitation& one : waiting_) {
        one.ready.push_back(user);
        one.goes |= !goes && isHost(one);
    }
    current_.ready.push_back(user);
    // Before the window is built there is no table; refresh fills it from the noted names later.
    if (built()) showMembers();
    if (goes) enter();
}

void InstanceEnquireUI::confirm() {
    // The query is copied into the answer's handler, since current_ may be another one by then.
    ask(CsKeys::QCMD_FB_CONFIRM, {this, "ready", [this, query = current_.query](const Value&) { onAnswered(query); }},
        current_.query["uid"].str());
}

void InstanceEnquireUI::enter() {
    ask(CsKeys::QCMD_FB_ENTER, {this, "entered", [this, query = current_.query](const Value&) { onAnswered(query); }});
}

void InstanceEnquireUI::onAnswered(const Value& query) {
    // Compares the records themselves, so a late answer does not close the invitation that came
    // after.
    if (isShowing() && query.record() == current_.query.record()) hide();
}

// However it was closed, the next invitation takes its place.
void InstanceEnquireUI::onHide() {
    taken_ = false;
    const auto next = [this] {
        if (!waiting_.empty()) show();
    };
    // Shown a tick later instead of from within the closing. The list is looked at then, so one
    // that arrives or is forgotten meanwhile counts.
    if (built()) game::Timers::inst().add(1, 1, {this, "next", next});
}

}  // namespace ui
