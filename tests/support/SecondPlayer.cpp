/*
 * Walks a client through the login by hand: first at the entry port, which answers with a
 * redirect, then at the port named there, with the ticket from that answer. Messages gather in
 * heard_ through notifyData, and next() takes them out again. Connecting and waiting both go
 * through stage_.until, so the virtual clock of the test's own game moves on meanwhile.
 */
#include "support/SecondPlayer.h"

#include <algorithm>

#include "core/CsKeys.h"

namespace test {

using namespace stage;
using core::CsKeys;
using core::Packet;

SecondPlayer::SecondPlayer(TestStage& stage, practice::World& servers, const std::string& role)
    : stage_(stage), connection_(make<core::SocketConnection>()) {
    constexpr int version = 256;
    const practice::Role* played = servers.find(role);
    if (!played) throw Error("there is no role " + role);
    connection_->setCallback(this);

    connect(servers.entry->port());
    Packet welcome;
    welcome.writeShort(version);
    welcome.writeString(practice::World::keyOf(played->account));
    send(CsKeys::QCMD_WELCOME, welcome);
    next(CsKeys::ACMD_ROLES);
    ask(CsKeys::QCMD_LOGIN, {role, ""});

    // Reads must keep the order of the message: two texts that are skipped, the port, then text,
    // text, number and text, which make up the ticket.
    Packet way = next(CsKeys::ACMD_REDIRECT);
    way.readString();
    way.readString();
    const int port = way.readUnsignedShort();
    Packet ticket;
    ticket.writeString(way.readString());
    ticket.writeString(way.readString());
    ticket.writeInt(way.readInt());
    ticket.writeString(way.readString());
    connect(port);
    send(CsKeys::QCMD_ENTER, ticket);
    next(CsKeys::ACMD_ROLES);
    ask(CsKeys::QCMD_LOGIN, {role});
    things = nextJson(CsKeys::ACMD_THINGS);
}

SecondPlayer::~SecondPlayer() {
    // The callback goes first, so that disconnecting cannot call into an object that is being
    // destroyed.
    connection_->setCallback(nullptr);
    connection_->disconnect();
}

void SecondPlayer::connect(int port) {
    connection_->disconnect();
    connection_->setServer("127.0.0.1", std::make_shared<std::vector<int>>(1, port));
    connection_->connect();
    if (!stage_.until([this] { return connection_->connected(); })) throw Error("the second player finds no server");
}

void SecondPlayer::send(int command, const Packet& body) { connection_->sendRequest(command, body.bytes()); }

void SecondPlayer::ask(int command, std::initializer_list<std::string_view> texts) {
    Packet body;
    for (const std::string_view text : texts) body.writeString(text);
    send(command, body);
}

Packet SecondPlayer::next(int command) {
    auto found = heard_.end();
    const auto came = [&] {
        // Searched afresh each time, since a message that arrives may move the vector and leave
        // old iterators dangling.
        found = std::ranges::find(heard_, command, &Message::command);
        return found != heard_.end();
    };
    if (!stage_.until(came)) throw Error("the second player waits in vain for message " + std::to_string(command));
    const Packet body = found->body;
    // Everything before the match goes too: of 5, 7, 5, 9, next(7) leaves 5, 9.
    heard_.erase(heard_.begin(), found + 1);
    return body;
}

}  // namespace test
