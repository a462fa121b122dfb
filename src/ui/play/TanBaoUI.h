#pragma once
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "game/utils/Cell.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"

namespace ui {

// The treasures that the player has buried. For a new one he picks a place on the map: the world hands its taps over
// while its cursor is the spade, also when the window is closed meanwhile.
class TanBaoUI : public PanelScreen, public Single<TanBaoUI> {
public:
    void completePicking(game::Cell cell);
    void cancelPicking();

private:
    friend class Single<TanBaoUI>;
    TanBaoUI() : PanelScreen("tanbaoui", "探宝面板") {}
    void onMade() override;
    void build() override;
    void refresh() override;
    void onTreasures(const Value& answer);
    void onRow(coe::ItemEvent& event);
    void startPicking();
    // Of what was asked here, and in the dialogues of the treasures.
    void onDone(const Value& result);

    Ref<Container> picking_;  // the panel in place of the list
    Ref<coe::GridView> table_;
    Value treasures_;
};

}  // namespace ui
