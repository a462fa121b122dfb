/*
 * Puts libuv's TCP handles behind Listener and Connection. A new client goes from the listen
 * callback to accept(), which asks admit() for a Connection, ties it to the handle, calls
 * onOpened() and starts reading; from then on bytes arrive in receive(). An open connection holds
 * a reference to itself, which close() gives up.
 */
#include "practice/server/Tcp.h"

#include <uv.h>

#include "practice/server/Serving.h"
#include "stage/loop/Loop.h"
#include "stage/loop/SystemTimer.h"

namespace practice {

namespace {
// Clearing `data` first lets callbacks see that the owner is gone, and the caller's pointer
// becomes null, so a second call does nothing. The memory is freed in the close callback, because
// libuv still uses the handle until then.
void closeHandle(uv_tcp_t*& handle) {
    if (!handle) return;
    handle->data = nullptr;
    uv_close(reinterpret_cast<uv_handle_t*>(std::exchange(handle, nullptr)),
             [](uv_handle_t* closed) { delete reinterpret_cast<uv_tcp_t*>(closed); });
}

uv_tcp_t* newHandle(void* owner) {
    auto* handle = new uv_tcp_t;
    uv_tcp_init(Loop::inst().uv(), handle);
    handle->data = owner;
    return handle;
}
}  // namespace

void Listener::onMade() {
    handle_ = newHandle(this);
    sockaddr_in address;
    uv_ip4_addr("127.0.0.1", port_, &address);
    int failure = uv_tcp_bind(handle_, reinterpret_cast<sockaddr*>(&address), 0);
    if (!failure)
        failure = uv_listen(reinterpret_cast<uv_stream_t*>(handle_), 16, [](uv_stream_t* listener, int) {
            const Serving serving;
            if (auto* server = static_cast<Listener*>(listener->data)) Loop::inst().guard([&] { server->accept(); });
        });
    if (failure) throw Error(std::string("a practice server can't listen: ") + uv_strerror(failure));
    // With port 0 the system has chosen one, so the real number is read back for port().
    int size = sizeof address;
    uv_tcp_getsockname(handle_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
}

Listener::~Listener() { closeHandle(handle_); }

void Listener::accept() {
    uv_tcp_t* handle = newHandle(nullptr);
    // The client is accepted before admit() is asked, so turning him away means closing a handle
    // that is already his.
    const bool arrived =
        uv_accept(reinterpret_cast<uv_stream_t*>(handle_), reinterpret_cast<uv_stream_t*>(handle)) == 0;
    Ref<Connection> connection = arrived ? admit() : nullptr;
    if (!connection) return closeHandle(handle);
    connection->handle_ = handle;
    // Without this the connection could end with the local reference, as the handle holds a mere
    // pointer to it.
    connection->alive_ = connection;
    handle->data = connection.get();
    uv_tcp_nodelay(handle, 1);
    connection->onOpened();
    // onOpened() may have closed the connection, and a closing handle must not start to read.
    if (!connection->open()) return;
    uv_read_start(
        reinterpret_cast<uv_stream_t*>(handle),
        [](uv_handle_t*, size_t size, uv_buf_t* buffer) { *buffer = uv_buf_init(new char[size], unsigned(size)); },
        [](uv_stream_t* stream, ssize_t size, const uv_buf_t* buffer) {
            const Serving serving;
            // Takes over the buffer from the allocation callback above, so it is freed on each way
            // out, also when the read failed.
            std::unique_ptr<char[]> bytes(buffer->base);
            // Holds the connection until the callback ends, even if receive() closes it.
            Ref<Connection> connection(static_cast<Connection*>(stream->data));
            if (!connection) return;
            Loop::inst().guard([&] {
                // A negative size means the end of the stream or an error. Then onClosed() runs
                // before onLeft(), and open() is already false in both.
                if (size >= 0) return connection->receive(bytesOf({bytes.get(), static_cast<size_t>(size)}));
                connection->close();
                connection->onLeft();
            });
        });
}

Connection::~Connection() { closeHandle(handle_); }

void Connection::close() {
    if (!handle_) return;
    // Keeps the object alive through onClosed(), although its own reference is gone. A second
    // close() returns above, so onClosed() comes once.
    Ref<Connection> alive = std::exchange(alive_, nullptr);
    closeHandle(handle_);
    onClosed();
}

void Connection::write(Bytes bytes) {
    if (!handle_ || bytes.empty()) return;
    struct Writing {
        uv_write_t request;
        Bytes bytes;
    };
    // libuv reads the bytes after this method has returned, so they live on the heap together with
    // the request until its callback deletes both.
    auto* writing = new Writing{{}, std::move(bytes)};
    writing->request.data = writing;
    uv_buf_t buffer = uv_buf_init(reinterpret_cast<char*>(writing->bytes.data()), unsigned(writing->bytes.size()));
    uv_write(&writing->request, reinterpret_cast<uv_stream_t*>(handle_), &buffer, 1,
             [](uv_write_t* request, int) { delete static_cast<Writing*>(request->data); });
}

void Connection::writeLate(double delay, Bytes bytes, bool last) {
    // The callback shares this holder and the holder keeps the timer, so the timer lives until it
    // fires. Emptying the holder then breaks the ring.
    auto timer = std::make_shared<Ref<SystemTimer>>();
    *timer = make<SystemTimer>(delay, Delegate<void()>(this, "late", [this, timer, bytes, last] {
                                   (*timer)->stop();
                                   *timer = nullptr;
                                   write(bytes);
                                   if (last) close();
                               }));
    (*timer)->start();
}

}  // namespace practice
