#pragma once
#include "core/XDataEvent.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace tooltip {
class CellSprite;
}

namespace ui {

class GiveItemPanel;
class ItemTypeTabs;
class SellToNPCPanel;

// The backpack. Items are used from it, put on the stall, dragged onto other screens, and given or sold through a
// panel beside it. It is made before the game begins.
class MyItemsUI : public Screen, public Single<MyItemsUI> {
public:
    void useItem(const std::string& rid);
    // At the right, with a panel that gives to a player, or with GiveItemPanel::TO_NPC to an NPC.
    void showGivePanel(const std::string& id, const std::string& name, int kind = 0);
    void showSellPanel(const std::string& npcId, const std::string& name);
    // The server changed an item; 0 takes it away. The money only when it is known.
    void updateUI(const std::string& rid, int count, const Value& money = {});
    // How many there are by now of an item that was here.
    int64_t countOf(const Value& item) const;

protected:
    void onMade() override;

private:
    friend class Single<MyItemsUI>;
    MyItemsUI();
    ~MyItemsUI() override;
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }
    void onHide() override;
    bool isMyAnswer(int message, const Value& data) override;

    void onItems(const Value& list);
    void onLuckyBoard(core::XDataEvent& event);
    void onTypeChosen();
    void choosePage(int page);
    void onItemTapped();
    void onItemTappedTwice();
    void onMore();
    void sendUse(const std::string& rid);
    void showBeside(const Ref<DisplayObject>& panel);

    int page_ = 0;
    Ref<Container> panel_;
    Ref<ItemTypeTabs> types_;
    Ref<tooltip::CellSprite> cells_;
    Ref<GiveItemPanel> givePanel_;
    Ref<SellToNPCPanel> sellPanel_;
};

}  // namespace ui
