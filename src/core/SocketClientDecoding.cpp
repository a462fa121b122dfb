/*
 * Picks the member function that reads a received command's body, runs it and logs what goes
 * wrong. The decoders work on shared members that notifyData fills in first: the current message
 * name, the packet and the trace text. Results leave as events through publish and dispatch, or as
 * queued updates for things read by readJsonThing. A reply to a request is dispatched twice, first
 * under a common name and then under that of the request.
 */
#include <array>

#include "core/GameConfig.h"
#include "core/SocketClient.h"
#include "game/Logger.h"
#include "stage/loop/Loop.h"

// How a frame finds its decoder, and the messages of the login.
namespace core {

using game::Logger;

namespace {

// The short keys of world messages, renamed at every depth while they are read.
const Record& thingsKeyMap() {
    // Built on the first call and never freed, so the reference stays valid during shutdown too.
    // Several short forms may lead to one long key: fc and fct both become faction.
    static const auto& map = *new Record{
        {"x", "pos_x"},     {"y", "pos_y"},    {"na", "name"},         {"ttl", "title"},       {"fc", "faction"},
        {"fct", "faction"}, {"lv", "lvl"},     {"mhp", "max_hp"},      {"mmp", "max_mp"},      {"ehp", "eff_hp"},
        {"emp", "eff_mp"},  {"mxq", "max_xq"}, {"dea", "dead"},        {"sf", "self"},         {"psn", "personality"},
        {"tid", "team_id"}, {"sh", "shell"},   {"ex", "exp"},          {"uex", "upgrade_exp"}, {"uexp", "upgrade_exp"},
        {"eqs", "equips"},  {"sta", "status"}, {"own", "owner"},       {"sty", "style"},       {"bl", "belong"},
        {"ki", "kill"},     {"tk", "task"},    {"oct", "corpse_type"}, {"oid", "org_rid"},     {"ona", "org_name"},
        {"kir", "killer"},  {"ted", "to_eid"}, {"icn", "icon"},        {"ft", "fb_time"},      {"dsc", "desc"},
        {"mny", "money"},
    };
    return map;
}

void logBroken(Name message, const std::exception& error) {
    Logger::print("Packet error!(" + message.text() + ")\n" + error.what(), Logger::TYPE_SOCKET,
                  Logger::SEVERITY_ERROR);
}

}  // namespace

SocketClient::Decoder SocketClient::decoder(int command) {
    static const auto table = [] {
        std::array<Decoder, CsKeys::Names::limit> decoders{};
// std::get needs its index at compile time, so a message number at or above the limit stops the
// build instead of writing past the table. Slots that get no decoder stay null.
#define X(name) std::get<CsKeys::ACMD_##name>(decoders) = &SocketClient::f_ACMD_##name;
        DECODED_MESSAGES(X)
#undef X
        return decoders;
    }();
    return command < static_cast<int>(table.size()) ? table[static_cast<size_t>(command)] : nullptr;
}

void SocketClient::notifyData(int command, Packet& packet) {
    curCmdName = CsKeys::ACMD_NAMES[command];
    response = &packet;
    Decoder decode = decoder(command);
    // A command with a name but no decoder of its own is read as JSON; one without a name is
    // dropped.
    if (!decode && !curCmdName.empty()) decode = &SocketClient::decodeAny;
    if (!decode) {
        if (Logger::active()) Logger::print(std::to_string(command) + " (NO SERVICE)", Logger::TYPE_SOCKET);
        return;
    }
    // An empty trace still logs the message name. A decoder that resets the trace suppresses the
    // line altogether.
    traceMsg = "";
    // A broken message is dropped; the connection goes on with the next one.
    try {
        (this->*decode)();
    } catch (const std::exception& error) {
        if (GameConfig::DEBUGGER) throw;
        logBroken(curCmdName, error);
    }
    if (traceMsg && Logger::active()) Logger::print(curCmdName.text() + " " + *traceMsg, Logger::TYPE_SOCKET);
    curCmdName = {};
}

void SocketClient::handOn(Name message, const std::function<void()>& call) {
    try {
        call();
    } catch (const std::exception& error) {
        if (GameConfig::DEBUGGER) throw;
        logBroken(message, error);
        // The bare throw passes on the exception being handled, so this call has to stay inside
        // the catch block.
        Loop::inst().guard([] { throw; });
    }
}

void SocketClient::decodeAny() { publish(response->readJSON()); }

// Reads and sends nothing. With no decoder of its own, the command would fall to decodeAny, which
// parses the body as JSON.
void SocketClient::f_ACMD_ACTIVE() {}

void SocketClient::f_ACMD_ROLES() { publish(response->readJSON()); }

void SocketClient::f_ACMD_RET() {
    auto result = make<Record>();
    int request = response->readUnsignedShort();
    result->set("rcmd", request);
    result->set("code", response->readUnsignedByte());
    result->set("msg", response->readString());
    Name name = CsKeys::QCMD_NAMES[request];
    if (Logger::active()) traceMsg = name.text() + "," + result->str("code") + "," + result->str("msg");
    publishResult(name, result);
}

void SocketClient::f_ACMD_RET_EXT() {
    Value body = response->readJSON();
    // Points into body, which has to stay alive as long as result is used.
    Record* result = body.record();
    if (!result) throw Error("a result that is no object");
    // A missing code counts as 0, so listeners find the key either way.
    if (result->get("code").isNothing()) result->set("code", 0);
    Name name = CsKeys::QCMD_NAMES[result->integer("rcmd", -1)];
    if (Logger::active()) traceMsg = name.text() + "," + result->str("code") + "," + result->str("msg");
    if (result->flag("do_cmd")) handOn(curCmdName, [&] { MainHandlerPort::inst().showCommandBuyWindow(*result); });
    publishResult(name, body);
}

// A request number without a name sends nothing, not even the common RESULT event, which otherwise
// goes first.
void SocketClient::publishResult(Name request, const Value& result) {
    if (request.empty()) return;
    dispatch(RESULT, result);
    dispatch(request, result);
}

void SocketClient::f_ACMD_REDIRECT() {
    auto redirect = make<Record>();
    redirect->set("host1", response->readString());
    redirect->set("host2", response->readString());
    redirect->set("port", response->readUnsignedShort());
    redirect->set("id", response->readString());
    redirect->set("mid", response->readString());
    redirect->set("time", response->readInt());
    redirect->set("ckey", response->readString());
    redirect->set("param", response->readString());
    dispatch(curCmdName, redirect, false);
}

void SocketClient::f_ACMD_THINGS() {
    // Taken before the read, which uses up the bytes.
    size_t size = response->bytesAvailable();
    Value things = response->readJSON(&thingsKeyMap());
    if (Logger::active()) traceMsg = things["eid"].str() + " " + std::to_string(size);
    dispatch(curCmdName, things, false);
}

void SocketClient::f_ACMD_SYNC_ROLE() { publish(response->readJSON(&thingsKeyMap())); }

void SocketClient::readJsonThing(WorldUpdate update) {
    Value thing = response->readJSON(&thingsKeyMap());
    if (Logger::active()) traceMsg = thing["id"].str();
    queue(update, {thing});
}

}  // namespace core
