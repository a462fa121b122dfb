#pragma once
#include <string>
#include <string_view>

#include "coe/GridView.h"
#include "stage/base/Value.h"

// What the clan's screens share.
namespace ui {

using namespace stage;

// Who has which post stands in the server's record of the clan.
enum ClanPost { CLAN_CHIEF = 1, CLAN_DEPUTY, CLAN_ELDER, CLAN_MEMBER };
ClanPost getPost(const Value& clan, std::string_view userId);
std::string postName(ClanPost post);

// Head and name, with the mark of a VIP, of the people in the clan's lists.
void fillMember(coe::GridItem& row, const Value& member);
// The text of these lists: small where the screen is.
coe::GridColumnOptions peopleText();
// A link in a table, as markup.
std::string linkTo(const char* event, const char* captionKey);

}  // namespace ui
