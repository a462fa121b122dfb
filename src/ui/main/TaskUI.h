#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

using namespace stage;

// The quest log.
class TaskUI : public Screen, public Single<TaskUI> {
public:
    // Empty for none in particular.
    void open(const std::string& quest);

private:
    friend class Single<TaskUI>;
    TaskUI() : Screen("taskui") {}
    void build() override;
};

}  // namespace ui
