#include "ui/main/TaskBox.h"

namespace ui {

TaskBox::TaskBox(const Ref<Sprite>& panel) : iListView(make<coe::ListView>()), panel_(panel) {
    panel_->need<DisplayObject>("mcMinz")->setVisible(false);
}

void TaskBox::setData(const Value&) {}

void TaskBox::expan() {}

void TaskBox::fold() {}

}  // namespace ui
