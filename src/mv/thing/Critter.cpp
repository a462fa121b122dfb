#include "mv/thing/Critter.h"

namespace mv {

void Critter::processFlags() {}
void Critter::setAttrValue(int, int) {}
void Critter::setStringAttrValue(int, const std::string&) {}
void Critter::updateDisplayName() {}
void Critter::updateTeamSign() {}
void Critter::updateTaskSign() {}
void Critter::handleSxs() {}
void Critter::handleYinXing() {}
void Critter::speak(const std::string&, int) {}
bool Critter::teamMateWith(const Critter*) const { return {}; }
void Critter::takeOnEquip(const std::string&) {}
void Critter::takeOffEquip(const std::string&) {}
void Critter::updateEquips() {}
Pet* Critter::pet() const { return {}; }
void Critter::setPet(Pet*) {}
Mount* Critter::mount() const { return {}; }
void Critter::setMount(Mount*) {}
TianShen* Critter::tianShen() const { return {}; }
void Critter::setTianShen(TianShen*) {}
MountSprite* Critter::mountSprite() const { return {}; }
TianShenSprite* Critter::tianShenSprite() const { return {}; }
void Critter::rideOnMount() {}
void Critter::jumpDownMount() {}
void Critter::mountBianShen(bool) {}
void Critter::faint(bool) {}
void Critter::startDaZuo() {}
void Critter::terminateDaZuo() {}
void Critter::startDiaoYu() {}
void Critter::terminateDiaoYu() {}
void Critter::afterDiaoYu() {}

}  // namespace mv
