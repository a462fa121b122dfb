#pragma once
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "coe/TabController.h"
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

// The same from a record, by the names of its fields:
//     fill(*panel, clan, {{"name_txt", "na"}, {"power_txt", "pow"}}, "0");
void fill(const Container& panel, const Value& record,
          std::initializer_list<std::pair<std::string_view, std::string_view>> fields, std::string_view absent = {});

// The six basic attributes with what equipment adds, "52(+10)", into "txt_ll" and its neighbours.
void fillAttributes(const Container& panel, const Value& record, std::string_view beforeBonus = "(+");

// "5/20"; what is absent counts as 0.
std::string outOf(const Value& value, const Value& most);

// So many characters fit into a request's text in any case: it has 255 bytes, of which a Chinese one takes 3.
constexpr int longestText = 85;

// What a text field says; also of one that people write in.
std::string textIn(const Container& panel, std::string_view name);

// Puts an object where the art has kept a place for it, in its size.
void place(Container& panel, std::string_view holder, const Ref<DisplayObject>& object);

// The picture of an item, a skill or a person where the art has kept a place for it. With a border the place is a
// frame, which stays around it.
Ref<coe::UILoader> placeIcon(Container& panel, std::string_view holder, double border = 0);

// "btn3", one of several.
inline std::string numbered(const char* name, int number) { return name + std::to_string(number); }

// Calls back for taps on a control, by its name.
void onTap(const Container& panel, std::string_view name, const Delegate<void(Event&)>& callback);

// A button of the art that is off takes no taps, and looks so.
void enable(const Container& panel, std::string_view button, bool on);

// Makes tabs of clips in a panel, by their names, each with the content that it shows, if any. The first one is
// selected. `changed` is called for each tap on one:
//     tabs_ = makeTabs(*strip, {"tabMembers", "tabLogs"}, {this, &ClanUI::refresh});
struct NamedTab {
    NamedTab(std::string name, DisplayObject* content = nullptr) : name(std::move(name)), content(content) {}
    NamedTab(const char* name, DisplayObject* content = nullptr) : name(name), content(content) {}
    std::string name;
    DisplayObject* content;
};
Ref<coe::TabController> makeTabs(const Container& panel, const std::vector<NamedTab>& tabs,
                                 const Delegate<void(Event&)>& changed);
// "btnP1" to "btnP4".
std::vector<NamedTab> numberedTabs(const char* name, int count);

// Shows a portrait no wider than there is room; its height then.
double fitPortrait(coe::UILoader& portrait, double room);

// Places something of this size in the middle of the screen, on whole pixels.
void centre(DisplayObject& object, double width, double height);

// The frame of a bar with so many: the first for none, the last for all. 0 of 0 is none.
int barState(double value, double most, int frames);

}  // namespace ui
