#pragma once
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/pet/companions.h"

namespace ui {

class CompanionListPanel;

// The player's mounts and pets, on two pages. It calls them out and back and sends them away, for the windows of single
// ones, too, which close with it.
class MountPetUI : public Screen, public Single<MountPetUI> {
public:
    void showMounts() { showList(mounts); }
    void showPets() { showList(pets); }
    void showList(const CompanionKind& kind);
    // One of them evolved into another, of which its list tells, be it in view or not.
    void findNewForm(const CompanionKind& kind);

    void callOut(int kind, const std::string& rid);
    void callBack(int kind, const std::string& rid);
    // Asks first.
    void dismiss(int kind, const std::string& rid, const std::string& name);

private:
    friend class Single<MountPetUI>;
    MountPetUI();
    ~MountPetUI() override;
    void onMade() override;
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override;

    void onDismissed(const Value& result);

    int tab_ = 0;  // the one to begin with
    Ref<coe::TabController> tabs_;
    Ref<CompanionListPanel> pages_[2];
};

}  // namespace ui
