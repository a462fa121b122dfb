#pragma once
#include <string_view>

#include "stage/display/Sprite.h"

namespace tooltip {

using namespace stage;

// A character as a whole figure, outside of the world: body, clothing and weapon, playing together.
class RoleImage : public Sprite {
public:
    // First the body; 0 for either takes the whole figure away.
    void setBody(int faction, int gender);
    // Definition ids of what is worn, empty for none. They are drawn for the body that was set last.
    void setClothing(std::string_view item);
    void setWeapon(std::string_view item);
    // The same by the tier of the drawing.
    void setClothingByOrd(int tier);
    void setWeaponByOrd(int tier);

    // Larger bodies are made smaller, each way by itself; 0 is no limit. For the next body.
    void setSize(int width, int height);
    // As animations number them: 0 stands; 5 looks down.
    void setAction(int action);
    void setDirection(int direction);
};

}  // namespace tooltip
