/*
 * Declares a window that keeps one master's id and the last list of skills received, from which
 * its rows are filled.
 */
#pragma once
#include "coe/AutoFitButton.h"
#include "coe/ListView.h"
#include "stage/base/Single.h"
#include "ui/Screen.h"

namespace ui {

// What a master teaches.
class LearnSkillUI : public Screen, public Single<LearnSkillUI> {
public:
    void open(const std::string& masterId, const std::string& name);

protected:
    void onMade() override;

private:
    friend class Single<LearnSkillUI>;
    LearnSkillUI() : Screen("skillsui", true, STYLE_RIGHT) {}
    void build() override;
    void refresh() override;
    void renew() override { refresh(); }

    void onSkills(const Value& list);
    void learn(const std::string& skill);
    void onLearnt(const std::string& skill, const Value& result);
    void onLearnAll();

    std::string masterId_;
    // Replaced by each answer; learning all skills and finding the row of a learnt one both read
    // it.
    Value skills_;
    Ref<coe::ListView> list_;
    Ref<coe::AutoFitButton> learnAll_;
};

}  // namespace ui
