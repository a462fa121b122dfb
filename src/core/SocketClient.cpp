/*
 * Turns requests into packets for the server and hands events to the listeners. Requests are built
 * in the one iRequest, which each sender clears first. Events are delivered at once or, if
 * pausable, held while the dispatcher is paused. The connection can be exchanged for that of
 * another client; the callback and the keep-alive timer then follow it.
 */
#include "core/SocketClient.h"

#include <cmath>

#include "core/Deal.h"
#include "core/GameConfig.h"
#include "core/RequestLayouts.h"
#include "game/Logger.h"
#include "stage/display/Stage.h"
#include "stage/input/PointerInput.h"

namespace core {

using game::Cell;
using game::Logger;

const Name SocketClient::CONNECTED = "SC_Connected", SocketClient::DISCONNECTED = "SC_Disconnected",
           SocketClient::SWAPPED = "SC_Swapped", SocketClient::RESULT = "SC_Result";

namespace {

constexpr double keepAlivePeriod = 60000;

// Numbers are cut toward zero and wrapped, as the servers expect of a field that is too narrow.
int32_t wrapped(const Value& value) {
    double number = value.num();
    if (!std::isfinite(number)) return 0;
    constexpr double range = 4294967296.0;
    double rest = std::fmod(std::trunc(number), range);
    // Goes through int64_t because a negative double can't be converted straight to an unsigned
    // type. -1 stays -1, 4294967297 becomes 1, and 300 in a byte field ends as 44.
    return static_cast<int32_t>(static_cast<uint32_t>(static_cast<int64_t>(rest)));
}

// A list within one field is its elements, joined by commas.
std::string textForm(const Value& value) {
    const List* list = value.list();
    if (!list) return value.str();
    std::string text;
    for (size_t i = 0; i < list->size(); ++i) text += (i ? "," : "") + list->get(i).str();
    return text;
}

void writeText(Packet& packet, const Value& value) {
    // Here a list spreads over several fields and only an inner list is joined: [1,[2,3]] writes
    // "1" and "2,3". An empty list writes no field at all.
    if (const List* list = value.list())
        for (const Value& item : *list) packet.writeString(textForm(item));
    else
        packet.writeString(value.str());
}

void writeTyped(Packet& packet, const Value& value, FieldType type) {
    switch (type) {
        case T_BYTE:
            return packet.writeByte(wrapped(value));
        case T_SHORT:
            return packet.writeShort(wrapped(value));
        case T_INT:
            return packet.writeInt(wrapped(value));
        case T_LONG:
            return packet.writeLong(value.num());
        case T_OBJECT:
            return packet.writeJSON(value);
        case T_STRING:
            // A value that isn't truthy still takes its length byte, so the fields after it keep
            // their place.
            return packet.writeString(value.truthy() ? textForm(value) : std::string());
    }
}

void logSent(const std::string& what) { Logger::print("send " + what, Logger::TYPE_SOCKET, Logger::SEVERITY_DEBUG); }

}  // namespace

void SocketClient::onMade() {
    iConnection = make<SocketConnection>();
    iConnection->setCallback(this);
    // The client lives for the whole run, and so may its timer.
    iTimer = make<SystemTimer>(keepAlivePeriod, Delegate<void()>(this, &SocketClient::keepAlive));
}

void SocketClient::dispatch(Name type, Value data, bool pausable) {
    if (dispatcherPaused && pausable)
        cachedEvents.push_back(make<XDataEvent>(type, std::move(data)));
    else if (hasListener(type))
        tell(make<XDataEvent>(type, std::move(data)));
}

void SocketClient::tell(const Ref<XDataEvent>& event) {
    handOn(curCmdName.empty() ? event->type() : curCmdName, [&] { EventDispatcher::dispatch(event); });
}

void SocketClient::continueDispatcher() {
    dispatcherPaused = false;
    std::vector<Ref<XDataEvent>> held = std::move(cachedEvents);
    cachedEvents.clear();
    const int period = heldPeriod_;
    for (size_t i = 0; i < held.size(); ++i) {
        tell(held[i]);
        // A listener may close or reconnect, which drops the held events and changes the count.
        // This is checked before the pause, so that dropped events are neither delivered nor put
        // back.
        if (heldPeriod_ != period) return;
        // With A, B and C held, if the listener of A pauses and D arrives, B and C are put in
        // front of D.
        if (dispatcherPaused) {
            // A listener paused again: what is left comes before what has been held since.
            cachedEvents.insert(cachedEvents.begin(), held.begin() + static_cast<ptrdiff_t>(i) + 1, held.end());
            return;
        }
    }
}

void SocketClient::dropHeldEvents() {
    // The pause goes with the events, or a new connection would start with its messages held.
    dispatcherPaused = false;
    cachedEvents.clear();
    ++heldPeriod_;
}

void SocketClient::connect() {
    iTimer->stop();
    dropHeldEvents();
    iConnection->connect();
}

void SocketClient::close() {
    iTimer->stop();
    dropHeldEvents();
    iConnection->disconnect();
}

void SocketClient::swapConnection(SocketClient& other) {
    // Keeps this client's connection alive while adopt overwrites the member.
    Ref<SocketConnection> mine = iConnection;
    adopt(other.iConnection);
    other.adopt(mine);
    for (SocketClient* client : {this, &other}) client->dispatch(SWAPPED, {}, false);
}

void SocketClient::adopt(Ref<SocketConnection> connection) {
    iConnection = std::move(connection);
    iConnection->setCallback(this);
    // A swap brings no CONNECTED, so the timer is set by the state of the connection taken over.
    if (iConnection->connected())
        iTimer->start();
    else
        iTimer->stop();
}

void SocketClient::keepAlive() { sendRequest(CsKeys::QCMD_ACTIVE); }

void SocketClient::notifyConnected() {
    iTimer->start();
    dispatch(CONNECTED, {}, false);
}

void SocketClient::notifyDisconnected(int reason) {
    iTimer->stop();
    dropHeldEvents();
    // Told last, when the timer and the held events are gone, so a listener can connect again at
    // once without losing anything to this cleanup.
    dispatch(DISCONNECTED, reason, false);
}

void SocketClient::send(int command, const std::vector<Value>& arguments) {
    iRequest.clear();
    const RequestLayout* layout = requestLayout(command);
    for (size_t i = 0; i < arguments.size(); ++i) {
        // Arguments beyond the layout are texts: a layout of one T_INT with 5 and "a" writes four
        // bytes, then a text of length 1.
        if (!layout)
            writeText(iRequest, arguments[i]);
        else
            writeTyped(iRequest, arguments[i], i < layout->size() ? (*layout)[i] : T_STRING);
    }
    iConnection->sendRequest(command, iRequest.bytes());
    logSent(CsKeys::QCMD_NAMES[command].text());
    // The second tap of a double tap would deal once more.
    const Deal* deal = Deal::find(command, arguments);
    if (deal && deal->kind != Deal::LOOT) Stage::inst().pointerInput().settleTap();
}

void SocketClient::sendMove(Mover kind, const std::vector<Cell>& path) {
    if (path.empty()) return;
    // Indexed by the Mover values, so the order has to match that enum.
    constexpr CsKeys::Client commands[] = {CsKeys::QCMD_MOVE, CsKeys::QCMD_PET_MOVE, CsKeys::QCMD_MOUNTS_MOVE};
    // Two bits an axis: 0 stays, 1 goes forward, 2 goes back. An x code of 3 ends the path.
    constexpr int pathEnd = 3;
    // Only the direction is kept, so a gap of several cells would go out as one step.
    auto code = [](int32_t from, int32_t to) { return to > from ? 1 : to < from ? 2 : 0; };
    iRequest.clear();
    iRequest.writeShort(path[0].x);
    iRequest.writeShort(path[0].y);
    for (size_t i = 1; i < path.size(); i += 2) {
        auto step = [&](size_t to) { return code(path[to - 1].x, path[to].x) | code(path[to - 1].y, path[to].y) << 2; };
        // The first step takes the low four bits, the second the high four. The path (5,5), (6,5),
        // (6,4) gives 1 and 8, so 1 | 8 << 4 = 129. With the first step alone it is 1 | 3 << 4 =
        // 49. An even number of steps carries no end code.
        iRequest.writeByte(step(i) | (i + 1 < path.size() ? step(i + 1) : pathEnd) << 4);
    }
    iConnection->sendRequest(commands[static_cast<int>(kind)], iRequest.bytes());
}

void SocketClient::sendJump(Cell to, const std::string& scene) {
    iRequest.clear();
    iRequest.writeShort(to.x);
    iRequest.writeShort(to.y);
    iRequest.writeString(scene);
    logSent("QCMD_JUMP " + std::to_string(to.x) + "," + std::to_string(to.y) + " " + scene);
    iConnection->sendRequest(CsKeys::QCMD_JUMP, iRequest.bytes());
}

namespace {
constexpr int groundTarget = 5;

void logAttack(int attackerType, int attackerIndex, int targetIndex, const std::string& target,
               const std::string& skill) {
    logSent("QCMD_ATTACK " + std::to_string(attackerType) + "/" + std::to_string(attackerIndex) + "+" + skill + "->" +
            target + "/" + std::to_string(targetIndex));
}
}  // namespace

void SocketClient::sendAttack(int attackerType, int attackerIndex, int targetType, int targetIndex,
                              const std::string& target, const std::string& skill) {
    iRequest.clear();
    iRequest.writeByte(attackerType);
    iRequest.writeByte(targetType);
    iRequest.writeString(target);
    iRequest.writeString(skill);
    logAttack(attackerType, attackerIndex, targetIndex, target, skill);
    iConnection->sendRequest(CsKeys::QCMD_ATTACK, iRequest.bytes());
}

void SocketClient::sendAttack(int attackerType, int attackerIndex, Cell target, const std::string& skill) {
    iRequest.clear();
    iRequest.writeByte(attackerType);
    // Stands where the other overload writes its target type; two coordinates then follow in place
    // of the target text.
    iRequest.writeByte(groundTarget);
    iRequest.writeShort(target.x);
    iRequest.writeShort(target.y);
    iRequest.writeString(skill);
    logAttack(attackerType, attackerIndex, 0, std::to_string(target.x) + "," + std::to_string(target.y), skill);
    iConnection->sendRequest(CsKeys::QCMD_ATTACK, iRequest.bytes());
}

}  // namespace core
