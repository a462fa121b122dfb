#include "practice/server/GameServer.h"

#include <uv.h>

#include "stage/loop/Loop.h"

namespace practice {

namespace {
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

void GameServer::onMade() {
    handle_ = newHandle(this);
    sockaddr_in address;
    uv_ip4_addr("127.0.0.1", port_, &address);
    int failure = uv_tcp_bind(handle_, reinterpret_cast<sockaddr*>(&address), 0);
    if (!failure)
        failure = uv_listen(reinterpret_cast<uv_stream_t*>(handle_), 16, [](uv_stream_t* listener, int) {
            if (auto* server = static_cast<GameServer*>(listener->data)) Loop::inst().guard([&] { server->accept(); });
        });
    if (failure) throw Error(std::string("a practice server can't listen: ") + uv_strerror(failure));
    int size = sizeof address;
    uv_tcp_getsockname(handle_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
}

GameServer::~GameServer() {
    closeHandle(handle_);
    closeAll();
}

void GameServer::closeAll() {
    for (const Ref<Session>& session : std::vector<Ref<Session>>(sessions_)) session->close();
}

void GameServer::accept() {
    auto session = make<Session>();
    session->server_ = this;
    session->handle_ = newHandle(session.get());
    if (uv_accept(reinterpret_cast<uv_stream_t*>(handle_), reinterpret_cast<uv_stream_t*>(session->handle_)) != 0 ||
        refusing)
        return closeHandle(session->handle_);
    uv_tcp_nodelay(session->handle_, 1);
    sessions_.push_back(session);
    if (greet) greet(*session);
    if (!session->handle_) return;
    uv_read_start(
        reinterpret_cast<uv_stream_t*>(session->handle_),
        [](uv_handle_t*, size_t size, uv_buf_t* buffer) { *buffer = uv_buf_init(new char[size], unsigned(size)); },
        [](uv_stream_t* stream, ssize_t size, const uv_buf_t* buffer) {
            std::unique_ptr<char[]> bytes(buffer->base);
            Ref<Session> session(static_cast<Session*>(stream->data));
            if (!session) return;
            if (size < 0) return session->leave();
            Loop::inst().guard([&] { session->receive(bytesOf({bytes.get(), static_cast<size_t>(size)})); });
        });
}

void GameServer::answer(Session& session, int command, Packet& body) {
    heard.push_back(command);
    auto found = answers_.find(command);
    if (found != answers_.end()) found->second(session, body);
}

void GameServer::forget(Session& session) { std::erase(sessions_, Ref<Session>(&session)); }

void Session::leave() {
    Ref<Session> alive(this);
    Ref<GameServer> server(server_.get());
    close();
    if (server && server->left) Loop::inst().guard([&] { server->left(*this); });
}

void Session::close() {
    Ref<Session> alive(this);
    closeHandle(handle_);
    if (GameServer* server = server_.get()) server->forget(*this);
}

void Session::receive(ByteView bytes) {
    constexpr size_t headerSize = 4;
    received_.insert(received_.end(), bytes.begin(), bytes.end());
    size_t position = 0;
    while (handle_ && received_.size() - position >= headerSize) {
        const uint8_t* frame = received_.data() + position;
        size_t length = static_cast<size_t>(frame[0] << 8 | frame[1]);
        if (length < headerSize) return close();
        if (received_.size() - position < length) break;
        request_.assign({frame + headerSize, length - headerSize});
        position += length;
        const int command = frame[2] << 8 | frame[3];
        // A request that can't be read is passed over.
        if (GameServer* server = server_.get()) Loop::inst().guard([&] { server->answer(*this, command, request_); });
    }
    received_.erase(received_.begin(),
                    received_.begin() + static_cast<ptrdiff_t>(std::min(position, received_.size())));
}

}  // namespace practice
