/*
 * Runs one request through the events of a socket: send() connects, onConnected() writes the text
 * and starts the silence timer, and onData() looks for the end mark. Success and failure both call
 * close() first and dispatch last, so a listener can call send() again from its handler. alive_
 * refers to the object itself while the request runs.
 */
#include "game/utils/SimpleTcpRequest.h"

namespace game {

namespace {
constexpr size_t longestAnswer = 1 << 20;
constexpr double longestSilence = 30000;
}  // namespace

void SimpleTcpRequest::send(const std::string& host, int port, const std::string& text, const std::string& endMark) {
    close();
    text_ = text;
    endMark_ = endMark;
    data_.clear();
    alive_ = this;
    socket_ = make<TcpSocket>();
    socket_->listen(TcpSocket::CONNECTED, {this, &SimpleTcpRequest::onConnected});
    socket_->listen(TcpSocket::DATA, {this, &SimpleTcpRequest::onData});
    socket_->listen(TcpSocket::CLOSED, {this, &SimpleTcpRequest::onClosed});
    socket_->listen(Event::ERROR, {this, &SimpleTcpRequest::onFailed});
    socket_->connect(host, port);
}

void SimpleTcpRequest::close() {
    // Held in a local, the reference lasts to the end of this function; dropped sooner, it could
    // destroy the object while its members are in use.
    Ref<Object> alive = std::move(alive_);
    if (silence_) silence_->stop();
    if (Ref<TcpSocket> socket = std::exchange(socket_, nullptr)) socket->close();
}

void SimpleTcpRequest::onConnected() {
    // The timer starts only here, so it does not count the time that connecting takes.
    silence_ = make<SystemTimer>(longestSilence, Delegate<void()>(this, &SimpleTcpRequest::onSilence));
    silence_->start();
    socket_->write(bytesOf(text_));
    socket_->flush();
}

void SimpleTcpRequest::onData() {
    silence_->stop();
    silence_->start();
    const std::string_view received = textOf(socket_->received());
    // The last mark counts: an answer that holds several is kept up to the last one received.
    const size_t mark = received.rfind(endMark_);
    if (mark == received.npos) {
        if (received.size() > longestAnswer) fail("the answer is too long");
        return;
    }
    data_ = received.substr(0, mark + endMark_.size());
    // close() gives up alive_, so this reference has to carry the object through dispatch().
    Ref<Object> alive(this);
    close();
    dispatch(Event::COMPLETE);
}

void SimpleTcpRequest::fail(const std::string& text) {
    auto error = make<ErrorEvent>(text);  // the text may be the socket's
    Ref<Object> alive(this);
    close();
    dispatch(error);
}

}  // namespace game
