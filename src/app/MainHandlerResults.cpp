/*
 * Deals with the answers to requests made by the player's controls and the world. listenForResults
 * ties each request code to a method, and requests that need no more than their message shown
 * share onServer_GeneralResult. Movement answers go through correct, which moves a creature to the
 * cell the server names. A refused go or fly goes through stayHere, which lets the old scene
 * continue or offers a way back. Answers to trips close the modal wait first, so that the veil is
 * gone before anything is shown.
 */
#include "app/MainHandler.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/Logger.h"
#include "mv/Bot.h"
#include "mv/PetLogic.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/thing/Mount.h"
#include "mv/thing/Pet.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/friend/SnsUI.h"
#include "ui/main/MessageBox.h"

// The results of what the world and the player's controls ask of the server.
namespace app {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using mv::Player;

void MainHandler::listenForResults(core::SocketClient& client) {
    using Handler = void (MainHandler::*)(XDataEvent&);
    static constexpr std::pair<int, Handler> handlers[] = {
        {CsKeys::QCMD_MOVE, &MainHandler::onServer_MoveResult},
        {CsKeys::QCMD_MOUNTS_MOVE, &MainHandler::onServer_MountsMoveResult},
        {CsKeys::QCMD_PET_MOVE, &MainHandler::onServer_PetMoveResult},
        {CsKeys::QCMD_SET_PK, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_GO, &MainHandler::onServer_GoResult},
        {CsKeys::QCMD_FLY, &MainHandler::onServer_FlyResult},
        {CsKeys::QCMD_JUMP, &MainHandler::onServer_JumpResult},
        {CsKeys::QCMD_ATTACK, &MainHandler::onServer_AttackResult},
        {CsKeys::QCMD_PICK_ITEM, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_UP_DOWN, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_TAKE_OFF, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_TOUCH, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_USE_ITEM, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_REPAIR_EQUIP, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_DROP_ITEM, &MainHandler::onDropItemResult},
        {CsKeys::QCMD_ACROSS_NATION, &MainHandler::onServer_AcrossNationResult},
        {CsKeys::QCMD_TANBAO_ZHUFU, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_KING_OPS, &MainHandler::onServer_GeneralResult},
        {CsKeys::QCMD_ADD_FRIEND, &MainHandler::onFriendsResult},
        {CsKeys::QCMD_REMOVE_FRIEND, &MainHandler::onFriendsResult},
    };
    for (auto [request, handler] : handlers) client.addARetListener(request, {this, handler});
}

namespace {

// The same test by which promptResult tells success from failure.
bool granted(const Value& result) { return result["code"].integer() == 0; }

// The server has the creature elsewhere; `shown` is what the log calls it.
void correct(const char* what, const game::Thing* shown, game::CritterBase* critter, const Value& result) {
    // An answer without both coordinates corrects nothing, and the creature may be gone by the
    // time it arrives.
    if (!shown || !critter || !MainHandler::told(result["x"]) || !MainHandler::told(result["y"])) return;
    // Read before the fix, so that the log has the old cell beside the new one.
    const game::Cell from = shown->pathPosition(), to = game::cellOf(result);
    auto text = [](game::Cell cell) { return std::to_string(cell.x) + "," + std::to_string(cell.y); };
    game::Logger::print("Fix " + std::string(what) + "path (" + text(from) + ")->(" + text(to) + ")",
                        game::Logger::TYPE_GENERAL, game::Logger::SEVERITY_DEBUG);
    critter->fixErrorPosition(to);
}

// The trip was refused: the old scene goes on, unless the next one is on its way already. False when there is no scene
// to go on with; then the player is told so.
bool stayHere(const Value& refusal) {
    mv::World& world = mv::World::inst();
    // Done in every case, since the route counted on the trip that was refused.
    Player::inst().cancelAutoRouting();
    if (world.sceneLost()) {
        const std::string reason = refusal["msg"].str();
        world.offerReturn(reason.empty() ? Texts::text("enter_scene_error") : reason);
        return false;
    }
    // frameScript and onKey wait for sceneReady, so this sets the old scene going again. While
    // another scene loads it is left alone, or queued updates could be applied before that scene
    // is there.
    if (!world.loadingScene()) world.sceneReady = true;
    return true;
}

}  // namespace

void MainHandler::onServer_MoveResult(XDataEvent& event) {
    correct("", Player::inst().user(), Player::inst().user(), event.data);
}

void MainHandler::onServer_MountsMoveResult(XDataEvent& event) {
    // The log tells the mount's position, but it is the user who is moved. Without a mount nothing
    // is corrected.
    correct("mounts ", Player::inst().mount(), Player::inst().user(), event.data);
}

void MainHandler::onServer_PetMoveResult(XDataEvent& event) {
    correct("pet ", Player::inst().pet(), Player::inst().pet(), event.data);
}

void MainHandler::onServer_GeneralResult(XDataEvent& event) { GamePort::inst().promptResult(event.data); }

void MainHandler::onServer_GoResult(XDataEvent& event) {
    GamePort::inst().closeModalWait();
    if (granted(event.data)) return GamePort::inst().promptResult(event.data);
    // When this is false, offerReturn has already given the reason, and there is no scene for the
    // bot to go on in.
    if (!stayHere(event.data)) return;
    constexpr int botStays = 4;
    const std::string message = event.data["msg"].str();
    mv::Bot& bot = *Player::inst().iBot;
    // Without an active bot the refusal opens a box. With one, code 4 lets the bot go on, with the
    // present scene's id as its iEnvId; any other code aborts it, with the server's message or, if
    // that is empty, a text of our own.
    if (!bot.active())
        GamePort::inst().promptResult(event.data, true);
    else if (event.data["code"].integer() == botStays)
        bot.iEnvId = mv::World::inst().sceneId();
    else
        bot.abort(message.empty() ? Texts::text("gua_ji_not_map") : message);
}

void MainHandler::onServer_FlyResult(XDataEvent& event) {
    GamePort::inst().closeModalWait();
    // stayHere is asked only after a refusal. If it returns false the player has been told
    // already, and a second message would repeat the first.
    if (granted(event.data) || stayHere(event.data)) GamePort::inst().promptResult(event.data);
}

void MainHandler::onServer_JumpResult(XDataEvent& event) {
    GamePort::inst().promptResult(event.data);
    // The walk is taken up again whether the jump was granted or refused.
    if (mv::Critter* user = Player::inst().user()) user->continueWalkTarget();
}

void MainHandler::onServer_AttackResult(XDataEvent& event) {
    enum Attacker { player = 1, pet = 2 };
    const int attacker = event.data["st"].integer();
    // An answer whose "st" is neither 1 nor 2 is ignored.
    if (attacker == player) Player::inst().handleAttackResult(event.data);
    if (attacker == pet) Player::inst().iPetLogic->handleAttackResult(event.data);
}

void MainHandler::onDropItemResult(XDataEvent& event) {
    const Value& result = event.data;
    GamePort::inst().promptResult(result);
    // A refused drop leaves the bag as it was, so the count and money are used only when it was
    // granted.
    if (granted(result))
        ui::MyItemsUI::inst().updateUI(result["rid"].str(), result["count"].integer(), result["money"]);
}

void MainHandler::onServer_AcrossNationResult(XDataEvent& event) {
    GamePort::inst().closeModalWait();
    GamePort::inst().promptResult(event.data);
}

// Menus all over the game ask for it.
void MainHandler::onFriendsResult(XDataEvent& event) {
    GamePort::inst().promptResult(event.data);
    // A list that was never opened needs no refresh, so none is made for it.
    if (granted(event.data) && ui::SnsUI::exists()) ui::SnsUI::inst().onFriendsChanged();
}

void MainHandler::showCommandBuyWindow(Record& result) {
    // Held by value, as accept runs when the player answers, by which time the result may be gone.
    const Value offer = result.get("do_cmd");
    const std::string message = result.str("msg");
    // The offer shows this message itself; emptied, it makes a later promptResult on the same
    // result return without showing it again.
    result.set("msg", "");
    auto accept = [offer] {
        core::SocketClient& client = core::GameLine::inst().client();
        // The argument is sent only if the offer has one; otherwise the request carries the
        // command code alone.
        if (offer["arg"].truthy())
            client.sendRequest(CsKeys::QCMD_TOUCH, offer["cmd_code"], "arg", offer["arg"]);
        else
            client.sendRequest(CsKeys::QCMD_TOUCH, offer["cmd_code"]);
    };
    // An offer with a type waits in the MessageBox until the player takes it up. One without is a
    // purchase and is asked at once, naming the item, the count, the cash value from its
    // definition and the cash the offer states. No callback is given for a refusal, so then
    // nothing is sent.
    if (offer["type"].truthy()) {
        ui::MessageBox::inst().add(
            message, Texts::text("use_offer"), [accept](const Value&) { accept(); }, {}, "doCmd");
        return;
    }
    const std::string item = offer["iid"].str();
    GamePort::inst().confirm(Texts::text("buy_and_use", message, core::Defs::getString("item", item, "name"),
                                         offer["cnt"], core::Defs::getInt("item", item, "cash"), offer["cash"]),
                             accept);
}

}  // namespace app
