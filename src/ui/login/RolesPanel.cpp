/*
 * Shows the player's roles as cards and swaps them with the view that creates a role. The server's
 * role list fills the cards and may start a role at once; otherwise a tap leads through
 * chooseSlot() to start(), which asks for a password if the role is locked, and on to login(). The
 * four server handlers do nothing while the panel is off the stage. iNewRole carries the name of a
 * fresh role from its creation to the list that contains it.
 */
#include "ui/login/RolesPanel.h"

#include <algorithm>
#include <ctime>

#include "coe/Form.h"
#include "core/AccountInfo.h"
#include "core/Defs.h"
#include "core/GameLine.h"
#include "core/SwfLib.h"
#include "core/Texts.h"
#include "core/ThemeSong.h"
#include "core/ports/GamePort.h"
#include "game/utils/UtilsStr.h"
#include "mv/Player.h"
#include "partner/Secrets.h"
#include "stage/base/Utf.h"
#include "stage/text/TextField.h"
#include "ui/InputDialog.h"
#include "ui/login/CreateRoleView.h"
#include "ui/login/EntryUI.h"
#include "ui/login/MiniDialogs.h"
#include "ui/panels.h"

namespace ui {

using core::CsKeys;
using core::GameLine;
using core::GamePort;
using core::Texts;
using core::WaitKind;
using core::XDataEvent;

// The art must hold "r0" to "r3" for taken slots and "c0" to "c3" for free ones. Roles after the
// fourth stay in iRoles but get no card and never start by themselves.
static constexpr int slotCount = 4;

static std::string nameOf(const char* kind, int slot) { return kind + std::to_string(slot); }

RolesPanel::RolesPanel() = default;
RolesPanel::~RolesPanel() = default;

void RolesPanel::onMade() {
    {
        // The inner block ends the life of `narrow` as soon as the art is made, so it covers this
        // one creation only.
        const coe::NarrowScreenArt narrow;
        iArt = core::SwfLib::createObject<Container>("登录界面", "login");
    }
    add(iArt);
    iSelect = iArt->need<Container>("mcSelect");
    onTap(*iSelect, "btnStart", {this, &RolesPanel::onStart});
    for (int slot = 0; slot < slotCount; ++slot) {
        // The taken and the free card of a slot share this handler; chooseSlot() looks at iRoles
        // when the tap comes, so it needs no renewal when the list changes.
        const Delegate<void(Event&)> choose{this, "choose", [this, slot](Event&) { chooseSlot(slot); }};
        onTap(*iSelect, nameOf("r", slot) + ".hoverButton", choose);
        onTap(*iSelect, nameOf("c", slot), choose);
        onTap(*iSelect, nameOf("r", slot) + ".btnManage", {this, "delete", [this, slot](Event&) { onDelete(slot); }});
        // iRoles is still empty here, so each slot starts out as free.
        showSlot(slot);
    }
    iCreate = make<CreateRoleView>(iArt->need<Container>("mcCreate"));
    iCreate->onBack = {this, &RolesPanel::showSelect};
    iCreate->onCreated = {this, &RolesPanel::onCreated};
    core::ThemeSong::inst().attachSwitch(iArt->need<Clip>("soundSwitch"));
    buildPasswordDialog();
    // Needs iCreate, so it can't come before the creation view is made.
    showSelect();

    core::SocketClient& client = GameLine::inst().client();
    client.addACmdListener(CsKeys::ACMD_ROLES, {this, &RolesPanel::onRoles});
    client.addARetListener(CsKeys::QCMD_WELCOME, {this, &RolesPanel::onWelcome});
    client.addARetListener(CsKeys::QCMD_REMOVE_ROLE, {this, &RolesPanel::onRemoved});
    client.addACmdListener(CsKeys::ACMD_ENTER_QUEUE_INFO, {this, &RolesPanel::onQueue});

    // Whoever comes back to the stage starts at the cards, and a creation that was under way is
    // forgotten.
    listen(Event::ADDED_TO_STAGE, {this, &RolesPanel::showSelect});
    listen(Event::REMOVED_FROM_STAGE, {this, &RolesPanel::onHidden});
}

double RolesPanel::width() const { return iArt->need<DisplayObject>("mcFakeBg")->width(); }
double RolesPanel::height() const { return iArt->need<DisplayObject>("mcFakeBg")->height(); }

void RolesPanel::buildPasswordDialog() {
    constexpr int inputWidth = 200;
    iPwdDialog = make<InputDialog>();
    iPwdDialog->setTitle(Texts::text("enter_pwd_title"));
    coe::Form& form = *iPwdDialog->form();
    form.addText("hint", {}, Texts::text("enter_pwd_hint"));
    form.newLine();
    // Empty input is allowed because onPassword() has a case of its own for it.
    form.addCap(Texts::text("pwd"))
        ->addInput("pwd", inputWidth, "", 0, Align::left, coe::Form::INPUT_PASSWORD | coe::Form::INPUT_ALLOW_EMPTY);
    iPwdDialog->addDefaultActions({this, &RolesPanel::onPassword});
}

// ---- the two views

void RolesPanel::showView(const Ref<Container>& view) {
    // `other` is the view that has to go. If it has no parent, the wanted one is already in place.
    // The new view takes the index of the old, which keeps its depth among the other parts of the
    // art.
    const Ref<Container> other = view == iSelect ? iCreate->art() : iSelect;
    if (!other->parent()) return;
    const int place = iArt->indexOf(other.get());
    iArt->remove(other.get());
    iArt->addAt(view, place);
}

void RolesPanel::showSelect() {
    // Going back to the cards also gives up the automatic start of a role just created.
    iNewRole.clear();
    iCreate->hideFigure();
    showView(iSelect);
}

void RolesPanel::showCreate() {
    showView(iCreate->art());
    iCreate->open();
}

void RolesPanel::onHidden() { iCreate->hideFigure(); }

// ---- what the server says

void RolesPanel::onRoles(XDataEvent& event) {
    if (!stage()) return;
    GamePort::inst().closeModalWait();
    MiniDialogs::inst().closeMessageBox();
    iRoles.clear();
    // A message without "rs" leaves the list empty, and all slots are shown as free.
    if (const List* roles = event.data["rs"].list()) iRoles = roles->items;
    // Ascending by "rt": values 300, 100, 200 end up in the slots as 100, 200, 300. Equal values
    // keep the order in which the server sent them.
    std::stable_sort(iRoles.begin(), iRoles.end(),
                     [](const Value& a, const Value& b) { return a["rt"].num() < b["rt"].num(); });
    // The table is replaced as a whole, keyed by nation id. A message without "ns" leaves the
    // former one in use.
    if (const List* nations = event.data["ns"].list()) {
        auto table = make<Record>();
        for (const Value& nation : *nations) table->set(nation["id"].str(), nation);
        core::Defs::all->set("nations", table);
        iCreate->setNations(*nations);
    }

    // A role just created goes before one still in the game. Among several unfinished roles the
    // last slot wins, as each match overwrites the one before.
    Value created, unfinished;
    for (int slot = 0; slot < slotCount; ++slot) {
        showSlot(slot);
        if (slot >= int(iRoles.size())) continue;
        const Value& role = iRoles[slot];
        if (role["inline"].truthy() && GameLine::inst().iCanAutoLogin) unfinished = role;
        // iNewRole is in small letters, so the name from the server has to be lowered too before
        // they are compared.
        if (!iNewRole.empty() && utf::lower(role["na"].str()) == iNewRole) created = role;
    }
    // Once only: when its login is refused, the next list leaves the choice to the player.
    if (created.record()) iNewRole.clear();
    if (created.record() || unfinished.record()) return start(created.record() ? created : unfinished);
    // iSelect has no parent while the creation view is up; a list that starts nothing brings the
    // cards back.
    if (!iSelect->parent()) showSelect();
}

void RolesPanel::onWelcome(XDataEvent& event) {
    // Code 0 returns without closing the wait: after onCreated() it stays up until onRoles()
    // closes it.
    if (!stage() || event.data["code"].integer() == 0) return;
    GamePort::inst().closeModalWait();
    const std::string reason = event.data["msg"].str();
    GamePort::inst().alert(reason.empty() ? Texts::text("key_expire") : reason, "", [] { GamePort::inst().exit(); });
}

// When it is, the new list follows.
void RolesPanel::onRemoved(XDataEvent& event) {
    if (stage() && event.data["code"].integer() != 0) GamePort::inst().closeModalWait();
}

void RolesPanel::onQueue(XDataEvent& event) {
    if (!stage()) return;
    GamePort::inst().closeModalWait();
    // Anything below 1 is worded as under a minute, so the player never reads "0 minutes".
    const int minutes = event.data["time"].integer();
    const std::string wait = minutes < 1 ? Texts::text("under_a_minute") : Texts::text("n_minutes", minutes);
    auto leave = [] {
        // Else the place in the queue would lead into the game after all.
        GameLine::inst().client().close();
        EntryUI::inst().doChooseArea();
    };
    // The box's one button leaves the queue. Each new position replaces text and function, and
    // onRoles() closes the box without running `leave`.
    MiniDialogs::inst().messageBox(Texts::text("queue", event.data["no"].integer(), wait), leave, true,
                                   Texts::text("leave_queue"));
}

void RolesPanel::onCreated(const std::string& name) {
    // Kept for onRoles(), which starts the role of this name when the list arrives.
    iNewRole = utf::lower(name);
    GamePort::inst().showModalWait(WaitKind::CONNECTING);
    GameLine::inst().sendWelcome();
}

// ---- the roles

static std::string lastLogin(const Value& role) {
    // Zero, a negative time or a failed conversion all read as "none". Years count from 1900 and
    // months from 0 in std::tm, so tm_year 112 and tm_mon 4 give 2012-5.
    const std::time_t seconds = role["vt"].integer64();
    std::tm time{};
    if (seconds <= 0 || !localtime_r(&seconds, &time)) return Texts::text("none");
    return game::UtilsStr::formatString("{0}-{1}-{2} {3}:{4}:{5}", time.tm_year + 1900, time.tm_mon + 1, time.tm_mday,
                                        time.tm_hour, time.tm_min, time.tm_sec);
}

void RolesPanel::showSlot(int slot) {
    auto* card = iSelect->need<Container>(nameOf("r", slot));
    const bool taken = slot < int(iRoles.size());
    card->setVisible(taken);
    iSelect->need<DisplayObject>(nameOf("c", slot))->setVisible(!taken);
    // A free slot keeps the old contents of its card, which is hidden.
    if (!taken) return;
    const Value& role = iRoles[slot];
    // Two frames to a faction, one for each sex: faction 1, sex 1 is frame 1, faction 2, sex 1 is
    // frame 3 and faction 3, sex 2 is frame 6. Both numbers have to start at 1.
    card->need<Clip>("image")->gotoAndStop((role["fc"].integer() - 1) * 2 + role["se"].integer());
    fill(*card, {{"txtTitle", role["na"]},
                 {"txtLevel", Texts::g["faction_names"][role["fc"].integer()].str() + " " +
                                  Texts::text("level_n", role["lv"].integer())}});
    card->need<TextField>("txtDesc")->setMarkup(Texts::text("last_login") + "<br/>" + lastLogin(role));
}

void RolesPanel::chooseSlot(int slot) {
    // onStart() comes here with slot 0, so the start button creates a role when there is none.
    if (slot < int(iRoles.size()))
        start(iRoles[slot]);
    else
        showCreate();
}

void RolesPanel::onDelete(int slot) {
    if (slot >= int(iRoles.size())) return;
    // By then the roles may stand in other slots.
    GamePort::inst().confirm(Texts::text("delete_role_confirm"), [id = iRoles[slot]["id"].str()] {
        GamePort::inst().showModalWait(WaitKind::WAITING);
        GameLine::inst().sendRemoveRole(id);
    });
}

void RolesPanel::start(const Value& role) {
    if (!role["locked"].truthy()) return login(role);
    // The dialog is reused, so the last password is wiped. The role travels in its user data,
    // where onPassword() picks it up.
    iPwdDialog->form()->setText("pwd", "");
    iPwdDialog->setUserData("role", role);
    iPwdDialog->show();
}

void RolesPanel::onPassword() {
    iPwdDialog->hide();
    const std::string password = iPwdDialog->form()->getText("pwd");
    const Value role = iPwdDialog->getUserData("role");
    if (!role.record()) return;
    // An empty password takes off any "r_key" that the record already has, instead of making a
    // digest of nothing.
    if (password.empty())
        role.record()->remove("r_key");
    else
        role.record()->set("r_key", partner::md5(partner::md5(role["id"].str() + password) + core::AccountInfo::key));
    login(role);
}

void RolesPanel::login(const Value& role) {
    // loginEnty() is given no role, so the choice has to be stored before the call.
    mv::Player::roleData = role;
    GamePort::inst().showModalWait(WaitKind::LOGGING);
    GameLine::inst().loginEnty();
}

}  // namespace ui
