#pragma once
#include <initializer_list>
#include <string>
#include <string_view>

#include "stage/base/Delegate.h"
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace coe {
class UILoader;
}

// What every screen does with the panels of its art.
namespace ui {

using namespace stage;

// Writes texts and numbers into text fields, by their names:
//     fill(*panel, {{"txtName", role["name"]}, {"txtLvl", role["lvl"]}});
// Nothing shows as no text. A path such as "mcBox.txtName" leads into what is inside.
void fill(const Container& panel, std::initializer_list<std::pair<std::string_view, Value>> texts);

// What a text field says; also of one that people write in.
std::string textIn(const Container& panel, std::string_view name);

// Puts an object where the art has kept a place for it, in its size.
void place(Container& panel, std::string_view holder, const Ref<DisplayObject>& object);

// "btn3", one of several.
inline std::string numbered(const char* name, int number) { return name + std::to_string(number); }

// Calls back for taps on a control, by its name.
void onTap(const Container& panel, std::string_view name, const Delegate<void(Event&)>& callback);

// Shows a portrait no wider than there is room; its height then.
double fitPortrait(coe::UILoader& portrait, double room);

// Places something of this size in the middle of the screen, on whole pixels.
void centre(DisplayObject& object, double width, double height);

// The frame of a bar with so many: the first for none, the last for all. 0 of 0 is none.
int barState(double value, double most, int frames);

}  // namespace ui
