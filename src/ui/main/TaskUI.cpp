#include "ui/main/TaskUI.h"

#include "coe/CoeConfig.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/main/TaskDetailsUI.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;
using core::CsKeys;

namespace {

constexpr int riddles = 1, riddlesFrom = 30;  // a tab, a level

class TaskItem : public coe::IListItem {
public:
    void create(coe::ListView&) override {
        art_ = core::SwfLib::createObject<Sprite>("mobile任务条目", "taskui");
        back_ = art_->need<Clip>("mcBg");
        back_->gotoAndStop(1);
        add(art_);
        setInsideTakesPointer(false);
        setHandCursor(true);
    }
    void setWidth(double width) override { back_->setWidth(width); }
    void setText(const std::string& name) override { fill(*art_, {{"tfTaskName", name}}); }
    void setSelected(bool selected) override { back_->gotoAndStop(selected ? 2 : 1); }
    double getWidth() const override { return back_->width(); }
    // Neighbours lie a little over each other.
    double getHeight() const override {
        const std::string& screen = CoeConfig::RES_SUFFIX;
        return art_->height() - (screen == "_800x480" ? 8 : screen == "_1280x720" ? 10 : 5);
    }

private:
    Ref<Sprite> art_;
    Ref<Clip> back_;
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
    auto* place = panel->need<DisplayObject>("mcListViewPlaceHolder");
    list_ = make<coe::ListView>();
    list_->setItemClass<TaskItem>();
    list_->setBackground(false);
    list_->setPosition(place->x(), place->y());
    list_->setWidth(place->width());
    list_->setHeight(place->height() - 20);
    list_->listen(coe::ItemEvent::CLICK, {this, &TaskUI::showSelected});
    place->setVisible(false);
    panel->add(list_);

    auto strip = art().createObject<Sprite>("mobile任务tabs");
    tabs_ = make<coe::TabController>();
    for (const char* tab : {"tabMain", "tabMiti"}) tabs_->add(strip->need<Clip>(tab));
    tabs_->listen(coe::ItemEvent::CLICK, {this, &TaskUI::refresh});
    add(strip);
}

void TaskUI::open(const std::string& quest) {
    wanted_ = quest;
    show();
}

bool TaskUI::riddlesClosed() const {
    return tabs_->selectedIndex() == riddles && mv::Player::inst().level() < riddlesFrom;
}

void TaskUI::refresh() {
    if (!riddlesClosed()) {
        list_->setEmptyPrompt("");
        return ask(CsKeys::QCMD_MY_TASKS, {}, tabs_->selectedIndex());
    }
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
    list_->removeAllItems();
    int wanted = -1;
    if (const List* tasks = tasks_.list())
        for (const Value& task : *tasks) {
            if (!wanted_.empty() && (task["id"].view() == wanted_ || task["na"].view() == wanted_))
                wanted = list_->itemCount();
            list_->addItem()->setText(task["na"].str());
        }
    wanted_.clear();
    if (wanted >= 0) list_->setSelectedIndex(wanted);
    if (list_->selectedIndex() < 0) list_->setSelectedIndex(0);
    list_->refresh();
    if (isShowing()) showSelected();
}

void TaskUI::showSelected() {
    TaskDetailsUI& details = TaskDetailsUI::inst();
    if (!details.isShowing()) details.show(RIGHT);
    details.setCurrentTask(tasks_[static_cast<size_t>(std::max(list_->selectedIndex(), 0))]);
}

void TaskUI::onHide() {
    if (TaskDetailsUI::exists()) TaskDetailsUI::inst().hide(RIGHT);
}

}  // namespace ui
