#pragma once
#include "coe/Label.h"
#include "tooltip/CellSprite.h"

namespace ui {

using namespace stage;

// What one does with a skill. It can be dragged onto the hotkey bar, or put there from its tip.
class TrickListItem : public Sprite {
public:
    void setData(const Value& trick);
    // One that can't be used yet is grey and stays where it is.
    void setEnabled(bool enabled);

protected:
    void onMade() override;

private:
    Value trick_;
    Ref<tooltip::CellSprite> cell_;
    Ref<coe::Label> text_;
};

}  // namespace ui
