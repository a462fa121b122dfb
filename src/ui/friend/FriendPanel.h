#pragma once
#include "coe/ItemEvent.h"
#include "coe/ListView.h"
#include "coe/MobileCheckBoxCtrl.h"
#include "stage/input/PointerEvent.h"
#include "ui/Page.h"
#include "ui/main/UserPopupMenu.h"

namespace ui {

// The players whom the server keeps in lists for this one: friends, those he wants to hear nothing of, enemies, whom he
// met lately, and game masters.
class FriendPanel : public Page {
public:
    void refresh() override;
    // Shows another list, by the number that the server has for it.
    void setFriendType(int type);

protected:
    void onMade() override;

private:
    void onFriends(const Value& answer);
    void onRow(coe::ItemEvent& event);
    void onMenu(coe::ItemEvent& event);
    void onPress(PointerEvent& event);

    Ref<Container> panel_;
    Ref<DisplayObject> chooser_;
    Ref<coe::MobileCheckBoxCtrl> onlineOnly_;
    Ref<coe::ListView> list_;
    Ref<UserPopupMenu> menu_;
    int type_ = 0;
};

}  // namespace ui
