#pragma once
#include <array>

#include "coe/RichTextArea.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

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

    void addRewards();
    void showReward(size_t slot, const Value& reward);
    void onGo();
    void follow(const std::string& command);

    struct Reward {
        Ref<DisplayObject> frame, count;
        Ref<coe::UILoader> icon;
    };
    Value task_;
    Ref<Sprite> panel_;
    Ref<coe::RichTextArea> text_;
    std::array<Reward, 6> rewards_;
};

}  // namespace ui
