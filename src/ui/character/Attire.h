#pragma once
#include "stage/base/Value.h"
#include "stage/display/Container.h"

namespace tooltip {
class RoleImage;
}

namespace ui {

using namespace stage;

class EquipPanel;

// A character as it looks, among the cells of what it wears ("mcEquips").
class Attire : public Object {
public:
    // The figure stands in the middle of its place, on the lower edge.
    Attire(Container& panel, std::string_view place);
    ~Attire() override;

    // The server's record of a character; nothing for nobody.
    void show(const Value& character);

private:
    Ref<EquipPanel> equipment_;
    Ref<tooltip::RoleImage> figure_;
};

}  // namespace ui
