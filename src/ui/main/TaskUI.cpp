/*
 * Fills the quest log for the selected tab. refresh asks the server for the tab's quests, and the
 * answer comes later to onTasks; for riddles that are still closed it empties the list itself.
 * Both ways meet in showTasks, which fills the rows, selects the quest that open() left in wanted_
 * and passes the selected one to TaskDetailsUI.
 */
#include "ui/main/TaskUI.h"

#include "coe/CoeConfig.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/main/TaskDetailsUI.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;

namespace {

constexpr int riddles = 1, riddlesFrom = 30;  // a tab, a level

class TaskItem : public ArtRow {
public:
    void setWidth(double width) override { background_->setWidth(width); }
    // Neighbours lie a little over each other.
    double getHeight() const override {
        const std::string& screen = CoeConfig::RES_SUFFIX;
        return panel_->height() - (screen == coe::SCREEN_800x480 ? 8 : screen == coe::SCREEN_1280x720 ? 10 : 5);
    }

private:
    const char* symbol() const override { return "mobile任务条目"; }
    const char* library() const override { return "taskui"; }
    void show(const Value& task) override { fill(*panel_, task, {{"tfTaskName", "na"}}); }
};

}  // namespace

void TaskUI::onMade() {
    Screen::onMade();
    setTitleVisible(false);
    setDefaultXY();
    setDefaultSize();
    hearAnswer(CsKeys::ACMD_MY_TASKS, CsKeys::QCMD_MY_TASKS, {this, &TaskUI::onTasks}, true);
}

void TaskUI::build() {
    auto panel = art().createObject<Sprite>("mobile任务面板");
    contentPane()->add(panel);
    list_ = placeList<TaskItem>(*panel, "mcListViewPlaceHolder");
    list_->setHeight(list_->height() - 20);
    list_->listen(coe::ItemEvent::CLICK, {this, &TaskUI::showSelected});

    auto strip = art().createObject<Sprite>("mobile任务tabs");
    tabs_ = makeTabs(*strip, {"tabMain", "tabMiti"}, {this, &TaskUI::refresh});
    add(strip);
}

void TaskUI::open(const std::string& quest) {
    wanted_ = quest;
    show();
}

// At level 29 the riddles are closed, at level 30 they are open. The main tab never is.
bool TaskUI::riddlesClosed() const {
    return tabs_->selectedIndex() == riddles && mv::Player::inst().level() < riddlesFrom;
}

void TaskUI::refresh() {
    if (!riddlesClosed()) {
        list_->setEmptyPrompt("");
        return ask(CsKeys::QCMD_MY_TASKS, {}, tabs_->selectedIndex());
    }
    // Drops the quests of the other tab, which would otherwise stand under the riddles.
    tasks_ = {};
    list_->setEmptyPrompt(core::Texts::text("riddles_from_30"));
    showTasks();
}

void TaskUI::onTasks(const Value& message) {
    // It was asked for before the player turned to the riddles.
    if (riddlesClosed()) return;
    tasks_ = message["ts"];
    showTasks();
}

void TaskUI::showTasks() {
    fillRows(*list_, tasks_);
    // The wish is used up by the first list, found or not, so later lists do not move the
    // selection back to it. If several rows match, the last one stays selected.
    const std::string wanted = std::exchange(wanted_, {});
    for (int i = 0; !wanted.empty() && i < list_->itemCount(); ++i)
        if (tasks_[i]["id"].view() == wanted || tasks_[i]["na"].view() == wanted) {
            list_->setSelectedIndex(i);
            list_->refresh();
        }
    // An answer can arrive after the window was closed; the details would then open alone.
    if (isShowing()) showSelected();
}

void TaskUI::showSelected() {
    TaskDetailsUI& details = TaskDetailsUI::inst();
    if (!details.isShowing()) details.show(RIGHT);
    // A negative index, with no row selected, becomes 0, so the first quest is shown. Cast as it
    // is, it would turn into a huge index.
    details.setCurrentTask(tasks_[static_cast<size_t>(std::max(list_->selectedIndex(), 0))]);
}

void TaskUI::onHide() {
    if (TaskDetailsUI::exists()) TaskDetailsUI::inst().hide(RIGHT);
}

}  // namespace ui
