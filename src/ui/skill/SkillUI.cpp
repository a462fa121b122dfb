/*
 * Shows the player's skills on three tabs, a tree and two lists, and opens the details of the
 * selected one beside them. Which skills are coloured or listed follows from skills_, the last
 * answer to the request that refresh() and renew() send. onSkills() stores it, showTree() greys
 * the tree, and fillTab() then picks the skills of the tab and colours or lists them. An
 * improvement arrives through notifySkillChange(), which works on skills_ and redraws without a
 * new request.
 */
#include "ui/skill/SkillUI.h"

#include <algorithm>
#include <utility>

#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/EventConfig.h"
#include "mv/Player.h"
#include "ui/panels.h"
#include "ui/skill/SkillChange.h"
#include "ui/skill/SkillDetailUI.h"
#include "ui/skill/SkillDetailUI2.h"
#include "ui/skill/SkillListItem.h"

namespace ui {

using coe::ItemEvent;
using core::CsKeys;
using core::Defs;

namespace {

// The types of definitions, by tab.
constexpr int fighting = 1, assisting = 2, burst = 4, typeOfTab[] = {fighting, assisting, burst};

int typeOf(const Value& skill) { return Defs::getInt("skill", skill["id"].str(), "type"); }

}  // namespace

void SkillUI::openToSkill(const std::string&) {}

void SkillUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_MY_SKILLS, CsKeys::QCMD_MY_SKILLS, {this, &SkillUI::onSkills}, true);
}

void SkillUI::build() {
    panel_ = art().createObject<Container>("mobile技能面板");
    contentPane()->add(panel_);
    Ref<Container> strip = art().createObject<Container>("mobile人物技能tabs");
    contentPane()->add(strip);
    tabs_ = makeTabs(*strip, {"tabFighting", "tabAssistent", "tabBaoFa"}, {this, &SkillUI::showTab});

    tree_ = make<SkillTree>();
    auto* room = panel_->need<DisplayObject>("mcTree");
    tree_->setPosition(room->x(), room->y());
    panel_->add(tree_);
    tree_->leftButton()->listen(core::EventConfig::CLICK, {this, "left", [this](Event&) { changeSect(-1); }});
    tree_->rightButton()->listen(core::EventConfig::CLICK, {this, "right", [this](Event&) { changeSect(1); }});
    tree_->selectButton()->listen(core::EventConfig::CLICK, {this, &SkillUI::chooseScheme});

    list_ = placeList<SkillListItem>(*panel_, "mcList");
    list_->listen(ItemEvent::CLICK, {this, &SkillUI::showDetails});
}

void SkillUI::refresh() {
    // Only this request lets its answer open the details; after renew(), open ones are just
    // brought up to date.
    opensDetails_ = true;
    renew();
}

void SkillUI::renew() { ask(CsKeys::QCMD_MY_SKILLS, {}, 0, ""); }

void SkillUI::onHide() {
    for (coe::Window* details : std::initializer_list<coe::Window*>{&SkillDetailUI::inst(), &SkillDetailUI2::inst()})
        if (details->isShowing()) details->hide(RIGHT);
}

void SkillUI::onSkills(const Value& list) {
    skills_ = list;
    fill(*panel_, {{"txtXianQi", list["xq"].str("0")}});
    // Comes before the tab is filled, since setFac() turns the tree grey and would undo the
    // colours.
    showTree();
    if (std::exchange(opensDetails_, false)) return showTab();
    fillTab();
    SkillDetails::showNewer(skills_["sks"]);
}

// The first is the one whose scheme is in use. Without a sect it is the tree of the faction.
int SkillUI::sect() const {
    const List* sects = skills_["fmys"].list();
    // Faction 1 has the tree 21, faction 2 the tree 22.
    if (!sects || sects->size() == 0) return mv::Player::inst().faction() + 20;
    // A sect_ that is not in the list, such as the 0 at the start, gives way to the first.
    const bool known = std::ranges::any_of(*sects, [&](const Value& one) { return one.integer() == sect_; });
    return known ? sect_ : sects->get(0).integer();
}

void SkillUI::showTree() { tree_->setFac(sect(), {this, &SkillUI::showDetails}); }

void SkillUI::showTab() {
    if (!skills_.record()) return;
    fillTab();
    // The tree has skills to show even when none is learnt, but an empty list has nothing to
    // select.
    if (tabs_->selectedIndex() != 0 && shown_->size() == 0) return onHide();
    showDetails();
}

void SkillUI::fillTab() {
    const int tab = tabs_->selectedIndex();
    list_->setVisible(tab != 0);
    tree_->setVisible(tab == 0);
    shown_ = make<List>();
    if (const List* skills = skills_["sks"].list())
        for (const Value& skill : *skills)
            if (typeOf(skill) == typeOfTab[tab]) shown_->add(skill);
    if (tab == 0)
        tree_->getColor(shown_);
    else
        fillRows(*list_, shown_);
}

Value SkillUI::skillOfType(const std::string& id) const {
    for (const Value& skill : *shown_)
        if (skill["id"].view() == id) return skill;
    return {};
}

void SkillUI::showDetails() {
    if (!isShowing() || !skills_.record()) return;
    Value skill;
    bool marked = false;
    if (tabs_->selectedIndex() == 0) {
        const std::string id = tree_->selectedSkill();
        if (id.empty()) return onHide();
        marked = tree_->selectedIsMarked();
        skill = skillOfType(id);
        // The id alone is enough for the details, which show a missing level as 0.
        if (!skill.record()) skill = makeRecord({{"id", id}});  // not learnt
    } else {
        skill = shown_->get(static_cast<size_t>(list_->selectedIndex()));
        if (!skill.record()) return;
    }
    const int type = typeOf(skill);
    const List* tricks = Defs::getDef("skill", skill["id"].str())->list("tricks");
    // An assisting skill goes to the other window even if it has tricks, as does a fighting one
    // without them.
    if ((type == fighting || type == burst) && tricks && tricks->size() > 0)
        SkillDetailUI::inst().open(skill, {}, marked);
    else
        SkillDetailUI2::inst().open(skill);
}

void SkillUI::changeSect(int by) {
    const List* sects = skills_["fmys"].list();
    if (!sects || sects->size() < 2) return;
    const int count = static_cast<int>(sects->size());
    const auto shown = std::ranges::find(*sects, sect(), [](const Value& one) { return one.integer(); });
    // Goes round at both ends: with 3 sects, one step back from the first is (0 - 1 + 3) % 3 = 2,
    // the last. Adding count keeps the number from falling below 0.
    sect_ = sects->get(static_cast<size_t>(shown - sects->begin() + by + count) % count).integer();
    showTree();
    showTab();
}

void SkillUI::chooseScheme() { ask(CsKeys::QCMD_SELECT_ENABLE_SCHEME, {}, std::to_string(sect())); }

void SkillUI::notifySkillChange(const Value& result) {
    // There is no panel_ to fill until the window is built.
    if (!built() || !result.record()) return;
    fill(*panel_, {{"txtXianQi", result["xq"].integer()}});
    if (!applySkillChange(skills_["sks"], result)) return;
    // The tree is not reset here, so it keeps its selection, and getColor() adds the colour of a
    // skill just learnt.
    fillTab();
    SkillDetails::showNewer(skills_["sks"]);
}

}  // namespace ui
