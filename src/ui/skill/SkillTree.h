#pragma once
#include <map>
#include <string>
#include <vector>

#include "coe/ScrollPane.h"
#include "stage/base/Value.h"
#include "stage/display/Clip.h"
#include "ui/skill/SkillTrees.h"

namespace coe {
class UILoader;
}

namespace ui {

using namespace stage;

// The tree of a sect's skills: those that the player has are in colour, and a tap selects one.
class SkillTree : public Sprite {
public:
    // Shows a tree, all grey. The callback is for taps on its skills.
    void setFac(int tree, const Delegate<void()>& onTap);
    // Gives colour to the skills of these records, and tells which of the tree's they are.
    std::vector<std::string> getColor(const Value& skills);
    void setNoSelected();

    // The selection is a place, which all trees share; one that the shown tree does not have counts as the first.
    int iSelected = 0;
    std::string selectedSkill() const;  // empty for the empty tree
    bool selectedIsMarked() const;

    // Of the background: the neighbouring sects, and the choice of this one.
    DisplayObject* leftButton() const { return background_->need<DisplayObject>("left_btn"); }
    DisplayObject* rightButton() const { return background_->need<DisplayObject>("right_btn"); }
    DisplayObject* selectButton() const { return background_->need<DisplayObject>("select_btn"); }

protected:
    void onMade() override;

private:
    struct Node {
        Ref<Container> view;
        Ref<Clip> frame;
        Ref<coe::UILoader> icon;
    };
    struct Tree {
        Ref<Sprite> picture;
        std::vector<Node> nodes;
    };
    const Tree& draw(int id);
    Node makeNode(const SkillNode& node);
    void highlight(int index);
    int selected() const;
    void removeMarks();

    Ref<Container> background_;
    Ref<Sprite> plane_;
    Ref<coe::ScrollPane> pane_;
    Ref<DisplayObject> marks_[2];
    std::map<int, Tree> trees_;  // each drawn once
    int shown_ = 0;
    Delegate<void()> onTap_;
};

}  // namespace ui
