/*
 * Takes in connections as sessions and passes each command to the one answer registered for it. A
 * fault planned for the command comes first, and a command with neither gets no reply from here.
 */
#include "practice/server/GameServer.h"

#include "core/CsKeys.h"

namespace practice {

void GameServer::closeAll() {
    // Goes through a copy, so that the loop holds even if closing a session changes the list.
    for (const Ref<Session>& session : std::vector<Ref<Session>>(sessions_)) session->close();
}

void GameServer::on(int command, Answer answer) {
    if (answers_.emplace(command, std::move(answer)).second) return;
    core::CsKeys::build();
    throw Error("two answers to " + core::CsKeys::QCMD_NAMES[command].text());
}

Ref<Connection> GameServer::admit() {
    if (refusing) return {};
    auto session = make<Session>();
    session->server_ = this;
    sessions_.push_back(session);
    return session;
}

void GameServer::answer(Session& session, int command, Packet& body) {
    heard.push_back(command);
    // Taking the fault out makes it strike once: the next command of that number gets its ordinary
    // answer.
    if (auto fault = faults.extract(command)) {
        if (fault.mapped() == Fault::refuse) session.result(command, 1, "服务器拒绝了请求");
        if (fault.mapped() == Fault::babble) {
            Packet nonsense;
            nonsense.writeByte(255);
            session.send(core::CsKeys::ACMD_ROLES, nonsense);
        }
        return;
    }
    auto found = answers_.find(command);
    if (found != answers_.end()) found->second(session, body);
}

}  // namespace practice
