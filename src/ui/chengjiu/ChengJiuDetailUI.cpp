/*
 * Shows the totals gained from achievements and lets the player choose which earned title to
 * carry. The achievements screen passes the server's answer to getData, which keeps it, and
 * refresh rebuilds the title list and the texts from what was kept. The button sends the chosen
 * title's achievement to the server.
 */
#include "ui/chengjiu/ChengJiuDetailUI.h"

#include "coe/ComboBox.h"
#include "core/CsKeys.h"
#include "core/Texts.h"
#include "mv/Player.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;

ChengJiuDetailUI::ChengJiuDetailUI() : Screen("cheng_jiu", true, STYLE_RIGHT) {}
ChengJiuDetailUI::~ChengJiuDetailUI() = default;

void ChengJiuDetailUI::onMade() {
    Screen::onMade();
    setDefaultXY(1);
}

void ChengJiuDetailUI::build() {
    constexpr int rows = 6;
    panel_ = art().createObject<Container>("右面板");
    contentPane()->add(panel_);
    choice_ = make<coe::ComboBox>();
    choice_->setMaximumRowCount(rows);
    if (panel_->find<DisplayObject>("mcPlaceHolder"))
        place(*panel_, "mcPlaceHolder", choice_);
    else
        panel_->add(choice_);
    onTap(*panel_, "cj_btn", {this, &ChengJiuDetailUI::useTitle});
}

void ChengJiuDetailUI::getData(const Value& achievements, bool opens) {
    achievements_ = achievements;
    // A hidden window is only shown; update is for one that already stands there or must not be
    // opened.
    if (opens && !isShowing()) return show(RIGHT);
    if (opens) show();
    update();
}

void ChengJiuDetailUI::refresh() {
    titles_ = titlesIn(achievements_["cjs"]);
    std::vector<Value> names;
    // The box gets the titles in the order of titles_, so that useTitle can use its index there.
    for (const OwnedTitle& one : titles_) names.emplace_back(one.title);
    choice_->setItems(std::move(names));
    const std::string title = mv::Player::inst().data()->str("title");
    fill(*panel_, {{"num_txt", titles_.size()},
                   {"cj_title_cur", title.empty() ? core::Texts::text("none") : title},
                   {"hp_txt", outOf(achievements_["hp"], achievements_["t_hp"])},
                   {"lj_txt", outOf(achievements_["lj"], achievements_["t_lj"])}});
}

void ChengJiuDetailUI::useTitle() {
    const auto chosen = static_cast<size_t>(choice_->selectedIndex());
    // A negative index becomes a huge size_t, so this one check covers it and an empty list.
    if (chosen >= titles_.size()) return;
    const OwnedTitle& title = titles_[chosen];
    // The name is copied, since titles_ may be rebuilt before the answer comes.
    const auto used = [name = title.title](const Value& result) {
        if (result["code"].integer() != 0) return;
        // The server says so, too, but often after the answer that fills this window.
        mv::Player::inst().data()->set("title", name);
    };
    ask(CsKeys::QCMD_CJ_USE_TITLE, {this, "used", used}, title.achievement);
}

}  // namespace ui
