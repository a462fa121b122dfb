/*
 * Builds the portrait names and the marked-up player names for tables.
 */
#include "ui/users.h"

#include "game/utils/UtilsStr.h"

namespace ui {

using game::UtilsStr;

std::string portraitOf(const Value& faction, const Value& sex, bool small) {
    // Faction 1 and sex 0 give "u10", and "u10x" when small.
    return "u" + faction.str() + sex.str() + (small ? "x" : "");
}

std::string nameOf(const Value& name, const Value& vip, const std::string& color) {
    constexpr const char* golden = "#FFFF00";
    // Encoded before any markup is added, so that characters in a name can't act as tags.
    const std::string plain = UtilsStr::encodeHTML(name.str());
    const std::string mark = vip.integer() > 0 ? "[V" + std::to_string(vip.integer()) + "]" : "";
    // The mark has its own colour inside the given one: VIP 3 in grey keeps a golden "[V3]" before
    // a grey name.
    if (!color.empty()) return UtilsStr::colored((mark.empty() ? "" : UtilsStr::colored(mark, golden)) + plain, color);
    return mark.empty() ? plain : UtilsStr::colored(mark + plain, golden);
}

void fillUser(coe::GridItem& row, const std::string& portrait, const std::string& name) {
    row.setIcon("img", portrait);
    row.setHtmlText("name", name);
}

}  // namespace ui
