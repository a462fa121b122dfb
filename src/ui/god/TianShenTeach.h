#pragma once
#include <limits>

#include "coe/ListView.h"
#include "coe/MobileCheckBoxCtrl.h"
#include "coe/UILoader.h"
#include "stage/base/Single.h"
#include "ui/PanelScreen.h"
#include "ui/god/GodSkills.h"

namespace ui {

// One god teaches another a skill, and is mostly gone after it.
class TianShenTeach : public PanelScreen, public Single<TianShenTeach> {
public:
    void setData(const Value& student, const std::string& skill);

protected:
    void onMade() override;

private:
    friend class Single<TianShenTeach>;
    TianShenTeach() : PanelScreen("my_god", "mobile_teachPanel") {}
    void build() override;
    void refresh() override;
    bool isMyAnswer(int message, const Value& data) override;

    struct Side {
        Container* head = nullptr;
        Ref<coe::UILoader> picture;
        Ref<GodSkills> skills;
        Value god = {};
    };
    Side makeSide(const std::string& name);
    static void show(const Side& side, const char* role);
    void makeTeacherList();

    // One thing follows the other: the student's skills, all gods, the teacher's skills, and what it would cost.
    void askSkills(const Side& side);
    void onSkills(const Value& list);
    void onGods(const Value& gods);
    void chooseTeacher();
    void chooseSkill(const std::string& skill);
    void askFigures();
    void showFigures(const Value& result);
    void clearFigures();
    void onSpar();
    // When a result comes, others may be in view than those it is about.
    struct Lesson {
        std::string student, teacher, skill;
        bool operator==(const Lesson&) const = default;
    };
    Lesson lesson() const { return {student_.god["rid"].str(), teacher_.god["rid"].str(), skill_}; }
    void onSparred(const Lesson& lesson, const Value& result);

    static constexpr double never = std::numeric_limits<double>::infinity();
    Side student_, teacher_;
    double knownSince_ = never;  // when the teacher's skills came into view
    bool movedUp_ = false;       // into the place of the one before; the player didn't choose him
    std::string skill_;
    int withDeposit_ = 0;
    Ref<coe::MobileCheckBoxCtrl> deposit_;
    Ref<coe::UILoader> skillIcon_;
    Ref<Sprite> teacherList_;
    Ref<coe::ListView> teachers_;
};

}  // namespace ui
