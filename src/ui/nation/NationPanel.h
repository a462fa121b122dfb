#pragma once
#include "coe/ItemEvent.h"
#include "coe/ScrollPane.h"
#include "stage/base/Single.h"
#include "ui/Page.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/nation/posts.h"

namespace ui::nation {

// The page of the player's nation: its treasury, its offices, and what he can do in it. No window has it yet; it stands
// in one as the pages of the social window do.
class NationPanel : public Page, public Single<NationPanel> {
public:
    void refresh() override;
    // Something was done for the nation: asks anew, when its window is showing.
    static void onChanged();

private:
    friend class Single<NationPanel>;
    void build();
    void buildMenus();
    void buildButtons();
    void onNation(const Value& nation);
    void showButtons(Post own);
    void showSeat(int number);
    void onSeat(PointerEvent& event, int number);
    void onSeatMenu(coe::ItemEvent& event);
    void onManageMenu(coe::ItemEvent& event);

    Ref<Container> panel_;
    Ref<coe::ScrollPane> pane_;
    Ref<UserPopupMenu> seatMenu_, manageMenu_;
    Value nation_;
    // Whom the menu is about, also when the nation changes while it is open.
    int chosenSeat_ = 0;
    Seat chosen_;
};

}  // namespace ui::nation
