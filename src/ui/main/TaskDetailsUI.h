#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// One quest.
class TaskDetailsUI : public Screen, public Single<TaskDetailsUI> {
public:
private:
    friend class Single<TaskDetailsUI>;
    TaskDetailsUI() : Screen("taskui") {}
    void build() override;
};

}  // namespace ui
