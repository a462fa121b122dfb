#pragma once
#include <string>

#include "core/Packet.h"
#include "practice/server/Tcp.h"

namespace practice {

using core::Packet;

class GameServer;

// A client that speaks the game protocol.
class Session : public Connection {
public:
    // What goes wrong on request, because clients break there. Each happens once, to the next message.
    struct Faults {
        double delay = 0;       // every message comes so many milliseconds late
        bool swapNext = false;  // the next two messages change places
        int cutNextAfter = -1;  // of the next message only so many bytes come, then the line is dead
    };
    Faults faults;

    // Who plays on this connection, and the state of his login.
    std::string account, area, role;
    bool entered = false;
    bool redirected = false;  // his client goes to another line and ends this one by itself

    // The request that is being answered, as it came, and whether a result has refused it.
    Bytes frame;
    bool refused = false;

    void send(int command, const Packet& body = {});
    void sendJson(int command, const Value& body);
    // The result of a request, as the client's screens get it.
    void result(int request, int code, const std::string& message = "");
    // With what else the screen is told.
    void result(int request, int code, const std::string& message, const Ref<Record>& more);

private:
    friend class GameServer;
    void receive(ByteView bytes) override;
    void onOpened() override;
    void onLeft() override;
    void onClosed() override;

    Weak<GameServer> server_;
    Bytes received_, heldBack_;
    Packet request_;
};

}  // namespace practice
