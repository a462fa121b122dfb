#include "ui/character/ArenaPage.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "coe/GridView.h"
#include "core/Texts.h"
#include "ui/panels.h"

namespace ui {

using core::Texts;

namespace {

struct Tier {
    const char *tab, *board;
};
constexpr Tier tiers[] = {{"tabTong", "qt"}, {"tabYin", "by"}, {"tabJin", "hj"}, {"tabZuan", "zs"}};
constexpr int mostPages = 26;  // the first place of a page travels in a byte

}  // namespace

ArenaPage::ArenaPage(Container& panel, const Delegate<void()>& ask) : panel_(panel), ask_(ask) {
    tiers_ = make<coe::TabController>();
    for (const Tier& tier : tiers) tiers_->add(panel.need<Clip>(tier.tab));
    tiers_->listen(coe::ItemEvent::CLICK, {this, "tier", [this](Event&) { ask_(); }});
    onTap(panel, "left_btn", {this, "back", [this](Event&) { turnTo(page_ - 1); }});
    onTap(panel, "right_btn", {this, "on", [this](Event&) { turnTo(page_ + 1); }});
    fill(panel, {{"txtNum", page_}, {"txtAll", pages_}});

    const Ref<DisplayObject> place = panel.need<DisplayObject>("mcbg");
    const double width = place->width() - (coe::CoeConfig::RES_SUFFIX == "_480x320" ? 10 : 30);
    list_ = make<coe::GridView>();
    list_->setPosition(place->x(), place->y());
    list_->setWidth(width);
    list_->addColumn("rank", Texts::text("leitai_pk_text1"), static_cast<int>(width / 8 + 20));
    list_->addColumn("name", Texts::text("leitai_pk_text2"), static_cast<int>(width / 2));
    list_->addColumn("num", Texts::text("leitai_pk_text3"), static_cast<int>(width * 3 / 8 - 20));
    list_->setHeight(place->height());
    panel.replace(place.get(), list_);
}

ArenaPage::~ArenaPage() = default;

std::string ArenaPage::board() const { return tiers[std::max(0, tiers_->selectedIndex())].board; }

void ArenaPage::turnTo(int page) {
    page_ = std::clamp(page, 1, pages_);
    fill(panel_, {{"txtNum", page_}});
    ask_();
}

void ArenaPage::showScores(const Value& scores) {
    fill(
        panel_,
        {{"txtTong", scores["sc0"]}, {"txtYin", scores["sc1"]}, {"txtJin", scores["sc2"]}, {"txtZuan", scores["sc3"]}});
}

void ArenaPage::showBoard(const Value& board) {
    const Value &rank = board["pm"], &state = board["at"];
    constexpr const char* states[] = {"lei_tai_txt1", "lei_tai_txt2", "lei_tai_txt3"};
    const int code = state.integer(-1);
    pages_ = std::clamp(board["tl"].integer() / pageSize + 1, 1, mostPages);
    fill(panel_, {{"txtAddLine", board["ul"].integer()},
                  {"txtDescLine", board["dl"].integer()},
                  {"txtRank", rank.truthy() ? rank.str() : Texts::text("lei_tai_txt5")},
                  {"txtLeiTai", Texts::text(code >= 0 && code < 3 ? states[code] : "lei_tai_txt4")},
                  {"txtAll", pages_}});
    list_->removeAllRows();
    int place = first();
    if (const List* entries = board["es"].list())
        for (const Value& entry : *entries) {
            coe::GridItem* row = list_->addRow();
            row->setText("rank", std::to_string(++place));
            row->setText("name", entry[1].str());
            row->setText("num", entry[5].str());
        }
    list_->refresh();
}

}  // namespace ui
