/*
 * Runs one thread that accepts connections and one more for each connection, which plays the
 * script and then closes the handle. The peers stay in a list until the server ends, so the
 * references their threads hold remain valid. The mutex guards script_ and the closing of handles.
 */
#include "support/TcpServer.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>

namespace test {

std::string TcpServer::Peer::read(size_t size) {
    std::string bytes(size, '\0');
    size_t done = 0;
    while (done < size) {
        ssize_t part = ::recv(handle_, bytes.data() + done, size - done, 0);
        if (part <= 0) break;
        done += static_cast<size_t>(part);
    }
    bytes.resize(done);
    return bytes;
}

// Goes byte by byte so that nothing behind the mark is swallowed; the next read starts right
// there. If the client closes early, the result lacks the mark.
std::string TcpServer::Peer::readTo(std::string_view mark) {
    std::string bytes;
    while (!bytes.ends_with(mark)) {
        std::string next = read(1);
        if (next.empty()) break;
        bytes += next;
    }
    return bytes;
}

void TcpServer::Peer::write(std::string_view bytes) {
    while (!bytes.empty()) {
        // May take only a part, hence the loop. Without MSG_NOSIGNAL, writing to a client that has
        // gone would end the whole process by a signal.
        ssize_t part = ::send(handle_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (part <= 0) return;
        bytes.remove_prefix(static_cast<size_t>(part));
    }
}

void TcpServer::Peer::stall() {
    // Waits for the hang-up alone, so bytes that arrive do not end the stall.
    pollfd gone{handle_, POLLRDHUP, 0};
    ::poll(&gone, 1, -1);
}

void TcpServer::Peer::reset() {
    // Closing sends a reset with this setting; the handle itself is closed with the peer.
    linger now{1, 0};
    ::setsockopt(handle_, SOL_SOCKET, SO_LINGER, &now, sizeof now);
    // Putting a fresh socket in place of the handle closes the connection now, yet keeps the
    // number taken until the script's thread closes it.
    int twin = ::socket(AF_INET, SOCK_STREAM, 0);
    ::dup2(twin, handle_);
    ::close(twin);
}

TcpServer::TcpServer(Script script, const std::string& host, int port) : script_(std::move(script)) {
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    hints.ai_flags = AI_NUMERICHOST;
    if (::getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        throw std::runtime_error("no such address: " + host);
    listener_ = ::socket(found->ai_family, SOCK_STREAM, 0);
    int yes = 1;
    ::setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    bool listening = ::bind(listener_, found->ai_addr, found->ai_addrlen) == 0 && ::listen(listener_, 64) == 0;
    ::freeaddrinfo(found);
    if (!listening) throw std::runtime_error("cannot listen on " + host);
    // With port 0 the system chooses during bind, so the real port has to be asked for.
    sockaddr_in6 bound{};  // the port lies in the same place in both kinds of address
    socklen_t size = sizeof bound;
    ::getsockname(listener_, reinterpret_cast<sockaddr*>(&bound), &size);
    port_ = ntohs(bound.sin6_port);
    thread_ = std::thread([this] { accept(); });
}

TcpServer::~TcpServer() {
    // Set before the shutdown, so that the accept loop finds it when it wakes. Once that thread is
    // joined, peers_ grows no more.
    ending_ = true;
    ::shutdown(listener_, SHUT_RDWR);
    thread_.join();
    ::close(listener_);
    for (Peer& peer : peers_) {
        {
            // Keeps the handle from being closed between check and shutdown. It must be released
            // before the join, because the peer's thread needs the same lock to finish.
            std::lock_guard lock(mutex_);
            if (peer.handle_ >= 0) ::shutdown(peer.handle_, SHUT_RDWR);
        }
        peer.thread_.join();
    }
}

void TcpServer::setScript(Script script) {
    std::lock_guard lock(mutex_);
    script_ = std::move(script);
}

void TcpServer::accept() {
    while (!ending_) {
        int handle = ::accept(listener_, nullptr, nullptr);
        if (handle < 0) continue;
        int yes = 1;
        ::setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
        ++connections_;
        Peer& peer = peers_.emplace_back();
        peer.handle_ = handle;
        // Covers the copy of script_, which setScript may be replacing; a running connection keeps
        // the script it started with.
        std::lock_guard lock(mutex_);
        peer.thread_ = std::thread([this, &peer, script = script_] {
            script(peer);
            std::lock_guard lock(mutex_);
            ::close(peer.handle_);
            peer.handle_ = -1;
        });
    }
}

}  // namespace test
