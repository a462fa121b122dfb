/*
 * Draws a tree of skills in a scroll pane, with the player's own in colour and one selected.
 * setFac() chooses the tree and greys it, after which getColor() must run to give the player's
 * skills their colour. Each tree is built once by draw() and kept in trees_, with its nodes in the
 * same order as in skillTree(), so that one index serves for both. Kept trees hold on to their
 * colours and frames, and the marks are shared by all trees, so a change of tree resets them.
 */
#include "ui/skill/SkillTree.h"

#include <set>

#include "coe/CoeConfig.h"
#include "coe/UILoader.h"
#include "core/EventConfig.h"
#include "core/Texts.h"
#include "stage/text/TextField.h"
#include "ui/panels.h"

namespace ui {

using coe::CoeConfig;

namespace {

constexpr int normal = 1, selectedFrame = 2;
constexpr int withoutSect = 21;  // and above

struct Gaps {
    double columns, rows, right, left, trunk, start;
};
const Gaps& gaps() {
    static const std::map<std::string, Gaps> known = {{coe::SCREEN_1280x720, {110, 130, 69, -14, 70, 115}},
                                                      {coe::SCREEN_960x540, {80, 90, 26, -30, 33, 117}},
                                                      {coe::SCREEN_800x480, {69, 75, 21, -20, 23, 99}},
                                                      {coe::SCREEN_480x320, {45, 50, 35, 6, 30, 26}}};
    static const Gaps others = {80, 90, 26, -30, 33, 116};
    auto found = known.find(CoeConfig::RES_SUFFIX);
    return found == known.end() ? others : found->second;
}

Point placeOf(const SkillNode& node) {
    const Gaps& gap = gaps();
    // At 960x540, column 2 stands at (2 - 1) * 80 + 117 + 26 = 223 and column -1 at 0 * 80 + 117 -
    // 30 = 87.
    const double x = node.column == 0  ? gap.start
                     : node.column > 0 ? (node.column - 1) * gap.columns + gap.start + gap.right
                                       : (node.column + 1) * gap.columns + gap.start + gap.left;
    // The trunk's first gap has its own size: at 960x540, row 3 lies at 2 * 90 + 33 = 213 on the
    // trunk and at 3 * 90 = 270 beside it.
    const double y = node.row == 0 ? 0 : node.column == 0 ? (node.row - 1) * gap.rows + gap.trunk : node.row * gap.rows;
    return {x, y};
}

const char* symbolOf(const SkillNode& node) {
    if (node.column == 0) return node.row == 0 ? "技能树元素1" : "技能树元素2";
    return node.column > 0 ? "技能树元素3" : "技能树元素4";
}

}  // namespace

void SkillTree::onMade() {
    background_ = core::SwfLib::createObject<Container>("技能树底图", "skillsui");
    add(background_);
    auto* area = background_->need<DisplayObject>("mcBg");
    plane_ = make<Sprite>();
    pane_ = make<coe::ScrollPane>(plane_);
    pane_->setStep(10);
    pane_->setPosition(area->x() + 2, area->y() + 2);
    pane_->setWidth(area->width() - 4);
    pane_->setHeight(area->height() - 10);
    background_->add(pane_);
    for (Ref<DisplayObject>& mark : marks_) {
        mark = core::SwfLib::createObject("爆炸效果", "skillsui");
        // The marks lie over the icons, and a tap has to reach the skill below.
        mark->setTakesPointer(false);
    }
}

void SkillTree::setFac(int tree, const Delegate<void()>& onTap) {
    onTap_ = onTap;
    shown_ = tree;
    // The faction trees from 21 on have skills, but no name to show and no scheme to choose.
    const bool isSect = tree < withoutSect && !skillTree(tree).empty();
    selectButton()->setVisible(isSect);
    background_->need<TextField>("fmy")->setText(isSect ? core::Texts::g["family_names"][tree].str() : "");
    plane_->removeAll();
    const Tree& drawn = draw(tree);
    plane_->add(drawn.picture);
    removeMarks();
    // A kept tree still has the colours of its last showing.
    for (const Node& node : drawn.nodes) node.icon->setFilters({CoeConfig::GRAY_FILTER});
    // The empty tree has no node for index 0.
    if (!drawn.nodes.empty()) highlight(selected());
    pane_->refresh();
}

const SkillTree::Tree& SkillTree::draw(int id) {
    auto found = trees_.find(id);
    if (found != trees_.end()) return found->second;
    Tree tree{make<Sprite>(), {}};
    const SkillNodes& nodes = skillTree(id);
    for (size_t i = 0; i < nodes.size(); ++i) {
        Node node = makeNode(nodes[i]);
        // onTap_ is read at the tap, so a kept tree calls the newest callback.
        const auto tapped = [this, i](Event&) {
            iSelected = static_cast<int>(i);
            highlight(iSelected);
            onTap_();
        };
        node.frame->listen(core::EventConfig::CLICK, {node.frame.get(), "select", tapped});
        tree.picture->add(node.view);
        tree.nodes.push_back(std::move(node));
    }
    // References into a std::map stay valid when other trees are added, so callers can hold this
    // one.
    return trees_.emplace(id, std::move(tree)).first->second;
}

SkillTree::Node SkillTree::makeNode(const SkillNode& node) {
    Node made;
    made.view = core::SwfLib::createObject<Container>(symbolOf(node), "skillsui");
    made.view->setPosition(placeOf(node).x, placeOf(node).y);
    made.frame = made.view->need<Clip>("iconBg");
    made.icon = make<coe::UILoader>();
    made.icon->setTakesPointer(false);
    made.icon->setScaleContent(true);
    place(*made.view, "img", made.icon);
    made.icon->setIconSrc(node.skill);
    return made;
}

void SkillTree::highlight(int index) {
    setNoSelected();
    // The shown tree must be drawn by now, or [] would add an empty one.
    trees_[shown_].nodes[index].frame->gotoAndStop(selectedFrame);
}

void SkillTree::setNoSelected() {
    for (auto& [id, tree] : trees_)
        for (const Node& node : tree.nodes) node.frame->gotoAndStop(normal);
}

int SkillTree::selected() const {
    // A place of 12 counts as 0 in a tree of 4 skills, but iSelected itself stays 12 and applies
    // again in a larger tree.
    return iSelected >= 0 && iSelected < static_cast<int>(skillTree(shown_).size()) ? iSelected : 0;
}

std::string SkillTree::selectedSkill() const {
    const SkillNodes& nodes = skillTree(shown_);
    return nodes.empty() ? "" : nodes[selected()].skill;
}

bool SkillTree::selectedIsMarked() const {
    const SkillNodes& nodes = skillTree(shown_);
    return !nodes.empty() && nodes[selected()].marked;
}

void SkillTree::removeMarks() {
    for (const Ref<DisplayObject>& mark : marks_) mark->removeFromParent();
}

std::vector<std::string> SkillTree::getColor(const Value& skills) {
    std::set<std::string, std::less<>> had;
    if (const List* list = skills.list())
        for (const Value& skill : *list) had.insert(skill.record() ? skill["id"].str() : skill.str());
    removeMarks();
    std::vector<std::string> lit;
    const SkillNodes& nodes = skillTree(shown_);
    const Tree& tree = draw(shown_);
    size_t marks = 0;
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (!had.contains(nodes[i].skill)) continue;
        lit.push_back(nodes[i].skill);
        const Ref<coe::UILoader>& icon = tree.nodes[i].icon;
        icon->setFilters({});
        // Marked skills beyond the number of marks get their colour only.
        if (!nodes[i].marked || marks == std::size(marks_)) continue;
        // Measured in plane_, since the mark is added there and not to the node.
        const Rect place = icon->boundsIn(plane_.get());
        marks_[marks]->setPosition(place.x + place.width / 2, place.y + place.height / 2);
        plane_->add(marks_[marks++]);
    }
    return lit;
}

}  // namespace ui
