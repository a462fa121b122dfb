#pragma once
#include <string>
#include <string_view>

#include "coe/GridItem.h"
#include "stage/base/Value.h"

// How lists show other players. What can be done with them is a UserPopupMenu (ui/main).
namespace ui {

using namespace stage;

// The icon of a player's face; lists of one line have the small one.
std::string portraitOf(const Value& faction, const Value& sex, bool small = false);

// A player's name as markup, with the mark of a VIP before it: "[V3]云儿". Without a colour the whole name of a VIP is
// golden, and others have the field's own.
std::string nameOf(const Value& name, const Value& vip, const std::string& color = {});

// The small portrait and the name in a table's columns "img", which is for pictures, and "name".
void fillUser(coe::GridItem& row, const std::string& portrait, const std::string& name);

}  // namespace ui
