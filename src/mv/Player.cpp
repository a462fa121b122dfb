#include "mv/Player.h"

namespace mv {

Critter* Player::user() const { return {}; }
std::string Player::defId() const { return {}; }
Pet* Player::pet() const { return {}; }
Mount* Player::mount() const { return {}; }
TianShen* Player::tianShen() const { return {}; }
bool Player::idle() const { return {}; }
void Player::attach(Critter*) {}
void Player::detach() {}
void Player::onLoggedOut() {}
void Player::clickObject(game::Thing*, ActionType) {}
void Player::clickPoint(game::Cell, bool, bool) {}
bool Player::useSkill(const std::string&) { return {}; }
void Player::attackTheNearest() {}
bool Player::canAttack(const game::CritterBase*) const { return {}; }
void Player::setEnemy(game::CritterBase*) {}
void Player::sendAttack(const std::string&, game::CritterBase*, int) {}
void Player::sendAttack(const std::string&, game::Cell, int) {}
void Player::setAttackInterval(int) {}
void Player::handleAttackResult(const Value&) {}
void Player::cancelTargets() {}
void Player::sendJump(game::Cell, const std::string&) {}
void Player::go(const std::string&) {}
void Player::fly(const std::string&) {}
void Player::startAutoRouting(const std::string&, const std::string&, const std::optional<game::Cell>&, ActionType) {}
void Player::cancelAutoRouting() {}
void Player::startGuaJi(int, const std::vector<std::string>&) {}
void Player::stopGuaJi(const std::string&) {}
void Player::abortGuaJi() {}
bool Player::isGuaJiRunning() const { return {}; }

}  // namespace mv
