#pragma once
#include "coe/GridView.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/main/UserPopupMenu.h"
#include "ui/team/TeamAsking.h"

namespace ui {

// The members of a team, beside the place that was tapped for it. One joins or leaves the team here, and its leader
// sends members away.
class TeamDetailUI : public TeamAsking<Screen>, public Single<TeamDetailUI> {
public:
    // The team of this player.
    void open(const std::string& userId);
    // Asks a player into the own team.
    void sendJoinTeam(const std::string& userId);
    void onMemberChanged(const std::string& userId);

private:
    friend class Single<TeamDetailUI>;
    TeamDetailUI();
    void onMade() override;
    void build() override;
    void refresh() override;
    bool isMyAnswer(int message, const Value& team) override;

    void onTeam(const Value& team);
    void look();
    Heard hideWithoutTeam();
    void onButton();
    void onRow(coe::ItemEvent& event);
    void onMenu(coe::ItemEvent& event);

    std::string userId_;
    Value team_;
    std::vector<std::string> changed_;  // who may have left since it came
    bool mine_ = false;
    Ref<coe::GridView> table_;
    Ref<coe::AutoFitButton> button_;
    Ref<UserPopupMenu> menu_;
};

}  // namespace ui
