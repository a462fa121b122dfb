#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"
#include "ui/skill/SkillTree.h"

namespace ui {

// The skills of the player: the tree of the sect, and lists of those that assist and those that rage arms. What is
// selected is shown beside it. Tricks that are dragged have this window as their source.
class SkillUI : public Screen, public Single<SkillUI> {
public:
    // Links of the game name a skill; the window opens none.
    void openToSkill(const std::string& skill);
    // A skill was improved or learnt: the result has its new values.
    void notifySkillChange(const Value& result);

protected:
    void onMade() override;

private:
    friend class Single<SkillUI>;
    SkillUI() : Screen("skillsui") {}
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override;
    bool isMyAnswer(int, const Value& list) override { return list["tp"].integer() == 0; }

    void onSkills(const Value& list);
    void showTree();
    void showTab();
    void fillTab();
    void showDetails();
    void changeSect(int by);
    void chooseScheme();
    int sect() const;
    Value skillOfType(const std::string& id) const;

    Ref<Container> panel_;
    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_;
    Ref<SkillTree> tree_;
    Value skills_;                    // the last list
    Ref<List> shown_ = make<List>();  // those of the tab
    int sect_ = 0;                    // the one that the player went to
    bool opensDetails_ = false;       // with the next list
};

}  // namespace ui
