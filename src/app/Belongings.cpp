/*
 * Gathers signs that the player's goods may have changed and turns each into a call of
 * onBelongingsChanged on every open ui::Screen. Answers and role states pass through onAnswered
 * and onState, which drop what changes nothing, while the item messages go straight to onChanged.
 */
#include "app/Belongings.h"

#include <string>
#include <utility>

#include "coe/WindowManager.h"
#include "core/Deal.h"
#include "ui/Screen.h"

namespace app {

using core::CsKeys;

void Belongings::onMade() {
    for (const core::Deal& deal : core::Deal::all()) follow(deal.request, {this, &Belongings::onAnswered});
    for (int message : {CsKeys::ACMD_USE_ITEM, CsKeys::ACMD_OBTAIN_ITEM, CsKeys::ACMD_CJ_NOTIFY})
        hear(message, {this, &Belongings::onChanged});
    hear(CsKeys::ACMD_GOD_STAR, {this, "star", [this](const Value& figures) {
                                     if (figures["flag"].truthy()) onChanged();
                                 }});
    hear(CsKeys::ACMD_SYNC_ROLE, {this, &Belongings::onState});
}

void Belongings::onAnswered(const Answered& answered) {
    const core::Deal* deal = core::Deal::find(answered.result["rcmd"].integer(), answered.arguments);
    // LUCK and OFFER deals count even if refused; other deals must be granted.
    const bool costsAnyway = deal && (deal->kind == core::Deal::LUCK || deal->kind == core::Deal::OFFER);
    if (deal && (answered.granted() || costsAnyway)) onChanged();
}

// It comes from time to time, and mostly with news of his health.
void Belongings::onState(const Value& state) {
    std::string worth = state["p"]["lvl"].str();
    for (const char* field : {"lvl", "pow", "money"}) worth += " " + state[field].str();
    // exchange stores the new text and returns the old. worth_ starts empty and the joined text
    // holds blanks at least, so the first state counts as a change.
    if (worth != std::exchange(worth_, worth)) onChanged();
}

void Belongings::onChanged() {
    const coe::WindowManager& windows = coe::WindowManager::inst();
    for (int i = 0; i < windows.count(); ++i)
        if (auto* screen = dynamic_cast<ui::Screen*>(windows.at(i))) screen->onBelongingsChanged();
}

}  // namespace app
