/*
 * Fills the detail panel of one skill with its description, damage or cost, trick and properties.
 * refresh() reads the skill's record and its definition, and findTrick() picks the trick that
 * showTrick() and showProperties() display. The order matters: the texts come first, because the
 * properties are placed by their heights, and showTrick() writes values that showProperties()
 * reads.
 */
#include "ui/skill/SkillDetailUI.h"

#include "coe/CoeConfig.h"
#include "core/CsKeys.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::Texts;
using game::UtilsStr;

namespace {

// The separator is added only once there is text before it, so a single part stays as it is and no
// parts give an empty string.
std::string joined(const std::vector<std::string>& parts, const char* between) {
    std::string all;
    for (const std::string& part : parts) all += (all.empty() ? "" : between) + part;
    return all;
}

// An attribute by its key.
std::string attributeName(const std::string& key) {
    // Looks in attr_names first, then for a general text of that key, and falls back to the key
    // itself.
    const Value& name = Texts::g["attr_names"][key];
    return name.isNothing() ? Texts::g[key].str(key) : name.str();
}

}  // namespace

// The mark is stored before the base class opens the skill, so that a refresh finds the new value
// for niuBi.
void SkillDetailUI::open(const Value& skill, const std::string& pet, bool marked) {
    marked_ = marked;
    SkillDetails::open(skill, pet);
}

void SkillDetailUI::setLingFuid(const Value& talisman) {
    changeTalisman(CsKeys::QCMD_SIGN_OFF, id(), talisman["rid"].str());
}

void SkillDetailUI::build() {
    SkillDetails::build();
    onTap(*panel_, "btnLearn",
          {this, "learn", [this](Event&) { improve(CsKeys::QCMD_LEARN_SKILL, "0", pet_.empty() ? "0" : "1"); }});
    trick_ = make<TrickListItem>();
    // The placeholder in the art only gives the position and is then replaced by the trick.
    auto* place = panel_->need<DisplayObject>("mcZhaoshiPlaceHolder");
    trick_->setPosition(place->x(), place->y());
    panel_->replace(place, trick_);
    properties_ = make<TextField>();
    properties_->setDefaultFormat({.font = coe::CoeConfig::DEFAULT_FONT,
                                   .size = coe::CoeConfig::SMALL_FONT_SIZE,
                                   .color = 0xFFFFFF,
                                   .leading = 5});
    properties_->setMultiline(true);
    properties_->setFitsText(true);
    properties_->setTakesPointer(false);
    panel_->add(properties_);
}

void SkillDetailUI::refresh() {
    const Ref<Record> definition = Defs::getDef("skill", id());
    const bool learnt = skill().integer("lvl") != 0;
    std::vector<std::string> damage, bonus, cost;
    // hurt is shown on top of 100, so 20 reads as 120, while hurt_p is shown as it stands.
    if (const Value& hurt = skill().get("hurt"); hurt.num() > 0)
        damage.push_back(Texts::text("tips_text28", std::to_string(100 + hurt.integer64())));
    if (const Value& hurt = skill().get("hurt_p"); hurt.num() > 0)
        damage.push_back(Texts::text("tips_text28_1", std::to_string(hurt.integer64())));
    if (skill().num("lhurt") > 0) bonus.push_back(Texts::text("tips_text28_2", skill().str("lhurt")));
    if (skill().num("lhurt_p") > 0) bonus.push_back(Texts::text("tips_text28_3", skill().str("lhurt_p")));
    if (!learnt) {
        // mod and mp are shown as one sum: 5 and 10 give 15. If cost gets a part, it takes the
        // place of the damage in txtDesc; for a learnt skill it stays empty.
        if (const double more = definition->num("mod") + definition->num("mp"); more != 0)
            cost.push_back(Texts::text("tips_text28_2", more));
        if (const double more = definition->num("hurt_add"); more != 0)
            cost.push_back(Texts::text("tips_text28_3", more));
    }
    const std::string about = definition->str("dsc");
    fill(*panel_, {{"txtDesc", (about.empty() ? "" : about + " ") + joined(cost.empty() ? damage : cost, ",")},
                   {"txtDesc2", joined(bonus, "\n")}});
    panel_->need<DisplayObject>("btnLearn")->setVisible(!learnt);
    for (const char* button : {"btnUpgrade", "btnUpgradeAll"}) panel_->need<DisplayObject>(button)->setVisible(learnt);
    panel_->need<DisplayObject>("niuBi")->setVisible(marked_);

    Record* trick = findTrick();
    showTrick(trick);
    const List* tricks = definition->list("tricks");
    // Without a fitting trick the last one in the definition supplies the properties; with no
    // tricks, null leaves them empty.
    showProperties(trick ? trick : tricks && tricks->size() > 0 ? tricks->get(tricks->size() - 1).record() : nullptr);
    SkillDetails::refresh();
}

// Returns the first trick with spec whose use_fct is 0 or the player's own faction, and null if
// there is none. On the way attacks_ is set anew from the tricks looked at.
Record* SkillDetailUI::findTrick() {
    attacks_ = false;
    const Ref<Record> definition = Defs::getDef("skill", id());
    const List* tricks = definition->list("tricks");
    if (!tricks) return nullptr;
    for (const Value& trick : *tricks) {
        attacks_ |= trick["attack"].truthy();
        const int faction = trick["use_fct"].integer();
        if (trick["spec"].truthy() && (faction == 0 || faction == mv::Player::inst().faction())) return trick.record();
    }
    return nullptr;
}

// Shows either the trick or, for null, the info block with the skill's name and a level such as
// 3/10; level 0 leaves the level blank.
void SkillDetailUI::showTrick(Record* trick) {
    const int level = skill().integer("lvl");
    trick_->setVisible(trick);
    auto* info = panel_->need<Container>("info");
    info->setVisible(!trick);
    if (!trick)
        return fill(*info, {{"txtName", Defs::getString("skill", id(), "name")},
                            {"txtLvl", level ? std::to_string(level) + "/" + skill().str("mlvl", "0") : ""}});
    // These values go into the record that findTrick() returned, not into a copy, so
    // showProperties() finds lf_ct there afterwards.
    trick->set("lvl", level);
    trick->set("mlvl", skill().integer("mlvl"));
    trick->set("lf_ct", skill().num("lf_ct"));
    trick_->setData(trick);
    // With a use_lvl of 5 the trick is disabled at level 4 and enabled from 5 on.
    trick_->setEnabled(trick->integer("use_lvl") <= level);
}

void SkillDetailUI::showProperties(const Record* trick) {
    std::string lines;
    // The value is encoded because the lines are set as markup, where an ampersand or angle
    // bracket in a name would otherwise be read as part of it.
    const auto add = [&](const char* label, const std::string& value) {
        lines += UtilsStr::colored(Texts::text(label), "#FF9900") + " " + UtilsStr::encodeHTML(value) + "<br/>";
    };
    if (trick) {
        if (trick->has("dep_attr")) add("tips_text31", attributeName(trick->str("dep_attr")));
        if (trick->has("dep_item")) add("tips_text32", Defs::getString("item", trick->str("dep_item"), "name"));
        if (trick->has("hurt_attr")) add("tips_text33", attributeName(trick->str("hurt_attr")));
        if (trick->has("hurt_radii")) add("tips_text34", trick->str("hurt_radii"));
        if (trick->has("hurt_angle")) add("tips_text35", trick->str("hurt_angle"));
        if (trick->num("ready_time") != 0) add("tips_text36", trick->str("ready_time"));
        if (trick->num("cool_time") != 0) {
            // A cool_time of 10 with an lf_ct of 2 reads 10(-2).
            const std::string less = trick->num("lf_ct") != 0 ? "(-" + trick->str("lf_ct") + ")" : "";
            add("tips_text37", trick->str("cool_time") + less);
        }
        if (trick->num("range") != 0) add("tips_text38", trick->str("range"));
    }
    properties_->setMarkup(lines);
    // Below each other, as far as there is something to say.
    constexpr double gap = 8;
    const auto* about = panel_->need<TextField>("txtDesc");
    auto* bonus = panel_->need<TextField>("txtDesc2");
    // A description at 50 that is 30 high puts the bonus at 88. If that is 20 high the properties
    // start at 116, and if it is empty they start at 88 themselves.
    double y = about->y() + about->textHeight() + gap;
    bonus->setPosition(about->x(), y);
    if (!bonus->text().empty()) y += bonus->textHeight() + gap;
    properties_->setPosition(about->x(), y);
}

}  // namespace ui
