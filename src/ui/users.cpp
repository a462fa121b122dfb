#include "ui/users.h"

#include "game/utils/UtilsStr.h"

namespace ui {

namespace {
constexpr const char* golden = "#FFFF00";

std::string coloured(const std::string& markup, const std::string& color) {
    return "<font color=\"" + color + "\">" + markup + "</font>";
}
}  // namespace

std::string portraitOf(const Value& faction, const Value& sex, bool small) {
    return "u" + faction.str() + sex.str() + (small ? "x" : "");
}

std::string nameOf(const Value& name, const Value& vip, const std::string& color) {
    const std::string plain = game::UtilsStr::encodeHTML(name.str());
    const std::string mark = vip.integer() > 0 ? "[V" + std::to_string(vip.integer()) + "]" : "";
    if (!color.empty()) return coloured((mark.empty() ? "" : coloured(mark, golden)) + plain, color);
    return mark.empty() ? plain : coloured(mark + plain, golden);
}

void fillUser(coe::GridItem& row, const std::string& portrait, const std::string& name) {
    row.setIcon("img", portrait);
    row.setHtmlText("name", name);
}

}  // namespace ui
