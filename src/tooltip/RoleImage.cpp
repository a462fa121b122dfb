#include "tooltip/RoleImage.h"

namespace tooltip {

void RoleImage::setBody(int, int) {}
void RoleImage::setClothing(std::string_view) {}
void RoleImage::setWeapon(std::string_view) {}
void RoleImage::setClothingByOrd(int) {}
void RoleImage::setWeaponByOrd(int) {}
void RoleImage::setSize(int, int) {}
void RoleImage::setAction(int) {}
void RoleImage::setDirection(int) {}

}  // namespace tooltip
