#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The quest log: the names of the main quests and of the riddles. Beside it stands the selected quest, in
// TaskDetailsUI.
class TaskUI : public Screen, public Single<TaskUI> {
public:
    // With this quest selected, by its id or name; empty for none in particular.
    void open(const std::string& quest);

private:
    friend class Single<TaskUI>;
    TaskUI() : Screen("taskui") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void onHide() override;

    bool riddlesClosed() const;
    void onTasks(const Value& message);
    void showTasks();
    void showSelected();

    Ref<coe::ListView> list_;
    Ref<coe::TabController> tabs_;
    Value tasks_;
    std::string wanted_;  // what open() asked for, until a list has come
};

}  // namespace ui
