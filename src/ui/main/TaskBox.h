#pragma once
#include "coe/ListView.h"
#include "stage/base/Value.h"

namespace ui {

using namespace stage;

// The quest tracker: the texts of the quests that the server has the player follow. A tap on one leads on; the last
// row opens the quest log.
class TaskBox : public Object {
public:
    explicit TaskBox(const Ref<Sprite>& panel);

    // The quests, as the server lists them.
    void setData(const Value& tasks);
    void expan();
    void fold();

    const Ref<coe::ListView> iListView;

protected:
    void onMade() override;

private:
    void showRows();
    void onRow();

    const Ref<Sprite> panel_;
    const Ref<DisplayObject> expanded_, folded_;
    Value tasks_;
};

}  // namespace ui
