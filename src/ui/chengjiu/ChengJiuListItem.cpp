/*
 * Draws one achievement as a list row: icon, title, description, prizes and a mark when it is
 * reached. The icons are put in place once by build, and show fills the row for the achievement it
 * is given.
 */
#include "ui/chengjiu/ChengJiuListItem.h"

#include <algorithm>

#include "core/Texts.h"
#include "ui/chengjiu/achievements.h"
#include "ui/panels.h"

namespace ui {

using core::Texts;

namespace {

std::string labelOf(const std::string& kind) {
    if (kind == "lj") return Texts::text("chengjiu_lj") + ":";
    constexpr std::pair<const char*, const char*> labels[] = {
        {"cj_hp", "chengjiu_hp"}, {"cj_re", "chengjiu_def"}, {"cj_at", "chengjiu_gj"}, {"cj_mp", "chengjiu_mp"}};
    for (auto [name, label] : labels)
        if (kind == name) return Texts::text(label) + "+";
    // A kind without a label still shows its amount.
    return "";
}

// Lijin stands last, and what was there in its place.
std::string prizeText(const Value& achievement) {
    std::vector<Prize> prizes = prizesOf(achievement);
    std::string text = Texts::text("chengjiu_jiangli") + ":";
    for (Prize& prize : prizes) {
        // Swapping by reference reorders the list while it is read: lj, cj_hp, cj_at is printed as
        // cj_at, cj_hp, lj. The last entry is left alone, as it already stands at the end.
        if (&prize != &prizes.back() && prize.kind.starts_with("lj")) std::swap(prize, prizes.back());
        text += labelOf(prize.kind) + prize.amount + " ";
    }
    return text;
}

}  // namespace

ChengJiuListItem::~ChengJiuListItem() = default;

void ChengJiuListItem::build(coe::ListView&) {
    icons_ = make<AchievementIcons>();
    if (panel_->find<DisplayObject>("mcbg"))
        place(*panel_, "mcbg", icons_);
    else
        panel_->add(icons_);
}

void ChengJiuListItem::show(const Value& achievement) {
    icons_->show(achievement["id"].str());
    fill(*panel_, {{"txtTitle", achievement["title"]},
                   {"txtDesc", achievement["desc"]},
                   {"txtPrize", prizeText(achievement)},
                   {"txtDaCheng", achievement["reached"].truthy() ? Texts::text("du_jie_text6") : ""}});
}

}  // namespace ui
