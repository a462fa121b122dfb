/*
 * Binds the controller to a creature and lets it go again, and sends the requests that change the
 * scene. attach hands the creature to the world, the pet and TianShen logics, the skill set and
 * the attack timer; detach stops the logics, the walk and the timer and pauses the routing, which
 * the next attach continues. In between iUser is null, so the getters check it, while iData keeps
 * the last record. Travels pass through changeScene, which drops the targets before it asks the
 * server.
 */
#include "mv/Player.h"

#include <limits>

#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "mv/AutoRouting.h"
#include "mv/Bot.h"
#include "mv/PetLogic.h"
#include "mv/TianShenLogic.h"
#include "mv/World.h"
#include "mv/effect/DiaoYuPanel.h"
#include "mv/effect/ScriptedScene.h"
#include "mv/ports/DownloadPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/thing/Critter.h"

namespace mv {

using core::CsKeys;
using core::Defs;
using core::GameLine;
using core::GamePort;
using game::Timers;

Player::Player()
    : iBot(make<Bot>()),
      iPetLogic(make<PetLogic>()),
      iTianShenLogic(make<TianShenLogic>()),
      iAutoRouting(make<AutoRouting>()) {}
Player::~Player() = default;

std::string Player::defId() const { return iUser ? iUser->iDefId : std::string(); }
Pet* Player::pet() const { return iUser ? iUser->pet() : nullptr; }
Mount* Player::mount() const { return iUser ? iUser->mount() : nullptr; }
TianShen* Player::tianShen() const { return iUser ? iUser->tianShen() : nullptr; }
bool Player::idle() const { return iUser && iUser->idle() && !iAttackTarget.critter() && iSendingAttack == 0; }

void Player::attach(Critter* critter) {
    constexpr int usualInterval = 1000;
    detach();
    // The new creature is counted before the old one is let go, so attaching the same one again
    // can't drop its count in between.
    critter->addRef();
    if (held_) held_->releaseRef();
    held_ = iUser = critter;
    iData = critter->data();
    critter->setClickable(false);
    World::inst().setPlayer(critter);
    critter->iPlayerLogic = this;
    if (critter->pet()) cm_onPetCallOut();
    if (critter->tianShen()) cm_onTianShenCallOut();
    iSkillSet.setOwnerData(iData);

    iAttackSkill = iJumpSkill = nullptr;
    iAttackTarget.setCritter(nullptr);
    // Minus infinity makes the time since the last attack exceed any interval, so the first blow
    // need not wait.
    iLastAttack = -std::numeric_limits<double>::infinity();
    iSendingAttack = 0;
    // Revived, one does not go on with the last fight.
    if (iData->num("hp") < iData->num("max_hp")) iMostRecentTarget.setCritter(nullptr);
    iAttackInterval = iData->flag("atit") ? iData->integer("atit") : usualInterval;
    // Runs from here until detach removes it, which is why attackTimer uses iUser without a check.
    Timers::inst().add(1, 0, {this, &Player::attackTimer});
    iAutoRouting->continues();
}

void Player::detach() {
    if (!iUser) return;
    // iUser is cleared first, so whatever the steps below call back already finds the player
    // without a creature.
    Critter& last = *std::exchange(iUser, nullptr);
    last.iPlayerLogic = nullptr;
    iPetLogic->dettach();
    iTianShenLogic->dettach();
    iAttackTarget.setCritter(nullptr);
    if (DiaoYuPanel::exists()) DiaoYuPanel::inst().hidePull();
    last.cancelWalking(true);
    World::inst().hideTerminalSign();
    World::inst().setPlayer(nullptr);
    Timers::inst().remove({this, &Player::attackTimer});
    iAutoRouting->pause();
}

void Player::onLoggedOut() {
    ScriptedScene::endAll();
    stopGuaJi();
    // detach only pauses the routing for a later attach; the cancel that follows it ends the
    // routing for good.
    detach();
    iAutoRouting->cancel();
}

void Player::cm_onDispose() {
    const World& world = World::inst();
    if (!world.cleaningUp()) {
        // The killer has to be looked up before detach, which clears iUser. One who is no longer
        // in the world gives an empty name.
        game::Thing* killer = world.findThing(iUser->killer());
        NoticePort::inst().openRelive(killer ? killer->data()->str("name") : "");
    }
    detach();
}

void Player::cm_onPetCallOut() { iPetLogic->attach(iUser->pet()); }
void Player::cm_onPetCallBack() { iPetLogic->dettach(); }
void Player::cm_onTianShenCallOut() { iTianShenLogic->attach(iUser->tianShen()); }
void Player::cm_onTianShenCallBack() { iTianShenLogic->dettach(); }

// Travels.

void Player::changeScene(int command, const std::string& target) {
    World::inst().sceneReady = false;
    cancelTargets();
    GamePort::inst().showModalWait(core::WaitKind::WAITING);
    GameLine::inst().client().sendRequest(command, target);
}

void Player::go(const std::string& target) {
    if (!GamePort::inst().mapIsOK(target)) return DownloadPort::inst().open();
    changeScene(CsKeys::QCMD_GO, target);
}

bool Player::fly(const std::string& target) {
    const Record* scenes = Defs::all->record("scene");
    const Record* scene = scenes ? scenes->record(target) : nullptr;
    // The target may be a scene, which is replaced by its map, or else it is taken as a map
    // itself. The server is asked for the map, but the check below uses the map's zid.
    const std::string map = scene ? scene->str("map") : target;
    const Value& entry = Defs::globals()->get("maps")[map];
    if (!entry.record()) return false;
    if (!GamePort::inst().mapIsOK(entry["zid"].str())) {
        DownloadPort::inst().open();
        return false;
    }
    changeScene(CsKeys::QCMD_FLY, map);
    return true;
}

void Player::startAutoRouting(const std::string& scene, const std::string& thing, const std::optional<game::Cell>& cell,
                              ActionType action) {
    iAutoRouting->start(scene, thing, cell, action);
}

void Player::cancelAutoRouting() { iAutoRouting->cancel(); }
bool Player::isAutoRouting() const { return iAutoRouting->started(); }

void Player::startGuaJi(int mode, const std::vector<std::string>& definitions) { iBot->start(mode, definitions); }
void Player::stopGuaJi(const std::string& reason) { iBot->abort(reason); }
void Player::abortGuaJi() { iBot->abortQuery(); }
bool Player::isGuaJiRunning() const { return iBot->active(); }

}  // namespace mv
