#pragma once
#include <vector>

#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/BoardWalk.h"
#include "ui/Screen.h"

namespace core {
class XDataEvent;
}

namespace ui {

// A board of prizes with some turns, which the servers deal. In each turn a frame wanders to the cell that they chose.
class LuckyBoardUI : public Screen, public Single<LuckyBoardUI> {
public:
    void setData(const Value& board);

private:
    friend class Single<LuckyBoardUI>;
    LuckyBoardUI() : Screen("lucky_board", false) {}
    void onMade() override;
    void build() override;
    void refresh() override { deal(); }

    void addCells();
    void deal();
    void play();
    void onPlayed(const Value& result);
    void onOutcome(const Value& outcome);
    void onReset(core::XDataEvent& event);
    void onLineLost() override;
    void showFrame();
    void onArrived();
    void stopWalk(bool canPlay);
    void setPlayable(bool playable);
    void showTurns();

    Value board_;
    int total_ = 0, used_ = 0;
    Ref<BoardWalk> walk_;
    Ref<Container> panel_;
    std::vector<Ref<coe::UILoader>> icons_;
    Ref<DisplayObject> frame_;
};

}  // namespace ui
