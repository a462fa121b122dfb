#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/Packet.h"
#include "stage/net/TcpSocket.h"

namespace core {

// How a connection reports to its owner.
class SocketConnCallback {
public:
    // Why a connection ended.
    static constexpr int CONNECT_FAILED = 0, CONNECTION_LOST = 1;

    virtual void notifyConnected() = 0;
    virtual void notifyDisconnected(int reason) = 0;
    // One whole frame; the packet is the connection's own and is used again for the next one.
    virtual void notifyData(int command, Packet& packet) = 0;

protected:
    ~SocketConnCallback() = default;
};

// One TCP connection to a game server: tries a list of ports, cuts what arrives into frames and sends
// frames. It knows nothing of commands but their number.
class SocketConnection : public Object {
public:
    // The ports are shared with the caller: the one that worked moves to the front.
    using Ports = std::shared_ptr<std::vector<int>>;

    void setServer(const std::string& host, Ports ports);
    SocketConnCallback* callback() const { return callback_; }
    void setCallback(SocketConnCallback* callback) { callback_ = callback; }
    bool connected() const { return iConnected; }
    bool connecting() const { return iConnecting; }

    // Ends in one notifyConnected, or in one notifyDisconnected once every port has failed.
    void connect();
    // Reports nothing.
    void disconnect();
    // Dropped while not connected.
    void sendRequest(int command, ByteView body);

protected:
    void onMade() override;

private:
    void onConnected();
    void onClosed();
    void onError(ErrorEvent& error);
    void onData();
    void tryNextPort();
    void lost();
    void log(const char* what) const;

    Ref<TcpSocket> socket_;
    Packet inbound_;
    bool iConnecting = false, iConnected = false;
    std::string host_;
    Ports ports_ = std::make_shared<std::vector<int>>();
    size_t portIndex_ = 0;
    SocketConnCallback* callback_ = nullptr;
};

}  // namespace core
