#pragma once
#include <string>

#include "stage/base/Bytes.h"
#include "stage/event/EventDispatcher.h"

namespace stage {

// One TCP connection at a time. A connection attempt ends in CONNECTED or ERROR; an open connection
// in CLOSED (the peer ended it) or ERROR, once. close() ends both silently, and so does letting go
// of the socket. Events may do all of that, and connect again.
class TcpSocket : public EventDispatcher {
public:
    static const Name CONNECTED, DATA, CLOSED;

    TcpSocket();
    ~TcpSocket() override;

    // Ends what was open before. The limit covers looking up the name and connecting.
    void connect(const std::string& host, int port, double timeLimit = 20000);
    // What was written before is still handed to the system.
    void close();
    bool connected() const;

    // Queued until flush() or the end of the event in hand; ignored while not connected.
    void write(ByteView bytes);
    void flush();

    // What has arrived and was not taken yet, also after the peer has closed; valid until the event
    // in hand ends. DATA comes again only when more arrives.
    ByteView received() const;
    void take(size_t size);

private:
    class Connection;
    Ref<Connection> connection_;
};

}  // namespace stage
