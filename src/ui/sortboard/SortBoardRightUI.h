#pragma once
#include "stage/base/Value.h"
#include "stage/display/Sprite.h"

namespace ui {

using namespace stage;

class Attire;

// Who stands in the selected row of a ranking: how he looks, what he wears, how strong he is.
class SortBoardRightUI : public Sprite {
public:
    SortBoardRightUI();
    ~SortBoardRightUI() override;

    Container& panel() const { return *panel_; }
    // The server's record of a player; nothing empties the pane.
    void setData(const Value& player);

protected:
    void onMade() override;

private:
    Ref<Container> panel_;
    Ref<Attire> attire_;
};

}  // namespace ui
