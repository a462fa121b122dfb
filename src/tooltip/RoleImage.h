#pragma once
#include <string_view>

#include "tooltip/FigureImage.h"

namespace tooltip {

// A character as a whole figure: body, clothing and weapon.
class RoleImage : public FigureImage {
public:
    RoleImage();

    // First the body; 0 for either takes the whole figure away.
    void setBody(int faction, int gender);
    // Definition ids of what is worn, empty for none. They are drawn for the body that was set last.
    void setClothing(std::string_view item);
    void setWeapon(std::string_view item);
    // The same by the tier of the drawing.
    void setClothingByOrd(int tier);
    void setWeaponByOrd(int tier);

private:
    std::string animation(const char* kind, int tier) const;

    int faction_ = 0, gender_ = 0;
};

}  // namespace tooltip
