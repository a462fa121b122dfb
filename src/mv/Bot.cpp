/*
 * Plays for the user once the server has allowed it: start() fixes the job and sends the request,
 * and only a reply with code 0 sets the timer going. A tick first makes sure of the scene, then
 * waits until the player is idle, and then does one thing: fish, pick a monster, walk towards one
 * or wait. iEnvId is the scene to be in; when an instance scene is cleared it moves on, and the
 * next tick sees the mismatch and lets comeBack() route there. stop() ends the play without
 * waiting for the server.
 */
#include "mv/Bot.h"

#include <algorithm>

#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Timers.h"
#include "game/utils/Utils.h"
#include "mv/PetLogic.h"
#include "mv/Player.h"
#include "mv/SkillSet.h"
#include "mv/World.h"
#include "mv/ports/MainPort.h"
#include "mv/ports/NoticePort.h"
#include "mv/ports/PlayPort.h"
#include "mv/thing/Critter.h"
#include "stage/loop/Clock.h"

namespace mv {

using core::CsKeys;
using core::Defs;
using core::GameLine;
using core::GamePort;
using core::Texts;
using game::Timers;

namespace {
constexpr const char* daZuo = "k1.dazuo";
}

void Bot::start(int type, const std::vector<std::string>& targets) {
    Critter* user = Player::inst().user();
    if (!user) return;
    std::vector<std::string> kinds = targets;
    if (type != FISH) {
        if (kinds.empty()) kinds = kindsAround();
        if (kinds.empty()) return NoticePort::inst().rise(Texts::text("gua_ji_text14"), true);
    }
    const bool all = std::find(kinds.begin(), kinds.end(), "*") != kinds.end();
    auto scenes = Defs::getFbScenes(World::inst().sceneDef()->str("map"));
    // Only a fight against * on a map with instance scenes goes from scene to scene; indexOf()
    // then adds kinds as it meets them.
    iAutoFb = type == FIGHT && all && scenes;
    iFbScenes = iAutoFb ? *scenes : std::vector<std::string>();
    iType = type;
    iTargets = kinds;
    // Runs parallel to iTargets, index by index.
    iKillCount.assign(iTargets.size(), 0);
    iTotalKillCount = iWaitRefresh = 0;
    iRoutingBack = iSendDaZuo = false;
    user->terminateDaZuo();

    core::SocketClient& client = GameLine::inst().client();
    client.addARetListener(CsKeys::QCMD_HANGING_START, {this, &Bot::onStarted});
    client.addARetListener(CsKeys::QCMD_HANGING_STOP, {this, &Bot::onStopped});
    client.sendRequest(CsKeys::QCMD_HANGING_START, type);
}

void Bot::onStarted(core::XDataEvent& event) {
    constexpr int interval = 30;
    GamePort::inst().closeModalWait();
    if (event.data["code"].integer() != 0) return GamePort::inst().promptResult(event.data);
    Player& player = Player::inst();
    Timers::inst().add(interval, 0, {this, &Bot::tick});
    PlayPort::inst().hideBotSetup();
    MainPort::inst().showGuaJiSign();
    player.cancelAutoRouting();
    player.cancelTargets();
    player.iSkillSet.setManual(false);
    // The home scene is the one at the time of the reply, not of the request.
    iEnvId = iLastEnv = World::inst().sceneId();
    player.iPetLogic->setHanging(true);
    iActive = true;
    if (iType == FIGHT_IN_PLACE) player.useSkill(daZuo);
}

void Bot::onStopped(core::XDataEvent& event) { GamePort::inst().promptResult(event.data); }

void Bot::abortQuery() {
    // The Ref keeps the bot alive while the question is open, and the bot may have stopped by the
    // time of the answer.
    GamePort::inst().confirm(Texts::text("gua_ji_text8"), [keeper = Ref<Bot>(this)] {
        if (keeper->active()) keeper->stop();
    });
}

void Bot::abort(const std::string& reason) {
    if (!iActive) return;
    stop();
    if (!reason.empty())
        GamePort::inst().alert("[" + game::Utils::formatDate(Clock::wall()) + "]" +
                               Texts::text("gua_ji_text9", reason));
}

void Bot::stop() {
    GameLine::inst().client().sendRequest(CsKeys::QCMD_HANGING_STOP);
    iActive = iRoutingBack = false;
    iDiaoYuOp.setThing(nullptr);
    Timers::inst().remove({this, &Bot::tick});
    MainPort::inst().hideGuaJiSign();
    Player& player = Player::inst();
    player.cancelTargets();
    // Whether or not the server answers, the player plays again.
    player.iSkillSet.setManual(true);
    player.iPetLogic->setHanging(false);
}

void Bot::tick() {
    constexpr int picksToBalance = 50;
    Player& player = Player::inst();
    World& world = World::inst();
    if (!world.sceneReady || !player.user()) return;
    if (world.sceneId() != iEnvId) return comeBack();
    if (iRoutingBack) {
        if (!player.idle()) return;
        iRoutingBack = false;
        iWaitRefresh = 0;
    }
    iLastEnv = world.sceneId();
    if (!player.idle()) return;
    if (iType == FISH) return fish();

    Critter* monster = nullptr;
    // After 50, 100 and so on it walks to the kind fought least. The count then goes on to 51,
    // else the next tick would balance again instead of picking.
    const bool balances = iType == FIGHT && iTotalKillCount != 0 && iTotalKillCount % picksToBalance == 0;
    if (balances) {
        Target rarest = findAnywhere(true);
        if (rarest.index() != 0) {
            ++iTotalKillCount;
            return moveTo(rarest);
        }
    } else {
        monster = findInSight();
        if (!monster && iType == FIGHT) {
            Target nearest = findAnywhere(false);
            if (nearest.index() != 0) return moveTo(nearest);
        }
    }
    monster ? pick(*monster) : waitForMonsters();
}

void Bot::comeBack() {
    Player& player = Player::inst();
    const std::string& here = World::inst().sceneId();
    if (!iRoutingBack) {
        const bool onward = std::find(iFbScenes.begin(), iFbScenes.end(), here) != iFbScenes.end();
        // When leaveClearedScene() has named the next scene, the player still stands in iLastEnv;
        // without this test that scene would be adopted again and he would stay.
        if (iAutoFb && onward && here != iLastEnv) {
            iEnvId = here;
            return;
        }
        if (!Defs::findMapPath(here, iEnvId)) {
            // In an instance a missing path does not end the play; the next tick tries again.
            if (!iAutoFb) abort(Texts::text("gua_ji_text10"));
            return;
        }
        iRoutingBack = true;
    }
    if (player.user()->walking()) return;
    player.startAutoRouting(iEnvId);
    iDiaoYuOp.setThing(nullptr);
}

void Bot::fish() {
    Player& player = Player::inst();
    if (player.data()->flag("diao_yu_inst")) {
        // exchange() returns the old value, so the skill is used at most once after each start().
        if (!std::exchange(iSendDaZuo, true)) player.useSkill(daZuo);
        return;
    }
    if (!iDiaoYuOp.thing()) iDiaoYuOp.setThing(World::inst().findNearsetDiaoYuChang(*Player::inst().user()));
    if (!iDiaoYuOp.thing()) return abort(Texts::text("gua_ji_text6"));
    player.clickObject(iDiaoYuOp.thing());
}

void Bot::pick(Critter& monster) {
    constexpr int mostCounted = 1000;
    if (auto index = indexOf(monster.iDefId)) ++iKillCount[*index];
    if (++iTotalKillCount > mostCounted) std::fill(iKillCount.begin(), iKillCount.end(), 0);
    // wants() refuses fresh marks, so one that is still here has expired.
    monster.data()->remove("lastFailedTime");
    if (iType == FIGHT)
        Player::inst().clickObject(&monster);
    else
        Player::inst().setEnemy(&monster);
}

void Bot::moveTo(const Target& target) {
    Critter& user = *Player::inst().user();
    if (auto* monster = std::get_if<Critter*>(&target)) user.moveToObject(*monster);
    if (auto* cell = std::get_if<game::Cell>(&target)) user.moveTo(*cell, false);
}

// Nothing to fight: after a while it tries again those that it could not reach, then it goes on.
void Bot::waitForMonsters() {
    // With 3, the first empty tick sets the count, the second leaves 2, the third leaves 1 and
    // clears the failure marks, and the fourth reaches 0, where an instance moves on or the count
    // starts over.
    constexpr int checks = 3;
    if (iWaitRefresh == 0) {
        iWaitRefresh = checks;
        return;
    }
    --iWaitRefresh;
    if (iWaitRefresh == 1) forgetFailures();
    if (iWaitRefresh > 0) return;
    if (iAutoFb) leaveClearedScene();
    // While he has to change scenes the count stays 0, so the new scene begins with a full wait.
    if (!iRoutingBack && World::inst().sceneId() == iEnvId) iWaitRefresh = checks;
}

void Bot::leaveClearedScene() {
    // The kinds of the next scene are added by indexOf() as they turn up.
    iTargets.clear();
    iKillCount.clear();
    if (iEnvId == "s256") {
        // The tower has one door upwards, to a scene that is not known before.
        game::Thing* exit = World::inst().findThing("NEXT_BC_WYT");
        if (!exit) return;
        iRoutingBack = true;
        return Player::inst().user()->moveTo(Player::inst().user()->placeOf(*exit));
    }
    auto here = std::find(iFbScenes.begin(), iFbScenes.end(), iEnvId);
    // With scenes a, b, c and b cleared, c becomes the goal; in the last one he stays and waits.
    if (here != iFbScenes.end() && here + 1 != iFbScenes.end()) iEnvId = here[1];
}

}  // namespace mv
