#pragma once
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The backpack.
class MyItemsUI : public Screen, public Single<MyItemsUI> {
public:
    void useItem(const std::string& rid);
    // The backpack at the right, with a panel that gives to a player, or with GiveItemPanel::TO_NPC to an NPC.
    void showGivePanel(const std::string& id, const std::string& name, int kind = 0);
    void showSellPanel(const std::string& npcId, const std::string& name);
    // The server changed an item; 0 takes it away.
    void updateUI(const std::string& rid, int count, const Value& money = {});

private:
    friend class Single<MyItemsUI>;
    MyItemsUI() : Screen("beibao") {}
    void build() override;
};

}  // namespace ui
