#include "ui/bangpai/clan.h"

#include "coe/CoeConfig.h"
#include "coe/GridView.h"
#include "core/Texts.h"
#include "game/utils/UtilsStr.h"
#include "ui/users.h"

namespace ui {

ClanPost getPost(const Value& clan, std::string_view userId) {
    if (clan["ch"].view() == userId) return CLAN_CHIEF;
    for (const auto& [holders, post] : {std::pair("chs", CLAN_DEPUTY), std::pair("rcs", CLAN_ELDER)})
        if (const List* all = clan[holders].list())
            for (const Value& one : *all)
                if (one["id"].view() == userId) return post;
    return CLAN_MEMBER;
}

std::string postName(ClanPost post) { return core::Texts::text("bang_pai_post" + std::to_string(post)); }

void fillMember(coe::GridItem& row, const Value& member) {
    fillUser(row, portraitOf(member["fc"], member["gd"], true), nameOf(member["na"], member["vp"]));
}

coe::GridColumnOptions peopleText() {
    constexpr int small = 12;
    return {.size = coe::CoeConfig::RES_SUFFIX == coe::SCREEN_480x320 ? small : 0};
}

std::string linkTo(const char* event, const char* captionKey) {
    return game::UtilsStr::linked("<u>" + core::Texts::text(captionKey) + "</u>", event);
}

}  // namespace ui
