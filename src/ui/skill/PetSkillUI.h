#pragma once
#include "coe/ListView.h"
#include "coe/TabController.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// The skills of a pet, by their types, and its special ones.
class PetSkillUI : public Screen, public Single<PetSkillUI> {
public:
    void open(const std::string& petRid, const std::string& name);
    // A skill of the pet was improved: the result has its new values.
    void notifySkillChange(const Value& result);

protected:
    void onMade() override;

private:
    friend class Single<PetSkillUI>;
    PetSkillUI() : Screen("skillsui") {}
    void build() override;
    void refresh() override;
    void renew() override;
    void onHide() override;
    bool isMyAnswer(int, const Value& list) override;

    void onSkills(const Value& list);
    void showTab();
    void fillTab();
    void showDetails();

    std::string pet_;
    bool opensDetails_ = false;  // with the next list
    Value skills_;
    Ref<List> shown_ = make<List>();
    Ref<Container> panel_, specialPanel_;
    Ref<coe::TabController> tabs_;
    Ref<coe::ListView> list_, specialList_;
};

}  // namespace ui
