#pragma once
#include "game/update/ResourceUpdater.h"
#include "stage/base/Single.h"
#include "stage/display/Sprite.h"

namespace stage {
class ModuleRoot;
}

namespace ui {

using namespace stage;

class AccountChooseAreaPanel;
class AccountLoginPanel;
class AccountRegisterPanel;
class RolesPanel;
class ScrollingBackground;

// The first screens: account, server areas and roles, over a scrolling scene. The world takes them off the stage
// when the first scene has loaded; logout and lost lines bring them back. The rooms below call it through
// core::EntryPort.
//
// The root makes it at the end of its start; it then loads its art, and starts the login when that is there.
class EntryUI : public Sprite, public Single<EntryUI> {
public:
    // Each brings the entry screens back if needed.
    void doLogin(bool slide = true);
    void doRegister(bool slide = true);
    void doChooseArea(bool slide = true);
    void doSelectRole();
    // To be called when the screen has another size.
    void onResized();

    // A file below "res" can't be had. True when it is damaged, or missing though every installation has it, and the
    // next start of the app fetches all of its kind anew.
    bool mend(const std::string& file, const std::string& kind, bool everybodyHasIt);

    // What is installed in the data folder.
    game::ResourceUpdater& resourceUpdater() const { return *iResourceUpdater; }

private:
    friend class Single<EntryUI>;
    EntryUI();
    ~EntryUI() override;
    void onMade() override;

    void start();
    void startPanels();
    void addPacks();
    void showRoles();
    void connect();
    void bringBack();
    void onLeft();
    void showPanel(Container* panel, bool slide);
    void leaveShell();
    // The installed app around the game, until it has left; null without one.
    static ModuleRoot* shell();
    void quit(const std::string& errors);
    void onPreloadFailed(const std::string& errors);

    Ref<game::ResourceUpdater> iResourceUpdater;
    Ref<ScrollingBackground> iBackground;
    Ref<Container> iLoginArt, iRegisterArt, iAreaArt;
    Ref<AccountLoginPanel> iLoginPanel;
    Ref<AccountRegisterPanel> iRegisterPanel;
    Ref<AccountChooseAreaPanel> iAreaPanel;
    Ref<RolesPanel> iRolesPanel;
    bool iGameReady = false;
    Ref<Container> iCurrentPanel;
};

}  // namespace ui
