/*
 * Opens a TCP connection over libuv, reads and writes on it, and reports what happens as events.
 * Each connect() makes a Connection that gathers addresses, races attempts over them and keeps the
 * first line that opens; later bytes go through room() and onRead() into a buffer that received()
 * shows and take() shortens. Writes gather in a second buffer until flush(). Every end goes
 * through end(), which clears the pointer back to the socket, so that callbacks still on their way
 * find nobody to tell. Connection must have its timers before the lookup starts, and its outcome
 * comes after connect() has returned.
 */
#include "stage/net/TcpSocket.h"

#include <netinet/tcp.h>
#include <sys/socket.h>
#include <uv.h>

#include <algorithm>
#include <cstring>

#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"

namespace stage {

const Name TcpSocket::CONNECTED = "connected", TcpSocket::DATA = "data", TcpSocket::CLOSED = "closed";

namespace {
// An address that does not answer at once gets company from the next one after so many milliseconds.
constexpr double headStart = 250;
// So long the peer may leave unanswered what was sent, in milliseconds.
constexpr unsigned silenceLimit = 90000;
// The room offered to libuv for each read; room() keeps at least this much free behind to_.
constexpr size_t readSize = 65536;
// More than this is never left untaken by a listener that follows what arrives.
constexpr size_t mostUntaken = 64 << 20;
}  // namespace

// One connection, from the lookup to the end. Its socket lets go of it when it closes; what libuv
// still does for it holds it until then.
class TcpSocket::Connection : public Object {
public:
    Connection(TcpSocket* socket, std::string host, int port, double timeLimit)
        : socket_(socket), host_(std::move(host)), port_(port), timeLimit_(timeLimit) {}

    // Silent: lets go of the timers, the lines and the socket, but leaves buffer_ alone, so
    // received() still works afterwards.
    void end();
    bool open() const { return line_ != nullptr; }
    void write(ByteView bytes);
    void flush();
    ByteView received() const { return ByteView(buffer_).subspan(from_, to_ - from_); }
    // Taking more than there is takes all of it, so from_ cannot pass to_.
    void take(size_t size) { from_ += std::min(size, to_ - from_); }

protected:
    void onMade() override;

private:
    // One attempt, and later the open connection. Both libuv handles point back to it through
    // their data, and its Ref keeps the connection alive until the close callback deletes it.
    struct Line {
        Ref<Connection> connection;
        uv_tcp_t tcp;
        uv_connect_t request;
    };
    struct Lookup {
        Ref<Connection> connection;
        uv_getaddrinfo_t request;
    };
    // Owns the bytes of a write that the system did not accept at once; libuv reads them until the
    // write callback has run.
    struct Write {
        Ref<Connection> connection;
        Bytes bytes;
        uv_write_t request;
    };

    void lookUp();
    void addAddress(const sockaddr* address);
    void tryNext();
    void onConnected(Line* line, int status);
    void onTimeLimit();
    void startReading();
    uv_buf_t room();
    void onRead(ssize_t size);
    void onWriteFailed();

    void stopTimers();
    void dropLine(Line* line);
    void tell(const Ref<Event>& event);
    // The connection is over: lets go of everything and tells it.
    void finish(const Ref<Event>& event);
    void fail(const std::string& reason, int code);
    static std::string describe(int code) { return uv_strerror(code); }

    // Not a Ref, so the socket can go while connected; its destructor calls end(), which sets this
    // to null first.
    TcpSocket* socket_;
    std::string host_;
    int port_;
    double timeLimit_;
    Ref<SystemTimer> limit_, next_;
    std::vector<sockaddr_storage> addresses_;
    // The index of the next address to try. It runs on over failures, so that no entry is tried
    // twice.
    size_t tried_ = 0;
    // What fail() reports when no attempt is left; the initial value serves a lookup that yields
    // no usable address.
    int lastError_ = UV_EAI_NONAME;
    std::vector<Line*> attempts_;
    // Null until one attempt has won, and again after end().
    Line* line_ = nullptr;
    Bytes buffer_;  // its size is the room; [from_, to_) is filled
    size_t from_ = 0, to_ = 0;
    // While this is not empty a flush is already scheduled, so write() schedules one for the first
    // bytes alone.
    Bytes outgoing_;
};

void TcpSocket::Connection::onMade() {
    // Both timers have to exist before lookUp(), as tryNext() and stopTimers() use them without a
    // check.
    limit_ = make<SystemTimer>(timeLimit_, Delegate<void()>(this, &Connection::onTimeLimit));
    next_ = make<SystemTimer>(headStart, Delegate<void()>(this, &Connection::tryNext));
    limit_->start();
    lookUp();
}

// Literal addresses and "localhost" skip the resolver. Each way out, also a bad port, leads to
// tryNext() from the loop: TcpSocket assigns connection_ after this has returned, and an event
// before that would meet a socket without its connection.
void TcpSocket::Connection::lookUp() {
    // The outcome must not come inside connect().
    auto later = [self = Ref<Connection>(this)] { self->tryNext(); };
    if (port_ < 1 || port_ > 65535) {
        lastError_ = UV_EINVAL;
        return Loop::inst().later(later);
    }
    sockaddr_in v4;
    sockaddr_in6 v6;
    // Both loopback addresses are queued, IPv4 first, since a local server may listen on just one
    // of them.
    bool local = host_ == "localhost";
    if (uv_ip4_addr(local ? "127.0.0.1" : host_.c_str(), port_, &v4) == 0) addAddress(reinterpret_cast<sockaddr*>(&v4));
    if (uv_ip6_addr(local ? "::1" : host_.c_str(), port_, &v6) == 0) addAddress(reinterpret_cast<sockaddr*>(&v6));
    if (!addresses_.empty()) return Loop::inst().later(later);

    auto* lookup = new Lookup{Ref<Connection>(this), {}};
    lookup->request.data = lookup;
    addrinfo hints{};
    // Without a socket type the resolver would list the same address once for each type.
    hints.ai_socktype = SOCK_STREAM;
    auto done = [](uv_getaddrinfo_t* request, int status, addrinfo* found) {
        // Holds the connection until the callback is through. If the socket has closed meanwhile,
        // tryNext() sees that and does nothing.
        std::unique_ptr<Lookup> lookup(static_cast<Lookup*>(request->data));
        Connection& self = *lookup->connection;
        if (status != 0) self.lastError_ = status;
        for (addrinfo* one = found; one; one = one->ai_next) self.addAddress(one->ai_addr);
        uv_freeaddrinfo(found);
        Loop::inst().guard([&] { self.tryNext(); });
    };
    int status = uv_getaddrinfo(Loop::inst().uv(), &lookup->request, done, host_.c_str(), nullptr, &hints);
    if (status == 0) return;
    // After a failed start libuv does not call back, so the request is deleted here.
    delete lookup;
    lastError_ = status;
    Loop::inst().later(later);
}

// The port is put in here because the lookup is made without a service and leaves it at 0.
// Families other than IPv4 and IPv6 are skipped.
void TcpSocket::Connection::addAddress(const sockaddr* address) {
    sockaddr_storage known{};
    if (address->sa_family == AF_INET) {
        std::memcpy(&known, address, sizeof(sockaddr_in));
        reinterpret_cast<sockaddr_in&>(known).sin_port = htons(static_cast<uint16_t>(port_));
    } else if (address->sa_family == AF_INET6) {
        std::memcpy(&known, address, sizeof(sockaddr_in6));
        reinterpret_cast<sockaddr_in6&>(known).sin6_port = htons(static_cast<uint16_t>(port_));
    } else
        return;
    addresses_.push_back(known);
}

// Starts one attempt and sets the timer for the next. With three silent addresses they start at
// about 0, 250 and 500 ms and then run side by side. Comes from the loop, the timer and a failed
// attempt, so it first checks that the race is still on.
void TcpSocket::Connection::tryNext() {
    if (!socket_ || line_) return;
    while (tried_ < addresses_.size()) {
        const auto* address = reinterpret_cast<const sockaddr*>(&addresses_[tried_++]);
        auto* line = new Line{Ref<Connection>(this), {}, {}};
        uv_tcp_init(Loop::inst().uv(), &line->tcp);
        line->tcp.data = line->request.data = line;
        lastError_ = uv_tcp_connect(&line->request, &line->tcp, address, [](uv_connect_t* request, int status) {
            auto* line = static_cast<Line*>(request->data);
            Loop::inst().guard([&] { line->connection->onConnected(line, status); });
        });
        // Refused at once: there will be no callback for this line, so the loop goes straight to
        // the next address.
        if (lastError_ != 0) {
            dropLine(line);
            continue;
        }
        attempts_.push_back(line);
        next_->stop();
        if (tried_ < addresses_.size()) next_->start();
        return;
    }
    next_->stop();
    // Out of addresses, but attempts still under way may succeed; the last of them to fail comes
    // back here.
    if (attempts_.empty()) fail("could not connect: " + describe(lastError_), lastError_);
}

void TcpSocket::Connection::onConnected(Line* line, int status) {
    // Attempts that were given up report, too.
    if (std::erase(attempts_, line) == 0) return;
    if (status != 0) {
        dropLine(line);
        lastError_ = status;
        // A failure does not wait for the head start; the next address is tried now.
        return tryNext();
    }
    line_ = line;
    stopTimers();
    // Emptying attempts_ is what makes onConnected() ignore the losers when they report.
    for (Line* other : std::exchange(attempts_, {})) dropLine(other);
    uv_tcp_nodelay(&line_->tcp, 1);
    // A peer that vanished without a word is noticed while the player still waits.
    uv_tcp_keepalive(&line_->tcp, 1, 60);
    uv_os_fd_t handle;
    if (uv_fileno(reinterpret_cast<uv_handle_t*>(&line_->tcp), &handle) == 0)
        ::setsockopt(handle, IPPROTO_TCP, TCP_USER_TIMEOUT, &silenceLimit, sizeof silenceLimit);
    startReading();
    // Comes last, since a listener may close the socket and with it line_.
    tell(make<Event>(CONNECTED));
}

void TcpSocket::Connection::onTimeLimit() { fail("could not connect in time", UV_ETIMEDOUT); }

void TcpSocket::Connection::startReading() {
    uv_read_start(
        reinterpret_cast<uv_stream_t*>(&line_->tcp),
        [](uv_handle_t* handle, size_t, uv_buf_t* buffer) {
            *buffer = uv_buf_init(nullptr, 0);  // what is left when memory runs out; libuv reports it
            // The vector may fail to grow, and no exception may pass through libuv's C code.
            Loop::inst().guard([&] { *buffer = static_cast<Line*>(handle->data)->connection->room(); });
        },
        [](uv_stream_t* stream, ssize_t size, const uv_buf_t*) {
            Ref<Connection> connection = static_cast<Line*>(stream->data)->connection;
            // A size of 0 means that there is nothing to read just now; it is not the end.
            if (size != 0) Loop::inst().guard([&] { connection->onRead(size); });
        });
}

// The bytes arrive where they stay. They are moved only once most of the buffer was taken.
uv_buf_t TcpSocket::Connection::room() {
    // With everything taken, filling starts at the front again at no cost.
    if (from_ == to_) from_ = to_ = 0;
    if (buffer_.size() - to_ < readSize && from_ > buffer_.size() / 2) {
        std::memmove(buffer_.data(), buffer_.data() + from_, to_ - from_);
        to_ -= from_;
        from_ = 0;
    }
    if (buffer_.size() - to_ < readSize) buffer_.resize(std::max(buffer_.size() * 2, 2 * readSize));
    return uv_buf_init(reinterpret_cast<char*>(buffer_.data() + to_), static_cast<unsigned>(readSize));
}

void TcpSocket::Connection::onRead(ssize_t size) {
    if (size == UV_EOF) return finish(make<Event>(CLOSED));
    if (size < 0) return fail("the connection broke: " + describe(static_cast<int>(size)), static_cast<int>(size));
    to_ += static_cast<size_t>(size);
    // Counts what waits, not what has arrived in all, so a listener that keeps taking can receive
    // any amount.
    if (to_ - from_ > mostUntaken) return fail("more arrives than is being taken", UV_ENOBUFS);
    tell(make<Event>(DATA));
}

void TcpSocket::Connection::write(ByteView bytes) {
    if (!line_ || bytes.empty()) return;
    if (outgoing_.empty()) Loop::inst().later([self = Ref<Connection>(this)] { self->flush(); });
    outgoing_.insert(outgoing_.end(), bytes.begin(), bytes.end());
}

// Tries to hand over everything at once and queues the remainder. If the system takes 60000 of
// 100000 bytes, the other 40000 move into a Write. The scheduled call finds nothing to do when an
// explicit one came first.
void TcpSocket::Connection::flush() {
    if (!line_ || outgoing_.empty()) return;
    auto* stream = reinterpret_cast<uv_stream_t*>(&line_->tcp);
    uv_buf_t all = uv_buf_init(reinterpret_cast<char*>(outgoing_.data()), static_cast<unsigned>(outgoing_.size()));
    // An error counts as nothing sent and shows up again in uv_write(). While earlier writes are
    // queued libuv refuses here, which keeps the bytes in order.
    int sent = std::max(0, uv_try_write(stream, &all, 1));
    if (static_cast<size_t>(sent) == outgoing_.size()) return outgoing_.clear();

    auto* rest = new Write{Ref<Connection>(this), std::exchange(outgoing_, {}), {}};
    rest->request.data = rest;
    // all.base still points at the bytes that rest owns by now, so rest must live until done has
    // run.
    uv_buf_t left = uv_buf_init(all.base + sent, all.len - static_cast<size_t>(sent));
    auto done = [](uv_write_t* request, int status) {
        std::unique_ptr<Write> write(static_cast<Write*>(request->data));
        if (status != 0) write->connection->onWriteFailed();
    };
    if (uv_write(&rest->request, stream, &left, 1, done) == 0) return;
    delete rest;
    onWriteFailed();
}

// The peer may have said something before it went. The reader gets that first, then the end.
void TcpSocket::Connection::onWriteFailed() {
    uv_os_fd_t handle;
    // Reports nothing itself: the end arrives through onRead(). After end() line_ is null, and
    // writes cancelled by the closing stop here.
    if (line_ && uv_fileno(reinterpret_cast<uv_handle_t*>(&line_->tcp), &handle) == 0) ::shutdown(handle, SHUT_RD);
}

void TcpSocket::Connection::end() {
    // Has to come first, as it needs line_.
    flush();
    socket_ = nullptr;
    stopTimers();
    for (Line* line : std::exchange(attempts_, {})) dropLine(line);
    if (line_) dropLine(std::exchange(line_, nullptr));
}

void TcpSocket::Connection::stopTimers() {
    limit_->stop();
    next_->stop();
}

void TcpSocket::Connection::dropLine(Line* line) {
    // libuv uses the handle until its close callback, so the line cannot be deleted any earlier.
    uv_close(reinterpret_cast<uv_handle_t*>(&line->tcp),
             [](uv_handle_t* handle) { delete static_cast<Line*>(handle->data); });
}

void TcpSocket::Connection::tell(const Ref<Event>& event) {
    if (!socket_) return;
    // A listener may let go of the last other Ref to the socket.
    Ref<TcpSocket> alive(socket_);
    alive->dispatch(event);
}

void TcpSocket::Connection::finish(const Ref<Event>& event) {
    // Taken before end() clears socket_. Nothing of the connection is touched after the dispatch,
    // since a listener may connect again and thereby drop it.
    Ref<TcpSocket> socket(socket_);
    end();
    if (socket) socket->dispatch(event);
}

void TcpSocket::Connection::fail(const std::string& reason, int code) {
    finish(make<ErrorEvent>(host_ + ":" + std::to_string(port_) + ": " + reason, code));
}

TcpSocket::TcpSocket() = default;
TcpSocket::~TcpSocket() { close(); }

void TcpSocket::connect(const std::string& host, int port, double timeLimit) {
    close();
    connection_ = make<Connection>(this, host, port, timeLimit);
}

void TcpSocket::close() {
    if (connection_) connection_->end();
    connection_ = nullptr;
}

bool TcpSocket::connected() const { return connection_ && connection_->open(); }

void TcpSocket::write(ByteView bytes) {
    if (connection_) connection_->write(bytes);
}

void TcpSocket::flush() {
    if (connection_) connection_->flush();
}

ByteView TcpSocket::received() const { return connection_ ? connection_->received() : ByteView(); }

void TcpSocket::take(size_t size) {
    if (connection_) connection_->take(size);
}

}  // namespace stage
