/*
 * Lists the achievements of the chosen kind and marks those that the player has reached. A refresh
 * or a change of tab asks the server for the player's achievements; the answer goes first to the
 * window beside this one and is then matched with the local definitions to make the rows.
 */
#include "ui/chengjiu/ChengJiuUI.h"

#include <set>

#include "core/CsKeys.h"
#include "ui/chengjiu/ChengJiuDetailUI.h"
#include "ui/chengjiu/ChengJiuListItem.h"
#include "ui/chengjiu/achievements.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

void ChengJiuUI::onMade() {
    Screen::onMade();
    setDefaultXY();
    hearAnswer(CsKeys::ACMD_CJ_INFO, CsKeys::QCMD_CJ_INFO, {this, &ChengJiuUI::onAchievements});
}

void ChengJiuUI::build() {
    const Ref<Container> panel = art().createObject<Container>("tab成就");
    contentPane()->add(panel);
    std::vector<NamedTab> tabs;
    // The tabs follow achievementKinds, so the selected index also picks the definitions in
    // onAchievements.
    for (const AchievementKind& kind : achievementKinds) tabs.emplace_back(kind.tab);
    tabs_ = makeTabs(*panel, tabs, {this, &ChengJiuUI::refresh});
    list_ = placeList<ChengJiuListItem>(*panel, "mcList");
}

void ChengJiuUI::refresh() {
    // Unlike a plain renew, this lets the next answer open the window beside.
    opensDetails_ = true;
    renew();
}

void ChengJiuUI::renew() { ask(CsKeys::QCMD_CJ_INFO, {}); }

void ChengJiuUI::claim(const std::string& achievement, int number) {
    ask(CsKeys::QCMD_CJ_GET_PRIZE, {}, achievement, number, 0, 0);
}

void ChengJiuUI::onHide() {
    if (tabs_) tabs_->setSelectedIndex(0);
    if (ChengJiuDetailUI::exists()) ChengJiuDetailUI::inst().hide(RIGHT);
}

void ChengJiuUI::onAchievements(const Value& answer) {
    // The flag is cleared as it is read, so the answer to a later renew does not open the other
    // window.
    ChengJiuDetailUI::inst().getData(answer, std::exchange(opensDetails_, false));
    std::set<std::string> reached;
    if (const List* all = answer["cjs"].list())
        for (const Value& one : *all)
            if (one["ft"].num() > 0) reached.insert(one["id"].str());

    auto rows = make<List>();
    if (const List* definitions = achievementsOf(achievementKinds[tabs_->selectedIndex()].list).list())
        for (const Value& definition : *definitions) {
            // Copied, because the definitions are shared and reached must not be written into
            // them.
            Ref<Record> row = definition.record()->copy();
            row->set("reached", reached.contains(row->str("id")));
            rows->add(row);
        }
    fillRows(*list_, rows);
}

}  // namespace ui
