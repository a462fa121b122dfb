/*
 * Turns a god's record into what the windows show: kind, name, tier, coloured markup and stars.
 * godKind() is the base, since both the defined name and the name's colour come from it.
 */
#include "ui/god/gods.h"

#include <algorithm>

#include "core/Defs.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "stage/display/Clip.h"
#include "stage/text/TextField.h"

namespace ui {

using game::UtilsStr;

namespace {

constexpr int mostStars = 20;

// The number in the kind decides, with or without a leading g: g27 is below 28 and green, g28 is
// already blue.
const char* nameColor(const Value& god) {
    const std::string kind = godKind(god);
    const int number = Value(kind.substr(kind.starts_with('g') ? 1 : 0)).integer();
    return number < 16   ? "#ffffff"
           : number < 28 ? "#22cc22"
           : number < 40 ? "#00EAFF"
           : number < 49 ? "#aa11aa"
                         : "#ffbb00";
}

}  // namespace

// The rid goes first; a record without one is known by its id.
std::string godKind(const Value& god) {
    return UtilsStr::getIdFromRid(god["rid"].truthy() ? god["rid"].str() : god["id"].str());
}

std::string godName(const Value& god) {
    return god["name"].truthy() ? god["name"].str() : core::Defs::getString("god", godKind(god), "name");
}

std::vector<Value> allGods(const Value& groups) {
    std::vector<Value> all;
    for (const char* group : {"ns1", "ns2", "ns3"})
        if (const List* gods = groups[group].list()) all.insert(all.end(), gods->begin(), gods->end());
    return all;
}

// 10 to 14 stars give tier 3, 15 to 19 tier 4, and exactly 20 tier 5.
int godTier(int stars) {
    return stars == mostStars ? 5 : stars > 14 ? 4 : stars > 9 ? 3 : stars > 4 ? 2 : stars > 0 ? 1 : 0;
}

std::string tierMarkup(const Value& god, const char* thirdTier) {
    const int tier = godTier(god["star"].integer());
    // Tier 0 has no colour and must leave before tier - 1 is used as an index.
    if (tier == 0) return {};
    const char* const colors[] = {"#ffffff", "#00ff00", thirdTier, "#cc00cc", "#ffcc00"};
    return UtilsStr::colored("[" + core::Texts::text("tian_shen_star" + std::to_string(tier)) + "]", colors[tier - 1]);
}

std::string plainNameMarkup(const Value& god) {
    // The name is encoded so that its characters can't be read as markup.
    return UtilsStr::colored(UtilsStr::encodeHTML(godName(god)), nameColor(god));
}

std::string nameMarkup(const Value& god, const char* thirdTier) {
    return tierMarkup(god, thirdTier) + plainNameMarkup(god);
}

void showName(const Container& panel, const Value& god, const std::string& markup) {
    constexpr int darkTier = 3;
    // Dark blue needs some light around it.
    static const Filters light = {Glow{.color = 0xB8CCFF, .alpha = 1, .blurX = 2, .blurY = 2, .strength = 1.5}};
    auto* field = panel.need<TextField>("name_txt");
    field->setMarkup(markup);
    // Other tiers get empty filters, or a reused field would keep the glow.
    field->setFilters(godTier(god["star"].integer()) == darkTier ? light : Filters());
}

void showStars(const Container& panel, std::string_view clip, const Value& stars) {
    // Frame 1 has no stars, so 7 stars are frame 8 and 20 are frame 21.
    panel.need<Clip>(clip)->gotoAndStop(1 + std::clamp(stars.integer(), 0, mostStars));
}

}  // namespace ui
