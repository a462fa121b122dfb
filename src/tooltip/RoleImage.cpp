/*
 * Puts a figure together from layers by building animation names: the body's from faction and
 * gender, those of clothing and weapon from a tier and the same two numbers. The numbers are read
 * at the moment a layer is set, so a new body does not rename clothing or weapon that were set
 * before it.
 */
#include "tooltip/RoleImage.h"

#include "core/Defs.h"
#include "game/utils/UtilsStr.h"

namespace tooltip {

namespace {

enum Layer { body, clothing, weapon, layers };
constexpr int downward = 5;

int tierOf(std::string_view item) {
    return core::Defs::getInt("item", game::UtilsStr::getIdFromRid(item), "jta_lvl", 1);
}

}  // namespace

RoleImage::RoleImage() : FigureImage(layers, downward) {}

void RoleImage::setBody(int faction, int gender) {
    faction_ = faction;
    gender_ = gender;
    if (faction && gender) return wear(body, "user/zs_u" + std::to_string(faction) + std::to_string(gender));
    for (int layer = 0; layer < layers; ++layer) wear(layer, "");
}

void RoleImage::setClothing(std::string_view item) {
    item.empty() ? wear(clothing, "") : setClothingByOrd(tierOf(item));
}
void RoleImage::setWeapon(std::string_view item) { item.empty() ? wear(weapon, "") : setWeaponByOrd(tierOf(item)); }

void RoleImage::setClothingByOrd(int tier) { wear(clothing, animation("yf_", tier)); }
void RoleImage::setWeaponByOrd(int tier) { wear(weapon, animation("wq_", tier)); }

// Tier 3 of clothing for faction 2 and gender 1 gives "user/zs_yf_3_21".
std::string RoleImage::animation(const char* kind, int tier) const {
    return std::string("user/zs_") + kind + std::to_string(tier) + "_" + std::to_string(faction_) +
           std::to_string(gender_);
}

}  // namespace tooltip
