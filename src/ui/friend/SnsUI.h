#pragma once
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

class BangPaiPanel;
class FriendPanel;
class TeamPanel;

// The social window: friends, teams and the player's clan, each a Page that is refreshed when it comes into view. The
// last tab leads out of it, to the camp.
class SnsUI : public Screen, public Single<SnsUI> {
public:
    // There from the first showing on.
    Ref<FriendPanel> iFriendPanel;
    Ref<TeamPanel> iTeamPanel;
    Ref<BangPaiPanel> iBangPaiPanel;

    void openFriend() { open(FRIENDS); }
    // The members of a team, if they are shown, stay above it.
    void openTeam();
    void openBangPai() { open(CLAN); }
    // The nation has no page here; one finds friends.
    void openNation() { open(CAMP); }

    // Somebody was added to one of the player's lists, or taken off it.
    void onFriendsChanged();
    void onTeamChanged();

private:
    friend class Single<SnsUI>;
    enum Tab { FRIENDS, TEAMS, CLAN, CAMP };

    SnsUI();
    ~SnsUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void open(Tab tab);
    void onTab();

    Ref<coe::TabController> tabs_;
    Tab opened_ = FRIENDS;  // for the first showing
};

}  // namespace ui
