/*
 * Fills one row of the ring quest list from a quest record and passes taps on its two buttons to a
 * callback. The callback is fetched from the owning list once, in build, so it has to be stored
 * there under ACT before rows are built.
 */
#include "ui/paohuan/PaoHuanItem.h"

#include <algorithm>

#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "ui/panels.h"
#include "ui/quests.h"

namespace ui {

using core::Texts;

namespace {

constexpr uint32_t colors[] = {0xFFFFFF, 0x00FF00, 0x0000FF, 0x400080, 0xFF9900};  // by stars

// Around blue and purple, which are as dark as the row.
constexpr Glow light{.color = 0xE8FFF6, .blurX = 3, .blurY = 3, .strength = 3};

// Of what a quest wants several of, the first counts.
Value firstOf(const Value& numbers) {
    const Record* all = numbers.record();
    return all && all->size() > 0 ? all->begin()->value : Value();
}

std::string progressOf(const Value& quest) {
    // A wanted npcs entry goes before items, and a quest with neither gets no progress text.
    if (const Value wanted = firstOf(quest["npcs"]); !wanted.isNothing())
        return "(" + outOf(quest["knpcs"], wanted) + ")";
    if (const Value wanted = firstOf(quest["items"]); !wanted.isNothing())
        return "(" + outOf(firstOf(quest["o_items"]), wanted) + ")";
    return "";
}

}  // namespace

void PaoHuanItem::build(coe::ListView& owner) {
    text_ = placeQuestText(*panel_, "txtDesc");
    const Act act = owner.getUserData<Act>(ACT).value_or(Act());
    const auto button = [&](const char* name, const std::function<std::string()>& label) {
        // The quest id is read at the tap, not in build, so it belongs to the quest the row holds
        // then.
        onTap(*panel_, name, {this, name, [this, act, label](Event&) {
                                  if (act) act(data()["id"].str(), label());
                              }});
    };
    button("btnGetdata", [this] { return data()["text"].str(); });
    button("btnOver", [] { return OVER; });
}

void PaoHuanItem::show(const Value& quest) {
    // The clamp keeps colors[star - 1] within the array: 0 is shown as 1 star, 7 as 5.
    const int star = std::clamp(quest["star"].integer(), 1, 5);
    fill(*panel_, {{"txtName", Texts::g["pao_huan_text1"][quest["tp"].integer() - 1]},
                   {"txtExp", quest["exp"]},
                   {"txtYin", quest["mny"]},
                   {"txtXianQi", quest["xq"]},
                   {"txtTitle", quest["text"]}});
    auto* name = panel_->need<TextField>("txtName");
    name->setFormat({.color = colors[star - 1]});
    // The empty list takes away the glow that an earlier quest left on this row.
    name->setFilters(star == 3 || star == 4 ? Filters{light} : Filters{});
    text_->setHtmlText(game::UtilsStr::markupOf(quest["na"].str()) + progressOf(quest));
    text_->scrollTop();
    panel_->need<Clip>("xing")->gotoAndStop(star);
    // The text is one of two labels that PaoHuanUI::onBoard sets; pao_huan_text5 is the one for a
    // quest whose flag is set.
    panel_->need<DisplayObject>("btnOver")->setVisible(quest["text"].view() == Texts::text("pao_huan_text5"));
}

}  // namespace ui
