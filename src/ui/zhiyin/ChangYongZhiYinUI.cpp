/*
 * Builds a window with two levels of tabs: sides_ chooses the side, and bars_ holds the strip of
 * tabs for each, indexed by Side. refresh passes through both levels to the page that is open. A
 * call to open may come before build, and its choice then waits in wanted_. Pages come back to the
 * window with the stamina and with commands to follow.
 */
#include "ui/zhiyin/ChangYongZhiYinUI.h"

#include "core/ports/GamePort.h"
#include "ui/zhiyin/BossPanel.h"
#include "ui/zhiyin/DuiHuanPanel.h"
#include "ui/zhiyin/HuoDongPanel.h"
#include "ui/zhiyin/PrizePanel.h"
#include "ui/zhiyin/SevenDayPanel.h"
#include "ui/zhiyin/VipPanel.h"

namespace ui {

void ChangYongZhiYinUI::build() {
    const coe::NarrowScreenArt narrow;
    PanelScreen::build();
    panel_->need<DisplayObject>("txtTiLi")->setVisible(false);  // until the stamina is known
    // These pages stand under two tabs each. huoDongSelection, vipSelection and priceSelection
    // tell the tabs apart by index, so the order below matters: normal is 1, tabVIPDesc is 1 and
    // tabLogin is 3.
    const auto usual = make<HuoDongPanel>();
    const auto privileges = make<VipPanel>();
    const auto prizes = make<PrizePanel>();
    const Ref<Sprite> today = addSide(activities, "Mobile指引Tab",
                                      {{"today", usual},
                                       {"normal", usual},
                                       {"boss", make<BossPanel>(BossPanel::bosses)},
                                       {"fuben", make<BossPanel>(BossPanel::dungeons)},
                                       {"shuaxin", make<BossPanel>(BossPanel::refreshes)},
                                       {"duihuan", make<DuiHuanPanel>()},
                                       {"qiday", make<SevenDayPanel>()}});
    const Ref<Sprite> forVips =
        addSide(vip, "MobileVIPTab",
                {{"tabVIPClass", privileges}, {"tabVIPDesc", privileges}, {"tabCharge", prizes}, {"tabLogin", prizes}});
    // The sides must stand in the order of Side, because refresh uses the selected index of sides_
    // to pick the strip from bars_.
    sides_ = makeTabs(*panel_, {{"tabHuoDong", today.get()}, {"tabVIP", forVips.get()}},
                      {this, &ChangYongZhiYinUI::refresh});
    // Comes last, since select needs sides_ and both strips.
    select(wanted_.first, wanted_.second);
}

Ref<Sprite> ChangYongZhiYinUI::addSide(Side side, const char* bar,
                                       const std::vector<std::pair<const char*, Ref<Page>>>& pages) {
    auto view = make<Sprite>();
    contentPane()->add(view);
    // mcbg and mcTabs in the panel's art mark where the pages and their strip belong.
    const auto* place = panel_->need<DisplayObject>("mcbg");
    std::vector<NamedTab> tabs;
    for (const auto& [tab, page] : pages) {
        page->setPosition(place->x(), place->y());
        view->add(page);
        tabs.emplace_back(tab, page.get());
    }
    auto strip = art().createObject<Sprite>(bar);
    const auto* above = panel_->need<DisplayObject>("mcTabs");
    strip->setPosition(above->x(), above->y());
    view->add(strip);
    bars_[side] = makeTabs(*strip, tabs, {this, &ChangYongZhiYinUI::refresh});
    return view;
}

void ChangYongZhiYinUI::refresh() { refreshPage(dynamic_cast<Page*>(bars_[sides_->selectedIndex()]->activeContent())); }

void ChangYongZhiYinUI::open(Side side, int tab) {
    show();
    // There are no tabs to select yet, so the choice is left to build; a later call before then
    // replaces it.
    if (!built()) {
        wanted_ = {side, tab};
        return;
    }
    // The tab is already in front, so no further request is made from here.
    if (sides_->selectedIndex() == side && selected(side) == tab) return;
    select(side, tab);
    refresh();
}

void ChangYongZhiYinUI::select(Side side, int tab) {
    sides_->setSelectedIndex(side);
    bars_[side]->setSelectedIndex(tab);
}

void ChangYongZhiYinUI::updateTiLi(const Value& stamina) {
    fill(*panel_, {{"tiLi", stamina.integer()}});
    panel_->need<DisplayObject>("txtTiLi")->setVisible(true);
}

void ChangYongZhiYinUI::follow(const std::string& command) {
    // A command such as "move 12 7" hides the window before it is carried out; one that begins
    // with "open " leaves it standing.
    if (!command.starts_with("open ")) hide();
    core::GamePort::inst().handleCommand(command);
}

}  // namespace ui
