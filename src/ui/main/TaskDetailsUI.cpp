/*
 * Shows the text and rewards of one quest. setCurrentTask stores the quest and has the window
 * drawn again through refresh. The button and the links in the text both end in follow, which
 * closes the windows and then runs the command.
 */
#include "ui/main/TaskDetailsUI.h"

#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "stage/text/Link.h"
#include "ui/main/TaskUI.h"
#include "ui/panels.h"

namespace ui {

using game::UtilsStr;

void TaskDetailsUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY(1);
}

void TaskDetailsUI::build() {
    panel_ = art().createObject<Sprite>("mobile任务详情面板");
    panel_->setPosition(3, 5);
    contentPane()->add(panel_);
    panel_->need<DisplayObject>("btnCancel")->setVisible(false);
    if (auto* other = panel_->find("mcHolder2")) other->setVisible(false);
    onTap(*panel_, "btnGo", {this, &TaskDetailsUI::onGo});

    text_ = placeQuestText(*panel_, "mcHolder1");
    text_->listen(TextEvent::LINK,
                  {this, "link", [this](Event& event) { follow(static_cast<TextEvent&>(event).text); }});
    rewards_ = make<RewardSlots>(*panel_);
}

void TaskDetailsUI::setCurrentTask(const Value& task) {
    task_ = task;
    update();
}

void TaskDetailsUI::refresh() {
    auto markup = [&](const char* field) { return UtilsStr::markupOf(task_[field].str()); };
    // Without a quest the text is emptied, and the reward list below stays empty too, so nothing
    // of the quest shown before remains.
    text_->setHtmlText(task_.record() ? markup("cmt") + "<br/><br/>" + markup("sta") : "");
    text_->scrollTop();
    std::vector<RewardSlots::Reward> rewards;
    if (const List* all = task_["rwd"].list())
        for (const Value& one : *all) rewards.push_back({one["i"].str(), one["c"]});
    rewards_->show(rewards);
}

// Takes the first link of the whole text, so one in "cmt" goes before one in "sta". Without a link
// the windows still close.
void TaskDetailsUI::onGo() { follow(commandOf(text_->textField()->getLinkHref(0).value_or(""))); }

// The way leads through the world, or to another window.
void TaskDetailsUI::follow(const std::string& command) {
    hide();
    // Asks exists() first, as inst() is not wanted merely to hide a quest log.
    if (TaskUI::exists()) TaskUI::inst().hide();
    if (!command.empty()) core::GamePort::inst().handleCommand(command);
}

}  // namespace ui
