/*
 * Shows the arena scores and one page of the ranking of a tier. Choosing a tier or turning a page
 * only calls `ask`; the owner then reads board() and first() for its request and hands the answers
 * to showScores and showBoard.
 */
#include "ui/character/ArenaPage.h"

#include <algorithm>

#include "coe/CoeConfig.h"
#include "core/Texts.h"
#include "ui/panels.h"
#include "ui/rows.h"

namespace ui {

using core::Texts;

namespace {

struct Tier {
    const char *tab, *board;
};
constexpr Tier tiers[] = {{"tabTong", "qt"}, {"tabYin", "by"}, {"tabJin", "hj"}, {"tabZuan", "zs"}};
// With ten places a page, page 26 starts at 250; page 27 would start at 260, beyond 255.
constexpr int mostPages = 26;  // the first place of a page travels in a byte

}  // namespace

ArenaPage::ArenaPage(Container& panel, const Delegate<void()>& ask) : panel_(panel) {
    std::vector<NamedTab> tabs;
    for (const Tier& tier : tiers) tabs.emplace_back(tier.tab);
    tiers_ = makeTabs(panel, tabs, {this, "tier", [ask](Event&) { ask(); }});
    pager_ = make<Pager>(panel, pageSize, ask, PagerControls{.pages = "txtAll"});

    list_ = placeTable(panel, "mcbg", {});
    list_->setWidth(list_->width() - (coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? 10 : 30));
    addColumns(*list_, {{"rank", Texts::text("leitai_pk_text1"), 0.2},
                        {"name", Texts::text("leitai_pk_text2"), 0.5},
                        {"num", Texts::text("leitai_pk_text3"), 0.3}});
}

ArenaPage::~ArenaPage() = default;

// With no tab selected the index is negative, and the first tier's board is taken.
std::string ArenaPage::board() const { return tiers[std::max(0, tiers_->selectedIndex())].board; }

void ArenaPage::showScores(const Value& scores) {
    fill(panel_, scores, {{"txtTong", "sc0"}, {"txtYin", "sc1"}, {"txtJin", "sc2"}, {"txtZuan", "sc3"}});
}

void ArenaPage::showBoard(const Value& board) {
    const Value &rank = board["pm"], &state = board["at"];
    constexpr const char* states[] = {"lei_tai_txt1", "lei_tai_txt2", "lei_tai_txt3"};
    // A missing state becomes -1 and so gets the fourth text, as does a code outside 0 to 2.
    const int code = state.integer(-1);
    pager_->setCount(board["tl"].integer(), mostPages);
    fill(panel_, {{"txtAddLine", board["ul"].integer()},
                  {"txtDescLine", board["dl"].integer()},
                  {"txtRank", rank.truthy() ? rank.str() : Texts::text("lei_tai_txt5")},
                  {"txtLeiTai", Texts::text(code >= 0 && code < 3 ? states[code] : "lei_tai_txt4")}});
    // Places count from 0 in the request but from 1 on screen: a page whose first() is 10 shows 11
    // to 20.
    int place = first();
    fillRows(*list_, board["es"], [&place](coe::GridItem& row, const Value& entry) {
        fill(row, {{"rank", ++place}, {"name", entry[1]}, {"num", entry[5]}});
    });
}

}  // namespace ui
