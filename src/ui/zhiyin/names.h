#pragma once
#include "coe/GridView.h"

namespace ui {

using namespace stage;

// A list of names in the column "iName", over a place in the art.
Ref<coe::GridView> addNames(Container& panel, const Ref<DisplayObject>& place, bool replaces);

// "i31:5" as "回春丹" and "5".
struct NamedItem {
    std::string id, name, count;
};
NamedItem itemIn(const std::string& pair);

}  // namespace ui
