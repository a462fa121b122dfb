#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/quests.h"

namespace ui {

using namespace stage;

// One quest: what it is about, how far it is, and what it brings. Stands beside the quest log.
class TaskDetailsUI : public Screen, public Single<TaskDetailsUI> {
public:
    // A quest of the server's list; nothing for none.
    void setCurrentTask(const Value& task);

private:
    friend class Single<TaskDetailsUI>;
    TaskDetailsUI() : Screen("taskui", true, STYLE_RIGHT) {}
    void onMade() override;
    void build() override;
    void refresh() override;

    void onGo();
    void follow(const std::string& command);

    Value task_;
    Ref<Sprite> panel_;
    Ref<coe::RichTextArea> text_;
    Ref<RewardSlots> rewards_;
};

}  // namespace ui
