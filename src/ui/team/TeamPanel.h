#pragma once
#include "coe/ItemEvent.h"
#include "coe/ListView.h"
#include "ui/Page.h"
#include "ui/team/TeamAsking.h"
#include "ui/team/TeamListItem.h"

namespace ui {

// The player's own team, and those nearby that he can join.
class TeamPanel : public TeamAsking<Page> {
public:
    void refresh() override;
    // Somebody came or left. The player is not held up by it.
    void lookAgain();

protected:
    void onMade() override;

private:
    void look();
    void onTeams(const Value& teams);
    void onFounded(const Value& result);
    void onAction(const TeamListItem& row);
    void onOwn();
    void onRow(coe::ItemEvent& event);

    Ref<Container> panel_;
    Ref<TeamListItem> own_;
    Ref<coe::ListView> list_;
};

}  // namespace ui
