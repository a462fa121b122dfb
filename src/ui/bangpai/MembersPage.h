#pragma once
#include "coe/GridView.h"
#include "coe/ItemEvent.h"
#include "ui/Pager.h"
#include "ui/bangpai/ClanPage.h"
#include "ui/main/UserPopupMenu.h"

namespace ui {

// Who is in the clan, and what can be done with each.
class MembersPage : public ClanPage {
public:
    MembersPage() : ClanPage("cheng_yuan_panel") {}
    void refresh() override;

protected:
    void onMade() override;

private:
    void onMembers(const Value& answer);
    // The list shows who has which post now.
    void prompt(int request, const Value& result) override;
    void onRow(coe::ItemEvent& event);
    void onMenu(coe::ItemEvent& event);

    Ref<coe::GridView> table_;
    Ref<Pager> pager_;
    Ref<UserPopupMenu> menu_;
    Value members_;
};

}  // namespace ui
