#pragma once
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/nation/posts.h"

namespace ui::nation {

// The soldiers in the army of one office holder.
class SoldierView : public PanelScreen, public Single<SoldierView> {
public:
    // Of the nation's record, and whose army: the number of his seat.
    void setData(const Value& nation, int seat);
    // A new record of the nation.
    void reflush(const Value& nation);

private:
    friend class Single<SoldierView>;
    SoldierView() : PanelScreen("nation", "国家军队") {}
    void build() override;
    void refresh() override;
    bool manages() const;
    void onRow(coe::ItemEvent& event);
    void onMenu(coe::ItemEvent& event);

    int seat_ = 0;
    Seat holder_;
    Post own_ = Post::commoner;
    Ref<coe::GridView> table_;
    Ref<UserPopupMenu> menu_;
};

}  // namespace ui::nation
