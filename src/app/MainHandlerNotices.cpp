/*
 * Writes what the server sends unasked into the records of the player, the pet and other
 * creatures, or hands it to the screen or effect that shows it. listenForNotices ties each message
 * code to a method, which reads its fields from event.data. Most methods act at once, but the
 * notice of a finished task is queued as an idle job. The shared take helpers copy just the
 * numbers that were sent, so a partial message leaves other fields as they were. Offers put into
 * the MessageBox act later, through the callback given with them.
 */
#include "app/MainHandler.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/Personality.h"
#include "core/Texts.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/AttrCode.h"
#include "mv/Player.h"
#include "mv/World.h"
#include "mv/effect/DiaoYu.h"
#include "mv/effect/ObtainEffect.h"
#include "mv/effect/PassionTextEffect.h"
#include "mv/ports/MainPort.h"
#include "mv/thing/Critter.h"
#include "mv/thing/Pet.h"
#include "partner/Partner.h"
#include "stage/text/Link.h"
#include "ui/SelectItemDialog.h"
#include "ui/bag/MyItemsUI.h"
#include "ui/chengjiu/ChengJiuPrompt.h"
#include "ui/guide/MyGuides.h"
#include "ui/kuafupk/InstanceEnquireUI.h"
#include "ui/main/AlertBox.h"
#include "ui/main/ChatHandler.h"
#include "ui/main/MainUI.h"
#include "ui/main/MessageBox.h"
#include "ui/zhiyin/ChangYongZhiYinUI.h"

// What the server says by itself and no screen alone owns.
namespace app {

using core::CsKeys;
using core::GamePort;
using core::Texts;
using mv::Critter;
using mv::MainUpdates;
using mv::Player;
using mv::World;

void MainHandler::listenForNotices(core::SocketClient& client) {
    using Handler = void (MainHandler::*)(XDataEvent&);
    // A notice method is called only if it has a row here; all of them share one signature, so a
    // new message needs a declaration in the class and a row.
    static constexpr std::pair<int, Handler> handlers[] = {
        {CsKeys::ACMD_SYNC_ROLE, &MainHandler::onServer_SyncRole},
        {CsKeys::ACMD_ALERT, &MainHandler::onServer_Alert},
        {CsKeys::ACMD_CHANGE_EQUIPS, &MainHandler::onServer_ChangeEquips},
        {CsKeys::ACMD_TASK_STATUS, &MainHandler::onServer_TaskStatus},
        {CsKeys::ACMD_USE_ITEM, &MainHandler::onServer_UseItem},
        {CsKeys::ACMD_FINISH_TASK, &MainHandler::onServer_FinishTask},
        {CsKeys::ACMD_UPGRADE, &MainHandler::onServer_Upgrade},
        {CsKeys::ACMD_SYS_STATUS, &MainHandler::onServer_SysStatus},
        {CsKeys::ACMD_TIMER_ALERT, &MainHandler::onServer_TimeAlert},
        {CsKeys::ACMD_OBTAIN_ITEM, &MainHandler::onServer_ObtainItem},
        {CsKeys::ACMD_QUERY_ATTR, &MainHandler::onServer_QueryAttr},
        {CsKeys::ACMD_CJ_NOTIFY, &MainHandler::onServer_NotifyChengJiu},
        {CsKeys::ACMD_FB_QUERY, &MainHandler::onInstance_notice},
        {CsKeys::ACMD_AUTO_SPEC_TRICKS, &MainHandler::onServer_AutoSpecTricks},
        {CsKeys::ACMD_UPDATE_PSN, &MainHandler::onServer_UpdatePSN},
        {CsKeys::ACMD_NOTIFY_BETTER_EQUIP, &MainHandler::onServer_NotifyBetterEquip},
        {CsKeys::ACMD_91_JIJIN_SHOUYU, &MainHandler::onServer_91JiJinShouYu},
        {CsKeys::ACMD_SHOW_WINDOW, &MainHandler::onServer_showWindow},
        {CsKeys::ACMD_SHOW_EFFECT, &MainHandler::onServer_showEffect},
    };
    for (auto [message, handler] : handlers) client.addACmdListener(message, {this, handler});
}

namespace {

// Without the test a field missing from the message would wipe the value already known.
void take(Record& data, const Value& number, const char* field) {
    if (MainHandler::told(number)) data.set(field, number);
}
// Message and record use the same field names: a message with hp 50 and no mp sets hp to 50 and
// leaves mp alone.
void take(Record& data, const Value& message, std::initializer_list<const char*> fields) {
    for (const char* field : fields) take(data, message[field], field);
}

// Null both when nothing has that name and when the thing found is no Critter, so callers need a
// single test.
Critter* critterNamed(std::string_view name) { return dynamic_cast<Critter*>(World::inst().findThing(name)); }

void setTaskSign(std::string_view name, const Value& task) {
    Critter* critter = critterNamed(name);
    if (!critter) return;
    // The task goes into the record first, because updateTaskSign is not given it.
    critter->data()->set("task", task);
    critter->updateTaskSign();
}

}  // namespace

void MainHandler::onServer_SyncRole(XDataEvent& event) {
    World& world = World::inst();
    // A message that comes too early is dropped whole, not queued for later.
    if (!world.sceneReady) return;
    const Value& state = event.data;
    // Tested with told and not for truth, so that a time or weather of 0 is applied as well.
    if (told(state["gt"])) world.setTime(state["gt"].num());
    if (told(state["wea"])) world.setWeather(state["wea"].integer());

    take(
        *Player::inst().data(), state,
        {"hp", "eff_hp", "max_hp", "mp", "max_mp", "lvl", "exp", "upgrade_exp", "fly", "xq", "max_xq", "money", "pow"});
    MainUpdates::updatePlayerFlag = MainUpdates::UPDATE_ALL;
    // The pet's numbers come in a record of their own under "p"; without a pet or that record its
    // data and its update flag stay untouched.
    if (mv::Pet* pet = Player::inst().pet(); pet && state["p"].record()) {
        take(*pet->data(), state["p"], {"hp", "max_hp", "mp", "max_mp", "lvl", "exp", "upgrade_exp", "pow"});
        MainUpdates::updatePetFlag = MainUpdates::UPDATE_ALL;
    }
    // Here the key is the creature's name and the value its task. Creatures not found in the world
    // are passed over.
    if (const Record* signs = state["tsm"].record())
        for (const Record::Entry& sign : *signs) setTaskSign(sign.key.view(), sign.value);
    if (state["tks"].list()) ui::MainUI::inst().iTaskBox->setData(state["tks"]);
}

void MainHandler::onServer_Alert(XDataEvent& event) {
    enum Kind { chat = 0, announcement = 4, fishing = 5, news = 6, decree = 7 };
    constexpr int beginnersUpTo = 30;  // whom the news is told in the chat, too
    const std::string text = event.data["msg"].str();
    // A missing type becomes -1 and falls to the default; it must not pass for chat, which is 0.
    switch (event.data["type"].integer(-1)) {
        case chat:
            return GamePort::inst().sysMessage(text);
        case announcement:
            ui::AlertBox::inst().show(text);
            return ui::ChatHandler::inst().addSysMsg(text, true, true);
        case fishing:
            return mv::DiaoYu::playText(text);
        case news:
            ui::AlertBox::inst().show(text);
            // At level 29 the news goes to the chat too, at level 30 to the AlertBox alone.
            if (Player::inst().level() < beginnersUpTo) ui::ChatHandler::inst().addSysMsg(text, false);
            return;
        case decree:
            return ui::MainUI::inst().showShenZhiIcon(text);
        default:
            return;
    }
}

void MainHandler::onServer_ChangeEquips(XDataEvent& event) {
    constexpr int putOn = 1;
    // The target is looked up by its number among the things of type USER, so it need not be the
    // player himself; one that is not found is ignored.
    auto* user = dynamic_cast<Critter*>(World::inst().findThing(mv::USER, event.data["target"].integer()));
    if (!user) return;
    const std::string item = event.data["rid"].str();
    // An op of 1 puts the item on, and any other value takes it off.
    event.data["op"].integer() == putOn ? user->takeOnEquip(item) : user->takeOffEquip(item);
}

void MainHandler::onServer_TaskStatus(XDataEvent& event) {
    // Does the same as the "tsm" part of onServer_SyncRole, but from a list whose entries name the
    // creature in "rid".
    if (const List* signs = event.data.list())
        for (const Value& sign : *signs) setTaskSign(sign["rid"].view(), sign["task"]);
}

void MainHandler::onServer_UseItem(XDataEvent& event) {
    const std::string item = event.data["rid"].str();
    const int count = event.data["count"].integer();
    ui::MyItemsUI::inst().updateUI(item, count);
    // Asking exists first avoids calling inst for a dialog that nobody has opened; a hidden one is
    // not updated either.
    if (ui::SelectItemDialog::exists() && ui::SelectItemDialog::inst().isShowing())
        ui::SelectItemDialog::inst().updateUI(item, count);
}

// The notice waits until nothing else has the player's attention.
void MainHandler::onServer_FinishTask(XDataEvent& event) {
    // The whole message travels with the job, since the notice may be shown long after this event.
    // The guides below do not wait for it.
    queueIdleJob(Update::FinishTask, {event.data});
    ui::MyGuides::taskCompleted(event.data["tid"].str());
}

void MainHandler::showFinishedTask(const Value& task) {
    // The box keeps this value and gives it to goCompletedTask as the link when the player
    // accepts.
    const Value firstLink = "#";
    ui::MessageBox::inst().add(task["cmt"].str(), Texts::text("go_there"), &MainHandler::goCompletedTask, firstLink,
                               "finishTask");
}

void MainHandler::goCompletedTask(const Value& link) {
    // Must come before the command, or it could stop what the command has just started.
    Player::inst().stopGuaJi();
    GamePort::inst().handleCommand(commandOf(link.view()));
}

void MainHandler::onServer_Upgrade(XDataEvent& event) {
    const int type = event.data["tp"].integer();
    // The effect depends on the type alone, so it is shown even if the thing is not found below.
    if (type == mv::PET) mv::PassionTextEffect::show("pet_upgrade");
    if (type == mv::MOUNT) mv::PassionTextEffect::show("mount_upgrade");
    // Without "obj" the search is for -1. The level is set only on a critter, and only if the
    // server told one.
    game::Thing* thing = World::inst().findThing(type, event.data["obj"].integer(-1));
    if (thing && thing->critter() && told(event.data["lvl"]))
        thing->setAttrValue(mv::ATTR_LVL, event.data["lvl"].integer());
}

void MainHandler::onServer_SysStatus(XDataEvent& event) {
    enum Status { weather = 1, instanceEnded = 2, botEnded = 4 };
    enum Outcome { won = 2, lost = 3 };
    const int value = event.data["value"].integer();
    switch (event.data["type"].integer()) {
        case weather:
            return World::inst().setWeather(value);
        case instanceEnded:
            // The screen counts from 1: won, 2, gives 2 - 2 + 1 = 1, and lost, 3, gives 2. Other
            // values show no result, but the steps after this still run.
            if (value == won || value == lost) ui::MainUI::inst().showFbResult(value - won + 1);
            Player::inst().stopGuaJi();
            return ui::MyGuides::fubenCompleted();
        case botEnded:
            return Player::inst().stopGuaJi();
        default:
            return;
    }
}

void MainHandler::onServer_TimeAlert(XDataEvent& event) {
    ui::MainUI::inst().showCountdown(event.data["rt"].integer(), event.data["cap"].str(), event.data["clear"].truthy());
}

// Its icon flies from the player's body into the bag.
void MainHandler::onServer_ObtainItem(XDataEvent& event) {
    const Critter* user = Player::inst().user();
    if (!user) return;
    // Screen y grows downwards, so height is subtracted: with the ground at 400, the user 20 above
    // it and a body height of 100, the icon starts at 400 - 20 - 50 = 330. Dividing by 2.0 keeps
    // the half of an odd height.
    const Point from = {double(user->screenX()), user->screenY() - user->distFromGround() - user->bodyHeight() / 2.0};
    mv::ObtainEffect::play(event.data["iid"].str(), from, ui::MainUI::inst().button("btnMyItems"));
}

void MainHandler::onServer_QueryAttr(XDataEvent& event) {
    static constexpr const char* fields[] = {"money", "xianbi"};
    const int type = event.data["type"].integer(-1);
    // The type is the index into fields: 0 sets money, 1 sets xianbi. Any other, also the -1 of a
    // missing type, is turned away before it can reach past the array.
    if (type == 0 || type == 1) take(*Player::inst().data(), event.data["amount"], fields[type]);
}

void MainHandler::onServer_NotifyChengJiu(XDataEvent& event) {
    ui::ChengJiuPrompt::inst().notifyNewChengJiu(event.data);
}

void MainHandler::onInstance_notice(XDataEvent& event) {
    ui::InstanceEnquireUI::inst().onServer_InstanceMember(event.data);
}

void MainHandler::onServer_AutoSpecTricks(XDataEvent& event) {
    // Without a list the present skills stay as they are.
    if (event.data["kts"].list()) Player::inst().iSkillSet.updateAll(event.data["kts"]);
}

void MainHandler::onServer_UpdatePSN(XDataEvent& event) {
    constexpr int some = 0;
    core::Personality& settings = core::Personality::inst();
    // Type 0 changes some of the settings, any other type all of them. The hotkey bar is refreshed
    // afterwards, so that it shows the new settings and not the old.
    event.data["type"].integer() == some ? settings.updateSome(event.data) : settings.updateAll(event.data);
    ui::MainUI::inst().hotkeyBar().updateHotkeys();
}

// Who gets a still better one meanwhile puts on this one first.
void MainHandler::onServer_NotifyBetterEquip(XDataEvent& event) {
    // The message is the item's rid itself, not a record; the id of its definition, which has the
    // name, is taken from that rid.
    const std::string item = event.data.str();
    if (item.empty()) return;
    const std::string name = core::Defs::getString("item", game::UtilsStr::getIdFromRid(item), "name");
    // Captures nothing: the box hands back the item it was given, so each offer puts on its own
    // item.
    auto wear = [](const Value& rid) {
        constexpr int forPlayer = 0;
        core::GameLine::inst().client().sendRequest(CsKeys::QCMD_USE_ITEM, forPlayer, "", rid);
    };
    constexpr bool runReplaced = true;
    ui::MessageBox::inst().add(Texts::text("my_items_text3") + ": " + name, Texts::text("put_on"), wear, item,
                               "betterEquip", runReplaced);
}

void MainHandler::onServer_91JiJinShouYu(XDataEvent& event) {
    partner::Partner::add91Score(event.data["ruleId"].integer(), event.data["operate"].str());
}

void MainHandler::onServer_showWindow(XDataEvent& event) {
    constexpr int activities = 1;
    if (event.data.integer() == activities) ui::ChangYongZhiYinUI::inst().showHuoDong(0);
}

void MainHandler::onServer_showEffect(XDataEvent& event) {
    enum Effect { gotTask = 1, completedTask = 2 };
    const int effect = event.data["type"].integer();
    if (effect == gotTask) mv::PassionTextEffect::show("got_task");
    if (effect == completedTask) mv::PassionTextEffect::show("complete_task");
}

}  // namespace app
