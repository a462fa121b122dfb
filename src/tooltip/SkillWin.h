#pragma once
#include "coe/Form.h"
#include "tooltip/TipWindow.h"

namespace tooltip {

// What a skill or one of its tricks does. Menu 1 also offers to put it on a hotkey.
class SkillWin : public TipWindow {
public:
    // A definition, or a record with one in `def`.
    void show(const Value& skill, Point at, int menu) override;

protected:
    void onMade() override;

private:
    static std::string attributes(const Value& definition);

    Ref<DisplayObject> background_;
    Ref<coe::Form> form_, hotkeys_;
    Value skill_;
};

}  // namespace tooltip
