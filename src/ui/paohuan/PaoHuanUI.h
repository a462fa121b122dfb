#pragma once
#include "coe/ListView.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"
#include "ui/quests.h"

namespace ui {

// The ring quests that are on offer today, and what many of them bring. The server opens the board by sending it. It is
// made before the game begins.
class PaoHuanUI : public PanelScreen, public Single<PaoHuanUI> {
private:
    friend class Single<PaoHuanUI>;
    PaoHuanUI() : PanelScreen("paohuan", "跑环") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    void onLineLost() override { asked_ = 0; }
    // What comes while the board is closed only opens it.
    bool isMyAnswer(int, const Value&) override { return built() && isShowing(); }

    void onSent();
    void onBoard(const Value& board);
    void act(const std::string& quest, const std::string& label);
    void onDone(const Value& result);
    void onRow(coe::ItemEvent& event);

    int asked_ = 0;  // boards that are still on their way
    Ref<coe::ListView> list_;
    Ref<RewardSlots> daily_, forStars_;
};

}  // namespace ui
