#pragma once
#include <memory>
#include <string>

#include "core/Packet.h"

struct uv_tcp_s;

namespace practice {

using namespace stage;
using core::Packet;

class GameServer;

// One client of a practice server, from its connection to its end.
class Session : public Object {
public:
    // What goes wrong on request, because clients break there. Each happens once, to the next message.
    struct Faults {
        double delay = 0;       // every message comes so many milliseconds late
        bool swapNext = false;  // the next two messages change places
        int cutNextAfter = -1;  // of the next message only so many bytes come, then the line is dead
    };
    Faults faults;

    // The role that plays on this connection, and the state of its login.
    std::string role;
    bool entered = false;

    void send(int command, const Packet& body = {});
    void sendJson(int command, const Value& body);
    // The result of a request, as the client's screens get it.
    void result(int request, int code, const std::string& message = "");
    void close();

private:
    friend class GameServer;
    void leave();
    void write(Bytes bytes);
    void receive(ByteView bytes);

    Weak<GameServer> server_;
    uv_tcp_s* handle_ = nullptr;
    Bytes received_, heldBack_;
    Packet request_;
};

}  // namespace practice
