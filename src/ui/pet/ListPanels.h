#pragma once
#include <vector>

#include "coe/ListView.h"
#include "ui/Page.h"
#include "ui/pet/companions.h"

namespace ui {

class CompanionUI;

// All pets or all mounts of the player. Beside the list is the window of the one that is selected.
class CompanionListPanel : public Page {
public:
    explicit CompanionListPanel(const CompanionKind& kind) : kind_(kind) {}
    void refresh() override;
    // Asks again, but opens no window that was closed.
    void renew();

protected:
    void onMade() override;
    virtual void setItemClass(coe::ListView& list) = 0;
    virtual CompanionUI& details() = 0;
    // The id of the one that is out; empty for none.
    virtual std::string idOfOneOut() const = 0;

private:
    void onList(const Value& list);
    bool goOnWithNewForm();
    void showSelected();
    bool inView() const;

    const CompanionKind& kind_;
    bool opensDetails_ = false;  // with the next answer
    Ref<coe::ListView> list_;
    std::vector<std::string> ids_, idsBefore_;
};

class PetListPanel : public CompanionListPanel {
public:
    PetListPanel() : CompanionListPanel(pets) {}

private:
    void setItemClass(coe::ListView& list) override;
    CompanionUI& details() override;
    std::string idOfOneOut() const override;
};

class MountListPanel : public CompanionListPanel {
public:
    MountListPanel() : CompanionListPanel(mounts) {}

private:
    void setItemClass(coe::ListView& list) override;
    CompanionUI& details() override;
    std::string idOfOneOut() const override;
};

}  // namespace ui
