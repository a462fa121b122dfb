#pragma once
#include "core/Asking.h"
#include "tooltip/CellSprite.h"
#include "ui/BoardWalk.h"

namespace ui {

// Draws a prize a day: the server chooses it, a frame wanders over the board until it stands there.
class SignBoard : public Object, public core::Asking {
public:
    explicit SignBoard(Container* panel) : panel_(panel) {}
    Container& panel() const { return *panel_; }

protected:
    void onMade() override;

private:
    enum Draw { free = 1, paid = 2 };
    void draw(Draw kind);
    void onDrawn(const Value& result);
    void onBoard(const Value& board);
    void onOutcome(const Value& outcome);
    void showItems(const Value& board);
    void showFrame();
    void finish();
    void end();
    void setButtons(bool enabled);
    // Who wins hears so only when the frame has arrived.
    void prompt(int request, const Value& result) override;
    void onLineLost() override;

    const Ref<Container> panel_;
    Ref<tooltip::CellSprite> cells_, prize_;
    Ref<DisplayObject> frame_;
    Ref<BoardWalk> walk_;
    Value result_;   // of the draw that is under way
    Value outcome_;  // the board that came with it
    Value newer_;    // a board to be shown after the walk
};

}  // namespace ui
