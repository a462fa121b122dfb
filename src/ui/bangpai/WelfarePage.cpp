/*
 * Shows the title and its reward from clan_, and the clan's skills in a fixed number of slots.
 * refresh asks for the skills only; their answer also redraws the title part, so setClan has to
 * run before. A slot's buttons look up skills_ by the slot's index at the time of the tap, and two
 * text links send the requests about reward and title.
 */
#include "ui/bangpai/WelfarePage.h"

#include "coe/ScrollPane.h"
#include "coe/UILoader.h"
#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "tooltip/TooltipManager.h"
#include "ui/bangpai/clan.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::Defs;
using core::Texts;

namespace {

constexpr int highestTitle = 5, highestLevel = 10;

// Its own words become the link, which stands behind a text.
void makeLink(const Container& panel, const char* name, const char* event) {
    auto* field = panel.need<TextField>(name);
    field->setMarkup(game::UtilsStr::linked("<u>" + field->text() + "</u>", event));
}

// The text must be filled in before, as its width counts: x 20 and a width of 50 put the link at
// 80.
void placeBehind(const Container& panel, const char* link, const char* text) {
    constexpr double gap = 10;
    const auto* before = panel.need<TextField>(text);
    panel.need<DisplayObject>(link)->setX(before->x() + before->textWidth() + gap);
}

// A button that is off looks as before.
void label(const Container& slot, const char* button, const char* caption, bool enabled) {
    auto* control = slot.need<Clip>(button);
    fill(*control, {{"txt", Texts::text(caption)}});
    control->setTakesPointer(enabled);
}

}  // namespace

// Slots count from 0, their names in the art from 1: index 0 is s1.
Container& WelfarePage::slot(int index) const { return *panel_->need<Container>(numbered("s", index + 1)); }

void WelfarePage::onMade() {
    ClanPage::onMade();
    hearAnswer(CsKeys::ACMD_VIEW_CLAN_SKILLS, CsKeys::QCMD_VIEW_CLAN_SKILLS, {this, &WelfarePage::onSkills}, true);
    const Ref<Container> frame = core::SwfLib::createObject<Container>("福利滚动", "bang_pai");
    pane_ = make<coe::ScrollPane>(panel_);
    place(*frame, "mcbg", pane_);
    add(frame);

    makeLink(*panel_, "ling_qu", "LingQu");
    makeLink(*panel_, "up", "RankUp");
    panel_->listen(TextEvent::LINK, {this, &WelfarePage::onLink});
    for (int i = 0; i < slots; ++i) {
        icons_[i] = placeIcon(*slot(i).need<Container>("img"), "img");
        icons_[i]->setShowProgress(true);
        slot(i).setVisible(false);
        onTap(slot(i), "btn1", {this, Name(numbered("learn", i)), [this, i](Event&) { learn(i); }});
        onTap(slot(i), "btn2", {this, Name(numbered("raise", i)), [this, i](Event&) { raise(i); }});
    }
}

void WelfarePage::refresh() { ask(CsKeys::QCMD_VIEW_CLAN_SKILLS, {}, clan_["id"]); }

void WelfarePage::showTitle() {
    const int title = clan_["tl"].integer();
    // Title 0 means none: both texts say so, and the link to fetch the reward is hidden. Title 2
    // takes the texts numbered 2, and at title 5 the link for a higher one goes.
    const auto ofTitle = [&](const char* key) { return Texts::text(title ? numbered(key, title) : "none"); };
    fill(*panel_, {{"gong_xian_txt", outOf(clan_["wgx"], clan_["gx"])},
                   {"chen_hao_txt", Texts::g["bang_pai_ranks"][title]},
                   {"fu_li_txt", ofTitle("bang_pai_reward")},
                   {"buff_txt", ofTitle("bang_pai_buff")}});
    panel_->need<DisplayObject>("ling_qu")->setVisible(title != 0);
    panel_->need<DisplayObject>("up")->setVisible(title < highestTitle);
    placeBehind(*panel_, "ling_qu", "fu_li_txt");
    placeBehind(*panel_, "up", "chen_hao_txt");
}

void WelfarePage::onSkills(const Value& answer) {
    showTitle();
    skills_ = answer["ks"];
    const List* all = skills_.list();
    // A slot without a skill is hidden, and skills beyond the last slot aren't shown. If the
    // answer has no list, all is null and every slot is hidden.
    for (int i = 0; i < slots; ++i) {
        const bool there = all && i < static_cast<int>(all->size());
        slot(i).setVisible(there);
        if (there) showSkill(i, all->get(i));
    }
    pane_->refresh();
}

void WelfarePage::showSkill(int index, const Value& skill) {
    const Container& slot = this->slot(index);
    const std::string id = skill["kid"].str();
    const int level = skill["lvl"].integer(), highest = skill["mlv"].integer();
    fill(slot, {{"name_txt", Defs::getString("skill", id, "name")}, {"img.lvl_txt", outOf(level, highest)}});
    icons_[index]->setIconSrc(id);
    tooltip::TooltipManager::inst().mountSkill(slot.need<DisplayObject>("img"), Defs::getDef("skill", id));
    // highest is the limit for learning at present, and 0 means the skill isn't active yet. At
    // level 3 of 5 both buttons take taps, at 5 of 5 only the second, at 10 of 10 neither.
    const bool active = highest > 0;
    label(slot, "btn1", level ? "bang_pai_skill2" : "bang_pai_skill3", active && level < highest);
    label(slot, "btn2", active ? "bang_pai_skill4" : "bang_pai_skill1", highest < highestLevel);
    slot.need<DisplayObject>("btn2")->setVisible(getPost(clan_, mv::Player::inst().id()) == CLAN_CHIEF);
}

void WelfarePage::onLink(TextEvent& event) {
    event.stop();
    // onMade makes just two links, so what isn't LingQu is RankUp.
    ask(event.text == "LingQu" ? CsKeys::QCMD_FETCH_CLAN_DAILY_FULI : CsKeys::QCMD_TISHENG_CLAN_TITLE, {});
}

void WelfarePage::learn(int slot) {
    constexpr int learns = 1, improves = 2;
    const Value skill = skills_[slot];
    // A skill at level 0 is learned, which sends 1; from level 1 on it is improved, which sends 2.
    askUncovered(CsKeys::QCMD_LEARN_CLAN_SKILL, {}, skill["lvl"].integer() ? improves : learns, skill["kid"]);
}

void WelfarePage::raise(int slot) {
    const Value skill = skills_[slot];
    // A limit of 0 has to be activated first; one of 5, say, is raised.
    const int request = skill["mlv"].integer() ? CsKeys::QCMD_UPGRADE_CLAN_SKILL_MLVL : CsKeys::QCMD_ACTIVE_CLAN_SKILL;
    askUncovered(request, {}, skill["kid"]);
}

}  // namespace ui
