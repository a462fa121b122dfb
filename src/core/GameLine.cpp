/*
 * Drives a login from the entry server to a line server and brings the player back when a
 * connection fails. Both clients get their listeners once, in onMade. A redirect opens the second
 * client beside the first, sends the ticket and then the login. What a failure leads to depends on
 * playing_, iQuitType and whether a line is being opened; the ways back end in retry, which hands
 * over to the role selection.
 */
#include "core/GameLine.h"

#include "core/AccountInfo.h"
#include "core/Texts.h"
#include "core/ports/EntryPort.h"
#include "core/ports/GamePort.h"
#include "core/ports/PlayerPort.h"
#include "stage/loop/Loop.h"

namespace core {

namespace {
constexpr int protocolVersion = 256;
std::string text(const char* key) { return Texts::text(key); }
}  // namespace

void GameLine::onMade() {
    iSocketClient = make<SocketClient>();
    iLineSocketClient = make<SocketClient>();

    SocketClient& main = *iSocketClient;
    main.listen(SocketClient::CONNECTED, {this, &GameLine::sendWelcome});
    main.listen(SocketClient::DISCONNECTED, {this, &GameLine::onDisconnected});
    main.addARetListener(CsKeys::QCMD_LOGIN, {this, &GameLine::onLoginResult});
    main.addARetListener(CsKeys::QCMD_REMOVE_ROLE, {this, &GameLine::onRemoveResult});
    main.addACmdListener(CsKeys::ACMD_REDIRECT, {this, &GameLine::onRedirect});

    SocketClient& line = *iLineSocketClient;
    line.listen(SocketClient::CONNECTED, {this, &GameLine::onLineConnected});
    line.listen(SocketClient::DISCONNECTED, {this, &GameLine::onLineDisconnected});
    line.addACmdListener(CsKeys::ACMD_ROLES, {this, &GameLine::onLineRoles});
    line.addACmdListener(CsKeys::ACMD_THINGS, {this, &GameLine::onLineThings});
    line.addARetListener(CsKeys::QCMD_WELCOME, {this, &GameLine::onLineRefused});
    line.addARetListener(CsKeys::QCMD_LOGIN, {this, &GameLine::onLineRefused});
    line.addACmdListener(CsKeys::ACMD_REDIRECT, {this, &GameLine::onRedirect});
}

void GameLine::setServer(const std::string& host, int port) {
    iEntryHost = host;
    // The arguments are a count and a value, so 8000 gives the list {8000}. While this pointer is
    // null, connectEntry throws.
    iEntryPorts = std::make_shared<std::vector<int>>(1, port);
}

void GameLine::connectEntry() {
    if (!iEntryPorts) throw Error("no entry server has been chosen");
    client().connection().setServer(iEntryHost, iEntryPorts);
    client().connect();
}

void GameLine::sendWelcome() { client().sendRequest(CsKeys::QCMD_WELCOME, protocolVersion, AccountInfo::key); }

void GameLine::loginEnty() {
    Value role = PlayerPort::inst().roleData();
    client().sendRequest(CsKeys::QCMD_LOGIN, role["id"], role["r_key"]);
}

void GameLine::sendRemoveRole(const std::string& id, const std::string& password) {
    client().sendRequest(CsKeys::QCMD_REMOVE_ROLE, id, password);
}

void GameLine::sendChangeRole() {
    iLineSocketClient->close();
    // Set before connectionLost, which then goes back to the role selection without asking. That
    // call is made by hand because close reports no DISCONNECTED.
    iQuitType = QUIT_CHANGE_ROLE;
    client().close();
    connectionLost();
}

void GameLine::onLoginResult(XDataEvent& event) {
    GamePort::inst().closeModalWait();
    GamePort::inst().promptResult(event.data, true);
}

void GameLine::onRemoveResult(XDataEvent& event) {
    GamePort::inst().promptResult(event.data, true);
    if (event.data["code"].integer() == 0) sendWelcome();
}

// ---- to the line server

void GameLine::onRedirect(XDataEvent& event) {
    Loop::inst().guard([] { PlayerPort::inst().detach(); });
    // Kept before connecting, since onLineConnected builds its request from this record.
    iEnterData = event.data.record();
    GamePort::inst().showModalWait(WaitKind::CONNECTING);
    auto ports = std::make_shared<std::vector<int>>(1, iEnterData->integer("port"));
    iLineSocketClient->connection().setServer(iEnterData->str("host1"), ports);
    iLineSocketClient->connect();
}

void GameLine::onLineConnected() {
    const Record& ticket = *iEnterData;
    iLineSocketClient->sendRequest(CsKeys::QCMD_ENTER, ticket.get("id"), ticket.get("mid"), ticket.get("time"),
                                   ticket.get("ckey"), ticket.get("param"));
}

void GameLine::onLineRoles() {
    GamePort::inst().showModalWait(WaitKind::LOGGING);
    Value role = PlayerPort::inst().roleData();
    std::string id = PlayerPort::inst().id();
    // Until the first scene stands the world may still remember a character that was not chosen now.
    bool fromEntry = !playing_ || EntryPort::inst().showing();
    // If the world holds id 7 while role 9 is chosen, an empty id goes out with the key of role 9.
    // On a redirect during play the id is sent as it is.
    if (fromEntry && id != role["id"].str()) id.clear();
    iLineSocketClient->sendRequest(CsKeys::QCMD_LOGIN, id, role["r_key"]);
}

void GameLine::onLineThings(XDataEvent& event) {
    // Closing comes before the swap: the line client is left with the closed connection and the
    // main client gets the live one. In the other order close would end the new line.
    client().close();
    client().swapConnection(*iLineSocketClient);
    playing_ = true;
    // A screen that fails must not keep the player out of the world, nor below from the way back.
    if (EntryPort::inst().showing()) Loop::inst().guard([] { GamePort::inst().onLoggedIn(); });
    // The message came in on the line client, so it is dispatched again for the listeners of the
    // main one. onLineThings listens on the line client only and isn't called a second time.
    client().dispatch(event.type(), event.data, false);
}

// ---- losses

bool GameLine::lineOpening() const {
    // Connected counts as well: until the swap, a connected line still has its login ahead.
    const SocketConnection& line = iLineSocketClient->connection();
    return line.connecting() || line.connected();
}

void GameLine::onLineDisconnected() {
    GamePort::inst().closeModalWait();
    lineFailed(text("connect_failed"));
}

void GameLine::onLineRefused(XDataEvent& event) {
    GamePort::inst().closeModalWait();
    iLineSocketClient->close();
    // Before play, with the entry server still connected, showing the result is enough and no way
    // back is needed.
    if (!playing_ && client().connection().connected()) return GamePort::inst().promptResult(event.data, true);
    std::string message = event.data["msg"].str();
    lineFailed(message.empty() ? text("connect_failed") : message);
}

// Where the player stands then: still at the entry server, at none, or on an old line that no longer
// moves the character.
void GameLine::lineFailed(const std::string& reason) {
    if (playing_) {
        // The main client may still be connected to the old line, so the answer is startOver,
        // which closes it; retry closes only the line client.
        askToRetry(reason, [this] { startOver(); });
    } else if (client().connection().connected()) {
        GamePort::inst().alert(reason, "", {});
    } else {
        askToRetry(reason, [this] { retry(); });
    }
}

void GameLine::onDisconnected(XDataEvent& event) {
    if (event.data.integer() == SocketConnCallback::CONNECT_FAILED) {
        GamePort::inst().closeModalWait();
        return askToRetry(text("connect_failed"), [this] { retry(); });
    }
    // The line that is being set up takes over, or reports its own failure.
    if (!lineOpening()) connectionLost();
}

void GameLine::connectionLost() {
    GamePort::inst().closeModalWait();
    leavePlay();
    if (iQuitType == QUIT_CHANGE_ROLE) {
        // Has to come after leavePlay, which turns automatic login on; otherwise the role panel
        // could start the listed role by itself.
        iCanAutoLogin = false;
        return retry();
    }
    askToRetry(text("disconnected"), [this] { retry(); });
}

void GameLine::leavePlay() {
    playing_ = false;
    Loop::inst().guard([] { GamePort::inst().onLoggedOut(); });
    iCanAutoLogin = true;
}

void GameLine::startOver() {
    client().close();
    leavePlay();
    retry();
}

void GameLine::retry() {
    // A prompt can stand while the old line sends the player on once more.
    iLineSocketClient->close();
    // A role change counts for one return only; the next loss asks the player again.
    iQuitType = QUIT_DEFAULT;
    EntryPort::inst().doSelectRole();
}

void GameLine::askToRetry(const std::string& reason, std::function<void()> answer) {
    GamePort::inst().alert(reason, text("retry"), std::move(answer));
}

}  // namespace core
