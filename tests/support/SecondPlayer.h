#pragma once
#include <vector>

#include "core/SocketConnection.h"
#include "practice/server/World.h"
#include "support/TestStage.h"

namespace test {

// Another player on the servers of a test, beside its game. A process holds one client, so he plays by bare frames:
//
//     test::Play play;
//     test::SecondPlayer other(play, *play.servers, "u2");
//     other.ask(CsKeys::QCMD_ADD_FRIEND, {"u1"});
//     EXPECT_EQ(other.next(CsKeys::ACMD_CHAT_MSG).readByte(), 0);
class SecondPlayer : core::SocketConnCallback {
public:
    // Logs the role in as a client does; he stands in his first scene then.
    SecondPlayer(TestStage& stage, practice::World& servers, const std::string& role);
    ~SecondPlayer();

    void send(int command, const core::Packet& body = {});
    // A request that consists of texts.
    void ask(int command, std::initializer_list<std::string_view> texts);
    // The first message of this kind that has come since the last one he took; a test fails when none comes.
    core::Packet next(int command);
    stage::Value nextJson(int command) { return next(command).readJSON(); }

    // What he saw of his scene as he came: the message ACMD_THINGS.
    stage::Value things;

private:
    struct Message {
        int command;
        core::Packet body;
    };

    void connect(int port);
    void notifyConnected() override {}
    void notifyDisconnected(int) override {}
    void notifyData(int command, core::Packet& packet) override { heard_.push_back({command, packet}); }

    TestStage& stage_;
    const stage::Ref<core::SocketConnection> connection_;
    std::vector<Message> heard_;
};

}  // namespace test
