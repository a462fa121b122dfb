/*
 * Walks a list of ports until one accepts, then turns the socket's byte stream into frames for the
 * callback. The flags iConnecting and iConnected decide what a CLOSED or ERROR event means: the
 * next port while connecting, a lost connection while connected, and nothing when both are false.
 * Both directions use one layout: two bytes of total length, two of command, high byte first, then
 * the body. setCallback() and setServer() belong before connect().
 */
#include "core/SocketConnection.h"

#include "game/Logger.h"

namespace core {

using game::Logger;

namespace {
constexpr size_t headerSize = 4, largestFrame = 0xFFFF;
}

void SocketConnection::onMade() {
    socket_ = make<TcpSocket>();
    socket_->listen(TcpSocket::CONNECTED, {this, &SocketConnection::onConnected});
    socket_->listen(TcpSocket::CLOSED, {this, &SocketConnection::onClosed});
    socket_->listen(TcpSocket::DATA, {this, &SocketConnection::onData});
    socket_->listen(Event::ERROR, {this, &SocketConnection::onError});
}

void SocketConnection::setServer(const std::string& host, Ports ports) {
    host_ = host;
    ports_ = std::move(ports);
    portIndex_ = 0;
}

void SocketConnection::log(const char* what) const {
    int port = portIndex_ < ports_->size() ? (*ports_)[portIndex_] : 0;
    Logger::print(what + host_ + ":" + std::to_string(port), Logger::TYPE_SOCKET);
}

void SocketConnection::connect() {
    socket_->close();
    iConnected = false;
    iConnecting = true;
    log("connecting server ");
    if (portIndex_ < ports_->size())
        socket_->connect(host_, (*ports_)[portIndex_]);
    else
        tryNextPort();
}

void SocketConnection::disconnect() {
    if (iConnected || iConnecting) log("closed ");
    // The flags go down before the socket is closed, so a CLOSED event handled after this finds
    // neither set and reports nothing.
    iConnected = iConnecting = false;
    socket_->close();
}

void SocketConnection::sendRequest(int command, ByteView body) {
    if (!iConnected) return;
    // The length field counts the header too, so a body may have at most 65535 - 4 = 65531 bytes.
    if (body.size() + headerSize > largestFrame) {
        Logger::print("request " + std::to_string(command) + " is too long and was not sent", Logger::TYPE_SOCKET,
                      Logger::SEVERITY_ERROR);
        return;
    }
    size_t length = body.size() + headerSize;
    // A body of 10 bytes gives length 14, sent as 0 and 14. Only the low 16 bits of the command go
    // out.
    const uint8_t header[headerSize] = {static_cast<uint8_t>(length >> 8), static_cast<uint8_t>(length),
                                        static_cast<uint8_t>(command >> 8), static_cast<uint8_t>(command)};
    socket_->write(header);
    socket_->write(body);
    socket_->flush();
}

void SocketConnection::onConnected() {
    log("connected ");
    iConnecting = false;
    iConnected = true;
    // With ports {7001, 7002, 7003} and index 2 the shared list becomes {7003, 7002, 7001}, so
    // index 0 again names the port in use.
    if (!ports_->empty()) std::swap(ports_->front(), (*ports_)[portIndex_]);
    portIndex_ = 0;
    callback_->notifyConnected();
}

void SocketConnection::onClosed() {
    log("disconnected ");
    if (iConnecting)
        tryNextPort();
    else if (iConnected)
        lost();
}

void SocketConnection::onError(ErrorEvent& error) {
    Logger::print("ioError: " + error.text, Logger::TYPE_SOCKET, Logger::SEVERITY_DEBUG);
    if (iConnecting)
        tryNextPort();
    else if (iConnected)
        lost();
}

void SocketConnection::tryNextPort() {
    // An empty list fails this test as well, so connect() then reports CONNECT_FAILED before it
    // returns.
    if (portIndex_ + 1 < ports_->size()) {
        ++portIndex_;
        connect();
        return;
    }
    disconnect();
    callback_->notifyDisconnected(SocketConnCallback::CONNECT_FAILED);
}

void SocketConnection::lost() {
    // The state is cleared first because the callback may call connect() again, which a later
    // disconnect() would undo.
    disconnect();
    callback_->notifyDisconnected(SocketConnCallback::CONNECTION_LOST);
}

void SocketConnection::onData() {
    // Several frames can arrive at once, and a callback may disconnect, so the flag is tested
    // before each one.
    while (iConnected) {
        ByteView waiting = socket_->received();
        if (waiting.size() < 2) return;
        size_t length = static_cast<size_t>(waiting[0] << 8 | waiting[1]);
        if (length < headerSize) {
            // Where the next frame begins can't be known.
            Logger::print("a frame of " + std::to_string(length) + " bytes", Logger::TYPE_SOCKET,
                          Logger::SEVERITY_ERROR);
            return lost();
        }
        // An incomplete frame stays in the socket until more data comes.
        if (waiting.size() < length) return;
        int command = waiting[2] << 8 | waiting[3];
        inbound_.assign(waiting.subspan(headerSize, length - headerSize));
        // The frame is removed before the callback runs, so whatever reads next starts at the
        // following frame.
        socket_->take(length);
        // The owner may change with each frame: a client can hand its connection over.
        callback_->notifyData(command, inbound_);
    }
}

}  // namespace core
