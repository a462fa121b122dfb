#include "mv/World.h"

namespace mv {

void World::create() {}
void World::reset() {}
bool World::isKuaFu() const { return {}; }
void World::enterScene2(const Ref<Record>&) {}
void World::addThings(const Ref<Record>&) {}
game::Thing* World::addUser(const Ref<Record>&) { return {}; }
game::Thing* World::addPet(const Ref<Record>&) { return {}; }
game::Thing* World::addMount(const Ref<Record>&) { return {}; }
game::Thing* World::addNPC(const Ref<Record>&) { return {}; }
game::Thing* World::addSceneItem(const Ref<Record>&) { return {}; }
game::Thing* World::addCorpse(const Ref<Record>&) { return {}; }
game::Thing* World::addExit(const Ref<Record>&) { return {}; }
game::Thing* World::addOp(const Ref<Record>&) { return {}; }
game::Thing* World::addFloatScene(const Ref<Record>&) { return {}; }
void World::addTanBao(const Ref<Record>&) {}
game::Thing* World::addGod(const Ref<Record>&) { return {}; }
game::Env* World::getEnv(int, bool) { return {}; }
void World::moveCritter(game::CritterBase*, int, const std::vector<game::Cell>&) {}
void World::moveScene(game::Thing*, int, const std::vector<game::Cell>&) {}
void World::playAttack(const Ref<Record>&) {}
game::CritterBase* World::findNearestCritterById(const std::string&) { return {}; }
game::Thing* World::findExitTo(const std::string&) { return {}; }
game::Thing* World::findExitOn(double, double) { return {}; }
game::Thing* World::findOpOn(game::Cell) { return {}; }
game::Thing* World::findNearsetDiaoYuChang() { return {}; }
void World::pickAllItem() {}
void World::pickNearestItem() {}
void World::setTime(double) {}
void World::setWeather(int) {}
void World::playEnvSound(bool) {}
void World::setHideOtherPlayers(bool) {}
void World::setHideOtherPlayersName(bool) {}
std::string World::getResourcePath(const std::string&) { return {}; }
std::string World::getIconResourcePath(const std::string&) { return {}; }
bool World::canAttack(const game::CritterBase*) { return {}; }
void World::onError(const std::string&, const std::string&) {}
void World::clickObject(game::Thing*, const PointerEvent*) {}
void World::clickPoint(game::Cell, const PointerEvent*) {}

}  // namespace mv
